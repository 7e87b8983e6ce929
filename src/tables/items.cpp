/*
 * Turns the rows of five data tables into records of items, recipes, compositions, enchantments
 * and rank plans, and answers questions about them. For each table a reader fills in a key and a
 * record from one row, and an accessor holds the `TableRecords` that is given this reader. The
 * lookups go by that key where they can; questions asked the other way round, such as by name,
 * component or piece, walk the whole table. Categories, enchantments and products also pass
 * through the item records, so an id without an item gives them no result even if another table
 * mentions it.
 */
#include "tables/items.h"

#include <algorithm>
#include <set>
#include <utility>

#include "core/localstring.h"
#include "tables/records.h"

namespace qv {

namespace {

// The comparison is exact, and a key that matches none of the families, an empty one included,
// falls through to SPECIAL.
ItemCategory categoryNamed(const std::string& key) {
  if (key == "EQUIP.PARTS") return ItemCategory::PARTS;
  if (key == "EQUIP.SYNTHETICS") return ItemCategory::SYNTHETICS;
  if (key == "EQUIP.REEL") return ItemCategory::REEL;
  if (key == "EQUIP.FRAGMENT") return ItemCategory::FRAGMENT;
  if (key == "EQUIP.SOUL_STONE") return ItemCategory::SOUL_STONE;
  if (key == "EQUIP.CONSUMABLES") return ItemCategory::CONSUMABLES;
  return ItemCategory::SPECIAL;
}

ConsumeType consumeTypeNamed(const std::string& key) {
  if (key == "EQUIP.EXPERIENCE_PILL") return ConsumeType::EXPERIENCE_PILL;
  if (key == "EQUIP.TONIC_PILLS") return ConsumeType::TONIC_PILLS;
  if (key == "EQUIP.ENCHANTING") return ConsumeType::ENCHANTING;
  if (key == "EQUIP.GARBAGE") return ConsumeType::GARBAGE;
  if (key == "EQUIP.SWEEP_TICKET") return ConsumeType::SWEEP_TICKET;
  return ConsumeType::NONE;
}

// The id goes out twice: as the key of the record and into the record itself.
void readItem(const DataRow& row, int& id, ItemProfile& item) {
  id = item.id = row.integer("Item_ID");
  item.category = categoryNamed(row.text("Category"));
  item.consumeType = consumeTypeNamed(row.text("Consume Type"));
  item.quality = row.integer("Quality");
  item.name = row.text("Name");
  item.description = row.text("Description");
  item.comment = row.text("Comment");
  item.howToGet = row.text("How To Get");
  item.icon = row.text("Icon");
  item.attributes = attributesOf(row);
  // The prefix selects the second set of columns, so an attribute's gain stands in the column of
  // the same name with a "+" before it.
  item.gains = attributesOf(row, "+");
  item.score = row.number("GS");
  item.gainedScore = row.number("+GS");
  item.levelRequirement = row.integer("Level Requirement");
  item.displayLevel = row.integer("Display Level");
  item.buyPrice = row.integer("Buy Price");
  item.sellPrice = row.integer("Sell Price");
  item.enhanceValue = row.integer("Enhance Value");
  item.exp = row.integer("Exp");
  // A drop of 0 is skipped, so the list has no gaps: cells of 12, 0 and 30 give {12, 30}.
  for (const ColumnName column : ColumnNames{"Drop 1", "Drop 2", "Drop 3"}) {
    if (int stage = row.integer(column)) item.drops.push_back(stage);
  }
  item.hide = row.flag("Hide");
  item.invisible = row.flag("Invisible");
  item.maxAmount = row.integer("Max Amount");
  item.maxAmountInvisible = row.flag("Max Amount Invisible");
}

void readRecipe(const DataRow& row, int& product, Recipe& recipe) {
  product = row.integer("Item_ID");
  recipe.ofFragments = row.text("Category") == "EQUIPCRAFT.SYNTHETIC_FRAGMENTS";
  // Without a price nobody can pay it.
  recipe.expense = row.integer("Expense", 99999999);
  // Slots count from 1. With 2 in "Components" this reads "Component1", "Component1 Count",
  // "Component2" and "Component2 Count". A count below 1 is raised to 1, so a listed component is
  // always needed at least once.
  for (int slot = 1; slot <= row.integer("Components"); ++slot) {
    std::string column = "Component" + std::to_string(slot);
    recipe.components.push_back({row.integer(column), std::max(row.integer(column + " Count"), 1)});
  }
}

void readComposition(const DataRow& row, int& product, Composition& composition) {
  product = composition.product = row.integer("Product ID");
  composition.piece = row.integer("Fragment ID");
  composition.count = row.integer("Fragment Count");
  composition.universalCount = row.integer("Universal Fragment Count");
  composition.expense = row.integer("Expense");
}

void readEnchantment(const DataRow& row, int& quality, Enchantment& enchantment) {
  quality = row.integer("Quality");
  // The columns count from 1 but the list from 0: "Price 1" lands in prices[0]. A "Max Level" of 0
  // leaves the list empty, which marks a quality that cannot be enchanted.
  for (int level = 1; level <= row.integer("Max Level"); ++level) {
    enchantment.prices.push_back(row.integer("Price " + std::to_string(level)));
  }
  enchantment.unitPrice = row.number("Unit Price");
  enchantment.oneClickUnitPrice = row.number("One-Click Unit Price");
}

// The "Quality" column of this table is the rank of the hero, not the quality of an item;
// `rankPlan` searches by the same pair in the same order.
void readPlan(const DataRow& row, std::pair<int, int>& key, RankPlan& plan) {
  key = {row.integer("Hero_ID"), row.integer("Quality")};
  plan = RankPlan(row);
}

// The static inside the function is built at the first call, and later calls get the same object.
TableRecords<int, ItemProfile>& items() {
  static TableRecords<int, ItemProfile> records("equip", readItem);
  return records;
}

TableRecords<int, Recipe>& recipes() {
  static TableRecords<int, Recipe> records("equipcraft", readRecipe);
  return records;
}

TableRecords<int, Composition>& compositions() {
  static TableRecords<int, Composition> records("fragment", readComposition);
  return records;
}

TableRecords<int, Enchantment>& enchantments() {
  static TableRecords<int, Enchantment> records("enhancement", readEnchantment);
  return records;
}

TableRecords<std::pair<int, int>, RankPlan>& plans() {
  static TableRecords<std::pair<int, int>, RankPlan> records("hero_equip", readPlan);
  return records;
}

}  // namespace

std::shared_ptr<const ItemProfile> itemProfile(int id) {
  return items().find(id);
}

// An empty result means there is no such item, which keeps it apart from an item whose category is
// SPECIAL.
std::optional<ItemCategory> categoryOf(int id) {
  auto item = itemProfile(id);
  return item ? std::optional(item->category) : std::nullopt;
}

ConsumeType consumeTypeOf(int id) {
  auto item = itemProfile(id);
  return item ? item->consumeType : ConsumeType::NONE;
}

std::vector<int> itemsOf(ItemCategory category) {
  std::vector<int> ids;
  // The pointer has a name so that it owns the records until the loop ends; the loop only refers
  // to them.
  auto all = items().all();
  for (const auto& [id, item] : *all) {
    if (item.category == category) ids.push_back(id);
  }
  return ids;
}

// Compares the translated name of each item, so the answer depends on the current language and
// costs a walk through the table. The loop doesn't stop at a match: when several items share a
// name, the last one visited wins.
int itemNamed(std::string_view text) {
  constexpr int gold = 599;
  static const std::set<int> nameless = {parameter::gold_card_id, parameter::silver_card_id,
                                         parameter::copper_card_id, gold};
  int found = 0;
  auto all = items().all();
  for (const auto& [id, item] : *all) {
    if (LSTR(item.name) == text && !nameless.contains(id)) found = id;
  }
  return found;
}

std::shared_ptr<const Recipe> recipeOf(int product) {
  return recipes().find(product);
}

std::vector<int> productsOf(int component) {
  std::vector<int> products;
  auto all = recipes().all();
  for (const auto& [product, recipe] : *all) {
    auto item = itemProfile(product);
    // Leaves out a recipe that lists its own product, and products that have no item record or are
    // hidden.
    if (product == component || !item || item->hide) continue;
    // Stops at the first matching slot, so a product that takes the component in two slots is
    // still listed once.
    bool needed = std::any_of(recipe.components.begin(), recipe.components.end(),
                              [&](const Recipe::Component& part) { return part.id == component; });
    if (needed) products.push_back(product);
  }
  return products;
}

std::shared_ptr<const Composition> compositionOf(int product) {
  return compositions().find(product);
}

std::shared_ptr<const Composition> compositionWith(int piece) {
  // Keeps a composition whose piece is 0 from matching a search for 0.
  if (piece <= 0) return nullptr;
  auto all = compositions().all();
  for (const auto& [product, composition] : *all) {
    // The result points at the record inside the table but shares ownership of the whole table, so
    // nothing is copied and the record lives as long as the caller holds it.
    if (composition.piece == piece) return {all, &composition};
  }
  return nullptr;
}

// Goes from the item to its quality and from there to the prices, so items of equal quality share
// one record.
std::shared_ptr<const Enchantment> enchantmentOf(int item) {
  auto profile = itemProfile(item);
  return profile ? enchantments().find(profile->quality) : nullptr;
}

std::shared_ptr<const RankPlan> rankPlan(int hero, int rank) {
  return plans().find({hero, rank});
}

std::vector<HeroRank> ranksThatNeed(int item) {
  std::vector<HeroRank> ranks;
  // 0 stands for an empty slot in a plan, so without this check a search for 0 would return the
  // ranks that have a slot to spare.
  if (item <= 0) return ranks;
  auto all = plans().all();
  for (const auto& [key, plan] : *all) {
    // One hit is enough: a plan with the item in two slots adds its hero and rank once.
    if (std::find(plan.items.begin(), plan.items.end(), item) != plan.items.end()) {
      ranks.push_back({key.first, key.second});
    }
  }
  return ranks;
}

}  // namespace qv
