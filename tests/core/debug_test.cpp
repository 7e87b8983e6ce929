/*
 * Follows an error from the throw to the log, the panel, the crash mail and the dump, and tries
 * the commands that look into a dump. `host::protect` catches the error and hands it to the
 * failure handler, which `qvebug::load` sets for the log. Handler, error settings, state providers
 * and host settings are shared by the whole process, so tests that change them put them back, or
 * later tests would meet them.
 */
#include <gtest/gtest.h>

#include "core/debug/commands.h"
#include "core/debug/crashmail.h"
#include "core/debug/dump.h"
#include "core/debug/framelocals.h"
#include "core/debug/qvebug.h"
#include "host/protect.h"
#include "host/settings.h"
#include "support/testdevice.h"

using namespace qv;

// Found by name in the calls that the log shows, though no other file knows it.
[[gnu::noinline]] static void breakSomething() {
  throw std::runtime_error("broken");
}

TEST(ErrorHandler, LogsAFailureAndWhereItCameFrom) {
  TestDevice device;
  qvebug::load();
  EXPECT_FALSE(host::protect([] { breakSomething(); }));
  // Taken off before the checks, so that nothing later in the process reports into this log.
  host::setFailureHandler({});
  ASSERT_GT(device.log.size(), 4u);
  EXPECT_EQ(device.log.front(), "[QVDebug|QVDebug]--------------------start--------------------qvebug");
  EXPECT_TRUE(device.log[1].ends_with("ERROR: broken"));
  EXPECT_EQ(device.log[2], "Stack traceback:");
  EXPECT_TRUE(device.log[3].starts_with("[0]\t"));
  // Sanitizers put a call of their own before it.
  const std::string innermost = device.log[3] + device.log[4];
  EXPECT_NE(innermost.find("breakSomething"), std::string::npos) << innermost;
  EXPECT_EQ(device.log.back(), "[QVDebug|QVDebug]--------------------end--------------------qvebug");
}

TEST(ErrorHandler, TellsOfAFailureInEveryFrameEverMoreSeldom) {
  TestDevice device;
  qvebug::load();
  for (int frame = 0; frame < 1000; frame++) host::protect([] { throw std::runtime_error("each frame"); });
  host::setFailureHandler({});
  EXPECT_EQ(std::count_if(device.log.begin(), device.log.end(),
                          [](const std::string& line) { return line.ends_with("ERROR: each frame"); }),
            9 + 9 + 9 + 1);
}

TEST(ErrorHandler, ShowsLinesOnThePanelInDebugModeOnly) {
  TestDevice device;
  std::vector<std::string> panel;
  // Starts from default settings whatever ran before, with debug mode off.
  errorHandling() = {};
  errorHandling().showError = [&](const std::string& line) {
    panel.push_back(line);
    // An error in the panel itself must not begin the log anew.
    if (panel.size() == 1) host::protect([] { throw std::runtime_error("panel"); });
  };
  host::setFailureHandler([](const std::string& message) { QVDebug(message); });
  QVDebug();
  EXPECT_TRUE(panel.empty());
  errorHandling().debug_mode = true;
  // Cleared so that log and panel both count the lines of the second call alone.
  device.log.clear();
  QVDebug();
  EXPECT_EQ(panel.size() + 1, device.log.size());
  host::setFailureHandler({});
  errorHandling() = {};
}

TEST(CrashReport, GoesOutOnceAndLeavesNothingBehind) {
  TestDevice device;
  std::vector<host::Mail> mails;
  auto deliver = [&](const host::Mail& mail) {
    // While the mail is being delivered two entries lie in the folder; at the end it has to be
    // empty, although the answer here is "refused".
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(device.folder), {}), 2);
    mails.push_back(mail);
    return std::string("refused");
  };
  // The line break in the name would begin a header of its own if it went into the mail as it is,
  // which is why the content is searched for Bcc below.
  const auto send = [&](const std::string& report) { senddumpfile(report, "Eve\r\nBcc: all@x", deliver); };
  errorHandling() = {};
  crashmail::load([] { return std::string(); });
  EXPECT_FALSE(errorHandling().enable_dump);
  // `load` has turned dumps off for want of a mailbox. Turning them on by hand shows that the
  // sender holds back by itself.
  errorHandling().enable_dump = true;
  errorHandling().senddumpfile = send;

  QVDebug("no mailbox yet");
  EXPECT_TRUE(mails.empty());

  // Each setting has its own name as its value, so a search of the log for crashMailPassword would
  // find the password itself.
  for (const char* name : {"crashMailServer", "crashMailAddress", "crashMailPassword"}) {
    host::provideSetting(name, name);
  }
  crashmail::load([] { return std::string(); });
  EXPECT_TRUE(errorHandling().enable_dump);
  // Set after `load`, so that whatever `load` installs cannot take the place of the test's sender.
  errorHandling().senddumpfile = send;
  // Two errors, one mail. The error before there was a mailbox has not used up that one.
  QVDebug("broken");
  QVDebug("broken again");
  ASSERT_EQ(mails.size(), 1u);
  const std::string& content = mails[0].content;
  EXPECT_EQ(content.find("Bcc"), std::string::npos);
  EXPECT_NE(content.find("Subject: =?UTF-8?B?"), std::string::npos);
  EXPECT_TRUE(std::filesystem::is_empty(device.folder));
  for (const std::string& line : device.log) EXPECT_EQ(line.find("crashMailPassword"), std::string::npos);

  for (const char* name : {"crashMailServer", "crashMailAddress", "crashMailPassword"}) {
    host::provideSetting(name, std::nullopt);
  }
  errorHandling() = {};
}

TEST(Dump, TellsTheStateOfEveryPart) {
  TestDevice device;
  provideState("player", [] {
    // The text looks like the notation for a reference to a table and ends in a line break; it
    // must come back as plain text.
    return Value::record({{"name", "#table: 3\n"}, {"heroes", Value::list({3, 1})}});
  });
  // A provider that throws costs its own part of the dump and leaves the others whole.
  provideState("broken", []() -> Value { throw std::runtime_error("no state"); });
  const std::filesystem::path file = qvdebug::dump();
  Value dump = qvdebug::loaddump(file);
  EXPECT_EQ(dump["state"]["player"]["name"].text(), "#table: 3\n");
  EXPECT_EQ(dump["state"]["broken"].text(), "failed: no state");
  EXPECT_GT(dump["stack"].size(), 0u);
  // With the limit 1 the list lies too deep and is replaced by a mark.
  EXPECT_EQ(DumpCreate(1)["state"]["player"]["heroes"].text(), "#no_data");

  // `p` follows the words as keys, counting lists from 1. A single value is printed bare, a table
  // as lines of type, key and value.
  EXPECT_EQ(runCommand("p player heroes 1"), "3\n");
  EXPECT_EQ(runCommand("p player heroes"), "\tnumber\t1\t3\n\tnumber\t2\t1\n");
  EXPECT_EQ(runCommand("nonsense 1"), "no command \"nonsense\"; try help");
  // An empty function takes a provider away again, so the answers below come from the file.
  provideState("player", {});
  provideState("broken", {});
  // What was written can still be looked at.
  EXPECT_NE(runCommand("loaddump " + file.string()).find("Stack traceback:\n[1]\t"),
            std::string::npos);
  EXPECT_EQ(runCommand("p dump state player heroes 2"), "1\n");
}

// "torn" fails at once, "envelope" fails one call deeper, and other letters return. The lambda
// reads `letter` by reference, so `locals` must be declared inside the call whose variables it
// shows.
[[gnu::noinline]] void deliver(const std::string& letter) {
  const FrameLocals locals([&] { return Value::record({{"letter", letter}}); });
  if (letter == "torn") breakSomething();
  if (letter == "envelope") deliver("torn");
}

[[gnu::noinline]] void walkRound(const std::vector<std::string>& letters) {
  int street = 0;
  const FrameLocals locals([&] { return Value::record({{"street", street}}); });
  for (const std::string& letter : letters) {
    // Counted before the delivery, so the street told after a failure is that of the letter that
    // failed.
    ++street;
    deliver(letter);
  }
}

TEST(Dump, TellsWhatTheCallsWorkedOnThatAnErrorHasEnded) {
  Value dump;
  const auto walk = [&](const std::vector<std::string>& letters) {
    try {
      walkRound(letters);
    } catch (const std::exception&) {
      // By now the calls have ended and their variables are gone; the dump relies on what was kept
      // while the error passed through.
      dump = DumpCreate();
    }
  };
  // The first walk leaves locals behind that must not turn up in the dump of the second.
  walk({"torn"});
  walk({"whole", "envelope", "late"});
  std::vector<Value> told;
  for (const Value::Entry& frame : dump["stack"].entries()) {
    if (frame.value["locals"].size() > 0) told.push_back(frame.value);
  }
  // Innermost first: "torn", the "envelope" that led to it, and the round at street 2, as "whole"
  // went through and "late" was not reached.
  ASSERT_EQ(told.size(), 3u);
  EXPECT_EQ(told[0]["locals"]["letter"].text(), "torn");
  EXPECT_NE(told[0]["func"].text().find("deliver"), std::string::npos);
  EXPECT_EQ(told[1]["locals"]["letter"].text(), "envelope");
  EXPECT_EQ(told[2]["locals"]["street"].integer(), 2);
  EXPECT_NE(p(told[2]).find("debug_test.cpp>\nlocal varibles:\n\tstreet\t2\n"), std::string::npos)
      << p(told[2]);
  // Later looks at the stack find nothing of it.
  const Value now = stateOf("stack");
  for (const Value::Entry& frame : now.entries()) EXPECT_EQ(frame.value["locals"].size(), 0u);
}

TEST(Dump, TellsTheLastErrorsLongAfterThem) {
  TestDevice device;
  for (int i = 1; i <= 12; ++i) QVDebug("error " + std::to_string(i));
  qvebug::load();
  host::protect([] { deliver("torn"); });
  host::setFailureHandler({});
  const Value errors = DumpCreate()["state"]["errors"];
  // Twelve errors and the one from `deliver` make 13. Ten are kept, so the oldest left is number 4
  // and the newest is the tenth.
  ASSERT_EQ(errors.size(), 10u);
  EXPECT_EQ(errors[1]["message"].text(), "error 4");
  EXPECT_NE(errors[1]["stack"][1]["func"].text().find("TestBody"), std::string::npos);
  EXPECT_EQ(errors[10]["message"].text(), "broken");
  bool told = false;
  for (const Value::Entry& frame : errors[10]["stack"].entries())
    told |= frame.value["locals"]["letter"] == Value("torn");
  EXPECT_TRUE(told) << runCommand("p errors 10 stack");
}

// Spaces around words and the line end are dropped, and quotes hold two words together.
TEST(Commands, GetTheirWords) {
  CommandArguments heard;
  addCommand("say", "says something", [&](const CommandArguments& arguments) {
    heard = arguments;
    return std::string("said");
  });
  EXPECT_EQ(runCommand("  say  \"two words\" 3\r\n"), "said");
  EXPECT_EQ(heard, (CommandArguments{"two words", "3"}));
}
