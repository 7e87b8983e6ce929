#include "game.h"

#include <algorithm>
#include <map>
#include <random>

#include "core/datatable.h"
#include "core/languagetexts.h"
#include "core/time.h"
#include "net/notifydata.h"
#include "net/requestdata.h"
#include "player/account.h"
#include "player/dailycounts.h"
#include "player/dailyjobs.h"
#include "player/digest.h"
#include "player/mercenary.h"
#include "player/readhero.h"
#include "player/record.h"
#include "player/stages.h"
#include "player/tavern.h"
#include "practice/letters.h"
#include "practice/robots.h"
#include "practice/shops.h"
#include "practice/visit.h"
#include "support/tables.h"
#include "tables/items.h"
#include "tables/parameter.h"
#include "tables/units.h"

// What the client books for a request, and what the server does.
namespace qv {
namespace {

// Crafting, wearing, enchanting and selling change both sides by the same amounts.
TEST_F(GameTest, ItemsAreBookedAlikeOnBothSides) {
  provideTable(
      "equip",
      "KN,N,N,N,N,N,N,S\nItem_ID,Quality,GS,+GS,Sell Price,Enhance Value,Level Requirement,Category\n"
      "101,2,3,1,50,10,1,EQUIP.PARTS\n118,2,9,2,200,30,1,EQUIP.SYNTHETICS\n");
  provideTable(
      "equipcraft",
      "KN,N,N,N,N,N,N\nItem_ID,Components,Component1,Component1 Count,Component2,Component2 Count,Expense\n"
      "118,2,101,,101,,300\n");
  provideTable("hero_equip", "KN,KN,N\nHero_ID,Quality,Equip1 ID\n1,1,118\n");
  provideTable(
      "enhancement",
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
    who->addMoney(getTavernCost("bronze", false).number);
    who->setrmb(getTavernCost("gold", false).number);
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
    who->addMoney(getTavernCost("bronze", false).number);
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

// Each server counts its players from the same number.
TEST_F(GameTest, AnotherServerKnowsAnotherPlayer) {
  signIn();
  const std::int64_t number = getUserid();
  record.increase("midasUse");
  const auto home = std::exchange(folder, folder / "island");
  server.reset();
  startServer();
  gameServer().id = "2";
  setPuid("tester");
  signIn();
  EXPECT_EQ(getUserid(), number);
  EXPECT_EQ(record.get("midasUse"), 0);
  folder = home;
}

// Skill upgrades are spent before they are sent.
TEST_F(GameTest, ARecordFromTheServerLeavesOutWhatIsSpentAhead) {
  signIn();
  player.addMoney(-300);
  player.spentAhead = 300;
  player.setup(theirs().record().copy());
  EXPECT_EQ(player.money(), 4700);
}

// The client draws a picture for each star.
TEST_F(GameTest, NoServerMakesAHeroWithEndlessStars) {
  signIn();
  Message reset = downmsg("down_msg");
  reset["_reset"]["_user"] = theirs().record();
  Message hero = reset["_reset"]["_user"]["_heroes"].records().front();
  hero["_stars"] = 1'700'370'000;
  hero["_rank"] = 2'000'000'000;
  hero["_level"] = -5;
  ASSERT_TRUE(server->push("tester", reset));
  const HeroPtr known = player.getHero(hero["_tid"].int32());
  ASSERT_TRUE(until([&] { return known->level() != 1; }));
  EXPECT_EQ(known->stars(), parameter::hero_max_star);
  EXPECT_EQ(known->rank(), 12);
  EXPECT_EQ(known->level(), 0);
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

TEST_F(GameTest, AWholeRecordHasTheJobsOfToday) {
  constexpr int tenStages = 4;
  signIn();
  const auto fetchRecord = [&] {
    delaySend("behind", "important_data_md5", true);
    send(upmsg("get_svr_time"), "get_svr_time");
    ASSERT_TRUE(settle());
  };
  increaseDailyjobCount(theirs(), "FarmPVEStage", 3);
  fetchRecord();
  EXPECT_EQ(getDailyjobCount(player, tenStages), 3);
  pass(86400);
  EXPECT_EQ(getDailyjobCount(player, tenStages), 0);
  fetchRecord();
  EXPECT_EQ(getDailyjobCount(player, tenStages), 0) << "the server has not looked at them since";
  pass(86400);
  increaseDailyjobCount(theirs(), "FarmPVEStage", 2);
  fetchRecord();
  EXPECT_EQ(getDailyjobCount(player, tenStages), 2) << "the client has not looked at them since";

  // A screen has closed before its answer, so the client asks by itself. The record is on its way overnight.
  const auto leaveBeforeTheAnswer = [&] {
    std::optional<Lifetime> screen(std::in_place);
    send(upmsg("get_svr_time"), "get_svr_time",
         {.owner = *screen,
          .apply = [this](const Reply&) { server->mischief.delay = 5; },
          .handler = [](const Reply&) {}});
  };
  leaveBeforeTheAnswer();
  run(100);
  time += 86400;
  server->mischief.delay = 0;
  ASSERT_TRUE(settle());
  proc_net(5);
  ASSERT_TRUE(settle());
  EXPECT_EQ(getDailyjobCount(player, tenStages), 0);

  // For a client whose clock is ahead, the day has turned before the record was written.
  pass(getSecondsUntil() - 10);
  increaseDailyjobCount(theirs(), "FarmPVEStage", 3);
  leaveBeforeTheAnswer();
  run(100);
  time += 6;
  serverClock().setServerTime(static_cast<std::int64_t>(time) + 5);
  server->mischief.delay = 0;
  ASSERT_TRUE(settle());
  pass(10);
  EXPECT_EQ(getDailyjobCount(player, tenStages), 0);
}

TEST_F(GameTest, AClockThatWasAheadLeavesNobodyWaiting) {
  constexpr double year = 365 * 86400;
  pass(year);
  signIn();
  useFreeTavern(theirs(), "bronze");
  theirs().addVitality(-theirs().getVitality());
  server->accounts.save(*server->accounts.find("tester"));
  pass(-year);
  startServer();
  signIn();
  EXPECT_LE(player.getVitalityNextUpdate(), parameter::sync_vitality_gap);
  EXPECT_LE(tavernCooldown(theirs(), "bronze"), 86400);
  pass(10 * parameter::sync_vitality_gap);
  signIn();
  EXPECT_EQ(player.getVitality(), 10);

  // Nor over a connection that stands since then.
  pass(year);
  signIn();
  time -= year;
  server->push("tester", downmsg("down_msg"));
  run(10);
  send(upmsg("get_svr_time"), "get_svr_time");
  EXPECT_TRUE(settle());
}

// The client's stores fill up while nobody asks the server for anything.
TEST_F(GameTest, GiftsComeOnTopOfWhatHasGrownSinceTheLastRequest) {
  constexpr int lunch = 1;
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
  EXPECT_EQ(theirs().getVitality(),
            before + lookupDataTable("Todolist", "Task Reward 1 Amount", lunch).integer());
  // Nor does a higher limit fill itself from the time when the store was full.
  theirs().setRechargeSum(100000);
  EXPECT_EQ(getSkillLvupChance(theirs()).points, points);
  // The client may hear of it when nothing has grown there for long, as after the machine has slept.
  pass(86400);
  Message query = upmsg("query_data");
  query["_type"].add("recharge");
  send(std::move(query), "query_data");
  ASSERT_TRUE(settle());
  EXPECT_EQ(getSkillLvupChance(player).points, points);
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
      const int item = promised["_param1"].int32();
      if (promised["_type"] == "item") held[item] = theirs().getEquipAmount(item);
    }
    send(modeRequest("tbc", "_draw_reward", Value::record({{"_stage_id", fight}})), "tbc");
    ASSERT_TRUE(settle());
    for (const Message& promised : stages[fight - 1]["_rewards"].records()) {
      const int amount = promised["_param1"].int32();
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
    const int price = row->integer(joins ? ColumnName("Summon Price") : "Upgrade Price");
    const int stones = row->integer(joins ? ColumnName("Summon Fragments") : "Upgrade Fragments");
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

TEST_F(GameTest, ChestsHoldEveryHeroWhoIsInTheGame) {
  signIn();
  Message draw = upmsg("tavern_draw");
  draw["_draw_type"] = 1;
  draw["_box_type"] = tavernBoxType("gold");
  for (int draws = 0; draws < 1000 && !readhero::getMissList(theirs()).empty(); ++draws) {
    theirs().setrmb(1000000);
    ask(draw);
  }
  EXPECT_EQ(readhero::getMissList(theirs()), std::vector<int>{});
}

// Whoever has come half the way stands in the middle of the rankings, not at their top.
TEST_F(GameTest, PlayersRankAmongOthersOfTheirLevel) {
  signIn();
  theirs().record()["_level"] = 45;
  for (int tid = 1; tid <= 14; ++tid) {
    if (!theirs().getHero(tid)) theirs().addHero(tid);
    theirs().getHero(tid)->data.set(practice::trainedHero(tid, tid <= 5 ? 44 : 48 - 2 * tid).value());
  }
  Message request = upmsg("query_ranklist");
  for (const char* kind : {"full_hero_gs", "hero_team_gs", "hero_evo_star"}) {
    request["_rank_type"] = kind;
    const Message reply = server->answer(*server->accounts.find("tester"), request);
    const int place = reply["_query_ranklist_reply"]["_self_ranking"].int32();
    EXPECT_TRUE(place > 15 && place < 40) << kind << " " << place;
  }
}

// Nobody has played him yet when he joins the game.
TEST_F(GameTest, TheLatestHeroIsSummonedAndRisesToTheHighestRank) {
  signIn();
  const int latest = heroIds().back();
  theirs().addMoney(1000000);
  theirs().addEquip(readhero::getStoneid(latest), 100);
  Message summon = upmsg("hero_evolve");
  summon["_heroid"] = latest;
  ask(summon);
  const HeroPtr hero = theirs().getHero(latest);
  ASSERT_TRUE(hero);
  hero->data["_level"] = parameter::team_level_max;
  Message wear = upmsg("wear_equip"), advance = upmsg("hero_upgrade");
  wear["_hero_id"] = latest;
  advance["_hero_id"] = latest;
  for (int rank = 1; rank < parameter::unit_max_rank; ++rank) {
    for (int slot = 1; slot <= equipSlots; ++slot) {
      theirs().addEquip(hero->plannedItem(slot), 1);
      wear["_item_pos"] = slot;
      ask(wear);
    }
    const int power = hero->gs();
    ask(advance);
    EXPECT_EQ(hero->rank(), rank + 1);
    EXPECT_GE(hero->gs(), power);
  }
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
  ASSERT_FALSE(mercenary::offers(player).empty());
  HeroPtr hero = mercenary::offers(player).front();
  std::int64_t seen = 0;
  ListenEvent("HireMercenarySuccess", [&] { seen = player.money(); });
  Value wanted =
      Value::record({{"_uid", hero->mercenaryData->uid}, {"_heroid", hero->tid()}, {"_from", "stage"}});
  send(modeRequest("guild", "_hire_hero", wanted), "guild");
  ASSERT_TRUE(settle());
  EXPECT_EQ(seen, 9000 - hero->mercenaryData->cost);
  EXPECT_EQ(theirs().money(), seen);
  send(modeRequest("guild", "_query_hires", Value::record({{"_from", "stage"}})), "guild");
  ASSERT_TRUE(settle());
  EXPECT_EQ(mercenary::offers(player).front()->mercenaryData->sort, "bHired");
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
  double learned = 0, potions = 0;
  for (int level = 1; level < 20; ++level) learned += lookupDataTable("Levels", "Exp", level).integer();
  for (int id : itemsOf(ItemCategory::CONSUMABLES)) {
    if (itemProfile(id)->consumeType == ConsumeType::EXPERIENCE_PILL)
      potions += itemProfile(id)->exp * player.getEquipAmount(id);
  }
  EXPECT_NEAR(potions, learned, 60);  // the smallest potion
  EXPECT_EQ(tomd5(player), tomd5(theirs()));
  EXPECT_TRUE(errors.empty() && failures.empty());
}

// Old news goes after a month, and nothing calls the player to an empty mailbox.
TEST_F(GameTest, GiftsInLettersWaitForWhoeverWasAway) {
  signIn();
  std::mt19937_64 dice(1);
  practice::Visit visit(*server->accounts.find("tester"), server->accounts, dice);
  sendLetter(visit, practice::Letter::leftGuild, {practice::words("The Lantern Bearers")});
  pass(400 * oneDay);
  signIn();
  EXPECT_TRUE(checkunreadMail(player));
  ask(upmsg("get_maillist"));
  ASSERT_EQ(player.mail_list->size(), 1u);
  EXPECT_GT(player.mail_list->front()["_expire_time"].integer(), player.now());
  const std::int64_t diamonds = theirs().rmb();
  const std::int64_t letter = player.mail_list->front()["_id"].integer();
  Message request = upmsg("read_mail");
  request["_id"] = letter;
  send(std::move(request), "read_mail", Request{.data = ReadMail{letter}});
  ASSERT_TRUE(settle());
  EXPECT_EQ(theirs().rmb(), diamonds + 300);
  signIn();
  EXPECT_FALSE(checkunreadMail(player));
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

// Made-up players speak to everybody in his own language. One that nobody has heard of changes nothing.
TEST_F(GameTest, PeopleSpeakThePlayersLanguage) {
  signIn();
  const auto hears = [&](const std::string& language) {
    const Value change = Value::record({{"key", "language"}, {"value", language}});
    ask(modeRequest("system_setting", "_change", change));
    pass(60);
    const Message heard = ask("chat", "_fresh", Value::record({{"_channel", "world_channel"}}));
    EXPECT_GT(heard["_contents"].size(), 0u);
    const std::string words = heard["_contents"].records().back()["_content"].text();
    const auto holds = [&](const std::string& code) {
      return std::ranges::any_of(textsOf(code), [&](const auto& text) { return text.second == words; });
    };
    return holds("ru-RU") ? "ru-RU" : holds("en-US") ? "en-US" : "";
  };
  EXPECT_STREQ(hears("en-US"), "en-US");
  EXPECT_STREQ(hears("ru-RU"), "ru-RU");
  EXPECT_STREQ(hears("../../de-DE"), "ru-RU");
}

}  // namespace
}  // namespace qv
