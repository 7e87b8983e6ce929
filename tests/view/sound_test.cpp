/*
 * Checks which file a sound name leads to and when effects and music really play. The switch, the
 * current track and the volume are global, so the fixture sets them back before each test. Effects
 * are counted by their numbers and not by listening.
 */
#include "view/sound.h"

#include <gtest/gtest.h>

#include "engine/audio.h"

namespace qv {
namespace {

class SoundTest : public ::testing::Test {
 protected:
  SoundTest() {
    if (!getSoundSwitch()) turnSoundSwitch();
    engine::audio::stopMusic();
    audioParam() = {};
  }
  // How many effects a call starts.
  int started(std::function<void()> call) {
    // Effects are numbered in turn. If the first probe gets 7 and the call starts two, the second
    // probe gets 10, and 10 - 7 - 1 = 2. The sound must be on, as otherwise there is no number to
    // read.
    int before = *playEffect("probe");
    call();
    return *playEffect("probe") - before - 1;
  }
};

TEST_F(SoundTest, NamesLeadToFiles) {
  EXPECT_EQ("sound/click_1.mp3", getSoundPath("click"));
  EXPECT_EQ("voice/Axe.mp3", getSoundPath("voice/Axe.mp3"));
  // Only the ending in small letters marks a finished path.
  EXPECT_EQ("sound/click.MP3_1.mp3", getSoundPath("click.MP3"));
  EXPECT_NE("", sound("common", "back"));
  EXPECT_NE("", sound("", "autoCollectLoot"));
  EXPECT_NE("", music("chapter104"));
  EXPECT_EQ("", sound("common", "nothing"));
  EXPECT_EQ(std::nullopt, playEffect(sound("nothing", "nothing")));
}

TEST_F(SoundTest, MusicWaitsWhileTheSoundIsOffAndGoesOnAfterwards) {
  turnSoundSwitch();
  EXPECT_EQ(std::nullopt, playEffect("click"));
  // The track is remembered though nothing plays, and turning the sound on starts it.
  playMusic("map");
  EXPECT_FALSE(engine::audio::isMusicPlaying());
  turnSoundSwitch();
  EXPECT_TRUE(engine::audio::isMusicPlaying());
  turnSoundSwitch();
  EXPECT_FALSE(engine::audio::isMusicPlaying());
  // A paused track stays the current one.
  stopMusic();
  EXPECT_EQ("sound/map_1.mp3", audioParam().music);
  turnSoundSwitch();
  EXPECT_TRUE(engine::audio::isMusicPlaying());
  stopMusic();
  EXPECT_EQ("", audioParam().music);
}

TEST_F(SoundTest, ABattleUpdateSoundsOnceHoweverOftenItAsks) {
  // The second "hit" and the empty name add nothing. After beginSoundUpdate "hit" may sound again.
  EXPECT_EQ(2, started([] {
              playSound("hit");
              playSound("hit");
              playSound("fall");
              playSound("");
            }));
  beginSoundUpdate();
  EXPECT_EQ(1, started([] { playSound("hit"); }));
}

TEST_F(SoundTest, ATapClicksUnlessItHasASoundOfItsOwn) {
  EXPECT_EQ(1, started([] { soundTap([] {}); }));
  // The handler's own effect replaces the click, otherwise there would be two.
  EXPECT_EQ(1, started([] { soundTap([] { playEffect("open"); }); }));
}

TEST_F(SoundTest, TheVolumeOutlivesTheTrack) {
  setMusicVolume(0.25);
  playMusic("map");
  EXPECT_EQ(0.25, audioParam().musicVolume);
  resetMusicVolume();
  EXPECT_EQ(1, audioParam().musicVolume);
}

}  // namespace
}  // namespace qv
