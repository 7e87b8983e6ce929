/*
 * Turns saved battle records into battle setups, for checks and for replays, and compares the
 * stage, the teams and the operations that come out. The mode passed beside the record decides
 * which of its fields count and which tables are asked for the rest. The fixture's small tables
 * stand behind most tests, and each test builds its own record.
 */
#include "player/battlerecords.h"

#include <gtest/gtest.h>

#include "support/tables.h"

namespace qv {
namespace {

using battle::BattleMode;
using battle::BattleSetup;

class BattleRecordsTest : public testing::Test {
 protected:
  // The tables form a chain: guard 3 leads to stage 30003, which has its level in Stage and its
  // monsters in Battle. Treasure 2 leads to stage -19, which the excavation replay needs.
  void SetUp() override {
    provideTable("ExcavateWildEnemy", "KN,AN\nEmeny ID,Stage ID\n3,30003\n");
    provideTable("ExcavateTreasure", "KN,N\nTreasure ID,PVP Stage ID\n2,-19\n");
    provideTable("Stage", "KN,N\nStage ID,Monster Level\n30003,25\n");
    provideTable(
        "Battle",
        "KN,KN,N,N,N,N,N,N\nStage ID,Wave,Monster 1 ID,Monster 2 ID,Monster 3 ID,Monster 5 ID,Stars 2,MP 2\n"
        "30003,1,101,102,0,103,2,500\n");
  }
  void TearDown() override { clearDataTable(); }

  static Message withHero(Message record, FieldName list, int tid) {
    record[list].add()["_tid"] = tid;
    return record;
  }
};

TEST_F(BattleRecordsTest, AWildGuardsTeamIsBuiltFromItsStage) {
  Message record = withHero(Message("bcdown", "excav_check_msg"), "_self_heroes", 7);
  record["_rseed"] = 9;
  record["_oppo_type"] = "monster";
  record["_oppo_userid"] = 3;
  record["_oppo_dyna_start"].add()["_hp_perc"] = 40;
  record["_oprations"].add(6416);
  BattleSetup setup = checkSetup(record, CheckMode::excav);
  EXPECT_EQ(setup.mode, BattleMode::Excavation);
  EXPECT_EQ(setup.stage_id, 30003);
  EXPECT_EQ(setup.seed, 9);
  EXPECT_EQ(setup.heroes[0].tid, 7);
  EXPECT_TRUE(setup.enemy_is_bot);
  ASSERT_EQ(setup.enemies.size(), 2u);  // up to the first empty slot
  EXPECT_EQ(setup.enemies[1].tid, 102);
  EXPECT_EQ(setup.enemies[1].level, 25);
  EXPECT_EQ(setup.enemies[1].rank, 3);
  // The record holds a state for the first enemy alone, so he starts with 40. The second falls
  // back to full health, 10000, and takes his 500 from the column MP 2.
  EXPECT_EQ(setup.enemy_states[0].hp_perc, 40);
  EXPECT_EQ(setup.enemy_states[1].hp_perc, 10000);
  EXPECT_EQ(setup.enemy_states[1].mp_perc, 500);
  EXPECT_EQ(setup.operations, std::vector<std::int64_t>{6416});
  // The check writes the team it built into the caller's record, which had no such list before.
  EXPECT_EQ(record["_oppo_heroes"].size(), 2u);  // saved with a failed check
}

TEST_F(BattleRecordsTest, FiveGuardsFillATeam) {
  // The small tables know no stage 30008, so they have to go first.
  clearDataTable();
  EXPECT_EQ(getStageEnemyData("down", 30008, {}).size(), 5u);
}

TEST_F(BattleRecordsTest, EveryModeOfACheckFindsItsStageAndTeams) {
  Message stage = withHero(Message("bcdown", "pve_check_msg"), "_heroes", 7);
  stage["_stageid"] = 12;
  EXPECT_EQ(checkSetup(stage, CheckMode::stage).stage_id, 12);
  EXPECT_EQ(checkSetup(stage, CheckMode::stage).heroes.size(), 1u);

  Message guild = withHero(Message("bcdown", "guild_check_msg"), "_self_heroes", 7);
  guild["_start_wave"] = 2;
  guild["_hp_start"] = std::vector<std::int64_t>{0, 5000};
  BattleSetup raid = checkSetup(guild, CheckMode::guild);
  EXPECT_EQ(raid.mode, BattleMode::GuildRaid);
  EXPECT_EQ(raid.wave, 2);
  EXPECT_EQ(raid.hp_info, (std::vector<double>{0, 5000}));

  Message crusade = withHero(Message("bcdown", "tbc_check_msg"), "_self_heroes", 7);
  // A crusade record names no stage, and -1 says so.
  EXPECT_EQ(checkSetup(crusade, CheckMode::tbc).stage_id, -1);
  Message arena = withHero(Message("bcdown", "pvp_check_msg"), "_oppo_heroes", 7);
  arena["_oppo_robot"] = 1;
  EXPECT_TRUE(checkSetup(arena, CheckMode::arena).enemy_is_bot);
  // Without recorded operations the optional stays empty, which is not the same as an empty list.
  EXPECT_FALSE(checkSetup(arena, CheckMode::arena).operations);
}

TEST_F(BattleRecordsTest, AReplayKnowsWhetherItWasFoughtByHand) {
  Message record = withHero(Message("down", "battle_record"), "_self_heroes", 7);
  record["_param1"] = 2;
  // The kind of replay decides here, not the record: the same record without operations gives none
  // for pvp and a list for tbc.
  EXPECT_FALSE(replaySetup(record, ReplayKind::pvp).operations);
  EXPECT_TRUE(replaySetup(record, ReplayKind::pvp).arena_replay);
  EXPECT_TRUE(replaySetup(record, ReplayKind::tbc).operations);
  // For tbc the 2 in _param1 is the stage itself. For excavate it is a treasure, looked up to find
  // -19.
  EXPECT_EQ(replaySetup(record, ReplayKind::tbc).stage_id, 2);
  EXPECT_EQ(replaySetup(record, ReplayKind::excavate).stage_id, -19);
}

TEST_F(BattleRecordsTest, ASavedRecordsPathTellsItsMode) {
  EXPECT_EQ(checkModeOf("bclog/tbc77msg"), CheckMode::tbc);
  // The folder outweighs the file name, which alone would mean an excavation.
  EXPECT_EQ(checkModeOf("stages/excav_1"), CheckMode::stage);
  EXPECT_EQ(checkModeOf("other"), std::nullopt);
}

}  // namespace
}  // namespace qv
