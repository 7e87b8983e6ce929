#pragma once

#include <functional>

#include "ui/controllers/control.h"
#include "ui/layout/element.h"

namespace qv::ui {

// A button of a layout. It clicks when a finger that came down on it lifts on it, at most once in 0.3 s, and
// tells its handlers its index, so that one handler serves a row of like buttons.
//
// A SpriteButton shows its press picture or shrinks a little while it is held; a Scale9Button stretches and
// has a caption. The check buttons of both kinds stay pressed after a tap until `cancelPress`. Without a
// picture but with a message rectangle a button is a touch zone that nobody sees.
class Button : public Control {
 public:
  using Handler = std::function<void(int index)>;

  static std::shared_ptr<Button> create(const Element& element);
  explicit Button(const Element& element);

  void setHandler(Handler click, Handler press = {}, Handler release = {});
  bool touch(const Touch& touch) override;
  bool isContainPoint(Point point) const override;
  NodePtr node() const override { return sprite; }
  void setArrayIndex(int index) override { place = index; }
  int arrayIndex() const override;
  void cancelTouch() override;

  void setVisible(bool visible);
  // Off, a button takes no touches and shows its picture for that.
  void enable(bool enabled);
  void setPosition(Point position);

  // The state of a check button.
  bool check() const { return checked; }
  void press();
  void cancelPress();

  // A new caption for a Scale9Button. Dormant: no caption changes yet.
  void changeText(const std::string& text, const std::string& fontInfo);

 private:
  bool isScale9() const;
  bool isCheck() const;
  std::string picture(const char* state) const { return element.base["res"][state].text(); }
  void showPicture(const std::string& path);
  void showPressed(bool pressed);
  void createText();

  Element element;
  std::shared_ptr<Sprite> sprite;
  Handler handler, downHandler, upHandler;
  std::string caption, captionStyle;
  Point naturalScale{1, 1};
  double lastTime = 0;
  int place = 1;
  bool visible = true;
  bool isEnable = true;
  bool pressed = false;
  bool checked = false;
};

}  // namespace qv::ui
