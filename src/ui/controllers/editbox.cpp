/*
 * Sets up a text box from its layout element and decides when its keyboard opens and closes.
 * `touch` remembers in `pressedAt` where a finger came down. A lift inside the box opens the
 * keyboard, and while that is open the same touches place the caret and mark text.
 */
#include "ui/controllers/editbox.h"

#include <cmath>

#include "core/localstring.h"
#include "core/text.h"
#include "engine/tap.h"
#include "ui/back.h"
#include "ui/layout/readnode.h"

namespace qv::ui {

// An "EditTTF" goes through the layout reader; another box takes just its position from the
// layout.
EditBox::EditBox(const Element& element) : closesBeside(element.t == "EditTTF") {
  const Value& config = element.config;
  Size size = config.has("editSize") ? sizeOf(config["editSize"]) : rectOf(config["messageRect"]).size();
  edit = make<engine::EditBox>(size,
                               createScale9Sprite("UI/alpha/HVGA/chat/chat_invisible.png", Rect{2, 2, 4, 4}));
  edit->setFont(font, config["fontSize"].number(20));
  if (config.has("fontColor")) edit->setFontColor(color3Of(config["fontColor"]));
  edit->setMaxLength(config["maxCharCount"].integer(config["maxLength"].integer()));
  if (closesBeside) {
    NodeReader::setLayout(edit, element);
    NodeReader::setConfig(edit, element);
  } else if (config.has("position")) {
    edit->setPosition(pointOf(config["position"]));
  }
  if (config.has("visible")) setVisible(config["visible"].flag());
  if (element.base.has("text")) edit->setText(T(LSTR(element.base["text"].text())));
}

EditBox::~EditBox() {
  edit->closeKeyBoard();
}

void EditBox::confirmBy(const NodePtr& button) {
  // Held weakly, so the box does not keep the button alive; once the button is gone, Enter does
  // nothing.
  edit->setConfirmHandler([button = std::weak_ptr(button)] {
    if (const NodePtr node = button.lock()) pressByKey(node);
  });
}

void EditBox::lostFocus() {
  if (closesBeside) edit->closeKeyBoard();
}

void EditBox::setVisible(bool show) {
  visible = show;
  edit->setVisible(show);
}

bool EditBox::touch(const Touch& touch) {
  if (!visible) return false;
  if (touch.phase == TouchPhase::Began) {
    // A miss also clears a start left by an earlier touch.
    pressedAt = isHitBy(touch) ? std::optional(touch.point) : std::nullopt;
    if (pressedAt && edit->isOpen()) edit->placeCaret(touch.point, false);
    return pressedAt.has_value();
  }
  if (!pressedAt) return false;
  const Point start = *pressedAt;
  if (touch.phase == TouchPhase::Moved && edit->isOpen()) edit->placeCaret(touch.point, true);
  if (touch.phase != TouchPhase::Ended) return false;
  pressedAt.reset();
  if (edit->isOpen() || !isContainPoint(touch.point) || (conditionFunc && !conditionFunc())) return true;
  engine::runTap([this] { edit->openKeyBoard(); });
  // The first tap goes on where the text ends, and a finger that has moved marks.
  constexpr double tolerance = 7;
  // Only sideways movement counts: down at x 100 and up at 105 marks nothing, up at 110 marks from
  // 100 to 110.
  if (std::fabs(touch.point.x - start.x) > tolerance) {
    edit->placeCaret(start, false);
    edit->placeCaret(touch.point, true);
  }
  return true;
}

}  // namespace qv::ui
