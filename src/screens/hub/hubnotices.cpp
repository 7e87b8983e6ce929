#include "net/notifydata.h"
#include "player/account.h"
#include "player/playerlimit.h"
#include "screens/hub/hubrules.h"
#include "screens/hub/mainscene.h"
#include "ui/guide.h"

namespace qv::ui {

void MainScene::refreshButtons() {
  for (const mainres::Place& place : mainres::buildings()) {
    if (const char* area = areaOf(place.key))
      buildings.setLocked(place.key, !playerlimit::checkAreaUnlock(player, area));
  }
  refreshShop("sshop");
  refreshShop("ssshop");
  refreshStarshop();
  refreshMailbox();
}

void MainScene::refreshShop(const std::string& key) {
  const SpecialShopState state = specialShopState(player, key);
  buildings.setVisible(key, state != SpecialShopState::hidden);
  buildings.setShopMode(
      key, state == SpecialShopState::summon ? Buildings::ShopMode::summon : Buildings::ShopMode::into);
}

void MainScene::refreshStarshop() {
  const bool open = isStarshopOpen(player);
  buildings.setVisible("starshop", open);
  if (!open) breakTeach("openStarshop");
}

// While the player stays on the hub, free chests come back to the tavern.
void MainScene::commonRefresh(double dt) {
  // Who has missed the only building that reacts sees the finger again.
  if (teachLayer) teachAt("FTintoMain", "tavern");
  constexpr double interval = 60;
  tavernTagTime += dt;
  if (tavernTagTime <= interval) return;
  tavernTagTime -= interval;
  refreshTavernTag();
}

void MainScene::refreshTavernTag() {
  buildings.setTag("tavern", checkTavernTag(player));
}

void MainScene::refreshMailbox() {
  const bool full = checkunreadMail(player);
  buildings.play("mailbox", full ? "Full" : "Empty");
  buildings.setTag("mailbox", full);
}

// Somebody attacked the player in the arena.
void MainScene::pvpNotifyChange() {
  buildings.setTag("pvp", playerlimit::checkAreaUnlock(player, "PVP") && getNotifyDataValue("PvpNotifyData"));
}

}  // namespace qv::ui
