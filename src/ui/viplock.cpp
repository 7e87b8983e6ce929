#include "ui/viplock.h"

#include "core/text.h"
#include "player/player.h"
#include "player/playerlimit.h"
#include "view/placement.h"

namespace qv::ui {

NodePtr addVipLock(const NodePtr& button, std::string_view area) {
  if (playerlimit::checkAreaUnlock(player, area)) return nullptr;
  auto lock = addPicture(button, "UI/alpha/HVGA/pvp/pvp_battle_lock.png",
                         {-18, button->contentSize().height - 16}, 3);
  addText(lock, T("VIP %d", playerlimit::getAreaUnlockvip(area)), {15, -7},
          {.size = 14, .anchor = middleAnchor});
  return lock;
}

}  // namespace qv::ui
