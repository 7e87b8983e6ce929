#pragma once

#include <array>
#include <memory>
#include <optional>

#include "screens/frame/boardmotion.h"
#include "ui/nodetable.h"
#include "ui/surface.h"

namespace qv::ui {

class Framework;

// The column of shortcuts at the right edge of framed screens: heroes, bag, fragments, tasks and daily jobs.
// Its switch slides it out and in, and red marks tell where something can be done. On the hub it lies open
// and the map stays in use; elsewhere it dims the screen while it is open, and a tap beside it closes it.
class ShortcutBoard {
 public:
  explicit ShortcutBoard(Framework& frame);

  bool isOpen() const { return isShortcutOpen; }
  // Opens or closes it; without the animation it can only close. Nothing happens while it moves.
  void toggle(bool skipAnim = false);
  void scRefreshTags();

  // Lessons that lead to the heroes or to a task that is done. True when one of them is to be learned now.
  bool createEquipPropTT();
  bool createCompleteTaskTT();

 private:
  void scCreateBoard();
  void scCreateButtons();
  void registerSwitch(Surface& touches);
  void scCreateShadeLayer();
  void scDestroyShadeLayer();
  void setBoardHeight(double height);
  void hideButtons();

  void startMotion(BoardMotion::Direction direction);
  void moveBoard(double dt);
  void stopMotion();
  void sendOut(int slot);
  void takeIn(int slot);

  void clickButton(int slot);
  void openHeroPackage();
  void openPackage(const char* key);
  void endBoardLessons();
  // Shows one of two steps, by whether the board is open.
  bool teachEither(const char* closedStep, const char* openStep, int slot);

  Framework& frame;
  NodeTable sc_ui;
  Surface scTouchNode;  // gets the touches that the shade takes
  std::shared_ptr<engine::ColorLayer> scShadeLayer;
  std::array<NodePtr, 5> buttons;
  std::optional<BoardMotion> motion;
  bool isShortcutOpen = false;
  double switched = -toggleInterval;  // when he last clicked the switch
};

}  // namespace qv::ui
