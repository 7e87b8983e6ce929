/*
 * Turns finger events into a press look, a click and calls to up to three handlers. The
 * constructor builds the sprite from the layout element. `touch` then begins a press, which ends
 * when the finger lifts or in `cancelTouch`; the `pressed` flag joins the two. Pictures are
 * changed through `showPicture`, which also rebuilds the caption, so a check button sets `checked`
 * before calling it.
 */
#include "ui/controllers/button.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "host/log.h"
#include "host/protect.h"
#include "ui/layout/readnode.h"
#include "view/look.h"
#include "view/placement.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

// In seconds. A click that comes this soon after the last one that ran is swallowed.
constexpr double handlerInner = 0.3;
constexpr int captionTag = 1;

// By a copy, since the function may put another in its place.
void run(Button::Handler handler, int index) {
  if (handler) host::protect([&] { handler(index); });
}

}  // namespace

std::shared_ptr<Button> Button::create(const Element& element) {
  return std::make_shared<Button>(element);
}

// The order matters: the picture's own scale is set first, the layout may then change it, and only
// after that is `naturalScale` read, since `showPressed` goes back to it. The caption comes last
// because it is centred in the finished sprite.
Button::Button(const Element& element) : element(element) {
  if (isScale9()) {
    std::optional<Rect> insets;
    if (element.base.has("capInsets")) insets = rectOf(element.base["capInsets"]);
    sprite = make<NineSlice>(nullptr, insets);
  } else {
    sprite = make<Sprite>();
  }
  std::string normal = picture("normal");
  if (auto frame = normal.empty() ? nullptr : getSpriteFrame(normal)) {
    sprite->setFrame(frame);
    sprite->setScale(getSpriteOriginalScale(normal));
  } else if (isScale9() && !normal.empty()) {
    host::KorvaxLog("error Scale9Button with wrong res!!");
  }
  NodeReader::setLayout(sprite, element);
  NodeReader::setConfig(sprite, element);
  sprite->markButton();
  naturalScale = {sprite->scaleX(), sprite->scaleY()};
  createText();
}

bool Button::isScale9() const {
  return element.t.starts_with("Scale9");
}

bool Button::isCheck() const {
  return element.t.find("Check") != std::string::npos;
}

// An index in the layout wins over the one that a list row has set.
int Button::arrayIndex() const {
  return element.base["arrayIndex"].integer(place);
}

// An empty click handler clears the old one, while an empty press or release handler leaves the
// old one in place.
void Button::setHandler(Handler click, Handler press, Handler release) {
  handler = std::move(click);
  if (press) downHandler = std::move(press);
  if (release) upHandler = std::move(release);
}

// With `clickPos` "outSide" the answer is turned round, so the button takes touches beside its
// sprite.
bool Button::isContainPoint(Point point) const {
  return containsPoint(sprite, point) != (element.base["clickPos"].text() == "outSide");
}

bool Button::touch(const Touch& touch) {
  if (!visible || !isEnable) return false;
  if (touch.phase == TouchPhase::Began) {
    if (!isHitBy(touch)) return false;
    pressed = true;
    if (!isCheck()) showPressed(true);
    run(downHandler, arrayIndex());
    return true;
  }
  if (touch.phase != TouchPhase::Ended || !pressed) return false;
  // Cleared before the handlers run, so that a handler that disables or hides the button does not
  // cause a second release through `cancelTouch`.
  pressed = false;
  run(upHandler, arrayIndex());
  bool inside = isContainPoint(touch.point);
  if (!isCheck()) {
    showPressed(false);
  } else if (inside && !checked) {
    press();
  }
  double now = getMillionTime();
  // With the last click at 10.0, a tap at 10.2 is swallowed and one at 10.4 runs. A swallowed tap
  // leaves `lastTime` alone, so it does not lengthen the wait.
  if (!inside || !handler || now - lastTime <= handlerInner) return true;
  lastTime = now;
  playEffect(element.base["sound"].text(sound("deo", "common_click_feedback")));
  run(handler, arrayIndex());
  return true;
}

void Button::cancelTouch() {
  if (!pressed) return;
  pressed = false;
  if (!isCheck()) showPressed(false);
  run(upHandler, arrayIndex());
}

void Button::setVisible(bool show) {
  // A hidden button ignores the lift of the finger, so the press has to end here.
  if (!show) cancelTouch();
  visible = show;
  sprite->setVisible(show);
}

void Button::enable(bool enabled) {
  // The finger that is on it lets go, or the look of the press would stay.
  if (!enabled) cancelTouch();
  isEnable = enabled;
  if (!element.base.has("res")) return;
  std::string path = picture(enabled ? "normal" : "disable");
  if (path.empty()) {
    if (!enabled) host::KorvaxLog("error: miss disable res!!!");
    return;
  }
  showPicture(path);
}

void Button::setPosition(Point position) {
  element.layout.set("position", valueOf(position));
  sprite->setPosition(position);
}

// A nine-slice keeps the size that it was given; a sprite takes that of its picture.
void Button::showPicture(const std::string& path) {
  auto frame = path.empty() ? nullptr : getSpriteFrame(path);
  if (frame) {
    Size size = sprite->contentSize();
    sprite->setFrame(frame);
    if (isScale9()) sprite->setContentSize(size);
  }
  createText();
}

void Button::showPressed(bool down) {
  if (!element.base.has("res")) return;
  std::string press = picture("press");
  if (!press.empty()) {
    showPicture(down ? press : picture("normal"));
  } else if (!isScale9()) {
    // Reckoned from `naturalScale` and not from the present scale, so repeated presses do not add
    // up.
    double factor = down ? pressedScale : 1;
    sprite->setScale(naturalScale.x * factor, naturalScale.y * factor);
  }
}

void Button::press() {
  checked = true;
  if (!element.base.has("res")) return;
  showPicture(picture("press"));
  if (element.base.has("pressZ")) sprite->setZ(element.base["pressZ"].number());
}

void Button::cancelPress() {
  checked = false;
  if (!element.base.has("res")) return;
  showPicture(picture("normal"));
  if (element.base.has("normalZ")) sprite->setZ(element.base["normalZ"].number());
}

void Button::changeText(const std::string& text, const std::string& fontInfo) {
  caption = text;
  captionStyle = fontInfo;
  createText();
}

// There is one caption, whatever changed.
void Button::createText() {
  if (!isScale9()) return;
  // Taken away before the test for empty text, so a caption that has become empty disappears.
  if (auto old = sprite->childByTag(captionTag)) old->removeFromParent();
  const Value& name = element.base["buttonName"];
  std::string text = caption, style = captionStyle;
  if (text.empty() && name.isTable()) {
    text = T(LSTR(textOf(name["text"])));
    style = name[isCheck() ? (checked ? "pressFontInfo" : "normalFontInfo") : "fontInfo"].text();
  }
  if (text.empty()) return;
  auto label = createLabelWithFontInfo(text, style);
  if (!label) return;
  label->setPosition(getCenterPos(sprite));
  fitCaption(label, sprite->contentSize().width);
  sprite->addChild(label, 0, captionTag);
}

}  // namespace qv::ui
