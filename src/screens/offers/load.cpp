/*
 * Joins the offers to the program through activities::load(), which registers their listeners and
 * screens.
 */
#include "screens/offers/activities.h"

namespace qv::ui {

void loadOffers() {
  activities::load();
}

}  // namespace qv::ui
