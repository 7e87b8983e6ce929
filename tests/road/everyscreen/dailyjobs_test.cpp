// "Go" in the daily jobs leads to the place and to nothing else, wherever they are opened.
#include <algorithm>

#include "engine/director.h"
#include "net/request.h"
#include "road/everyscreen/everyscreen.h"
#include "screens/frame/framework.h"
#include "screens/tasks/fastentry.h"
#include "ui/openscreen.h"
#include "ui/popwindow.h"

namespace qv {
namespace {

// type and id go to openFastEntry() as they stand, and place is what currentScreen() has to say
// afterwards.
struct Job {
  const char* type;
  int id;
  const char* place;
};
constexpr Job jobs[] = {{"FarmPVEStage", 0, "stageSelect"},
                        {"FarmElitePVEStage", 0, "stageSelect"},
                        {"FarmChapter", 102, "exercise"},
                        {"FarmChapter", 103, "exercise"},
                        {"PVPBattle", 0, "pvp"},
                        {"SkillUpgradeSuccess", 0, "heroPackage"},
                        {"EnhanceLevelUp", 0, "equipStrengthen"},
                        {"TavernGroupUse", 0, "tavern"},
                        {"CompleteCrusadeStage", 0, "crusade"},
                        {"EnterRaid", 0, "guild"}};

class DailyJobs : public EveryScreen {
 protected:
  // Opens it over the hub, and the shortcuts there. False where there are none.
  bool openShortcuts(const std::string& name) {
    // Whatever the last job left behind goes first: scenes down to the hub, then windows, which
    // close() does not touch.
    close();
    ui::closeWindows();
    play(0.3);
    if (name != "main") enter(name);
    // "down" can be found while the shortcuts are folded, "up" while they are open. A screen with
    // neither has none.
    if (!ui::currentFramework() || (!find("down") && !find("up"))) return false;
    if (!find("up")) tap("down");
    play(0.7);
    return true;
  }
  // Looks at the direct children of the top scene alone, so a window deeper in the tree is not
  // found.
  static bool isWindowOpen() {
    return std::ranges::any_of(engine::director().topScene()->children(), [](const engine::NodePtr& child) {
      return std::dynamic_pointer_cast<ui::PopWindow>(child) != nullptr;
    });
  }
};

TEST_F(DailyJobs, LeadToThePlaceAloneFromEverywhere) {
  enterRich();
  frameTime = 0.1;
  std::set<std::string> names = places();
  names.insert("main");
  int tried = 0;
  for (const std::string& name : names) {
    for (const Job& job : jobs) {
      SCOPED_TRACE(name + ", " + job.type);
      // Whether there are shortcuts depends on the screen and not on the job, so the other jobs
      // are left out too.
      if (!openShortcuts(name)) break;
      ui::currentFramework()->doClickDailyjob();
      play(0.5);
      ASSERT_TRUE(ui::getPopWindow("dailyTask"));
      ui::openFastEntry(job.type, job.id);
      // Some places open with the server's answer, so the screen is compared after the last
      // request has ended.
      ASSERT_TRUE(until([] { return openRequests() == 0; }));
      play(0.5);
      EXPECT_EQ(currentScreen(), job.place);
      EXPECT_FALSE(isWindowOpen());
      EXPECT_FALSE(find("up")) << "the shortcuts are open";
      std::vector<std::string> way = sceneIdentities();
      // Sorting brings equal names side by side, where adjacent_find sees them.
      std::ranges::sort(way);
      EXPECT_EQ(std::ranges::adjacent_find(way), way.end()) << "the way back passes a place twice";
      ++tried;
    }
  }
  // Without this the test would pass if no screen had shortcuts. With ten jobs to a screen, it
  // takes at least eleven screens to get past 100.
  EXPECT_GT(tried, 100);
}

// He plays for a job, and equips somebody on the way.
TEST_F(DailyJobs, LetTheRosterLeadBackToThePlace) {
  enterRich();
  // The roster is where he sets out and also where he goes later, so "back" has to find the stages
  // between the two visits.
  ASSERT_TRUE(openShortcuts("heroPackage"));
  ui::openFastEntry("FarmPVEStage", 0);
  play(0.5);
  tap("down");
  play(0.7);
  tap("heroPackage_button");
  play(0.5);
  EXPECT_EQ(currentScreen(), "heroPackage");
  tap("back");
  play(0.5);
  EXPECT_EQ(currentScreen(), "stageSelect");
}

}  // namespace
}  // namespace qv
