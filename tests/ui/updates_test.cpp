/*
 * Checks when handlers registered on a screen under a key begin, end and replace each other. The
 * tests run the screen's update by hand, one call a frame, and each handler adds its letter to a
 * string. Changes made between frames with registerUpdateHandler and removeUpdateHandler take
 * effect after the next frame's calls, so the old handler still runs once more.
 */
#include "ui/updates.h"

#include <gtest/gtest.h>

#include "ui/basescene.h"

namespace qv::ui {
namespace {

// What a screen does every frame, told by one letter a call.
class UpdatesTest : public testing::Test {
 protected:
  void frames(int count) {
    for (int i = 0; i < count; ++i) scene->update(1.0 / 60);
  }
  std::function<void(double)> say(const char* letter) {
    return [this, letter](double) { calls += letter; };
  }

  std::shared_ptr<BaseScene> scene = std::make_shared<BaseScene>("updates");
  std::string calls;
};

TEST_F(UpdatesTest, WhatIsAskedForLastUnderAKeyCounts) {
  scene->registerUpdateHandler("key", say("a"));
  frames(2);
  EXPECT_EQ(calls, "a") << "from the next frame on";
  scene->removeUpdateHandler("key");
  scene->registerUpdateHandler("key", say("b"));
  frames(3);
  EXPECT_EQ(calls, "aabb") << "removed, and registered again";
  scene->registerUpdateHandler("key", say("c"));
  scene->removeUpdateHandler("key");
  frames(3);
  EXPECT_EQ(calls, "aabbb") << "registered, and removed again";
}

TEST_F(UpdatesTest, WhatIsOverMayBeginAnew) {
  int rounds = 0;
  // It captures itself by reference, so that the end of one round can start the next under the
  // same key while the finished entry is still being handled. Each round makes a new counter from
  // 0, hence two calls a round.
  std::function<void()> begin = [&] {
    const auto twice = [&, called = 0](double) mutable {
      calls += "x";
      return ++called == 2;
    };
    scene->updateUntil("key", twice, [&] {
      calls += " ";
      if (++rounds < 3) begin();
    });
  };
  begin();
  frames(10);
  EXPECT_EQ(calls, "xx xx xx ");
}

// A list that is filled row by row may be filled anew before it is whole.
TEST_F(UpdatesTest, WhatWasReplacedHasDoneItsLast) {
  // The first pass runs three frames, which gives "aa", as the first frame only takes the handler
  // in. The second pass replaces it, and unlike after a plain removal, "a" is not called again.
  for (const char* letter : {"a", "b"}) {
    scene->updateUntil("key", [this, letter](double) {
      calls += letter;
      return false;
    });
    if (calls.empty()) frames(3);
  }
  frames(3);
  EXPECT_EQ(calls, "aabb");
}

// The step after the condition throws. The failure is reported once, and the three remaining
// frames do not try it again.
TEST_F(UpdatesTest, WhatFollowsIsTriedOnce) {
  host::setFailureHandler([&](const std::string& failure) { calls += failure; });
  scene->updateUntil(
      "key", [](double) { return true; }, [] { throw std::runtime_error("broken"); });
  frames(4);
  EXPECT_EQ(calls, "broken");
}

}  // namespace
}  // namespace qv::ui
