// The guild's raids from its page: officers open them, everybody shares what they bring.
#include "engine/director.h"
#include "net/request.h"
#include "player/account.h"
#include "player/guilds.h"
#include "player/raids.h"
#include "player/stages.h"
#include "road.h"

namespace qv {
namespace {

// Follows a raid from its opening to the sharing of its loot, with the player in different posts
// of an existing guild. enterGuild puts him into guild 2 and gives him the post. The tests then
// change the stored guild through guild() and raid(), reach it by taps, and compare the client's
// raids and vitality with it. The client sees such a change only after asking again, so the pages
// are closed and opened anew.
class GuildRaidsRoad : public Road {
 protected:
  void enterGuild(const char* post) {
    enterHub();
    theirs().record()["_level"] = 60;
    for (int stage = 1; stage < 150; ++stage) setStageStars(theirs(), stage, 3);
    setName(theirs(), "Ludmilla");
    setGuild(theirs(), 2, "Old Road Company");
    enterHub();
    tap("handbook");
    arrive("guild");
    // The post is written once he has been in the guild. Leaving and coming back makes the client
    // read it.
    guild()["_job"] = post;
    leave("main");
    tap("handbook");
    arrive("guild");
  }
  void leave(const char* screen) {
    engine::director().backKey();
    arrive(screen);
  }
  // Gives the stored record itself, not a copy: what a test writes through it is what the server
  // works with.
  Message guild() { return server->accounts.find("newcomer")->stored["_guild"].makeRecord(); }
  // The first raid in the stored list. at(0) throws when there is none, so a raid has to be open
  // before this is called.
  Message raid() { return guild()["_raids"].records().at(0); }
  // Asks for the raids by the button that waits for its time.
  void openRaids() {
    // A page that is still open would show what it knew before. Closing it first makes the tap ask
    // the server again.
    closeRaids();
    if (!find("guildInstance")) reveal("guildInstance");
    tap("guildInstance");
    ASSERT_TRUE(until([] { return find("item_frame").has_value(); }));
    play(0.5);
  }
  void closeRaids() {
    if (find("item_frame")) engine::director().backKey();
    play(0.5);
  }
  static void expectRaid(int id, int progress) {
    const raids::OpenRaid* known = raids::own(player).raid(id);
    // Stops here when the client does not know the raid, before the pointer is used.
    ASSERT_TRUE(known);
    EXPECT_EQ(known->RaidProgress, progress);
  }
  void expectSameVitality() { EXPECT_EQ(guilds::own(player).vitality, guild()["_vitality"].integer()); }
  size_t letters() { return server->accounts.find("newcomer")->stored["_mails"].size(); }
};

TEST_F(GuildRaidsRoad, OfficersOpenARaidAndBeginItAnew) {
  enterGuild("elder");
  openRaids();
  look("raids");
  const int vitality = guilds::own(player).vitality;
  server->mischief.refusal = "operation_not_permit";
  // The same taps twice: first the server refuses, then it agrees. Only after the refusal is the
  // list checked to be still empty, since the second round fills it.
  for (const bool refused : {true, false}) {
    tap("openInstance");
    play(0.5);
    look("question");
    tap("dialog_right");
    play(1);
    if (!refused) continue;
    EXPECT_TRUE(raids::own(player).open.empty());
    expectRefusal("operation_not_permit");
  }
  expectRaid(1, 0);
  // Opening costs the guild vitality, and the client must have subtracted the same as the server.
  EXPECT_LT(guilds::own(player).vitality, vitality);
  expectSameVitality();
  look("opened");

  // Nobody has fought there yet, so there is nothing to begin anew.
  tap("select");
  play(0.5);
  look("menu");
  tap("resetInstance");
  play(0.5);
  EXPECT_FALSE(find("conformOpen"));
  // Some progress is made on the server, as if members had fought. openRaids fetches it, and now
  // the question for a new beginning does appear.
  raid()["_progress"] = 2500;
  openRaids();
  expectRaid(1, 2500);
  tap("select");
  play(0.5);
  tap("resetInstance");
  play(0.5);
  look("anew");
  tap("conformOpen");
  // Waits for the client's progress to fall from 2500 to 0, which shows that the answer has
  // arrived.
  ASSERT_TRUE(until([] { return raids::own(player).raid(1)->RaidProgress == 0; }));
  play(0.5);
  expectSameVitality();

  // What it can bring, its rules, and the way there.
  tap(engine::Point{280, 310});
  play(0.5);
  look("loot");
  engine::director().backKey();
  play(0.5);
  tap("rule");
  play(0.5);
  look("rules");
  engine::director().backKey();
  play(0.5);
  tap("select");
  play(0.5);
  tap(engine::Point{400, 268});
  arrive("stageSelect");
  leave("guild");
  closeRaids();
  EXPECT_FALSE(find("item_frame"));
  EXPECT_EQ(currentScreen(), "guild");
}

TEST_F(GuildRaidsRoad, TheSpoilsAreShared) {
  constexpr int loot = 292;  // the first in the list
  constexpr engine::Point firstMark{501, 303};
  enterGuild("member");
  openRaids();
  tap("goInstance");
  arrive("stageSelect");
  tap("raid_reward");
  ASSERT_TRUE(until([] { return find("alreadyApply") || find("noApply"); }));
  play(0.5);
  // Starts without any queue, so that the one counted below can only come from these taps.
  guild().clear("_queues");
  tap(firstMark);
  tap(firstMark);  // a hasty player
  play(1);
  // Two quick taps leave one queue with his id in it once. The second neither entered him twice
  // nor took him out again.
  ASSERT_EQ(guild()["_queues"].size(), 1u);
  EXPECT_EQ(guild()["_queues"].records().at(0)["_waiting"].integers(),
            std::vector<std::int64_t>{getUserid()});
  look("waiting");
  tap("conform");
  play(1);
  look("queue");
  engine::director().backKey();
  play(0.5);
  engine::director().backKey();
  play(0.5);
  EXPECT_FALSE(find("alreadyApply"));

  // The guild wins a piece, and nobody gives it away within its hour.
  Message piece = raid()["_pool"].add();
  piece["_item"] = loot;
  piece["_since"] = static_cast<std::int64_t>(device.now);
  // Counted before the clock moves, so that a letter sent for this piece is among the new ones.
  const size_t before = letters();
  // 3700 seconds are 100 more than the hour in which an officer may give the piece away.
  device.now += 3700;
  play(1);
  tap("raid_damage");
  play(1);
  look("damage");
  EXPECT_GT(letters(), before);
  tap(engine::Point{40, 40});
  play(0.5);
  leave("guild");
  tap("record");
  play(1);
  look("past spoils");
  // Either the list or the hint in its place will do.
  EXPECT_TRUE(find("recordList") || find("hint1"));
  tap("close");
  play(0.5);

  // As an officer he gives one away himself.
  closeRaids();
  leave("main");
  // Set while he is outside the guild, so that the next entry brings him in as an elder.
  guild()["_job"] = "elder";
  piece = raid()["_pool"].add();
  piece["_item"] = loot;
  // This piece is new and its hour has just begun, so it is still there for him to give.
  piece["_since"] = static_cast<std::int64_t>(device.now);
  tap("handbook");
  arrive("guild");
  tap("managerGuild");
  play(0.5);
  reveal("distribute");
  tap("distribute");
  play(1);
  look("pieces");
  const size_t pieces = raid()["_pool"].size();
  // The same name on the next page: the first tap opened the list of pieces, this one picks a
  // piece and asks who gets it.
  tap("distribute");
  play(0.5);
  look("to whom");
  tap(engine::Point{400, 320});
  play(0.5);
  tap("dialog_right");
  play(1);
  EXPECT_EQ(raid()["_pool"].size(), pieces - 1);
  // The newest entry names the giver, here the player himself.
  EXPECT_EQ(guild()["_handed"].records().back()["_giver"].text(), getName(theirs()));
  look("given");
}

}  // namespace
}  // namespace qv
