// The guild from the hub.
#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "engine/director.h"
#include "player/account.h"
#include "player/guilds.h"
#include "road.h"

namespace qv {
namespace {

// Leads a guild through its life by taps: founding, members, posts, settings, end, and joining
// another one. enterGuild gives the server's player level, diamonds and a name and enters again
// before it opens the guild. After most changes a test waits for the client's guild to show them
// and then calls expectSameGuild, which holds the client against the server's stored record.
class GuildRoad : public Road {
 protected:
  void enterGuild() {
    enterHub();
    theirs().record()["_level"] = 60;
    theirs().setrmb(1000);
    setName(theirs(), "Ludmilla");
    enterHub();
    openGuild();
  }
  void openGuild() {
    tap("handbook");
    arrive("guild");
  }
  void found(const std::string& name) {
    tap("createGuild");
    play(0.5);
    tap("createInput");
    type(name);
    tap("create");
    tap("create");  // a hasty player
    // The id arrives with the answer, so this waits for the server and not merely for the window
    // to close.
    ASSERT_TRUE(until([] { return getGuildId(player) != 0; }));
    play(2);
  }
  // Opens the management menu and one of its pages.
  void manage(const std::string& page) {
    tap("managerGuild");
    play(0.5);
    tap(page);
    play(0.5);
  }
  void agree() {
    play(0.5);
    tap("dialog_right");
    play(0.5);
  }
  // In the list of members.
  static constexpr engine::Point firstRow{300, 310};
  static bool waits(const std::string& name) { return find(name).has_value(); }
  static guilds::Guild& guild() { return guilds::own(player); }
  // Both sides believe in the same guild.
  void expectSameGuild() {
    const Message stored = server->accounts.find("newcomer")->stored["_guild"].record();
    // The stored list leaves out the player himself, while the client's list has him in it: one
    // stored member stands for two on the client.
    EXPECT_EQ(stored["_members"].size() + 1, guild().members.size());
    EXPECT_EQ(stored["_job"].text(), guilds::wordOf(guilds::ownPost(player)));
    EXPECT_EQ(stored["_slogan"].text(), guild().slogan);
    EXPECT_EQ(stored["_avatar"].integer(), guild().settings.icon);
    EXPECT_EQ(stored["_join_type"].text(), guilds::wordOf(guild().settings.joinType));
    // A record without a limit counts as one with the lowest level.
    EXPECT_EQ(stored["_join_limit"].integer(guilds::minLevel), guild().settings.limit);
  }
};

TEST_F(GuildRoad, FoundsAGuildAndHandsItOver) {
  enterGuild();
  tap("createGuild");
  play(0.5);
  tap("change");
  play(3);
  look("icons");
  tap(engine::Point{400, 240});
  play(0.5);
  look("founding");
  found("Kettles");
  look("guild");
  EXPECT_EQ(getGuildName(theirs()), "Kettles");
  // He came with 1000 and founding costs 500. Had the second tap on create been paid as well,
  // nothing would be left.
  EXPECT_EQ(player.rmb(), 500);
  expectSameGuild();

  // Take somebody in. A refusal gives the buttons back.
  manage("join");
  server->mischief.refusal = "guild_member_full";
  tap("agree");
  expectRefusal("guild_member_full");
  look("applications");
  // The refusal must leave all three applicants in the list. Then one is taken in and one is
  // refused, so that one remains.
  EXPECT_EQ(guild().appliers.size(), 3u);
  tap("agree");
  ASSERT_TRUE(until([] { return guild().members.size() == 2; }));
  tap("refuse");
  ASSERT_TRUE(until([] { return guild().appliers.size() == 1; }));
  look("decided");
  tap("closeApplyPage");
  play(0.5);
  look("two members");
  expectSameGuild();

  // Raise him, and let him lead.
  const std::int64_t uid = guild().members.back().uid;
  // Looks the member up by his uid each time, so it finds him wherever he stands in the list after
  // his post has changed.
  const auto post = [uid] { return guild().member(uid)->post; };
  manage("member");
  look("members");
  tap(firstRow);
  play(0.5);
  tap("elder");
  agree();
  ASSERT_TRUE(until([&] { return post() == guilds::Post::elder; }));
  expectSameGuild();
  EXPECT_TRUE(shows(T(LSTR("guild.1.10.003")))) << "his row tells it";
  tap(firstRow);
  play(0.5);
  look("an elder");
  tap("discharge");  // not while he is one
  play(0.5);
  // The question must not even open, for agree() would confirm it.
  EXPECT_FALSE(waits("dialog_right"));
  EXPECT_TRUE(shows(T(LSTR("GUILD.DISMISS_THE_ELDER_FIRST"))));
  tap("promotion");
  agree();
  ASSERT_TRUE(until([&] { return post() == guilds::Post::chairman; }));
  play(0.5);
  tap("closeMemberManager");
  play(2);
  look("handed over");
  // Only one can lead: with the other man as chairman, the player has lost the button for
  // managing.
  EXPECT_FALSE(waits("managerGuild"));
  expectSameGuild();
}

TEST_F(GuildRoad, LeadsAGuildToItsEnd) {
  enterGuild();
  found("Kettles");
  manage("change");
  tap("sloganInput");
  type("Tea at five");
  look("announcement");
  tap("applyAdvice");
  ASSERT_TRUE(until([] { return guild().slogan == "Tea at five"; }));
  play(0.5);

  manage("setting");
  tap("addType");
  tap("addLimit");
  // The window shows the raised limit at once, though nothing has been sent yet.
  EXPECT_TRUE(shows(std::to_string(guilds::minLevel + 1)));
  tap("changeCrest");
  play(1);
  tap(engine::Point{400, 240});
  play(0.5);
  look("settings");
  tap("closeSetting");  // keeps nothing
  play(0.5);
  // Type, limit and crest were all changed in the window. If closing it had left one of them in
  // the client's guild, it would now differ from the server's.
  expectSameGuild();
  manage("setting");
  tap("addType");
  tap("addLimit");
  // This time the changes are confirmed, and only type and limit are made again: the crest chosen
  // before was dropped.
  tap("conform");
  ASSERT_TRUE(until([] { return guild().settings.limit == guilds::minLevel + 1; }));
  EXPECT_EQ(guild().settings.joinType, guilds::JoinType::closed);
  play(0.5);
  look("closed");
  expectSameGuild();

  // The back key closes one thing after the other.
  manage("setting");
  engine::director().backKey();
  play(0.5);
  EXPECT_FALSE(waits("addLimit"));
  tap("managerGuild");
  play(0.5);
  engine::director().backKey();
  play(0.5);
  // The first press closed the settings, the second the menu; the guild's own screen must stay.
  EXPECT_FALSE(waits("dismiss"));
  EXPECT_EQ(currentScreen(), "guild");

  // Not while others belong to it.
  manage("join");
  tap("agree");
  ASSERT_TRUE(until([] { return guild().members.size() == 2; }));
  tap("closeApplyPage");
  play(0.5);
  manage("dismiss");
  // With two members no question appears. The menu stays open behind it, which is why "member" is
  // tapped next without manage().
  EXPECT_FALSE(waits("dialog_right"));
  tap("member");
  play(0.5);
  tap(firstRow);
  play(0.5);
  tap("discharge");
  agree();
  ASSERT_TRUE(until([] { return guild().members.size() == 1; }));
  play(0.5);
  look("alone again");
  expectSameGuild();
  tap("closeMemberManager");
  play(0.5);
  manage("dismiss");
  agree();
  arrive("main");
  // The guild has to be gone on both sides, not just from the screen.
  EXPECT_EQ(getGuildId(player), 0);
  EXPECT_EQ(getGuildId(theirs()), 0);
}

TEST_F(GuildRoad, JoinsOthersAndWritesToThem) {
  enterGuild();
  tap("findGuild");
  play(0.5);
  tap("input");
  // The guild's id, the same that getGuildId must give after joining.
  type("2");
  tap("find");
  ASSERT_TRUE(until([] { return waits("join"); }));
  look("found");
  // Whoever has just left a guild reads how long he has to wait.
  Message stored = server->accounts.find("newcomer")->stored;
  // The message refers to the account's own record, so this changes what the server answers. The
  // client is not told and learns of it only by trying to join.
  stored["_left"]["_time"] = static_cast<std::int64_t>(device.now) + 30;
  tap("join");
  EXPECT_TRUE(until([] { return shows(T(LSTR("guildconfig.2.0.0.012"), gethmsCString(3600))); }, 3));
  EXPECT_EQ(getGuildId(player), 0);
  // Takes the waiting time away again, so the same button must now succeed.
  stored.clear("_left");
  tap("join");
  ASSERT_TRUE(until([] { return getGuildId(player) == 2; }));
  play(2);
  EXPECT_EQ(guild().members.size(), 12u);
  // He joined as an ordinary member and has nothing to manage.
  EXPECT_FALSE(waits("managerGuild"));
  EXPECT_EQ(getGuildId(theirs()), 2);
  tap(engine::Point{360, 360});
  play(0.5);
  look("card");
  // The button waits for its time.
  ASSERT_FALSE(waits("chat"));
  reveal("chat");
  tap("chat");
  arrive("main");
  play(0.5);
  // The chat belongs to the hub, so the button leaves the guild and opens it there.
  EXPECT_TRUE(waits("chatBg"));
  look("chat");
}

}  // namespace
}  // namespace qv
