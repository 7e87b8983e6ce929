#pragma once

#include <array>
#include <vector>

#include "battle/unit.h"
#include "ui/popwindow.h"

namespace qv::ui {

// Who is listed with the damage dealt: the first five of each side.
struct DamageList {
  explicit DamageList(const std::vector<battle::Unit*>& units);
  std::array<std::vector<const battle::Unit*>, 2> sides;  // the player's, the enemy's
  double largest = 0;                                     // of all units, listed or not
};

// A window with the damage that each fighter dealt, as bars and numbers that grow together.
class BattleStatist : public PopWindow {
 public:
  BattleStatist(const std::vector<battle::Unit*>& units, bool ofReplay);

 private:
  // A number on its way up.
  struct Count {
    std::shared_ptr<Label> label;
    double damage = 0;
  };
  void addRow(const battle::Unit& unit, int side, int place);
  void countUp(double dt);

  DamageList list;
  std::vector<Count> counts;
  double time = 0;
};

namespace battleStatist {
// Over the running screen. The units are those of the battle just ended; without any nothing opens.
void create(const std::vector<battle::Unit*>& units, bool ofReplay = false);
}  // namespace battleStatist

}  // namespace qv::ui
