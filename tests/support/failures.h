#pragma once

#include <gtest/gtest.h>

#include <string>

#include "host/protect.h"

// In a program that includes this, what the game reports as a failure fails the test that runs, such as a
// window that does not say how the player leaves it. A test that means to cause some hears of them itself, by
// `host::setFailureHandler`.
class FailuresFailTheTest : public testing::EmptyTestEventListener {
 public:
  void OnTestStart(const testing::TestInfo&) override { hear(); }
  void OnTestEnd(const testing::TestInfo&) override { host::setFailureHandler({}); }

  // Once more, where the game has begun to hear of them itself.
  static void hear() {
    host::setFailureHandler([](const std::string& failure) { ADD_FAILURE() << "reported: " << failure; });
  }
  static bool listen() {
    testing::UnitTest::GetInstance()->listeners().Append(new FailuresFailTheTest);
    return true;
  }
};
inline const bool failuresFailTheTest = FailuresFailTheTest::listen();
