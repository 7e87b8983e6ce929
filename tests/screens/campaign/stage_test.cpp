/*
 * Checks what the stage window tells about a stage and what it answers when the player wants to
 * fight or sweep. Tests that need exact numbers provide small tables of their own, and the fixture
 * clears them afterwards so that they do not reach the next test. Stars, vitality, used fights and
 * tickets are changed on the player between calls, and the answers must follow.
 */
#include <gtest/gtest.h>

#include "core/datatable.h"
#include "net/request.h"
#include "player/stages.h"
#include "screens/campaign/repeatrewardwindow.h"
#include "screens/campaign/stageinfo.h"
#include "support/tables.h"
#include "tables/parameter.h"

namespace qv::ui {
namespace {

class StageInfoTest : public testing::Test {
 protected:
  StageInfoTest() {
    player.announce = nullptr;
    player.setup(downmsg("user"));
    player.record()["_level"] = 30;
    player.record()["_vitality"]["_current"] = 100;
  }
  ~StageInfoTest() override { clearDataTable(); }

  Player player;
};

TEST_F(StageInfoTest, ShowsEachKindOfEnemyOnceAndTheBossLast) {
  provideTable("Stage",
               "KN,N,N,N,N\nStage ID,Monster Level,UI reward1,UI reward3,UI reward7\n7,95,101,5,5\n");
  provideTable("Battle",
               "KN,KN,N,N,N,N,N\nStage ID,Wave,Monster 1 ID,Monster 2 ID,Monster 3 ID,Stars 2,Boss Position\n"
               "7,1,104,104,102,1,0\n7,3,101,102,101,2,2\n");
  // Monster 104 stands twice in wave 1 but is listed once. Monster 102 is an ordinary enemy in
  // wave 1 and the boss at position 2 of wave 3, so it moves behind 101 and has the 2 stars of the
  // boss row.
  const std::vector<EnemyInfo> enemies = getEnemyInformation(7);
  ASSERT_EQ(enemies.size(), 3u);
  EXPECT_EQ(enemies[0].id, 104);
  EXPECT_EQ(enemies[1].id, 101);
  EXPECT_EQ(enemies[2].id, 102);
  EXPECT_EQ(enemies[2].stars, 2);
  EXPECT_TRUE(enemies[2].isBoss);
  EXPECT_EQ(enemies[2].rank, 8);
  EXPECT_EQ(getEnemyInformation(7, 3).size(), 3u);  // a raid shows the health of each
  // The table has no row for wave 2, which gives an empty list.
  EXPECT_TRUE(getEnemyInformation(7, 2).empty());

  const std::vector<RewardInfo> rewards = getRewardInformation(7);
  ASSERT_EQ(rewards.size(), 3u);
  // The value 5 stands in both column 3 and column 7, but counts as a hero rank in column 3 alone.
  EXPECT_FALSE(rewards[0].heroRank);
  EXPECT_TRUE(rewards[1].heroRank);
  EXPECT_EQ(rewards[1].column, 3);
  EXPECT_FALSE(rewards[2].heroRank);
}

TEST_F(StageInfoTest, CountsTheFightsOfAnEliteStage) {
  provideTable("Stage",
               "KN,N,N,N,N\nStage ID,Chapter ID,Stage Group,Vitality Cost,Daily Limit\n10006,1,18,12,3\n");
  setStageStars(player, 10006, 3);
  player.record()["_vitality"]["_current"] = 12;
  const StageInformation info = getStageInformation(player, 10006);
  ASSERT_EQ(info.countLimit, 3);
  EXPECT_EQ(info.power, 12);
  EXPECT_TRUE(getGoState(player, info).enabled());
  // Vitality 12 pays for one fight at 12, but two would need 24.
  EXPECT_EQ(chooseSweep(player, info, 2), SweepAnswer::noVitality);

  addStageLimit(player, 10006, 2);
  EXPECT_EQ(getLeftTimes(player, info), 1);
  EXPECT_EQ(getRepeatInformation(player, info).limit, 1);
  // One of three fights is left and vitality is short too, yet the missing fights are named first.
  EXPECT_EQ(chooseSweep(player, info, 2), SweepAnswer::noFightsLeft);
  addStageLimit(player, 10006);
  EXPECT_FALSE(getGoState(player, info).isCountEnabled);
  EXPECT_EQ(chooseSweep(player, info, 1), SweepAnswer::noFightsLeft);
  EXPECT_EQ(chooseSweep(player, info, getRepeatInformation(player, info).limit), SweepAnswer::nothing);
}

TEST_F(StageInfoTest, SweepsWithTicketsOrDiamonds) {
  setStageStars(player, 4, 2);
  EXPECT_FALSE(canBeSwept(getStageInformation(player, 4)));
  setStageStars(player, 4, 3);
  // The information is read again after the third star, because canBeSwept() looks at nothing
  // else.
  const StageInformation info = getStageInformation(player, 4);
  EXPECT_TRUE(canBeSwept(info));
  EXPECT_FALSE(isSweepShown(player));
  player.addEquip(parameter::sweep_coin_id, 4);
  EXPECT_TRUE(isSweepShown(player));
  EXPECT_EQ(chooseSweep(player, info, 4), SweepAnswer::useTickets);
  // Four tickets do not cover ten sweeps, so payment is offered. With one vitality too few, that
  // lack is reported instead.
  EXPECT_EQ(chooseSweep(player, info, 10), SweepAnswer::askToPay);
  player.record()["_vitality"]["_current"] = 10 * info.power - 1;
  EXPECT_EQ(chooseSweep(player, info, 10), SweepAnswer::noVitality);
}

TEST_F(StageInfoTest, ReadsWhatSweepsBring) {
  Message reply = downmsg("sweep_stage_reply");
  Message fight = reply["_loot"].add();
  fight["_exp"] = 6;
  fight["_money"] = 100;
  fight["_items"].add(packItem(101, 2));
  reply["_items"].add(packItem(169, 1));
  const std::vector<SweepBlock> blocks = readSweepReply(reply);
  // The single fight makes the first block, and the items outside the fights make a second one at
  // the end.
  ASSERT_EQ(blocks.size(), 2u);
  EXPECT_EQ(blocks[0].money, 100);
  EXPECT_EQ(blocks[0].loots.at(0).amount, 2);
  EXPECT_EQ(blocks[1].loots.at(0).id, 169);
}

}  // namespace
}  // namespace qv::ui
