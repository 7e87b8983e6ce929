#pragma once

#include "screens/tools/fontboxes.h"
#include "ui/layout/panel.h"

namespace qv::ui {

// For developers: changes the label styles and shows at once what they look like. Labels that are made later
// follow, and whoever leaves after a change writes all styles to their file.
class FontEdit : public BaseScene {
 public:
  FontEdit();

 private:
  void onEnterFramework();
  void refreshFont();
  void addNewFont();
  void conform();
  void exit();
  void onHitFont(const std::string& name);

  FontBoxes readBoxes() const;
  void fillBoxes(const FontBoxes& boxes);

  std::unique_ptr<Panel> panel;
};

void showFontEdit();

}  // namespace qv::ui
