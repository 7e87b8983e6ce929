/*
 * Changes a player's heroes on request: rank, stars, skills and experience, and the split that
 * undoes them all. A handler that changes a hero finds him, has the visit check conditions and
 * take payment, makes the change and fills in the visit's reply. resetgs follows the change,
 * because powerOf reckons from the hero as he then stands. returnOf prices what a hero has cost,
 * for the preview as well as for the split, so that both show the same; itemsWorth turns
 * experience and enchantment back into items. heroRequests ties the handlers to their request
 * names.
 */
#include <algorithm>
#include <map>

#include "core/datatable.h"
#include "core/message.h"
#include "core/time.h"
#include "player/dailycounts.h"
#include "player/heroslots.h"
#include "player/stages.h"
#include "practice/letters.h"
#include "practice/visit.h"
#include "tables/parameter.h"
#include "tables/skillgroups.h"

namespace practice {

namespace {

using qv::lookupDataTable;

// Experience pills or enchanting materials that are worth so much experience together, in few pieces.
std::vector<ItemAmount> itemsWorth(int value, qv::ConsumeType type) {
  // Worth comes first in the pair so that the sort goes by it; the reversed iterators put the
  // dearest piece in front.
  std::vector<std::pair<int, int>> worth;
  for (int id : qv::itemsOf(qv::ItemCategory::CONSUMABLES)) {
    auto item = qv::itemProfile(id);
    if (item->consumeType != type) continue;
    worth.emplace_back(type == qv::ConsumeType::EXPERIENCE_PILL ? item->exp : item->enhanceValue, id);
  }
  std::sort(worth.rbegin(), worth.rend());
  std::vector<ItemAmount> items;
  for (auto [each, id] : worth) {
    // Takes as many as fit of the dearest piece, then of the next: with pieces worth 60 and 10, a
    // value of 130 gives two and one. A rest smaller than the cheapest piece is dropped. Pieces
    // worth nothing must be skipped before the division.
    if (each <= 0 || value < each) continue;
    items.push_back({id, std::min(value / each, qv::parameter::max_item_amount)});
    value %= each;
  }
  return items;
}

// One rank up. The enchantment of the six items comes back as enchanting materials.
void upgrade(Visit& visit, const Request& request) {
  qv::Hero& hero = request.hero("_hero_id");
  visit.need(qv::canAdvance(hero));
  // Summed before the hero advances, while his slots still hold the items of the old rank.
  int enchantment = 0;
  for (int slot = 1; slot <= qv::equipSlots; ++slot) enchantment += hero.getEquipExp(slot);
  hero.upgrade();
  hero.resetgs(powerOf(hero));
  Message reply = visit.reply["_hero_upgrade_reply"].makeRecord();
  reply["_result"] = "success";
  reply["_hero"] = hero.data;
  for (const ItemAmount& material : itemsWorth(enchantment, qv::ConsumeType::ENCHANTING)) {
    visit.player.addEquip(material.id, material.amount);
    reply["_items"].add(qv::packItem(material.id, material.amount));
  }
}

// A further star or, for a hero that the player lacks, the summons.
void evolve(Visit& visit, const Request& request) {
  int tid = static_cast<int>(request.id("_heroid"));
  auto composition = qv::compositionOf(tid);
  visit.need(composition && qv::itemType(tid) == "hero", "hero_not_found");
  int stone = composition->piece;
  if (qv::HeroPtr hero = visit.player.getHero(tid)) {
    // The row of the star to be reached holds the price of reaching it. Past the last star there
    // is no row, and the request is refused.
    const qv::DataRow* next = qv::getDataTable("HeroStars")->row(hero->stars() + 1);
    visit.need(next);
    visit.payMoney(next->integer("Upgrade Price"));
    visit.payItem(stone, next->integer("Upgrade Fragments"));
    hero->evolve();
  } else {
    const qv::DataRow* first =
        qv::getDataTable("HeroStars")->row(lookupDataTable("Unit", "Initial Stars", tid).integer());
    visit.need(first);
    visit.payMoney(first->integer("Summon Price"));
    visit.payItem(stone, first->integer("Summon Fragments"));
    visit.player.addHero(tid);
  }
  // Looked up again, since a summoned hero did not exist when the branch was chosen.
  qv::Hero& hero = visit.hero(tid);
  hero.resetgs(powerOf(hero));
  visit.reply["_hero_evolve_reply"]["_result"] = "success";
  visit.reply["_hero_evolve_reply"]["_hero"] = hero.data;
}

// Each word of the order packs a slot and a number of levels. Levels are paid and raised one at a
// time, while the skill points are added up over all words and taken together at the end.
void trainSkills(Visit& visit, const Request& request) {
  qv::Hero& hero = request.hero("_heroid");
  int points = 0;
  for (std::int64_t word : request.ids("_order")) {
    int slot = qv::bits(word, 0, 4);
    int count = qv::bits(word, 4, 11);
    // Read afresh for each word, so that a second word for the same slot goes on from the level
    // that the first one reached.
    std::vector<std::int64_t> levels = hero.skillLevels();
    auto skill = qv::skillSlot(hero.tid(), slot);
    visit.need(slot <= static_cast<int>(levels.size()) && count > 0);
    visit.need(skill && hero.rank() >= skill->unlock);
    // The price stands in the row of the level being left: going from 3 to 5 pays rows 3 and 4. A
    // skill can't pass its hero's level, so this needs a hero of level 5 or more.
    for (int level = static_cast<int>(levels[slot - 1]); count-- > 0; ++level, ++points) {
      visit.need(level < hero.level());
      const qv::DataRow* row = qv::getDataTable("SkillLevels")->row(level);
      visit.need(row);
      visit.payMoney(row->integer("Price"));
      hero.strenHeroSkill(slot);
    }
  }
  visit.need(points > 0 && qv::getSkillLvupChance(visit.player).points >= points);
  qv::addSkillPoint(visit.player, -points);
  visit.record.refreshCommonRecord("skillUpgradeSuccess", points);
  hero.resetgs(powerOf(hero));
  visit.reply["_skill_levelup_reply"]["_result"] = "success";
  visit.reply["_skill_levelup_reply"]["_gs"] = hero.gs();
}

// Also serves buySkillPoints as its answer, which is why it copies the whole record of skill
// points.
void skillPoints(Visit& visit, const Request&) {
  visit.reply["_sync_skill_stren_reply"]["_skill_level_up"] =
      visit.player.record()["_skill_level_up"].record();
}

void buySkillPoints(Visit& visit, const Request& request) {
  visit.payDiamonds(qv::getSkillResetCost(visit.player));
  // Taken before the record is touched below, as is the cost above, so both rest on the resets
  // made so far.
  int times = qv::getSkillResetTimes(visit.player) + 1;
  qv::addSkillPoint(visit.player, qv::getMaxSkillChance(visit.player));
  Field points = visit.player.record()["_skill_level_up"];
  points["_reset_times"] = times;
  points["_last_reset_date"] = visit.now();
  skillPoints(visit, request);
}

// The request packs the item and its amount into one number. The experience per piece must be
// positive, which keeps other goods from being eaten.
void feed(Visit& visit, const Request& request) {
  qv::Hero& hero = request.hero("_hero_id");
  ItemAmount food = qv::analyzeItem(request.id("_item_id"));
  auto item = qv::itemProfile(food.id);
  visit.need(item && item->exp > 0);
  visit.payItem(food.id, food.amount);
  hero.addExp(visit.player, item->exp * food.amount);
  hero.resetgs(powerOf(hero));
  visit.reply["_consume_item_reply"]["_hero"] = hero.data;
}

// Splitting takes a hero back to his beginnings, once, and gives back what he has cost.

constexpr std::int64_t splitPeriod = 7 * qv::oneDay;

// The account holds one entry for each split, so the occurrences of the hero's id are his splits.
// split demands that there be none.
int timesSplit(const Visit& visit, int tid) {
  std::vector<std::int64_t> split = visit.account.stored["_split"].integers();
  return static_cast<int>(std::count(split.begin(), split.end(), tid));
}

// The entries of stones are alternatives and not a sum: split sends one of them, while splitReturn
// shows them all beside the items.
struct SplitReturn {
  std::vector<ItemAmount> items;
  std::vector<ItemAmount> stones;  // one kind of them, as the player chooses
  int gold = 0;
  int skillPoints = 0;
};

// Reckons from the hero and the player's bag as they are, so it has to run before split takes the
// stones and resets the hero.
SplitReturn returnOf(Visit& visit, const qv::Hero& hero) {
  // Counts the gear of every rank already passed, by its plan, and then what he wears now. A map
  // merges items that were used more than once.
  std::map<int, int> gear;
  for (int rank = 1; rank < hero.rank(); ++rank) {
    if (auto plan = qv::rankPlan(hero.tid(), rank)) {
      for (int item : plan->items) ++gear[item];
    }
  }
  int enchantment = 0;
  for (int slot = 1; slot <= qv::equipSlots; ++slot) {
    ++gear[hero.getEquipid(slot)];
    enchantment += hero.getEquipExp(slot);
  }
  // An empty slot has been counted as item 0, which is no item.
  gear.erase(0);
  SplitReturn back;
  for (auto [item, amount] : gear) back.items.push_back({item, amount});

  // His experience counts only from his present level, so the levels below are added: at level 3
  // with 50 points it is 50 plus the rows of levels 1 and 2.
  int exp = hero.exp();
  for (int level = 1; level < hero.level(); ++level) {
    exp += lookupDataTable("Levels", "Exp", level).integer();
  }
  for (auto [value, type] : {std::pair(exp, qv::ConsumeType::EXPERIENCE_PILL),
                             std::pair(enchantment, qv::ConsumeType::ENCHANTING)}) {
    std::vector<ItemAmount> worth = itemsWorth(value, type);
    back.items.insert(back.items.end(), worth.begin(), worth.end());
  }

  // A new hero has some skill levels for nothing. Only those above them were bought, each for one
  // skill point and the gold of its row, as in trainSkills.
  std::vector<std::int64_t> first = qv::newHeroRecord(hero.tid())["_skill_levels"].integers();
  std::vector<std::int64_t> levels = hero.skillLevels();
  for (size_t slot = 0; slot < std::min(first.size(), levels.size()); ++slot) {
    for (std::int64_t level = first[slot]; level < levels[slot]; ++level, ++back.skillPoints) {
      back.gold += lookupDataTable("SkillLevels", "Price", level).integer();
    }
  }

  // His own stones, or as many of one of two other heroes.
  auto composition = qv::compositionOf(hero.tid());
  visit.need(composition != nullptr);
  // The stones still in the bag count too, because split takes them away. To these come the
  // fragments for each star above the initial ones: from 2 stars to 4, rows 3 and 4.
  int stones = visit.player.getEquipAmount(composition->piece);
  int stars = lookupDataTable("Unit", "Initial Stars", hero.tid()).integer();
  while (++stars <= hero.stars())
    stones += lookupDataTable("HeroStars", "Upgrade Fragments", stars).integer();
  std::vector<int> kinds = qv::itemsOf(qv::ItemCategory::SOUL_STONE);
  // Up to three kinds are offered, his own first and then its neighbours in the list, going round
  // at the end: in a list of ten, place 9 is followed by 0 and 1.
  size_t place =
      static_cast<size_t>(std::find(kinds.begin(), kinds.end(), composition->piece) - kinds.begin());
  for (size_t next = 0; stones > 0 && next < std::min<size_t>(kinds.size(), 3); ++next) {
    back.stones.push_back(
        {kinds[(place + next) % kinds.size()], std::min(stones, qv::parameter::max_item_amount)});
  }
  return back;
}

qv::Value wordsOf(const std::vector<ItemAmount>& items) {
  qv::Value words = qv::Value::table();
  for (const ItemAmount& item : items) words.append(qv::packItem(item.id, item.amount));
  return words;
}

void splitData(Visit& visit, const Request&) {
  Message reply = visit.reply["_query_split_data_reply"].makeRecord();
  for (const qv::HeroPtr& hero : visit.player.ownHeroes()) {
    // Such a hero has no levels or ranks to give back and isn't listed.
    if (hero->level() == 1 && hero->rank() == 1) continue;
    Message entry = reply["_heroes"].add();
    entry["_tid"] = hero->tid();
    entry["_end_point"] = visit.now() + splitPeriod;
    entry["_split_times"] = timesSplit(visit, hero->tid());
  }
}

void splitReturn(Visit& visit, const Request& request) {
  SplitReturn back = returnOf(visit, request.hero("_tid"));
  std::vector<ItemAmount> items = back.items;
  items.insert(items.end(), back.stones.begin(), back.stones.end());
  Message reply = visit.reply["_query_split_return_reply"].makeRecord();
  reply["_items"] = wordsOf(items);
  reply["_gold"] = back.gold;
  reply["_skill_point"] = back.skillPoints;
}

// What he has cost comes by mail, stones included: none of his stay with the player.
void split(Visit& visit, const Request& request) {
  qv::Hero& hero = request.hero("_tid");
  int tid = hero.tid();
  visit.need(hero.state() == "idle", "hero_state_not_meet");
  visit.need(timesSplit(visit, tid) == 0);
  // Has to come before the stones are consumed and the record is replaced, since it reads both.
  SplitReturn back = returnOf(visit, hero);
  if (!back.stones.empty()) {
    // Without a choice the player gets the first kind, the hero's own stones. A choice that
    // returnOf did not offer is refused.
    std::int64_t wanted = request.has("_stone_id") ? request.id("_stone_id") : back.stones.front().id;
    auto chosen = std::find_if(back.stones.begin(), back.stones.end(),
                               [&](const ItemAmount& stone) { return stone.id == wanted; });
    visit.need(chosen != back.stones.end());
    back.items.push_back(*chosen);
  }
  int stone = qv::compositionOf(tid)->piece;
  visit.player.consumeEquip(stone, visit.player.getEquipAmount(stone));
  // Replaces the hero's record, so the reply below fetches him by his id instead of going on with
  // the reference from above.
  visit.player.resetHero(qv::newHeroRecord(tid));
  visit.account.stored["_split"].add(tid);
  sendLetter(visit, Letter::heroSplit, {},
             {{"_money", back.gold}, {"_skill_point", back.skillPoints}, {"_items", wordsOf(back.items)}});
  visit.reply["_split_hero_reply"]["_result"] = "success";
  visit.reply["_split_hero_reply"]["_hero"] = visit.hero(tid).data;
}

}  // namespace

// The table is static, so the span stays valid after the return. A new handler is reached only
// through an entry here.
std::span<const RequestKind> heroRequests() {
  static constexpr RequestKind requests[] = {
      {"hero_upgrade", upgrade, everywhere},
      {"hero_evolve", evolve, everywhere},
      {"skill_levelup", trainSkills, "SkillUpgrade"},
      {"sync_skill_stren", skillPoints, everywhere},
      {"buy_skill_stren_point", buySkillPoints, "Skill Upgrade CD Reset"},
      {"consume_item", feed, everywhere},
      {"query_split_data", splitData, everywhere},
      {"query_split_return", splitReturn, everywhere},
      {"split_hero", split, everywhere},
  };
  return requests;
}

}  // namespace practice
