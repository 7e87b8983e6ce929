#pragma once

#include "view/resources.h"

namespace qv::ui {

// One stage in the lists that tell where an item drops: picture, chapter, name, and for an elite stage the
// entries left today or that it is not open yet.
struct SourceBoard {
  int stage = 0;
  std::shared_ptr<Sprite> node;
  std::shared_ptr<Sprite> icon;
  // Reads the entries anew; lists that show them call it when they come back to the screen.
  void refreshLimit();

  struct TitlePart {
    std::string text;
    Color3 color;
    double gap = 0;  // before it
  };
  // The chapter, and what follows it on the same line.
  void showTitle(const std::vector<TitlePart>& more);
  NodePtr title = nullptr;
};
SourceBoard createSourceBoard(int stage);

// Opens the map at the stage, or tells that it has not been reached. Trials are not looked for there.
void openSource(int stage);

}  // namespace qv::ui
