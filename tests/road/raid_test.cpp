// A raid of the guild: a fight that wounds, one that goes on with the wounds, and the stage is won.
#include "engine/director.h"
#include "player/account.h"
#include "player/raids.h"
#include "player/stages.h"
#include "road.h"
#include "screens/guild/guildscene.h"

namespace qv {
namespace {

class RaidRoad : public Road {
 protected:
  // The guild fights its first raid; the player has a team that needs more than one fight for a stage.
  void enterMap(int heroLevel) {
    enterHub();
    Player& strong = theirs();
    strong.record()["_level"] = 60;
    strong.record()["_recharge_sum"] = 1000000;
    for (int stage = 1; stage < 150; ++stage) setStageStars(strong, stage, 3);
    for (int tid : team) {
      if (!strong.getHero(tid)) strong.addHero(tid);
      Message& hero = strong.getHero(tid)->data;
      hero["_level"] = heroLevel;
      hero["_rank"] = 7;
      hero["_stars"] = 4;
    }
    setName(strong, "Ludmilla");
    setGuild(strong, 2, "Old Road Company");
    enterHub();
    tap("handbook");
    arrive("guild");
    // The way to the raids is not open to everybody yet.
    auto& guild = dynamic_cast<ui::guild::GuildScene&>(*getCurrentScene());
    guild.page.layer("mainLayer").ui["guildInstance"]->setVisible(true);
    tap("guildInstance");
    ASSERT_TRUE(until([] { return find("goInstance").has_value(); }));
    look("raids");
    tap("goInstance");
    choosesTeam = true;
    arrive("stageSelect");
  }
  void startFight() {
    tap("stage117");
    tap("stage117");  // a hasty player
    arrive("stageDetail");
    tap("go");
    tap("go");
    arrive("battlePrepare");
    if (std::exchange(choosesTeam, false)) {
      for (int hero : team) tap("hero" + std::to_string(hero));
      play(0.5);
    }
    tap("go");
    arrive("battle");
    play(2);
  }
  void fight() {
    startFight();
    look("fight");
    ASSERT_TRUE(until([] { return currentScreen() != "battle"; }, 150));
    arrive("stagedone");
    play(8);
    look("result");
    // What the guild has won, and a record that is broken.
    if (find("rewardResult")) tap("conform");
    play(0.5);
    if (find("newDamage")) {
      look("record");
      tap(engine::Point{40, 40});
      play(0.5);
    }
    tap("next");
    arrive("stageSelect");
  }
  static const raids::OpenRaid& raid() { return *raids::getInstanceInfo(player, 7); }

  const std::vector<int> team{1, 2, 3, 4, 5};
  bool choosesTeam = true;  // later the last one stands there
};

TEST_F(RaidRoad, GoesOnWithTheWoundsUntilTheStageIsWon) {
  enterMap(56);
  const int stage = raid().stageId;
  fight();
  const int wounded = raid().progress;
  EXPECT_GT(wounded, 0);
  fight();
  EXPECT_GT(raid().progress, wounded);
  EXPECT_EQ(raid().stageId, stage);

  // The entries are used up.
  EXPECT_EQ(raid().leftTime, 0);
  tap("stage117");
  arrive("stageDetail");
  tap("go");
  play(1);
  EXPECT_EQ(currentScreen(), "stageDetail");

  // Others go on until little is left, and the player may enter again.
  tap("back");
  arrive("stageSelect");
  Message& stored = server->accounts.find("newcomer")->stored;
  Message others = stored["_guild"]["_raids"].records().front();
  others["_wave"] = 3;
  others["_hp"] = std::vector<std::int64_t>{200, 0, 0, 200, 0};
  others["_stage_progress"] = 9800;
  others.clear("_entries");
  raids::own(player).open.front().leftTime = 2;
  const auto points = player.getPoint("guildpoint");
  fight();
  EXPECT_EQ(raid().stageId, stage + 1);
  EXPECT_EQ(player.getPoint("guildpoint"), points + raidStagePoints);
  tap("stage120");
  arrive("stageDetail");
  EXPECT_TRUE(find("go"));
  tap("raid_rank");
  ASSERT_TRUE(until([] { return find("rankList").has_value(); }));
  look("ranking");
}

TEST_F(RaidRoad, ARefusedFightHasCostAnEntry) {
  enterMap(56);
  const int entries = raid().leftTime;
  startFight();
  server->mischief.refusal = "excav_battle_timeout";
  expectRefusal("excav_battle_timeout", 150);
  arrive("stageFailed");
  engine::director().backKey();
  arrive("stageSelect");
  EXPECT_EQ(raid().leftTime, entries - 1);
  EXPECT_EQ(raid().progress, 0);
}

TEST_F(RaidRoad, WaitsForOtherMembers) {
  enterMap(56);
  const int stage = raid().stageId;
  tap("stage117");
  arrive("stageDetail");
  ASSERT_TRUE(until([] { return find("challenger_name").has_value(); }, 1000));
  play(0.5);
  look("challenger");
  tap("go");
  play(1);
  EXPECT_EQ(currentScreen(), "stageDetail");
  ASSERT_TRUE(until([] { return !find("challenger_name"); }, 100));
  look("wounds of others");

  // Somebody wins the stage.
  Message record = server->accounts.find("newcomer")->stored["_guild"]["_raids"].records().front();
  record["_stage"] = stage + 1;
  record.clear("_hp");
  EXPECT_TRUE(until([] { return !find("go"); }, 15));
  tap("back");
  arrive("stageSelect");
  EXPECT_EQ(raid().stageId, stage + 1);
}

}  // namespace
}  // namespace qv
