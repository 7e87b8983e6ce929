#include "practice/accountserver.h"

#include <gtest/gtest.h>

#include "host/device.h"
#include "host/secrets.h"
#include "net/shortframes.h"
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
      socket.receive(incoming);
      const auto frame = qv::takeShortFrame(incoming);
      return frame ? Message::parse("logindown", "down", *frame) : std::nullopt;
    }
  };
  Caller ask(AccountServer& server, const Message& request) {
    Caller caller;
    caller.socket.connect("127.0.0.1", server.port());
    EXPECT_EQ(caller.socket.poll(1), host::TcpSocket::State::Open);
    caller.socket.send(qv::packShortFrame(request.serialize()));
    return caller;
  }

  static Message registration(int number) {
    Message up("loginup", "up");
    up["create_user"]["email"] = "player" + std::to_string(number) + "@example.org";
    up["create_user"]["passwd"] = "secret";
    return up;
  }
  static Message guest(const std::string& name) {
    Message up("loginup", "up");
    up["guest"]["name"] = name;
    up["guest"]["secret"] = host::randomSecret();
    return up;
  }

  TestDevice device;
};

TEST_F(AccountServerTest, NobodyWaitsWhileAPasswordIsHashed) {
  AccountServer server({});
  ASSERT_TRUE(server.start(0));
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

TEST_F(AccountServerTest, OneAddressRegistersAtASlowPace) {
  AccountServer server({{}, {}, 4}, std::launch::deferred);
  ASSERT_TRUE(server.start(0));
  int asked = 0;
  const auto answer = [&](const Message& request) {
    Caller caller = ask(server, request);
    std::optional<Message> reply;
    for (; !(reply = caller.reply()); device.now += 0.25) server.poll();
    return static_cast<AccountError>(reply->at(reply->fieldNames().front())["error_code"].int32());
  };
  const auto registered = [&](int times) {
    int count = 0;
    while (times-- > 0) count += answer(registration(++asked)) == AccountError::none;
    return count;
  };
  EXPECT_EQ(registered(25), 25) << "a whole class";
  EXPECT_LT(registered(100), 20);
  device.now += 600;
  EXPECT_EQ(registered(25), 25);
  EXPECT_EQ(answer(guest("anna")), AccountError::none);
}

TEST(Pace, EachAddressHasItsOwn) {
  TestDevice device;
  Pace pace(2, 10);
  EXPECT_TRUE(pace.allows("a") && pace.allows("a"));
  EXPECT_FALSE(pace.allows("a"));
  EXPECT_TRUE(pace.allows("b"));
  device.now += 10;
  EXPECT_TRUE(pace.allows("a"));
  EXPECT_FALSE(pace.allows("a"));
}

}  // namespace
}  // namespace practice
