// From the hub through the first stage and back to the map.
#include "net/stages.h"
#include "road.h"

namespace qv {
namespace {

class CampaignRoad : public Road {
 protected:
  void enterCampaign() {
    start();
    arrive("serverlogin");
    tap("entergame");
    arrive("main");
    tap("pve");
    arrive("stageSelect");
  }
  // Taps whatever is ready to cast, and the way on after each wave.
  void fight(double seconds) {
    arrive("battle");
    ASSERT_TRUE(until(
        [this] {
          if (++frames % 30 == 0) tap(engine::Point{380, 86});
          if (frames % 30 == 15) tap(engine::Point{700, 256});
          return currentScreen() == "stagedone";
        },
        seconds));
  }

 private:
  int frames = 0;
};

TEST_F(CampaignRoad, OpensTheSecondStageWithTheFirst) {
  enterCampaign();
  tap("stage2");  // is closed
  EXPECT_EQ(currentScreen(), "stageSelect");
  tap("stage1");
  arrive("stageDetail");
  tap("go");
  arrive("battlePrepare");
  for (const HeroPtr& hero : player.ownHeroes()) tap("hero" + std::to_string(hero->tid()));
  play(0.5);
  look("team");
  tap("go");
  fight(300);
  play(8);
  look("stagedone");
  tap("next");
  arrive("stageSelect");
  EXPECT_GT(getStageStar(theirs(), 1), 0);
  EXPECT_EQ(getStageStar(theirs(), 1), getStageStar(player, 1));
  EXPECT_EQ(theirs().equip_qunty(), player.equip_qunty());
  EXPECT_EQ(theirs().money(), player.money());

  // All of it is there after a new start, and the team that won is ready for the next stage.
  const int stars = getStageStar(player, 1);
  enterCampaign();
  EXPECT_EQ(getStageStar(player, 1), stars);
  tap("stage2");
  arrive("stageDetail");
  tap("go");
  arrive("battlePrepare");
  tap("go");
  arrive("battle");
}

}  // namespace
}  // namespace qv
