/*
 * Loads pictures through a TextureCache and checks their sizes, how failures are reported and how
 * long unused entries stay. The fixture points the packaged folder at a temporary one, in which
 * some tests write their files before loading them. That folder and the log sink are global, so
 * the destructor puts them back.
 */
#include "engine/texture.h"

#include <SDL_image.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "host/files.h"
#include "host/fromfiles.h"
#include "host/log.h"

namespace engine {
namespace {

// A package of its own with real pictures; the game's own list of painted ones is not there.
class TextureTest : public ::testing::Test {
 protected:
  // The former folder is read in the initialiser, before the body replaces it.
  TextureTest() : before(host::packagedFolder()) {
    std::filesystem::create_directories(folder / "UI");
    host::setPackagedFolder(folder);
    host::setLogSink([this](std::string_view line) { log += std::string(line) + "\n"; });
  }
  ~TextureTest() override {
    // The sink writes to a member through this, so it has to go before the members do.
    host::setLogSink({});
    host::setPackagedFolder(before);
    host::readFilesAgain();
    std::filesystem::remove_all(folder);
  }

  const std::filesystem::path before;
  // The process number keeps test programs that run at the same time out of each other's folder.
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("texture_test." + std::to_string(::getpid()));
  std::string log;
  TextureCache cache;
};

TEST_F(TextureTest, KnowsSizesFromTheHeadOfTheFile) {
  Image image(37, 12);
  std::fill(image.pixels.begin(), image.pixels.end(), uint8_t(255));
  ASSERT_TRUE(writeImage(image, folder / "UI/a.png"));
  // This device can be opened but refuses every write, so the failure shows only if the result of
  // writing is checked.
  EXPECT_FALSE(writeImage(image, "/dev/full"));
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, 301, 45, 24, SDL_PIXELFORMAT_RGB24);
  ASSERT_EQ(IMG_SaveJPG(surface, (folder / "UI/b.jpg").c_str(), 90), 0);
  SDL_FreeSurface(surface);

  const TexturePtr png = cache.load("UI/a.png");
  ASSERT_TRUE(png);
  EXPECT_EQ(png->contentSize(), (Size{37, 12}));
  EXPECT_EQ(png->image(1).pixels, image.pixels);
  const TexturePtr jpg = cache.load("UI/b.jpg");
  ASSERT_TRUE(jpg);
  EXPECT_EQ(jpg->contentSize(), (Size{301, 45}));
}

TEST_F(TextureTest, BrokenFilesAndEmptyPathsGiveNothing) {
  std::ofstream(folder / "UI/broken.png") << "this is no picture at all, only text";
  EXPECT_FALSE(cache.load("UI/broken.png"));
  EXPECT_NE(log.find("UI/broken.png"), std::string::npos);
  EXPECT_FALSE(cache.load(""));
}

TEST_F(TextureTest, ReleasesWhatNobodyUsesForItsLifetime) {
  cache.setLifetime(60);
  const TexturePtr used = cache.load("UI/used.png");
  cache.load("UI/idle.png");
  // "idle" has 40 of its 60 seconds behind it, then starts anew. The next 40 leave both entries,
  // and the last bring it to 80, past its lifetime. "used" is still held by the test and stays.
  cache.collect(40);
  cache.load("UI/idle.png");  // asked for again: its time starts anew
  cache.collect(40);
  EXPECT_EQ(cache.size(), 2u);
  cache.collect(40);
  EXPECT_EQ(cache.size(), 1u);
  EXPECT_EQ(cache.load("UI/used.png"), used);

  SpriteFrameCache frames;
  frames.add("a", std::make_shared<SpriteFrame>(used, Rect{0, 0, 5, 5}));
  const SpriteFramePtr held = frames.find("a");
  // The hundred seconds do not remove the frame, because held still refers to it.
  frames.collect(100);
  EXPECT_EQ(frames.find("a"), held);
}

}  // namespace
}  // namespace engine
