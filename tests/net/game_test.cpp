#include "game.h"

#include <map>
#include <random>

#include "core/datatable.h"
#include "core/time.h"
#include "host/cipher.h"
#include "net/frames.h"
#include "net/notifydata.h"
#include "net/requestdata.h"
#include "net/statements.h"
#include "player/dailycounts.h"
#include "player/dailyjobs.h"
#include "player/digest.h"
#include "player/mercenary.h"
#include "player/readhero.h"
#include "player/record.h"
#include "player/stages.h"
#include "player/tavern.h"
#include "practice/visit.h"
#include "tables/items.h"

namespace qv {
namespace {

// Crafting, wearing, enchanting and selling change both sides by the same amounts.
TEST_F(GameTest, ItemsAreBookedAlikeOnBothSides) {
  auto table = [](const char* name, const char* rows) {
    provideDataTable(DataTable::parse(name, name, rows));
  };
  table("equip",
        "KN,N,N,N,N,N,N,S\nItem_ID,Quality,GS,+GS,Sell Price,Enhance Value,Level Requirement,Category\n"
        "101,2,3,1,50,10,1,EQUIP.PARTS\n118,2,9,2,200,30,1,EQUIP.SYNTHETICS\n");
  table("equipcraft",
        "KN,N,N,N,N,N,N\nItem_ID,Components,Component1,Component1 Count,Component2,Component2 Count,Expense\n"
        "118,2,101,,101,,300\n");
  table("hero_equip", "KN,KN,N\nHero_ID,Quality,Equip1 ID\n1,1,118\n");
  table("enhancement",
        "KN,N,N,N,N,N,N,N,N\nQuality,Max Level,Price 1,Price 2,Price 3,Price 4,Price 5,Unit Price,One-Click "
        "Unit Price\n"
        "2,2,20,40,,,,7,1\n");
  signIn();
  for (Player* who : {&player, &theirs()}) who->addEquip(101, 6);

  Message craft = upmsg("equip_synthesis");
  craft["_equip_id"] = 118;
  send(std::move(craft), "equip_synthesis", Request{.data = EquipCraft{118, {{101, 1}, {101, 1}}, 300}});
  Message wear = upmsg("wear_equip");
  wear["_hero_id"] = 1;
  wear["_item_pos"] = 1;
  send(std::move(wear), "wear_equip", Request{.data = PutOn{1, 1, 118}});
  Message enchant = upmsg("hero_equip_upgrade");
  enchant["_op_type"] = 1;
  enchant["_heroid"] = 1;
  enchant["_slot"] = 1;
  enchant["_materials"].add(packItem(101, 3));
  enchant["_materials"].add(packItem(118, 0));  // chosen and put back
  send(std::move(enchant), "hero_equip_upgrade", Request{.data = EquipUpgrade{1, 1, false, 210, {{101, 3}}}});
  Message sale = upmsg("sell_item");
  sale["_item"].add(packItem(101, 1));
  send(std::move(sale), "sell_item", Request{.data = SellItem{{{101, 1}}, 50}});
  ASSERT_TRUE(settle());
  ASSERT_TRUE(errors.empty() && failures.empty()) << (failures.empty() ? errors.front() : failures.front());
  EXPECT_EQ(player.money(), 5000 - 300 - 210 + 50);
  EXPECT_EQ(player.getHero(1)->getEquipExp(1), 30);
  EXPECT_TRUE(player.equip_qunty().empty());
  EXPECT_EQ(tomd5(player), tomd5(theirs()));
}

TEST_F(GameTest, TheFirstDrawsBringWhatTheyPromise) {
  signIn();
  std::vector<ItemAmount> drawn;
  const auto draw = [&](const char* box, bool free) {
    Message draw = upmsg("tavern_draw");
    draw["_box_type"] = tavernBoxType(box);
    draw["_free"] = free;
    const TavernCost cost = getTavernCost(box, false);
    send(std::move(draw), "tavern_draw",
         Request{.data = TavernDraw{box, free, false, cost.gold, cost.number},
                 .handler = [&](const Reply& reply) {
                   drawn.push_back(analyzeItem(reply.record["_item_ids"].integers().front()));
                 }});
    ASSERT_TRUE(settle());
    EXPECT_EQ(tomd5(player), tomd5(theirs()));
  };
  draw("bronze", true);
  draw("gold", true);
  EXPECT_EQ(player.ownHeroes().size(), 3u);
  EXPECT_EQ(player.money(), 5000);
  draw("gold", true);  // is not free again yet, whatever the client says
  EXPECT_EQ(errors.size(), 1u);
  ASSERT_EQ(drawn.size(), 2u);

  for (Player* who : {&player, &theirs()}) {
    who->addMoney(10000);
    who->setrmb(288);
  }
  draw("bronze", false);
  draw("gold", false);
  ASSERT_EQ(drawn.size(), 4u);
  EXPECT_EQ(itemProfile(drawn[2].id)->quality, 3);
  EXPECT_TRUE(isHero(drawn[3]));
  EXPECT_EQ(player.rmb(), 0);

  // The tutorial leads him there for the last soul stone of a hero.
  const int stone = readhero::getStoneid(45);
  for (Player* who : {&player, &theirs()}) {
    who->addMoney(10000);
    who->addEquip(stone, readhero::getStoneLack(*who, 45) - 1);
  }
  draw("bronze", false);
  EXPECT_EQ(drawn.back().id, stone);
}

TEST_F(GameTest, TheStarTraderTakesSoulStones) {
  signIn();
  theirs().addEquip(126, 30);
  std::mt19937_64 dice(1);
  practice::Visit visit(*server->accounts.find("tester"), server->accounts, dice);
  Message box = practice::inviteStarTrader(visit)["_star_goods"].records().front();
  ASSERT_EQ(box["_stone_id"].integer(), 126);
  Message draw = upmsg("tavern_draw");
  draw["_draw_type"] = 2;
  draw["_box_type"] = 5;
  size_t things = 0;
  for (int i = 0; i < 2; ++i) {
    send(draw.copy(), "tavern_draw", Request{.data = TavernDraw{"stone"}, .handler = [&](const Reply& reply) {
                                               things += reply.record["_item_ids"].size();
                                             }});
  }
  ASSERT_TRUE(settle());
  EXPECT_EQ(things, 1u);
  EXPECT_EQ(errors.size(), 1u) << "there was one such box";
  EXPECT_EQ(theirs().getEquipAmount(126), 30 - box["_stone_amount"].integer());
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
      ASSERT_TRUE(until(isDisconnected));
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

class StormTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    signIn();
    theirs().setRechargeSum(100000);
    theirs().setrmb(1000000);
    player.setup(theirs().record().copy());
  }
  void buyVitality() {
    int cost = getBuyVitalityCost(player).value_or(0);
    send(upmsg("buy_vitality"), "buy_vitality", Request{.data = BuyVitality{cost}});
  }
  // What the player sees, and what the next purchase costs.
  bool countAlike() {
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
    buyVitality();
    EXPECT_TRUE(countAlike());
  }
  EXPECT_EQ(getVitalityBuyTimes(player), 5);

  // The screen that would have booked its costs closes before the answer.
  std::optional<Lifetime> screen(std::in_place);
  send(upmsg("buy_vitality"), "buy_vitality", *screen, [](const Reply&) { player.subrmb(50); });
  screen.reset();
  EXPECT_TRUE(countAlike());
  EXPECT_TRUE(failures.empty());
}

TEST_F(StormTest, NoOrderOfTroublesLeavesADifference) {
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
      if (retry && dice() % 2) {
        std::exchange(retry, nullptr)();
      } else {
        buyVitality();
      }
      run(static_cast<int>(dice() % 20));
      if (dice() % 3 == 0) proc_net(17);
    }
    server->mischief = {};
    while (openRequests() > 0) {
      run(100);
      if (isDisconnected()) reSend();
    }
    // The last answer itself may have been for a request of the storm.
    proc_net(5);
    ASSERT_TRUE(countAlike()) << storm;
    pass(86400);
  }
}

TEST_F(GameTest, AnotherAccountBeginsWithItsOwnRecordAlone) {
  signIn();
  for (Player* who : {&player, &theirs()}) who->addHero(20);
  send(upmsg("get_maillist"), "get_maillist");
  record.increase("midasUse");
  Message notice = downmsg("down_msg");
  notice["_notify_msg"]["_personal_chat"] = 3;
  ASSERT_TRUE(server->push("tester", notice));
  ASSERT_TRUE(until([] { return openRequests() == 0 && getNotifyDataValue("ChatNotifyData"); }));
  EXPECT_EQ(player.mail_list->size(), 1u);
  Message tutorial = upmsg("tutorial");
  tutorial["_record"].add(7);
  delaySend(tutorial, "tutorial");

  setPuid("another");
  signIn();
  EXPECT_EQ(player.heroes.size(), 1u);
  EXPECT_FALSE(player.mail_list);
  EXPECT_EQ(record.get("midasUse"), 0);
  EXPECT_FALSE(getNotifyDataValue("ChatNotifyData"));
  EXPECT_EQ(server->accounts.find("another")->player.record()["_tutorial"].size(), 0u);
}

// Skill upgrades are spent before they are sent.
TEST_F(GameTest, ARecordFromTheServerLeavesOutWhatIsSpentAhead) {
  signIn();
  player.addMoney(-300);
  player.spentAhead = 300;
  player.setup(theirs().record().copy());
  EXPECT_EQ(player.money(), 4700);
}

TEST_F(GameTest, ARequestReachesAServerThatComesBackInTime) {
  signIn();
  server.reset();
  closeConnect();
  bool answered = false;
  send(upmsg("get_svr_time"), "get_svr_time", {}, [&](const Reply&) { answered = true; });
  for (int frames = 0; frames < 100; ++frames) proc_net(0.01);
  startServer();
  time += 1;
  EXPECT_TRUE(until([&] { return answered; }));
  EXPECT_FALSE(retry);
}

TEST_F(GameTest, ARecordSentAgainLeavesTheClockAlone) {
  signIn();
  time += 100;
  Message reset = downmsg("down_msg");
  reset["_reset"]["_user"] = theirs().record();
  reset["_reset"]["_user"]["_money"] = 77;
  ASSERT_TRUE(server->push("tester", reset));
  ASSERT_TRUE(until([] { return player.money() == 77; }));
  EXPECT_EQ(getServerTime(), static_cast<std::int64_t>(time));

  // Nor does an answer that was long on its way set it back.
  std::int64_t told = 0;
  server->mischief.delay = 5;
  send(upmsg("get_svr_time"), "get_svr_time", {}, [&](const Reply&) { told = getServerTime(); });
  run(100);
  server->mischief.delay = 0;
  time += 7;
  ASSERT_TRUE(settle());
  EXPECT_EQ(told, static_cast<std::int64_t>(time));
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
  int cost = getBuyVitalityCost(player).value();
  send(upmsg("buy_vitality"), "buy_vitality",
       Request{.data = BuyVitality{cost}, .handler = [&](const Reply&) { ++answers; }});
  ASSERT_TRUE(until([&] { return theirs().rmb() == 100 - cost; }));
  pauseConnect();
  Message report = upmsg("suspend_report");
  report["_gametime"] = 12.5;
  server->mischief.delay = 0;
  send(std::move(report), "suspend_report");
  sendDotInfoToServer(1);
  EXPECT_FALSE(waiting().running);
  EXPECT_FALSE(retry);
  resumeConnect();
  ASSERT_TRUE(retry);
  // The report arrives first, and the purchase still happens once.
  ASSERT_TRUE(until([&] { return server->clients() > 0; }));
  run(1000);
  retry();
  ASSERT_TRUE(until([&] { return answers == 1; }));
  EXPECT_EQ(player.rmb(), 100 - cost);
  EXPECT_EQ(theirs().rmb(), 100 - cost);
}

TEST_F(GameTest, AReportIsNothingToWaitFor) {
  signIn();
  bool told = false;
  networkHooks().battleLog = [] { return "what happened"; };
  networkHooks().showBattleCheckFailed = [&] { told = true; };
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
  EXPECT_TRUE(until([&] { return old.receive(answer) == host::TcpSocket::Received::Closed; }));
  EXPECT_EQ(theirs().rmb(), 100);
}

TEST_F(GameTest, DailyJobsBeginAnewWithTheGameDay) {
  constexpr int tenStages = 4;
  signIn();
  increaseDailyjobCount(theirs(), "FarmPVEStage", 10);
  auto claim = [&] {
    Message message = upmsg("job_rewards");
    message["_job"] = tenStages;
    send(std::move(message), "job_rewards");
    ASSERT_TRUE(settle());
  };
  // Neither a restart nor the next morning may lose or keep what was counted.
  server->accounts.save(*server->accounts.find("tester"));
  startServer();
  EXPECT_EQ(getDailyjobCount(theirs(), tenStages), 10);
  pass(86400);
  claim();
  claim();
  EXPECT_EQ(errors.size(), 2u) << "a refusal must not bring yesterday's count back";
  increaseDailyjobCount(theirs(), "FarmPVEStage", 3);
  signIn();
  EXPECT_EQ(getDailyjobCount(player, tenStages), 3);
  pass(86400);
  signIn();
  EXPECT_EQ(getDailyjobCount(player, tenStages), 0);
}

// The client's stores fill up while nobody asks the server for anything.
TEST_F(GameTest, GiftsComeOnTopOfWhatHasGrownSinceTheLastRequest) {
  constexpr int lunch = 1, lunchVitality = 60;
  signIn();
  theirs().record()["_vitality"]["_current"] = 10;
  theirs().record()["_vitality"]["_lastchange"] = static_cast<std::int64_t>(time);
  theirs().record()["_skill_level_up"]["_skill_levelup_chance"] = 1;
  pass(86400 + 1800);
  signIn();
  pass(600);
  growWithTime(player);
  const int before = player.getVitality(), points = getSkillLvupChance(player).points;
  Message claim = upmsg("job_rewards");
  claim["_job"] = lunch;
  send(std::move(claim), "job_rewards");
  ASSERT_TRUE(settle());
  EXPECT_TRUE(errors.empty()) << errors.front();
  EXPECT_EQ(theirs().getVitality(), before + lunchVitality);
  // Nor does a higher limit fill itself from the time when the store was full.
  theirs().setRechargeSum(100000);
  EXPECT_EQ(getSkillLvupChance(theirs()).points, points);
}

TEST_F(GameTest, ACrusadesChestHoldsWhatTheMapPromises) {
  signIn();
  theirs().record()["_level"] = 60;
  std::vector<Message> stages;
  send(modeRequest("tbc", "_open_panel"), "tbc", {},
       [&](const Reply& reply) { stages = reply.record["_info"]["_stages"].records(); });
  ASSERT_TRUE(settle());
  ASSERT_EQ(stages.size(), 15u);
  int stones = 0;
  for (int fight = 1; fight <= 15; ++fight) {
    Message crusade = server->accounts.find("tester")->stored["_crusade"].record();
    crusade.clear("_status");
    for (int other = 1; other <= 15; ++other) crusade["_status"].add(other == fight ? "passed" : "waiting");
    const std::int64_t money = theirs().money();
    std::map<int, int> held;
    for (const Message& promised : stages[fight - 1]["_rewards"].records()) {
      const int item = static_cast<int>(promised["_param1"].integer());
      if (promised["_type"] == "item") held[item] = theirs().getEquipAmount(item);
    }
    send(modeRequest("tbc", "_draw_reward", Value::record({{"_stage_id", fight}})), "tbc");
    ASSERT_TRUE(settle());
    for (const Message& promised : stages[fight - 1]["_rewards"].records()) {
      const int amount = static_cast<int>(promised["_param1"].integer());
      if (promised["_type"] == "gold") {
        EXPECT_EQ(theirs().money(), money + amount);
      }
      if (promised["_type"] != "item") continue;
      ++stones;
      EXPECT_EQ(theirs().getEquipAmount(amount), held[amount] + promised["_param2"].integer()) << fight;
    }
  }
  EXPECT_EQ(stones, 5);
  EXPECT_TRUE(errors.empty()) << errors.front();
}

TEST_F(GameTest, AnEvolutionTakesStonesAndGoldForAStar) {
  signIn();
  constexpr int own = 1, stranger = 10;
  for (Player* who : {&player, &theirs()}) {
    who->addMoney(1000000);
    for (int hero : {own, stranger}) who->addEquip(compositionOf(hero)->piece, 100);
  }
  ASSERT_FALSE(player.getHero(stranger));
  const int stars = player.getHero(own)->stars();
  for (int hero : {own, stranger}) {
    const int stone = compositionOf(hero)->piece;
    const bool joins = hero == stranger;
    const DataRow* row =
        getDataTable("HeroStars")
            ->row(joins ? lookupDataTable("Unit", "Initial Stars", hero).integer() : stars + 1);
    const int price = row->integer(joins ? "Summon Price" : "Upgrade Price");
    const int stones = row->integer(joins ? "Summon Fragments" : "Upgrade Fragments");
    const std::int64_t money = player.money();
    Message evolve = upmsg("hero_evolve");
    evolve["_heroid"] = hero;
    send(std::move(evolve), "hero_evolve", Request{.data = Evolve{hero, stone, stones, price}});
    ASSERT_TRUE(settle());
    EXPECT_EQ(player.money(), money - price);
    EXPECT_EQ(player.getEquipAmount(stone), 100 - stones);
    ASSERT_TRUE(player.getHero(hero));
    EXPECT_EQ(player.getHero(hero)->gs(), theirs().getHero(hero)->gs());
  }
  EXPECT_EQ(player.getHero(own)->stars(), stars + 1);
  EXPECT_EQ(tomd5(player), tomd5(theirs()));
}

TEST_F(GameTest, AHiredHeroIsPaidBeforeTheBattleHearsOfHim) {
  signIn();
  for (Player* who : {&player, &theirs()}) {
    who->record()["_level"] = 40;
    who->record()["_money"] = 9000;
  }
  send(modeRequest("guild", "_join", Value::record({{"_guild_id", 2}})), "guild");
  send(modeRequest("guild", "_query_hires", Value::record({{"_from", "stage"}})), "guild");
  ASSERT_TRUE(settle());
  ASSERT_FALSE(mercenary::offers().empty());
  HeroPtr hero = mercenary::offers().front();
  std::int64_t seen = 0;
  ListenEvent("HireMercenarySuccess", [&] { seen = player.money(); });
  Value wanted =
      Value::record({{"_uid", hero->mercenaryData->uid}, {"_heroid", hero->tid()}, {"_from", "stage"}});
  send(modeRequest("guild", "_hire_hero", wanted), "guild");
  ASSERT_TRUE(settle());
  EXPECT_EQ(seen, 9000 - hero->mercenaryData->cost);
  EXPECT_EQ(theirs().money(), seen);
}

TEST_F(GameTest, AGuildsVitalityIsBackWithTheGameDay) {
  auto vitality = [this] {
    signIn();
    std::int64_t left = 0;
    send(modeRequest("guild", "_open_pannel"), "guild", {},
         [&](const Reply& reply) { left = reply.record["_info"]["_vitality"].integer(); });
    EXPECT_TRUE(settle());
    return left;
  };
  signIn();
  theirs().record()["_level"] = 60;
  send(modeRequest("guild", "_join", Value::record({{"_guild_id", 2}})), "guild");
  const std::int64_t full = vitality();
  server->accounts.find("tester")->stored["_guild"]["_vitality"] = full - 1;
  pass(16 * 3600);  // to 04:00
  EXPECT_EQ(vitality(), full - 1);
  pass(3600);
  EXPECT_EQ(vitality(), full);
}

TEST_F(GameTest, ASplitHeroComesBackByMail) {
  signIn();
  for (Player* who : {&player, &theirs()}) {
    who->getHero(1)->data["_level"] = 20;
    who->getHero(1)->data["_rank"] = 3;
    who->addEquip(124, 12);
  }
  Message wanted = upmsg("query_split_return");
  wanted["_tid"] = 1;
  size_t items = 0;
  send(std::move(wanted), "query_split_return", {},
       [&](const Reply& reply) { items = reply.record["_items"].size(); });
  Message split = upmsg("split_hero");
  split["_tid"] = 1;
  send(std::move(split), "split_hero", {}, [&](const Reply& reply) {
    player.resetHero(reply.record["_hero"].record());
    player.consumeEquip(124, player.getEquipAmount(124));
  });
  ASSERT_TRUE(settle());
  EXPECT_GT(items, 5u);
  EXPECT_EQ(player.getHero(1)->level(), 1);
  EXPECT_EQ(tomd5(player), tomd5(theirs()));
  send(upmsg("get_maillist"), "get_maillist");
  ASSERT_TRUE(settle());
  ASSERT_EQ(player.mail_list->size(), 2u);
  Message read = upmsg("read_mail");
  read["_id"] = player.mail_list->back()["_id"].integer();
  send(std::move(read), "read_mail", Request{.data = ReadMail{player.mail_list->back()["_id"].integer()}});
  ASSERT_TRUE(settle());
  EXPECT_EQ(player.getEquipAmount(124), 12);
  EXPECT_EQ(tomd5(player), tomd5(theirs()));
  EXPECT_TRUE(errors.empty() && failures.empty());
}

TEST_F(GameTest, TheHeroesOfTheSoulBoxChangeWithTheGameDay) {
  auto heroes = [this] {
    signIn();
    std::vector<std::int64_t> ids;
    send(upmsg("ask_magicsoul"), "ask_magicsoul",
         Request{.handler = [&](const Reply& reply) { ids = reply.record["_id"].integers(); }});
    EXPECT_TRUE(settle());
    return ids;
  };
  const auto noon = heroes();
  EXPECT_EQ(noon.size(), 4u);
  pass(16 * 3600);  // to 04:00
  EXPECT_EQ(heroes(), noon);
  pass(3600);
  EXPECT_NE(heroes(), noon);
}

// Whatever a client may send, be it without any content, gets an answer and upsets nobody.
TEST_F(GameTest, EveryRequestIsAnswered) {
  signIn();
  Message envelope = upmsg("up_msg");
  int answered = 0;
  for (const char* type : {"system_setting",
                           "buy_vitality",
                           "set_name",
                           "set_avatar",
                           "cdkey_gift",
                           "query_data",
                           "change_server",
                           "get_maillist",
                           "read_mail",
                           "fb_attention",
                           "enter_stage",
                           "enter_act_stage",
                           "exit_stage",
                           "sweep_stage",
                           "reset_elite",
                           "hero_upgrade",
                           "skill_levelup",
                           "sync_skill_stren",
                           "buy_skill_stren_point",
                           "query_split_data",
                           "trigger_task",
                           "require_rewards",
                           "job_rewards",
                           "query_ranklist",
                           "shop_refresh",
                           "shop_consume",
                           "open_shop",
                           "midas",
                           "activity_info",
                           "activity_lotto_info",
                           "activity_lotto_reward",
                           "activity_bigpackage_info",
                           "activity_bigpackage_reset",
                           "recharge_rebate",
                           "continue_pay",
                           "ask_activity_info",
                           "every_day_happy",
                           "query_split_return",
                           "split_hero",
                           "query_replay"}) {
    send(upmsg(type), type, Request{.ended = [&](bool) { ++answered; }});
    ASSERT_TRUE(settle()) << type;
  }
  EXPECT_EQ(answered, 40);
  for (auto [mode, parts] :
       {std::pair<const char*, std::vector<const char*>>{"guild",
                                                         {"_create",
                                                          "_join",
                                                          "_set",
                                                          "_join_confirm",
                                                          "_kick",
                                                          "_set_job",
                                                          "_leave",
                                                          "_dismiss",
                                                          "_worship_req",
                                                          "_query_hires",
                                                          "_add_hire",
                                                          "_del_hire",
                                                          "_instance_query",
                                                          "_instance_open",
                                                          "_instance_detail",
                                                          "_instance_prepare",
                                                          "_instance_start",
                                                          "_instance_end",
                                                          "_guild_stage_rank",
                                                          "_drop_info",
                                                          "_drop_give",
                                                          "_items_history",
                                                          "_instance_drop",
                                                          "_instance_apply",
                                                          "_guild_app_queue",
                                                          "_guild_jump",
                                                          "_instance_damage",
                                                          "_hire_hero"}},
        {"excavate",
         {"_set_excavate_team", "_query_excavate_battle", "_draw_excavate_def_rwd", "_drop_excavate"}}}) {
    for (int guild : {0, 2}) {
      for (const char* part : parts) {
        theirs().record()["_level"] = 60;
        theirs().record()["_user_guild"]["_id"] = guild;
        int ended = 0;
        send(modeRequest(mode, part), mode, Request{.ended = [&](bool) { ++ended; }});
        ASSERT_TRUE(settle()) << part;
        EXPECT_EQ(ended, 1) << part;
      }
    }
  }
  EXPECT_TRUE(failures.empty()) << failures.front();
}

TEST_F(GameTest, ALessonLearntWhileTheRecordIsOnItsWayIsKept) {
  signIn();
  delaySend("another", "important_data_md5", true);
  send(upmsg("get_svr_time"), "get_svr_time");
  setTutorialRecord(player, 2, 1);
  Message lessons = upmsg("tutorial");
  lessons["_record"] = player.record()["_tutorial"];
  delaySend(lessons, "tutorial");
  const std::int64_t gold = player.money();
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
  EXPECT_EQ(getTutorialRecord(theirs(), 2), 4);
  // A newer record is not taken for the one that was answered.
  delaySend(record, "tutorial");
  send(upmsg("get_svr_time"), "get_svr_time");
  record = record.copy();
  record["_record"] = std::vector<std::int64_t>{1, 5};
  delaySend(record, "tutorial");
  ASSERT_TRUE(settle());
  send(upmsg("get_svr_time"), "get_svr_time");
  ASSERT_TRUE(settle());
  EXPECT_EQ(getTutorialRecord(theirs(), 2), 5);
  setTutorialRecord(theirs(), 2, 9);
  send(upmsg("get_svr_time"), "get_svr_time");
  ASSERT_TRUE(settle());
  EXPECT_EQ(getTutorialRecord(theirs(), 2), 9);
}

}  // namespace
}  // namespace qv
