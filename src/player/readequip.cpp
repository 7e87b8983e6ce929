/*
 * Combines the item tables with the player's bag and heroes to give screens their texts, amounts
 * and lists. Descriptions start from the attribute maps of getAttList and getAddAttList. Questions
 * about enchantment go through enchantLevel, which turns total experience into a level, and
 * getEquipLevel applies it to a worn slot. The list builders walk the bag or the tables, drop what
 * is hidden or banned by the server's configuration, and then sort or group the rest. Nothing is
 * stored between calls.
 */
#include "player/readequip.h"

#include <algorithm>
#include <tuple>

#include "core/localstring.h"
#include "core/writing.h"
#include "player/readhero.h"
#include "player/stages.h"
#include "tables/attributetexts.h"
#include "tables/battletables.h"
#include "tables/parameter.h"

namespace qv::readequip {

namespace {

double valueOf(const AttributeMap& map, Attribute attribute) {
  auto found = map.find(attribute);
  return found == map.end() ? 0 : found->second;
}

// "Armour +5", "Armour-10", or the bare value of an attribute without a name.
std::string attributeText(const std::string& name, double value, const std::string& sign = "") {
  return name + (!name.empty() && value > 0 ? " +" : "") + sign + decimalText(textOf(value));
}

// Strength, intelligence and agility are all the same and above 0.
bool coversAll(const AttributeMap& map) {
  using enum Attribute;
  double value = valueOf(map, STR);
  return value > 0 && value == valueOf(map, INT) && value == valueOf(map, AGI);
}

bool isMainAttribute(Attribute attribute) {
  using enum Attribute;
  return attribute == STR || attribute == INT || attribute == AGI;
}

}  // namespace

bool isEquipOpen(const Player& player, int id) {
  // Until a configuration is there, no item counts as banned.
  if (!player.global_config) return true;
  std::vector<std::int64_t> banned = (*player.global_config)["_module_switch"]["_ban_item"].integers();
  return std::find(banned.begin(), banned.end(), id) == banned.end();
}

bool canDisplay(int displayLevel) {
  return displayLevel <= parameter::team_level_max;
}

// Descriptions

AttributeMap getAttList(int id) {
  AttributeMap map;
  auto item = itemProfile(id);
  if (!item) return map;
  for (Attribute attribute : baseres::att_name) {
    // Only values other than 0 enter the map, so its contains tells whether the item has the
    // attribute at all. Negative values are kept here, whereas getAddAttList keeps gains above 0
    // only.
    if (double value = item->attributes[attribute]; value != 0) map[attribute] = value;
  }
  return map;
}

AttributeMap getAddAttList(int id, int level) {
  AttributeMap map;
  auto item = itemProfile(id);
  if (!item) return map;
  for (Attribute attribute : baseres::att_name) {
    // Gains grow in proportion to the level: 2.5 at level 4 adds 10. Level 0 leaves the map empty.
    if (double gain = item->gains[attribute] * level; gain > 0) map[attribute] = gain;
  }
  return map;
}

// Lines follow the order of att_name, not that of the map. When the three main attributes are
// equal, one line stands for them and the loop passes over them, or they would be told twice.
std::vector<AttributeLine> getDescription(int id, int level) {
  const AttributeMap base = getAttList(id);
  const AttributeMap added = getAddAttList(id, level);
  std::vector<AttributeLine> lines;
  const bool allInOne = coversAll(base);
  if (allInOne) {
    lines.push_back({attributeText(LSTR(baseres::ALL_ATT), valueOf(base, Attribute::STR)), "", ""});
    if (coversAll(added)) lines.back().bonus = "+" + decimalText(textOf(valueOf(added, Attribute::STR)));
  }
  for (Attribute attribute : baseres::att_name) {
    if (!base.contains(attribute) || (allInOne && isMainAttribute(attribute))) continue;
    std::string suffix = baseres::afterValue(attribute);
    AttributeLine line{attributeText(LSTR(baseres::attributeText(attribute).cn_name), base.at(attribute),
                                     baseres::beforeValue(attribute)),
                       "", ""};
    // The unit has to stand behind the last number. With a bonus it goes into its own field, as in
    // "5", " +2", "%"; without one it joins the text directly.
    if (double bonus = valueOf(added, attribute); bonus > 0) {
      line.bonus = " +" + decimalText(textOf(bonus));
      line.suffix = suffix;
    } else {
      line.text += suffix;
    }
    lines.push_back(std::move(line));
  }
  return lines;
}

std::vector<std::string> getAttDesc(int id) {
  std::vector<std::string> lines;
  const AttributeMap base = getAttList(id);
  for (Attribute attribute : baseres::att_name) {
    if (!base.contains(attribute)) continue;
    // Unlike getDescription, this gives strength, intelligence and agility a line each even when
    // they are equal.
    lines.push_back(attributeText(LSTR(baseres::attributeText(attribute).cn_name), base.at(attribute),
                                  baseres::beforeValue(attribute)) +
                    baseres::afterValue(attribute));
  }
  return lines;
}

// Fragments and soul stones

bool isUniversalFragment(int id) {
  return id == parameter::universal_fragment_id;
}

int getComposedID(int id) {
  auto composition = compositionWith(id);
  return composition ? composition->product : 0;
}

FragmentAmount getFragmentAmount(const Player& player, int id) {
  FragmentAmount amount;
  amount.isFragment = categoryOf(id) == ItemCategory::FRAGMENT;
  auto composition = amount.isFragment ? compositionWith(id) : nullptr;
  // Anything that isn't a fragment, or that makes nothing, leaves all amounts at 0.
  if (!composition) return amount;
  amount.need = composition->count;
  amount.ufneed = composition->universalCount;
  amount.uftotal = player.getEquipAmount(parameter::universal_fragment_id);
  // With 5 allowed, a player who holds 3 can use 3, and one who holds 8 can use 5.
  amount.ufcan = std::min(amount.uftotal, amount.ufneed);
  return amount;
}

bool canCompose(const Player& player, int product) {
  auto composition = compositionOf(product);
  // The product may be a hero or an item. Only its own pieces count here; universal fragments
  // don't fill a gap.
  return composition && !player.getHero(product) &&
         player.getEquipAmount(composition->piece) >= composition->count;
}

bool isFragmentEnough(const Player& player, int id) {
  // Soul stones have a category of their own, so they get false here, even when there are enough
  // of them.
  if (categoryOf(id) != ItemCategory::FRAGMENT) return false;
  int product = getComposedID(id);
  return product == 0 || canCompose(player, product);
}

// Enchantment

int getMaxLevel(int item) {
  auto enchantment = enchantmentOf(item);
  // There is one price for each level. An item without enchantment gives 1 here, while
  // enchantLevel gives it a maximum of 0.
  return enchantment ? static_cast<int>(enchantment->prices.size()) : 1;
}

EnchantLevel enchantLevel(int item, int exp) {
  auto enchantment = enchantmentOf(item);
  const std::vector<int> prices = enchantment ? enchantment->prices : std::vector<int>();
  const int maxLevel = static_cast<int>(prices.size());
  for (int level = 0; level < maxLevel; ++level) {
    // Each level passed takes its price off the experience. With prices 10, 20 and 30, an
    // experience of 25 pays the first 10 and leaves 15 of 20, which is level 1; exactly 10 gives
    // level 1 with 0 of 20.
    if (exp < prices[level]) return {level, exp, maxLevel, prices[level]};
    exp -= prices[level];
  }
  int last = prices.empty() ? 0 : prices.back();
  // At the top the last price stands for both experience and next, so full() holds and any surplus
  // is dropped. An item without prices gets zeros throughout and counts as full as well.
  return {maxLevel, last, maxLevel, last};
}

EnchantLevel getEquipLevel(const HeroPtr& hero, int slot, std::optional<int> exp) {
  // All zeros, for which full() is true: checkMaxLevel therefore says true for nobody and for an
  // empty slot.
  if (!hero || !hero->hasEquipment(slot)) return {};
  return enchantLevel(hero->getEquipid(slot), exp.value_or(hero->getEquipExp(slot)));
}

bool checkMaxLevel(const HeroPtr& hero, int slot, std::optional<int> exp) {
  return getEquipLevel(hero, slot, exp).full();
}

bool checkEquipEnchant(const HeroPtr& hero) {
  for (int slot = 1; slot <= equipSlots; ++slot) {
    EnchantLevel level = getEquipLevel(hero, slot);
    // Experience that hasn't reached the first level yet counts too.
    if (level.level + level.exp > 0) return true;
  }
  return false;
}

bool canHeroItemsEnhance(const HeroPtr& hero) {
  if (!hero) return false;
  bool worthy = false, open = false;
  for (int slot = 1; slot <= equipSlots; ++slot) {
    auto item = itemProfile(hero->getEquipid(slot));
    if (item && item->quality > 1) worthy = true;
    // Empty slots and items without enchantment count as full, so only a worn item with levels
    // left sets this.
    if (!checkMaxLevel(hero, slot)) open = true;
  }
  return worthy && open;
}

// Lists

std::vector<HeroPtr> getEquipableHeroList(const Player& player, int id) {
  std::vector<HeroPtr> heroes;
  if (categoryOf(id) == ItemCategory::FRAGMENT) {
    // A fragment is looked up as the thing it makes. One that makes nothing keeps its own id.
    if (int product = getComposedID(id)) id = product;
  }
  for (const auto& [tid, hero] : player.heroes) {
    if (hero->hasPlaceFor(id)) heroes.push_back(hero);
  }
  return heroes;
}

std::vector<HeroRank> getHeroRanks(const Player& player, int id) {
  std::vector<HeroRank> ranks = ranksThatNeed(id);
  std::erase_if(ranks, [&](const HeroRank& need) {
    // Heroes are left out when the player holds none of their stones at the moment, as are ranks
    // above the one that may be displayed.
    return need.rank > parameter::display_equipale_hero_rank ||
           readhero::getStoneAmount(player, need.hero) == 0;
  });
  return ranks;
}

std::vector<Material> getMaterialList(const Player& player) {
  std::vector<Material> materials;
  for (int id : player.equip_order()) {
    auto item = itemProfile(id);
    if (!item || item->category == ItemCategory::SOUL_STONE || isUniversalFragment(id)) continue;
    // Among the consumables only those made for enchanting pass; other categories don't depend on
    // the consume type.
    if (item->category == ItemCategory::CONSUMABLES && item->consumeType != ConsumeType::ENCHANTING) continue;
    if (item->invisible || !isEquipOpen(player, id)) continue;
    materials.push_back(
        {id, player.getEquipAmount(id), item->enhanceValue, item->category, item->consumeType});
  }
  std::stable_sort(materials.begin(), materials.end(), [](const Material& a, const Material& b) {
    // false sorts before true, so consumables lead whatever they give. A consumable of 50 and
    // parts of 30 and 10 come out as 50, 10, 30. The stable sort keeps the bag's order among
    // equals.
    return std::tuple(a.category != ItemCategory::CONSUMABLES, a.ehc) <
           std::tuple(b.category != ItemCategory::CONSUMABLES, b.ehc);
  });
  return materials;
}

BagLists classify(const Player& player) {
  BagLists lists;
  for (int id : player.equip_order()) {
    auto item = itemProfile(id);
    if (!item || item->invisible || !isEquipOpen(player, id)) continue;
    // makeId starts as the entry's own id, so a fragment without a composition is still grouped,
    // by its own type and category.
    BagEntry entry{id, id, player.getEquipAmount(id), 0, item->category == ItemCategory::FRAGMENT};
    if (!entry.isFragment) {
      auto& side = lists.items;
      // Each entry goes into "all" and into exactly one group; whatever isn't a reel, a consumable
      // or a soul stone falls to equip.
      side.all.push_back(entry);
      (item->category == ItemCategory::REEL          ? side.scroll
       : item->category == ItemCategory::CONSUMABLES ? side.consume
       : item->category == ItemCategory::SOUL_STONE  ? side.stone
                                                     : side.equip)
          .push_back(entry);
      continue;
    }
    if (auto composition = compositionWith(id)) {
      entry.makeId = composition->product;
      entry.needAmount = composition->count;
    }
    auto& side = lists.fragments;
    side.all.push_back(entry);
    (itemType(entry.makeId) == "hero"                 ? side.hero
     : categoryOf(entry.makeId) == ItemCategory::REEL ? side.scroll
                                                      : side.equip)
        .push_back(entry);
  }
  return lists;
}

std::map<std::string, std::vector<HandbookEntry>, std::less<>> classifyEquip(const Player& player) {
  std::map<std::string, std::vector<HandbookEntry>, std::less<>> lists;
  using enum Attribute;
  static constexpr std::array<Attribute, 11> tags = {STR, AGI, INT, HP, AD, AP, ARM, CRIT, HPS, MPS, HEAL};
  // Every key is created up front, so a tag that no item matches still has an empty list.
  lists["ALL"];
  for (Attribute tag : tags) lists[std::string(attrib_names[static_cast<size_t>(tag)])];
  for (ItemCategory category : {ItemCategory::PARTS, ItemCategory::SYNTHETICS}) {
    for (int id : itemsOf(category)) {
      auto item = itemProfile(id);
      if (item->hide || !isEquipOpen(player, id) || !canDisplay(item->displayLevel)) continue;
      HandbookEntry page{id, item->name, item->displayLevel};
      lists["ALL"].push_back(page);
      for (Attribute tag : tags) {
        // Magic crit has no tag of its own and is listed under CRIT.
        bool magicCrit = tag == CRIT && item->attributes[MCRIT] > 0;
        if (item->attributes[tag] > 0 || magicCrit) {
          lists[std::string(attrib_names[static_cast<size_t>(tag)])].push_back(page);
        }
      }
    }
  }
  for (auto& [tag, list] : lists) {
    // Items were gathered one category after the other, so each list is put in order of level,
    // then id, across both.
    std::stable_sort(list.begin(), list.end(), [](const HandbookEntry& a, const HandbookEntry& b) {
      return std::tuple(a.lr, a.id) < std::tuple(b.lr, b.id);
    });
  }
  return lists;
}

}  // namespace qv::readequip
