/*
 * Drives the windows for choosing items and heroes with simulated touches, and checks the lists,
 * times, locks and dialog texts that go with them. The fixture pushes one scene and moves time on
 * by hand, so a window opens, reacts or closes only as frames() is called. Touches use fixed
 * screen positions, and the tests know from the order of the offered entries what lies there.
 */
#include <gtest/gtest.h>

#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "net/request.h"
#include "screens/choosers/avatarlist.h"
#include "screens/choosers/herochooser.h"
#include "support/tables.h"
#include "ui/handydialog.h"
#include "ui/viplock.h"

namespace qv::ui {
namespace {

class ChooserTest : public testing::Test {
 protected:
  void SetUp() override {
    provideTable("equip",
                 "KN,T,T,N,S\nItem_ID,Name,Category,Quality,Icon\n101,Ring,EQUIP.PARTS,1,UI/ITEM/101.jpg\n");
    player.announce = nullptr;
    player.setup(downmsg("user"));
    for (int tid : {2, 3, 4}) player.addHero(tid);
    player.getHero(3)->data["_level"] = 40;
    pushScene(scene);
    frames(1);
  }
  void TearDown() override { clearDataTable(); }
  void frames(int count) {
    for (int i = 0; i < count; ++i) {
      // The director and the scene are both moved on by a sixtieth of a second, so 60 frames make
      // one second.
      engine::director().step(1.0 / 60);
      scene->update(1.0 / 60);
    }
  }
  void touch(engine::TouchPhase phase, double x, double y) { engine::director().touch({phase, {x, y}}); }
  void tap(double x, double y) {
    touch(engine::TouchPhase::Began, x, y);
    touch(engine::TouchPhase::Ended, x, y);
    frames(1);
  }

  std::shared_ptr<BaseScene> scene = std::make_shared<BaseScene>("choosers");
};

TEST_F(ChooserTest, AnItemIsChosenByATapAndNotByADrag) {
  std::vector<int> chosen;
  ItemChoice choice{.itemList = std::vector<ItemAmount>(42, {101, 1}),
                    .callback = [&](ItemAmount item) { chosen.push_back(item.amount); }};
  // The seventh item alone has the amount 7, so the number handed to the callback tells which
  // place was tapped.
  choice.itemList[6].amount = 7;
  makeWindow<ItemChooser>(choice)->popWindow();
  frames(8);
  using enum engine::TouchPhase;
  // The finger moves 22 away and comes back to where it began. Start and end are equal, so the
  // movement between them must be what prevents the choice.
  touch(Began, 297, 278);
  touch(Moved, 297, 300);
  touch(Ended, 297, 278);
  frames(1);
  EXPECT_TRUE(chosen.empty());
  frames(60);
  // The drag has left the window open. It is removed by hand, so that the last check speaks of the
  // second window alone.
  getPopWindow("heroselect")->destroy({}, true);

  makeWindow<ItemChooser>(choice)->popWindow();
  frames(8);
  tap(297, 278);  // the second of the second row
  EXPECT_EQ(chosen, (std::vector<int>{7}));
  EXPECT_FALSE(getPopWindow("heroselect"));
}

TEST_F(ChooserTest, UpdateHandlersKeepCount) {
  int count = 0;
  // The counter seen belongs to the handler itself. If the scene called a new copy each time,
  // count would never get past 1.
  scene->registerUpdateHandler("count", [&, seen = 0](double) mutable { count = ++seen; });
  frames(5);
  EXPECT_GE(count, 3);
}

TEST_F(ChooserTest, BusyHeroesStayWhereTheyAre) {
  player.getHero(3)->setState("hire");
  int chosen = 0;
  HeroChoice choice{.noShowList = {2}, .withState = true, .callback = [&](int hero) { chosen = hero; }};
  makeWindow<HeroChooser>(choice)->popWindow();
  frames(3);
  // Hero 2 is hidden, so the first place belongs to hero 3, who is busy: the tap chooses nothing
  // and the window stays. The next place holds hero 4.
  tap(200, 370);
  EXPECT_EQ(chosen, 0);
  EXPECT_TRUE(getPopWindow("heroselect"));
  tap(300, 370);
  EXPECT_EQ(chosen, 4);
}

TEST(HeroChoice, ListsWhatIsOfferedLessWhatIsHidden) {
  Player nobody;
  std::string all;
  // A given list is used even for a player without heroes, and it keeps its order: 5, 9, 7 without
  // 9 gives 57.
  for (const OfferedHero& hero : heroesToChoose({.heroList = {{{5}, {9}, {7}}}, .noShowList = {9}}, nobody))
    all += std::to_string(hero.id);
  EXPECT_EQ(all, "57");
  // 30 hours are shown as one full day, 20 hours as hours, and an end that has passed as 0 hours.
  EXPECT_EQ(splitTimeLeft(30 * 3600, 0), T(LSTR("TIME.DAY"), 1));
  EXPECT_EQ(splitTimeLeft(20 * 3600, 0), T(LSTR("TIME.HOUR"), 20));
  EXPECT_EQ(splitTimeLeft(0, 500), T(LSTR("TIME.HOUR"), 0));
}

TEST_F(ChooserTest, AvatarsAreOfferedInGroups) {
  provideTable(
      "Avatar",
      "KN,S,S,N,N,S\nAvatar ID,Picture,Requirement Type,Requirement ID,Requirement Target,Act Type\n"
      "0,a,PlayerLevel,,1000,\n1,b,,,,\n2,c,HeroRank,2,7,\n3,d,HeroRank,3,7,\n100,x,,,,\n101,e,PlayerLevel,,"
      "1,\n"
      "102,f,HaveItem,101,1,\n103,g,,,,\n104,h,,,,\n105,i,,,,\n106,j,,,,\n200,k,PlayerLevel,,99,WorldCup\n");
  player.record()["_level"] = 5;
  player.getHero(3)->data["_rank"] = 7;
  std::vector<AvatarGroup> groups = avatarGroups(player);
  ASSERT_EQ(groups.size(), 3u);
  const auto read = [&](int at) {
    std::string all;
    for (const AvatarEntry& entry : groups[at].entries) all += entry.res;
    return all;
  };
  // Avatars whose requirement is not met, such as a at level 1000 or c for hero 2, are left out.
  // So is x, although it requires nothing. Avatar d is earned through the rank of hero 3 and
  // stands in the second group.
  EXPECT_EQ(read(0), "beghij");
  EXPECT_EQ(read(1), "d");
  EXPECT_EQ(read(2), "");
  // The heights add up from group to group: 260, then 130 more, and the empty third group still
  // adds 40.
  EXPECT_EQ(groups[1].preHeight, 40 + 180 + 40);
  EXPECT_EQ(groups[2].preHeight, 260 + 130);
  EXPECT_EQ(groups[2].endHeight, 390 + 40);
}

TEST_F(ChooserTest, ALockGoesWithTheVipLevelThatOpensIt) {
  provideTable("VIP", "KN,N,B\nVIP Level,Recharge,Raid Ten Function\n0,0,\n1,60,\n2,300,yes\n");
  const auto button = make<Node>();
  scene->mainLayer->addChild(button);
  addVipLock(button, "Raid Ten Function");
  ASSERT_EQ(button->children().size(), 1u);
  const NodePtr lock = button->children().front();
  frames(60);
  EXPECT_TRUE(lock->visible());
  // A recharge sum of 300 reaches VIP level 2, the first with the function. The lock notices this
  // by itself while the frames run, without being added again.
  player.record()["_recharge_sum"] = 300;
  frames(60);
  EXPECT_FALSE(lock->visible());
}

TEST(HandyDialogs, SayWhatIsMissing) {
  const std::string ask = LSTR("DIALOG.PLEASE_UPGRADE_YOUR_VIP_LEVEL_TO_GET_MORE_TIMES");
  EXPECT_EQ(handyText(HandyDialog::needHighervip, {.wholeText = "All"}), "All");
  EXPECT_EQ(handyText(HandyDialog::needHighervip, {.name = "Sweep"}), ask);
  // The sentence about the times appears when both a name and a number are given. A name alone
  // leaves just the request to upgrade.
  EXPECT_EQ(handyText(HandyDialog::needHighervip, {.name = "Sweep", .number = 3}),
            T(LSTR("DIALOG._S_D_TIMES_TODAY\\N"), "Sweep", 3) + ask);
  EXPECT_EQ(handyText(HandyDialog::toRecharge, {.explaination = "Why"}), "Why");
}

}  // namespace
}  // namespace qv::ui
