/*
 * Fires events and timers and compares the letters their listeners leave in one string, so that
 * order, omissions and repeated calls all show. Events live in a system shared by the whole
 * program, which is why each test begins with a reset. Time passes only through UpdateEventSystem,
 * so the timer tests choose the length of every frame. News posted by the host waits in a queue
 * until deliverHostEvents hands it out.
 */
#include "event/event.h"

#include <gtest/gtest.h>

#include "event/gameevents.h"
#include "event/hostevents.h"
#include "host/hostevents.h"
#include "host/log.h"

using namespace qv;

namespace {

// Starts each test without events and collects what the log says.
class Events : public testing::Test {
 protected:
  void SetUp() override {
    resetEventSystem();
    host::setLogSink([this](std::string_view line) { log.emplace_back(line); });
  }
  // The sink refers to this fixture and must not outlive it.
  void TearDown() override { host::setLogSink({}); }

  // A listener that notes its letter.
  auto note(char letter) {
    return [this, letter] { calls += letter; };
  }

  std::string calls;
  std::vector<std::string> log;
};

TEST_F(Events, AFireReachesListenersInOrderWithItsArguments) {
  ListenEvent("Chat", [&](const EventArguments& arguments) {
    // Only two arguments are passed; the third reads as "nil" instead of failing, and the number 7
    // becomes "7".
    calls += arguments[0].text() + textOf(arguments[1]) + textOf(arguments[2]);
    // Has to stop the test on null, since the pointer is followed below. Asking for the wrong type
    // gives null as well.
    ASSERT_NE(arguments.object.as<std::string>(), nullptr);
    EXPECT_EQ(arguments.object.as<int>(), nullptr);
    calls += *arguments.object.as<std::string>();
  });
  ListenEvent("Chat", note('b'));
  FireEvent("Chat", {"a", 7}, std::make_shared<const std::string>("!"));
  FireEvent("Nobody");
  EXPECT_EQ(calls, "a7nil!b");
}

TEST_F(Events, ListenersComeAndGoWhileAnEventFires) {
  Listener second;
  Listener first = ListenEvent("X", [&] {
    calls += 'a';
    // The handle is captured by reference and filled in once ListenEvent returns, which is before
    // the event fires.
    StopListenEvent(first);
    // Takes effect at once: "b" is next in line but is no longer called. The listener added below
    // still gets its turn in this same run.
    StopListenEvent(second);
    ListenEvent("X", note('d'));
  });
  second = ListenEvent("X", note('b'));
  ListenEvent("X", [&] {
    calls += 'c';
    // Closing lets the run under way finish, so "d" is still called, but the second fire finds
    // nobody.
    CloseEvent("X");
  });
  FireEvent("X");
  EXPECT_EQ(calls, "acd");
  FireEvent("X");
  EXPECT_EQ(calls, "acd");
}

TEST_F(Events, AScopeClosesWhatItOpenedAndNothingElse) {
  EventScope guild;
  ListenEvent("Old", note('a'));
  // "Old" was there before, so the scope did not open it and this listener survives. "New" was
  // opened by the scope and closes with all its listeners, "d" included. Closing a second time
  // changes nothing.
  ListenEvent("Old", note('b'), guild);
  ListenEvent("New", note('c'), guild);
  ListenEvent("New", note('d'));
  CloseScope(guild);
  CloseScope(guild);
  FireEvent("New");
  FireEvent("Old");
  EXPECT_EQ(calls, "ab");
}

TEST_F(Events, NothingCallsAScreenThatIsGone) {
  auto screen = std::make_unique<EventScope>();
  ListenEvent("Old", [&] {
    calls += 'a';
    // Destroying a scope goes further than CloseScope: its listeners fall silent even on an event
    // it did not open, in the middle of a run, and its timer stops too.
    screen.reset();
  });
  ListenEvent("Old", note('b'), *screen);
  ListenTimer(Timer::Always(0), note('c'), *screen);
  FireEvent("Old");
  UpdateEventSystem(1);
  EXPECT_EQ(calls, "a");
}

TEST_F(Events, TriggersDecideAndMayAddAnArgument) {
  Event event;
  bool open = true;
  event.BindTrigger([&](Event& self, const EventArguments&) {
    // The extra value is put before the given arguments, so the listener sees "story" first and
    // then 1.
    self.ExtraData = "story";
    return open;
  });
  event.Bind([&](const EventArguments& arguments) { calls += arguments[0].text() + textOf(arguments[1]); });
  EXPECT_TRUE(event.Fire({{1}, {}}));
  open = false;
  EXPECT_FALSE(event.Fire({{1}, {}}));
  EXPECT_EQ(calls, "story1");
  event.BindTrigger([](Event&, const EventArguments&) -> bool { throw std::runtime_error("broken"); });
  // Allows the first trigger again, so the refusal can come only from the one that throws.
  open = true;
  EXPECT_FALSE(event.Fire({}));
  EXPECT_EQ(log, std::vector<std::string>{"Error:Triggerbroken"});
}

TEST_F(Events, TimersCountFrameTimeWithoutCarryingItOver) {
  std::string times;
  // The arguments are the time since the last call and the time in total.
  ListenTimer(Timer::Always(1), [&](const EventArguments& arguments) {
    times += textOf(arguments[0]) + "/" + textOf(arguments[1]) + " ";
  });
  Listener once = ListenTimer(Timer::Once(0.5), note('o'));
  // Firing the event of a timer by hand does nothing before its time has come.
  FireEvent(once.event);
  EXPECT_EQ(calls, "");
  // Four frames of 0.3 make 1.2, the first sum to reach 1. The 0.2 left over is dropped, so the
  // next call comes at 2.4; carried over, it would have come at 2.1.
  for (int i = 0; i < 8; ++i) UpdateEventSystem(0.3);
  EXPECT_EQ(times, "1.2/1.2 1.2/2.4 ");
  EXPECT_EQ(calls, "o");
  PrintEvent(once.event);
  EXPECT_TRUE(log.empty());
}

TEST_F(Events, ShortFramesGather) {
  ListenTimer(Timer::Always(0), note('a'));
  // Even a timer with interval 0 waits until enough time has gathered: 0.008 is too little, 0.012
  // is enough.
  UpdateEventSystem(0.004);
  UpdateEventSystem(0.004);
  EXPECT_EQ(calls, "");
  UpdateEventSystem(0.004);
  EXPECT_EQ(calls, "a");
}

TEST_F(Events, ACountedTimerCountsOnlyWhatItsTriggerLetsThrough) {
  int attempts = 0;
  AddTriggerEvent("Count", Timer::Times(1, 3),
                  [&](Event&, const EventArguments&) { return ++attempts != 2; });
  ListenEvent("Count", note('a'));
  for (int i = 0; i < 10; ++i) UpdateEventSystem(1);
  EXPECT_EQ(attempts, 4);
  EXPECT_EQ(calls, "aaa");
}

TEST_F(Events, TimersOfOneNameShareAnEvent) {
  ListenTimer(Timer::Always(1, "potRefresh"), note('a'));
  // The event keeps one interval for all its listeners, and the later one applies: "a" also waits
  // two seconds now.
  ListenTimer(Timer::Always(2, "potRefresh"), note('b'));
  UpdateEventSystem(1);
  EXPECT_EQ(calls, "");
  UpdateEventSystem(1);
  EXPECT_EQ(calls, "ab");
  CloseTimer("potRefresh");
  UpdateEventSystem(2);
  EXPECT_EQ(calls, "ab");
}

TEST_F(Events, AFailingListenerTakesNoTimeFromTheOtherTimers) {
  int failures = 0;
  // A call that throws still counts, so the timer ends after two. The other timer loses no frame
  // and reaches a total of 5.
  ListenTimer(Timer::Times(1, 2), [&] {
    ++failures;
    throw std::runtime_error("broken");
  });
  double total = 0;
  ListenTimer(Timer::Always(1), [&](const EventArguments& arguments) { total = arguments[1].number(); });
  for (int i = 0; i < 5; ++i) UpdateEventSystem(1);
  EXPECT_EQ(failures, 2);
  EXPECT_EQ(total, 5);
}

TEST_F(Events, NewsOfTheDeviceArriveBetweenFrames) {
  ListenEvent("EnterGroud", [&](const EventArguments& arguments) {
    calls += textOf(arguments[0]);
    throw std::runtime_error("broken");
  });
  ListenEvent("PrintError", [&](const EventArguments& arguments) { calls += arguments[0].text(); });
  // Only queued here; listeners run on delivery. The first one throws, yet the second event still
  // arrives, and the second delivery finds the queue empty.
  host::postEvent("EnterGroud", 1.0);
  host::postEvent("PrintError", "text");
  EXPECT_EQ(calls, "");
  deliverHostEvents();
  deliverHostEvents();
  EXPECT_EQ(calls, "1text");
}

TEST_F(Events, TheNewPlayersStoryIsToldOnce) {
  gameevents::load();
  ListenEvent("ShowStory", [&](const EventArguments& arguments) { calls += arguments[0].text(); });
  // The story has a condition of its own, so neither firing it by hand nor the passing of time
  // tells it yet.
  FireEvent("ShowStory");
  UpdateEventSystem(1);
  EXPECT_EQ(calls, "");
  // The function returns a reference, so this sets the value the condition depends on. The story
  // then comes once in four seconds.
  gameevents::testData() = 2;
  for (int i = 0; i < 4; ++i) UpdateEventSystem(1);
  EXPECT_EQ(calls, "newPlayerStory");
}

}  // namespace
