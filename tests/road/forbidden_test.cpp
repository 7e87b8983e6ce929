// What a rule forbids: the player reads why, nothing is asked of the server, and nothing is lost.
#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "net/request.h"
#include "player/account.h"
#include "player/dailycounts.h"
#include "player/digest.h"
#include "player/playerlimit.h"
#include "player/shops.h"
#include "player/stages.h"
#include "road.h"
#include "ui/handydialog.h"
#include "ui/openscreen.h"

namespace qv {
namespace {

constexpr int smallPotion = 169;

// Puts a strong player before things that a rule forbids and checks that the client refuses by
// itself. enterFar prepares the server's player and enters again, so both sides begin alike. A
// test then opens a window, brings about the forbidden state on both sides, and hands the buttons
// and the expected reason to expectForbidden.
class ForbiddenRoad : public Road {
 protected:
  void enterFar() {
    enterHub();
    Player& strong = theirs();
    strong.record()["_level"] = 60;
    for (int stage = 1; stage <= 120; ++stage) setStageStars(strong, stage, 3);
    for (const char* coin : {"gold", "diamond"}) strong.addPoint(coin, 1000000);
    strong.addEquip(smallPotion, 5);
    // Far more experience than a hero can take at level 60, so hero 1 is full and the potion in
    // the first case has to be refused.
    strong.getHero(1)->addExp(strong, 100000000);
    enterHub();
  }
  // Taps one button after the other; the last ones would send what the first one began.
  void expectForbidden(const std::vector<std::string>& buttons, const char* reason) {
    // The digest of the client's player is compared afterwards with both sides. So they must agree
    // before the taps too, and whoever changes one player in a test must change the other in the
    // same way.
    const std::string before = tomd5(player);
    // Longer than the 0.3 played after each tap: a request that was sent after all would still be
    // open when it is counted, instead of being answered unseen.
    server->mischief.delay = 2;
    bool told = false;
    for (const std::string& button : buttons) {
      tap(button);
      play(0.3);
      // Remembered over all taps, because the sentence may be gone again by the time the last
      // button is tapped.
      told = told || shows(T(LSTR(reason)));
      EXPECT_EQ(openRequests(), 0) << button;
    }
    EXPECT_TRUE(told || until([&] { return shows(T(LSTR(reason))); }, 1)) << reason;
    look(reason);
    server->mischief.delay = 0;
    EXPECT_EQ(tomd5(player), before);
    EXPECT_EQ(tomd5(theirs()), before);
  }
};

TEST_F(ForbiddenRoad, IsExplainedAndNeverAskedFor) {
  enterFar();
  ui::openScreen("eatexp", Value::record({{"item", smallPotion}}));
  play(1);
  expectForbidden({"eat1", "close"}, "EATEXPLIST.HERO_EXPERIENCE_FULL");

  for (Player* who : {&player, &theirs()}) {
    // No chance is left, and the stamp of now means that no time has passed in which one could
    // come back. Both players get it, for the digests in the next expectForbidden.
    who->record()["_skill_level_up"]["_skill_levelup_chance"] = 0;
    who->record()["_skill_level_up"]["_skill_levelup_cd"] = who->now();
  }
  ui::openScreen("herodetail", Value::record({{"hero", 1}, {"mode", "skill"}}));
  play(1);
  tap("train1");
  play(0.5);
  // The vip level is taken from the table, so the expected sentence follows when the table
  // changes.
  const int vip = playerlimit::getAreaUnlockvip("Skill Upgrade CD Reset");
  EXPECT_TRUE(shows(handyText(HandyDialog::vipLocked, {.vip = vip})));
  tap("dialog_left");
  play(0.5);

  ui::openScreen("shop", Value::record({{"id", "1"}}));
  arrive("shop");
  play(1);
  // The first of the goods is the one in slot1, so the bag is filled with the very item that is
  // bought next.
  const int item = (*getShopData(player, commonShop))["_current_goods"].records().front()["_id"].int32();
  for (Player* who : {&player, &theirs()}) who->addEquip(item, 100000);
  tap("slot1");
  play(0.5);
  expectForbidden({"buy"}, "SHOP.YOUR_PACKAGE_DOESNT_HAVE_ENOUGH_SPACE");

  for (Player* who : {&player, &theirs()}) useMidasTimes(*who, getMidasMaxTimes(*who));
  openGoldenHand();
  play(1);
  expectForbidden({"use_button"}, "RECHARGE.PRIVILEGE");

  ui::openScreen("stagedetail", Value::record({{"stage", 7}}));
  arrive("stageDetail");
  tap("go");
  arrive("battlePrepare");
  // Both screens have a button "go". The first led to the preparation; this one would begin the
  // battle, but no hero has been chosen.
  expectForbidden({"go"}, "BATTLEPREPARE.PLEASE_SELECT_BATTLE_HERO");
}

TEST_F(ForbiddenRoad, AHeroWithAllStarsIsNotOfferedMore) {
  enterFar();
  // Four stars is the last number at which evolve is offered, five the first at which it is not.
  for (const int stars : {4, 5}) {
    for (Player* who : {&player, &theirs()}) who->getHero(1)->data["_stars"] = stars;
    ui::openScreen("herodetail", Value::record({{"hero", 1}, {"mode", "equip"}}));
    play(1);
    EXPECT_EQ(find("evolve").has_value(), stars < 5);
    engine::director().backKey();
    play(1);
  }
}

// Each coin has its own source.
TEST_F(ForbiddenRoad, WhoIsTooPoorReadsWhereMoreComesFrom) {
  enterFar();
  for (Player* who : {&player, &theirs()}) {
    // Adding the negative of what he has leaves nothing: 1000000 and -1000000 make 0.
    who->addMoney(-who->money());
    who->setrmb(0);
  }
  const std::pair<const char*, const char*> coins[] = {
      {"gold", "DIALOG.OUT_OF_COINS_USE_GOLDEN_HAND_NOW"},
      {"diamond", "DIALOG.OUT_OF_DIAMONDS_WANT_TO_GET_SOME"}};
  for (const auto& [coin, reason] : coins) {
    ui::openScreen("shop", Value::record({{"id", "1"}}));
    arrive("shop");
    play(1);
    const auto goods = (*getShopData(player, commonShop))["_current_goods"].records();
    const auto good =
        std::ranges::find_if(goods, [&, coin = coin](const Message& one) { return one["_type"] == coin; });
    // Without a good in this coin the number computed below would name a slot behind the last one.
    ASSERT_NE(good, goods.end());
    // Slots count from 1: the good at index 0 lies in "slot1", the one at index 3 in "slot4".
    tap("slot" + std::to_string(good - goods.begin() + 1));
    play(0.5);
    expectForbidden({"buy"}, reason);
    tap("dialog_left");
    play(0.5);
  }
  engine::director().backKey();  // what he could not buy
  play(0.5);
  // The second tap agrees to what refresh asks. The reason may come after either of them.
  expectForbidden({"refresh", "dialog_right"}, "DIALOG.OUT_OF_DIAMONDS_WANT_TO_GET_SOME");
}

// Arena, guild and mines are for those who have a name.
TEST_F(ForbiddenRoad, WhoWantsNoNameIsBackInTheHub) {
  enterFar();
  for (const char* place : {"pvp", "handbook"}) {
    // The place may lie beyond the right edge, so the hub is pulled 600 to the left before the
    // tap.
    if (!find(place)) drag({700, 200}, {100, 200});
    tap(place);
    ASSERT_TRUE(until([] { return find("cancel").has_value(); })) << place;
    play(1);
    tap("cancel");
    arrive("main", 5);
    play(1);
    EXPECT_EQ(getName(theirs()), "");
  }
}

}  // namespace
}  // namespace qv
