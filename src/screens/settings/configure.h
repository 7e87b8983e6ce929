#pragma once

#include "ui/popwindow.h"

namespace qv::ui {

// The player's profile: head, name, levels and guild, and the ways to change them and the settings.
class Configure : public PopWindow {
 public:
  Configure();

 private:
  void createWindow();
  // A block of the layout, at a distance from the upper edge of the frame.
  void addBlock(const char* layout, double below);
  void createHeadIcon();
  void createName();
  void createRows();
  void registerButtons();

  void doRename();
  void doQuitGuild();
};

// Whether this build signs its players out from here.
bool showLogoff();

}  // namespace qv::ui
