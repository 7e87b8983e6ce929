/*
 * Looks at the tavern with long words and many loots, and checks the rules by which loots are
 * ordered and shine. The word tests open the scene, let it settle and hand it the server's answer
 * through dispatch, as the reply needs a scene that is already there. The rule tests need no scene
 * and call the functions directly, with ids taken from the game's own tables.
 */
#include "player/tavern.h"

#include "net/requestentry.h"
#include "screens/roomforwords.h"
#include "screens/tavern/lootrules.h"
#include "screens/tavern/poptavernloot.h"
#include "screens/tavern/tavern.h"
#include "support/touches.h"
#include "tables/items.h"
#include "tables/units.h"

namespace qv::ui {
namespace {

class TavernWords : public RoomForWords {
 protected:
  static void openTavern() {
    // Set before the scene is made, so that it is built for a player who has paid a lot.
    player.setRechargeSum(1000000);
    pushScene(std::make_shared<Tavern>());
    settle();
    Message reply = downmsg("down_msg");
    for (int hero : {1, 2, 3, 4}) reply["_ask_magicsoul_reply"]["_id"].add(hero);
    dispatch(reply);
    settle();
  }
};

TEST_F(TavernWords, AboveTheBoxes) {
  check([] { openTavern(); });
}
TEST_F(TavernWords, AroundTheButtons) {
  check([] {
    // The free draws are spent before the tavern opens, so that the buttons show their words
    // without them.
    for (const char* box : {"bronze", "gold", "magic"}) useFreeTavern(player, box);
    openTavern();
    for (double x : {132, 372, 612}) tapScreen(x, 72);
  });
}
// A card tells about the hero under the finger.
TEST_F(TavernWords, OnTheCardOfAHero) {
  check([] {
    openTavern();
    // The touch has no end: the finger stays down while the words on the card are checked.
    engine::director().touch({engine::TouchPhase::Began, {690, 190}});
    settle();
  });
}
TEST_F(TavernWords, BelowTheLoots) {
  check([] {
    openTavern();
    std::vector<Loot> loots(10, {longestOf("equip", "Name")});
    popTavernLoot({.kind = {.type = "bronze", .ten = true},
                   .loots = loots,
                   .cost = TavernCost{true, 90000},
                   .tavernHandler = [] {}});
    settle(4);
  });
}

// The second answer comes while a hero of the first introduces himself.
TEST_F(TavernWords, TwoDrawsAreSeenToTheirEnd) {
  pushScene(std::make_shared<BaseScene>("tavern"));
  settle();
  const auto scene = engine::director().runningScene();
  // Popups become children of the scene, so this number is reached again only when both draws are
  // closed.
  const size_t bare = scene->children().size();
  for (int draw = 0; draw < 2; ++draw) {
    popTavernLoot({.kind = {.type = "gold"}, .loots = {{3, 1}}});
    settle(1);
  }
  // A bound, so that a draw that never closes fails the test instead of hanging it.
  constexpr int enough = 20;
  for (int key = 0; key < enough && scene->children().size() > bare; ++key) {
    engine::director().backKey();
    settle(1);
  }
  EXPECT_EQ(scene->children().size(), bare);
}

TEST(TavernLoots, PutAHeroBeforeHisSoulStones) {
  const int stone = compositionOf(3)->piece;
  const int stars = unitProfile(3)->initialStars;
  const int converted = lookupDataTable("HeroStars", "Convert Fragments", stars).integer();
  // Stones count as the hero only in exactly the amount that he is converted into; one more and
  // they are plain stones.
  EXPECT_EQ(isHero({stone, converted}), 3);
  EXPECT_EQ(isHero({stone, converted + 1}), std::nullopt);
  EXPECT_EQ(isHero({3, 1}), 3);
  EXPECT_EQ(isHero({101, converted}), std::nullopt);
  // The order is thrown anew each time, so one good round would prove little. The hero stands
  // third in the list but must come out before both of his heaps of stones.
  for (int round = 0; round < 20; ++round) {
    std::vector<Loot> loots = {{stone, converted}, {101, 1}, {3, 1}, {102, 2}, {stone, converted}};
    throwLoots(loots);
    std::vector<int> heroes;
    for (const Loot& loot : loots) {
      if (loot.hero()) heroes.push_back(loot.id);
    }
    ASSERT_EQ(heroes, (std::vector<int>{3, stone, stone}));
  }
}

TEST(TavernLoots, ShineByTheRulesOfTheirBox) {
  const int stone = compositionOf(3)->piece;
  const auto itemOf = [](int quality) {
    for (int id : itemsOf(ItemCategory::PARTS)) {
      if (itemProfile(id)->quality == quality) return id;
    }
    // No item has this id; it stands for a quality that was not found.
    return 0;
  };
  // The last number is the quality of the shine, 0 for none. Parts of quality 3 shine from bronze
  // but not from gold, where the hero gives 6. A single soul stone does so only from magic. In the
  // star shop the box decides, and in its activity even quality 1 shines, though diamonds don't.
  const struct {
    LootKind kind;
    Loot loot;
    int quality;
  } cases[] = {{{.type = "bronze"}, {itemOf(3)}, 3},
               {{.type = "bronze"}, {itemOf(2)}, 0},
               {{.type = "gold"}, {itemOf(3)}, 0},
               {{.type = "gold"}, {3}, 6},
               {{.type = "gold"}, {stone, 1}, 0},
               {{.type = "magic"}, {stone, 1}, 6},
               {{.type = "starshop", .boxType = "stone_green"}, {itemOf(2)}, 0},
               {{.type = "starshop", .boxType = "stone_purple"}, {itemOf(3)}, 3},
               {{.type = "starshop", .activity = true}, {itemOf(1)}, 1},
               {{.type = "starshop", .activity = true}, {0, 50, "Diamond"}, 0}};
  for (const auto& each : cases) {
    EXPECT_EQ(burstQuality(each.kind, each.loot), each.quality)
        << each.kind.type << " " << each.kind.boxType << " " << each.loot.id;
  }
}

}  // namespace
}  // namespace qv::ui
