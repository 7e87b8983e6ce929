#pragma once

#include "ui/popwindow.h"

namespace qv::ui {

// A framed panel under the title of the rules, with a scrolling text. A window of rules derives from it, adds
// its lines and pops up.
class ExplainWindow : public PopWindow {
 public:
  explicit ExplainWindow(const std::string& identity = "explainwindow", const WindowOptions& options = {});

 protected:
  // Adds a paragraph below the last one, or a line aligned to the right, with a gap below it.
  void addLine(const std::string& text, Color3 color = {255, 234, 198}, double size = 18, double gap = 6);
  void addRightLine(const std::string& text, Color3 color = {255, 234, 198}, double size = 18,
                    double gap = 6);

  static constexpr double left_x = 160;
  static constexpr double right_x = 634;
  static constexpr double top_y = 350;

  std::shared_ptr<DragList> draglist;

 private:
  void place(const std::shared_ptr<Label>& label, Point anchor, double x, double gap);

  double height = 0;
};

}  // namespace qv::ui

namespace qv {

// One floating hint in the rich-text markup, centred on a point; another one takes its place. Dormant:
// no screen shows one yet.
void showHintText(const std::string& markup, Point position);
void closeHintText();

}  // namespace qv
