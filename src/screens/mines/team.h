#pragma once

#include <cstdint>

#include "core/message.h"
#include "ui/popwindow.h"

namespace qv::ui {

// One defence point of a treasure: who holds it, and with which heroes. From here the player attacks it, or
// changes his own garrison, or gives the treasure up. The window waits on the map for whoever leaves it for a
// fight, and closes when its point has changed hands meanwhile.
class ExcavateTeam : public PopWindow {
 public:
  ExcavateTeam(std::int64_t excavateId, std::int64_t teamId);

  const std::int64_t excavateId, teamId;

 private:
  void enterExcavateTeam();
  // The treasure is there no more, or the point is not what it was.
  bool isOver() const;
  void watch(double dt);

  void initTeam(const Message& treasure, const Message& team);
  void initOwner(const Message& treasure, const Message& team);
  void initHeroes(const Message& team, bool own);
  void refreshOrigin(const Message& team);
  void refreshBaseRecord();
  void refreshVitalityCost();

  void enterExcavateChange();
  void giveUp();
  void attack();
  void askToLeaveOther();
  void gotoPrepare();

  std::string owner;  // who held the treasure when the window opened
  bool isMultiEnter = false;
  double recordAge = 0;
};

// Opens the window. With `skipWindow`, a player who has no heroes there yet sends some at once.
void openTeam(std::int64_t excavateId, std::int64_t teamId, bool skipWindow = false);

}  // namespace qv::ui
