// What a player does with the things in his bag.
#include <algorithm>

#include "core/datatable.h"
#include "core/localstring.h"
#include "engine/director.h"
#include "player/tavern.h"
#include "road.h"
#include "road/everyscreen/everyscreen.h"
#include "screens/items/fastsell.h"
#include "tables/items.h"
#include "tables/parameter.h"
#include "ui/openscreen.h"
#include "ui/popwindow.h"

namespace qv {
namespace {

constexpr int branch = 101, fragment = 272, scroll = 219, universal = 335, potion = 169, goldParts = 384,
              mithrilGear = 371;

class BagRoad : public Road {
 protected:
  // The things are given on the server's side, which needs the account that the first visit
  // creates. The second visit brings them to the player's side, where the tests count them.
  void enterHubWith(const std::vector<std::pair<int, int>>& items) {
    enterHub();
    for (const auto& [item, amount] : items) theirs().addEquip(item, amount);
    enterHub();
  }
  void chooseInBag(int item) {
    tap("package_button");
    arrive("package");
    tap("item" + std::to_string(item));
    play(1);
  }
};

TEST_F(BagRoad, SellsSomeThenAll) {
  enterHubWith({{branch, 5}});
  const auto gold = player.money();
  chooseInBag(branch);
  tap("sell");
  play(0.5);
  // The sale starts at one piece, so two taps make it three and leave 2 of the 5. Were the second
  // confirmation to count as well, fewer would be left.
  tap("plus");
  tap("plus");
  look("sale");
  // A hasty player taps twice.
  tap("confirm");
  tap("confirm");
  ASSERT_TRUE(until([] { return player.getEquipAmount(branch) == 2; }));
  play(1);
  EXPECT_GT(player.money(), gold);

  tap("sell");
  play(0.5);
  // Takes the 2 that are left, after which both the cell of the item and its button must be gone.
  tap("max");
  tap("confirm");
  ASSERT_TRUE(until([] { return player.getEquipAmount(branch) == 0; }));
  play(1);
  EXPECT_FALSE(find("item101"));
  EXPECT_FALSE(find("sell"));
}

// It lies nowhere and is no part of anything else.
TEST_F(BagRoad, TellsHowAThingIsMade) {
  const int mail = 245;
  enterHubWith({{mail, 1}, {compositionOf(15)->piece, 1}});  // he wears it later
  chooseInBag(mail);
  tap("other");
  play(0.5);
  look("details");
  // The parts come from the recipe itself, so the test follows the table if the recipe changes.
  for (const Recipe::Component& part : recipeOf(mail)->components)
    EXPECT_TRUE(shows(LSTR(itemProfile(part.id)->name))) << part.id;
  EXPECT_TRUE(shows(LSTR("EQUIPDETAIL.HEROES_CAN_BE_EQUIPPED")));
}

TEST_F(BagRoad, ComposesWithAUniversalFragment) {
  // The four fragments are one short of the scroll, so one universal piece fills the gap: of 3
  // there remain 2.
  enterHubWith({{fragment, 4}, {universal, 3}});
  theirs().addMoney(5000);
  enterHub();
  tap("fragment_button");
  arrive("fragment");
  tap("item272");
  play(1);
  tap("other");
  play(0.5);
  tap("ok");
  ASSERT_TRUE(until([] { return player.getEquipAmount(scroll) == 1; }));
  play(1);
  EXPECT_EQ(player.getEquipAmount(universal), 2);
  look("composed");
}

TEST_F(BagRoad, FeedsPotionsFromTheBag) {
  enterHubWith({{potion, 3}});
  chooseInBag(potion);
  tap("other");
  play(1);
  const HeroPtr hero = player.ownHeroes().front();
  tap("eat" + std::to_string(hero->tid()));
  play(1);
  // The window counts down while it is still open, from 3 to 2; the player's own amount is awaited
  // after it has been closed.
  EXPECT_TRUE(shows(T(LSTR("eatexplist.1.10.1.001"), LSTR(itemProfile(potion)->name)) + " x2"));
  tap("close");
  ASSERT_TRUE(until([] { return player.getEquipAmount(potion) == 2; }));
  play(1);
  look("fed");
}

// A slow frame may see the finger go and come again.
TEST_F(BagRoad, FeedsAsLongAsTheFingerStays) {
  // Plenty, so that three seconds of feeding cannot empty the stack and cut the count short.
  enterHubWith({{potion, 900}});
  theirs().record()["_level"] = 60;
  enterHub();
  chooseInBag(potion);
  const HeroPtr hero = player.ownHeroes().front();
  // Returns how many potions one press of three seconds used up, measured by the bag before and
  // after. The amount before is taken anew in each call, so the two calls can be compared.
  const auto fedInThreeSeconds = [&](bool lifts) {
    const int before = player.getEquipAmount(potion);
    tap("other");
    play(1);
    const auto cell = find("eat" + std::to_string(hero->tid()));
    const engine::Point finger{cell->x + cell->width / 2, cell->y + cell->height / 2};
    engine::director().touch({engine::TouchPhase::Began, finger});
    if (lifts) {
      // No frame is played between these two touches, so the game meets both of them before its
      // next step.
      engine::director().touch({engine::TouchPhase::Ended, finger});
      engine::director().touch({engine::TouchPhase::Began, finger});
    }
    play(3);
    engine::director().touch({engine::TouchPhase::Ended, finger});
    tap("close");
    EXPECT_TRUE(until([&] { return player.getEquipAmount(potion) < before; }));
    play(1);
    return before - player.getEquipAmount(potion);
  };
  const int held = fedInThreeSeconds(false);
  EXPECT_GT(held, 50);
  // The short first touch counts as one tap and the second holds for the full three seconds: had
  // the first call fed 60, this one must feed 61.
  EXPECT_EQ(fedInThreeSeconds(true), 1 + held) << "a tap, and then as many";
}

TEST_F(BagRoad, TellsWhatItHasNoRoomFor) {
  enterHub();
  theirs().record()["_recharge_sum"] = 60;
  // So near the limit that 11 of the tickets the task pays find no room.
  theirs().addEquip(390, 990);
  enterHub();
  ui::openScreen("dailyTask");
  play(1);
  tap("task0_18");
  waitAndTap("ok");
  EXPECT_TRUE(until([] { return shows("Your bag is full. Lost: Sweep Ticket x11"); }, 3)) << whatIsThere();
  play(0.5);
  look("full");
}

TEST_F(BagRoad, TellsWhatIsLostOnceTheChestsAreSeen) {
  enterHub();
  // Just the price the tavern names for this purchase, set on the server before the player comes
  // back.
  theirs().record()["_money"] = getTavernCost("bronze", true).number;
  // Fills the stack of every item in the table, so whatever the chests bring, something cannot be
  // kept.
  for (const DataRow* row : getDataTable("equip")->rows()) {
    theirs().addEquip(row->integer("Item_ID"), parameter::max_item_amount);
  }
  enterHub();
  ui::openScreen("tavern");
  play(1);
  tap("bronze_check");
  play(1);
  tap("bronze_ten_buy");
  const auto isTold = [] {
    return std::ranges::any_of(whatIsSeen(), [](const std::string& line) {
      return line.find("Your bag is full.") != std::string::npos;
    });
  };
  // The chests are shown one after another and wait for "ok", so the loop plays a second and taps
  // it whenever it is there. It gives up after 60 seconds, and the check below then fails.
  for (int second = 0; second < 60 && !isTold(); ++second) {
    play(1);
    if (find("ok")) tap("ok");
  }
  EXPECT_TRUE(isTold());
  // The news must not come while the loot still covers the screen.
  EXPECT_FALSE(ui::getPopWindow("poptavernloot"));
}

TEST_F(BagRoad, SellsTradeGoodsAtOnce) {
  enterHubWith({{branch, 5}, {goldParts, 2}, {mithrilGear, 3}});
  const auto gold = player.money();
  int closed = 0;
  ui::popFastSell([&] { ++closed; });
  play(0.5);
  tap("yes_button");
  ASSERT_TRUE(until([&] { return closed > 0; }));
  // Two parts and three pieces of gear are paid at their table prices. The branches are no trade
  // goods and must all 5 remain.
  EXPECT_EQ(player.money(),
            gold + 2 * itemProfile(goldParts)->sellPrice + 3 * itemProfile(mithrilGear)->sellPrice);
  EXPECT_EQ(player.getEquipAmount(branch), 5);
  // With nothing to sell no window opens and the callback stays silent, so the counter keeps the 1
  // from the first sale.
  ui::popFastSell([&] { ++closed; });
  play(0.5);
  EXPECT_FALSE(find("yes_button")) << "nothing is left to sell";
  EXPECT_EQ(closed, 1);
}

// The server may refuse, and its answer may get lost on the way. Nothing is sold twice, and nothing vanishes.
TEST_F(BagRoad, SellsOnceOverABadLine) {
  enterHubWith({{branch, 5}});
  chooseInBag(branch);
  tap("sell");
  play(0.5);
  server->mischief.refusal = "operation_not_permit";
  // The refusal must leave the sale open and all 5 pieces in place, for the next confirmation is
  // tapped without choosing anything again.
  tap("confirm");
  expectRefusal("operation_not_permit");
  EXPECT_EQ(player.getEquipAmount(branch), 5);

  // This time the answer is lost on its way back, and the player has to repeat the request. One
  // piece less, 4, shows that the repetition was not taken for a second sale; that would leave 3.
  server->mischief.lose = 1;
  tap("confirm");
  waitAndTap("tryAgain", 40);
  ASSERT_TRUE(until([] { return player.getEquipAmount(branch) == 4; }));
  play(1);
}

}  // namespace
}  // namespace qv
