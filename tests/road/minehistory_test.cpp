// What others do to the player's treasures, as he reads it.
#include "core/localstring.h"
#include "engine/director.h"
#include "net/game.h"
#include "player/excavation.h"
#include "player/herostates.h"
#include "practice/defenders.h"
#include "practice/guilds.h"
#include "road.h"
#include "screens/mines/minerequests.h"
#include "ui/openscreen.h"
#include "view/sound.h"

namespace qv {
namespace {

// Prepares a player who has been digging in two places, so that others have had time to attack
// him. enterMines() writes the treasures, heroes and garrisons straight into the server's account
// and then enters the hub again, because the game sees such changes on entering. The tests go on
// from there through the history, the chat of the guild or a mate's treasure, and check both the
// game's side and the server's. Whoever changes the account after enterMines() has to call
// enterHub() once more.
class MineHistoryRoad : public Road {
 protected:
  // Has held two treasures for hours: one with strong heroes, one with a weak one.
  void enterMines(int earlierAttacks = 0) {
    enterHub();
    Player& miner = theirs();
    miner.record()["_level"] = 60;
    for (int tid = 1; tid <= 6; ++tid) {
      if (!miner.getHero(tid)) miner.addHero(tid);
      // Refers to the hero's own record, so what is written here reaches the account. With a
      // copy() the levels would be lost.
      Message hero = miner.getHero(tid)->data;
      // Heroes 1 to 5 become strong and hero 6 stays at the bottom, so that the first garrison can
      // hold and the second falls.
      hero["_level"] = tid == 6 ? 1 : 80;
      hero["_rank"] = tid == 6 ? 1 : 10;
      hero["_stars"] = tid == 6 ? 1 : 5;
    }
    Message excavation = server->accounts.find("newcomer")->stored["_excavation"].makeRecord();
    for (int id : {1, 2}) {
      Message mine = excavation["_mines"].add();
      mine["_id"] = id;
      mine["_kind"] = 1;
      mine["_own"] = true;
      // Two hours back, 7200 seconds before the server's present.
      mine["_since"] = miner.now() - 2 * 3600;
      mine["_garrison"] = id == 1 ? std::vector<std::int64_t>{1, 2, 3, 4, 5} : std::vector<std::int64_t>{6};
    }
    excavation["_count"] = 2;
    // These are blank records without "_record", which tells them from attacks that were really
    // fought.
    for (int attack = 0; attack < earlierAttacks; ++attack) excavation["_attacks"].add();
    // The garrisons above name the heroes, but their own state has to say that they are mining,
    // too.
    sendHeroesMining(miner, {1, 2, 3, 4, 5, 6});
    enterHub();
  }
};

TEST_F(MineHistoryRoad, TellsOfAttacksAndPaysForADefenceOnce) {
  enterMines();
  ui::openMines({});
  ASSERT_TRUE(until([] { return checkUnreadExcavateHistory(player); }));
  play(1);
  ui::openScreen("excavatehistory");
  // Opened twice in a row on purpose: the screen has to cope with a second call before the first
  // is answered.
  ui::openScreen("excavatehistory");
  ASSERT_TRUE(until([&] { return find("check2").has_value(); }));
  look("history");
  EXPECT_TRUE(checkUnreadExcavateHistory(player)) << "vitality waits";
  const std::string held = find("vit1") ? "1" : "2";
  // Two truth values that differ mean that exactly one button is there. If "vit1" is found, held
  // is "1" and "vit2" must be missing.
  EXPECT_NE(find("vit1").has_value(), find("vit2").has_value()) << "one was held, and one was lost";

  const int before = player.getVitality();
  tap("vit" + held);
  // The second tap comes before the answer and must not pay again: 2 more vitality, not 4, in the
  // game and on the server alike.
  tap("vit" + held);
  play(1);
  look("reward");
  EXPECT_EQ(player.getVitality(), before + 2);
  EXPECT_EQ(theirs().getVitality(), before + 2);
  // The reward was the last thing waiting, so taking it clears the mark that was still set above.
  EXPECT_FALSE(checkUnreadExcavateHistory(player));
  waitAndTap("ok");
  play(1);
  engine::director().backKey();
  play(1);
  // Opened afresh, so that the missing button comes from the data and not from a window that
  // merely hid it.
  ui::openScreen("excavatehistory");
  ASSERT_TRUE(until([&] { return find("check2").has_value(); }));
  EXPECT_FALSE(find("vit" + held));

  tap("check" + held);
  waitAndTap("replay1");
  look("report");
  arrive("battle");
  look("replay");
  EXPECT_TRUE(shows(LSTR("ACCOUNT.GUEST")));
  engine::director().backKey();
  play(1);
  tap(engine::Point{255, 265});  // leaves in the pause menu
  play(1);
  // After the replay the music of the map has to be back in place of that of the battle.
  EXPECT_EQ(audioParam().music, getSoundPath(music("map")));
}

TEST_F(MineHistoryRoad, RemembersTheLatestAttacks) {
  enterMines(40);
  const std::vector<Message> attacks =
      server->accounts.find("newcomer")->stored["_excavation"]["_attacks"].records();
  // 40 blank records and whatever was fought since are cut to 30, so at least ten have gone. The
  // last one has a "_record", which shows that the oldest go and new ones are added at the end.
  ASSERT_EQ(attacks.size(), 30u);
  EXPECT_TRUE(attacks.back().has("_record"));
}

// From the treasure to the chat of the guild, where the invitation leads back to the treasure.
TEST_F(MineHistoryRoad, AsksTheGuildForHelp) {
  enterMines();
  server->accounts.find("newcomer")->stored["_excavation"]["_mines"].records().front()["_kind"] = 3;
  theirs().record()["_user_guild"]["_id"] = 1;
  // Kind and guild were changed on the server, so the hub is entered again before the mines are
  // opened.
  enterHub();
  ui::openMines({});
  arrive("excavatemap");
  ui::openScreen("excavateinvite", Value::record({{"id", 1}}));
  waitAndTap("edit_frame");
  type("At once, <please>!");
  look("invite");
  tap("ok_button");
  // A second tap must not send a second invitation. With the answer from the guild there are two
  // lines in the chat, and a repeated one would make it three.
  tap("ok_button");
  ASSERT_TRUE(until([&] { return !find("ok_button"); }));
  look("invited");
  const auto& lines = server->accounts.chat.linesOf("guild_channel", 1);
  ASSERT_EQ(lines.size(), 2u) << "and somebody has answered";
  const std::string content = lines.front().message["_content"].text();
  EXPECT_NE(content.find("><><link|excavate|3><>"), std::string::npos) << content;
  // Links in the content are written with angle brackets, so those the player types must not get
  // through as they are.
  EXPECT_EQ(content.find("<please>"), std::string::npos) << content;
  ui::openScreen("chat");
  play(1);
  tap("tabUnion");
  play(3);
  look("read");
}

// A mate asks in the chat of the guild, and the player sends heroes to his treasure.
TEST_F(MineHistoryRoad, DefendsTheTreasureOfAMate) {
  enterMines();
  theirs().record()["_user_guild"]["_id"] = 1;
  // The heroes have to be free before they can be sent elsewhere, and with his own mines cleared
  // below, the mate's treasure is the first in the player's list.
  releaseHeroes(theirs(), {1, 2, 3, 4, 5, 6});
  Message excavation = server->accounts.find("newcomer")->stored["_excavation"].record();
  excavation.clear("_mines");
  enterHub();
  std::mt19937_64 dice(3);
  practice::Visit visit(*server->accounts.find("newcomer"), server->accounts, dice);
  const practice::Robot mate = practice::membersOf(visit).front();
  const auto call = practice::callForHelp(visit, mate);
  // There may be no call at all, and its id is needed from here on.
  ASSERT_TRUE(call);
  ui::openDefence({}, (*call)["_id"].integer(), mate.uid);
  arrive("excavatemap");
  look("defend");
  const std::int64_t id = (*call)["_id"].integer();
  // With skipWindow the choice of heroes opens at once, and the player's own id as the team makes
  // it his garrison that is being set up.
  ui::openScreen("excavateteam",
                 Value::record({{"excavateId", id}, {"teamId", getUserid()}, {"skipWindow", true}}));
  arrive("battlePrepare");
  tap("hero1");
  tap("hero2");
  play(1);
  look("team");
  tap("go");
  arrive("excavatemap");
  look("sent");
  // Two teams: that of the mate and the one just sent.
  EXPECT_EQ(excavation::getData(player).at(0)["_team"].size(), 2u);
  EXPECT_EQ(theirs().getHero(1)->state(), "mining");
}

}  // namespace
}  // namespace qv
