// The rules of the items: equip, equipcraft, fragment, enhancement and HeroStars.

#include <algorithm>
#include <map>
#include <set>

#include "check.h"
#include "core/text.h"

namespace {

using qv::ColumnName;
using qv::ColumnNames;
using qv::DataRow;
using qv::getDataTable;

// Compared letter for letter with the Category column of equip.csv. The text of crafted is spelled
// out again in isGear, so a change of it has to be made in both places.
const std::string crafted = "EQUIP.SYNTHETICS", scroll = "EQUIP.REEL", fragment = "EQUIP.FRAGMENT",
                  soulStone = "EQUIP.SOUL_STONE";
// An Item_ID of equip.csv. checkFragments forbids it in fragment.csv and excuses it from needing a
// row there.
constexpr int universalFragment = 335;

std::string itemOf(const DataRow& row) {
  return "item " + std::to_string(row.integer("Item_ID"));
}

// Items are told apart by their names and pictures.
void checkNamesAndPictures(Report& report) {
  std::map<std::string, std::string> names, pictures;
  for (const DataRow* item : getDataTable("equip")->rows()) {
    // emplace leaves an earlier owner in place and returns it. If items 5 and 9 share a name, item
    // 5 passes as its own namesake and item 9 is told that item 5 has the name.
    const std::string self = itemOf(*item), namesake = names.emplace(item->text("Name"), self).first->second;
    report.expect(namesake == self, *item, "Name",
                  namesake + " has the name \"" + item->text("Name") + "\", too");
    // Fragments must have the picture of what is made of them, as checkFragmentRecipe demands, so
    // they would clash here. Their names are still compared, which is why this stands after the
    // first check.
    if (item->text("Category") == fragment) continue;
    const std::string twin = pictures.emplace(item->text("Icon"), self).first->second;
    report.expect(twin == self, *item, "Icon", twin + " has the picture \"" + item->text("Icon") + "\", too");
  }
}

// --- what items give ---

// Enchanting never adds more than the item has. One item gains what it lacks at first, and no item gains
// levels.
void checkGains(Report& report, const DataRow& item) {
  for (const std::string& column : item.columns().names) {
    // Each column with a plus is paired with the one of the same name without it: "+INT" is what
    // enchanting adds to "INT". "+GS" is held to no rule here.
    if (!column.starts_with('+') || column == "+GS") continue;
    const std::string attribute = column.substr(1);
    double value = item.number(attribute), gain = item.number(column);
    // The one exception: INT of item 416 skips both the range and the comparison below.
    bool late = item.integer("Item_ID") == 416 && attribute == "INT";
    // The gain may reach the value itself; with a value of 4 it lies from 0 to 4. A negative value
    // is raised to 0, so that the range does not end below its start.
    if (!late) report.range(item, column, 0, std::max(value, 0.0));
    bool gains = attribute != "SKL" && value > 0;
    // Works both ways: a value above 0 needs a gain, and a value of 0 or less, or any SKL, forbids
    // one. With a value of 4, a gain of 0 is told here and a gain of 5 by the range above.
    report.expect(late || gains == (gain > 0), item, column,
                  gains ? "should be above 0, as the item has " + attribute
                        : "should be 0, as enchanting adds none of it here");
  }
}

void checkAttributes(Report& report) {
  for (const DataRow* item : getDataTable("equip")->rows()) {
    // Compares two truths, so both gear without GS and other items with GS are told.
    report.expect((item->number("GS") > 0) == isGear(*item), *item, "GS",
                  isGear(*item) ? "should be above 0 for gear" : "should be 0, as nobody wears this");
    checkGains(report, *item);
  }
}

// --- prices and drops ---

void checkPrices(Report& report) {
  for (const DataRow* item : getDataTable("equip")->rows()) {
    // Selling never brings more than buying costs; an item with a Buy Price of 0 must have a Sell
    // Price of 0, too.
    report.range(*item, "Sell Price", 0, item->integer("Buy Price"));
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
    // The last stage seen. Starting from 0, it lets any positive first drop pass.
    int before = 0;
    bool ended = false;
    for (const ColumnName column : ColumnNames{"Drop 1", "Drop 2", "Drop 3"}) {
      int stage = item->integer(column);
      if (stage == 0) {
        // Stays set for the rest of the item, so drops 5, 0, 9 are told at Drop 3.
        ended = true;
        continue;
      }
      report.expect(!ended, *item, column, "the drop before it is empty; fill that one first");
      // Strictly rising, so a stage named twice is told as well: with 5, 9, 9 the third drop
      // fails.
      report.expect(stage > before, *item, column,
                    "stage " + std::to_string(stage) + " should come before stage " + std::to_string(before));
      const DataRow* row = stages->row(stage);
      // An unknown stage fails here like one that is no Key Stage, so row may still be null
      // afterwards.
      report.expect(row && row->flag("Key Stage"), *item, column,
                    "players cannot fight in stage " + std::to_string(stage) +
                        " again; choose a Key Stage of Stage.csv");
      // The test for null has to come first, as gives needs a real row; an unknown stage has been
      // told above already.
      report.expect(!row || gives(*row, *item), *item, column,
                    "stage " + std::to_string(stage) + " does not show " + itemOf(*item) +
                        " among its UI rewards in Stage.csv");
      before = stage;
    }
    // before is still 0 only if all three drops are empty, so this has to follow the loop. An
    // empty cell is right for every item.
    report.expect(item->text("How To Get").empty() || (item->text("Category") == soulStone && before == 0),
                  *item, "How To Get", "should be empty; it is for soul stones that no stage drops");
  }
}

// What consumables do goes with what they are for.
void checkGoods(Report& report) {
  for (const DataRow* item : getDataTable("equip")->rows()) {
    const std::string& kind = item->text("Consume Type");
    const struct {
      ColumnName column;
      // Each entry ties a column to the one Consume Type that may fill it; another pair of this
      // sort needs only another entry.
      const char* kind;
    } effects[] = {{"Exp", "EQUIP.EXPERIENCE_PILL"}, {"Vitality", "EQUIP.TONIC_PILLS"}};
    for (const auto& effect : effects) {
      // The effect has to be there for its own kind and missing for all others, so one comparison
      // covers both mistakes.
      const bool wanted = kind == effect.kind;
      report.expect((item->integer(effect.column) > 0) == wanted, *item, effect.column,
                    wanted ? "should be above 0 for this Consume Type"
                           : std::string("should be 0; only an ") + effect.kind + " gives it");
    }
    // An item for enchanting with an Enhance Value of 30 needs an Enhance Exp of 30; for any other
    // kind the wanted number is 0, whatever its Enhance Value says.
    report.expect(
        item->integer("Enhance Exp") == (kind == "EQUIP.ENCHANTING" ? item->integer("Enhance Value") : 0),
        *item, "Enhance Exp", "should be the Enhance Value of an item for enchanting, and 0 for all others");
  }
}

// --- recipes ---

std::vector<const DataRow*> componentsOf(const DataRow& recipe) {
  // Keeps the order of the slots, with slot 1 at index 0. An empty slot or an unknown item gives a
  // null pointer instead of being left out, so callers have to look for null before they use the
  // entries.
  std::vector<const DataRow*> components;
  for (int slot = 1; slot <= recipe.integer("Components"); ++slot) {
    components.push_back(getDataTable("equip")->row(recipe.integer("Component" + std::to_string(slot))));
  }
  return components;
}

void checkSlots(Report& report, const DataRow& recipe) {
  for (int slot = 1; slot <= 4; ++slot) {
    const std::string column = "Component" + std::to_string(slot);
    // With Components at 2, Component1 and Component2 must be filled, and Component3 and
    // Component4 must be empty.
    const bool wanted = slot <= recipe.integer("Components");
    report.expect(
        (recipe.integer(column) != 0) == wanted, recipe, column,
        wanted ? "is empty, but Components counts it" : "should be empty, as Components does not count it");
    // Lets 0 pass, so an empty slot is judged only by the check above, and a filled one must name
    // a row of equip.csv.
    report.reference(recipe, column, "equip");
  }
}

// A product gives no less than any of its components, and its quality is that of the best or one above.
void checkWorth(Report& report, const DataRow& recipe, const DataRow& product) {
  // Grows to the highest Quality among the components. Needs a list without null entries, which
  // checkRecipes sees to before it calls.
  int best = 0;
  for (const DataRow* component : componentsOf(recipe)) {
    best = std::max(best, component->integer("Quality"));
    report.expect(product.number("GS") >= component->number("GS"), product, "GS",
                  qv::textOf(product["GS"]) + " is less than the " + qv::textOf((*component)["GS"]) +
                      " of its component, " + itemOf(*component));
  }
  // Components of Quality 2 and 3 allow a product of 3 or 4.
  report.range(product, "Quality", best, best + 1);
}

// A fragment looks like what is made of it, and drops where that does.
void checkFragmentRecipe(Report& report, const DataRow& recipe, const DataRow& product) {
  const DataRow* piece = componentsOf(recipe).front();
  // The product is the model and the piece is told, so a mistake is to be mended in the row of the
  // fragment, unless the product itself is wrong.
  for (const ColumnName column :
       ColumnNames{"Quality", "Icon", "Level Requirement", "Drop 1", "Drop 2", "Drop 3"}) {
    report.equal(*piece, column, product[column], "as for " + itemOf(product) + ", which is made of it");
  }
}

// A scroll comes first, and belongs to this recipe alone. An item that is needed twice fills neighbouring
// slots.
void checkEquipmentRecipe(Report& report, const DataRow& recipe, const DataRow& product,
                          std::set<int>& scrolls) {
  report.equal(product, "Category", crafted, "as it is made of other gear");
  std::vector<const DataRow*> components = componentsOf(recipe);
  for (size_t slot = 0; slot < components.size(); ++slot) {
    const DataRow& component = *components[slot];
    const std::string column = "Component" + std::to_string(slot + 1), self = itemOf(component);
    // Several of one component are written as several slots, not as a number in the Count column.
    report.expect(recipe.integer(column + " Count") == 0, recipe, column + " Count",
                  "should be empty, as each component is one item");
    // Begins two slots further on, so the direct neighbour is never compared: A, A, B passes,
    // while A, B, A is told at the first A. Comparing addresses works because equal ids lead to
    // the same row of the table.
    for (size_t other = slot + 2; other < components.size(); ++other) {
      report.expect(components[other] != &component, recipe, column,
                    self + " stands twice, but not side by side");
    }
    // Whatever is no scroll needs only to be gear; the rules after this block are for scrolls
    // alone.
    if (component.text("Category") != scroll) {
      report.expect(isGear(component), recipe, column, self + " is no gear");
      continue;
    }
    report.expect(slot == 0, recipe, column, self + " is a scroll, which belongs into Component1");
    // The set is shared by all recipes of one run, so the insert fails if an earlier recipe took
    // this scroll. checkRecipes reads the same set afterwards to find scrolls that nothing needs.
    report.expect(scrolls.insert(component.integer("Item_ID")).second, recipe, column,
                  self + " is the scroll of another recipe");
    report.equal(component, "Level Requirement", product["Level Requirement"],
                 "as for " + itemOf(product) + ", which it makes");
    const std::string& picture = product.text("Icon");
    // The end of the file name is replaced: "sword.jpg" asks for "sword+.jpg". The scroll of a
    // hidden product may have any picture.
    if (!product.flag("Hide"))
      report.equal(component, "Icon", picture.substr(0, picture.rfind('.')) + "+.jpg",
                   "the scroll of what it makes");
  }
}

// No item may lie below itself. Tells of the finished ones that they do not.
void checkBelow(Report& report, int product, std::map<int, bool>& finished) {
  const DataRow* recipe = getDataTable("equipcraft")->row(product);
  // Items without a recipe are the ends of the walk.
  if (!recipe) return;
  // An entry is false while its components are being walked and true afterwards. If 7 needs 8 and
  // 8 needs 7, the walk from 7 comes back to 7 while its entry is still false, and the recipe of 7
  // is told.
  auto [entry, fresh] = finished.try_emplace(product, false);
  report.expect(fresh || entry->second, *recipe, "the item is needed to make itself");
  // Also ends the walk on a circle, which would otherwise go on without end. It has to follow the
  // check, which needs the entry met again.
  if (!fresh) return;
  for (const DataRow* component : componentsOf(*recipe)) {
    // The walk reaches recipes that checkRecipes has not looked at yet, so their components may
    // still be null.
    if (component) checkBelow(report, component->integer("Item_ID"), finished);
  }
  // Set only when everything below is done; set earlier, a circle would look finished.
  finished[product] = true;
}

void checkRecipes(Report& report) {
  std::set<int> scrolls;
  std::map<int, bool> finished;
  auto recipes = getDataTable("equipcraft");
  for (const DataRow* recipe : recipes->rows()) {
    const DataRow* product = getDataTable("equip")->row(recipe->integer("Item_ID"));
    report.expect(product, *recipe, "equip.csv has no such item");
    checkSlots(report, *recipe);
    std::vector<const DataRow*> components = componentsOf(*recipe);
    // The checks below use the product and every component without asking for null. checkSlots has
    // to run before this, as it tells which slot is empty or unknown.
    if (!product || std::count(components.begin(), components.end(), nullptr)) continue;
    // With finished kept across recipes, an item that many recipes need is walked only once.
    checkBelow(report, recipe->integer("Item_ID"), finished);
    checkWorth(report, *recipe, *product);
    if (recipe->text("Category") == "EQUIPCRAFT.SYNTHETIC_FRAGMENTS") {
      checkFragmentRecipe(report, *recipe, *product);
    } else {
      checkEquipmentRecipe(report, *recipe, *product, scrolls);
    }
  }
  for (const DataRow* item : getDataTable("equip")->rows()) {
    // Two signs of a made item: the crafted Category, or any Frag ID but 0. The comparison below
    // tells both a made item without a recipe and a recipe for an item that shows neither sign.
    const bool made = item->text("Category") == crafted || item->integer("Frag ID");
    report.expect(made == (recipes->row(item->integer("Item_ID")) != nullptr), *item,
                  made ? "has no recipe in equipcraft.csv"
                       : "has a recipe in equipcraft.csv, but its Category is never made");
    // Stands after the loop over the recipes, as scrolls is complete only then.
    report.expect(item->text("Category") != scroll || scrolls.contains(item->integer("Item_ID")), *item,
                  "no recipe of equipcraft.csv needs this scroll");
  }
}

// --- fragments, stars and enchanting ---

void checkFragments(Report& report) {
  std::set<int> pieces;
  auto table = getDataTable("fragment");
  for (const DataRow* row : table->rows()) {
    const int piece = row->integer("Fragment ID");
    // One piece makes one product. The set is used again at the end, where it says which items
    // fragment.csv knows as pieces.
    report.expect(pieces.insert(piece).second, *row, "Fragment ID",
                  "another product is made of " + std::to_string(piece) + " already");
    report.expect(piece != universalFragment, *row, "Fragment ID",
                  "the universal fragment only stands in for others");
  }
  for (const DataRow* unit : getDataTable("Unit")->rows()) {
    const int hero = unit->integer("ID");
    // Only units with an ID below 100 need a soul stone. The same ID finds their row in
    // fragment.csv.
    if (hero >= 100) continue;
    const DataRow* row = table->row(hero);
    // Stays null if either the row of fragment.csv or the item it names is missing; both lead to
    // the same mistake below.
    const DataRow* stone = row ? getDataTable("equip")->row(row->integer("Fragment ID")) : nullptr;
    report.expect(stone && stone->text("Category") == soulStone, *unit,
                  "fragment.csv names no soul stone for " + unit->text("Name"));
    if (stone) report.equal(*stone, "Icon", unit->text("Portrait"), "the portrait of " + unit->text("Name"));
  }
  for (const DataRow* item : getDataTable("equip")->rows()) {
    const bool piece = item->text("Category") == fragment || item->text("Category") == soulStone;
    const int id = item->integer("Item_ID");
    // Holds both ways and relies on pieces being full, so the loop over fragment.csv has to come
    // first. The universal fragment is let through, as it may have no row there.
    report.expect(id == universalFragment || piece == pieces.contains(id), *item,
                  piece ? "no row of fragment.csv makes anything of it"
                        : "fragment.csv makes something of it, but its Category is no fragment");
  }
}

void checkEnchanting(Report& report) {
  auto table = getDataTable("enhancement");
  for (int quality = 1; quality <= 6; ++quality) {
    const DataRow* row = table->row(quality);
    report.expect(row, "enhancement", table->columns().keys.front() + " " + std::to_string(quality),
                  "is missing");
    if (!row) continue;
    // Quality 1 cannot be enchanted, so its Max Level is exactly 0; the others have 2 to 5 levels.
    report.range(*row, "Max Level", quality == 1 ? 0 : 2, quality == 1 ? 0 : 5);
    const int top = row->integer("Max Level");
    for (int level = 1; level <= 5; ++level) {
      const std::string column = "Price " + std::to_string(level);
      const double before = level > 1 ? row->number("Price " + std::to_string(level - 1)) : 0;
      // Each price is at least 1 above the one before, and levels beyond the top cost 0. With a
      // Max Level of 3, the prices 100, 200, 300, 0, 0 pass; a second price of 100 would miss its
      // range of 101 to 1000000.
      report.range(*row, column, level <= top ? before + 1 : 0, level <= top ? 1000000 : 0);
    }
    for (const ColumnName column : ColumnNames{"Unit Price", "One-Click Unit Price"})
      report.expect(top == 0 || row->number(column) > 0, *row, column, "should be above 0");
  }
}

void checkStars(Report& report) {
  // Numbers of loose stones that rewards and draws give.
  const std::set<int> ordinary = {0, 1, 2, 3, 4, 5, 6, 7, 10, 15, 20, 25, 30, 50, 100};
  auto table = getDataTable("HeroStars");
  // Tells of rows too many, which the loop below would not see, as it asks only for stars 1 to 5.
  report.expect(table->rows().size() == 5, "HeroStars", "",
                "has " + std::to_string(table->rows().size()) + " rows, not one for each of 5 stars");
  for (int stars = 1; stars <= 5; ++stars) {
    const DataRow* row = table->row(stars);
    report.expect(row, "HeroStars", table->columns().keys.front() + " " + std::to_string(stars),
                  "is missing");
    if (!row) continue;
    // The number itself has to show that a whole hero was converted, so it may not be one of the
    // ordinary ones.
    report.expect(!ordinary.contains(row->integer("Convert Fragments")), *row, "Convert Fragments",
                  qv::textOf((*row)["Convert Fragments"]) +
                      " is what draws of loose stones give, too; a whole hero needs another number");
    // The comparison serves as the number 0 or 1: the first star may cost nothing, every later one
    // at least 1.
    report.range(*row, "Upgrade Fragments", stars > 1, 10000);
    report.range(*row, "Summon Fragments", 1, 10000);
  }
}

}  // namespace

// The checks share no data but the report. Their order still shows there, as a cell is told once:
// a Drop 1 that checkDrops has told is not told again by checkFragmentRecipe.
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
