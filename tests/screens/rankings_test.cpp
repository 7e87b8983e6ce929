/*
 * Checks that ranking rows, the player's own rank and the summary cards keep within their room,
 * and that names and replies are read as expected. Two helpers build summaries with long names and
 * large numbers, and the fixture's check opens them once per language. Strange names are measured
 * directly against rowSize instead, in one language only. The last two tests need no fixture,
 * since they only call nameOf and readBoard.
 */
#include "core/localstring.h"
#include "screens/rankings/ranklist.h"
#include "screens/rankings/rows.h"
#include "screens/rankings/summaries.h"
#include "screens/roomforwords.h"

namespace qv::ui::rankings {
namespace {

Message playerCard() {
  Message summary = downmsg("user_summary");
  summary.set(Value::record(
      {{"_name", longName}, {"_guild_name", longName}, {"_level", 90}, {"_avatar", 1}, {"_vip", 9}}));
  return summary;
}
Message guildCard() {
  Message summary = downmsg("guild_summary");
  summary.set(
      Value::record({{"_name", longName}, {"_avatar", 9999}, {"_member_cnt", 50}, {"_liveness", 1234567}}));
  summary["_slogan"] =
      "We meet where the old road leaves the wood, and nobody is ever left behind on the way.";
  summary["_president"] = playerCard();
  return summary;
}

TEST_F(RoomForWords, Rankings) {
  for (Kind kind : {Kind::arena, Kind::allHeroes, Kind::stars, Kind::guilds}) {
    check([kind] {
      Board board;
      board.rank = 1234;
      board.former = 2345;
      board.self = playerCard();
      board.value = 123456789;
      const auto scene = std::make_shared<RankList>(2);
      const auto own = ownRank(kind, board);
      own->setPosition(255, 330);
      scene->mainLayer->addChild(own, 9);
      const auto row = make<Node>();
      row->setPosition(255, 240);
      drawRow(row, kind, 1234, {kind == Kind::guilds ? guildCard() : playerCard(), 0, 123456789});
      scene->mainLayer->addChild(row, 9);
      pushScene(scene);
    });
  }
}
TEST_F(RoomForWords, RankingCards) {
  check([] { openWindow<PlayerSummary>(playerCard()); });
  check([] { openWindow<GuildSummary>(1234, guildCard()); });
}

// Whatever others call themselves stays in its place.
TEST_F(RoomForWords, RankingsOfStrangeNames) {
  for (const std::string& name :
       {std::string(100000, 'W'), std::string("<text|title|Markup|1e300>"), std::string("two\nlines\n\n\n\n"),
        std::string("%s%n%d"), std::string("\xff\xfe\x80"),
        std::string("\xd7\xa9\xd7\x9c\xd7\x95\xd7\x9d")}) {
    settle();
    Message summary = playerCard();
    summary["_name"] = name;
    summary["_guild_name"] = name;
    const auto row = make<Node>();
    drawRow(row, Kind::arena, 4, {summary});
    for (const NodePtr& part : row->children()) {
      const Size size = part->contentSize();
      // The right edge is the position plus the part of the scaled width that lies right of the
      // anchor: at x 100, 200 wide, scaled by 0.5 and anchored at 0.5, that is 100 + 200 * 0.5 *
      // 0.5 = 150.
      EXPECT_LE(part->position().x + size.width * part->scaleX() * (1 - part->anchor().x), rowSize.width)
          << name.substr(0, 20);
      EXPECT_LE(size.height * part->scaleY(), rowSize.height) << name.substr(0, 20);
    }
    // The window is taken away before the next name comes, so that windows don't pile up over the
    // loop.
    openWindow<PlayerSummary>(summary)->destroy({}, true);
    Message guild = guildCard();
    guild["_slogan"] = name;
    const auto card = openWindow<GuildSummary>(4, guild);
    EXPECT_GE(card->ui["frame"]->position().y, 0) << name.substr(0, 20);
    card->destroy({}, true);
  }
}

TEST(Rankings, CallThoseWithoutANameGuests) {
  Message summary = playerCard();
  for (const char* none : {"", "NickName"}) {
    summary["_name"] = none;
    EXPECT_EQ(nameOf(summary), LSTR("ACCOUNT.GUEST"));
  }
}

TEST(Rankings, ReadWhatTheServerLeavesOut) {
  const Board none = readBoard(Kind::guilds, downmsg("query_ranklist_reply"));
  EXPECT_EQ(none.rank, -1);
  EXPECT_FALSE(none.guild || none.value);
  EXPECT_TRUE(none.entries.empty());

  // The order is that of the server, whatever the values are.
  Message reply = downmsg("query_ranklist_reply");
  // The 9 comes second, so a sort from high to low would put it in front and fail the last line.
  for (int value : {5, 9}) reply["_ranklist_item"].add()["_param1"] = value;
  const Board two = readBoard(Kind::stars, reply);
  // Stops here on a wrong count, since front() of an empty list is undefined.
  ASSERT_EQ(two.entries.size(), 2u);
  EXPECT_EQ(two.entries.front().value, 5);
}

}  // namespace
}  // namespace qv::ui::rankings
