/*
 * Checks the news that tell a player of levels, privileges and rewards: first the plain functions
 * that choose lines, rows and places, then the windows on a running scene. The function tests feed
 * small made-up tables through provideTable and compare the result with values worked out by hand.
 * The window tests share a fixture that supplies one item and counts the failures told to the
 * host, and they let time pass between taps so that windows can open and close. Tables and the
 * failure handler are shared state, so whoever sets them takes them back at the end.
 */
#include "screens/announce/announce.h"

#include "core/localstring.h"
#include "engine/stage.h"
#include "host/protect.h"
#include "screens/announce/leveluplines.h"
#include "screens/announce/rewardlayout.h"
#include "screens/announce/viprows.h"
#include "support/tables.h"
#include "ui/popwindow.h"

namespace qv::ui {
namespace {

TEST(LevelupLines, TellWhatRoseAndWhatIsOpen) {
  provideTable("PlayerLevel",
               "KN,N,N,N,N,N,AS\nLevel,Exp,Vitality Reward,Max Hero Level,Max Vitality,Chapter,Unlock\n"
               "10,10,20,30,100,,\n11,10,5,30,100,,Midas\n12,10,5,30,110,5,Chapter;PVP;Late\n");
  // ID 7 is left out on purpose: the list ends at the gap, so Late gets no line although level 12
  // names it.
  provideTable(
      "PlayerLevelDisplay",
      "KN,S,T,T\nID,Name,Display,Display2\n1,Vitality Reward,V,\n2,Max Vitality,MV,\n3,Max Hero Level,MH,\n"
      "4,Chapter,C,Chapter %d\n5,PVP,U,Arena\n6,Midas,U,Hand\n8,Late,U,Late\n");
  provideTable("VIP", "KN,N,N\nVIP Level,Recharge,User Vitality Max\n0,0,20\n");
  Player who;
  who.announce = nullptr;
  Message user = downmsg("user");
  user["_vitality"]["_current"] = 90;
  who.setup(user);
  std::string all;
  for (const LevelupLine& line : getUnlockDesc(who, 10, 12)) {
    all += line.title + ":" +
           (line.change ? std::to_string(line.change->pre) + ">" + std::to_string(line.change->now)
                        : line.text) +
           " ";
  }
  // Vitality is 90 after the rise and was 65 before: 90 less the 20 of row 10 and a single 5, so
  // the row of a level that is left counts. The maximum adds the 20 of the VIP table to 100 and
  // 110. The hero level stays at 30 and is not told, nor is Midas, which belongs to the level
  // passed on the way.
  EXPECT_EQ(all, LSTR("ANNOUNCE.TEAM_RATING_") + ":10>12 V:65>90 MV:120>130 C:Chapter 5 U:Arena ");
  clearDataTable();
}

TEST(VipRows, ShowWhatDiffers) {
  provideTable("VIP",
               "KN,N,N,N,B,B\nVIP Level,Recharge,Raids,Hidden,Speed,Late\n1,10,2,1,,\n2,20,5,2,yes,yes\n");
  provideTable(
      "Privilege",
      "KN,S,B,T,T,T\nID,Name,Tutorial Display,Pre Display,Mid Display,Post Display\n"
      "1,Raids,yes,You may,%d,raids\n2,Hidden,,a,b,c\n3,Speed,yes,Fights are,fast,\n5,Late,yes,a,b,c\n");
  // Two rows remain of four: Hidden differs but lacks the tutorial mark, and Late comes after the
  // missing ID 4.
  std::vector<VipRow> rows = vipRows(1, 2);
  ASSERT_EQ(rows.size(), 2u);
  ASSERT_EQ(rows[0].size(), 3u);
  EXPECT_EQ(rows[0][1].text, "5");
  EXPECT_EQ(rows[1][1].text, "fast");
  EXPECT_TRUE(vipRows(2, 2).empty());
  clearDataTable();
}

TEST(RewardLayout, GrowsWithItsRowsAndThenScrolls) {
  using announcement::Reward;
  using announcement::RowAlignment;
  RewardLayout layout = layOutRewards({}, RowAlignment::center, {});
  EXPECT_EQ(layout.areaHeight, 50);
  // Five rows of 35 make 175, more than the 165 at which the visible area stops growing.
  layout = layOutRewards(std::vector<Reward>(5), RowAlignment::center, std::vector<double>(5, 35));
  EXPECT_EQ(layout.contentHeight, 175);
  EXPECT_EQ(layout.areaHeight, 165);
  EXPECT_EQ(layout.points[4], (Point{200, -140}));
  // An explanation pushes what follows it down by its height, and rows may ask for room.
  const std::vector<Reward> mixed = {{.explain = "why"},
                                     {.alignment = RowAlignment::leftSide, .bottomy = 4},
                                     {.offsety = 10},
                                     {.explain = "so"}};
  layout = layOutRewards(mixed, RowAlignment::left, {40, 35, 35, 20});
  // The explanation takes 40 and its own row 35, so the second row hangs at -75. The third adds
  // 35, the 4 asked for below the second and its own 10, which gives -124.
  EXPECT_EQ(layout.points[1], (Point{60, -75}));
  EXPECT_EQ(layout.points[2], (Point{100, -124}));
  EXPECT_EQ(layout.contentHeight, 4 * 35 + 40 + 4 + 10 + 10);
  // Three lines find room below the point from which they hang.
  layout = layOutRewards({{.explain = "so"}}, RowAlignment::left, {66});
  EXPECT_GE(layout.contentHeight, layout.firstRow + 66);
}

// Windows on a running scene, with time that only the test moves.
class AnnounceTest : public engine::StageTest {
 protected:
  AnnounceTest() {
    provideTable("equip",
                 "KN,T,T,N,S\nItem_ID,Name,Category,Quality,Icon\n101,Ring,EQUIP.PARTS,1,UI/ITEM/101.jpg\n");
    host::setFailureHandler([this](const std::string&) { ++failures; });
  }
  ~AnnounceTest() override {
    // The handler holds a pointer to this fixture and must not outlive it.
    host::setFailureHandler({});
    clearDataTable();
  }
  // The button of the newest reward list on an empty or one-row board.
  void tapOk() {
    auto window = getPopWindow("announce");
    ASSERT_TRUE(window);
    Point button = window->ui["ok"]->convertToWorld({64, 24});
    tap(button.x, button.y);
  }

  int failures = 0;
};

TEST_F(AnnounceTest, AListOfRewardsCallsBackOnceWhenItHasClosed) {
  int called = 0;
  announce(announcement::GetProp{.items = {{.id = 101, .amount = 2}}, .callback = [&] { ++called; }});
  pass(0.3);
  tap(20, 20);  // elsewhere
  pass(0.3);
  // A tap beside the button leaves the window open.
  EXPECT_TRUE(getPopWindow("announce"));
  tapOk();
  EXPECT_EQ(called, 0);
  frame(0.05);
  // The window is still there 0.05 seconds after the first tap, so this second one lands on a
  // closing window and must not call back again.
  tapOk();
  pass(0.5);
  EXPECT_EQ(called, 1);
  EXPECT_FALSE(getPopWindow("announce"));
  EXPECT_EQ(failures, 0);
}

TEST_F(AnnounceTest, AWindowThatCannotBeBuiltLeavesNothingBehind) {
  // A reward with neither type nor id cannot be shown. The count of children shows that no
  // half-built node stays on the scene.
  const size_t before = scene->children().size();
  announce(announcement::GetProp{.items = {{.amount = 2}}});
  EXPECT_EQ(failures, 1);
  EXPECT_EQ(scene->children().size(), before);
}

TEST_F(AnnounceTest, NewsWaitForWhomOthersHaveLedAway) {
  // The callback of the first list covers the scene with another, so the second list has to wait
  // until that one is popped.
  announce(announcement::GetProp{.items = {{.id = 101, .amount = 2}},
                                 .callback = [] { engine::director().push(make<engine::Scene>()); }});
  announce(announcement::GetProp{.items = {{.id = 101, .amount = 3}}});
  pass(0.3);
  tapOk();
  pass(0.5);
  EXPECT_FALSE(getPopWindow("announce"));
  engine::director().pop();
  pass(0.3);
  EXPECT_TRUE(getPopWindow("announce"));
}

TEST_F(AnnounceTest, CardsOfHeroesFollowTheList) {
  int called = 0;
  const std::vector<announcement::Reward> heroes = {
      {.type = "Hero", .id = 3, .amount = 30, .displayAmount = 1},
      {.type = "Gold", .amount = 5},
      {.id = 4, .amount = 10}};
  announce(announcement::GetProp{.items = heroes, .callback = [&] { ++called; }});
  pass(0.3);
  tapOk();
  pass(0.5);
  // Each card takes one tap to tell of the soul stones, and one to go.
  for (int card = 1; card <= 2; ++card) {
    ASSERT_TRUE(getPopWindow("popherocard")) << card;
    // The callback waits for the last card, not just for the list.
    EXPECT_EQ(called, 0);
    tap(400, 240);
    pass(1);
    tap(400, 240);
    pass(1);
  }
  EXPECT_FALSE(getPopWindow("popherocard"));
  EXPECT_EQ(called, 1);
}

}  // namespace
}  // namespace qv::ui
