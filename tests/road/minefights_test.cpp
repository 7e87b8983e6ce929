// A treasure from its guards to its garrison, and how its owner leaves it.
#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "net/request.h"
#include "player/account.h"
#include "player/battlecheck.h"
#include "player/excavation.h"
#include "player/herostates.h"
#include "player/mercenary.h"
#include "road.h"
#include "screens/mines/minerequests.h"
#include "ui/openscreen.h"
#include "ui/popwindow.h"

namespace qv {
namespace {

class MineFightsRoad : public Road {
 protected:
  void findTreasure(int heroLevel, int guild = 0) {
    enterHub();
    theirs().record()["_level"] = 60;
    if (guild != 0) setGuild(theirs(), guild, "Lenders");
    theirs().record()["_money"] = 100000;
    theirs().record()["_vitality"]["_current"] = 100;
    for (int hero : {1, 2, 3, 4, 5, 6}) {
      if (!theirs().getHero(hero)) theirs().addHero(hero);
      Message& data = theirs().getHero(hero)->data;
      data["_level"] = heroLevel;
      data["_rank"] = heroLevel / 10 + 1;
      data["_stars"] = heroLevel / 16;
    }
    enterHub();
    server->accounts.fought = [this](CheckMode mode, const Message& record) {
      battle::BattleEngine engine;
      Message battle = record.copy();
      checked.push_back(checkBattle(engine, battle, mode).result);
    };
    search();
    ui::openScreen("excavatemap");
    play(0.5);
  }
  // Until there is one that a single team holds.
  void search() {
    do {
      bool searched = false;
      ui::searchTreasure({}, [&](const ui::SearchResult&) { searched = true; });
      ASSERT_TRUE(until([&] { return searched; }));
      ASSERT_FALSE(excavation::getData(player).empty());
      id = excavation::getData(player).back()["_id"].integer();
    } while (excavation::getData(player).back()["_team"].size() > 1);
  }
  // Hours later, with heroes who have changed.
  void comeBack(int hours, int heroLevel) {
    closeConnect();
    device.now += hours * 3600;
    for (int hero : {1, 2, 3, 4, 5, 6}) theirs().getHero(hero)->data["_level"] = heroLevel;
    enterHub();
    ui::openMines({});
    arrive("excavatemap");
  }
  void openPoint(std::int64_t team, bool skipWindow = false) {
    ui::openScreen("excavateteam",
                   Value::record({{"excavateId", id}, {"teamId", team}, {"skipWindow", skipWindow}}));
    play(0.5);
  }
  std::int64_t team() {
    return (*excavation::getData(player, id))["_team"].records().front()["_team_id"].integer();
  }
  void pick(const std::vector<int>& heroes) {
    for (int hero : heroes) tap("hero" + std::to_string(hero));
    play(0.5);
  }
  void attack(const std::vector<int>& heroes) {
    openPoint(team());
    look("guards");
    tap("go_battle_button");
    arrive("battlePrepare");
    pick(heroes);
  }
  static size_t heroesAt(std::int64_t treasure) {
    const auto team = excavation::getTeamData(player, treasure, getUserid());
    return team ? (*team)["_hero_bases"].size() : 0;
  }
  double healthOfGuards() {
    double sum = 0;
    for (const Message& hero : excavation::getTeamData(player, id, team())->copy()["_hero_dynas"].records())
      sum += hero["_hp_perc"].number();
    return sum;
  }
  void passHours(int hours) {
    closeConnect();
    device.now += hours * 3600;
    play(1);
  }
  void fight(const std::string& result) {
    tap("go");
    play(0.5);
    if (find("dialog_right")) tap("dialog_right");  // with fewer than five
    finishFight(result);
  }
  void finishFight(const std::string& result) {
    arrive("battle");
    ASSERT_TRUE(until([] { return currentScreen() != "battle"; }, 150));
    EXPECT_EQ(currentScreen(), result);
    play(5);
    look(result);
    tap(result == "stagedone" ? "next" : "menu");
    arrive("excavatemap");
  }
  static bool windowIsOpen() {
    const auto window = ui::getPopWindow("excavateteam");
    return window && window->isRunning();
  }

  std::int64_t id = 0;
  std::vector<int> checked;  // what a worker says of each fight
};

TEST_F(MineFightsRoad, LeadFromTheGuardsToAGarrison) {
  findTreasure(80);
  attack({1, 2, 3, 4, 5});
  fight("stagedone");
  EXPECT_EQ(checked, std::vector<int>{checkPass});
  EXPECT_EQ(excavation::getTagType(player, id), excavation::Tag::mine);
  EXPECT_FALSE(windowIsOpen()) << "the guards are gone";

  // The window shows whoever is sent there next.
  openPoint(getUserid());
  look("garrison");
  tap("change_team_button");
  arrive("battlePrepare");
  pick({5, 4, 6});
  tap("go");
  arrive("excavatemap");
  look("another garrison");
  EXPECT_TRUE(windowIsOpen());
  EXPECT_EQ(player.getHero(5)->state(), "idle");
  EXPECT_EQ(player.getHero(6)->state(), "mining");

  // Nobody stays: the treasure is given up, unless the player thinks better of it.
  passHours(4);
  tap("change_team_button");
  arrive("battlePrepare");
  pick({1, 2, 3, 6});
  tap("go");
  play(0.5);
  look("without a garrison");
  tap("left_button");
  play(0.5);
  EXPECT_EQ(currentScreen(), "battlePrepare");
  tap("go");
  play(0.5);
  tap("right_button");
  ASSERT_TRUE(until([] { return currentScreen() != "battlePrepare"; }));
  play(1);
  look("given up");
  EXPECT_FALSE(excavation::getData(player, id));
  EXPECT_FALSE(windowIsOpen());
}

// Whoever loses comes back to the same guards, and everybody keeps his wounds.
TEST_F(MineFightsRoad, GoOnWithTheWoundsOfTheLast) {
  findTreasure(35);
  attack({1, 2});
  fight("stageFailed");
  EXPECT_TRUE(windowIsOpen());
  EXPECT_EQ(player.getHero(1)->excavateData->hp_perc, 0);
  const double left = healthOfGuards();
  EXPECT_LT(left, 50000);
  look("wounded guards");
  tap("go_battle_button");
  arrive("battlePrepare");
  tap("hero1");  // has fallen
  play(0.5);
  pick({3, 4, 5});
  fight("stageFailed");
  EXPECT_LT(healthOfGuards(), left);
  EXPECT_EQ(checked, std::vector<int>(2, checkPass));

  // Somebody else defeats them.
  tap("close_button");
  play(0.5);
  const Message guards = *excavation::getTeamData(player, id, team());
  for (Message wounds : guards["_hero_dynas"].records()) wounds["_hp_perc"] = 0;
  openPoint(team());
  tap("go_battle_button");
  play(0.3);
  EXPECT_TRUE(shows(T(LSTR("EXCAVATETEAM.THIS_DEFENSIVE_POINT_HAS_BEEN_CAPTURED_"))));
}

// Also when half an hour has passed while he chose the next team.
TEST_F(MineFightsRoad, TellOfAnAttackThatTookTooLong) {
  findTreasure(35);
  comeBack(0, 35);
  attack({1, 2});
  fight("stageFailed");
  tap("go_battle_button");
  arrive("battlePrepare");
  passHours(1);
  tap("back");
  play(1);
  look("too late");
  ASSERT_TRUE(find("dialog_ok"));
  tap("dialog_ok");
  play(1);
  EXPECT_TRUE(excavation::getData(player).empty());
}

// What became of a treasure while the player chose is told on the screen to which he comes back.
TEST_F(MineFightsRoad, TellOfATreasureThatHasExpired) {
  findTreasure(80);
  attack({1, 2, 3, 4, 5});
  fight("stagedone");
  openPoint(getUserid());
  tap("change_team_button");
  arrive("battlePrepare");
  server->accounts.find("newcomer")->stored["_excavation"].record().clear("_mines");
  releaseHeroes(theirs(), {1, 2, 3, 4, 5});
  tap("go");
  ASSERT_TRUE(until([] { return currentScreen() != "battlePrepare"; }));
  play(0.6);
  look("expired");
  EXPECT_FALSE(windowIsOpen());
  EXPECT_TRUE(excavation::getData(player).empty());
  EXPECT_EQ(player.getHero(1)->state(), "idle");
}

// Robbers take a badly held treasure. Their turn to rest comes first, then that of the player.
TEST_F(MineFightsRoad, LoseATreasureAndTakeItBack) {
  findTreasure(80);
  attack({1, 2, 3, 4, 5});
  fight("stagedone");
  comeBack(5, 1);
  EXPECT_EQ(excavation::getTagType(player, id), excavation::Tag::revenge);
  EXPECT_EQ(player.getHero(1)->state(), "idle");
  openPoint(team());
  look("robbers");
  tap("go_battle_button");  // they have only just come
  play(0.5);
  look("protected");
  EXPECT_EQ(currentScreen(), "excavatemap");

  // An attack that goes on elsewhere is given up for it.
  comeBack(4, 40);
  const std::int64_t robbed = id;
  search();
  const std::int64_t other = id;
  ASSERT_NE(other, robbed);
  attack({5});
  fight("stageFailed");
  tap("close_button");
  play(0.5);
  id = robbed;
  openPoint(team());
  tap("go_battle_button");
  play(0.5);
  look("another attack");
  tap("dialog_left");
  play(0.5);
  EXPECT_TRUE(excavation::getData(player, other));
  tap("go_battle_button");
  play(0.5);
  tap("dialog_right");
  arrive("battlePrepare");
  EXPECT_FALSE(excavation::getData(player, other));
  pick({1, 2, 3, 4});  // the fifth is there from the last fight, unhurt
  fight("stagedone");
  EXPECT_EQ(excavation::getTagType(player, id), excavation::Tag::mine);
  EXPECT_EQ(checked, std::vector<int>(3, checkPass));
}

// One hero digs in one place. He fights for another treasure all the same, and stays there once he is called.
TEST_F(MineFightsRoad, CallAHeroFromOneTreasureToAnother) {
  findTreasure(80);
  theirs().setRechargeSum(27000);  // allows for two treasures
  comeBack(0, 80);
  attack({1, 2, 3, 4, 5});
  fight("stagedone");
  const std::int64_t first = id;
  search();
  openPoint(team());
  tap("go_battle_button");
  arrive("battlePrepare");
  fight("stagedone");
  ASSERT_EQ(excavation::getTagType(player, id), excavation::Tag::mine);
  EXPECT_EQ(heroesAt(first), 5u);
  EXPECT_EQ(heroesAt(id), 0u) << "they have work, and nobody else was there";
  passHours(6);
  openPoint(getUserid(), true);
  arrive("battlePrepare");
  look("busy heroes");
  tap("hero1");
  play(0.5);
  tap("dialog_right");
  play(0.5);
  EXPECT_EQ(heroesAt(first), 4u);
  pick({1});
  tap("go");
  arrive("excavatemap");
  EXPECT_EQ(heroesAt(id), 1u);
}

// Somebody who is hired for a treasure comes along in every fight for it, with his wounds.
TEST_F(MineFightsRoad, TakeAHiredHeroAlong) {
  findTreasure(35, 2);
  openPoint(team());
  tap("go_battle_button");
  arrive("battlePrepare");
  tap("tab4");  // those for hire
  ASSERT_TRUE(until([] { return !mercenary::offers(player).empty(); }));
  play(1);
  const auto& offers = mercenary::offers(player);
  const auto lent = std::find_if(offers.begin(), offers.end(), [](const HeroPtr& hero) {
    return hero->tid() > 6 && find("hero" + std::to_string(hero->tid()));
  });
  ASSERT_NE(lent, offers.end());
  pick({(*lent)->tid()});
  tap("go");
  waitAndTap("dialog_right");  // with fewer than five
  waitAndTap("right_button");
  finishFight("stageFailed");
  const HeroPtr hired = mercenary::getExcavateMercenary(player);
  ASSERT_TRUE(hired);
  EXPECT_EQ(hired->excavateData->hp_perc, 0);
  tap("go_battle_button");
  arrive("battlePrepare");
  tap("tab4");
  play(0.5);
  look("hired");
  tap("hero" + std::to_string(hired->tid()));  // has fallen
  play(0.5);
  EXPECT_EQ(checked, std::vector<int>{checkPass});
}

}  // namespace
}  // namespace qv
