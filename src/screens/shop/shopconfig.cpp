/*
 * Holds two fixed tables, one of shops by number and one of coins by name, and words the messages
 * that depend on them. The shop screen keeps a reference to its entry, while coins are asked for
 * by name and come back as a finished text or a message on the screen.
 */
#include "screens/shop/shopconfig.h"

#include <map>

#include "core/localstring.h"
#include "core/text.h"
#include "player/shops.h"
#include "ui/handydialog.h"
#include "ui/toast.h"

namespace qv::ui {

namespace {

struct Coin {
  const char* name;
  // Diamonds can be bought; the others must be won.
  const char* tooFewToBuy = nullptr;
  const char* tooFewToRefresh = nullptr;
};

// An unknown name makes at() throw, and gold is one of those: it must be dealt with before this is
// called.
const Coin& coinOf(std::string_view payType) {
  static const std::map<std::string_view, Coin> coins = {
      {"diamond", {"SHOP.DIAMONDS"}},
      {"crusadepoint",
       {"SHOP.INTERFAX_COINS", "SHOP.INSUFFIENT_INTERFAX_COINS_THUS_YOU_CAN_NOT_BUY",
        "SHOP.INSUFFIENT_INTERFAX_COINS_THUS_YOU_CAN_NOT_REFRESH"}},
      {"arenapoint",
       {"SHOP.GLADIATOR_COINS", "SHOP.INSUFFIENT_GLADIATOR_COINS_THUS_YOU_CAN_NOT_BUY",
        "SHOP.INSUFFIENT_GLADIATOR_COINS_THUS_YOU_CAN_NOT_REFRESH"}},
      {"guildpoint", {"marketconfig.1.10.1.002", "shop.1.10.1.001", "marketconfig.1.10.1.001"}}};
  return coins.at(payType);
}

}  // namespace

// The table is built on the first call and never changed, so the reference stays good for the
// whole run. Fields that an entry leaves out take the defaults of ShopConfig, and a number that is
// not listed throws.
const ShopConfig& shopConfig(int shop) {
  static const std::map<int, ShopConfig> all = {
      {commonShop,
       {.name = "common",
        .titleBackground = "map-title-bg",
        .title = "shop_title_1",
        .head = "shop_head",
        .lesson = "openShop",
        .needsFastSell = true}},
      {specialShop,
       {.name = "special",
        .title = "shop_title_2",
        .head = "shop_head_2",
        .lesson = "openSpecialShop",
        .needsFastSell = true}},
      {soSpecialShop,
       {.name = "soSpecial",
        .title = "shop_title_3",
        .head = "shop_head_3",
        .lesson = "openSoSpecialShop",
        .needsFastSell = true}},
      {crusadeShop,
       {.name = "crusade",
        .titleBackground = "shop_title_bg_purple",
        .title = "shop_title_crusade",
        .head = "shop_head_tb",
        .needsOpen = true}},
      {arenaShop, {.name = "pvp", .title = "shop_title_arena", .head = "shop_head_panda", .needsOpen = true}},
      {guildShop,
       {.name = "guild",
        .titleBackground = "shop_title_bg_guild",
        .title = "shop_title_guild",
        .head = "shop_head_guild",
        .needsOpen = true}},
      {starShop,
       {.name = "star",
        .frame = "shop_star_frame",
        .titleBackground = nullptr,
        .title = "shop_star_title",
        .head = "shop_star_head",
        .bubble = "shop_star_talk_bg_frame",
        .costColor = {150, 236, 255},
        .lesson = "openStarshop"}}};
  return all.at(shop);
}

std::string coinsBeside(int amount, std::string_view payType) {
  return T(LSTR(coinOf(payType).name), amount);
}

// Gold has no entry and the diamond's two texts are null, so both must return before the lookup.
// The other coins get a toast that fits what the player was about to do.
void tellTooPoor(std::string_view payType, Expense expense) {
  if (payType == "gold") {
    return showHandyDialog(HandyDialog::useMidas);
  }
  if (payType == "diamond") return showHandyDialog(HandyDialog::toRecharge);
  const Coin& coin = coinOf(payType);
  showToast(T(LSTR(expense == Expense::goods ? coin.tooFewToBuy : coin.tooFewToRefresh)));
}

}  // namespace qv::ui
