/*
 * Checks how the campaign map turns won stages and the team level into markers, refusals and
 * pages. The fixture owns its player; win and setLevel change his record, and stateOf finds a
 * stage's marker through the chapter given in the data table. The tests go from the layout of the
 * pages to single markers, to choosing a stage and to turning the pages of a CampaignMap. Swipes
 * come last and need no player.
 */
#include <gtest/gtest.h>

#include <set>

#include "core/datatable.h"
#include "net/request.h"
#include "player/stages.h"
#include "screens/campaign/campaignmap.h"

namespace qv::ui {
namespace {

class CampaignMapTest : public testing::Test {
 protected:
  CampaignMapTest() {
    player.announce = nullptr;
    player.setup(downmsg("user"));
    setLevel(1);
  }
  void setLevel(int level) { player.record()["_level"] = level; }
  void win(int first, int last, int stars = 3) {
    for (int stage = first; stage <= last; ++stage) setStageStars(player, stage, stars);
  }
  MarkState stateOf(int stage, MapMode mode) {
    const int chapter = lookupDataTable("Stage", "Chapter ID", stage).integer();
    const stageselectres::MapPage page = stageselectres::page(chapter);
    for (const auto& mark : page.stage) {
      if (mark.id == stage) return getStageRes(player, mark, page.tag, mode).type;
    }
    // ADD_FAILURE records the failure and goes on, so a value must still be returned.
    ADD_FAILURE() << "no marker for stage " << stage;
    return MarkState::locked;
  }

  Player player;
};

TEST_F(CampaignMapTest, HasAPlaceForEveryStage) {
  // The numbers run on across chapters without a gap. Elite numbers start at 10001 and belong to
  // key stages only; raid numbers start at 40001 and belong to the key stages from chapter 7 on.
  // The counters go up inside the checks, so one missing marker also upsets those after it.
  int stage = 0, elite = 10000, raid = 40000;
  for (int chapter = 1; chapter <= stageselectres::lastPage; ++chapter) {
    for (const stageselectres::StageMark& mark : stageselectres::page(chapter).stage) {
      EXPECT_EQ(mark.id, ++stage);
      EXPECT_EQ(mark.isKey(), lookupDataTable("Stage", "Key Stage", stage).flag()) << stage;
      if (mark.isKey()) {
        EXPECT_EQ(mark.eid, ++elite);
        EXPECT_EQ(mark.guildInstanceId, chapter >= 7 ? ++raid : 0);
      }
      Rect inside = stageselectres::window;
      // Leaves 45 free at each side, 60 at the low end of y and 80 at the high end.
      inside = {inside.x + 45, inside.y + 60, inside.width - 90, inside.height - 140};
      EXPECT_TRUE(inside.contains(mark.pos)) << stage;
    }
  }
  EXPECT_EQ(stage, 268);
  EXPECT_EQ(elite, 10096);
  EXPECT_EQ(raid, 40055);
  EXPECT_TRUE(stageselectres::page(102).stage.empty());
  EXPECT_EQ(stageselectres::page(102).bg.res, stageselectres::page(1).bg.res);
  // The second meeting with the man with the axe shows the first one.
  EXPECT_EQ(stageselectres::getStageIcon(10008), stageselectres::keyStagePicture(7));
  EXPECT_EQ(stageselectres::getStageIcon(5), stageselectres::keyStagePicture(5));
}

TEST_F(CampaignMapTest, OpensStageAfterStage) {
  EXPECT_EQ(stateOf(1, MapMode::normal), MarkState::current);
  EXPECT_EQ(stateOf(2, MapMode::normal), MarkState::locked);
  win(1, 6);
  EXPECT_EQ(stateOf(6, MapMode::normal), MarkState::passed);
  EXPECT_EQ(stateOf(7, MapMode::normal), MarkState::current);
  EXPECT_EQ(stateOf(8, MapMode::normal), MarkState::locked);

  const auto marks = stageselectres::page(1).stage;
  // Marks count from 0, so marks[4] is stage 5. Stages 4 and 5 are both passed, yet only 4 can be
  // entered again.
  EXPECT_FALSE(canPress(marks[4], MarkState::passed, MapMode::normal));
  EXPECT_TRUE(canPress(marks[3], MarkState::passed, MapMode::normal));
  EXPECT_FALSE(canPress(marks[7], MarkState::locked, MapMode::normal));
  // Whoever taps where nothing opens hears why, and hears the right thing.
  const std::string beaten = whyClosed(player, marks[4], MarkState::passed, MapMode::normal);
  const std::string locked = whyClosed(player, marks[7], MarkState::locked, MapMode::normal);
  const std::string noElite = whyClosed(player, marks[4], MarkState::locked, MapMode::elite);
  // Four different strings, the empty one among them, mean that each of the three answers has
  // words and no two are alike.
  EXPECT_EQ((std::set{beaten, locked, noElite, std::string()}.size()), 4u);
}

TEST_F(CampaignMapTest, AnEliteStageNeedsItsNormalTwin) {
  const stageselectres::StageMark first = stageselectres::page(1).stage.front();
  // The marker already says current although the choice is refused, so the marker alone does not
  // tell whether the stage can be fought. A normal win with a single star is enough to lift the
  // refusal.
  EXPECT_EQ(stateOf(1, MapMode::elite), MarkState::current);
  EXPECT_FALSE(chooseStage(player, first, MapMode::elite).refusal.empty());
  win(1, 1, 1);
  EXPECT_EQ(chooseStage(player, first, MapMode::elite).stage, 10001);
  EXPECT_EQ(chooseStage(player, first, MapMode::normal).stage, 1);
  EXPECT_EQ(stateOf(2, MapMode::elite), MarkState::locked);  // has no twin
}

TEST_F(CampaignMapTest, MovesOnToANewChapterWhenTheLevelAllows) {
  CampaignMap map(player);
  EXPECT_EQ(map.arrows(), (CampaignMap::Arrows{false, false}));
  win(1, 18);
  EXPECT_FALSE(map.refresh());
  EXPECT_EQ(map.info().chapter, 1);
  // The arrow shows before the level allows the step; pressing it then changes nothing and reports
  // the level needed, 11.
  EXPECT_EQ(map.arrows(), (CampaignMap::Arrows{false, true}));
  const CampaignMap::Step step = map.doChangeChapter(1);
  EXPECT_FALSE(step.changed);
  EXPECT_EQ(step.unlockLevel, 11);

  setLevel(11);
  EXPECT_TRUE(map.doChangeChapter(1).changed);
  EXPECT_EQ(map.arrows(), (CampaignMap::Arrows{true, false}));
  EXPECT_FALSE(map.doChangeChapter(1).changed);

  setLevel(30);
  win(19, 39);
  // refresh moves to the newest open chapter and returns whether it moved. The elite map keeps a
  // chapter of its own, still 1 here.
  EXPECT_TRUE(map.refresh());
  EXPECT_EQ(map.info().chapter, 3);
  EXPECT_EQ(map.eliteInfo.chapter, 1);
}

TEST_F(CampaignMapTest, TellsAStrokeFromOtherTouches) {
  // The touch is given by its start and end points, then its start and end times. A stroke to the
  // left gives 1, the same step forward that doChangeChapter takes.
  EXPECT_EQ(swipeDirection({400, 200}, {300, 220}, 5.9, 6.2), 1);
  EXPECT_EQ(swipeDirection({400, 200}, {500, 220}, 5, 5), -1);
  EXPECT_EQ(swipeDirection({400, 200}, {340, 200}, 5, 5), 0);  // too short
  EXPECT_EQ(swipeDirection({400, 200}, {300, 320}, 5, 5), 0);  // rather upwards
  EXPECT_EQ(swipeDirection({400, 200}, {300, 200}, 5, 6), 0);  // too slow
  EXPECT_EQ(swipeDirection({400, 30}, {300, 30}, 5, 5), 0);    // beside the page
}

}  // namespace
}  // namespace qv::ui
