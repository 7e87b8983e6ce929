#pragma once

#include <string>

#include "ui/nodetable.h"

namespace qv::ui {

class Framework;

// The player's head in the corner of the hub, with name, team level and VIP badge. It opens the settings; the
// button that opens the chat belongs to it.
class HeadBlock {
 public:
  explicit HeadBlock(Framework& frame);

  // Draws head and name anew.
  void refresh();
  // Follows the player.
  void update();

 private:
  void addHead();
  void addName();
  void refreshHeadVip();
  void refreshHeadName();
  void refreshHeadLevel();

  Framework& frame;
  NodeTable ui;
  std::string playerName;
  int avatarid = 0;
  int vip = 0;
  int playerLevel = 0;
};

}  // namespace qv::ui
