/*
 * Asks the game server and the practice account server what they wait for, and checks that the
 * wait ends early when there is work. Each test alternates between asking for a reason to wake and
 * polling that reason away, so the order of the calls matters.
 */
#include "game.h"
#include "net/shortframes.h"
#include "practice/accountserver.h"

// A server that nobody needs sleeps, and wakes for whatever brings somebody on.
namespace qv {
namespace {

using WaitingTest = GameTest;

// True if something came before the seconds ran out. With 0 it is a mere look at the present
// state.
template <typename Server>
bool wakes(const Server& server, double seconds = 5) {
  host::Waiting waiting(seconds);
  server.expect(waiting);
  return waiting.wait();
}

TEST_F(WaitingTest, ForARequestItsAnswerAndTheEnd) {
  signIn();
  while (wakes(*server, 0)) run(1);
  send(upmsg("buy_vitality"), "buy_vitality");
  EXPECT_TRUE(wakes(*server)) << "somebody asks";
  server->poll();
  EXPECT_TRUE(wakes(*server)) << "the answer wants to go out";
  server->poll();
  EXPECT_FALSE(wakes(*server, 0));
  closeConnect();
  EXPECT_TRUE(wakes(*server)) << "a client leaves";
  server->poll();
  EXPECT_FALSE(wakes(*server, 0));
}

TEST_F(WaitingTest, NotForWhoLeavesBeforeHisAnswerIsMade) {
  practice::AccountServer accounts({});
  ASSERT_TRUE(accounts.start(0));
  host::TcpSocket caller;
  caller.connect("127.0.0.1", accounts.port());
  ASSERT_EQ(caller.poll(1), host::TcpSocket::State::Open);
  EXPECT_TRUE(wakes(accounts)) << "a client comes";
  accounts.poll();
  Message registration("loginup", "up");
  registration["create_user"]["email"] = "anna@example.org";
  registration["create_user"]["passwd"] = "secret";
  caller.send(packShortFrame(registration.serialize()));
  EXPECT_TRUE(wakes(accounts));
  accounts.poll();
  caller.close();
  EXPECT_FALSE(wakes(accounts));
}

}  // namespace
}  // namespace qv
