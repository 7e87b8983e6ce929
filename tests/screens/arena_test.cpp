/*
 * Covers the arena: its screens filled with long names and large numbers, its reaction to messages
 * that come unasked, and the rules behind its button and its texts. Small helpers build the
 * server's messages, and the first tests hand the screens made from them to the check of their
 * fixture. The tests of messages push an arena, let it settle, deliver a message and settle again
 * before they look. The rules at the end need no scene: they get their tables, times and records
 * directly.
 */
#include "screens/arena/arena.h"

#include "core/time.h"
#include "screens/arena/boards.h"
#include "screens/arena/ladder.h"
#include "screens/arena/opponentcard.h"
#include "screens/result/replayresult.h"
#include "screens/roomforwords.h"
#include "support/tables.h"

namespace qv::ui {
namespace {

// --- the words ---

void describe(Message summary) {
  // Messages are passed by value here, yet what is written reaches the record of the caller. The
  // helpers below rely on that.
  summary["_name"] = longName;
  summary["_level"] = 90;
  summary["_avatar"] = 1;
  summary["_vip"] = 9;
  summary["_guild_name"] = longName;
}
void addHeroes(Field heroes) {
  for (int tid = 1; tid <= 5; ++tid)
    heroes.add().set(Value::record({{"_tid", tid}, {"_level", 90}, {"_rank", 12}, {"_stars", 5}}));
}
void describeOpponent(Message opponent) {
  opponent["_rank"] = 2222;
  opponent["_gs"] = 123456;
  opponent["_win_cnt"] = 99999;
  describe(opponent["_summary"].makeRecord());
  addHeroes(opponent["_heros"]);
}
Message panelOf(int fights) {
  Message panel = downmsg("ladder_panel");
  panel["_rank"] = 2222;
  panel["_gs"] = 123456;
  panel["_left_count"] = fights;
  // Five seconds ago is well within the cool-down, which the rules below show to last 600 seconds.
  panel["_last_bt_time"] = getServerTime() - 5;
  panel["_lineup"] = std::vector<std::int64_t>{1, 2, 3, 4, 5};
  for (int i = 0; i < 3; ++i) describeOpponent(panel["_oppos"].add());
  return panel;
}

TEST_F(RoomForWords, Arena) {
  // None left and some left are different states of the panel, so both are laid out.
  for (int fights : {0, 5}) {
    check([fights] { pushScene(std::make_shared<Arena>(panelOf(fights))); });
  }
}
TEST_F(RoomForWords, ArenaOpponent) {
  check([] {
    Message opponent = downmsg("ladder_opponent");
    describeOpponent(opponent);
    showHeroInfo(opponent);
  });
}
TEST_F(RoomForWords, ArenaBoards) {
  check([] { openWindow<RulesBoard>(9); });
  check([] {
    Message rank = downmsg("ladder_rank");
    describe(rank["_summary"].makeRecord());
    openWindow<RankBoard>(std::vector<Message>(12, rank));
  });
  check([] {
    Message record = downmsg("ladder_record");
    describe(record["_summary"].makeRecord());
    record["_deta_rank"] = -2222;
    record["_replay_id"] = 1;
    openWindow<RecordBoard>(std::vector<Message>(3, record));
  });
}
TEST_F(RoomForWords, EndOfAReplay) {
  check([] {
    Message record = downmsg("battle_record");
    record["_username"] = longName;
    record["_oppo_name"] = longName;
    for (const FieldName level : FieldNames{"_level", "_oppo_level"}) record[level] = 90;
    for (const FieldName heroes : FieldNames{"_self_heroes", "_oppo_heroes"}) addHeroes(record[heroes]);
    openWindow<ReplayResult>(record);
  });
}

// --- the notice of an attack ---

TEST_F(RoomForWords, ArenaTellsOfAttacks) {
  const auto arena = std::make_shared<Arena>(panelOf(5));
  pushScene(arena);
  settle();
  // The tag must start hidden, or its being visible later would prove nothing.
  EXPECT_FALSE(arena->ui["recordTag"]->visible());
  receive([](Message& message) { message["_notify_msg"]["_ladder_notify"]["_is_attacked"] = 1; });
  settle();
  EXPECT_TRUE(arena->ui["recordTag"]->visible());
}

// Ranks that nobody asked for are the arena's to show.
TEST_F(RoomForWords, ArenaShowsTheRanksThatItIsTold) {
  const auto arena = std::make_shared<Arena>(panelOf(5));
  pushScene(arena);
  settle();
  receive([](Message& message) {
    describe(message["_ladder_reply"]["_query_rankborad"]["_rank_list"].add()["_summary"].makeRecord());
  });
  settle();
  EXPECT_TRUE(arena->scene->childByName("rank1"));
}

// --- the rules ---

TEST(ArenaRules, TheButtonOffersWhatIsOfUse) {
  using Kind = arena::Offer::Kind;
  provideTable("VIP", "KN,N,N,B\nVIP Level,Recharge,PVP Buy,PVP CD Reset\n0,0,1,false\n1,10,2,true\n");
  provideTable("GradientPrice", "KN,N\nTimes,PVP Buy\n1,50\n2,70\n");
  constexpr std::int64_t now = 10000;
  struct Case {
    int recharge, fights, purchases;
    std::int64_t since;
    Kind kind;
    int price;
  };
  // Without recharge a player may buy once and cannot clear the cool-down; with 10 he may buy
  // twice and can. Lacking fights counts before waiting: after 599 seconds with no fights and one
  // purchase made, the second is offered for 70. Once the purchases are used up, the button falls
  // back to the opponents.
  for (const Case& one :
       {Case{0, 3, 0, 599, Kind::opponents, 0},  // must wait
        Case{10, 3, 0, 599, Kind::clearCoolDown, 50}, Case{10, 3, 0, 600, Kind::opponents, 0},
        Case{10, 0, 1, 599, Kind::fights, 70}, Case{10, 0, 2, 599, Kind::opponents, 0},
        Case{0, 0, 0, 600, Kind::fights, 50}, Case{0, 0, 1, 600, Kind::opponents, 0}}) {
    Player player;
    player.setup(downmsg("user"));
    player.setRechargeSum(one.recharge);
    // The time is passed in as a fixed number, so the border between 599 and 600 seconds does not
    // depend on a clock.
    const arena::Offer offer = arena::offerOf(player, {one.fights, one.purchases, now - one.since}, now);
    EXPECT_EQ(offer.kind, one.kind) << one.recharge << " " << one.fights << " " << one.since;
    EXPECT_EQ(offer.price, one.price);
  }
  clearDataTable();
}

TEST(ArenaRules, RobotsHaveWonInTheirOwnWay) {
  Message robot = downmsg("ladder_opponent");
  robot["_win_cnt"] = 7;
  EXPECT_EQ(ladder::winsOf(robot), 7);
  robot["_is_robot"] = 1;
  robot["_summary"]["_level"] = 10;
  EXPECT_EQ(ladder::winsOf(robot), 10) << "without a name";
  robot["_summary"]["_name"] = "Ab";
  // The level plus the mean of the two letters, rounded down: 10 + 163 / 2 = 91. The count in the
  // message no longer matters.
  EXPECT_EQ(ladder::winsOf(robot), 10 + (65 + 98) / 2);
}

TEST(ArenaRules, TellHowLongAgoAFightWas) {
  for (const auto& [seconds, number] : {std::pair{45, "45"}, {3599, "59"}, {3600, "1"}, {86399, "23"}}) {
    // Only the number is looked for, since the words around it depend on the language. Units are
    // rounded down: 3599 seconds are 59 minutes and 86399 are 23 hours.
    EXPECT_NE(ladder::ageOf(seconds).find(number), std::string::npos) << seconds;
  }
  // From one day on, the text no longer changes with the age.
  EXPECT_EQ(ladder::ageOf(86400), ladder::ageOf(3 * 86400));
}

}  // namespace
}  // namespace qv::ui
