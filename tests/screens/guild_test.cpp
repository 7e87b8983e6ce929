/*
 * Opens the guild screen with prepared replies and looks at its layers, its texts and its crests.
 * queryOf() and openList() build the two replies that the screen can start from, a guild of one's
 * own or a list to choose from, and the tests go on from there with calls or taps. The tests of
 * words hand check() a function that brings up one page, and leave the judgement to it.
 */
#include <set>

#include "core/datatable.h"
#include "player/guilds.h"
#include "screens/guild/guildlooks.h"
#include "screens/guild/guildscene.h"
#include "screens/roomforwords.h"
#include "support/touches.h"

namespace qv::ui::guild {
namespace {

// The name is wideName so that a lack of room shows. Odd uids get VIP level 1 and even ones 0, so
// rows of both kinds appear.
Message memberRecord(std::int64_t uid, const char* job, int level) {
  Message member = downmsg("guild_member");
  member["_uid"] = uid;
  member["_job"] = job;
  member["_summary"].makeRecord().set(
      Value::record({{"_name", wideName}, {"_level", level}, {"_avatar", 1}, {"_vip", uid % 2}}));
  return member;
}

// The guild of a player with that post.
Message queryOf(const char* job) {
  Message query = downmsg("guild_query");
  Message info = query["_info"].makeRecord();
  info["_summary"].makeRecord().set(Value::record({{"_id", 2001},
                                                   {"_name", wideName},
                                                   {"_slogan", "WMWMWM WMWMWM WMWMWM WMWMWM WM"},
                                                   {"_avatar", 7},
                                                   {"_join_type", "verify"},
                                                   {"_join_limit", 20}}));
  info["_members"].add(memberRecord(3, "member", 90));
  // The player stands among the members under the real user id, so that the player's own row and
  // post can be told from the others.
  info["_members"].add(memberRecord(player.record()["_userid"].integer(), job, 40));
  info["_members"].add(memberRecord(4, "elder", 50));
  info["_members"].add(memberRecord(5, "elder", 60));
  info["_vitality"] = 1234567;
  info["_self_vitality"] = 1234;
  Message applier = info["_appliers"].add();
  applier["_uid"] = 6;
  applier["_user_summary"] = memberRecord(6, "member", 80)["_summary"].record();
  return query;
}

// Pushes the scene, lets the player enter the guild and then shows it, in that order. Unless told
// otherwise the player is the chairman, and the tests that open the management and the posts run
// as such.
std::shared_ptr<GuildScene> openGuildAs(const char* job = "chairman") {
  const auto scene = std::make_shared<GuildScene>();
  pushScene(scene);
  guilds::enter(player, queryOf(job)["_info"].record());
  scene->showGuild(queryOf(job));
  return scene;
}

class GuildTest : public RoomForWords {};

// Whatever a layer holds under a name for the code, and the function of every control. A new layer adds a
// line.
TEST_F(GuildTest, EveryLayerOpensWithAllItsParts) {
  const std::pair<const char*, std::vector<const char*>> layers[] = {
      {"joinLayer",
       {"uiBg", "buttonBg", "joinGuild", "createGuild", "findGuild", "joinTab", "createTab", "findTab",
        "noJoinGuild", "guildListView", "findListView", "createInput", "input", "guildIcon", "createCost"}},
      {"mainLayer", {"uiBg",       "managerGuild", "herosCamp",    "guildInstance", "worship",   "guildShop",
                     "worshipTag", "managerTag",   "guildIcon",    "name",          "uiGuidId",  "uiMembers",
                     "slogan",     "vitality",     "vitalityInfo", "explain_1",     "explain_2", "explain_3",
                     "explain_4",  "selfVitality", "memberList"}},
      {"worshihInfoLayer", {"leftTime", "worshTime", "getRewardTag", "closeAdviceInfo"}},
      {"worshihTypeLayer",
       {"worship1", "worship2", "worship3", "exp1", "exp2", "exp3", "goldCost", "rmbCost",
        "closeWorshipType"}},
      {"worshipRewardLayer", {"income1", "conform"}},
      {"herosCampLayer",
       {"page1", "page2", "selfHeros", "allHeros", "sendNum", "selfMercenaryList", "heroList",
        "closeCampInfo"}},
      {"rewardLayer", {"income1", "income2", "conform"}},
      {"ruleLayer", {"listview", "closeRuleInfo"}},
      {"memberLayer", {"memberName", "job", "memberIcon", "memberLevel", "worship", "chat"}},
      {"managerLayer",
       {"managerSelect", "applyTab", "applyInfo", "merberNum", "applyDesc", "applyList", "adviceInfo",
        "sloganInput", "settingInfo", "guildIcon", "guildType", "guildLimit"}},
      {"memberManagerLayer", {"merberNum", "membersList", "closeMemberManager"}},
      {"jobChangeLayer",
       {"memberName", "memberIcon", "memberLevel", "elder", "disElder", "promotion", "discharge"}},
      {"iconLayer", {"iconList", "closeIcon"}},
      {"rewardInfoLayer", {"rewardList"}},
      {"rewardDetailLayer", {"rewardList"}},
      {"guildInstanceLayer", {"instanceList"}},
      {"instanceRuleLayer", {"listview"}},
      {"instanceManagerLayer", {"goInstance", "resetInstance"}},
      {"instanceConformLayer", {"opened", "leftTime", "time", "cancelOpen", "conformOpen"}},
  };
  const auto scene = openGuildAs();
  // Points into the layers of scene, which therefore has to live until the end of the test. Names
  // from the list above are taken out once checked, so what remains at the end is a layer that the
  // list lacks.
  std::map<std::string, PanelLayer*> found;
  for (GuildTheme* theme : scene->themes()) {
    for (const LayerElement& element : theme->layers())
      found[element.layerName] = &theme->layer(element.layerName);
  }
  for (const auto& [name, parts] : layers) {
    ASSERT_TRUE(found.contains(name)) << name;
    for (const char* part : parts)
      EXPECT_TRUE(found[name]->ui.entries().contains(part)) << name << " has no " << part;
    found.erase(name);
  }
  for (const auto& [name, layer] : found) ADD_FAILURE() << name << " is not in the list above";
  // A control whose function is missing shows up in the device's log with these words.
  for (const std::string& line : device.log)
    EXPECT_EQ(line.find("nobody handles"), std::string::npos) << line;
}

TEST_F(GuildTest, TellsWhenAMemberWasLastThere) {
  constexpr std::int64_t hour = 3600;
  const auto now = static_cast<std::int64_t>(device.now);  // shortly after 22:13
  struct Case {
    std::int64_t lastLogin;
    const char* text;
  };
  // The same day gives a time of day, and 0 gives 00:00 instead of a count of days. Otherwise
  // started spans of 24 hours count, not dates: 23 and 24 hours give 1 day, while 30 hours, 16:13
  // yesterday, give 2.
  for (const Case& one :
       {Case{now - 2 * hour, "Seen at 20:13"}, Case{0, "Seen at 00:00"}, Case{now - 23 * hour, "1 day ago"},
        Case{now - 24 * hour, "1 day ago"}, Case{now - 30 * hour, "2 days ago"}})
    EXPECT_NE(lastLoginText(one.lastLogin, now).find(one.text), std::string::npos) << one.text;
}

// However alike two pictures are, the shields around them are not.
TEST_F(GuildTest, HasACrestForEveryTaste) {
  std::set<std::string> looks;
  int icon = 0;
  // Icons are numbered from 1 and the first missing row ends the loop. A gap in the table would
  // end it early, which the count at the end would show.
  while (getDataTable("GuildAvatar")->row(++icon)) {
    std::string look;
    const NodePtr crest = guildCrest(icon);
    for (const NodePtr& part : crest->children()) {
      // The pixels of the whole texture are compared, without the place or colour of the sprite,
      // so crests that differ in those alone count as equal. Each part of a crest has to be a
      // Sprite for this.
      const auto pixels = std::dynamic_pointer_cast<Sprite>(part)->frame()->texture->image(1).pixels;
      look.append(pixels.begin(), pixels.end());
    }
    EXPECT_TRUE(looks.insert(look).second) << icon;
  }
  EXPECT_EQ(looks.size(), 289u);
}

using GuildWords = GuildTest;

// One guild for each of three ways to join, otherwise alike, with wide names and slogans to use up
// the room.
std::shared_ptr<GuildScene> openList() {
  Message list = downmsg("guild_list");
  list["_create_cost"] = 500;
  for (const char* type : {"no_verify", "verify", "closed"})
    list["_guilds"].add().set(Value::record({{"_id", 1},
                                             {"_name", wideName},
                                             {"_avatar", 8},
                                             {"_slogan", "WMWMWM WMWMWM WMWMWM WMWMWM WM"},
                                             {"_join_limit", 32},
                                             {"_join_type", type},
                                             {"_member_cnt", 50}}));
  const auto scene = std::make_shared<GuildScene>();
  pushScene(scene);
  scene->showList(list);
  return scene;
}

TEST_F(GuildWords, OfTheGuildsToJoin) {
  check([] { openList(); });
}
TEST_F(GuildWords, WhenThereAreNone) {
  check([] {
    pushScene(std::make_shared<GuildScene>());
    std::dynamic_pointer_cast<GuildScene>(getCurrentScene())->showList(downmsg("guild_list"));
  });
}
TEST_F(GuildWords, AboutANewOne) {
  check([] {
    openList();
    // Taps go by coordinates, so the list has to come to rest before it can be hit.
    settle();
    tapScreen(409, 374);
  });
}
TEST_F(GuildWords, OnTheSearch) {
  check([] {
    openList();
    settle();
    tapScreen(609, 374);
  });
}
TEST_F(GuildWords, OnTheMainPage) {
  check([] { openGuildAs(); });
}
TEST_F(GuildWords, AboutTheVitality) {
  check([] {
    openGuildAs()->page.layer("mainLayer").ui["bg"]->setVisible(false);  // lies under it
    settle();
    // Just the start of a touch is sent, so the finger still rests there while the words are
    // checked; a whole tap would let go again.
    engine::director().touch({engine::TouchPhase::Began, {690, 444}});
  });
}
TEST_F(GuildWords, OnAMembersCard) {
  check([] {
    openGuildAs();
    settle();
    tapScreen(400, 260);
  });
}
TEST_F(GuildWords, InTheMenu) {
  check([] { openGuildAs()->management.open(); });
}
TEST_F(GuildWords, OfTheApplications) {
  check([] {
    openGuildAs()->management.open();
    settle();
    // The menu is tapped at the same x in this test and the next two; they differ in the height,
    // 430, 314 and 256.
    tapScreen(400, 430);
  });
}
TEST_F(GuildWords, OfTheAnnouncement) {
  check([] {
    openGuildAs()->management.open();
    settle();
    tapScreen(400, 314);
  });
}
TEST_F(GuildWords, OfTheSettings) {
  check([] {
    openGuildAs()->management.open();
    settle();
    tapScreen(400, 256);
  });
}
TEST_F(GuildWords, AboutTheMembers) {
  check([] { openGuildAs()->posts.open(); });
}
TEST_F(GuildWords, AboutAPost) {
  check([] {
    openGuildAs()->posts.open();
    settle();
    // The page about a post is reached through a tap on the list of members, so that list has to
    // stand still first.
    tapScreen(400, 250);
  });
}

}  // namespace
}  // namespace qv::ui::guild
