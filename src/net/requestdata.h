#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/packing.h"

// What a request carries for its reply: the costs and gains that the dispatcher books in the player model
// once the server has agreed. Each goes with one type of request, named behind it.
namespace qv {

struct ExitStage {  // exit_stage, and the `_end_battle` of ladder
  int stage = 0;
  int result = 0;  // 0 victory, 1 defeat, 2 quit, 3 time-out
};

struct EatExp {  // consume_item
  int id = 0;
  int amount = 0;
};

struct EquipCraft {  // equip_synthesis
  int id = 0;
  std::vector<ItemAmount> components;
  int expense = 0;
};

struct PutOn {  // wear_equip
  int hid = 0;
  int sid = 0;  // slot
  int eid = 0;  // item
};

struct SellItem {  // sell_item
  std::vector<ItemAmount> items;
  std::int64_t income = 0;
};

struct FragmentCompose {  // fragment_compose
  int id = 0;             // the fragment item
  int fragmentAmount = 0;
  int universalAmount = 0;
  int cost = 0;
  int makeId = 0;  // an item above 100, a hero below
};

struct EquipUpgrade {  // hero_equip_upgrade
  int hid = 0;
  int slot = 0;
  bool rmb = false;  // paid with diamonds; else with gold and materials
  int cost = 0;
  std::vector<ItemAmount> mts;
};

struct OpenShop {  // open_shop, when it summons a merchant
  int cost = 0;
};

struct ShopRefresh {  // shop_refresh
  bool paid = false;
};

struct ShopPurchase {  // shop_consume
  int shop = 0;
  int slot = 0;
  int item = 0;
  int amount = 0;
  std::string pay;  // the currency
  std::int64_t cost = 0;
};

struct ResetElite {  // reset_elite
  bool isPay = false;
  int cost = 0;
  int stage = 0;
};

struct Sweep {  // sweep_stage
  bool free = true;
  int times = 1;
  int power = 0;  // vitality of one run
  int cost = 0;
  int stage = 0;
};

struct BuySkillPoints {  // buy_skill_stren_point
  int cost = 0;
};

struct TavernDraw {  // tavern_draw
  std::string type;  // "bronze", "silver", "gold", "magic", or "stone" for the star shop
  bool isFree = false;
  bool ten = false;
  bool gold = false;  // paid in gold; else in diamonds
  int cost = 0;
};

struct Evolve {  // hero_evolve
  int hid = 0;
  int id = 0;  // the soul stone
  int amount = 0;
  int cost = 0;
};

struct BuyVitality {  // buy_vitality
  int cost = 0;
};

struct VipGift {  // get_vip_gift
  int vip = 0;
};

struct DailyLogin {  // ask_daily_login
  std::string type;  // "all", "common" or "vip"
};

struct SetName {  // set_name
  std::string name;
  int cost = 0;
};

struct SetAvatar {  // set_avatar
  int id = 0;
};

struct SetGarrison {  // the `_set_excavate_team` of excavate
  std::int64_t treasure = 0;
  std::vector<int> heroes;
};

struct WithdrawHero {  // its `_withdraw_excavate_hero`
  int hero = 0;
};

struct GiveUpTreasure {  // its `_drop_excavate`
  std::int64_t treasure = 0;
};

struct ReadMail {  // read_mail
  std::int64_t id = 0;
};

}  // namespace qv
