#include <algorithm>
#include <numeric>

#include "core/message.h"
#include "player/gamerules.h"
#include "player/playerlimit.h"
#include "player/stages.h"
#include "practice/visit.h"
#include "tables/parameter.h"

namespace practice {

namespace {

void craft(Visit& visit, const Message& request) {
  int id = static_cast<int>(request["_equip_id"].integer());
  auto recipe = qv::recipeOf(id);
  visit.need(recipe && !recipe->components.empty());
  visit.payMoney(recipe->expense);
  for (const qv::Recipe::Component& component : recipe->components) {
    visit.payItem(component.id, component.count);
  }
  visit.player.addEquip(id);
  visit.reply["_equip_synthesis_reply"]["_result"] = "success";
}

// Parts make an item or, from soul stones, a hero. Universal fragments stand in for some of them.
void compose(Visit& visit, const Message& request) {
  int product = static_cast<int>(request["_fragment"].integer());
  int own = static_cast<int>(request["_frag_amount"].integer());
  auto composition = qv::compositionOf(product);
  visit.need(composition != nullptr);
  int universal = composition->count - own;
  visit.need(own >= 0 && universal >= 0 && universal <= composition->universalCount);
  visit.need(qv::itemType(product) != "hero" || !visit.player.getHero(product));
  visit.payMoney(composition->expense);
  if (own > 0) visit.payItem(composition->piece, own);
  if (universal > 0) visit.payItem(qv::parameter::universal_fragment_id, universal);
  visit.player.addGood(product);
  visit.reply["_fragment_compose_reply"]["_result"] = "success";
}

void wear(Visit& visit, const Message& request) {
  qv::Hero& hero = visit.hero(request["_hero_id"].integer());
  int slot = static_cast<int>(request["_item_pos"].integer());
  visit.need(slot >= 1 && slot <= 6 && !hero.hasEquipment(slot));
  int item = hero.plannedItem(slot);
  visit.need(item > 0 && qv::canWearEquip(visit.player, hero.tid(), item).can);
  visit.payItem(item);
  hero.equip(slot);
  hero.resetgs(powerOf(hero));
  visit.reply["_wear_equip_reply"]["_result"] = "success";
  visit.reply["_wear_equip_reply"]["_gs"] = hero.gs();
}

void sell(Visit& visit, const Message& request) {
  std::vector<std::int64_t> words = request["_item"].integers();
  visit.need(!words.empty());
  for (std::int64_t word : words) {
    ItemAmount item = qv::analyzeItem(word);
    auto profile = qv::itemProfile(item.id);
    visit.need(profile && profile->sellPrice > 0);
    visit.payItem(item.id, item.amount);
    visit.player.addMoney(static_cast<std::int64_t>(profile->sellPrice) * item.amount);
  }
  visit.reply["_sell_item_reply"]["_result"] = true;
}

// Raises the enchantment of a worn item, with materials and gold or all the way with diamonds.
void enchant(Visit& visit, const Message& request) {
  qv::Hero& hero = visit.hero(request["_heroid"].integer());
  int slot = static_cast<int>(request["_slot"].integer());
  int item = hero.getEquipid(slot);
  auto enchantment = qv::enchantmentOf(item);
  visit.need(enchantment != nullptr);
  int top = std::accumulate(enchantment->prices.begin(), enchantment->prices.end(), 0);
  int before = hero.getEquipExp(slot);
  visit.need(before < top);
  int after = top;
  if (request["_op_type"].integer() == 2) {
    visit.need(qv::playerlimit::checkAreaUnlock(visit.player, "Item One-Click-Upgrade"));
    visit.payDiamonds(static_cast<std::int64_t>(enchantment->oneClickUnitPrice * (top - before)));
  } else {
    std::vector<std::int64_t> materials = request["_materials"].integers();
    visit.need(!materials.empty());
    after = before;
    for (std::int64_t word : materials) {
      ItemAmount material = qv::analyzeItem(word);
      auto profile = qv::itemProfile(material.id);
      visit.need(profile != nullptr);
      visit.payItem(material.id, material.amount);
      after += profile->enhanceValue * material.amount;
    }
    after = std::min(after, top);
    visit.payMoney(static_cast<std::int64_t>(enchantment->unitPrice * (after - before)));
  }
  int level = qv::equipLvFromExp(item, before);
  hero.setItem(slot, item, after);
  if (qv::equipLvFromExp(item, after) > level) visit.record.refreshCommonRecord("enhanceLevelup");
  hero.resetgs(powerOf(hero));
  visit.reply["_hero_equip_upgrade_reply"]["_result"] = "success";
  visit.reply["_hero_equip_upgrade_reply"]["_hero"] = hero.data;
}

constexpr RequestKind requests[] = {
    {"equip_synthesis", craft}, {"fragment_compose", compose},   {"wear_equip", wear},
    {"sell_item", sell},        {"hero_equip_upgrade", enchant},
};

}  // namespace

std::span<const RequestKind> itemRequests() {
  return requests;
}

}  // namespace practice
