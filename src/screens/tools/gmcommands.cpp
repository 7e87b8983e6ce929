/*
 * Turns the number box's text into numbers and builds the gm_cmd messages that change the player's
 * record. Hero commands work in two ways. Those that use changeHeroes alter the client's heroes
 * and then send them with syncHero; the others copy each hero into the message with addHero and
 * overwrite fields there, leaving the client's hero mostly as it was.
 */
#include "screens/tools/gmcommands.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/packing.h"
#include "host/protect.h"
#include "net/request.h"
#include "player/gamerules.h"
#include "player/player.h"
#include "tables/items.h"
#include "tables/parameter.h"
#include "tables/units.h"

namespace qv::gm {

namespace {

constexpr std::int64_t mostTyped = 9999999;
constexpr int topLevel = parameter::team_level_max;

// Appends six entries with no item in them, numbered from 1. Callers clear the list first, or the
// old entries would stay in front of these.
void emptySlots(Field slots) {
  for (int slot = 1; slot <= 6; ++slot) {
    Message item = slots.add();
    item["_index"] = slot;
    item["_item_id"] = 0;
    item["_exp"] = 0;
  }
}

// The hero's own values, for the caller to change.
Message addHero(Message& command, const Hero& hero) {
  Message record = command["_set_hero_info"].add();
  record["_tid"] = hero.tid();
  record["_level"] = hero.level();
  record["_stars"] = hero.stars();
  record["_rank"] = hero.rank();
  record["_exp"] = hero.exp();
  record["_gs"] = 0;
  record["_state"] = "idle";
  for (const Message& item : hero.data["_items"].records()) record["_items"].add(item);
  record["_skill_levels"] = hero.skillLevels();
  return record;
}

void setSkills(Message& record, int level) {
  // Parentheses give four skills of this level; braces would make a list of the two numbers 4 and
  // level.
  record["_skill_levels"] = std::vector<std::int64_t>(4, level);
}

// Nil matches every hero. Text may be the hero's own name or the translated name of its unit, if
// that has a profile.
bool isMeant(const Hero& hero, const Value& idOrName) {
  if (idOrName.isNil() || hero.tid() == idOrName.integer()) return true;
  const auto profile = unitProfile(hero.tid());
  return idOrName.isText() &&
         (hero.getName() == idOrName.text() || (profile && LSTR(profile->displayName) == idOrName.text()));
}

template <typename Change>
void changeHeroes(Change change) {
  for (const HeroPtr& hero : player.ownHeroes()) change(*hero);
  syncHero();
}

}  // namespace

// The entire text must be a number that fits 32 bits. Empty text, "12a" and "3000000000" all give
// nothing, and callers then use their default.
std::optional<std::int64_t> numberIn(std::string_view text) {
  std::int32_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (text.empty() || error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}

// Text that is no number counts as 0. "<-" turns "12" into "1", "5" into "0", and "0" into an
// empty box.
std::string afterKey(std::string_view text, std::string_view key) {
  const std::int64_t number = numberIn(text).value_or(0);
  if (key == "C") return "";
  if (key == "M") return std::to_string(mostTyped);
  if (key == "<-") return number == 0 ? "" : std::to_string(number / 10);
  // Below 1000000 another digit fits: "999999" and "9" make 9999999, the same value that "M"
  // gives. From seven digits on, digit keys change nothing.
  return number < 1000000 ? std::to_string(number * 10 + (key.front() - '0')) : std::string(text);
}

void send(Message command) {
  qv::send(std::move(command), "gm_cmd");
}

// A message has room for one currency, which is why grantAll sends gold and leaves diamonds to
// grantHeroes.
void setMoney(std::string_view type, std::int64_t amount) {
  Message command = upmsg("gm_cmd");
  command["_set_money"]["_type"] = type;
  command["_set_money"]["_amount"] = amount;
  send(std::move(command));
}

void addEveryItem(Message& command, int amount) {
  for (const DataRow* row : getDataTable("equip")->rows())
    command["_set_items"].add(packItem(row->integer("Item_ID"), amount));
}

void gmAddEquip(const Value& item, int n) {
  host::protect([&] {
    const int id = item.isText() ? itemNamed(item.text()) : item.integer();
    // An unknown item stops here, before the client has counted it or anything is sent.
    if (!itemProfile(id)) throw std::runtime_error("no item " + textOf(item));
    // Limited before both uses, so that client and server get the same count; 0 becomes 1.
    n = std::clamp(n, 1, parameter::max_item_amount);
    player.addEquip(id, n);
    Message command = upmsg("gm_cmd");
    command["_set_items"].add(packItem(id, n));
    send(std::move(command));
  });
}

void syncHero(const Value& idOrName) {
  Message command = upmsg("gm_cmd");
  for (const HeroPtr& hero : player.ownHeroes()) {
    if (isMeant(*hero, idOrName)) addHero(command, *hero);
  }
  send(std::move(command));
}

// Rank is worked out anew from the level, and the items are taken off. Experience and skills stay.
void setHeroLevels(int level) {
  changeHeroes([level](Hero& hero) {
    hero.data["_level"] = level;
    hero.data["_rank"] = heroLevel2Rank(level);
    hero.data.clear("_items");
    emptySlots(hero.data["_items"]);
  });
}

void setHeroStars(int stars) {
  changeHeroes([stars](Hero& hero) { hero.data["_stars"] = stars; });
}

void raiseSkills() {
  changeHeroes([](Hero& hero) { setSkills(hero.data, hero.level()); });
}

void resetSkills() {
  changeHeroes([](Hero& hero) { hero.data["_skill_levels"] = std::vector<std::int64_t>{1, 1, 21, 41}; });
}

void setAllHeroLevel(int level) {
  level = std::clamp(level, 1, topLevel);
  Message command = upmsg("gm_cmd");
  for (const HeroPtr& hero : player.ownHeroes()) {
    // Only the level is written to the client's hero; rank, stars, items and skills below change
    // in the message alone.
    hero->data["_level"] = level;
    Message record = addHero(command, *hero);
    record["_rank"] = heroLevel2Rank(level);
    record["_stars"] = lookupDataTable("Unit", "Initial Stars", hero->tid()).integer();
    record.clear("_items");
    emptySlots(record["_items"]);
    setSkills(record, level);
  }
  send(std::move(command));
}

void setAllHeroToAlmostRanking() {
  Message command = upmsg("gm_cmd");
  for (const HeroPtr& hero : player.ownHeroes()) {
    Message record = addHero(command, *hero);
    // A hero of rank 3 gets level 30; high ranks stop at the top level. The items stay as addHero
    // copied them.
    const int level = std::min(hero->rank() * 10, topLevel);
    record["_level"] = level;
    record["_exp"] = 0;
    setSkills(record, level);
  }
  send(std::move(command));
}

void grantAll() {
  Message command = upmsg("gm_cmd");
  command["_unlock_all_stages"] = 1;
  command["_get_all_heroes"] = 1;
  command["_set_recharge_sum"] = 999999;
  command["_set_player_level"] = topLevel;
  command["_set_money"]["_type"] = "gold";
  command["_set_money"]["_amount"] = 99999999;
  addEveryItem(command);
  send(std::move(command));
}

void grantHeroes() {
  constexpr int rank = 10;
  Message command = upmsg("gm_cmd");
  command["_set_money"]["_type"] = "diamond";
  command["_set_money"]["_amount"] = mostTyped;
  for (const HeroPtr& hero : player.ownHeroes()) {
    Message record = addHero(command, *hero);
    record["_level"] = topLevel;
    record["_stars"] = 5;
    record["_rank"] = rank;
    record["_exp"] = 0;
    record["_gs"] = 5000;
    record.clear("_items");
    const auto plan = rankPlan(hero->tid(), rank);
    for (int slot = 1; slot <= 6; ++slot) {
      Message item = record["_items"].add();
      item["_index"] = slot;
      // Slots count from 1 but the plan's items from 0. Without a plan for this hero and rank, the
      // slots are sent empty.
      item["_item_id"] = plan ? plan->items[static_cast<size_t>(slot) - 1] : 0;
      item["_exp"] = 2000;
    }
    setSkills(record, topLevel);
  }
  send(std::move(command));
}

}  // namespace qv::gm
