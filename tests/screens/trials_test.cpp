/*
 * Opens the trial screens, measures whether their words have room, and follows what the degree
 * window shows of a stage group's tries and pause. The RoomForWords tests work inside check: they
 * push a scene, use up tries with addActTimes before the window opens, and let time pass with
 * settle. The last test needs no measuring, so it steps the director and the scene by hand on a
 * TestDevice.
 */
#include "engine/director.h"
#include "player/stages.h"
#include "screens/roomforwords.h"
#include "screens/trials/degreewindow.h"
#include "screens/trials/detailwindow.h"
#include "screens/trials/exercise.h"
#include "support/tables.h"
#include "support/testdevice.h"

namespace qv::ui {
namespace {

const std::string sands = "UI/alpha/HVGA/act/act_popup_title_4_1.png";

TEST_F(RoomForWords, TrialSchedules) {
  for (const char* type : {"em", "equip"}) {
    check([type] {
      const auto map = std::make_shared<Exercise>(type);
      pushScene(map);
      settle(1);
      expectRoom(map->ccScene());
      for (const exerciseres::Entry& entry : exerciseres::trialMap(type)->entry) {
        // The window of the entry before has to go first, or the lookup by this shared name could
        // find the old one.
        if (const auto last = getPopWindow("detailWindow")) last->destroy({}, true);
        openDetailWindow(entry.group, entry.descres);
        settle(1);
        expectRoom(getPopWindow("detailWindow"));
      }
    });
  }
}

TEST_F(RoomForWords, TrialsThatAreUsedUp) {
  check([] {
    pushScene(std::make_shared<Exercise>("em"));
    addActTimes(player, 20001, 3);
    openDegreeWindow(20001, sands, "em");
  });
}

// The easiest stage comes first, wherever the table names it.
TEST_F(RoomForWords, TrialsThatWantAPause) {
  check([] {
    // The zero among the stages counts as none: the front is 20001, not 0.
    provideTable("ActStageGroup",
                 "KN,N,N,AN\nStage Group,DailyLimit,CD,Stages\n20001,2,90,23001;0;20001;22001;21001\n");
    EXPECT_EQ(getDifficulties(20001).front().stage, 20001);
    EXPECT_EQ(getDifficulties(20001).back().stage, 23001);
    pushScene(std::make_shared<BaseScene>("map"));
    addActTimes(player, 20001);
    auto window = openWindow<DegreeWindow>(20001, sands, "em");
    settle(1.5);
    const auto clock = window->cdui.get<Label>("cd");
    // After 1.5 of the 90 seconds about 01:28 is left. The last digit stays out of it, so rounding
    // cannot matter.
    EXPECT_EQ(clock->text().substr(0, 4), "01:2");
    EXPECT_TRUE(window->cdui["cd_title"]->visible());
    expectRoom(window);
    const double place = window->cdui["times_title"]->position().x;
    // Together 91.5 seconds, just past the pause.
    settle(90);
    EXPECT_EQ(clock->text(), "");
    EXPECT_FALSE(window->cdui["cd_title"]->visible());
    EXPECT_LT(window->cdui["times_title"]->position().x, place);
  });
}

// The player has left the window open until five in the morning.
TEST(DegreeWindow, CountsAnewInTheMorning) {
  TestDevice device;
  player.initialized = true;
  pushScene(std::make_shared<BaseScene>("map"));
  const auto step = [] {
    engine::director().step(0.1);
    getCurrentScene()->update(0.1);
  };
  step();
  addActTimes(player, 20001, 3);
  auto window = openWindow<DegreeWindow>(20001, sands, "em");
  step();
  const std::string usedUp = window->cdui.get<Label>("times_title")->text();
  // A whole day passes five in the morning once, whatever the hour it starts from.
  device.now += 86400;
  step();
  EXPECT_NE(window->cdui.get<Label>("times_title")->text(), usedUp);
}

}  // namespace
}  // namespace qv::ui
