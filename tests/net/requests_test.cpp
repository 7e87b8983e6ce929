/*
 * Drives the client's network code against a practice server that can be told to misbehave: a test
 * arms a field of server->mischief, sends a request and lets settle, until, run or proc_net move
 * things on. The client's model is player, the server's is theirs(), and many tests end by
 * comparing the two or by counting calls of handler and ended. Tests move time by hand, so a new
 * day costs one addition. Where the two sides are compared, signing in comes first, as it gives
 * them a common start.
 */
#include <random>

#include "core/time.h"
#include "game.h"
#include "host/cipher.h"
#include "host/socket.h"
#include "net/errorinfo.h"
#include "net/frames.h"
#include "net/replykeys.h"
#include "net/requestdata.h"
#include "net/requestentry.h"
#include "net/statements.h"
#include "player/dailycounts.h"
#include "player/digest.h"
#include "practice/visit.h"

// How requests and their answers travel, over bad lines, too.
namespace qv {
namespace {

// The connection breaks in the middle of a purchase, in every way it can.
TEST_F(GameTest, AnInterruptedPurchaseHappensOnce) {
  signIn();
  theirs().setrmb(1000);
  player.setrmb(1000);
  int bought = 0;
  // Pointers to members let one loop body arm a different trouble in each round. Three troubles,
  // with and without a restart, make six purchases.
  for (int practice::Mischief::*trouble :
       {&practice::Mischief::lose, &practice::Mischief::drop, &practice::Mischief::cut}) {
    for (bool restarted : {false, true}) {
      server->mischief.*trouble = 1;
      std::int64_t before = player.rmb();
      int cost = getBuyVitalityCost(player).value();
      int answers = 0;
      int ends = 0;
      // Emptied so that the check further down proves a new offer, not one left over from the
      // round before.
      retry = nullptr;
      send(upmsg("buy_vitality"), "buy_vitality",
           Request{.data = BuyVitality{cost},
                   .handler = [&](const Reply&) { ++answers; },
                   .ended = [&](bool answered) { ends += answered ? 1 : 100; }});
      // The counter falls back to 0 once the server has played its trick. Going on earlier could
      // let the trouble hit the second attempt instead of the first.
      ASSERT_TRUE(until([&] { return server->mischief.*trouble == 0; }));
      ASSERT_TRUE(until(isDisconnected));
      // The restarted server must still know the account, since the balances and counts below are
      // compared with it.
      if (restarted) startServer();
      proc_net(17);
      ASSERT_TRUE(retry);
      retry();
      ASSERT_TRUE(until([&] { return answers > 0; }));
      EXPECT_EQ(answers, 1);
      EXPECT_EQ(ends, 1);
      // Whether the request or its answer was lost, sending it again may charge the cost once and
      // no more.
      EXPECT_EQ(player.rmb(), before - cost);
      EXPECT_EQ(theirs().rmb(), player.rmb());
      // The expected counts run 1, 2, 1, 2, 1, 2, because the clock moves on a day after each
      // second purchase.
      EXPECT_EQ(getVitalityBuyTimes(player), ++bought % 2 == 0 ? 2 : 1);
      EXPECT_EQ(player.getVitality(), theirs().getVitality());
      if (bought % 2 == 0) time += 86400;  // two purchases a day
    }
  }
}

// Base for tests with many purchases in a row: the account gets a recharge sum and diamonds that
// leave room for them, and countAlike compares what both sides hold afterwards. It needs no retry
// by the caller, so differences have to be mended by the client itself.
class StormTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    signIn();
    theirs().setRechargeSum(100000);
    theirs().setrmb(1000000);
    // The server's record was changed behind the client's back, so the client takes it over here.
    // A copy is needed because records are handles on shared content; with one record for both, a
    // comparison could not fail.
    player.setup(theirs().record().copy());
  }
  void buyVitality() {
    // Without a price the purchase is still sent, with a cost of 0, and the server has to decide
    // about it.
    int cost = getBuyVitalityCost(player).value_or(0);
    send(upmsg("buy_vitality"), "buy_vitality", Request{.data = BuyVitality{cost}});
  }
  // What the player sees, and what the next purchase costs.
  bool countAlike() {
    // settle() stands first because the figures may differ while answers are on their way; if it
    // fails, nothing is compared.
    return settle() && player.rmb() == theirs().rmb() && player.getVitality() == theirs().getVitality() &&
           getVitalityBuyTimes(player) == getVitalityBuyTimes(theirs());
  }
};

// Nobody asks again for the lost answers, and what is bought next has the price of an old count.
TEST_F(StormTest, AfterABadLineTheClientHasWhatTheServerHas) {
  for (int practice::Mischief::*trouble :
       {&practice::Mischief::lose, &practice::Mischief::drop, &practice::Mischief::cut}) {
    server->mischief.*trouble = 1;
    buyVitality();
    ASSERT_TRUE(until(isDisconnected));
    // Sent without calling retry for the first one, so the client prices it by a count that may
    // lack the purchase before.
    buyVitality();
    EXPECT_TRUE(countAlike());
  }
  // Three troubles with two purchases each make six requests, and one of them leaves no purchase
  // on either side.
  EXPECT_EQ(getVitalityBuyTimes(player), 5);

  // The screen that would have booked its costs closes before the answer.
  std::optional<Lifetime> screen(std::in_place);
  send(upmsg("buy_vitality"), "buy_vitality", *screen, [](const Reply&) { player.subrmb(50); });
  // With its owner gone the handler no longer subtracts the 50, so the balances can agree only if
  // the client learns the new one in another way.
  screen.reset();
  EXPECT_TRUE(countAlike());
  EXPECT_TRUE(failures.empty());
}

// The price that the client knows is that of the day before, and by its own clock that day may still last.
TEST_F(StormTest, APurchaseAtTheTurnOfTheDayCostsWhatTheServerTakes) {
  for (const int lag : {0, 1}) {
    // Looks for the last second of the current day. Starting one second ahead makes the second
    // round find the next turn, not the one just passed.
    auto turn = static_cast<std::int64_t>(time) + 1;
    while (!checkTwoDateod(turn, turn + 1)) ++turn;
    // Stops half a second before the turn: if the day's last second is 999, the clock now shows
    // 999.5, and adding 1 below gives 1000.5, which is the next day.
    pass(static_cast<double>(turn) + 0.5 - time);
    for (int purchase = 0; purchase < 3; ++purchase) {
      // With a lag of 1 the client's idea of server time stays a second behind, so its own day has
      // not ended when the server's has.
      if (purchase == 2) serverClock().time_diff = -lag;
      buyVitality();
      // Moved after sending: the client has priced a third purchase of the old day, while the
      // server meets it as the first of the new one.
      if (purchase == 2) time += 1;
      EXPECT_TRUE(countAlike()) << lag;
    }
    // The two purchases before the turn belong to the old day, so the third alone is counted.
    EXPECT_EQ(getVitalityBuyTimes(player), 1);
  }
}

// Sixty storms of eight steps mix troubles, refusals, retries and purchases at random; after each
// one the line is mended and both sides must agree.
TEST_F(StormTest, NoOrderOfTroublesLeavesADifference) {
  // The standard fixes the output of mt19937, and plain remainders avoid distributions, whose
  // results differ between libraries. A failing storm thus gets the same rolls again, but an added
  // or removed roll changes all that follow it.
  std::mt19937 dice(46);
  for (int storm = 0; storm < 60; ++storm) {
    for (int step = 0; step < 8; ++step) {
      switch (dice() % 6) {
        case 0:
          server->mischief.lose = 1;
          break;
        case 1:
          server->mischief.drop = 1;
          break;
        case 2:
          server->mischief.cut = 1;
          break;
        case 3:
          server->mischief.refusal = "operation_not_permit";
          break;
        case 4:
          closeConnect();
          break;
        default:
          break;
      }
      // The die is rolled only if there is an offer, so half of the offers are taken and the
      // others are passed over for a new purchase.
      if (retry && dice() % 2) {
        // The offer is taken out before it is called. Clearing it afterwards would wipe out a new
        // offer made during the call.
        std::exchange(retry, nullptr)();
      } else {
        buyVitality();
      }
      // From 0 to 19, so the next step may come before anything has travelled or when the answer
      // is already in.
      run(static_cast<int>(dice() % 20));
      if (dice() % 3 == 0) proc_net(17);
    }
    // Troubles that were armed but not used up must go, or they would strike while the line is
    // being mended.
    server->mischief = {};
    // Plays a player who insists: as long as a request is open and the line is down, it is sent
    // again. Comparing earlier would find purchases that one side does not know yet.
    while (openRequests() > 0) {
      run(100);
      if (isDisconnected()) reSend();
    }
    // The last answer itself may have been for a request of the storm.
    proc_net(5);
    ASSERT_TRUE(countAlike()) << storm;
    // A new day starts the count of purchases afresh for the next storm.
    pass(86400);
  }
}

TEST_F(GameTest, ARequestReachesAServerThatComesBackInTime) {
  signIn();
  server.reset();
  closeConnect();
  bool answered = false;
  send(upmsg("get_svr_time"), "get_svr_time", {}, [&](const Reply&) { answered = true; });
  // A hundred frames of 0.01 add up to 1, far below the 17 after which other tests here find a
  // retry offered.
  for (int frames = 0; frames < 100; ++frames) proc_net(0.01);
  startServer();
  time += 1;
  EXPECT_TRUE(until([&] { return answered; }));
  // The request went out by itself once the server was back; the player was not asked.
  EXPECT_FALSE(retry);
}

TEST_F(GameTest, ARecordSentAgainLeavesTheClockAlone) {
  signIn();
  time += 100;
  Message reset = downmsg("down_msg");
  reset["_reset"]["_user"] = theirs().record();
  // The odd sum is a mark that shows when the pushed record has been taken over.
  reset["_reset"]["_user"]["_money"] = 77;
  ASSERT_TRUE(server->push("tester", reset));
  ASSERT_TRUE(until([] { return player.money() == 77; }));
  EXPECT_EQ(getServerTime(), static_cast<std::int64_t>(time));

  // Nor does an answer that was long on its way set it back.
  std::int64_t told = 0;
  server->mischief.delay = 5;
  send(upmsg("get_svr_time"), "get_svr_time", {}, [&](const Reply&) { told = getServerTime(); });
  // Gives the request time to be served before the clock moves, so that the answer is old when it
  // comes.
  run(100);
  server->mischief.delay = 0;
  time += 7;
  // Changed on the server after that, so the client can learn of it only by asking once more.
  theirs().addrmb(500);
  ASSERT_TRUE(settle());
  // If the request was served at T and its answer is handled at T + 7, the handler must read T +
  // 7.
  EXPECT_EQ(told, static_cast<std::int64_t>(time));
  EXPECT_TRUE(until([&] { return player.rmb() == theirs().rmb(); })) << "so late, other figures are old, too";
}

TEST_F(GameTest, ARecordIsReadByTheServersClock) {
  signIn();
  constexpr int behind = 47;
  serverClock().setServerTime(static_cast<std::int64_t>(time) - behind);
  theirs().record()["_skill_level_up"]["_skill_levelup_chance"] = 1;
  // This text is no digest of the player's data, so the server has a reason to send its record
  // with the next answer.
  delaySend("behind", "important_data_md5", true);
  send(upmsg("get_svr_time"), "get_svr_time");
  ASSERT_TRUE(settle());
  // The countdown depends on the clock by which the record is read. Read with the client's slow
  // clock, it would be off by those 47 seconds.
  EXPECT_EQ(getSkillLvupNextCount(player), getSkillLvupNextCount(theirs()));
}

TEST_F(GameTest, ARefusalChangesNothingAndFreesTheButton) {
  signIn();
  server->mischief.refusal = "not_enough_diamonds";
  std::vector<std::string> calls;
  send(upmsg("buy_vitality"), "buy_vitality",
       Request{.data = BuyVitality{50},
               .handler = [&](const Reply&) { calls.push_back("handler"); },
               .ended = [&](bool answered) { calls.push_back(answered ? "answered" : "refused"); }});
  ASSERT_TRUE(settle());
  // On a refusal ended is the one callback that runs, which is why a caller has to release its
  // button there and not in the handler.
  EXPECT_EQ(calls, (std::vector<std::string>{"refused"}));
  EXPECT_EQ(errors, std::vector{errorText("not_enough_diamonds")});
  EXPECT_EQ(player.rmb(), 100);
  EXPECT_EQ(theirs().rmb(), 100);

  // What a player cannot afford is refused without any mischief, and nothing of it remains.
  Message draw = upmsg("tavern_draw");
  draw["_draw_type"] = 1;
  draw["_box_type"] = 3;
  send(std::move(draw), "tavern_draw", Request{.data = TavernDraw{"gold", false, true, false, 2590}});
  ASSERT_TRUE(settle());
  EXPECT_EQ(errors.size(), 2u);
  // The draw costs 2590 and the player holds 100. Equal digests show that the client kept nothing
  // of a draw it had prepared for.
  EXPECT_EQ(tomd5(player), tomd5(theirs()));
}

TEST_F(GameTest, ARefusedClientLearnsWhatTheServerHolds) {
  signIn();
  // Given on the server alone, so the two sides differ before the refusal, and the refusal has to
  // set that right.
  theirs().addrmb(500);
  server->mischief.refusal = "operation_not_permit";
  send(upmsg("query_data"), "query_data");
  EXPECT_TRUE(until([&] { return player.rmb() == theirs().rmb(); }));
}

TEST_F(GameTest, RepliesOfOneKindFindTheirOwnRequests) {
  signIn();
  std::vector<int> order;
  int mine = 0;
  for (int avatar : {1, 0, 1}) {  // avatar 0 is out of reach
    Message message = upmsg("set_avatar");
    message["_avatar"] = avatar;
    ++mine;
    send(std::move(message), "set_avatar",
         Request{.data = SetAvatar{avatar},
                 .handler = [&order, mine](const Reply&) { order.push_back(mine); },
                 .ended =
                     [&order, mine](bool answered) {
                       if (!answered) order.push_back(-mine);
                     }});
  }
  EXPECT_EQ(openRequests(), 3);
  ASSERT_TRUE(settle());
  // The second request is refused and reports -2 between the two answered ones. A reply matched by
  // type alone could end the wrong request.
  EXPECT_EQ(order, (std::vector<int>{1, -2, 3}));
}

TEST_F(GameTest, AClosedScreenIsNeverCalled) {
  signIn();
  std::vector<std::string> calls;
  auto screen = std::make_shared<int>(1);
  send(upmsg("get_svr_time"), "get_svr_time",
       Request{.owner = screen,
               .apply = [&](const Reply&) { calls.push_back("apply"); },
               .handler = [&](const Reply&) { calls.push_back("handler"); },
               .ended = [&](bool) { calls.push_back("ended"); }});
  // This ends the screen only if the request holds it weakly. The model must still take in the
  // answer, hence apply runs, while handler and ended belong to the screen and stay silent.
  screen.reset();
  ASSERT_TRUE(settle());
  EXPECT_EQ(calls, (std::vector<std::string>{"apply"}));
}

TEST_F(GameTest, FailuresInARowLeadBackToTheLogo) {
  signIn();
  bool logo = false;
  int ends = 0;
  networkHooks().returnToLogo = [&] { logo = true; };
  gameServer().port = 1;  // nobody is there
  closeConnect();
  send(upmsg("get_svr_time"), "get_svr_time",
       Request{.ended = [&](bool answered) { ends += answered ? 100 : 1; }});
  for (int failure = 1; failure <= 8; ++failure) {
    // Checked at the start of each round, so even after seven failures the request is still open
    // and the logo has not been called for.
    EXPECT_FALSE(logo);
    EXPECT_EQ(ends, 0);
    retry = nullptr;
    proc_net(17);
    // Seven failures offer a retry. The eighth offers none but ends the request as unanswered,
    // which makes ends 1, and returns to the logo.
    if (failure < 8) {
      ASSERT_TRUE(retry) << failure;
      retry();
    }
  }
  EXPECT_TRUE(logo);
  EXPECT_EQ(ends, 1);
}

TEST_F(GameTest, ErrorCodesAndForeignSessionsCloseTheConnection) {
  signIn();
  std::vector<int> codes;
  networkHooks().showServerError = [&](int code) { codes.push_back(code); };
  for (int code : {3, 4, 5, 6, 99}) {
    server->mischief.errorCode = code;
    send(upmsg("get_svr_time"), "get_svr_time");
    ASSERT_TRUE(until([&] { return !codes.empty() && codes.back() == code; }));
  }
  // The same player signs in elsewhere.
  theirs().record()["_sessionid"] = 12345;
  send(upmsg("get_svr_time"), "get_svr_time");
  // Five codes came from the loop; the sixth stems from the session number that no longer matches.
  ASSERT_TRUE(until([&] { return codes.size() == 6; }));
}

// The clock stands still and the other side stays, so nothing else ends the connection.
TEST_F(GameTest, ADamagedFrameEndsTheConnectionAtOnce) {
  signIn();
  host::TcpListener listener;
  // Port 0 lets the system pick a free one, which is then read back for the client.
  ASSERT_TRUE(listener.listen(0));
  gameServer().port = listener.port();
  // Offsets into the packed frame. The byte there becomes 100, which no longer fits an answer of
  // nine characters.
  constexpr size_t lengthOfFrame = 3, lengthOfBody = 12;
  for (size_t damaged : {lengthOfFrame, lengthOfBody}) {
    closeConnect();
    send(upmsg("get_svr_time"), "get_svr_time");
    // Declared outside the lambda so that the accepted connection stays open until the check is
    // over; otherwise its closing could pass for the client's reaction.
    host::TcpSocket line;
    ASSERT_TRUE(until([&] {
      line = listener.accept();
      return line.state() == host::TcpSocket::State::Open;
    }));
    std::string frame = frames::pack(frames::ServerData{0, "an answer"});
    frame[damaged] = 100;
    line.send(frame);
    EXPECT_TRUE(until(isDisconnected)) << damaged;
  }
}

TEST_F(GameTest, ARequestThatWaitedInTheBackgroundIsOfferedAgain) {
  signIn();
  server->mischief.delay = 1000;
  int answers = 0;
  int cost = getBuyVitalityCost(player).value();
  send(upmsg("buy_vitality"), "buy_vitality",
       Request{.data = BuyVitality{cost}, .handler = [&](const Reply&) { ++answers; }});
  // The server has booked the purchase, but its answer is held back, so the client goes into the
  // background with the outcome unknown.
  ASSERT_TRUE(until([&] { return theirs().rmb() == 100 - cost; }));
  pauseConnect();
  Message report = upmsg("suspend_report");
  report["_gametime"] = 12.5;
  server->mischief.delay = 0;
  send(std::move(report), "suspend_report");
  sendDotInfoToServer(1);
  // Neither report may start the waiting display, and no offer may appear while the connection is
  // paused.
  EXPECT_FALSE(waiting().running);
  EXPECT_FALSE(retry);
  resumeConnect();
  // The offer comes with the resume itself, before any frame is run.
  ASSERT_TRUE(retry);
  // The report arrives first, and the purchase still happens once.
  ASSERT_TRUE(until([&] { return server->clients() > 0; }));
  run(1000);
  retry();
  ASSERT_TRUE(until([&] { return answers == 1; }));
  EXPECT_EQ(player.rmb(), 100 - cost);
  // The retry brings the held answer without a second charge; two charges would leave 100 - 2 *
  // cost.
  EXPECT_EQ(theirs().rmb(), 100 - cost);
}

TEST_F(GameTest, AReportIsNothingToWaitFor) {
  signIn();
  bool told = false;
  networkHooks().battleLog = [] { return "what happened"; };
  networkHooks().showBattleCheckFailed = [&] { told = true; };
  // Armed before both reports go out and meant to outlast them: no error after the reports, one
  // after get_svr_time.
  server->mischief.refusal = "operation_not_permit";
  Message failed = downmsg("down_msg");
  failed["_battle_check_fail"]["_checkid"] = 7;
  ASSERT_TRUE(server->push("tester", failed));
  ASSERT_TRUE(until([&] { return told; }));
  sendDotInfoToServer(1);
  EXPECT_FALSE(waiting().running);
  EXPECT_EQ(openRequests(), 0);
  // The server refuses the next request, and neither report in its place.
  run(100);
  EXPECT_TRUE(errors.empty());
  send(upmsg("get_svr_time"), "get_svr_time");
  ASSERT_TRUE(settle());
  EXPECT_EQ(errors.size(), 1u);
}

// A connection that was given up may deliver its last request long after it was sent again on another one.
TEST_F(GameTest, ARequestThatArrivesLateDoesNothing) {
  signIn();
  // Noted before the next request is answered. That request takes the account past this number, so
  // a message that bears it again is out of date.
  std::int64_t serial = server->accounts.find("tester")->answered.serial;
  send(upmsg("get_svr_time"), "get_svr_time");
  ASSERT_TRUE(settle());
  Message late = upmsg("up_msg");
  late["_serial"] = serial;
  late["_sdk_login"]["_session_key"] = getSessionKey();
  late["_buy_vitality"].makeRecord();
  host::TcpSocket old;
  old.connect("127.0.0.1", server->port());
  ASSERT_EQ(old.poll(1), host::TcpSocket::State::Open);
  old.send(host::XPACKET_DoLogin(1, 1) +
           frames::pack(frames::ClientData{false, "tester", host::mycrypto::encrypt(late.serialize(), "0")}));
  std::string answer;
  // The server closes the line instead of answering, and the balance below shows that the purchase
  // was not made.
  EXPECT_TRUE(until([&] { return old.receive(answer) == host::TcpSocket::Received::Closed; }));
  EXPECT_EQ(theirs().rmb(), 100);
}

// Whatever a client may send, be it without any content, gets an answer and upsets nobody.
TEST_F(GameTest, EveryRequestIsAnswered) {
  signIn();
  int requests = 0;
  const auto expectAnswer = [&](const Message& request, const std::string& name) {
    ++requests;
    int ended = 0;
    // ended counts refusals as well as answers; empty content may well be refused, but it must end
    // the request exactly once.
    send(request.copy(), request.type(), Request{.ended = [&](bool) { ++ended; }});
    ASSERT_TRUE(settle()) << name;
    EXPECT_EQ(ended, 1) << name;
  };
  for (const std::string& field : upmsg("up_msg").knownNames()) {
    // Field names start with an underscore that type names lack: _buy_vitality belongs to
    // buy_vitality.
    const std::string type = field.substr(1);
    // Reports have no answer.
    if (!practice::findRequest(type) || replyKeyOf(type, upmsg(type)).empty()) continue;
    expectAnswer(upmsg(type), type);
  }
  EXPECT_GT(requests, 50);
  for (const char* mode : {"ladder", "tbc", "excavate", "guild", "chat"}) {
    for (int guild : {0, 2}) {
      for (const std::string& part : upmsg(mode).knownNames()) {
        // The inner brackets matter: mode is a plain pointer, so adding to a string has to start
        // with part. The result looks like guild._join.
        const std::string name = mode + ("." + part);
        if (!practice::findRequest(name)) continue;
        // Set again for each request, because one before it may have changed the level or taken
        // the player out of the guild.
        theirs().record()["_level"] = 60;
        theirs().record()["_user_guild"]["_id"] = guild;
        Message request = upmsg(mode);
        request.at(part).makeRecord();
        expectAnswer(request, name);
      }
    }
  }
  EXPECT_GT(requests, 150);
  // The message is evaluated only when the check fails, so front() is not called on an empty list.
  EXPECT_TRUE(failures.empty()) << failures.front();
}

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
    // The server time is a plain number, while the other replies are records and count as present
    // once they are made, even if empty.
    if (key == "_svr_time") {
      reply.at(key) = 1;
    } else {
      reply.at(key).makeRecord();
    }
    dispatch(reply);
    EXPECT_TRUE(answered) << type;
    // Clears the session, so that this round's request cannot take the next reply; the player's id
    // has to be set again afterwards.
    endSession();
    setPuid("tester");
  }
  EXPECT_GT(kinds, 50);
  EXPECT_EQ(failures, std::vector<std::string>());
}

TEST_F(GameTest, ALessonLearntWhileTheRecordIsOnItsWayIsKept) {
  signIn();
  delaySend("another", "important_data_md5", true);
  send(upmsg("get_svr_time"), "get_svr_time");
  // Learnt after the request has left, so the record that comes back cannot contain it.
  setTutorialRecord(player, 2, 1);
  Message lessons = upmsg("tutorial");
  lessons["_record"] = player.record()["_tutorial"];
  delaySend(lessons, "tutorial");
  const std::int64_t gold = player.money();
  // A mark on the client alone: when the server's record replaces the client's, the extra coin
  // disappears.
  player.addMoney(1);
  ASSERT_TRUE(settle());
  EXPECT_EQ(player.money(), gold) << "the record has come";
  EXPECT_EQ(getTutorialRecord(player, 2), 1);
}

TEST_F(GameTest, DelayedMessagesRideUntilTheyAreAnswered) {
  signIn();
  Message record = upmsg("tutorial");
  record["_record"].add(1);
  record["_record"].add(4);
  delaySend(record, "tutorial");
  send(upmsg("get_svr_time"), "get_svr_time");
  ASSERT_TRUE(settle());
  // The list is read from 1, so lesson 2 is the second entry, 4.
  EXPECT_EQ(getTutorialRecord(theirs(), 2), 4);
  // A newer record is not taken for the one that was answered.
  delaySend(record, "tutorial");
  send(upmsg("get_svr_time"), "get_svr_time");
  // The queued message shares its content with this handle. Without the copy, the write below
  // would change the record that is already under way.
  record = record.copy();
  record["_record"] = std::vector<std::int64_t>{1, 5};
  delaySend(record, "tutorial");
  ASSERT_TRUE(settle());
  send(upmsg("get_svr_time"), "get_svr_time");
  ASSERT_TRUE(settle());
  // The answer to the request that carried 4 must not clear the waiting 5, which travels with the
  // next request.
  EXPECT_EQ(getTutorialRecord(theirs(), 2), 5);
  // Written on the server alone. If the answered record were still waiting, the next request would
  // carry it and turn 9 back into 5.
  setTutorialRecord(theirs(), 2, 9);
  send(upmsg("get_svr_time"), "get_svr_time");
  ASSERT_TRUE(settle());
  EXPECT_EQ(getTutorialRecord(theirs(), 2), 9);
  // One that is sent at once is newer than the one that waits.
  delaySend(record, "tutorial");
  record = record.copy();
  record["_record"] = std::vector<std::int64_t>{1, 6};
  send(record, "tutorial");
  ASSERT_TRUE(settle());
  send(upmsg("get_svr_time"), "get_svr_time");
  ASSERT_TRUE(settle());
  // The waiting 5 must not arrive after the 6 that was sent at once, or the older record would
  // win.
  EXPECT_EQ(getTutorialRecord(theirs(), 2), 6);
}

}  // namespace
}  // namespace qv
