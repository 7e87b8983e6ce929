/*
 * Plays puppets from small XML files and checks parts, pictures and effects after given steps of
 * time. The fixture writes the files to a temporary folder, makes that the packaged folder, and
 * puts a puppet named Man into a running scene. The first child of a puppet holds its parts, and
 * effects follow as further children, which the helpers part, picture and effects rely on. Time
 * moves only through update, so a test adds up its steps to know which keys and events are due.
 */
#include "view/puppet.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include "core/datatable.h"
#include "engine/director.h"
#include "engine/scene.h"
#include "host/files.h"

namespace qv {
namespace {

// Puppets from files of their own, in a running scene.
class PuppetTest : public ::testing::Test {
 protected:
  // The old folder is remembered in the initializer list, before the body replaces it, so that the
  // destructor can put it back.
  PuppetTest() : packaged(host::packagedFolder()) {
    // How pictures are painted, and how long they move.
    getSpriteFrame("any.png");
    // Both loads must come before setPackagedFolder, since the temporary folder holds nothing but
    // what file writes there.
    getDataTable("AnimDuration");
    // The process id keeps test processes that run side by side out of each other's files.
    folder = std::filesystem::temp_directory_path() / ("puppets" + std::to_string(getpid()));
    host::setPackagedFolder(folder);
    // Back is drawn first and Arm second, which makes them part 0 and part 1. The events stand in
    // reverse order of time, as do the keys of strike below, so the tests also show that the order
    // in the file does not matter.
    file("Man.Puppet", R"(<file><puppet><Attachments>
        <a name="sword" textureName="sword.png" translationX="3" translationY="4" rotation="30"/>
        <a name="axe" textureName="axe.png" rotation="10"/></Attachments>
        <Part type="Back" bone="Back" defaultAttachment="axe"/>
        <Part type="Arm" bone="BoneMainHand" defaultAttachment="sword"/>
        <Anim type="Strike" name="strike">
          <e Time="10" Type="RemoveEffectGroup" Filename="Endless"/>
          <e Time="9" Type="SpawnEffectGroup" Filename="Endless"/>
          <e Time="0" Type="OverrideAttachment" Part="Arm" Attachment="axe"/></Anim>
        <Anim type="Play" name="strike"/></puppet></file>)");
    file("strike.PuppetAnim", R"(<anim><b name="BoneMainHand">
        <k time="10" translationX="50" translationY="0" scaleX="1" scaleY="1" rotation="0"/>
        <k time="1" translationX="10" translationY="20" scaleX="2" scaleY="3" rotation="40" alpha="100"/>
        </b></anim>)");
    file("Once.EffectGroup", R"(<g><e Filename="Man" Bone="BoneMainHand" Z="2" Scale="2" ScaleY="3"/></g>)");
    file("Endless.EffectGroup", R"(<g><e Filename="Man" loop="Play"/></g>)");
    scene = std::make_shared<engine::Scene>();
    engine::director().push(scene);
    engine::director().step(0);
    puppet = make<Puppet>(PuppetInfoGet("Man"));
    scene->addChild(puppet);
  }
  ~PuppetTest() override {
    host::setPackagedFolder(packaged);
    std::filesystem::remove_all(folder);
  }
  void file(const std::string& name, const std::string& text) { host::writeFile(folder / name, text); }

  // The parts in drawing order.
  static Node& part(const Node& of, size_t index) { return *of.children()[0]->children()[index]; }
  // The picture is the first child of its part. The cast is unchecked and holds only while that
  // child is a Sprite.
  static Sprite& picture(const Node& of, size_t index) {
    return static_cast<Sprite&>(*part(of, index).children()[0]);
  }
  // One child is the node of the parts, and the rest are effects.
  size_t effects() const { return puppet->children().size() - 1; }

  std::filesystem::path packaged;
  std::filesystem::path folder;
  std::shared_ptr<engine::Scene> scene;
  std::shared_ptr<Puppet> puppet;
};

TEST_F(PuppetTest, MovesItsPartsInSteps) {
  // The references are kept through the whole test, so changing the animation must reuse the nodes
  // of the parts and not build new ones.
  const Node& arm = part(*puppet, 1);
  const Sprite& shown = picture(*puppet, 1);
  // The rotation of an attachment changes its sign, 30 to -30, while that of a key is taken as it
  // is, as the 40 below shows.
  EXPECT_EQ(-30, shown.rotation());
  EXPECT_EQ((Point{3, 4}), shown.position());

  puppet->setAnim("Strike");
  // Events wait for the next update, so the override at time 0 has not come yet.
  EXPECT_EQ(getSpriteFrame("sword.png"), shown.frame());
  puppet->update(0.5);
  EXPECT_EQ(getSpriteFrame("axe.png"), shown.frame());
  // At 0.5 the first key, at time 1, is still ahead, and the arm rests where it was.
  EXPECT_EQ((Point{0, 0}), arm.position());
  puppet->update(1);
  EXPECT_EQ((Point{10, 20}), arm.position());
  EXPECT_EQ(3, arm.scaleY());
  EXPECT_EQ(40, arm.rotation());
  EXPECT_EQ(100, shown.opacity());
  // The clock is now at 0.5 + 1 + 7 = 8.5. A key holds until the next one at 10, without a blend
  // between them.
  puppet->update(7);
  EXPECT_EQ((Point{10, 20}), arm.position());

  puppet->setAnim("Strike");
  EXPECT_EQ(getSpriteFrame("sword.png"), shown.frame());
  puppet->setLoop(true);
  // A step beyond the end shows the last key once, even in a loop. The next update starts over and
  // meets the key of time 1 again.
  puppet->update(11);
  EXPECT_EQ((Point{50, 0}), arm.position());
  puppet->update(1);
  EXPECT_EQ((Point{10, 20}), arm.position());
}

TEST_F(PuppetTest, EffectsEndOrGoOn) {
  puppet->setAnim("Strike");
  puppet->update(2);
  // Speed 0 stops the puppet's own clock at 2, but its effects go on with the full time.
  puppet->setActionSpeeder(0);
  puppet->addEffect("Once");
  puppet->addEffect("Once");
  puppet->addEffect("Endless");
  // A name that plays already gives no second effect, so three calls leave two.
  ASSERT_EQ(2u, effects());
  // Once comes last among the children although Endless was added after it, because its Z is 2.
  const NodePtr once = puppet->children().back();
  EXPECT_EQ((Point{10, 20}), once->position());
  EXPECT_EQ(2, once->scaleX());
  // Scale counts for both directions and ScaleY on top of it: 2 * 3 = 6.
  EXPECT_EQ(6, once->scaleY());
  puppet->update(9);
  EXPECT_EQ(2u, effects());
  // Nine and two seconds make 11, past the end of strike at 10, so the effect without a loop goes.
  puppet->update(2);
  EXPECT_EQ(1u, effects());
  for (int pass = 0; pass < 3; ++pass) puppet->update(11);
  EXPECT_EQ(1u, effects());
  puppet->removeEffect("Endless");
  EXPECT_EQ(0u, effects());

  puppet->setActionSpeeder(1);
  // The clock goes on from 2, and 9.5 is past the event at 9 that brings Endless. One second more
  // passes the event at 10 that removes it.
  puppet->update(7.5);
  EXPECT_EQ(1u, effects());
  puppet->update(1);
  EXPECT_EQ(0u, effects());

  puppet->addEffect("eff_impact_slash.cha");
  EXPECT_EQ(1u, effects());
  for (int second = 0; second < 10; ++second) puppet->update(1);
  EXPECT_EQ(0u, effects());
}

TEST_F(PuppetTest, ASkinTakesItsPicturesFromAnotherFolder) {
  file("Civ/Human/Fighter/Hum-Fi.Puppet", R"(<puppet><Attachments>
      <a name="head" textureName="Civ/Human/Fighter/head.png"/></Attachments>
      <Part type="Head" bone="Head" defaultAttachment="head"/></puppet>)");
  const Puppet skinned(PuppetInfoGet("SNK"));
  const Puppet plain(PuppetInfoGet("Civ/Human/Fighter/Hum-Fi"));
  EXPECT_EQ(getSpriteFrame("Skin/SNK/head.png"), picture(skinned, 0).frame());
  EXPECT_EQ(getSpriteFrame("Civ/Human/Fighter/head.png"), picture(plain, 0).frame());
  // Two missing pictures would also be equal to what is expected above. This rules that out.
  EXPECT_NE(picture(plain, 0).frame(), picture(skinned, 0).frame());
}

TEST_F(PuppetTest, BrokenFilesGiveAPuppetWithoutParts) {
  file("Broken.Puppet", "<puppet><Part type=");
  for (const char* name : {"Broken", "Missing"}) {
    Puppet empty(PuppetInfoGet(name));
    empty.setAnim("Play");
    empty.update(1);
    // The node of the parts must exist even when the file cannot be read, as other code takes the
    // first child for granted.
    EXPECT_TRUE(empty.children()[0]->children().empty());
  }
}

TEST_F(PuppetTest, OverlooksWhatNobodyCanPlay) {
  file("Odd.Puppet", R"(<puppet><Attachments>notes<a name="hat" textureName="hat.png" rotation="nan"/>
      </Attachments><Part type="Head" bone="Head" defaultAttachment="hat"/>
      <Anim type="Play" name="odd">notes<e Time="0" Type="OverrideAttachment" Part="Head"/></Anim></puppet>)");
  file("odd.PuppetAnim", R"(<anim>notes<b name="Head">notes<k time="0" translationX="inf" alpha="1e300"/>
      </b></anim>)");
  Puppet odd(PuppetInfoGet("Odd"));
  // A number that is not finite falls back to the default: 0 for rotation and translation.
  EXPECT_EQ(0, picture(odd, 0).rotation());
  odd.setAnim("Play");
  odd.update(1);
  EXPECT_EQ((Point{0, 0}), part(odd, 0).position());
  EXPECT_EQ(1, part(odd, 0).scaleX());
  // An alpha of 1e300 is cut to 255 before it becomes an opacity.
  EXPECT_EQ(255, picture(odd, 0).opacity());
  // An override that names no attachment leaves the part without a picture.
  EXPECT_FALSE(picture(odd, 0).visible());
}

TEST_F(PuppetTest, EffectsThatCannotPlayEnd) {
  file("Mute.EffectGroup", R"(<g>notes<e Filename="Man" start="Sing"/></g>)");
  // One that brings another, which brings the first again.
  for (const std::string name : {"Hen", "Egg"}) {
    const std::string other = name == "Hen" ? "Egg" : "Hen";
    file(name + ".EffectGroup", "<g><e Filename='" + name + "' loop='Play'/></g>");
    file(name + ".Puppet", R"(<puppet><Anim type="Play" name="strike">
        <e Time="0" Type="SpawnEffectGroup" Filename=")" +
                               other + R"("/></Anim></puppet>)");
  }
  for (const char* name : {"Mute", "Lost", "Hen"}) puppet->addEffect(name);
  puppet->update(1);
  // Mute asks for an animation that Man does not have and Lost has no file, so only Hen is left.
  ASSERT_EQ(1u, effects());
  const Node& hen = *puppet->children().back();
  ASSERT_EQ(2u, hen.children().size());
  // Egg has its parts and no effect, so the chain ends there. Without such an end Hen and Egg
  // would bring each other for ever.
  EXPECT_EQ(1u, hen.children().back()->children().size());
}

TEST_F(PuppetTest, ATintIsTakenBackByItsInverse) {
  Sprite& shown = picture(*puppet, 0);
  shown.setColor({200, 100, 255});
  puppet->tint(0.4, 0.4, 1.5);
  // Blue would be 255 * 1.5 = 382 and stops at 255. That is why 1 brings it back below, while red
  // and green need 1 / 0.4 = 2.5.
  EXPECT_EQ((Color3{80, 40, 255}), shown.color());
  puppet->tint(2.5, 2.5, 1);
  EXPECT_EQ((Color3{200, 100, 255}), shown.color());
}

}  // namespace
}  // namespace qv
