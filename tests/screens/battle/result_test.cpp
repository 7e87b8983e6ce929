// What the screens after a battle work out from a player who has already been paid.
#include <gtest/gtest.h>

#include "engine/director.h"
#include "net/request.h"
#include "screens/campaign/raidfight.h"
#include "screens/result/battlestatist.h"
#include "screens/result/modepanels.h"
#include "screens/result/stageaccount.h"
#include "support/tables.h"
#include "support/testdevice.h"

namespace qv::ui {
namespace {

// Every test starts with small tables and a team at level 3 with 5 experience. The tables are
// global, so they are cleared before filling and again in the destructor; rows left behind would
// reach the next test.
class ResultTest : public testing::Test {
 protected:
  ResultTest() {
    clearDataTable();
    provideTable(
        "PlayerLevel",
        "KN,N,N,N\nLevel,Exp,Arena Hero Exp,Max Hero Level\n1,10,7,5\n2,20,8,5\n3,30,9,5\n4,40,10,5\n");
    provideTable("Levels", "KN,N\nLevel,Exp\n1,100\n2,200\n3,300\n");
    provideTable(
        "Stage",
        "KN,B,N,N,N,N,N\nStage ID,Key Stage,Chapter ID,Exp Reward,Money Reward,Heroexp Reward,Waves\n"
        "7,yes,2,12,500,101,3\n-1,,101,0,0,50,1\n");
    Message user = downmsg("user");
    user["_level"] = 3;
    user["_exp"] = 5;
    for (int tid : {1, 2}) {
      Message hero = user["_heroes"].add();
      hero["_tid"] = tid;
      hero["_level"] = 2;
      hero["_exp"] = 50;
      hero["_rank"] = 1;
    }
    player.setup(user);
    // Only hero 1 has a cached state from before the payment, because the record set up above
    // already holds what he has now.
    player.heroCache = {{1, {.preExp = 99, .preLevel = 1, .expIncrement = 50}}};
  }
  ~ResultTest() override { clearDataTable(); }

  TestDevice device;
  Player player;
};

TEST_F(ResultTest, WalksBackThroughTheLevelsThatTheTeamGained) {
  using Segments = std::vector<stageaccount::PlayerInfo::Segment>;
  struct Case {
    const char* name;
    int exp, level, gain;
    int oriExp, oriLevel;
    // One bar per level, oldest first, as start, end, full value and level. A bar that is not the
    // last runs up to its full value.
    Segments bars;
  };
  // Exp and level are those after the payment, so the gain is taken off backwards. Over two
  // levels, 40 - 5 leaves 35, the 30 of level 3 leave 5, and 20 - 5 puts the start at 15 in level
  // 2. A gain larger than everything earned stops at level 1 with 0.
  for (const Case& each :
       {Case{"within a level", 15, 3, 10, 5, 3, {{5, 15, 30, 3}}},
        Case{"all of the present level", 5, 3, 5, 0, 3, {{0, 5, 30, 3}}},
        Case{"over two levels", 5, 4, 40, 15, 2, {{15, 20, 20, 2}, {0, 30, 30, 3}, {0, 5, 40, 4}}},
        Case{"nothing", 5, 3, 0, 5, 3, {{5, 5, 30, 3}}},
        Case{"more than was ever earned", 5, 1, 99, 0, 1, {{0, 5, 10, 1}}}}) {
    SCOPED_TRACE(each.name);
    const auto info = stageaccount::getPlayerInfo(player, each.exp, each.level, each.gain);
    EXPECT_EQ(info.animList, each.bars);
    EXPECT_EQ(info.oriExp, each.oriExp);
    EXPECT_EQ(info.oriLevel, each.oriLevel);
  }
  player.teamAlreadyMaxLevel = true;
  EXPECT_EQ(stageaccount::getPlayerInfo(player, 5, 3, 10).addExp, 0);
}

TEST_F(ResultTest, CountsLootsAndSharesExperience) {
  BattleOutcome result;
  result.stage_id = 7;
  result.victory = true;
  result.heroes = {1, 2, 9};
  result.loots = {{"equip", 101}, {"equip", 205}, {"equip", 101}};
  // The 3 is a place in the team counted from one, not a hero number: it marks the last of {1, 2,
  // 9}.
  result.mercenaryInfo = {3, 42};
  const auto account = stageaccount::account(player, result, {.gwMode = true});
  EXPECT_TRUE(account.isKeyStage);
  EXPECT_TRUE(account.gwMode);
  EXPECT_EQ(account.gold, 500);
  ASSERT_EQ(account.lootList.size(), 2u);
  EXPECT_EQ(account.lootList[0].id, 101);
  EXPECT_EQ(account.lootList[0].amount, 2);
  ASSERT_EQ(account.heroInfos.size(), 3u);
  // The stage's 101 is split among all three heroes, the hired one included, and the remainder is
  // dropped: 101 / 3 = 33.
  EXPECT_EQ(account.heroInfos[0].addHeroExp, 33);
  EXPECT_EQ(account.heroInfos[0].level, 1);
  EXPECT_EQ(account.heroInfos[0].maxExp, 100);
  EXPECT_EQ(account.heroInfos[0].tLevel, 2);
  EXPECT_EQ(account.heroInfos[0].tMaxExp, 200);
  // Hired heroes gain nothing, although they count.
  EXPECT_TRUE(account.heroInfos[2].bMercenary);
  EXPECT_EQ(account.heroInfos[2].addHeroExp, 0);

  result.stage_id = -1;
  result.guildInstanceData = {.gold = 77};
  const auto arena = stageaccount::account(player, result, {});
  // Level 3 pays 9 as Arena Hero Exp, and 9 / 3 = 3; the stage row's 50 would have given 16.
  EXPECT_EQ(arena.heroExp, 3);  // of the team level, not of the stage
  EXPECT_EQ(arena.gold, 77);
}

TEST_F(ResultTest, AFightOfARaidIsPaidByItsDamage) {
  provideTable("VIP", "KN,N,N\nVIP Level,Recharge,Raid Gold Bonus\n0,0,2\n");
  struct Case {
    const char* name;
    int nextStage, raidProgress;
    int progress, guildCoin;
  };
  for (const Case& each :
       {Case{"the stage goes on", 7, 4000, 5000, 0}, Case{"the next stage follows", 8, 6000, 10000, 30},
        Case{"it was the last of the raid", 7, 10000, 10000, 30}}) {
    SCOPED_TRACE(each.name);
    // The fight is booked to the global player, which the fixture's member of the same name hides
    // here. A new Player for each case keeps money and points from adding up over the loop.
    qv::player = Player();
    qv::player.record()["_points"].add()["_type"] = "guildpoint";
    Message reply = downmsg("instance_end");
    reply["_summary"]["_stage_id"] = each.nextStage;
    reply["_summary"]["_stage_progress"] = 5000;
    reply["_summary"]["_progress"] = each.raidProgress;
    reply["_break_history"]["_guildpoint"] = 20;
    reply["_break_history"]["_diamond"] = 50;
    reply["_apply_rewards"] = std::vector<std::int64_t>{301, 301, 305};
    const auto result =
        *RaidFight(7).book({.mode = battle::BattleMode::GuildRaid, .stage_id = 7, .damage = 125}, reply);
    const GuildInstanceData& raid = *result.guildInstanceData;
    EXPECT_TRUE(result.victory);
    // While the reply stays on stage 7, its stage progress of 5000 counts. Another stage number,
    // or a raid progress of 10000, means that stage 7 is done: 10000 is shown and the 30 coins are
    // paid.
    EXPECT_EQ(raid.nowProgress, each.progress);
    EXPECT_EQ(raid.guildCoin, each.guildCoin);
    EXPECT_EQ(raid.gold, 24);
    EXPECT_EQ(raid.specialLoots, (std::map<int, int>{{301, 2}, {305, 1}}));
    EXPECT_EQ(qv::player.money(), 24 + 500);
    EXPECT_EQ(qv::player.rmb(), 50);
    EXPECT_EQ(qv::player.getPoint("guildpoint"), each.guildCoin + 20);
  }
}

// Growth is in hundredths of a percent. While the number runs up it is cut to whole percents, so
// 1234 reads +12% at 0.5 seconds and +12.34% at 0.6. The end is no fixed time: 33 still reads +0%
// at 0.9.
TEST(RaidSummary, ShowsWholePercentsUntilTheEnd) {
  for (auto [growth, seconds, text] : {std::tuple{1234, 0.1, "+2%"},
                                       {1234, 0.5, "+12%"},
                                       {1234, 0.6, "+12.34%"},
                                       {33, 0.9, "+0%"},
                                       {33, 1.0, "+0.33%"},
                                       {0, 1.0, "+0%"},
                                       {10000, 0.5, "+100%"}}) {
    EXPECT_EQ(RaidSummary::progressText(growth, seconds), text);
  }
}

}  // namespace
}  // namespace qv::ui
