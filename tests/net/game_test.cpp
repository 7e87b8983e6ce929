#include "game.h"

#include "core/datatable.h"
#include "net/dailycounts.h"
#include "net/digest.h"
#include "net/requestdata.h"
#include "net/stages.h"

namespace qv {
namespace {

TEST_F(GameTest, FightsAStageAndBothSidesCountAlike) {
  signIn();
  EXPECT_EQ(player.money(), 5000);
  EXPECT_EQ(player.getLevel(), 1);
  ASSERT_EQ(player.heroes.size(), 1u);
  EXPECT_EQ(tomd5(player), tomd5(theirs()));

  // What team preparation and the battle do around the two requests.
  const DataRow* stage = getDataTable("Stage")->row(1);
  delaySend(tomd5(player), "important_data_md5", true);
  Message enter = upmsg("enter_stage");
  enter["_stage_id"] = 1;
  std::int64_t seed = 0;
  send(std::move(enter), "enter_stage", Request{.handler = [&](const Reply& reply) {
         seed = reply.record["_rseed"].integer();
         player.addVitality(stage->integer("Vit Return") - stage->integer("Vitality Cost"));
       }});
  ASSERT_TRUE(settle());
  EXPECT_GT(seed, 0);

  Message exit = upmsg("exit_stage");
  exit["_result"] = 0;
  exit["_stars"] = 2;
  exit["_heroes"].add(1);
  send(std::move(exit), "exit_stage", Request{.data = ExitStage{1, 0}, .handler = [&](const Reply& reply) {
                                                EXPECT_TRUE(reply.success);
                                                takeStageReward(player, 1, 2, {player.getHero(1)},
                                                                getStageLoots(player));
                                                player.addVitality(-stage->integer("Vit Return"));
                                              }});
  ASSERT_TRUE(settle());
  EXPECT_EQ(getStageStar(player, 1), 2);
  EXPECT_EQ(getStageProgress(theirs()), 2);
  EXPECT_EQ(player.getVitality(), theirs().getVitality());
  EXPECT_EQ(tomd5(player), tomd5(theirs()));
  EXPECT_TRUE(failures.empty()) << failures.front();
}

TEST_F(GameTest, FirstDrawsMakeTheFirstTeam) {
  signIn();
  for (int box : {1, 3}) {
    Message draw = upmsg("tavern_draw");
    draw["_draw_type"] = 0;
    draw["_box_type"] = box;
    send(std::move(draw), "tavern_draw", Request{.data = TavernDraw{box == 1 ? "bronze" : "gold", true}});
    ASSERT_TRUE(settle());
  }
  EXPECT_EQ(player.ownHeroes().size(), 3u);
  EXPECT_EQ(player.money(), 5000);
  EXPECT_EQ(tomd5(player), tomd5(theirs()));
}

// The connection breaks in the middle of a purchase, in every way it can.
TEST_F(GameTest, AnInterruptedPurchaseHappensOnce) {
  signIn();
  theirs().setrmb(1000);
  player.setrmb(1000);
  int bought = 0;
  for (int practice::Mischief::*trouble :
       {&practice::Mischief::lose, &practice::Mischief::drop, &practice::Mischief::cut}) {
    for (bool restarted : {false, true}) {
      server->mischief.*trouble = 1;
      std::int64_t before = player.rmb();
      int cost = getBuyVitalityCost(player).value();
      int answers = 0;
      int ends = 0;
      retry = nullptr;
      send(upmsg("buy_vitality"), "buy_vitality",
           Request{.data = BuyVitality{cost},
                   .handler = [&](const Reply&) { ++answers; },
                   .ended = [&](bool answered) { ends += answered ? 1 : 100; }});
      ASSERT_TRUE(until([&] { return server->mischief.*trouble == 0; }));
      ASSERT_TRUE(until([] { return openRequests() == 0; }));
      if (restarted) startServer();
      proc_net(17);
      ASSERT_TRUE(retry);
      retry();
      ASSERT_TRUE(until([&] { return answers > 0; }));
      EXPECT_EQ(answers, 1);
      EXPECT_EQ(ends, 1);
      EXPECT_EQ(player.rmb(), before - cost);
      EXPECT_EQ(theirs().rmb(), player.rmb());
      EXPECT_EQ(getVitalityBuyTimes(player), ++bought % 2 == 0 ? 2 : 1);
      EXPECT_EQ(player.getVitality(), theirs().getVitality());
      if (bought % 2 == 0) time += 86400;  // two purchases a day
    }
  }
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
  EXPECT_EQ(calls, (std::vector<std::string>{"refused"}));
  EXPECT_EQ(errors, (std::vector<std::string>{"You do not have enough diamonds."}));
  EXPECT_EQ(player.rmb(), 100);
  EXPECT_EQ(theirs().rmb(), 100);

  // What a player cannot afford is refused without any mischief, and nothing of it remains.
  Message draw = upmsg("tavern_draw");
  draw["_draw_type"] = 1;
  draw["_box_type"] = 3;
  send(std::move(draw), "tavern_draw", Request{.data = TavernDraw{"gold", false, true, false, 2590}});
  ASSERT_TRUE(settle());
  EXPECT_EQ(errors.size(), 2u);
  EXPECT_EQ(tomd5(player), tomd5(theirs()));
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
    EXPECT_FALSE(logo);
    EXPECT_EQ(ends, 0);
    retry = nullptr;
    proc_net(17);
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
  ASSERT_TRUE(until([&] { return codes.size() == 6; }));
}

TEST_F(GameTest, ARequestThatWaitedInTheBackgroundIsOfferedAgain) {
  signIn();
  server->mischief.delay = 1000;
  int answers = 0;
  send(upmsg("get_svr_time"), "get_svr_time", Request{.handler = [&](const Reply&) { ++answers; }});
  until([] { return false; }, 1000);
  pauseConnect();
  Message report = upmsg("suspend_report");
  report["_gametime"] = 12.5;
  server->mischief.delay = 0;
  send(std::move(report), "suspend_report");
  EXPECT_FALSE(waiting().running);
  EXPECT_FALSE(retry);
  resumeConnect();
  ASSERT_TRUE(retry);
  retry();
  ASSERT_TRUE(until([&] { return answers == 1; }));
}

TEST_F(GameTest, DelayedMessagesRideUntilTheyAreAnswered) {
  signIn();
  Message record = upmsg("tutorial");
  record["_record"].add(1);
  record["_record"].add(4);
  delaySend(record, "tutorial");
  send(upmsg("get_svr_time"), "get_svr_time");
  ASSERT_TRUE(settle());
  EXPECT_EQ(getTutorialRecord(theirs(), 2), 4);
  setTutorialRecord(theirs(), 2, 9);
  send(upmsg("get_svr_time"), "get_svr_time");
  ASSERT_TRUE(settle());
  EXPECT_EQ(getTutorialRecord(theirs(), 2), 9);
}

}  // namespace
}  // namespace qv
