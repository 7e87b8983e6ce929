// The rules of the items: equip, equipcraft, fragment, enhancement and HeroStars.

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "check.h"

namespace {

using qv::ColumnName;
using qv::ColumnNames;
using qv::DataRow;
using qv::getDataTable;

const std::string parts = "EQUIP.PARTS", crafted = "EQUIP.SYNTHETICS", scroll = "EQUIP.REEL";
const std::string fragment = "EQUIP.FRAGMENT", soulStone = "EQUIP.SOUL_STONE",
                  consumable = "EQUIP.CONSUMABLES";
constexpr int universalFragment = 335;

// Two upgraded items cost five times their components, and one of them sells for a fifth of that.
const std::set<int> pricedApart = {257, 264};
constexpr int soldForAFifth = 264;

// What a point of each attribute counts in the score of an item, in hundredths.
const std::map<std::string, int> weights = {
    {"STR", 90},   {"AGI", 90},   {"INT", 90},   {"AD", 60},   {"AP", 30},    {"HP", 4},
    {"ARM", 200},  {"ARMP", 400}, {"MR", 200},   {"MRI", 400}, {"CRIT", 125}, {"MCRIT", 125},
    {"DODG", 100}, {"HIT", 200},  {"HEAL", 300}, {"LFS", 60},  {"CDR", 125},  {"HPS", 6},
    {"MPS", 15},   {"SILR", 150}, {"SKL", 2000}, {"HPR", 0},   {"MP", 0},     {"MPR", 0}};

std::string placeOf(const DataRow& row) {
  return std::to_string(row.integer("Item_ID"));
}

bool isWorn(const DataRow& item) {
  return item.text("Category") == parts || item.text("Category") == crafted;
}

// Items are told apart by their names and pictures, and from heroes by their ids.
void checkNamesAndPictures(Report& report) {
  std::set<std::string> names;
  std::map<std::string, int> pictures;
  for (const DataRow* item : getDataTable("equip")->rows()) {
    const int id = item->integer("Item_ID");
    report.expect(id > 100 && id < 600, "equip", placeOf(*item), "an item has an id from 101 to 599");
    report.expect(names.insert(item->text("Name")).second, "equip", placeOf(*item),
                  "another item has its name");
    if (item->text("Category") != fragment) ++pictures[item->text("Icon")];
  }
  for (const auto& [picture, count] : pictures) {
    report.expect(count == 1, "equip", picture, "items share a picture");
  }
}

// --- what items give ---

void checkScore(Report& report, const DataRow& item, const std::string& sign) {
  double hundredths = 0;
  for (const auto& [attribute, weight] : weights) hundredths += weight * item.number(sign + attribute);
  std::string column = sign + "GS";
  report.expect(std::abs(hundredths / 100 - item.number(column)) < 1e-6, "equip", placeOf(item),
                column + " is not the sum of its attributes");
  report.expect((item.number(column) > 0) == isWorn(item), "equip", placeOf(item),
                column + " stands on gear alone");
}

// Enchanting never adds more than the item has. One item gains what it lacks at first, and no item gains
// levels.
void checkGains(Report& report, const DataRow& item) {
  for (const auto& [attribute, weight] : weights) {
    double value = item.number(attribute), gain = item.number("+" + attribute);
    bool late = item.integer("Item_ID") == 416 && attribute == "INT";
    report.expect(late || (gain >= 0 && gain <= std::max(value, 0.0)), "equip", placeOf(item),
                  "+" + attribute + " is out of bounds");
    bool gains = attribute != "SKL" && value > 0;
    report.expect(late || gains == (gain > 0), "equip", placeOf(item),
                  "+" + attribute + " does not go with its value");
  }
}

void checkAttributes(Report& report) {
  for (const DataRow* item : getDataTable("equip")->rows()) {
    checkScore(report, *item, "");
    checkScore(report, *item, "+");
    checkGains(report, *item);
  }
}

// --- prices, levels and drops ---

int sellPrice(const DataRow& item) {
  int price = item.integer("Buy Price");
  const std::string& type = item.text("Consume Type");
  if (item.integer("Item_ID") == soldForAFifth || item.text("Category") == soulStone ||
      type == "EQUIP.EXPERIENCE_PILL" || type == "EQUIP.TONIC_PILLS" || type == "EQUIP.ENCHANTING") {
    return price / 5;
  }
  bool half = isWorn(item) || item.text("Category") == scroll || item.text("Category") == fragment;
  return half ? price / 2 : price;
}

void checkPrices(Report& report) {
  for (const DataRow* item : getDataTable("equip")->rows()) {
    std::string place = placeOf(*item);
    report.expect(item->integer("Sell Price") == sellPrice(*item), "equip", place, "another selling price");
    report.expect(item->integer("Display Level") <= item->integer("Level Requirement"), "equip", place,
                  "shown later than it can be worn");
    report.expect(isWorn(*item) || item->integer("Display Level") == item->integer("Level Requirement"),
                  "equip", place, "only gear is shown earlier than it can be worn");
  }
}

// The stage shows the item among what can be won there.
bool gives(const DataRow& stage, const DataRow& item) {
  for (int n = 1; n <= 7; ++n) {
    if (stage.integer("UI reward" + std::to_string(n)) == item.integer("Item_ID")) return true;
  }
  return false;
}

void checkDrops(Report& report) {
  auto stages = getDataTable("Stage");
  for (const DataRow* item : getDataTable("equip")->rows()) {
    int before = 0;
    bool ended = false;
    for (const ColumnName column : ColumnNames{"Drop 1", "Drop 2", "Drop 3"}) {
      int stage = item->integer(column);
      if (stage == 0) {
        ended = true;
        continue;
      }
      report.expect(!ended && stage > before, "equip", placeOf(*item),
                    "its stages do not rise without a gap");
      const DataRow* row = stages->row(stage);
      report.expect(row && row->flag("Key Stage"), "equip", placeOf(*item),
                    "nobody can go to stage " + std::to_string(stage) + " again");
      report.expect(!row || gives(*row, *item), "Stage", std::to_string(stage),
                    "does not give item " + placeOf(*item));
      before = stage;
    }
    report.expect(item->text("How To Get").empty() || (item->text("Category") == soulStone && before == 0),
                  "equip", placeOf(*item), "How To Get is for soul stones without a stage");
  }
}

// What consumables do goes with what they are for.
void checkGoods(Report& report) {
  for (const DataRow* item : getDataTable("equip")->rows()) {
    const std::string& kind = item->text("Consume Type");
    report.expect((item->integer("Exp") > 0) == (kind == "EQUIP.EXPERIENCE_PILL"), "equip", placeOf(*item),
                  "Exp is for experience pills");
    report.expect((item->integer("Vitality") > 0) == (kind == "EQUIP.TONIC_PILLS"), "equip", placeOf(*item),
                  "Vitality is for tonics");
    report.expect(
        item->integer("Enhance Exp") == (kind == "EQUIP.ENCHANTING" ? item->integer("Enhance Value") : 0),
        "equip", placeOf(*item), "another Enhance Exp");
  }
}

// --- recipes ---

std::vector<const DataRow*> componentsOf(const DataRow& recipe) {
  std::vector<const DataRow*> components;
  for (int slot = 1; slot <= recipe.integer("Components"); ++slot) {
    components.push_back(getDataTable("equip")->row(recipe.integer("Component" + std::to_string(slot))));
  }
  return components;
}

void checkSlots(Report& report, const DataRow& recipe) {
  std::string place = placeOf(recipe);
  for (int slot = 1; slot <= 4; ++slot) {
    int component = recipe.integer("Component" + std::to_string(slot));
    report.expect((component != 0) == (slot <= recipe.integer("Components")), "equipcraft", place,
                  "its slots are not filled in a row");
    report.expect(component == 0 || getDataTable("equip")->row(component), "equipcraft", place,
                  "no item " + std::to_string(component));
  }
}

// A product is worth its components, gives no less than any of them, and its quality is that of the best or
// one above.
void checkWorth(Report& report, const DataRow& recipe, const DataRow& product) {
  std::string place = placeOf(recipe);
  int price = 0, experience = 0, best = 0;
  int count = std::max(recipe.integer("Component1 Count"), 1);
  for (const DataRow* component : componentsOf(recipe)) {
    price += component->integer("Buy Price") * count;
    experience += component->integer("Enhance Value") * count;
    best = std::max(best, component->integer("Quality"));
    report.expect(product.number("GS") >= component->number("GS"), "equipcraft", place,
                  "is weaker than its component " + placeOf(*component));
  }
  int factor = pricedApart.contains(recipe.integer("Item_ID")) ? 5 : 1;
  report.expect(product.integer("Buy Price") == price * factor, "equipcraft", place,
                "the product costs something else than its components");
  bool roundedUp = product.integer("Item_ID") >= 219 && product.integer("Item_ID") <= 221;
  report.expect(product.integer("Enhance Value") == experience - roundedUp, "equipcraft", place,
                "the product enchants for something else than its components");
  int quality = product.integer("Quality");
  report.expect(recipe.integer("Rank") == quality && (quality == best || quality == best + 1), "equipcraft",
                place, "the quality does not follow from the components");
}

void checkFragmentRecipe(Report& report, const DataRow& recipe, const DataRow& product) {
  std::string place = placeOf(recipe);
  report.expect(recipe.integer("Component1") == product.integer("Frag ID") &&
                    recipe.integer("Component1 Count") == product.integer("Frag Count"),
                "equipcraft", place, "the item names other pieces");
  const DataRow* row = getDataTable("fragment")->row(recipe.integer("Item_ID"));
  report.expect(row && row->integer("Fragment ID") == recipe.integer("Component1") &&
                    row->integer("Fragment Count") == recipe.integer("Component1 Count") &&
                    row->integer("Expense") == recipe.integer("Expense"),
                "fragment", place, "differs from the recipe");
  const DataRow* piece = componentsOf(recipe).front();
  for (const ColumnName column :
       ColumnNames{"Quality", "Icon", "Level Requirement", "Drop 1", "Drop 2", "Drop 3"}) {
    report.expect(qv::textOf((*piece)[column]) == qv::textOf(product[column]), "equip", placeOf(*piece),
                  std::string(column) + " differs from what it composes");
  }
}

// A scroll comes first, and belongs to this recipe alone. An item that is needed twice fills neighbouring
// slots.
void checkEquipmentRecipe(Report& report, const DataRow& recipe, const DataRow& product,
                          std::set<int>& scrolls) {
  const std::map<int, int> gold = {{1, 300}, {2, 1200}, {3, 5000}, {4, 18000}, {5, 36000}, {6, 72000}};
  std::string place = placeOf(recipe);
  report.expect(product.text("Category") == crafted, "equipcraft", place,
                "only crafted items are made like this");
  report.expect(recipe.integer("Expense") == gold.at(product.integer("Quality")), "equipcraft", place,
                "other gold");
  std::vector<const DataRow*> components = componentsOf(recipe);
  for (size_t slot = 0; slot < components.size(); ++slot) {
    const DataRow& component = *components[slot];
    report.expect(recipe.integer("Component" + std::to_string(slot + 1) + " Count") == 0, "equipcraft", place,
                  "each slot stands for one item");
    for (size_t other = slot + 2; other < components.size(); ++other) {
      report.expect(components[other] != &component, "equipcraft", place, "equal components stand apart");
    }
    if (component.text("Category") != scroll) {
      report.expect(isWorn(component), "equipcraft", place, "a component is no gear");
      continue;
    }
    report.expect(slot == 0 && scrolls.insert(component.integer("Item_ID")).second, "equipcraft", place,
                  "a scroll comes first, in one recipe");
    report.expect(component.integer("Level Requirement") == product.integer("Level Requirement"), "equip",
                  placeOf(component), "a scroll has the level of its product");
    const std::string& picture = product.text("Icon");
    report.expect(
        product.flag("Hide") || component.text("Icon") == picture.substr(0, picture.rfind('.')) + "+.jpg",
        "equip", placeOf(component), "a scroll shows its product");
  }
}

// No item may lie below itself. Tells of the finished ones that they do not.
void checkBelow(Report& report, int product, std::map<int, bool>& finished) {
  const DataRow* recipe = getDataTable("equipcraft")->row(product);
  if (!recipe) return;
  auto [entry, fresh] = finished.try_emplace(product, false);
  report.expect(fresh || entry->second, "equipcraft", std::to_string(product), "is needed to make itself");
  if (!fresh) return;
  for (const DataRow* component : componentsOf(*recipe)) {
    if (component) checkBelow(report, component->integer("Item_ID"), finished);
  }
  finished[product] = true;
}

void checkRecipes(Report& report) {
  std::set<int> scrolls, serials;
  std::map<int, bool> finished;
  auto recipes = getDataTable("equipcraft");
  for (const DataRow* recipe : recipes->rows()) {
    const DataRow* product = getDataTable("equip")->row(recipe->integer("Item_ID"));
    report.expect(product, "equipcraft", placeOf(*recipe), "makes no item");
    checkSlots(report, *recipe);
    std::vector<const DataRow*> components = componentsOf(*recipe);
    if (!product || std::count(components.begin(), components.end(), nullptr)) continue;
    serials.insert(recipe->integer("Itemcraft_Id"));
    checkBelow(report, recipe->integer("Item_ID"), finished);
    checkWorth(report, *recipe, *product);
    if (recipe->text("Category") == "EQUIPCRAFT.SYNTHETIC_FRAGMENTS") {
      checkFragmentRecipe(report, *recipe, *product);
    } else {
      checkEquipmentRecipe(report, *recipe, *product, scrolls);
    }
  }
  report.expect(serials.size() == recipes->rows().size(), "equipcraft", "Itemcraft_Id", "some are equal");
  for (const DataRow* item : getDataTable("equip")->rows()) {
    bool made = item->text("Category") == crafted || item->integer("Frag ID");
    report.expect(made == (recipes->row(item->integer("Item_ID")) != nullptr), "equipcraft", placeOf(*item),
                  made ? "no recipe" : "is never made");
    report.expect(item->text("Category") != scroll || scrolls.contains(item->integer("Item_ID")),
                  "equipcraft", placeOf(*item), "no recipe needs the scroll");
  }
}

// --- fragments, stars and enchanting ---

void checkFragments(Report& report) {
  std::set<int> pieces;
  auto table = getDataTable("fragment");
  for (const DataRow* row : table->rows()) {
    std::string place = keyOf(*row, {"Product ID"});
    int piece = row->integer("Fragment ID");
    report.expect(pieces.insert(piece).second, "fragment", place, "another product has its pieces");
    report.expect(piece != universalFragment && row->integer("Universal Fragment ID") == universalFragment,
                  "fragment", place, "the universal fragment only stands in");
    report.expect(row->integer("Fragment Count") > row->integer("Universal Fragment Count"), "fragment",
                  place, "could be made of universal fragments alone");
  }
  for (const DataRow* unit : getDataTable("Unit")->rows()) {
    int hero = unit->integer("ID");
    if (hero >= 100) continue;
    const DataRow* row = table->row(hero);
    const DataRow* stone = row ? getDataTable("equip")->row(row->integer("Fragment ID")) : nullptr;
    report.expect(
        stone && stone->text("Category") == soulStone && stone->text("Icon") == unit->text("Portrait"),
        "fragment", std::to_string(hero), "the hero has no soul stone with its portrait");
  }
  for (const DataRow* item : getDataTable("equip")->rows()) {
    bool piece = item->text("Category") == fragment || item->text("Category") == soulStone;
    int id = item->integer("Item_ID");
    report.expect(id == universalFragment || piece == pieces.contains(id), "fragment", placeOf(*item),
                  piece ? "makes nothing" : "is no piece");
  }
}

void checkEnchanting(Report& report) {
  auto table = getDataTable("enhancement");
  for (int quality = 1; quality <= 6; ++quality) {
    const DataRow* row = table->row(quality);
    std::string place = std::to_string(quality);
    if (!row) {
      report.mistake("enhancement", place, "no row");
      continue;
    }
    int top = row->integer("Max Level");
    report.expect(quality == 1 ? top == 0 : top >= 2 && top <= 5, "enhancement", place, "another top level");
    for (int level = 1; level <= 5; ++level) {
      const double price = row->number("Price " + std::to_string(level));
      const double before = level > 1 ? row->number("Price " + std::to_string(level - 1)) : 0;
      report.expect(level <= top ? price > before : price == 0, "enhancement", place,
                    "the prices rise up to the top level");
    }
    report.expect(top == 0 || (row->number("Unit Price") > 0 && row->number("One-Click Unit Price") > 0),
                  "enhancement", place, "enchanting has a price");
  }
}

void checkStars(Report& report) {
  // Numbers of loose stones that rewards and draws give.
  const std::set<int> ordinary = {0, 1, 2, 3, 4, 5, 6, 7, 10, 15, 20, 25, 30, 50, 100};
  auto table = getDataTable("HeroStars");
  report.expect(table->rows().size() == 5, "HeroStars", "", "there are five stars");
  for (int stars = 1; stars <= 5; ++stars) {
    const DataRow* row = table->row(stars);
    std::string place = std::to_string(stars);
    if (!row) {
      report.mistake("HeroStars", place, "no row");
      continue;
    }
    report.expect(!ordinary.contains(row->integer("Convert Fragments")), "HeroStars", place,
                  "a draw of loose stones would look like a whole hero");
    report.expect(stars == 1 || row->integer("Upgrade Fragments") > 0, "HeroStars", place,
                  "the star costs nothing");
    report.expect(row->integer("Summon Fragments") > 0, "HeroStars", place, "summoning costs nothing");
  }
}

}  // namespace

void checkItems(Report& report) {
  checkNamesAndPictures(report);
  checkAttributes(report);
  checkPrices(report);
  checkDrops(report);
  checkGoods(report);
  checkRecipes(report);
  checkFragments(report);
  checkEnchanting(report);
  checkStars(report);
}
