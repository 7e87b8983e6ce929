/*
 * Drives the hero window and the roster with simulated touches and frames: turning pages, closing,
 * the depth of a skill description, and a roster that is reordered while it loads. The fixture
 * gives a fresh player heroes 1 to 3 and pushes a plain scene for the windows to open on. Touches
 * take effect through frames, so taps are followed by at least one.
 */
#include "screens/heroes/herodetail.h"

#include <gtest/gtest.h>

#include "engine/director.h"
#include "event/event.h"
#include "screens/heroes/heropackage.h"
#include "support/touches.h"

namespace qv::ui {
namespace {

// Counts the node itself as well as its whole subtree; the comparison adds 1 for a match and 0
// otherwise.
int countNodes(const Node& node, const std::string& name) {
  int count = node.name() == name;
  for (const NodePtr& child : node.children()) count += countNodes(*child, name);
  return count;
}

class HeroDetailTest : public testing::Test {
 protected:
  void SetUp() override {
    player.setup(downmsg("user"));
    for (int tid : {1, 2, 3}) player.addHero(tid);
    pushScene(scene);
    frames(1);
  }
  // The director and the scene are stepped by the same sixtieth of a second, so 40 frames are two
  // thirds of a second.
  void frames(int count) {
    for (int i = 0; i < count; ++i) {
      engine::director().step(1.0 / 60);
      scene->update(1.0 / 60);
    }
  }
  void tap(double x, double y) {
    tapScreen(x, y);
    frames(1);
  }
  HeroDetailInfo info(size_t index) {
    // The index counts from 0 and the hero ids from 1, so info(0) shows hero 1 and its place in
    // the list agrees.
    HeroDetailInfo info{.hero = player.getHero(static_cast<int>(index) + 1), .index = index};
    for (int tid : {1, 2, 3}) info.list.push_back(player.getHero(tid));
    return info;
  }

  std::shared_ptr<BaseScene> scene = std::make_shared<BaseScene>("roster");
};

TEST_F(HeroDetailTest, TurnsThroughTheListInACircle) {
  auto window = openHeroDetail(info(0));
  frames(1);
  std::vector<int> shown;
  // The left edge turns back from hero 1 to 3, past the beginning; the right edge then goes from 3
  // past the end to 1, and on to 2.
  for (double x : {20.0, 780.0, 780.0}) {
    tap(x, 200);
    shown.push_back(window->hero()->tid());
  }
  EXPECT_EQ(shown, (std::vector<int>{3, 1, 2}));
}

TEST_F(HeroDetailTest, ATapBesideItClosesOnlyWhileNoPanelIsOpen) {
  auto alone = info(1);
  // Without a list there are no neighbours to turn to, so a tap near the right edge can only count
  // as one beside the window.
  alone.list.clear();
  int closed = 0;
  alone.destroyHandler = [&] { ++closed; };
  openHeroDetail(alone);
  frames(1);
  tap(282, 44);  // the attributes
  // Gives the panel time to slide open, since the next tap depends on where things stand.
  frames(40);
  tap(780, 40);
  EXPECT_EQ(closed, 0);
  EXPECT_EQ(std::dynamic_pointer_cast<HeroDetail>(getPopWindow("herodetail"))->openMode(), "att");
  tap(422, 44);  // the same tab, which has moved aside
  frames(40);
  tap(780, 40);
  EXPECT_EQ(closed, 1);
  EXPECT_FALSE(getPopWindow("herodetail"));
}

TEST_F(HeroDetailTest, ADescribedSkillLeavesTheArrowsInSight) {
  auto skills = info(0);
  skills.openMode = "skill";
  auto window = openHeroDetail(skills);
  frames(2);
  const auto panel = getPopWindow("herodetailskill");
  const double before = panel->z();
  // The finger stays down while the depths are compared. The panel has to rise above its old depth
  // and still stay below the arrows.
  engine::director().touch({engine::TouchPhase::Began, {150, 350}});
  frames(1);
  EXPECT_GT(panel->z(), before) << "nothing is described";
  EXPECT_LT(panel->z(), window->ui["arrow_left"]->z());
  engine::director().touch({engine::TouchPhase::Ended, {150, 350}});
}

// Its cells are made two a frame.
TEST_F(HeroDetailTest, TheRosterIsWholeThoughItsOrderChangesWhileItLoads) {
  for (int tid = 4; tid <= 20; ++tid) player.addHero(tid);
  auto roster = std::make_shared<HeroPackage>();
  pushScene(roster);
  const auto load = [&](int count) {
    for (int i = 0; i < count; ++i) roster->update(1.0 / 60);
  };
  // At two cells a frame, four frames make about 8 of the 20 cells, so the new levels and the
  // event arrive in the middle of loading.
  load(4);
  for (int tid = 11; tid <= 20; ++tid) player.getHero(tid)->data["_level"] = 50;
  FireEvent("heroSplit", {20});
  load(60);
  // A count of 0 means a hero was skipped when the order changed, and 2 means one was built twice.
  for (int tid = 1; tid <= 20; ++tid) EXPECT_EQ(countNodes(*roster->scene, "cell" + std::to_string(tid)), 1);
}

}  // namespace
}  // namespace qv::ui
