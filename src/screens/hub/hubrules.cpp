/*
 * Answers what the hub has to know about the player: which area a building depends on, whether a
 * merchant is there or can be called, and whether a free chest waits. The answers are worked out
 * anew from the player and the data tables at each call.
 */
#include "screens/hub/hubrules.h"

#include <map>

#include "core/datatable.h"
#include "player/shops.h"
#include "player/tavern.h"

namespace qv::ui {

namespace {

// The column that holds who may call a merchant, and for how much.
ColumnName summonColumn(const std::string& building) {
  return building == "sshop" ? ColumnName("Summon Special Shop") : "Summon So Special Shop";
}

}  // namespace

const char* areaOf(const std::string& building) {
  static const std::map<std::string, const char*> areas = {
      {"defence", "COT"},    {"pvp", "PVP"},           {"shop", "shop"},       {"handbook", "Guild"},
      {"estren", "Enhance"}, {"exercise", "Exercise"}, {"volcano", "Crusade"}, {"excavate", "Excavate"}};
  auto found = areas.find(building);
  return found == areas.end() ? nullptr : found->second;
}

// Every key but "sshop" counts as the other merchant, so only the keys of these two belong here.
int shopIdOf(const std::string& building) {
  return building == "sshop" ? specialShop : soSpecialShop;
}

int summonPrice(const std::string& building) {
  // The row is fixed, so earlier calls do not raise the price.
  return lookupDataTable("GradientPrice", summonColumn(building), 1).integer();
}

SpecialShopState specialShopState(const Player& who, const std::string& building) {
  // A merchant who is there comes first, whatever the VIP level.
  if (checkShopValid(who, shopIdOf(building))) return SpecialShopState::into;
  const bool mayCall = lookupDataTable("VIP", summonColumn(building), who.vipLevel()).present();
  return mayCall ? SpecialShopState::summon : SpecialShopState::hidden;
}

bool isStarshopOpen(const Player& who) {
  return checkShopValid(who, starShop) && !checkShopGoodsEmpty(who, starShop);
}

bool checkTavernTag(const Player& who) {
  for (const char* box : {"bronze", "gold"}) {
    if (isTavernFree(who, box)) return true;
  }
  return false;
}

}  // namespace qv::ui
