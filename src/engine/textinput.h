#pragma once

#include <string>

#include "engine/label.h"
#include "engine/sprite.h"

namespace engine {

// One line of text that the player types. Only `openKeyBoard` starts the input; a touch on the box does not.
class EditBox : public Node {
 public:
  EditBox(Size size, std::shared_ptr<NineSlice> background);
  ~EditBox() override;

  const std::string& text() const { return typed; }
  void setText(std::string text);
  void setPlaceholder(std::string text);
  void setFont(const std::string& font, double size);
  void setFontColor(Color3 color);
  // In characters; 0 is no limit.
  void setMaxLength(int characters) { maxLength = characters; }
  void setPassword(bool hidden);
  // Takes no blanks.
  void setEmailMode(bool email) { emailMode = email; }

  void openKeyBoard();
  void closeKeyBoard();
  bool isOpen() const;

  // Keys from the keyboard, for the box that is open.
  static void typeText(std::string_view text);
  static void typeBackspace();
  static void typeReturn();
  // What an input method is still composing. It is shown where it will stand, and comes by `typeText` when it
  // is done.
  static void composeText(std::string text);

  void setContentSize(Size contentSize) override;

 protected:
  void onExit() override;

 private:
  void refresh();
  std::string shownText() const;

  std::shared_ptr<NineSlice> background;

  std::string typed;
  std::string composed;
  std::string placeholder;
  std::shared_ptr<Label> label;
  Color3 fontColor;
  int maxLength = 0;
  bool password = false;
  bool emailMode = false;
};

}  // namespace engine
