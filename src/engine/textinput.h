#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/label.h"
#include "engine/sprite.h"
#include "engine/textline.h"

namespace engine {

// One line of text that the player types. Only `openKeyBoard` starts the input; a touch on the box does not.
// While the box is out of sight, or a window lies before it, the keyboard waits.
class EditBox : public Node {
 public:
  EditBox(Size size, std::shared_ptr<NineSlice> background);
  ~EditBox() override;

  const std::string& text() const { return line.text(); }
  void setText(std::string text);
  // A text for whoever has none in mind. The first letter that he types takes its place.
  void suggestText(std::string text);
  void setPlaceholder(std::string text);
  void setFont(const std::string& font, double size);
  void setFontColor(Color3 color);
  // In characters; 0 is no limit.
  void setMaxLength(int characters) { maxLength = characters; }
  void setPassword(bool hidden);
  // Takes no blanks.
  void setEmailMode(bool email) { emailMode = email; }
  // What Enter does. Without it, Enter closes the keyboard.
  void setConfirmHandler(std::function<void()> handler) { confirm = std::move(handler); }

  void openKeyBoard();
  void closeKeyBoard();
  bool isOpen() const;
  // Brings the caret to a point of the screen, and marks what lies between when asked to.
  void placeCaret(Point point, bool marks);

  // Keys from the keyboard, for the box that is open. A text finds none when the answer is false.
  static bool typeText(std::string_view text);
  static void typeBackspace() { typeErase(CaretStep::letterBack); }
  static void typeErase(CaretStep step);
  static void typeStep(CaretStep step, bool marks);
  static void typeReturn();
  // To the next box in sight, or back to the last one.
  static void typeTab(bool back);
  static void markAll();
  // The word under the caret, when the point lies on the box.
  static void markWord(Point point);
  // What is marked, for the clipboard. Passwords stay where they are.
  static std::string copy();
  static std::string cut();
  // What an input method is still composing. It is shown where it will stand, and comes by `typeText` when it
  // is done.
  static void composeText(std::string text);

  void setContentSize(Size contentSize) override;

 protected:
  void draw(Renderer& renderer, const DrawState& state) override;
  void onExit() override;

 private:
  // Where a character of the shown text begins, and how far from the first one.
  struct Stop {
    size_t place;
    double x;
  };
  static std::shared_ptr<EditBox> typing();
  // Where the words of a password end is a secret, too.
  CaretStep allowed(CaretStep step) const;
  std::string accepted(std::string_view text) const;
  void insert(std::string_view text);
  void refresh();
  void showHint();
  void scroll(const std::string& shown);
  double xOf(size_t place) const;

  std::shared_ptr<NineSlice> background;

  TextLine line;
  std::string composed;
  std::string placeholder;
  std::shared_ptr<Label> label;
  std::vector<Stop> stops;  // of the text with what is being composed, its end included
  size_t firstStop = 0;     // that is in sight
  Color3 fontColor;
  std::function<void()> confirm;
  int maxLength = 0;
  bool password = false;
  bool emailMode = false;
};

}  // namespace engine
