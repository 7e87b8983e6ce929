#pragma once

#include <functional>
#include <optional>

#include "engine/textinput.h"
#include "ui/controllers/control.h"
#include "ui/layout/element.h"

namespace qv::ui {

// A line that the player types. The keyboard opens when a finger lifts on the box, unless the condition says
// no. It stays with the box until another one takes it, so that a player whose text was refused can mend it;
// that of an "EditTTF" closes when a finger comes down elsewhere.
class EditBox : public Control {
 public:
  explicit EditBox(const Element& element);
  ~EditBox() override;

  std::string getString() const { return edit->text(); }
  void setString(const std::string& text) { edit->setText(text); }
  void suggest(const std::string& text) { edit->suggestText(text); }
  void setPlaceHolder(const std::string& text) { edit->setPlaceholder(text); }
  void setPassword(bool password) { edit->setPassword(password); }
  void setEmailMode(bool email) { edit->setEmailMode(email); }
  void setConditionFunc(std::function<bool()> condition) { conditionFunc = std::move(condition); }
  // Enter presses this button.
  void confirmBy(const NodePtr& button);
  void setVisible(bool visible);
  void openKeyBoard() { edit->openKeyBoard(); }

  bool touch(const Touch& touch) override;
  NodePtr node() const override { return edit; }
  void lostFocus() override;
  void cancelTouch() override { pressedAt.reset(); }

 private:
  std::shared_ptr<engine::EditBox> edit;
  std::function<bool()> conditionFunc;
  std::optional<Point> pressedAt;
  bool visible = true;
  const bool closesBeside;
};

}  // namespace qv::ui
