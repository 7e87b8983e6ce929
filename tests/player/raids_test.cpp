/*
 * Feeds raid messages to a player as a server would send them and reads back what the raids
 * functions make of them. One instance_query sets up the raids; later takeEnd moves a raid along
 * after a fight and takeOpening starts it anew. Both work on the state behind raids::own(player),
 * so the query has to come first.
 */
#include "player/raids.h"

#include <gtest/gtest.h>

#include "player/guilds.h"
#include "support/testdevice.h"
#include "tables/stages.h"

namespace qv {
namespace {

// A guild with raids 1 and 2, of which the second is the highest. Stages 40001 to 40007 make the first raid,
// 40008 to 40014 the second.
class GuildRaids : public testing::Test {
 protected:
  GuildRaids() {
    player.announce = nullptr;
    player.setup(downmsg("user"));
    Message query = downmsg("instance_query");
    query.set(Value::record({{"_current_raid_id", 2},
                             {"_summary", Value::list({summary(2, 40009, 3000), summary(1, 40007, 9000)})}}));
    raids::takeQuery(player, query);
  }
  static Value summary(int id, int stage, int progress) {
    return Value::record({{"_id", id}, {"_stage_id", stage}, {"_progress", progress}, {"_left_time", 1}});
  }
  bool fight(int id, int stage, int progress) {
    Message told = downmsg("raid_summary");
    told.set(summary(id, stage, progress));
    // takeEnd is given the stage the raid stood on before the message arrives. A raid that is not
    // open yet has none, so the told stage serves instead.
    const raids::OpenRaid* known = raids::own(player).raid(id);
    return raids::takeEnd(player, known ? known->stageId : stage, told);
  }
  int openRaids() { return static_cast<int>(raids::own(player).open.size()); }

  TestDevice device;
  Player player;
};

TEST_F(GuildRaids, LieOnTheMapsOfTheirChapters) {
  ASSERT_TRUE(raids::getInstanceInfo(player, 8));
  EXPECT_EQ(raids::getInstanceInfo(player, 8)->stageId, 40009);
  EXPECT_EQ(raids::getInstanceInfo(player, 9), nullptr);
  EXPECT_TRUE(raids::isCurrentStageId(player, 40007));
  EXPECT_FALSE(raids::isCurrentStageId(player, 40008));
}

TEST_F(GuildRaids, GoOnWithEachFight) {
  // The progress rises from 3000 to 3500, but the stage stays 40009, and the result is false.
  EXPECT_FALSE(fight(2, 40009, 3500)) << "the monsters were only hurt";
  EXPECT_TRUE(fight(2, 40010, 4000));
  EXPECT_EQ(raids::getInstanceInfo(player, 8)->RaidProgress, 4000);

  // After the last stage there is no other to tell of. The next raid is open already.
  EXPECT_TRUE(fight(1, 40007, raids::wholePercent));
  // Raid 1 lies below the highest, so finishing it leaves the current raid alone.
  EXPECT_EQ(raids::own(player).currentInstanceId, 2);
  EXPECT_EQ(openRaids(), 2);

  // 40014 is the seventh and last stage of raid 2, the highest, so raid 3 opens at 40015.
  EXPECT_TRUE(fight(2, 40014, raids::wholePercent));
  EXPECT_EQ(raids::own(player).currentInstanceId, 3);
  ASSERT_TRUE(raids::getInstanceInfo(player, 9));
  EXPECT_EQ(raids::getInstanceInfo(player, 9)->stageId, 40015);
}

TEST_F(GuildRaids, EndWithTheChaptersThatAreReleased) {
  const int last = raids::lastRaid();
  EXPECT_TRUE(fight(last, 40049, raids::wholePercent));
  EXPECT_EQ(raids::own(player).raid(last + 1), nullptr);
}

TEST_F(GuildRaids, CostTheGuildVitalityWhenTheyBeginAnew) {
  // The cost and 1000 more, so that exactly 1000 is left.
  guilds::own(player).vitality = raidProfile(2)->cost + 1000;
  Message opening = downmsg("instance_open");
  opening.set(Value::record({{"_result", "success"}, {"_raid_id", 2}, {"_left_time", 3}}));
  raids::takeOpening(player, opening);
  EXPECT_EQ(guilds::own(player).vitality, 1000);
  const raids::OpenRaid* raid = raids::getInstanceInfo(player, 8);
  EXPECT_EQ(raid->stageId, 40008);
  EXPECT_EQ(raid->RaidProgress, 0);
  EXPECT_EQ(raid->leftTime, 3);
  // Raid 2 is set back in place, from 40009 to 40008, and not added a second time.
  EXPECT_EQ(openRaids(), 2);
}

}  // namespace
}  // namespace qv
