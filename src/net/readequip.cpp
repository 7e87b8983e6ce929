/*
 * Reads item facts out of the data tables and joins them with what the player and his heroes have.
 * The small lookups come first and the rest builds on them: `row` and `value` serve the category
 * tests, the attribute maps serve the descriptions, and `enchantLevel` serves the checks on a
 * hero's slots. The list functions at the end walk the bag, the heroes or the whole `equip` table,
 * filter, and in part sort what they find. Nothing here changes the player.
 */
#include "net/readequip.h"

#include <algorithm>
#include <tuple>

#include "core/localstring.h"
#include "net/stages.h"
#include "tables/attributetexts.h"
#include "tables/parameter.h"

namespace qv::readequip {

namespace {

constexpr int slots = 6;

const std::string& categoryOf(int id) {
  // The function returns a reference, so the empty text for an unknown item has to outlive the
  // call.
  static const std::string none;
  const DataRow* item = row(id);
  return item ? item->text("Category") : none;
}

std::string nameOf(Attribute attribute) {
  return std::string(attrib_names[static_cast<size_t>(attribute)]);
}

std::string textOfKey(const char* key) {
  // An empty key stands for no text and is not looked up.
  return *key ? LSTR(key) : "";
}

double valueOf(const AttributeMap& map, Attribute attribute) {
  auto found = map.find(attribute);
  return found == map.end() ? 0 : found->second;
}

// "Armour +5", "Armour-10", or the bare value of an attribute without a name.
std::string attributeText(const std::string& name, double value) {
  return name + (!name.empty() && value > 0 ? " +" : "") + textOf(value);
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

const DataRow* row(int id) {
  return getDataTable("equip")->row(id);
}

Value value(int id, std::string_view column) {
  return lookupDataTable("equip", column, id);
}

int quality(int id) {
  return value(id, "Quality").integer();
}

bool isCategory(int id, std::string_view category) {
  return categoryOf(id) == category;
}

bool isGear(int id) {
  return isCategory(id, parts) || isCategory(id, synthetics);
}

bool isEquipOpen(const Player& player, int id) {
  // Until the server's configuration is there, no item counts as banned.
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
  const DataRow* item = row(id);
  if (!item) return map;
  for (Attribute attribute : baseres::att_name) {
    // Attributes at 0 are left out, so `contains` on this map tells whether the item has the
    // attribute. Negative values stay in.
    if (double value = item->number(nameOf(attribute)); value != 0) map[attribute] = value;
  }
  return map;
}

AttributeMap getAddAttList(int id, int level) {
  AttributeMap map;
  const DataRow* item = row(id);
  if (!item) return map;
  for (Attribute attribute : baseres::att_name) {
    // The columns with a plus sign hold the gain for one level: 2.5 at level 4 gives 10. At level
    // 0 the map stays empty.
    if (double gain = item->number("+" + nameOf(attribute)) * level; gain > 0) map[attribute] = gain;
  }
  return map;
}

std::vector<AttributeLine> getDescription(int id, int level) {
  const AttributeMap base = getAttList(id);
  const AttributeMap added = getAddAttList(id, level);
  std::vector<AttributeLine> lines;
  // Three equal main attributes become one line. With 10 each and a gain of 5 each, the text ends
  // in "+10" and the bonus is "+5"; the loop below then leaves the three out.
  const bool allInOne = coversAll(base);
  if (allInOne) {
    lines.push_back({attributeText(LSTR(baseres::ALL_ATT), valueOf(base, Attribute::STR)), "", ""});
    if (coversAll(added)) lines.back().bonus = "+" + textOf(valueOf(added, Attribute::STR));
  }
  for (Attribute attribute : baseres::att_name) {
    if (!base.contains(attribute) || (allInOne && isMainAttribute(attribute))) continue;
    const baseres::AttributeText& texts = baseres::attributeText(attribute);
    std::string suffix = textOfKey(texts.suffix);
    AttributeLine line{attributeText(textOfKey(texts.cn_name), base.at(attribute)), "", ""};
    // The suffix belongs behind the last number. A value of 5 with a bonus of 2 and the suffix "%"
    // is split into "+5", " +2" and "%"; without a bonus the text itself ends in "+5%".
    if (double bonus = valueOf(added, attribute); bonus > 0) {
      line.bonus = " +" + textOf(bonus);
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
    const baseres::AttributeText& texts = baseres::attributeText(attribute);
    lines.push_back(attributeText(textOfKey(texts.cn_name), base.at(attribute)) + textOfKey(texts.suffix));
  }
  return lines;
}

// Fragments and soul stones

bool isUniversalFragment(int id) {
  return value(id, "Name").text() == "EQUIP.UNIVERSAL_DEBRIS";
}

// The table is keyed by product, so the way back from a fragment to its product is a search
// through the rows. The first match wins, and 0 means that nothing is made from this id.
int getComposedID(int id) {
  if (id <= 0) return 0;
  auto table = getDataTable("fragment");
  for (const auto& [product, entry] : table->levels().entries) {
    // Leaving the loop here relies on number keys standing before text keys.
    if (product.isText) break;
    if (entry.row && entry.row->integer("Fragment ID") == id) return static_cast<int>(product.number);
  }
  return 0;
}

const DataRow* compositionRow(int product) {
  return getDataTable("fragment")->row(product);
}

FragmentAmount getFragmentAmount(const Player& player, int id) {
  FragmentAmount amount;
  amount.isFragment = isCategory(id, fragment);
  // For anything but a fragment the amounts keep their defaults, so callers should look at
  // `isFragment` first.
  if (!amount.isFragment) return amount;
  const DataRow* composition = compositionRow(getComposedID(id));
  if (!composition) return amount;
  amount.need = composition->integer("Fragment Count");
  amount.ufneed = composition->integer("Universal Fragment Count");
  amount.uftotal = player.getEquipAmount(composition->integer("Universal Fragment ID"));
  // Universal fragments count only up to the number the recipe admits: with 5 in the bag and 3
  // admitted, this is 3.
  amount.ufcan = std::min(amount.uftotal, amount.ufneed);
  return amount;
}

bool canCompose(const Player& player, int product) {
  const DataRow* composition = compositionRow(product);
  // A hero whom the player already has cannot be composed a second time.
  if (!composition || player.getHero(product)) return false;
  return player.getEquipAmount(composition->integer("Fragment ID")) >= composition->integer("Fragment Count");
}

bool isFragmentEnough(const Player& player, int id) {
  if (!isCategory(id, fragment)) return false;
  int product = getComposedID(id);
  // A fragment from which no product is made counts as enough.
  return product == 0 || canCompose(player, product);
}

int getComponents(int product) {
  return lookupDataTable("equipcraft", "Components", product).integer();
}

// Enchantment

int getMaxLevel(int item) {
  const DataRow* steps = getDataTable("enhancement")->row(quality(item));
  // The steps depend on the item's quality alone, so all items of one quality share a maximum and
  // prices.
  return steps ? steps->integer("Max Level") : 1;
}

std::vector<int> getEquipLevelExp(int item) {
  std::vector<int> prices;
  const DataRow* steps = getDataTable("enhancement")->row(quality(item));
  for (int level = 1; steps && level <= steps->integer("Max Level"); ++level) {
    // Index 0 holds "Price 1", the cost of going from level 0 to level 1. `enchantLevel` relies on
    // this shift.
    prices.push_back(steps->integer("Price " + std::to_string(level)));
  }
  return prices;
}

// `exp` is the total ever put in, and each level reached takes its price off. With prices 10, 20,
// 30 and 35 exp, 25 and then 5 remain, which gives level 2 with 5 of 30. Exactly 10 exp is already
// level 1 with 0 left.
EnchantLevel enchantLevel(int item, int exp) {
  const std::vector<int> prices = getEquipLevelExp(item);
  const int maxLevel = static_cast<int>(prices.size());
  for (int level = 0; level < maxLevel; ++level) {
    if (exp < prices[level]) return {level, exp, maxLevel, prices[level]};
    exp -= prices[level];
  }
  // At the top the last step is shown as filled and any surplus is dropped: 60 or more with the
  // prices 10, 20, 30 gives level 3 with 30 of 30. Without prices all four numbers are 0.
  int last = prices.empty() ? 0 : prices.back();
  return {maxLevel, last, maxLevel, last};
}

EnchantLevel getEquipLevel(const HeroPtr& hero, int slot, std::optional<int> exp) {
  if (!hero || !hero->hasEquipment(slot)) return {};
  // An amount passed in replaces the hero's own, so a caller can ask what level it would give.
  return enchantLevel(hero->getEquipid(slot), exp.value_or(hero->getEquipExp(slot)));
}

bool checkMaxLevel(const HeroPtr& hero, int slot, std::optional<int> exp) {
  return getEquipLevel(hero, slot, exp).full();
}

bool checkEquipEnchant(const HeroPtr& hero) {
  for (int slot = 1; slot <= slots; ++slot) {
    EnchantLevel level = getEquipLevel(hero, slot);
    // Even exp that has not completed the first level counts as enchanted.
    if (level.level + level.exp > 0) return true;
  }
  return false;
}

bool canHeroItemsEnhance(const HeroPtr& hero) {
  if (!hero) return false;
  // The two conditions are gathered over all slots and need not be met by the same one.
  bool worthy = false, open = false;
  for (int slot = 1; slot <= slots; ++slot) {
    if (hero->hasEquipment(slot) && quality(hero->getEquipid(slot)) > 1) worthy = true;
    if (!checkMaxLevel(hero, slot)) open = true;
  }
  return worthy && open;
}

// Lists

std::vector<HeroPtr> getEquipableHeroList(const Player& player, int id) {
  std::vector<HeroPtr> heroes;
  if (!row(id)) return heroes;
  if (isCategory(id, fragment)) {
    // The plans of the heroes name finished items, so a fragment is looked up by what it makes.
    if (int product = getComposedID(id)) id = product;
  }
  auto plans = getDataTable("hero_equip");
  for (const auto& [tid, hero] : player.heroes) {
    const DataRow* plan = plans->row(tid, hero->rank());
    for (int slot = 1; plan && slot <= slots; ++slot) {
      if (hero->hasEquipment(slot) || plan->integer("Equip" + std::to_string(slot) + " ID") != id) continue;
      heroes.push_back(hero);
      // A hero with two empty slots for the same item is listed once.
      break;
    }
  }
  return heroes;
}

std::vector<Material> getMaterialList(const Player& player) {
  std::vector<Material> materials;
  for (int id : player.equip_order()) {
    const DataRow* item = row(id);
    if (!item) continue;
    Material material{id, player.getEquipAmount(id), item->integer("Enhance Value"), item->text("Category"),
                      item->text("Consume Type")};
    if (material.category == soulStone || isUniversalFragment(id)) continue;
    // Of the consumables only those meant for enchanting serve as material; other categories pass
    // whatever their consume type.
    if (material.category == consumables && material.ct != "EQUIP.ENCHANTING") continue;
    if (item->flag("Invisible") || !isEquipOpen(player, id)) continue;
    materials.push_back(std::move(material));
  }
  std::stable_sort(materials.begin(), materials.end(), [](const Material& a, const Material& b) {
    // False sorts before true, so consumables come first, and within each group the lower enhance
    // value leads. A consumable worth 50 stands before gear worth 10, and ties keep the order of
    // the bag.
    return std::tuple(a.category != consumables, a.ehc) < std::tuple(b.category != consumables, b.ehc);
  });
  return materials;
}

BagLists classify(const Player& player) {
  BagLists lists;
  for (int id : player.equip_order()) {
    const DataRow* item = row(id);
    if (!item || item->flag("Invisible") || !isEquipOpen(player, id)) continue;
    // `makeId` starts as the item's own id and `needAmount` as 0; only a fragment with a product
    // replaces them below.
    BagEntry entry{id, id, player.getEquipAmount(id), 0, item->text("Category"), false};
    if (entry.amount <= 0) continue;
    entry.isFragment = entry.category == fragment;
    if (int product = entry.isFragment ? getComposedID(id) : 0) {
      entry.makeId = product;
      // The row exists, because `getComposedID` has just found the product in this same table.
      entry.needAmount = compositionRow(product)->integer("Fragment Count");
      // From here on the fragment carries the category of its product, which decides the list it
      // goes to. `isFragment` was set before, while the category was still its own.
      entry.category = itemType(product) == "hero" ? std::string(heroCategory) : categoryOf(product);
    }
    if (entry.isFragment) {
      auto& side = lists.fragments;
      // Each entry goes into `all` and into exactly one of the narrower lists, with `equip` taking
      // what fits no other.
      side.all.push_back(entry);
      (entry.category == reel           ? side.scroll
       : entry.category == heroCategory ? side.hero
                                        : side.equip)
          .push_back(entry);
    } else {
      auto& side = lists.items;
      side.all.push_back(entry);
      (entry.category == reel          ? side.scroll
       : entry.category == consumables ? side.consume
       : entry.category == soulStone   ? side.stone
                                       : side.equip)
          .push_back(entry);
    }
  }
  return lists;
}

std::map<std::string, std::vector<HandbookEntry>, std::less<>> classifyEquip(const Player& player) {
  std::map<std::string, std::vector<HandbookEntry>, std::less<>> lists;
  static constexpr std::array<const char*, 11> tags = {"STR", "AGI",  "INT", "HP",  "AD",  "AP",
                                                       "ARM", "CRIT", "HPS", "MPS", "HEAL"};
  // Naming a key creates its list, so every tag is present in the result even when no item falls
  // under it.
  lists["ALL"];
  for (const char* tag : tags) lists[tag];
  auto table = getDataTable("equip");
  for (const auto& [key, entry] : table->levels().entries) {
    if (key.isText) break;
    const DataRow* item = entry.row;
    int id = static_cast<int>(key.number);
    if (!item || item->flag("Hide") || !isGear(id) || !isEquipOpen(player, id)) continue;
    // An item without a display level is treated as level 1 here.
    if (!canDisplay(item->integer("Display Level", 1))) continue;
    HandbookEntry page{id, item->text("Name"), item->integer("Display Level")};
    lists["ALL"].push_back(page);
    for (const char* tag : tags) {
      // Magic crit has no tag of its own and is listed under "CRIT".
      bool magicCrit = std::string_view(tag) == "CRIT" && item->number("MCRIT") > 0;
      // An item may stand in several lists: one with both STR and HP appears under "ALL", "STR"
      // and "HP".
      if (item->number(tag) > 0 || magicCrit) lists[tag].push_back(page);
    }
  }
  for (auto& [tag, list] : lists) {
    std::stable_sort(list.begin(), list.end(), [](const HandbookEntry& a, const HandbookEntry& b) {
      // Ordered by `lr`, the display level, and by id where that is equal.
      return std::tuple(a.lr, a.id) < std::tuple(b.lr, b.id);
    });
  }
  return lists;
}

}  // namespace qv::readequip
