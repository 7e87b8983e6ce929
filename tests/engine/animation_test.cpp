/*
 * Drives figures and skeletons by hand or through the stage's frames and checks when actions end,
 * how effects come and go and what is drawn. The fixture gives "atk" of "Zeus.cha" a length of 0.5
 * s through a shared hook and empties the hook afterwards. A figure moves by the steps given to
 * update; a skeleton in a scene moves with the frames until its own update is called.
 */
#include "engine/animation.h"

#include "engine/pixelrenderer.h"
#include "stage.h"

namespace engine {
namespace {

class AnimationTest : public StageTest {
 protected:
  AnimationTest() {
    setAnimationDurations([](std::string_view resource, std::string_view action) {
      // A figure made as "Zeus" asks for "Zeus.cha". 0 does not make an action empty: Idle still
      // plays and loops.
      return resource == "Zeus.cha" && action == "atk" ? 0.5 : 0.0;
    });
  }
  ~AnimationTest() override { setAnimationDurations({}); }
};

TEST_F(AnimationTest, ActionsLastAsLongAsTheyAreSaidTo) {
  KorvaxAnimation figure("Zeus");
  figure.setAction("atk");
  figure.update(0.4);
  EXPECT_FALSE(figure.isTerminated());
  figure.update(0.2);
  EXPECT_TRUE(figure.isTerminated());
  EXPECT_DOUBLE_EQ(figure.actionElapsed(), 0.5);

  figure.setAction("atk");
  EXPECT_FALSE(figure.isTerminated()) << "the same action begins anew";
  figure.setNextAction("Idle");
  figure.setActionSpeeder(2);
  figure.update(0.3);
  EXPECT_EQ(figure.action(), "Idle");
  // 0.3 s at double speed are 0.6 s, and atk takes 0.5 of them.
  EXPECT_NEAR(figure.actionElapsed(), 0.1, 1e-9) << "the rest of the time belongs to the next one";

  figure.setLoop(true);
  figure.setActionSpeeder(1);
  figure.update(2.3);
  EXPECT_FALSE(figure.isTerminated());
  // 0.1 + 2.3 is 2.4 s, and the whole rounds of Idle fall away from it.
  EXPECT_NEAR(figure.actionElapsed(), 0.4, 1e-9);
}

TEST_F(AnimationTest, SingleEffectsEndAndLastingOnesStay) {
  auto figure = make<KorvaxAnimation>("Zeus.cha");
  figure->setLoop(true);
  figure->addEffect("eff_impact_slash");
  const int buff = figure->addEffect("eff_buff_boss", -1);
  EXPECT_EQ(figure->children().size(), 2u);
  for (int frame = 0; frame < 40; ++frame) figure->update(0.05);
  EXPECT_EQ(figure->children().size(), 1u);
  figure->removeEffectWithID(buff);
  figure->removeEffectWithID(buff);
  EXPECT_TRUE(figure->children().empty());
}

TEST_F(AnimationTest, FiguresTakePartsFromOthers) {
  auto figure = make<KorvaxAnimation>("Zeus", 4);
  figure->setPosition(400, 100);
  figure->setAction("Idle");
  scene->addChild(figure);
  PixelRenderer renderer(800, 480);
  const auto picture = [&] {
    director().draw(renderer);
    return renderer.frame().pixels;
  };
  const auto own = picture();
  figure->setComponent("Weapon", "Axe.cha");
  // No time passes between the pictures, so a difference can come only from the weapon.
  const auto armed = picture();
  EXPECT_NE(armed, own);
  figure->setComponent("Weapon", "Zeus");
  EXPECT_EQ(picture(), own);
}

TEST_F(AnimationTest, SkeletonsMoveByThemselvesUntilSomebodyDrivesThem) {
  auto skeleton = make<SpineContainer>("spine/main_bg_mountain", "main_bg_mountain");
  int passes = 0;
  skeleton->setListener([&](std::string_view event) { passes += event == "Complete"; });
  skeleton->playAnimation("BG");
  scene->addChild(skeleton);
  pass(2.5);
  EXPECT_EQ(passes, 2);
  // Even a step of 0 takes the skeleton over. The 5 s of frames then count for nothing, and 2.5 +
  // 0.6 s complete the third round.
  skeleton->update(0);
  pass(5);
  EXPECT_EQ(passes, 2);
  skeleton->update(0.6);
  EXPECT_EQ(passes, 3);
}

}  // namespace
}  // namespace engine
