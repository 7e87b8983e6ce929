/*
 * Builds messages by field name and checks them after a trip through bytes, values and edits. A
 * package and a type name select the schema, and names or values that do not suit it throw.
 * Reading along a path leaves the message as it was, writing creates the records on the way.
 * Records handed out are handles: a write through one shows in the message that holds it.
 */
#include "core/message.h"

#include <gtest/gtest.h>

#include "core/packing.h"

namespace qv {
namespace {

TEST(Message, KeepsWhatWasWrittenByNameOverTheWire) {
  Message sent("down", "down_msg");
  Message user = sent["_login_reply"]["_user"].makeRecord();
  user["_userid"] = 9007199254740993;  // no double holds this number
  // Packs 2000 above the ten bits of 335: 2000 * 1024 + 335 = 2048335.
  user["_items"].add(makebits(11, 2000, 10, 335));
  user["_heroes"].add()["_tid"] = 7;
  sent["_login_reply"]["_result"] = "success";
  // A zero that was assigned counts as set, which `has` confirms after parsing.
  sent["_svr_time"] = 0;
  sent["_sell_item_reply"]["_result"] = true;

  Message got = Message::parse("down", "down_msg", sent.serialize()).value();
  EXPECT_EQ(got.fieldNames(), (std::vector<std::string>{"_login_reply", "_svr_time", "_sell_item_reply"}));
  const Field read = got["_login_reply"]["_user"];
  EXPECT_EQ(read["_userid"].integer(), 9007199254740993);
  EXPECT_EQ(analyzeItem(read["_items"].integers().at(0)).amount, 2000);
  EXPECT_EQ(read["_heroes"].records().at(0)["_tid"].integer(), 7);
  EXPECT_TRUE(got["_login_reply"]["_result"] == "success");
  EXPECT_TRUE(got.has("_svr_time"));
  EXPECT_TRUE(got["_sell_item_reply"]["_result"].flag());
}

TEST(Message, KeepsWhatItDoesNotKnowUnlessItWasSent) {
  // A field that the schema of a hero does not have. It is put in a nested record, to show that
  // `parse` keeps and `receive` drops such fields below the top level as well.
  const std::string unknown = "\x82\x7d\x05later";
  Message hero = downmsg("hero");
  hero["_tid"] = 7;
  Message user("down", "user");
  user["_heroes"].add(Message::parse("down", "hero", hero.serialize() + unknown).value());
  EXPECT_NE(Message::parse("down", "user", user.serialize())->serialize().find(unknown), std::string::npos);
  EXPECT_EQ(Message::receive("down", "user", user.serialize())->serialize().find(unknown), std::string::npos);
  // Bytes that cannot be read give an empty result, not an exception.
  EXPECT_FALSE(Message::receive("down", "user", "\xff"));
}

TEST(Message, ReadingAnAbsentRecordDoesNotSetIt) {
  Message message("down", "down_msg");
  EXPECT_EQ(message["_login_reply"]["_user"]["_userid"].integer(-1), -1);
  EXPECT_EQ(message["_login_reply"]["_user"]["_items"].size(), 0u);
  EXPECT_FALSE(message["_login_reply"].present());
  // Neither record on this path exists yet; the assignment makes both.
  message["_login_reply"]["_user"]["_userid"] = 5;
  EXPECT_EQ(message["_login_reply"]["_user"]["_userid"].integer(), 5);
}

TEST(Message, NamesWhatTheSchemaLacks) {
  Message message("up", "up_msg");
  auto failure = [](auto call) -> std::string {
    try {
      call();
    } catch (const std::exception& error) {
      return error.what();
    }
    // When nothing is thrown the empty text lacks the name searched for, and the check fails.
    return "";
  };
  EXPECT_NE(failure([&] { message["_gold"] = 1; }).find("_gold"), std::string::npos);
  EXPECT_NE(failure([&] { Message("up", "enter_shop"); }).find("enter_shop"), std::string::npos);
  EXPECT_NE(failure([&] { message["_repeat"] = "once"; }).find("_repeat"), std::string::npos);
  // A number too large for the field is refused and not cut to fit.
  EXPECT_NE(failure([&] { message["_repeat"] = 1ll << 40; }).find("_repeat"), std::string::npos);
}

// Whoever holds one looks after it while others go, and nobody writes into what comes later.
TEST(Message, RecordsSurviveTheRemovalOfOthers) {
  Message user("down", "user");
  const auto tids = [&] {
    std::vector<int> all;
    for (const Message& hero : user["_heroes"].records()) all.push_back(hero["_tid"].int32());
    return all;
  };
  for (int tid = 1; tid <= 6; ++tid) user["_heroes"].add()["_tid"] = tid;
  const std::vector<Message> held = user["_heroes"].records();
  // Takes out 1 and 4, the tids that leave 1 when divided by 3.
  user["_heroes"].removeIf([](const Message& hero) { return hero["_tid"].integer() % 3 == 1; });
  EXPECT_EQ(tids(), (std::vector{2, 3, 5, 6}));
  // `hero` is a copy of the handle, yet the write reaches the record: 2 becomes 20 in `user`,
  // while the removed 1 becomes 10 for its holder alone.
  for (Message hero : held) hero["_tid"] = hero["_tid"].integer() * 10;
  // The new record has no tid and must read 0. A removed record used again would show 10 or 40
  // here.
  user["_heroes"].add()["_level"] = 7;
  EXPECT_EQ(tids(), (std::vector{20, 30, 50, 60, 0}));
  EXPECT_EQ(held.front()["_tid"].integer(), 10) << "a removed one is its holder's";
  user["_heroes"].keepLast(2);
  // Asking for more than the two that are left changes nothing.
  user["_heroes"].keepLast(3);
  EXPECT_EQ(tids(), (std::vector{60, 0}));
}

TEST(Message, TurnsIntoValuesAndBack) {
  Value fields =
      Value::record({{"_result", "success"},
                     {"_user", Value::record({{"_userid", 12}, {"_items", Value::list({1025, 3})}})}});
  Message message("down", "login_reply");
  message.set(fields);
  EXPECT_EQ(message.value(), fields);

  // Filled in another order than the value above, and still the bytes are the same.
  Message same("down", "login_reply");
  same["_user"]["_items"].add(1025);
  same["_user"]["_items"].add(3);
  same["_user"]["_userid"] = 12;
  same["_result"] = "success";
  EXPECT_EQ(same.serialize(), message.serialize());
}

TEST(Message, CompilesEverySchema) {
  // The tests above use the packages up and down; this one opens the other four too.
  for (auto [package, type] : {std::pair{"up", "up_msg"},
                               {"down", "down_msg"},
                               {"loginup", "up"},
                               {"logindown", "down"},
                               {"bcup", "battlecheck_reply"},
                               {"bcdown", "battlecheck"}}) {
    EXPECT_NO_THROW(Message(package, type)) << package;
  }
}

}  // namespace
}  // namespace qv
