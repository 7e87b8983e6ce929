#include "ui/controllers/editbox.h"

#include "core/localstring.h"
#include "core/text.h"
#include "engine/tap.h"
#include "ui/layout/readnode.h"

namespace qv::ui {

EditBox::EditBox(const Element& element) {
  const Value& config = element.config;
  Size size = config.has("editSize") ? sizeOf(config["editSize"]) : rectOf(config["messageRect"]).size();
  edit = make<engine::EditBox>(size,
                               createScale9Sprite("UI/alpha/HVGA/chat/chat_invisible.png", Rect{2, 2, 4, 4}));
  edit->setFont(font, config["fontSize"].number(20));
  if (config.has("fontColor")) edit->setFontColor(color3Of(config["fontColor"]));
  edit->setMaxLength(config["maxCharCount"].integer(config["maxLength"].integer()));
  if (element.t == "EditTTF") {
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

void EditBox::setVisible(bool show) {
  visible = show;
  edit->setVisible(show);
}

bool EditBox::touch(const Touch& touch) {
  if (!visible) return false;
  if (touch.phase == TouchPhase::Began) {
    pressed = isHitBy(touch);
    return pressed;
  }
  if (touch.phase != TouchPhase::Ended || !pressed) return false;
  pressed = false;
  if (isContainPoint(touch.point) && (!conditionFunc || conditionFunc())) {
    engine::runTap([this] { edit->openKeyBoard(); });
  }
  return true;
}

}  // namespace qv::ui
