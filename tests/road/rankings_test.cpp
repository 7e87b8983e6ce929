// The rankings: from the hub through the kinds, with the player's own place, a refusal on the way, and the
// cards of those who stand there.
#include "road.h"
#include "ui/popwindow.h"

namespace qv {
namespace {

class RankingsRoad : public Road {
 protected:
  void enterRankings(int level) {
    enterHub();
    theirs().record()["_level"] = level;
    enterHub();
    drag({700, 200}, {100, 200});
    drag({700, 200}, {100, 200});
    play(1);
    tap("ranklist");
    arrive("ranklist");
    ASSERT_TRUE(until([] { return find("rank1").has_value(); }));
  }
  // A kind, or a group, by its place in the tree.
  void choose(const char* name) {
    tap(name);
    play(1.5);
    look(name);
  }
  // Opens the card of the first, and closes it by a tap beside it.
  void meetTheFirst(const char* card) {
    tap("rank1");
    tap("rank1");
    ASSERT_TRUE(until([&] { return ui::getPopWindow(card) != nullptr; }, 3)) << card;
    play(0.5);
    look(card);
    tap(engine::Point{10, 200});
    play(0.5);
    EXPECT_FALSE(ui::getPopWindow(card));
    EXPECT_EQ(currentScreen(), "ranklist");
  }
};

TEST_F(RankingsRoad, LeadsThroughTheKinds) {
  enterRankings(30);
  // The player has climbed since he last looked, a day ago.
  server->accounts.find("newcomer")->stored["_arena"]["_rank"] = 3;
  device.now += 86400;
  enterRankings(30);
  EXPECT_TRUE(find("ownRank"));
  meetTheFirst("opponentcard");
  // Rows pass below the own rank, and cannot be tapped there.
  drag({500, 100}, {500, 190});
  play(2);
  tap("ownRank");
  play(1);
  look("scrolled");
  EXPECT_FALSE(ui::getPopWindow("opponentcard"));
  choose("RANKLIST.ARENADAY");
  EXPECT_FALSE(find("ownRank"));
  choose("RANKLIST.ARENAREALTIME");
  EXPECT_TRUE(find("ownRank"));
  EXPECT_TRUE(find("change"));
  choose("RANKLIST.FIGHTVALUE");
  EXPECT_FALSE(find("RANKLIST.ARENADAY"));
  meetTheFirst("usersummary");
  choose("RANKLIST.HEROSTAR");

  // A refusal leaves the list as it is, and the same tap works again.
  server->mischief.refusal = "operation_not_permit";
  choose("RANKLIST.GUILD");
  expectRefusal("operation_not_permit");
  EXPECT_TRUE(find("RANKLIST.HEROSTAR")) << "its group is open again";
  choose("RANKLIST.LITTLETEAMFIGHTVALUE");
  EXPECT_TRUE(find("rank1"));
  choose("RANKLIST.GUILD");
  EXPECT_TRUE(find("rank5"));
  meetTheFirst("usersummary");
  tap("back");
  arrive("main");
}

TEST_F(RankingsRoad, ShowsTheLadderToThoseWhoMayNotFightThere) {
  enterRankings(1);
  EXPECT_FALSE(find("ownRank"));
  meetTheFirst("opponentcard");
}

}  // namespace
}  // namespace qv
