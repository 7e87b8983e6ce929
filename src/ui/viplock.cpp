/*
 * Hangs a lock with the needed VIP level on a button whose area is still closed to the player, and
 * checks twice a second whether it should still show.
 */
#include "ui/viplock.h"

#include "core/text.h"
#include "player/player.h"
#include "player/playerlimit.h"
#include "view/placement.h"

namespace qv::ui {

void addVipLock(const NodePtr& button, const std::string& area) {
  constexpr double patience = 0.5;  // seconds between two looks at the player's level
  if (!button || playerlimit::checkAreaUnlock(player, area)) return;
  auto lock = addPicture(button, "UI/alpha/HVGA/pvp/pvp_battle_lock.png",
                         {-18, button->contentSize().height - 16}, 3);
  addText(lock, T("VIP %d", playerlimit::getAreaUnlockvip(area)), {15, -7},
          {.size = 14, .anchor = middleAnchor});
  // The lock runs this action itself, so a plain reference is enough; a shared pointer in it would
  // make the lock keep itself alive. An opened area hides the lock but does not remove it.
  lock->run(
      engine::repeatForever(engine::sequence({engine::delay(patience), engine::call([&lock = *lock, area] {
                                                lock.setVisible(!playerlimit::checkAreaUnlock(player, area));
                                              })})));
}

}  // namespace qv::ui
