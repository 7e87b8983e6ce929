/*
 * Sends an empty request for each known type whose reply key the downward schema has, hands a
 * made-up reply straight to dispatch, without waiting for a server, and checks that the request
 * ends as answered.
 */
#include "net/game.h"
#include "net/replykeys.h"
#include "net/requestentry.h"

namespace qv {
namespace {

// Also a reply that changes nothing in the player model reaches whoever asked.
TEST_F(GameTest, EveryKindOfReplyAnswersItsRequest) {
  int kinds = 0;
  for (const std::string& field : upmsg("up_msg").knownNames()) {
    const std::string type = field.substr(1);
    const std::string key = replyKeyOf(type, upmsg("up_msg"));
    if (!downmsg("down_msg").knows(key)) continue;
    ++kinds;
    bool answered = false;
    send(upmsg(type), type, Request{.ended = [&](bool byReply) { answered = byReply; }});
    Message reply = downmsg("down_msg");
    if (key == "_svr_time") {
      reply[key] = 1;
    } else {
      reply[key].makeRecord();
    }
    dispatch(reply);
    EXPECT_TRUE(answered) << type;
    resetNetwork();
  }
  // Without a lower bound the test would pass even if the loop skipped everything.
  EXPECT_GT(kinds, 50);
  EXPECT_EQ(failures, std::vector<std::string>());
}

}  // namespace
}  // namespace qv
