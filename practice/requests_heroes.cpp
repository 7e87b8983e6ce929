#include <algorithm>

#include "core/datatable.h"
#include "net/dailycounts.h"
#include "net/playerlimit.h"
#include "net/request.h"
#include "practice/visit.h"
#include "tables/parameter.h"

namespace practice {

namespace {

using qv::lookupDataTable;

// One rank up. The enchantment of the six items comes back as enchanting materials.
void upgrade(Visit& visit, const Message& request) {
  qv::Hero& hero = visit.hero(request["_hero_id"].integer());
  visit.need(hero.canUpgrade() && hero.rank() < qv::parameter::unit_max_rank);
  int enchantment = 0;
  for (int slot = 1; slot <= 6; ++slot) enchantment += hero.getEquipExp(slot);
  hero.upgrade();
  hero.resetgs(powerOf(hero));
  Message reply = visit.reply["_hero_upgrade_reply"].makeRecord();
  reply["_result"] = "success";
  reply["_hero"] = hero.data;
  for (int material : {370, 369, 368}) {
    int value = lookupDataTable("equip", "Enhance Value", material).integer();
    int amount = value > 0 ? enchantment / value : 0;
    if (amount == 0) continue;
    enchantment -= amount * value;
    visit.player.addEquip(material, amount);
    reply["_items"].add(qv::packItem(material, amount));
  }
}

// A further star or, for a hero that the player lacks, the summons.
void evolve(Visit& visit, const Message& request) {
  int tid = static_cast<int>(request["_heroid"].integer());
  int stone = lookupDataTable("fragment", "Fragment ID", tid).integer();
  visit.need(stone > 0, "hero_not_found");
  if (qv::HeroPtr hero = visit.player.getHero(tid)) {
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
  qv::Hero& hero = visit.hero(tid);
  hero.resetgs(powerOf(hero));
  visit.reply["_hero_evolve_reply"]["_result"] = "success";
  visit.reply["_hero_evolve_reply"]["_hero"] = hero.data;
}

void trainSkills(Visit& visit, const Message& request) {
  qv::Hero& hero = visit.hero(request["_heroid"].integer());
  int points = 0;
  for (std::int64_t word : request["_order"].integers()) {
    int slot = qv::bits(word, 0, 4);
    int count = qv::bits(word, 4, 11);
    std::vector<std::int64_t> levels = hero.skillLevels();
    visit.need(slot >= 1 && slot <= static_cast<int>(levels.size()) && count > 0);
    for (int level = static_cast<int>(levels[slot - 1]); count-- > 0; ++level, ++points) {
      visit.need(level < hero.level());
      visit.payMoney(lookupDataTable("SkillLevels", "Price", level).integer());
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

void skillPoints(Visit& visit, const Message&) {
  qv::getSkillLvupChance(visit.player);
  visit.reply["_sync_skill_stren_reply"]["_skill_level_up"] =
      visit.player.record()["_skill_level_up"].record();
}

void buySkillPoints(Visit& visit, const Message& request) {
  visit.need(qv::playerlimit::checkAreaUnlock(visit.player, "Skill Upgrade CD Reset"));
  visit.payDiamonds(qv::getSkillResetCost(visit.player).value_or(0));
  int times = qv::getSkillResetTimes(visit.player) + 1;
  qv::getSkillLvupChance(visit.player);
  qv::addSkillPoint(visit.player, qv::getMaxSkillChance(visit.player));
  Field points = visit.player.record()["_skill_level_up"];
  points["_reset_times"] = times;
  points["_last_reset_date"] = visit.now();
  skillPoints(visit, request);
}

void feed(Visit& visit, const Message& request) {
  qv::Hero& hero = visit.hero(request["_hero_id"].integer());
  ItemAmount food = qv::analyzeItem(request["_item_id"].integer());
  int exp = lookupDataTable("equip", "Exp", food.id).integer();
  visit.need(exp > 0);
  visit.payItem(food.id, food.amount);
  hero.addExp(visit.player, exp * food.amount);
  hero.resetgs(powerOf(hero));
  visit.reply["_consume_item_reply"]["_hero"] = hero.data;
}

// No hero is offered for splitting.
void splitData(Visit& visit, const Message&) {
  visit.reply["_query_split_data_reply"].makeRecord();
}

constexpr RequestKind requests[] = {
    {"hero_upgrade", upgrade},
    {"hero_evolve", evolve},
    {"skill_levelup", trainSkills},
    {"sync_skill_stren", skillPoints},
    {"buy_skill_stren_point", buySkillPoints},
    {"consume_item", feed},
    {"query_split_data", splitData},
};

}  // namespace

std::span<const RequestKind> heroRequests() {
  return requests;
}

}  // namespace practice
