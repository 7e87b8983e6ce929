/*
 * Tries worship and the mercenary camp on a guild scene opened by openGuild(). Some tests check
 * that wide names and long figures have room; the others look at which layers and cards are
 * visible after the back key, or for a given VIP level, member's level or number of worships.
 */
#include "core/datatable.h"
#include "engine/director.h"
#include "player/guilds.h"
#include "screens/guild/guildscene.h"
#include "screens/roomforwords.h"

// Worship and the mercenary camp, as parts of the guild's screen.
namespace qv::ui::guild {
namespace {

class GuildCampTest : public RoomForWords {};

// The guild of a player who has worshipped so often today.
std::shared_ptr<GuildScene> openGuild(int worships = 0) {
  const auto scene = std::make_shared<GuildScene>();
  pushScene(scene);
  Message query = downmsg("guild_query");
  query["_info"]["_summary"]["_id"] = 2;
  query["_worship"]["_use_times"] = worships;
  guilds::enter(player, query["_info"].record());
  scene->showGuild(query);
  return scene;
}

// A member so many levels above the player.
guilds::Member strongerBy(int levels) {
  guilds::Member member;
  member.uid = 3;
  member.name = wideName;
  member.level = player.getLevel() + levels;
  return member;
}

Message campReply() {
  Message reply = downmsg("query_hires");
  int tid = 0;
  // The player comes first among the three users, so the camp holds the player's own heroes as
  // well as those of others. tid runs on from 1 to 6, which makes six different heroes.
  for (std::int64_t uid : {player.record()["_userid"].integer(), std::int64_t{3}, std::int64_t{4}}) {
    Message user = reply["_users"].add();
    user.set(Value::record({{"_uid", uid}, {"_name", wideName}, {"_level", 90}, {"_avatar", 1}}));
    for (int hero = 0; hero < 2; ++hero) {
      Message stationed = user["_heroes"].add();
      stationed["_hero"] = newHeroRecord(++tid);
      // A stay of 99 hours and 59 minutes, so that its time takes up much room.
      stationed["_hire_ts"] = player.now() - 99 * 3600 - 59 * 60;
      stationed["_income"] = 1234567;
    }
  }
  return reply;
}

TEST_F(GuildCampTest, WorshipHasRoomForItsWords) {
  check([] { openGuild()->worship.worship(strongerBy(5)); });
  check([] { openGuild()->worship.open(); });
}

TEST_F(GuildCampTest, TheCampHasRoomForItsWords) {
  check([] { openGuild()->camp.showRule(); });
  for (int page : {2, 1}) {
    check([page] {
      const auto scene = openGuild();
      scene->camp.showCamp(campReply());
      scene->camp.showHeroPage(page);
    });
  }
}

TEST_F(GuildCampTest, TheBackKeyLeavesTheHeroesWhereTheyAre) {
  const auto scene = openGuild();
  scene->camp.showCamp(campReply());
  settle();
  engine::director().backKey();
  EXPECT_FALSE(scene->camp.layer("herosCampLayer").getVisible());
}

// The cards of the kinds: which are there, and which can be had.
TEST_F(GuildCampTest, WorshipWithDiamondsShowsTwoLevelsBeforeItOpens) {
  const int opens = guilds::diamondWorshipLevel();
  const std::pair<int, bool> cases[] = {{opens - 3, false}, {opens - 2, true}, {opens, true}};
  for (const auto& [vip, shown] : cases) {
    // The VIP level follows from the sum paid, so the sum that the table asks for this level is
    // set.
    player.setRechargeSum(lookupDataTable("VIP", "Recharge", vip).integer());
    const auto scene = openGuild();
    scene->worship.worship(strongerBy(5));
    const NodeTable& ui = scene->worship.layer("worshihTypeLayer").ui;
    EXPECT_EQ(ui["worship3"]->visible(), shown) << vip;
    // What is there stands around the middle of the board.
    const double last = ui[shown ? "worship3" : "worship2"]->position().x;
    // The middle is at 250: two places that mirror each other around it add up to 500, such as 100
    // and 400.
    EXPECT_EQ(ui["worship1"]->position().x + last, 500) << vip;
  }
}

// Whoever may not worship sees no choice.
TEST_F(GuildCampTest, WorshipNeedsAStrongerMemberAndTimeLeftToday) {
  struct Case {
    int levels, used;
    bool opens;
  };
  const int all = guilds::worshipsADay(player);
  // Five levels are enough and four are not, even with no worship used. The last worship of the
  // day still opens the choice; after it, five levels do not help.
  for (const auto& [levels, used, opens] : {Case{5, all - 1, true}, Case{4, 0, false}, Case{5, all, false}}) {
    const auto scene = openGuild(used);
    scene->worship.worship(strongerBy(levels));
    EXPECT_EQ(scene->worship.layer("worshihTypeLayer").getVisible(), opens) << levels << " " << used;
  }
}

}  // namespace
}  // namespace qv::ui::guild
