#pragma once

#include <functional>

#include "engine/textinput.h"
#include "ui/controllers/control.h"
#include "ui/layout/element.h"

namespace qv::ui {

// A line that the player types. The keyboard opens when a finger lifts on the box, unless the condition says
// no, and closes when a finger comes down elsewhere.
class EditBox : public Control {
 public:
  explicit EditBox(const Element& element);
  ~EditBox() override;

  std::string getString() const { return edit->text(); }
  void setString(const std::string& text) { edit->setText(text); }
  void setPlaceHolder(const std::string& text) { edit->setPlaceholder(text); }
  void setPassword(bool password) { edit->setPassword(password); }
  void setEmailMode(bool email) { edit->setEmailMode(email); }
  void setConditionFunc(std::function<bool()> condition) { conditionFunc = std::move(condition); }
  void setVisible(bool visible);
  void openKeyBoard() { edit->openKeyBoard(); }

  bool touch(const Touch& touch) override;
  NodePtr node() const override { return edit; }
  void lostFocus() override { edit->closeKeyBoard(); }
  void cancelTouch() override { pressed = false; }

 private:
  std::shared_ptr<engine::EditBox> edit;
  std::function<bool()> conditionFunc;
  bool pressed = false;
  bool visible = true;
};

}  // namespace qv::ui
