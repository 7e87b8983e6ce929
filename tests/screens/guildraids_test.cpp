/*
 * Sets up a player in a guild with raids in different states and checks what the raid screens
 * offer, say and find room for. Two tests ask the raid rules directly, without a scene. The others
 * build server messages, show a guild scene, and let the replies arrive through receive before
 * they tap further into the windows. The order matters there: the player enters the guild first,
 * then the scene shows it, and only then do raids or drops come in.
 */
#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "player/guilds.h"
#include "player/raids.h"
#include "screens/guild/guildscene.h"
#include "screens/roomforwords.h"
#include "support/touches.h"
#include "tables/stages.h"

namespace qv::ui::guild {
namespace {

using guilds::Post;

// Raid 2 has been won, raid 1 is fought in, raid 3 may be opened.
Message raidsOf(std::int64_t now) {
  Message query = downmsg("instance_query");
  query["_current_raid_id"] = 3;
  // A progress of wholePercent is what marks raid 2 as won; its start time plays no part in that.
  query["_summary"].add().set(Value::record(
      {{"_id", 2}, {"_stage_id", 40014}, {"_progress", raids::wholePercent}, {"_start_time", now}}));
  // Started one day, 86400 seconds, before now and left below the whole, so this raid counts as
  // still being fought.
  query["_summary"].add().set(Value::record({{"_id", 1},
                                             {"_stage_id", 40003},
                                             {"_progress", 1234},
                                             {"_start_time", now - 86400},
                                             {"_battle_user_id", 5}}));
  return query;
}

class RaidTest : public RoomForWords {
 protected:
  // The player's guild.
  static std::shared_ptr<GuildScene> openGuild(const char* post, int vitality) {
    const auto scene = std::make_shared<GuildScene>();
    pushScene(scene);
    Message query = downmsg("guild_query");
    Message self = query["_info"]["_members"].add();
    // The only member carries the player's own id, so the post handed in becomes the post of the
    // player who looks at the scene.
    self["_uid"] = player.record()["_userid"].integer();
    self["_job"] = post;
    query["_info"]["_vitality"] = vitality;
    query["_info"]["_left_distribute_time"] = 5;
    // Enter comes before showGuild, so that the player already belongs to the guild when the scene
    // draws the same message.
    guilds::enter(player, query["_info"].record());
    scene->showGuild(query);
    return scene;
  }
  // The same with its raids, of which the server tells.
  static std::shared_ptr<GuildScene> openRaids(const char* post = "chairman", int vitality = 4500) {
    const auto scene = openGuild(post, vitality);
    settle();
    // Raids come as a reply after the scene has settled. Their times are counted from the server's
    // clock, so raid 2 starts at this moment and raid 1 a day ago.
    receive([](Message& message) { message["_guild_reply"]["_instance_query"] = raidsOf(getServerTime()); });
    return scene;
  }
};

TEST_F(RaidTest, OffersWhatAPostAllows) {
  // offerOf reads the player's own raid state, which takeQuery fills. Without this line there
  // would be nothing to judge.
  raids::takeQuery(player, raidsOf(0));
  struct Case {
    int raid;
    RaidOffer officer, member;
  };
  // With raid 3 as the current one, an elder may manage the raid being fought and open the next,
  // where a plain member may only go to the first and gets nothing for the other. Raid 4 lies
  // beyond the current one and is locked for both.
  for (const Case& one :
       {Case{1, RaidOffer::manage, RaidOffer::go}, Case{3, RaidOffer::open, RaidOffer::nothing},
        Case{4, RaidOffer::locked, RaidOffer::locked}}) {
    EXPECT_EQ(offerOf(raids::own(player), one.raid, Post::elder), one.officer) << one.raid;
    EXPECT_EQ(offerOf(raids::own(player), one.raid, Post::member), one.member) << one.raid;
  }
}

TEST_F(RaidTest, TellsTheTimeThatIsLeft) {
  constexpr std::int64_t hour = 3600;
  struct Case {
    std::int64_t left;
    std::string text;
  };
  // The largest two units are told and smaller ones dropped: 25 hours give 1 and 1, 24 hours give
  // 1 and 0, and 3599 seconds give 59 and 59. Under a minute, or past the end, the text is empty.
  for (const Case& one :
       {Case{25 * hour, T(LSTR("guild.1.10.041"), 1, 1)}, Case{24 * hour, T(LSTR("guild.1.10.041"), 1, 0)},
        Case{hour, T(LSTR("guild.1.10.042"), 1, 0)}, Case{hour - 1, T(LSTR("guild.1.10.043"), 59, 59)},
        Case{59, ""}, Case{-hour, ""}}) {
    // With a start at 0, the present is the full duration less what is left, so exactly that many
    // seconds remain.
    EXPECT_EQ(raidTimeText({.startTime = 0}, raids::guildInstanceTime - one.left), one.text) << one.left;
  }
  // Once the progress is whole, the text names the fast reward from the raid's profile instead of
  // a time.
  const raids::OpenRaid complete{.id = 1, .RaidProgress = raids::wholePercent};
  EXPECT_EQ(raidTimeText(complete, raids::guildInstanceTime),
            T(LSTR("guild.1.10.040"), raidProfile(1)->fastReward));
}

TEST_F(RaidTest, WordsOfTheList) {
  check([] { openRaids(); });
}
TEST_F(RaidTest, WordsOfTheListForMembers) {
  check([] { openRaids("member"); });
}
TEST_F(RaidTest, WordsOfTheRules) {
  check([] {
    openRaids();
    settle();
    tapScreen(565, 365);
  });
}
TEST_F(RaidTest, WordsOfTheQuestionBeforeANewStart) {
  check([] {
    openRaids();
    settle();
    tapScreen(588, 205);  // the second raid
    // The second tap is meant for what the first one brought up, so the scene has to settle in
    // between.
    settle();
    tapScreen(400, 212);
  });
}

Message dropsOf(std::int64_t now) {
  Message info = downmsg("drop_info");
  for (std::int64_t uid = 1; uid <= 4; ++uid) {
    Message member = info["_members"].add();
    member["_uid"] = uid;
    member["_summary"].makeRecord().set(Value::record({{"_name", wideName}, {"_level", 80}, {"_avatar", 1}}));
  }
  for (const int raid : {2, 1}) {
    Message pool = info["_items"].add();
    pool["_raid_id"] = raid;
    // Damage is listed for members 1 to 3 only, so member 4 is known to the guild but has no
    // entry. The values are multiples of 1234567, which keeps them long and distinct.
    for (std::int64_t uid = 1; uid <= 3; ++uid) {
      Message damage = pool["_dps_list"].add();
      damage["_uid"] = uid;
      damage["_dps"] = 1234567 * uid;
    }
    // One piece ran out a second ago and the other still has 4000 seconds, so each raid has
    // exactly one that may be listed.
    for (const std::int64_t end : {now - 1, now + 4000}) {
      Message item = pool["_item_info"].add();
      item["_item_id"] = 292;
      item["_time_out_end"] = end;
      item["_user_id"] = std::vector<std::int64_t>{1, 4};
    }
  }
  return info;
}

TEST_F(RaidTest, WordsOfTheHandOut) {
  for (const bool toWhom : {false, true}) {
    check([toWhom] {
      const auto scene = openGuild("elder", 0);
      scene->handOut.open();
      receive([](Message& message) { message["_guild_reply"]["_drop_info"] = dropsOf(getServerTime()); });
      // A header and the one piece whose time is not over, for each raid.
      const auto list = scene->handOut.layer("rewardInfoLayer").ui.control<ListView>("rewardList");
      // Two raids with a header and one live piece each make 4; counting the expired pieces too
      // would give 6.
      EXPECT_EQ(list->getListDataNum(), 4);
      settle();
      // The first round ends on the list itself, and the second goes on to the detail layer that a
      // tap on the list opens.
      if (!toWhom) return;
      tapScreen(534, 327);
      EXPECT_TRUE(scene->handOut.layer("rewardDetailLayer").getVisible());
    });
  }
}

}  // namespace
}  // namespace qv::ui::guild
