#include "screens.h"
#include "screens/battle/practicebattle.h"

namespace bench {

// A frame of ten heroes who fight with missiles, effects and numbers: the simulation, everything that moves,
// and the drawing in software.
void battleScreen() {
  constexpr int arena = -1;
  const auto scene = qv::ui::startPracticeBattle(arena);
  ::engine::director().step(0);
  measureFrames("battle_screen", *scene, 60 * 20);
  expectReached(scene->simulation().running, "a fight to the end of its measurement");
  ::engine::director().reset();
}

}  // namespace bench
