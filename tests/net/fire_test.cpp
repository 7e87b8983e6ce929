#include <random>

#include "game.h"
#include "host/application.h"
#include "host/cipher.h"
#include "net/frames.h"

// Frames that no honest peer sends, thousands of each kind.
namespace qv {
namespace {

constexpr int rounds = 10000;
constexpr long tolerable = 48 * 1024;  // kilobytes by which a process may grow

class FireTest : public GameTest {
 protected:
  std::string randomBytes(size_t most) {
    std::string bytes(dice() % most, '\0');
    for (char& byte : bytes) byte = static_cast<char>(dice());
    return bytes;
  }

  // A frame whose lengths disagree with its content in one place.
  std::string wrongLength(std::string frame) {
    size_t place = dice() % 3 == 0 ? 0 : frame.size() > 16 ? 8 + dice() % 8 : 0;
    frame[place] = static_cast<char>(frame[place] + 1 + dice() % 200);
    return frame;
  }

  // Fields that no schema has, behind what a message holds.
  std::string withUnknownFields(std::string message) {
    for (int i = 0; i < 4; ++i) {
      std::uint32_t tag = (2000 + dice() % 10000) << 3 | 2;
      for (; tag > 127; tag >>= 7) message += static_cast<char>((tag & 127) | 128);
      message += static_cast<char>(tag);
      std::string content = randomBytes(100);
      message += static_cast<char>(content.size());
      message += content;
    }
    return message;
  }

  std::string envelope() {
    Message message = upmsg("up_msg");
    message["_sdk_login"]["_session_key"] = getSessionKey();
    message["_get_svr_time"].makeRecord();
    return message.serialize();
  }

  std::mt19937 dice{20260109};
};

TEST_F(FireTest, TheServerStandsWhateverItIsSent) {
  signIn();
  server->accounts.create("other").player.record()["_sessionid"] = theirs().record()["_sessionid"].integer();
  long before = host::memoryUse();
  host::TcpSocket attacker;
  auto attack = [&](const std::string& frame) {
    if (attacker.state() != host::TcpSocket::State::Open) {
      attacker.connect("127.0.0.1", server->port());
      ASSERT_EQ(attacker.poll(1), host::TcpSocket::State::Open);
      attacker.send(host::XPACKET_DoLogin(1, 1));
    }
    attacker.send(frame);
    server->poll();
    std::string answer;
    attacker.receive(answer);
  };
  auto clientData = [&](std::string body) {
    return frames::pack(frames::ClientData{false, "other", host::mycrypto::encrypt(body, "0")});
  };
  for (int i = 0; i < rounds; ++i) attack(randomBytes(200));
  for (int i = 0; i < rounds; ++i) attack(wrongLength(clientData(envelope())));
  attacker.close();
  for (int i = 0; i < rounds; ++i) attack(clientData(withUnknownFields(envelope())));
  for (int i = 0; i < rounds; ++i) attack(clientData(randomBytes(100)));
  EXPECT_LT(host::memoryUse() - before, tolerable);
  attacker.close();

  // Whoever plays meanwhile notices nothing.
  bool answered = false;
  send(upmsg("get_svr_time"), "get_svr_time", Request{.handler = [&](const Reply&) { answered = true; }});
  EXPECT_TRUE(until([&] { return answered; }));
}

TEST_F(FireTest, TheClientStandsWhateverItIsSent) {
  signIn();
  std::int64_t money = player.money();
  long before = host::memoryUse();
  host::TcpListener listener;
  ASSERT_TRUE(listener.listen(0));
  gameServer().port = listener.port();
  closeConnect();
  host::TcpSocket attacker;
  auto attack = [&](const std::string& frame) {
    for (int tries = 0; attacker.state() != host::TcpSocket::State::Open; ++tries) {
      ASSERT_LT(tries, 100000);
      if (tries % 1000 == 0) send(upmsg("get_svr_time"), "get_svr_time");
      proc_net(0);
      attacker = listener.accept();
    }
    attacker.send(frame);
    proc_net(0);
    std::string request;
    attacker.receive(request);
  };
  auto serverData = [&](const std::string& body) {
    return frames::pack(frames::ServerData{0, host::mycrypto::encrypt(body, "0")});
  };
  Message time = downmsg("down_msg");
  time["_svr_time"] = 1767960000;
  for (int i = 0; i < rounds; ++i) attack(randomBytes(200));
  for (int i = 0; i < rounds; ++i) attack(wrongLength(serverData(time.serialize())));
  for (int i = 0; i < rounds; ++i) attack(serverData(withUnknownFields(time.serialize())));
  for (int i = 0; i < rounds; ++i) attack(serverData(randomBytes(100)));
  EXPECT_LT(host::memoryUse() - before, tolerable);
  EXPECT_EQ(player.money(), money);

  gameServer().port = server->port();
  closeConnect();
  signIn();
}

}  // namespace
}  // namespace qv
