/*
 * Checks how guild raids appear on the campaign map: which raid stages are passed, current or
 * locked, which chapters the map turns to, how long a raid stays open and why it cannot be
 * entered. The fixture gives each test a new player of level 90. The tests then shape that player
 * with stars in the normal campaign and entries in the list of open raids, and compare what the
 * screen functions answer.
 */
#include <gtest/gtest.h>

#include "core/localstring.h"
#include "core/text.h"
#include "net/request.h"
#include "player/account.h"
#include "player/stages.h"
#include "screens/campaign/raidmap.h"
#include "screens/campaign/raidstage.h"

namespace qv::ui {
namespace {

class RaidMapTest : public testing::Test {
 protected:
  RaidMapTest() {
    player.announce = nullptr;
    player.setup(downmsg("user"));
    player.record()["_level"] = 90;
  }
  // The normal campaign has come to that chapter.
  void reach(int chapter) {
    // The loop stops before the first stage of the chapter, so that stage is reached but not yet
    // won.
    const int stage = stageselectres::page(chapter).stage.front().id;
    for (int won = 1; won < stage; ++won) setStageStars(player, won, 3);
  }
  void open(int id, int stage, int progress = 100) {
    raids::own(player).open.push_back({.id = id, .stageId = stage, .RaidProgress = progress});
  }

  Player player;
};

TEST_F(RaidMapTest, ShowsHowFarTheGuildHasCome) {
  using enum MarkState;
  struct Case {
    int current, progress;
    MarkState first, second, third;
  };
  const stageselectres::MapPage page = stageselectres::page(8);
  std::vector<stageselectres::StageMark> keys;
  for (const auto& mark : page.stage) {
    if (mark.isKey()) keys.push_back(mark);
    EXPECT_EQ(canPress(mark, locked, MapMode::guild), mark.isKey());
  }
  // In the middle case the raid stands at 40009, so the first key stage is passed, the second
  // current and the third locked. With 10000 at 40010 the last one is passed as well.
  for (const Case& wanted :
       {Case{40008, 0, current, locked, locked}, Case{40009, 900, passed, current, locked},
        Case{40010, 10000, passed, passed, passed}}) {
    const raids::OpenRaid raid{.id = 2, .stageId = wanted.current, .RaidProgress = wanted.progress};
    EXPECT_EQ(getRaidStageRes(keys[0], &raid).type, wanted.first);
    EXPECT_EQ(getRaidStageRes(keys[1], &raid).type, wanted.second);
    EXPECT_EQ(getRaidStageRes(keys[2], &raid).type, wanted.third);
  }
  EXPECT_EQ(getRaidStageRes(keys[0], nullptr).type, locked);
  // A raid also needs the normal stage to be won: without a star the answer is stage 0, and one
  // star is enough to get 40008.
  EXPECT_EQ(chooseStage(player, keys[0], MapMode::guild).stage, 0);
  setStageStars(player, keys[0].id, 1);
  EXPECT_EQ(chooseStage(player, keys[0], MapMode::guild).stage, 40008);
}

TEST_F(RaidMapTest, TurnsOnlyToChaptersWithRaids) {
  reach(6);
  CampaignMap early(player, MapMode::guild);
  EXPECT_EQ(early.info().chapter, 7);
  EXPECT_EQ(early.arrows(), (CampaignMap::Arrows{false, false}));

  reach(12);
  CampaignMap map(player, MapMode::guild);
  EXPECT_EQ(map.arrows(), (CampaignMap::Arrows{false, true}));
  // The map opens at chapter 7 again, so there is nothing to turn back to, and two turns forward
  // end at 9.
  EXPECT_FALSE(map.doChangeChapter(-1).changed);
  EXPECT_TRUE(map.doChangeChapter(1).changed);
  EXPECT_TRUE(map.doChangeChapter(1).changed);
  EXPECT_EQ(map.info().chapter, 9);
  open(2, 40008);
  map.getGuildInstanceChapter();
  EXPECT_EQ(map.info().chapter, 9);  // earlier raids do not turn the page back
  open(4, 40022);
  map.getGuildInstanceChapter();
  EXPECT_EQ(map.info().chapter, 10);
}

TEST_F(RaidMapTest, TellsHowLongTheRaidIsOpen) {
  constexpr std::int64_t hour = 3600, day = 24 * hour;
  raids::OpenRaid raid{.id = 1, .stageId = 40001, .leftTime = 2};
  const auto after = [&](std::int64_t seconds) { return raidPanelText(&raid, 3, seconds).time; };
  // The time counts down from seven days: after one hour 6 days and 23 hours are left, and after 6
  // days and 23 hours just one hour. After nine days it stays at zero and does not become
  // negative.
  EXPECT_EQ(after(hour), T(LSTR("stageselect.1.10.1.006"), 6, 23));
  EXPECT_EQ(after(6 * day + 23 * hour), T(LSTR("stageselect.1.10.1.007"), 1, 0));
  EXPECT_EQ(after(9 * day), T(LSTR("stageselect.1.10.1.008"), 0, 0));
  EXPECT_EQ(raidPanelText(&raid, 3, 0).entries, T(LSTR("stageselect.1.10.1.005"), 2, 3));
  raid.RaidProgress = raids::wholePercent;
  EXPECT_EQ(after(hour), "");
  EXPECT_FALSE(raidPanelText(nullptr, 3, 0).buttons);
}

TEST_F(RaidMapTest, SaysWhyNobodyCanGo) {
  setName(player, "Ludmilla");
  const raids::OpenRaid raid{.id = 1, .stageId = 40001, .leftTime = 1}, usedUp{.id = 1, .stageId = 40001};
  RaidStage free{.stage = 40001, .state = ""}, own = free, other = free;
  own.challenger.emplace().name = "Ludmilla";
  other.challenger.emplace().name = "Oskar";
  struct Case {
    const raids::OpenRaid& raid;
    const RaidStage& now;
    bool ended;
    int hour;
    const char* refusal;
  };
  // Where several reasons apply, the order decides: the hour comes first, then the used entries,
  // then another challenger, and last that the raid has ended.
  for (const Case& one : {Case{raid, free, false, 8, ""}, Case{raid, own, false, 4, ""},
                          Case{usedUp, other, true, 7, "battleprepare.1.10.1.001"},
                          Case{usedUp, other, true, 8, "stagedetail.1.10.1.001"},
                          Case{raid, other, true, 8, "stagedetail.1.10.1.002"},
                          Case{raid, free, true, 8, "stagedetail.1.10.1.003"}}) {
    EXPECT_EQ(raidRefusal(player, &one.raid, one.now, one.ended, one.hour),
              *one.refusal ? T(LSTR(one.refusal)) : "");
  }
}

}  // namespace
}  // namespace qv::ui
