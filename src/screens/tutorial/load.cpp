/*
 * Sets up the tutorial, the opening battle and the unlocks together.
 */
#include "screens/tutorial/openingbattle.h"
#include "screens/tutorial/tutorial.h"
#include "screens/tutorial/unlocks.h"

namespace qv::ui {

void loadTutorial() {
  tutorial::load();
  openingbattle::load();
  unlocks::load();
}

}  // namespace qv::ui
