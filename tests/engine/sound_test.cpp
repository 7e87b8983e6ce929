/*
 * Follows sounds from the order to the mixer: making them beside the game, thinning out a crowd,
 * playing effects and music, resting with the window, and the cues of animations. A first request
 * may find nothing yet, so the tests ask again at short intervals until the sound is there. Where
 * the mixer is used, SDL runs on its dummy drivers and Mix_Playing tells how many channels are
 * busy.
 */
#include <SDL.h>
#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include <chrono>
#include <functional>
#include <thread>

#include "engine/animation.h"
#include "engine/audio.h"
#include "engine/director.h"
#include "engine/sound/crowd.h"
#include "engine/sound/soundmaker.h"
#include "engine/window.h"

namespace engine {
namespace {

TEST(SoundMaker, MakesASoundBesideTheGame) {
  sound::SoundMaker maker;
  // Asking is also what orders the sound. After 2000 tries of 5 ms, some ten seconds, it gives up
  // with null.
  const auto waitFor = [&](const std::string& path) -> const sound::Clip* {
    for (int i = 0; i < 2000; ++i) {
      if (const sound::Clip* clip = maker.find(path)) return clip;
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    return nullptr;
  };
  EXPECT_EQ(maker.find("sound/nothing_1.mp3"), nullptr);
  EXPECT_EQ(maker.find("sound/click_1.mp3"), nullptr);
  const sound::Clip* const click = waitFor("sound/click_1.mp3");
  ASSERT_NE(click, nullptr);
  EXPECT_EQ(maker.find("sound/click_1.mp3"), click);
  maker.forget("sound/click_1.mp3");
  EXPECT_EQ(maker.find("sound/click_1.mp3"), nullptr);
  EXPECT_NE(waitFor("sound/click_1.mp3"), nullptr);

  // What plays stays where it is, also when it was ordered twice.
  maker.find("sound/battle_win_1.mp3");
  maker.forget("sound/battle_win_1.mp3");
  const sound::Clip* const fanfare = waitFor("sound/battle_win_1.mp3");
  ASSERT_NE(fanfare, nullptr);
  const int16_t* const playing = fanfare->samples.data();
  // Waiting for a later order gives a second making of the fanfare time to arrive; it must not
  // move samples that may be playing.
  ASSERT_NE(waitFor("sound/open_1.mp3"), nullptr);
  EXPECT_EQ(fanfare->samples.data(), playing);
}

// Ten heroes strike three times a second each, and call now and then.
TEST(Crowd, LeavesRoomForCalls) {
  sound::Crowd crowd;
  const std::vector<std::string> weapons{"sword", "axe", "arrow", "magic", "hit"};
  int blows = 0;
  int calls = 0;
  int asked = 0;
  // 600 frames are ten seconds. Every other frame asks for a blow, 300 in all or 30 a second, and
  // the last frame of each second asks for a call, ten in all.
  for (int frame = 0; frame < 600; ++frame) {
    const double now = frame / 60.0;
    if (frame % 2 == 0) blows += crowd.admit(weapons[size_t(frame / 2) % weapons.size()], now);
    if (frame % 60 == 59) {
      ++asked;
      calls += crowd.admit("voice_" + std::to_string(frame) + "_ult", now);
    }
  }
  EXPECT_EQ(calls, asked);
  EXPECT_GT(blows, 40);
  EXPECT_LE(blows, 84);
}

class Audio : public testing::Test {
 protected:
  Audio() {
    // SDL picks its driver when sound is opened, so the variable has to be set first.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    audio::open();
  }
  ~Audio() override { audio::close(); }
  // Frames go on until then.
  static bool waitUntil(const std::function<bool()>& condition) {
    for (int i = 0; i < 2000; ++i) {
      if (condition()) return true;
      audio::update();
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    return false;
  }
};

// As when a window and the panel in it open together.
TEST_F(Audio, WhatIsAskedForTwiceInAFrameSoundsOnce) {
  const std::string path = "sound/open_1.mp3";
  ASSERT_TRUE(waitUntil([&] {
    audio::playEffect(path, false);
    return Mix_Playing(-1) > 0;
  }));
  audio::stopAllEffects();
  audio::update();
  EXPECT_NE(audio::playEffect(path, false), audio::playEffect(path, false));
  EXPECT_EQ(Mix_Playing(-1), 1);
  audio::update();
  audio::playEffect(path, false);
  EXPECT_EQ(Mix_Playing(-1), 2);
}

TEST_F(Audio, MusicFadesWhileTheNextBegins) {
  const std::string path = "sound/music_chapter_14_1.mp3";
  audio::playMusic(path, true);
  // A volume of -1 asks without changing. The piece must already be heard, or there would be
  // nothing to fade.
  ASSERT_TRUE(waitUntil([] { return Mix_Playing(-1) == 1 && Mix_Volume(0, -1) > 0; }));
  // The same piece again, on the samples that still fade.
  audio::playMusic(path, true);
  EXPECT_EQ(Mix_Playing(-1), 2);
  EXPECT_TRUE(waitUntil([] { return Mix_Playing(-1) == 1; }));
  EXPECT_TRUE(audio::isMusicPlaying());
  // What is paused cannot fade.
  audio::pauseMusic();
  // Stopping therefore has to free the channel at once, with no update in between.
  audio::stopMusic();
  EXPECT_EQ(Mix_Playing(-1), 0);
}

// A minimised window is silent, and sounds again when it is back.
TEST(Window, RestsWhileItIsMinimised) {
  for (const char* driver : {"SDL_AUDIODRIVER", "SDL_VIDEODRIVER"}) setenv(driver, "dummy", 1);
  const auto push = [](Uint8 what) {
    SDL_Event event{.type = SDL_WINDOWEVENT};
    event.window.event = what;
    SDL_PushEvent(&event);
  };
  int frames = 0;
  bool sounds = false, rested = false;
  audio::playMusic("sound/music_chapter_14_1.mp3", true);
  const auto watch = director().scheduler().schedule([&](double) {
    // Ends the loop after 50 frames if the sound or the event never comes.
    if (++frames > 50) closeWindow();
    // Mix_Playing counts paused channels as well, so sound is heard when more play than are
    // paused.
    sounds = Mix_Playing(-1) > Mix_Paused(-1);
    if (!sounds) return;
    // The first frame with sound minimises the window. The background callback then notes the
    // silence and restores it, and the next frame with sound closes it.
    rested ? closeWindow() : push(SDL_WINDOWEVENT_MINIMIZED);
  });
  EXPECT_TRUE(runWindow("", 800, 480, {.inBackground = [&] {
                          rested = Mix_Playing(-1) == Mix_Paused(-1);
                          push(SDL_WINDOWEVENT_RESTORED);
                        }}));
  director().scheduler().unschedule(watch);
  audio::stopMusic();
  EXPECT_TRUE(rested && sounds);
}

TEST(AnimationSounds, AFigureStrikesOnceAndFallsSilentWhenInterrupted) {
  std::vector<std::string> heard;
  setAnimationSounds([&](const std::string& name) {
    heard.push_back(name);
    return 0;
  });
  setAnimationDurations([](std::string_view, std::string_view) { return 1.0; });
  KorvaxAnimation archer("DR.cha");
  archer.setAction("atk");
  archer.update(0.1);
  EXPECT_TRUE(heard.empty());
  // Two more seconds are twice the length of the action, yet the blow is heard once.
  for (int i = 0; i < 20; ++i) archer.update(0.1);
  EXPECT_EQ(heard, std::vector<std::string>{"arrow"});
  archer.setAction("atk");
  // Interrupted before the blow, so these two seconds add nothing to heard.
  archer.interruptSound();
  for (int i = 0; i < 20; ++i) archer.update(0.1);
  archer.setAction("Death");
  archer.update(0.1);
  KorvaxAnimation golem("Golem.cha");
  golem.setAction("Death");
  golem.update(0.1);
  EXPECT_EQ(heard, (std::vector<std::string>{"arrow", "fall", "fall_heavy"}));
  setAnimationSounds({});
  setAnimationDurations({});
}

}  // namespace
}  // namespace engine
