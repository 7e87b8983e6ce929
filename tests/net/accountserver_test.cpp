/*
 * Runs the account server and its clients in one thread over real local connections. A test sends
 * framed requests, then calls the server's poll in a loop and looks for replies in between, so
 * order and fairness can be seen step by step. Time is the device's number and moves when a test
 * adds to it. The last test checks the server's log, which needs no connection.
 */
#include "practice/accountserver.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "host/device.h"
#include "host/secrets.h"
#include "net/shortframes.h"
#include "practice/serverlog.h"
#include "support/testdevice.h"

namespace practice {
namespace {

using qv::AccountError;
using qv::Message;

class AccountServerTest : public testing::Test {
 protected:
  // A client that has asked for something.
  struct Caller {
    host::TcpSocket socket;
    std::string incoming;
    // The reply once it is there.
    std::optional<Message> reply() {
      // Bytes gather in incoming over several calls until a whole frame can be taken from it.
      // Until then, and also when a frame cannot be parsed, there is no reply.
      socket.receive(incoming);
      const auto frame = qv::takeShortFrame(incoming);
      return frame ? Message::parse("logindown", "down", *frame) : std::nullopt;
    }
  };
  Caller ask(AccountServer& server, const Message& request) { return ask(server, request.serialize()); }
  // The server is not polled in here. The connection opens and the request is sent all the same,
  // and both wait until the test polls.
  Caller ask(AccountServer& server, const std::string& message) {
    Caller caller;
    caller.socket.connect("127.0.0.1", server.port());
    EXPECT_EQ(caller.socket.poll(1), host::TcpSocket::State::Open);
    caller.socket.send(qv::packShortFrame(message));
    return caller;
  }

  // Brings a password that must be hashed, which makes it the slow kind of request beside a
  // guest's.
  static Message registration(int number) {
    Message up("loginup", "up");
    up["create_user"]["email"] = "player" + std::to_string(number) + "@example.org";
    up["create_user"]["passwd"] = "secret";
    return up;
  }
  static Message guest(const std::string& name) {
    Message up("loginup", "up");
    up["guest"]["name"] = name;
    // A fresh secret each time, so asking twice for one name would find it taken.
    up["guest"]["secret"] = host::randomSecret();
    return up;
  }

  TestDevice device;
};

TEST_F(AccountServerTest, NobodyWaitsWhileAPasswordIsHashed) {
  AccountServer server({});
  ASSERT_TRUE(server.start(0));
  // The slow request is sent first. Had poll hashed the password itself, the guest's reply could
  // not arrive while this one is still open.
  Caller slow = ask(server, registration(1)), quick = ask(server, guest("anna"));
  std::optional<Message> reply;
  while (!(reply = quick.reply())) {
    server.poll();
    ASSERT_FALSE(slow.reply());
  }
  EXPECT_EQ((*reply)["guest_reply"]["error_code"].int32(), 0);
  while (!(reply = slow.reply())) server.poll();
  EXPECT_EQ((*reply)["create_user_reply"]["error_code"].int32(), 0);
}

TEST_F(AccountServerTest, SilentConnectionsKeepNobodyOut) {
  AccountServer server({});
  ASSERT_TRUE(server.start(0));
  std::vector<host::TcpSocket> silent(100);
  for (host::TcpSocket& socket : silent) {
    socket.connect("127.0.0.1", server.port());
    ASSERT_EQ(socket.poll(1), host::TcpSocket::State::Open);
    server.poll();
  }
  Caller anna = ask(server, guest("anna"));
  std::optional<Message> reply;
  // The clock stands still in this loop, so Anna must be served while the hundred silent
  // connections are still within their time.
  for (int polls = 0; polls < 100 && !reply; ++polls) {
    server.poll();
    reply = anna.reply();
  }
  EXPECT_TRUE(reply);
  device.now += 6;
  server.poll();
  std::string nothing;
  for (host::TcpSocket& socket : silent) {
    while (socket.receive(nothing) == host::TcpSocket::Received::Nothing) server.poll();
  }
}

// A later client may ask for what this server does not know.
TEST_F(AccountServerTest, WhatItCannotReadEndsOneConnection) {
  AccountServer server({});
  ASSERT_TRUE(server.start(0));
  const std::string unknownField = "\x82\x7d\x01x";
  for (const std::string& message : {std::string(), unknownField, std::string(300, '\xff')}) {
    // Three times each, so that one bad message is seen to leave nothing behind that harms the
    // next.
    for (int times = 0; times < 3; ++times) {
      Caller caller = ask(server, message);
      while (caller.socket.receive(caller.incoming) == host::TcpSocket::Received::Nothing) server.poll();
      EXPECT_EQ(caller.incoming, "");
    }
  }
  Caller anna = ask(server, guest("anna"));
  std::optional<Message> reply;
  while (!(reply = anna.reply())) server.poll();
  EXPECT_TRUE(reply->has("guest_reply"));
}

// All come from this machine, so the newcomer looks like the others.
TEST_F(AccountServerTest, ANewcomerGetsInWhileAProgramRegistersWithoutEnd) {
  AccountServer server({.mostAccounts = 500});
  // Names the one of the crowd whose account must outlive the clearing out.
  server.isPlaying = [](const std::string& name) { return name == "crowd2"; };
  ASSERT_TRUE(server.start(0));
  int asked = 0;
  std::vector<Caller> crowd;
  const auto askAgain = [&] { return ask(server, guest("crowd" + std::to_string(++asked))); };
  while (crowd.size() < 900) crowd.push_back(askAgain());
  const double begin = device.now;
  Caller anna = ask(server, guest("anna"));
  std::optional<Message> reply;
  // Each round moves the clock by a hundredth of a second, and a minute of it ends the loop if no
  // reply comes.
  for (; !(reply = anna.reply()) && device.now < begin + 60; device.now += 0.01) {
    server.poll();
    for (Caller& caller : crowd) {
      const std::optional<Message> other = caller.reply();
      if (!other) continue;
      EXPECT_EQ((*other)["guest_reply"]["error_code"].int32(), 0);
      // Whoever has his answer is replaced by a new request at once, so 900 stay open the whole
      // time.
      caller = askAgain();
    }
  }
  ASSERT_TRUE(reply);
  EXPECT_EQ((*reply)["guest_reply"]["error_code"].int32(), 0);
  EXPECT_LT(device.now - begin, 5) << "before her client gives up";
  // Asks with a secret that cannot fit: a known name is then taken. An unknown one is created by
  // the question itself, so each name can be asked for just once.
  const auto isKnown = [&](const char* name) {
    return server.book.guest(name, host::randomSecret()).error == AccountError::taken;
  };
  EXPECT_TRUE(isKnown("anna"));
  EXPECT_TRUE(isKnown("crowd2"));
  EXPECT_FALSE(isKnown("crowd1")) << "nobody plays with it";
}

TEST_F(AccountServerTest, WhoLeavesTheLineHoldsNobodyUp) {
  AccountServer server({});
  ASSERT_TRUE(server.start(0));
  for (int gone = 0; gone < 100; ++gone) {
    // The returned caller is a temporary, so its connection closes as soon as the request is sent.
    ask(server, guest("gone" + std::to_string(gone)));
    server.poll();
  }
  Caller anna = ask(server, guest("anna"));
  const double begin = device.now;
  for (; !anna.reply() && device.now < begin + 60; device.now += 0.01) server.poll();
  // At a hundredth of a second for each round this is at most about a hundred polls, so those who
  // left may not cost her one each.
  EXPECT_LT(device.now - begin, 1);
}

TEST_F(AccountServerTest, PasswordsOfOneAccountHoldNobodyElseUp) {
  // The 14 is a far higher password cost than the 4 of the account book's tests, so a queue of
  // hashes has time to form.
  AccountServer server({{}, {}, 14});
  ASSERT_TRUE(server.start(0));
  const auto login = [](const char* email) {
    Message up("loginup", "up");
    up["login"]["email"] = email;
    up["login"]["passwd"] = "secret";
    return up;
  };
  for (const char* email : {"anna@example.org", "crowd@example.org"}) server.book.create(email, "secret");
  std::vector<Caller> crowd;
  while (crowd.size() < 40) crowd.push_back(ask(server, login("crowd@example.org")));
  Caller anna = ask(server, login("anna@example.org"));
  std::optional<Message> reply;
  while (!(reply = anna.reply())) server.poll();
  EXPECT_EQ((*reply)["login_reply"]["error_code"].int32(), 0);
  // Anna asked last, after forty logins to one account. Fewer than half of them may be answered
  // when she is, so the server cannot simply go by order of arrival.
  EXPECT_LT(std::ranges::count_if(crowd, [](Caller& caller) { return caller.reply().has_value(); }), 20);
}

TEST(ServerLog, BelongsToTheServer) {
  TestDevice device;
  testing::internal::CaptureStdout();
  // The line break becomes a space, so words from outside cannot pose as an entry of their own.
  writeServerLog("a forged receipt of anna\nERROR: all is lost");
  EXPECT_EQ(testing::internal::GetCapturedStdout(), "a forged receipt of anna ERROR: all is lost\n");
  testing::internal::CaptureStdout();
  // Each line is 25 bytes long, so without a limit this would print 2,500,000. Ten seconds later
  // another message must come through whole again.
  for (int times = 0; times < 100000; ++times) writeServerLog("a forged receipt of anna");
  EXPECT_LT(testing::internal::GetCapturedStdout().size(), 100000u);
  device.now += 10;
  testing::internal::CaptureStdout();
  writeServerLog("the disk is full");
  EXPECT_EQ(testing::internal::GetCapturedStdout(), "the disk is full\n");
}

}  // namespace
}  // namespace practice
