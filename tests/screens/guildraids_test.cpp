#include "core/time.h"
#include "player/guilds.h"
#include "player/raids.h"
#include "screens/guild/guildscene.h"
#include "screens/roomforwords.h"
#include "support/touches.h"

namespace qv::ui::guild {
namespace {

using guilds::Post;

// Raid 2 has been won, raid 1 is fought in, raid 3 may be opened.
Message raidsOf(std::int64_t now) {
  Message query = downmsg("instance_query");
  query["_current_raid_id"] = 3;
  query["_summary"].add().set(Value::record(
      {{"_id", 2}, {"_stage_id", 40014}, {"_progress", raids::wholePercent}, {"_start_time", now}}));
  query["_summary"].add().set(Value::record({{"_id", 1},
                                             {"_stage_id", 40003},
                                             {"_progress", 1234},
                                             {"_start_time", now - 86400},
                                             {"_battle_user_id", 5}}));
  return query;
}

class RaidTest : public RoomForWords {
 protected:
  // The player's guild with its raids open.
  static std::shared_ptr<GuildScene> openRaids(const char* post = "chairman", int vitality = 4500) {
    const auto scene = std::make_shared<GuildScene>();
    pushScene(scene);
    Message query = downmsg("guild_query");
    Message self = query["_info"]["_members"].add();
    self["_uid"] = player.record()["_userid"].integer();
    self["_job"] = post;
    query["_info"]["_vitality"] = vitality;
    scene->showGuild(query);
    scene->raids.open();
    receive([](Message& message) { message["_guild_reply"]["_instance_query"] = raidsOf(getServerTime()); });
    return scene;
  }
};

TEST_F(RaidTest, OffersWhatAPostAllows) {
  raids::takeQuery(player, raidsOf(0));
  struct Case {
    int raid;
    RaidOffer officer, member;
  };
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
    const char* text;
  };
  for (const Case& one : {Case{25 * hour, "1 d 1 h"}, Case{24 * hour, "1 d 0 h"}, Case{hour, "1 h 0 min"},
                          Case{hour - 1, "59 min 59 s"}, Case{59, ""}, Case{-hour, ""}}) {
    const std::string text = raidTimeText({.startTime = 0}, raids::guildInstanceTime - one.left);
    EXPECT_NE(text.find(one.text), std::string::npos) << text;
    EXPECT_EQ(text.empty(), !*one.text) << one.left;
  }
  const raids::OpenRaid complete{.id = 1, .RaidProgress = raids::wholePercent};
  EXPECT_NE(raidTimeText(complete, raids::guildInstanceTime).find("150"), std::string::npos);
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
    settle();
    tapScreen(400, 212);
  });
}

}  // namespace
}  // namespace qv::ui::guild
