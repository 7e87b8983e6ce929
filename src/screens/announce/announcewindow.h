#pragma once

#include "screens/announce/announce.h"
#include "ui/popwindow.h"
#include "view/placement.h"

namespace qv::ui {

// What all announcements share: a window of the 800 by 480 design space in the middle of the screen that
// opens and closes with a zoom and a sound.
class AnnounceWindow : public PopWindow {
 public:
  explicit AnnounceWindow(const AnnounceOptions& options);

  // Called once, when the window has been added to its container.
  virtual void open();
  void close();

 protected:
  virtual void playOpenSound();
  virtual void playCloseSound();
  // The player closes the window with one of its buttons.
  virtual void dismiss() { close(); }
  // The pair of pictures that closes the window.
  void addCloseButton(const NodePtr& parent, Point position,
                      const std::string& picture = "common/common_tips_button_close_1.png",
                      const std::string& pressed = "common/common_tips_button_close_2.png");

  std::function<void()> closeHandler;   // when the window has closed
  std::function<void()> openedHandler;  // when it stands open
};

// A notice of changes: a board whose title falls into place once the window is open, with a turning light
// behind it.
class NoticeWindow : public AnnounceWindow {
 public:
  explicit NoticeWindow(const AnnounceOptions& options);

 protected:
  // Sizes the board and puts the title on its upper edge.
  void setBoard(Size size, const std::string& titlePicture);

  static constexpr Color3 titleColor{241, 193, 113};
  static constexpr Color3 valueColor{255, 234, 198};
  static constexpr double valueSize = 18;

  std::shared_ptr<Label> addText(const std::string& text, double size, Color3 color, Point leftMiddle);
  std::shared_ptr<Sprite> addArrow(Point center);
  // Parts of a line, and the line; it reaches to the right edge of a board of that width at most.
  static std::shared_ptr<Label> linePart(const std::string& text, double size = valueSize,
                                         Color3 color = valueColor);
  static std::shared_ptr<Sprite> arrowPart();
  void addLine(const std::vector<Placed>& parts, Point leftMiddle, double boardWidth);
  // A coloured band behind a line.
  void addBand(const std::string& color, Point center, Size size);

  std::shared_ptr<NineSlice> board;
  NodePtr content;  // at the origin of the board

 private:
  std::shared_ptr<Sprite> title, light;
};

// Turns a light about its centre for as long as it lives.
void turnForever(const NodePtr& light, double degrees = 360);
// Shows a hidden title, which shrinks from that scale to its size, and then the light behind it.
void enterTitle(const NodePtr& title, const NodePtr& light, double scale);

}  // namespace qv::ui
