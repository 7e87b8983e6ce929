// The tavern's boxes, opened for nothing, for gold and for diamonds.
#include "player/tavern.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "player/digest.h"
#include "player/playerlimit.h"
#include "player/shops.h"
#include "practice/shops.h"
#include "practice/visit.h"
#include "road.h"
#include "screens/shop/starshopbuywindow.h"
#include "screens/tavern/poptavernloot.h"
#include "tables/items.h"
#include "tables/units.h"
#include "ui/guide.h"

namespace qv {
namespace {

// Drives the tavern by taps as a player would and compares what the client holds afterwards with
// what the draws should have cost and brought. The usual path is enterTavern, a tap on a buy
// button, watch until the rewards are listed, then closeLoots. Two copies of the account matter:
// player is the client's, theirs() the server's. Changes made to theirs() alone reach the client
// by entering the hub again, which is why some tests call enterTavern twice. GuidedTavern puts a
// scripted tutorial on top of the same path.
class TavernRoad : public Road {
 protected:
  void enterTavern() {
    enterHub();
    drag({700, 200}, {100, 200});
    play(1);
    tap("tavern");
    arrive("tavern");
    for (const char* box : {"bronze", "gold"}) tap(std::string(box) + "_check");
    play(0.5);
  }
  // Looks at what came out, heroes first.
  void watch(const char* name) {
    // The label comes with the closing list, so its absence means that a card is still waiting to
    // be tapped away. Twenty rounds bound the loop if it never comes.
    const auto end = [] { return find("reward_label").has_value(); };
    for (int cards = 0; cards < 20 && !until(end, 3); ++cards) {
      find("ok") ? tap("ok") : tap(engine::Point{400, 240});
    }
    EXPECT_TRUE(end()) << name;
    play(0.5);
    look(name);
  }
  void closeLoots() {
    // Escape does the same.
    find("tavern") ? tap("ok") : engine::director().backKey();
    EXPECT_TRUE(until([] { return !find("reward_label"); }, 2));
    play(0.3);
  }
};

TEST_F(TavernRoad, BringsANewcomerHisFirstHeroes) {
  enterTavern();
  const size_t heroes = player.ownHeroes().size();
  const auto gold = player.money(), diamonds = player.rmb();
  tap("bronze_one_buy");
  watch("bronze");
  closeLoots();
  // Its loot is left open on purpose, since the next tap goes to the "tavern" button in that
  // window.
  tap("gold_one_buy");
  watch("gold");
  // Each box brought one hero, and the unchanged gold and diamonds prove that both draws were
  // free.
  EXPECT_EQ(player.ownHeroes().size(), heroes + 2);
  EXPECT_EQ(player.money(), gold);
  EXPECT_EQ(player.rmb(), diamonds);

  // The next ones cost something, and he is poor.
  tap("tavern");
  ASSERT_TRUE(until([] { return find("dialog_right").has_value(); }, 3));
  look("out-of-diamonds");
}

// Whoever waits long enough draws for nothing again, on a screen that stays open.
TEST_F(TavernRoad, OpensTheBronzeBoxFreeAfterTenMinutes) {
  enterTavern();
  // With no gold in either copy, a draw that succeeds can only have been a free one.
  for (Player* who : {&player, &theirs()}) who->record()["_money"] = 0;
  tap("bronze_one_buy");
  watch("first");
  closeLoots();
  // 570 and the two short waits stay under the 600 seconds of the pause; the 35 played further
  // down bring it to at least 607.
  device.now += 570;
  play(1);
  tap("bronze_one_buy");
  play(1);
  look("poor");
  EXPECT_EQ(player.money(), 0);
  play(35);
  look("free-again");
  tap("bronze_one_buy");
  watch("second");
  EXPECT_EQ(player.money(), 0);
  // Five free draws a day less the two taken; the refused tap between them used up none.
  EXPECT_EQ(getTavernLeftTimes(player, "bronze"), 3);
}

TEST_F(TavernRoad, BuysABoxOfTheStarTraderForSoulStones) {
  enterTavern();
  theirs().addEquip(126, 30);
  // The fixed seed gives the trader the same goods on every run, so the stones added above fit his
  // first offer.
  std::mt19937_64 dice(1);
  practice::Visit visit(*server->accounts.find("newcomer"), server->accounts, dice);
  practice::inviteStarTrader(visit);
  enterTavern();
  const Message good = (*getShopData(player, starShop))["_star_goods"].records().front();
  const int stone = good["_stone_id"].int32();
  const int amount = good["_stone_amount"].int32();
  const ui::StarBox box{.slot = 1, .type = good["_type"].text(), .stone = stone, .amount = amount};
  int bought = 0;
  const auto ask = [&] {
    // The callback counts finished purchases, which lets the test see when it runs and not just
    // that it does.
    ui::openStarShopBuyWindow(box, [&] { ++bought; });
    play(0.5);
  };
  ask();
  // Leaving the question must cost nothing, so all 30 stones are still there.
  engine::director().backKey();
  play(1);
  EXPECT_FALSE(find("ok_button"));
  EXPECT_EQ(player.getEquipAmount(stone), 30);
  ask();
  look("question");
  tap("ok_button");
  // The second tap must not buy again: the price is taken once and the stock ends at 0.
  tap("ok_button");
  watch("box");
  EXPECT_EQ(player.getEquipAmount(stone), 30 - amount);
  EXPECT_EQ((*getShopData(player, starShop))["_star_goods"].records().front()["_amount"].integer(), 0);
  // Paid for, but not yet reported: the callback waits until the loot has been closed.
  EXPECT_EQ(bought, 0);
  closeLoots();
  EXPECT_EQ(bought, 1);
}

// The tutorial as the tavern knows it: steps in a row, the next of which is shown at a button.
class GuidedTavern : public TavernRoad {
 protected:
  GuidedTavern() {
    // A step counts as done when it isn't in the list, so with an empty list the tavern behaves as
    // if the tutorial were over.
    guideHooks().checkDone = [this](std::string_view step) {
      return std::find(steps.begin(), steps.end(), step) == steps.end();
    };
    guideHooks().teach = [this](std::string_view step, const TeachTarget& target) {
      // Refuses a step out of turn, and leaves the name of the last taught button as it was.
      if (steps.empty() || steps.front() != step) return false;
      taught = target.node->name();
      return true;
    };
    // Removes a step only when it is the first in the list, so the order given in begin is kept.
    guideHooks().endTeach = [this](std::string_view step) {
      const bool due = !steps.empty() && steps.front() == step;
      if (due) steps.erase(steps.begin());
      return due;
    };
  }
  // Needs a hub that already shows the tavern, because it doesn't scroll; enterTavern and leave
  // provide that.
  void begin() {
    steps = {"FTBronzeOpen", "FTBronzeOne", "FTBronzeClose", "FTGoldOpen", "FTGoldOne", "FTGoldClose"};
    tap("tavern");
    arrive("tavern");
  }
  void leave() {
    tap("back");
    arrive("main");
  }

  std::vector<std::string> steps;
  std::string taught;
};

TEST_F(GuidedTavern, LetsOnlyTheTaughtButtonReact) {
  enterTavern();
  leave();
  begin();
  for (const char* button : {"bronze_check", "bronze_one_buy", "gold_check", "gold_one_buy"}) {
    EXPECT_EQ(taught, button);
    // Picks a button that isn't being taught: "gold_check" during the bronze steps,
    // "bronze_ten_buy" during the gold ones.
    const auto other = find(button[0] == 'b' ? "gold_check" : "bronze_ten_buy");
    tap(engine::Point{other->x + 20, other->y + 20});
    tap("back");
    play(1);
    EXPECT_EQ(currentScreen(), "tavern");
    EXPECT_EQ(taught, button);
    tap(button);
    play(0.5);
    // The two "check" buttons only open a box; there are cards to watch after a purchase alone.
    if (!std::string_view(button).ends_with("one_buy")) continue;
    watch(button);
    EXPECT_EQ(taught, "ok");
    tap("tavern");  // not before the lesson is over
    play(0.5);
    closeLoots();
  }
  // Four buttons and the "ok" of two loots make up all six steps.
  EXPECT_TRUE(steps.empty());
  leave();
}

// A free draw that is gone must not lock anybody in.
TEST_F(GuidedTavern, FreesWhoHasNoFreeDraw) {
  enterTavern();
  // Spent while the list is still empty, hence without guidance. The steps fall due afterwards,
  // and "back" must work all the same.
  tap("gold_one_buy");
  watch("gold");
  closeLoots();
  leave();
  begin();
  leave();
}

TEST_F(TavernRoad, SellsOneAndTenAtOnce) {
  enterTavern();
  const int tenBronze = getTavernCost("bronze", true).number;
  // Enough for two lots of ten with 5 left over, so the gold falls to tenBronze + 5 and then to 5.
  theirs().record()["_money"] = 2 * tenBronze + 5;
  theirs().record()["_rmb"] = getTavernCost("gold", false).number + 5;
  theirs().record()["_recharge_sum"] =
      lookupDataTable("VIP", "Recharge", playerlimit::getAreaShowvip("Magic Soul Box"));
  // Uses up the free draws, or the single gold box would cost nothing and the sum below would not
  // come out.
  for (const char* box : {"bronze", "gold"}) useFreeTavern(theirs(), box);
  enterTavern();
  EXPECT_TRUE(find("magic_check")) << "from that VIP level on";
  // A hasty player taps twice.
  tap("gold_one_buy");
  tap("gold_one_buy");
  watch("one");
  EXPECT_EQ(player.rmb(), 5);
  EXPECT_FALSE(isFirstTavern(player, "gold", false));
  closeLoots();
  tap("bronze_ten_buy");
  watch("ten");
  EXPECT_EQ(player.money(), tenBronze + 5);
  tap("tavern");  // ten more
  // The label of the previous loot may still be on the screen and would satisfy watch at once, so
  // the payment is awaited first.
  ASSERT_TRUE(until([] { return player.money() == 5; }));
  watch("ten-more");
  closeLoots();

  // A hero whom he has already turns into soul stones, and his card says so.
  const int stars = unitProfile(3)->initialStars;
  const int stones = lookupDataTable("HeroStars", "Convert Fragments", stars).integer();
  // Goes straight to the loot window without a draw. The number of pieces equals what a hero of
  // these stars converts to, which is how the card comes to name a hero.
  ui::popTavernLoot({.kind = {.type = "gold"}, .loots = {{compositionOf(3)->piece, stones}}});
  play(3);
  tap(engine::Point{400, 240});
  play(1);
  EXPECT_TRUE(
      shows(T(LSTR("POPHEROCARD.YOU_HAVE_ALREADY_HAS_THIS_HERO__D_STAR_CARD_TO_CONVERT_TO__D_SOUL_STONES\\N"),
              stars, stones)));
}

// "Buy 10" comes to rest where "View" was, and lies under the "OK" of the loot.
TEST_F(TavernRoad, AsksWhoeverClicksOnWithThePrice) {
  enterTavern();
  const int price = getTavernCost("gold", true).number;
  const std::string question = T(LSTR("DIALOG.SPEND__D_DIAMONDS"), price);
  // Enough for two purchases, so that one made without asking would show in the diamonds.
  theirs().record()["_rmb"] = 2 * price;
  enterTavern();
  // enterTavern has already tapped "gold_check"; coming in afresh brings the button back.
  tap("back");
  play(1);
  tap("tavern");
  arrive("tavern");
  // Presses at a fixed place, whatever lies there by then, as someone does who clicks on without
  // looking.
  const auto clickOn = [this](engine::Point place, int clicks) {
    for (; clicks > 0; --clicks) {
      drag(place, place, 0);
      play(0.6);
    }
  };
  const engine::Rect view = *find("gold_check");
  clickOn({view.x + view.width / 2, view.y + 20}, 2);
  EXPECT_TRUE(shows(question));
  EXPECT_EQ(player.rmb(), 2 * price);
  tap("dialog_right");
  watch("ten");
  EXPECT_EQ(player.rmb(), price);
  // The place is noted while the loot is open, because the button is gone once the first click has
  // closed it.
  const engine::Rect ok = *find("ok");
  clickOn({ok.x + 70, ok.y + ok.height - 8}, 3);
  EXPECT_TRUE(shows(question));
  tap("dialog_left");
  play(1);
  EXPECT_EQ(player.rmb(), price);
}

TEST_F(TavernRoad, LosesNothingByARefusalOrABadLine) {
  enterTavern();
  const std::string before = tomd5(player);
  server->mischief.refusal = "operation_not_permit";
  tap("bronze_one_buy");
  expectRefusal("operation_not_permit");
  EXPECT_EQ(tomd5(player), before);
  EXPECT_EQ(getTavernLeftTimes(player, "bronze"), 5);

  // The draw happens, but its answer is lost.
  server->mischief.drop = 1;
  tap("bronze_one_buy");
  waitAndTap("tryAgain", 30);
  watch("after-the-line-came-back");
  // One less than five, not two: trying again fetches the result of the lost draw and doesn't draw
  // anew.
  EXPECT_EQ(getTavernLeftTimes(player, "bronze"), 4);
}

}  // namespace
}  // namespace qv
