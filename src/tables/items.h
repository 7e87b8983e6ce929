#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "tables/battletables.h"
#include "tables/parameter.h"

// Items as the player gets to know them: what they are for, what they give, where they come from, what they
// are made of and which hero needs them. What they do in a battle stands in `ItemInfo`.
//
// An id below 100 is a hero. Records stay as they are for whoever holds them, even when the tables are read
// again.
namespace qv {

// What an item is for. Special items belong to no other family and pass none of the tests of the screens.
enum class ItemCategory { SPECIAL, PARTS, SYNTHETICS, REEL, FRAGMENT, SOUL_STONE, CONSUMABLES };
enum class ConsumeType { NONE, EXPERIENCE_PILL, TONIC_PILLS, ENCHANTING, GARBAGE, SWEEP_TICKET };

struct ItemProfile {
  int id = 0;
  ItemCategory category = ItemCategory::SPECIAL;
  ConsumeType consumeType = ConsumeType::NONE;
  int quality = 0;
  // Text keys. Gear has no description, and few items have the last two.
  std::string name, description, comment, howToGet;
  std::string icon;

  AttributeValues attributes, gains;  // worn, and for each level of enchanting
  // What it adds to the power of its wearer, and what each level of enchanting adds.
  double score = 0, gainedScore = 0;
  int levelRequirement = 0;  // of the hero who wears it
  int displayLevel = 0;      // of the team to which the handbook shows it
  int buyPrice = 0;
  int sellPrice = 0;       // 0: no merchant wants it
  int enhanceValue = 0;    // enchant experience as a material
  int exp = 0;             // of a pill
  std::vector<int> drops;  // stages

  bool hide = false;       // from the handbook, and among what an item is made into
  bool invisible = false;  // in the bag and among the materials for enchanting
  int maxAmount = 0;
  bool maxAmountInvisible = false;  // mails keep quiet about it once the player has `maxAmount`

  // Heroes wear it.
  bool isGear() const { return category == ItemCategory::PARTS || category == ItemCategory::SYNTHETICS; }
  // Somebody can use it, sooner or later: no hero rises beyond the highest level, and none drinks a tonic.
  bool isOfUse() const {
    return levelRequirement <= parameter::team_level_max && consumeType != ConsumeType::TONIC_PILLS;
  }
};

// The item, or nullptr.
std::shared_ptr<const ItemProfile> itemProfile(int id);
// Nothing for an id without an item.
std::optional<ItemCategory> categoryOf(int id);
ConsumeType consumeTypeOf(int id);
// Ids in rising order.
std::vector<int> itemsOf(ItemCategory category);
// The item that has this name in the current language, or 0. Cards of events and the gold item have none to
// go by.
int itemNamed(std::string_view text);

// One craft.
struct Recipe {
  struct Component {
    int id = 0;
    int count = 0;
  };
  bool ofFragments = false;
  // In the order of the slots; a component that is needed twice stands in two.
  std::vector<Component> components;
  int expense = 0;  // gold
};
// The recipe of a product, or nullptr.
std::shared_ptr<const Recipe> recipeOf(int product);
// What the item is made into, hidden products left out.
std::vector<int> productsOf(int component);

// What pieces make: fragments a part or a scroll, soul stones a hero.
struct Composition {
  int product = 0;
  int piece = 0;
  int count = 0;
  int universalCount = 0;  // so many pieces at most may be universal fragments
  int expense = 0;         // gold
};
// Each nullptr when there is none.
std::shared_ptr<const Composition> compositionOf(int product);
std::shared_ptr<const Composition> compositionWith(int piece);

// What it takes to enchant an item; the quality of the item decides.
struct Enchantment {
  std::vector<int> prices;  // the experience of each level, the first level first; none: not for enchanting
  double unitPrice = 0;     // gold for a point of experience
  double oneClickUnitPrice = 0;  // diamonds
};
// nullptr without an item of a known quality.
std::shared_ptr<const Enchantment> enchantmentOf(int item);

// The six items that a hero needs at a rank from 1 to 12; 0 for a slot that needs none. nullptr for anybody
// else.
std::shared_ptr<const RankPlan> rankPlan(int hero, int rank);
struct HeroRank {
  int hero = 0;
  int rank = 0;
};
// Who needs the item at which rank.
std::vector<HeroRank> ranksThatNeed(int item);

}  // namespace qv
