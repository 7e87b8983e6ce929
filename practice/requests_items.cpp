/*
 * Makes, sells, puts on and enchants items at a player's request. The handlers check what the
 * tables allow, take the payment through the visit, and then hand out the product or change the
 * hero. Those that touch a hero finish with resetgs, so that the score they send back includes the
 * new item. itemRequests lists them under their request names.
 */
#include <algorithm>
#include <numeric>

#include "core/message.h"
#include "player/gamerules.h"
#include "player/stages.h"
#include "practice/visit.h"
#include "tables/parameter.h"

namespace practice {

namespace {

// An item without components in its recipe can't be crafted; otherwise it would cost no more than
// the gold. One piece is made per request.
void craft(Visit& visit, const Request& request) {
  int id = static_cast<int>(request.id("_equip_id"));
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
void compose(Visit& visit, const Request& request) {
  int product = static_cast<int>(request.id("_fragment"));
  auto composition = qv::compositionOf(product);
  visit.need(composition != nullptr);
  // The player says how many of the proper parts to use, and universal fragments fill the gap: of
  // 20 parts with 15 his own, 5 must be universal, and the recipe has to allow that many.
  int own = request.number("_frag_amount", 0, composition->count);
  int universal = composition->count - own;
  visit.need(universal <= composition->universalCount);
  // A hero can be had only once. For one already owned, evolve is the use of further stones.
  visit.need(qv::itemType(product) != "hero" || !visit.player.getHero(product));
  visit.payMoney(composition->expense);
  if (own > 0) visit.payItem(composition->piece, own);
  if (universal > 0) visit.payItem(qv::parameter::universal_fragment_id, universal);
  visit.player.addGood(product);
  visit.reply["_fragment_compose_reply"]["_result"] = "success";
}

void wear(Visit& visit, const Request& request) {
  qv::Hero& hero = request.hero("_hero_id");
  int slot = request.number("_item_pos", 1, 6);
  visit.need(!hero.hasEquipment(slot));
  // The player names only the slot; which item belongs there follows from the hero's plan, and 0
  // or less means none.
  int item = hero.plannedItem(slot);
  visit.need(item > 0 && qv::canWearEquip(visit.player, hero.tid(), item).can);
  visit.payItem(item);
  hero.equip(slot);
  hero.resetgs(powerOf(hero));
  visit.reply["_wear_equip_reply"]["_result"] = "success";
  visit.reply["_wear_equip_reply"]["_gs"] = hero.gs();
}

void sell(Visit& visit, const Request& request) {
  std::vector<ItemAmount> items = request.items("_item");
  visit.need(!items.empty());
  // Entries are paid for one by one, so an item listed twice has to be there for both.
  for (const ItemAmount& item : items) {
    auto profile = qv::itemProfile(item.id);
    visit.need(profile && profile->sellPrice > 0);
    visit.payItem(item.id, item.amount);
    // Widened before the multiplication, so that a large amount can't overflow an int.
    visit.player.addMoney(static_cast<std::int64_t>(profile->sellPrice) * item.amount);
  }
  visit.reply["_sell_item_reply"]["_result"] = true;
}

// Raises the enchantment of a worn item, with materials and gold or all the way with diamonds.
void enchant(Visit& visit, const Request& request) {
  qv::Hero& hero = request.hero("_heroid");
  int slot = request.number("_slot", 1, 6);
  int item = hero.getEquipid(slot);
  auto enchantment = qv::enchantmentOf(item);
  visit.need(enchantment != nullptr);
  // The prices of the single levels add up to the experience of a fully enchanted item, the
  // ceiling for both ways of paying.
  int top = std::accumulate(enchantment->prices.begin(), enchantment->prices.end(), 0);
  int before = hero.getEquipExp(slot);
  visit.need(before < top);
  int after = top;
  if (request.number("_op_type", 1, 2) == 2) {
    visit.needArea("Item One-Click-Upgrade");
    // The whole gap to the top is charged, and after keeps the value top that it was given above.
    visit.payDiamonds(static_cast<std::int64_t>(enchantment->oneClickUnitPrice * (top - before)));
  } else {
    std::vector<ItemAmount> materials = request.items("_materials");
    visit.need(!materials.empty());
    after = before;
    for (const ItemAmount& material : materials) {
      auto profile = qv::itemProfile(material.id);
      visit.need(profile != nullptr);
      visit.payItem(material.id, material.amount);
      after += profile->enhanceValue * material.amount;
    }
    // Experience beyond the top is lost, and gold is due only for what counts: from 90 with a top
    // of 100, materials worth 30 lead to 100 and cost gold for 10.
    after = std::min(after, top);
    visit.payMoney(static_cast<std::int64_t>(enchantment->unitPrice * (after - before)));
  }
  // The level is compared before and after, because experience may grow without reaching the next
  // one. Several levels gained at once count as one event.
  int level = qv::equipLvFromExp(item, before);
  hero.setItem(slot, item, after);
  if (qv::equipLvFromExp(item, after) > level) visit.record.refreshCommonRecord("enhanceLevelup");
  hero.resetgs(powerOf(hero));
  visit.reply["_hero_equip_upgrade_reply"]["_result"] = "success";
  visit.reply["_hero_equip_upgrade_reply"]["_hero"] = hero.data;
}

}  // namespace

// The span refers to a static table and so outlives the call.
std::span<const RequestKind> itemRequests() {
  static constexpr RequestKind requests[] = {
      {"equip_synthesis", craft, everywhere},
      {"fragment_compose", compose, everywhere},
      {"wear_equip", wear, everywhere},
      {"sell_item", sell, everywhere},
      {"hero_equip_upgrade", enchant, everywhere},
  };
  return requests;
}

}  // namespace practice
