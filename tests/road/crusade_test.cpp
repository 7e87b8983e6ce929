// The crusade from the hub: fights in a row in which everybody keeps his wounds, their chests, and a new
// beginning.
#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "player/account.h"
#include "player/battlecheck.h"
#include "player/mercenary.h"
#include "player/playerlimit.h"
#include "road.h"
#include "screens/battle/battlescene.h"
#include "screens/battle/replay.h"

namespace qv {
namespace {

// Plays the crusade by taps with five heroes. Each record that reaches the server's `fought` hook
// is fought once more by checkBattle, and the results gather in `checked`, so a test can compare
// the game, the server's stored crusade and the repeated fight.
class CrusadeRoad : public Road {
 protected:
  // With a team that wins, though not unhurt.
  void enterCrusade(int heroLevel = 32) {
    // The first visit comes before theirs() is changed, and the visit at the end lets the game see
    // the changed level and heroes. As a hero is only added when he is absent, a test may call
    // this twice.
    enterHub();
    theirs().record()["_level"] = playerlimit::getAreaUnlockLevel("Crusade");
    for (int hero : team) {
      if (!theirs().getHero(hero)) theirs().addHero(hero);
      Message& data = theirs().getHero(hero)->data;
      data["_level"] = heroLevel;
      data["_rank"] = 5;
      data["_stars"] = 4;
    }
    enterHub();
    // The record is const here, so a copy goes to checkBattle. The engine is new for each fight,
    // and nothing carries over from the one before.
    server->accounts.fought = [this](CheckMode mode, const Message& record) {
      battle::BattleEngine engine;
      Message battle = record.copy();
      checked.push_back(checkBattle(engine, battle, mode).result);
    };
    tap("volcano");
    arrive("crusade");
  }
  // Only the first fight picks the heroes. Later ones go with the team that is still chosen, so
  // begin(2) needs a begin(1) or another choice before it.
  void begin(int number) {
    tap("battle" + std::to_string(number));
    waitAndTap("start");
    arrive("battlePrepare");
    if (number == 1) {
      for (int hero : team) tap("hero" + std::to_string(hero));
      play(0.5);
    }
    tap("go");
    arrive("battle");
  }
  void fight(int number) {
    begin(number);
    win();
  }
  // Also serves a battle that was not started by begin(), hence the arrive() at its start. A
  // failed ASSERT leaves only this helper and the test goes on, as in the other helpers.
  void win() {
    arrive("battle");
    ASSERT_TRUE(until([] { return currentScreen() != "battle"; }, 120));
    EXPECT_EQ(currentScreen(), "stagedone");
    expectSameWounds();
    play(6);
    tap("next");
    arrive("crusade");
  }
  void openChest(int number) {
    const std::string chest = "boxButton" + std::to_string(number);
    tap(chest);
    // Both taps come before anything is awaited, and a single "conform" must be enough to get back
    // to the map.
    tap(chest);  // a hasty player
    ASSERT_TRUE(until([] { return find("conform").has_value(); }));
    expectSameWounds();
    look("chest");
    tap("conform");
    play(0.5);
  }
  // Both sides know of the same wounds.
  void expectSameWounds() {
    // Counts the game's heroes with crusade data first. With equal counts, looking up each of the
    // server's entries is enough to notice a wound that only one side knows.
    size_t wounded = 0;
    for (const HeroPtr& hero : player.ownHeroes()) wounded += hero->crusadeData.has_value();
    const auto heroes = crusade()["_heroes"].records();
    EXPECT_EQ(heroes.size(), wounded);
    for (const Message& hero : heroes) {
      const auto& known = player.getHero(hero["_tid"].int32())->crusadeData;
      // Must stop here when there is no data, since the next lines read through the empty
      // optional.
      ASSERT_TRUE(known);
      EXPECT_EQ(hero["_hp_perc"].integer(), known->hp_perc);
      EXPECT_EQ(hero["_mp_perc"].integer(), known->mp_perc);
    }
  }
  Message crusade() { return server->accounts.find("newcomer")->stored["_crusade"].record(); }
  // Sums the lost health in ten-thousandths. A hero at 7500 adds 2500, and one without a value
  // counts as unhurt and adds 0.
  static int wounds() {
    int lost = 0;
    for (const HeroPtr& hero : player.ownHeroes())
      lost += 10000 - static_cast<int>(hero->hp_perc().value_or(10000));
    return lost;
  }

  const std::vector<int> team{1, 2, 3, 4, 5};
  std::vector<int> checked;  // what a worker says of each fight
};

TEST_F(CrusadeRoad, LeadsThroughThreeFightsAndBackToTheFirst) {
  enterCrusade();
  tap("battle2");  // is closed
  play(1);
  EXPECT_FALSE(find("start"));
  // After the first and second fight the next one must stay shut until the chest is open. What
  // follows the third is looked at below, with "fog1" and "battle4".
  for (int number : {1, 2, 3}) {
    fight(number);
    const std::string next = "battle" + std::to_string(number + 1);
    if (number < 3) {
      tap(next);  // opens with the chest
      play(1);
      EXPECT_FALSE(find("start"));
    }
    openChest(number);
  }
  // Compares the number of fights as well as their results: a fight that was reported twice or not
  // at all fails here, too.
  EXPECT_EQ(checked, std::vector<int>(3, checkPass));
  // Without a wound the comparisons after the visit to the hub would prove nothing.
  EXPECT_GT(wounds(), 0);
  EXPECT_FALSE(find("fog1"));
  look("behind the first gate");

  // Who was beaten lies there still.
  tap("battle1");
  play(1);
  EXPECT_FALSE(find("start"));
  look("beaten");
  tap("closeBattle");
  play(0.5);

  // The wounds are there again after a visit to the hub, and gone with a new beginning.
  const int before = wounds();
  tap("back");
  arrive("main");
  EXPECT_EQ(wounds(), 0);
  tap("volcano");
  arrive("crusade");
  EXPECT_EQ(wounds(), before);
  tap("battle4");
  ASSERT_TRUE(until([] { return find("start").has_value(); }));
  // The back key may close only the window with the enemies; the crusade itself stays on the
  // screen.
  engine::director().backKey();
  play(0.5);
  EXPECT_EQ(currentScreen(), "crusade");
  EXPECT_FALSE(find("start"));

  // The enemies who are shown go with the old crusade.
  tap("battle4");
  ASSERT_TRUE(until([] { return find("start").has_value(); }));
  tap("resetbattle");
  play(0.5);
  tap("dialog_right");
  ASSERT_TRUE(until([] { return find("fog1").has_value(); }));
  play(0.5);
  EXPECT_FALSE(find("start"));
  expectSameWounds();
  EXPECT_EQ(wounds(), 0);
  EXPECT_EQ(crusade()["_stage"].integer(), 1);
  tap("resetbattle");  // only once a day
  play(0.5);
  EXPECT_FALSE(find("dialog_right"));
  // One day in seconds. The page stays open, so it has to notice the new day by itself before it
  // offers the question again.
  device.now += 86400;
  play(2);
  tap("resetbattle");
  play(0.5);
  EXPECT_TRUE(find("dialog_right"));
}

TEST_F(CrusadeRoad, AFightInWhichTheGameWasClosedCanBeBegunAgain) {
  enterCrusade();
  begin(1);
  // Noted while the fight runs. The same seed after the second begin() shows that leaving does not
  // bring a different fight.
  const auto seed = crusade()["_rseed"].integer();
  play(1);
  enterHub();
  play(0.5);
  EXPECT_TRUE(shows(T(LSTR("BATTLE.THE_FIGHT_CAN_BE_BEGUN_AGAIN"))));
  look("told");
  // The fight was not finished, so the server may not have written any wounds.
  EXPECT_EQ(crusade()["_heroes"].size(), 0u);
  tap("volcano");
  arrive("crusade");
  begin(1);
  EXPECT_EQ(crusade()["_rseed"].integer(), seed);
}

TEST_F(CrusadeRoad, AHastySecondLookAtTheEnemiesOpensNothingLater) {
  enterCrusade();
  // The second tap comes at about 0.3 s, before the answer to the first. An answer to it would be
  // due at about 0.9 s, which play(1) outlasts before the way back.
  server->mischief.delay = 0.6;
  tap("battle1");
  play(0.3);
  tap("battle1");
  waitAndTap("start");
  arrive("battlePrepare");
  play(1);
  engine::director().backKey();
  arrive("crusade");
  EXPECT_FALSE(find("start"));
}

// One hired hero comes along for the whole crusade, and keeps his wounds as the others do.
TEST_F(CrusadeRoad, AHiredHeroStaysForAllOfIt) {
  // The guild can only be set once theirs() is there, and the second call brings it to the game.
  enterCrusade();
  setGuild(theirs(), 2, "Lenders");
  enterCrusade();
  const auto gold = player.money();
  tap("battle1");
  waitAndTap("start");
  arrive("battlePrepare");
  for (int hero : {1, 2, 3}) tap("hero" + std::to_string(hero));
  tap("tab4");  // those for hire
  ASSERT_TRUE(until([] { return !mercenary::offers(player).empty(); }));
  play(1);
  const auto& offers = mercenary::offers(player);
  // Heroes 1 to 3 are already picked, so the hired one must have a higher number, and his card
  // must be in sight to be tapped.
  const auto lent = std::find_if(offers.begin(), offers.end(), [](const HeroPtr& hero) {
    return hero->tid() > 3 && find("hero" + std::to_string(hero->tid()));
  });
  ASSERT_NE(lent, offers.end());
  // His whole card is a button, also where it tells the price.
  const engine::Rect portrait = *find("hero" + std::to_string((*lent)->tid()));
  tap(engine::Point{portrait.x + 40, portrait.y - 20});
  look("offers");
  tap("go");
  waitAndTap("right_button");
  win();
  EXPECT_LT(player.money(), gold);
  // The server keeps the hired hero as packed text, which has to be parsed before his wounds can
  // be read.
  const auto theirHired = [this] {
    return Message::parse("down", "hired_hero", crusade()["_hired"].text())
        .value()["_hero"]["_dyna"]
        .record();
  };
  // The hired hero needs his own comparison, since expectSameWounds() goes through the player's
  // own heroes.
  const auto compareHired = [&] {
    const auto& carried = mercenary::getCrusadeMercenary(player)->crusadeData;
    EXPECT_EQ(theirHired()["_hp_perc"].integer(), carried->hp_perc);
    EXPECT_EQ(theirHired()["_mp_perc"].integer(), carried->mp_perc);
  };
  compareHired();
  openChest(1);
  fight(2);  // he is in the team still, and costs nothing more
  compareHired();
  EXPECT_EQ(checked, std::vector<int>(2, checkPass));
}

// The fight is in the chat, where anybody watches it as it was.
TEST_F(CrusadeRoad, ShowsAFightToOthers) {
  enterCrusade();
  // Gives null on any other screen. isOver() allows for that, but end() does not and may only be
  // called while the battle is shown.
  const auto battle = [] { return std::dynamic_pointer_cast<ui::BattleScene>(getCurrentScene()); };
  const auto isOver = [&] { return battle() && battle()->simulation().stage_ended; };
  const auto end = [&] {
    const battle::BattleEngine& fought = battle()->simulation();
    return std::pair(fought.result(), fought.ticks);
  };
  tap("battle1");
  waitAndTap("start");
  arrive("battlePrepare");
  for (int hero : team) tap("hero" + std::to_string(hero));
  tap("go");
  arrive("battle");
  ASSERT_TRUE(until(isOver, 120));
  // Has to be read before "stagedone" takes the place of the battle scene.
  const auto fought = end();
  arrive("stagedone");
  play(6);
  look("result");
  tap("share");
  play(0.5);
  look("name");  // others want to know whose fight it was
  tap("ok");
  waitAndTap("shareToWorld");
  play(0.5);
  look("share");
  tap("confirm");
  play(1);
  look("shared");
  tap("next");
  arrive("crusade");
  tap("back");
  arrive("main");
  tap("chat");
  waitAndTap("link");
  ASSERT_TRUE(until([] { return find("replay").has_value(); }));
  play(0.5);
  look("link");
  tap("replay");
  arrive("battle");
  ASSERT_TRUE(until(isOver, 120));
  // Result and number of ticks must both agree, so a replay that merely ends with the same winner
  // is not enough.
  EXPECT_EQ(end(), fought);
  EXPECT_EQ(ui::lastReplay()->record["_username"].text(), getName(player));
  play(4);
  look("watched");
}

TEST_F(CrusadeRoad, LosesNothingByARefusalOrAWayBack) {
  enterCrusade(60);
  // Holds for one request: the fight that follows goes through without a reset. A refused chest,
  // likewise, must still open at the next try.
  server->mischief.refusal = "operation_not_permit";
  tap("battle1");
  expectRefusal("operation_not_permit");
  EXPECT_FALSE(find("start"));
  fight(1);
  server->mischief.refusal = "operation_not_permit";
  tap("boxButton1");
  expectRefusal("operation_not_permit");
  expectSameWounds();
  openChest(1);
}

}  // namespace
}  // namespace qv
