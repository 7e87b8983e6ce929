#include <algorithm>
#include <set>

#include "battle/engine.h"
#include "game.h"
#include "net/battleexit.h"
#include "net/requestdata.h"
#include "player/battlecheck.h"
#include "player/digest.h"
#include "player/excavation.h"
#include "player/readhero.h"
#include "player/stages.h"
#include "practice/ladder.h"

// Fights, from the request that begins one to what it brings. The client here fights without a screen, and
// never taps.
namespace qv {
namespace {

using battle::BattleMode;

class FightsTest : public GameTest {
 protected:
  // Heroes who beat whomever they meet.
  void raise(std::initializer_list<int> tids) {
    for (int tid : tids) {
      if (!theirs().getHero(tid)) theirs().addHero(tid);
      Message hero = theirs().getHero(tid)->data;
      hero["_level"] = 500;
      hero["_stars"] = 5;
    }
  }

  // A fight of these heroes, as the server knows them.
  battle::BattleSetup setupOf(BattleMode mode, int stage, std::int64_t seed,
                              std::initializer_list<int> tids) {
    battle::BattleSetup setup;
    setup.mode = mode;
    setup.stage_id = stage;
    setup.seed = seed;
    for (int tid : tids) setup.heroes.push_back(battleHero(*theirs().getHero(tid)));
    return setup;
  }

  battle::BattleExit fight(battle::BattleSetup setup) {
    if (setup.mode != BattleMode::Arena) setup.operations.emplace();
    battle::BattleEngine engine;
    engine.enter(setup);
    engine.run();
    return engine.exitReport(engine.result());
  }

  // A fight in the raid that has come to that stage.
  battle::BattleExit fightRaid(int stage) {
    const Message start = ask("guild", "_instance_start", Value::record({{"_stage_id", stage}}));
    // The entries of a day are few.
    server->accounts.find("tester")->stored.clear("_uses");
    battle::BattleSetup setup = setupOf(BattleMode::GuildRaid, stage, start["_rseed"].integer(), {1, 2, 3});
    const Field info = start["_instance_info"];
    setup.raid_id = static_cast<int>(info["_raid_id"].integer());
    setup.wave = static_cast<int>(info["_wave_index"].integer());
    if (info["_hp_info"].present()) {
      std::vector<std::int64_t> health = info["_hp_info"].integers();
      setup.hp_info.emplace(health.begin(), health.end());
    }
    return fight(setup);
  }

  // A team that does not win a raid stage at once.
  void enterRaids() {
    signIn();
    theirs().record()["_level"] = 60;
    theirs().record()["_recharge_sum"] = 1000000;
    for (int stage = 1; stage < 150; ++stage) setStageStars(theirs(), stage, 3);
    ask("guild", "_join", Value::record({{"_guild_id", 2}}));
    for (int hero : {1, 2, 3}) {
      if (!theirs().getHero(hero)) theirs().addHero(hero);
      theirs().getHero(hero)->data["_level"] = 40;
    }
  }

  Message report(const battle::BattleExit& exit) { return ask(battleExitMessage(exit)); }

  // Shows the last fight to the world, and gives it as others get it.
  Message shown(const battle::BattleExit& exit) {
    const auto chat = [](const char* field, const Value& value) {
      return Value::record({{"_channel", "world_channel"}, {field, value}});
    };
    const Value link = Value::record({{"_type", "binary_replay"}, {"_record_id", exit.stage_id}});
    const Message said = ask("chat", "_say", chat("_accessory", link));
    if (!errors.empty()) return downmsg("battle_record");
    const std::vector<Message> lines = said["_contents"].records();
    const Message line = ask("chat", "_fetch", chat("_chat_id", lines.back()["_chat_id"].integer()));
    return line["_accessory"]["_replay"].record();
  }
  // Whoever watches it sees how it was.
  void expectShown(const battle::BattleExit& exit, ReplayKind kind) {
    battle::BattleEngine engine;
    engine.enter(replaySetup(shown(exit), kind));
    engine.run();
    EXPECT_EQ(engine.result(), exit.result);
    const battle::BattleExit seen = engine.exitReport(engine.result());
    const auto expectSame = [](const std::vector<battle::EndState>& a,
                               const std::vector<battle::EndState>& b) {
      EXPECT_TRUE(std::is_permutation(a.begin(), a.end(), b.begin(), b.end()));
    };
    expectSame(seen.self_heroes, exit.self_heroes);
    expectSame(seen.oppo_heroes, exit.oppo_heroes);
  }

  // Beats whoever holds the treasure, as the client knows them, with the first three heroes.
  void conquer(std::int64_t id) {
    const Message treasure = excavation::getData(id)->copy();
    const bool wild = treasure["_owner"] == "monster";
    for (const Message& team : treasure["_team"].records()) {
      const std::int64_t guards = team["_team_id"].integer();
      const Message start = ask(
          "excavate", "_excavate_start_battle",
          Value::record({{"_heroids", Value::list({1, 2, 3})}, {"_team_id", guards}, {"_excavate_id", id}}));
      ASSERT_TRUE(errors.empty()) << errors.front();
      excavation::beginAttack(id);
      const int stage = wild ? getDataTable("ExcavateWildEnemy")->row(guards)->integers("Stage ID").front()
                             : excavation::getRow(id)->integer("PVP Stage ID");
      battle::BattleSetup setup =
          setupOf(BattleMode::Excavation, stage, start["_rseed"].integer(), {1, 2, 3});
      setup.enemy_is_bot = wild;
      for (int tid : {1, 2, 3}) setup.hero_states.push_back(*player.getHero(tid)->excavateData);
      for (const Message& guard : team["_hero_bases"].records()) setup.enemies.push_back(battleHero(guard));
      for (const Message& state : team["_hero_dynas"].records())
        setup.enemy_states.push_back(carriedState(state));
      const battle::BattleExit exit = fight(setup);
      ASSERT_EQ(exit.result, battle::resultVictory);
      excavation::keepWounds(id, guards, exit);
      report(exit);
      expectShown(exit, ReplayKind::excavateReply);
      ASSERT_TRUE(errors.empty()) << errors.front();
    }
    EXPECT_EQ(excavation::getTagType(id), excavation::Tag::mine);
  }
  // Sends a part of the mines with what the reply needs to know.
  void command(const char* part, const Value& fields, std::any data) {
    send(modeRequest("excavate", part, fields), "excavate", {.data = std::move(data)});
    EXPECT_TRUE(settle());
  }
  // A player who may go to the mines, with heroes who win there.
  void signInMiner() {
    signIn();
    theirs().record()["_level"] = 60;
    theirs().record()["_money"] = 100000;
    theirs().record()["_vitality"]["_current"] = 100;
    theirs().addHero(4);
    raise({1, 2, 3});
    signIn();
  }
};

TEST_F(FightsTest, AStageIsPaidAlikeOnBothSides) {
  signIn();
  EXPECT_EQ(player.money(), 5000);
  EXPECT_EQ(player.getLevel(), 1);
  // A strong hero who is about to reach the next level.
  Message hero = theirs().getHero(1)->data;
  hero["_rank"] = 4;
  hero["_level"] = 9;
  hero["_exp"] = lookupDataTable("Levels", "Exp", 9).integer() - 1;
  signIn();
  EXPECT_EQ(tomd5(player), tomd5(theirs()));

  // What team preparation and the battle do around the two requests.
  const DataRow* stage = getDataTable("Stage")->row(1);
  std::int64_t seed = 0;
  size_t loots = 0;
  auto enter = [&] {
    delaySend(tomd5(player), "important_data_md5", true);
    Message message = upmsg("enter_stage");
    message["_stage_id"] = 1;
    send(std::move(message), "enter_stage", Request{.handler = [&](const Reply& reply) {
           seed = reply.record["_rseed"].integer();
           loots = reply.record["_loots"].size();
           player.addVitality(stage->integer("Vit Return") - stage->integer("Vitality Cost"));
         }});
    return settle();
  };
  ASSERT_TRUE(enter());
  EXPECT_EQ(loots, 4u) << "the first time, everything that the stage shows";
  const battle::BattleExit exit = fight(setupOf(BattleMode::Stage, 1, seed, {1}));
  ASSERT_EQ(exit.result, battle::resultVictory);

  // Nobody wins with a hero whom he lacks, or with one hero in every place.
  for (const std::vector<std::int64_t>& team : {std::vector<std::int64_t>{7}, {1, 1, 1, 1, 1}, {}}) {
    Message forged = battleExitMessage(exit);
    forged["_heroes"] = team;
    send(std::move(forged), "exit_stage");
    ASSERT_TRUE(settle());
  }
  EXPECT_EQ(errors.size(), 3u);
  EXPECT_EQ(getStageProgress(theirs()), 1);

  // Another hero of his kind was hired, but stayed at home.
  Message hired = downmsg("hired_hero");
  hired["_hero"]["_base"] = newHeroRecord(1);
  server->accounts.find("tester")->stored["_lent"] = hired.serialize();

  // The battle goes to whoever checks battles, as it was fought.
  std::optional<Message> check;
  server->accounts.fought = [&](CheckMode, const Message& record) { check = record; };
  send(battleExitMessage(exit), "exit_stage",
       Request{.data = ExitStage{1, 0}, .handler = [&](const Reply& reply) {
                 EXPECT_TRUE(reply.success);
                 takeStageReward(player, 1, exit.stars, player.ownHeroes(), getStageLoots(player));
                 player.addVitality(-stage->integer("Vit Return"));
               }});
  ASSERT_TRUE(settle());
  ASSERT_TRUE(check);
  EXPECT_EQ((*check)["_rseed"].integer(), seed);
  EXPECT_EQ((*check)["_heroes"].records()[0]["_tid"].integer(), 1);
  EXPECT_EQ(getStageStar(player, 1), exit.stars);
  EXPECT_EQ(getStageProgress(theirs()), 2);
  EXPECT_EQ(player.getHero(1)->level(), 10);
  EXPECT_EQ(player.getHero(1)->gs(), practice::powerOf(*theirs().getHero(1)));
  EXPECT_EQ(player.getVitality(), theirs().getVitality());
  EXPECT_EQ(tomd5(player), tomd5(theirs()));
  EXPECT_TRUE(failures.empty()) << failures.front();
}

TEST_F(FightsTest, AFirstWinDropsAllThatTheStageShows) {
  signIn();
  const int stage = 4, hero = 12;
  for (int won = 1; won < stage; ++won) setStageStars(theirs(), won, 3);
  signIn();
  for (const bool isKnown : {false, true}) {
    if (isKnown) theirs().addHero(hero);
    std::map<int, int> dropped;
    Message enter = upmsg("enter_stage");
    enter["_stage_id"] = stage;
    send(std::move(enter), "enter_stage", Request{.handler = [&](const Reply& reply) {
           for (std::int64_t word : reply.record["_loots"].integers()) ++dropped[word & 0x3ff];
         }});
    ASSERT_TRUE(settle());
    for (int i = 1; i <= 7; ++i) {
      const int shown = lookupDataTable("Stage", "UI reward" + std::to_string(i), stage).integer();
      if (shown == 0) continue;
      EXPECT_EQ(dropped[shown], shown == hero && isKnown ? 0 : 1) << shown;
    }
    EXPECT_EQ(dropped[readhero::getStoneid(hero)], isKnown ? 8 : 0) << "soul stones for whoever has the hero";
  }
}

TEST_F(FightsTest, TheArenaMovesThePlayerUp) {
  signIn();
  theirs().record()["_level"] = 30;
  raise({1});
  theirs().addHero(2);
  Message rival = ask("ladder", "_open_panel")["_oppos"].records().front();
  const std::int64_t wanted = rival["_rank"].integer();
  auto begin = [&](int hero) {
    Message start = ask("ladder", "_start_battle",
                        Value::record({{"_attack_lineup", Value::list({hero})},
                                       {"_oppo_user_id", rival["_user_id"].integer()}}));
    battle::BattleSetup setup = setupOf(BattleMode::Arena, -1, start["_rseed"].integer(), {hero});
    for (const Message& enemy : start["_heroes"].records()) setup.enemies.push_back(battleHero(enemy));
    return fight(setup);
  };
  // A defeat is none the less one for being called a victory.
  battle::BattleExit exit = begin(2);
  EXPECT_EQ(exit.result, battle::resultDefeat);
  exit.result = battle::resultVictory;
  report(exit);
  EXPECT_EQ(errors.size(), 1u);
  pass(600);
  exit = begin(1);
  EXPECT_EQ(exit.result, battle::resultVictory);
  EXPECT_EQ(report(exit)["_cur_rank"].integer(), wanted);
  const Message beaten =
      ask("ladder", "_query_oppo", Value::record({{"_oppo_user_id", rival["_user_id"].integer()}}));
  EXPECT_EQ(beaten["_user"]["_rank"].integer(), 15000) << "they change places";
  Message records = ask("ladder", "_query_records");
  ASSERT_EQ(records["_records"].size(), 1u);
  // Who watches it later sees the heroes as they were, not as they came out of it.
  const std::int64_t id = records["_records"].records().front()["_replay_id"].integer();
  Message replay = ask("ladder", "_query_replay", Value::record({{"_record_index", id}}));
  battle::BattleEngine engine;
  engine.enter(replaySetup(replay["_record"].record(), ReplayKind::pvp));
  engine.run();
  EXPECT_EQ(engine.result(), battle::resultVictory);

  // Every evening brings the prize of the rank, to those who stay away, too.
  const auto letters = [&] {
    send(upmsg("get_maillist"), "get_maillist");
    EXPECT_TRUE(settle());
    return player.mail_list->size();
  };
  const size_t before = letters();
  pass(3 * 86400);
  EXPECT_EQ(letters(), before + 3);
  EXPECT_EQ(letters(), before + 3);
  std::int64_t mail = player.mail_list->back()["_id"].integer();
  Message read = upmsg("read_mail");
  read["_id"] = mail;
  send(std::move(read), "read_mail", Request{.data = ReadMail{mail}});
  ASSERT_TRUE(settle());
  EXPECT_GE(player.getPoint("arenapoint"), 120);
  EXPECT_EQ(player.getPoint("arenapoint"), theirs().getPoint("arenapoint"));
}

TEST_F(FightsTest, TheLadderOffersThreeOthersOnEveryRank) {
  for (int rank : {1, 2, 3, 4, 60, practice::lowestRank()}) {
    for (int power : {100, 15000, 100000}) {
      const auto ranks = practice::opponentRanks(rank, power, [](int, int last) { return last; });
      const std::set<std::int64_t> others(ranks.begin(), ranks.end());
      EXPECT_EQ(others.size(), 3u) << rank;
      EXPECT_FALSE(others.contains(rank));
      EXPECT_GE(*others.begin(), 1);
      EXPECT_TRUE(rank <= 3 || *others.rbegin() < rank) << "they are further up than " << rank;
    }
  }
}

// Every eight hours at the most somebody tries to take the player's rank.
TEST_F(FightsTest, RivalsFightForThePlayersRank) {
  signIn();
  theirs().record()["_level"] = 30;
  theirs().addHero(2);
  ask("ladder", "_open_panel");
  const auto arena = [this] { return server->accounts.find("tester")->stored["_arena"].record(); };
  arena()["_rank"] = 1000;
  int notices = 0;
  ListenEvent("PvpNotifyData", [&] { ++notices; });
  std::vector<Message> checks;
  server->accounts.fought = [&](CheckMode mode, const Message& record) {
    EXPECT_EQ(mode, CheckMode::arena);
    checks.push_back(record.copy());
  };
  const auto rank = [&] { return arena()["_rank"].integer(); };
  pass(8 * 3600 - 60);
  signIn();
  ask("ladder", "_open_panel");
  EXPECT_EQ(notices, 0);
  // Whoever was away for days meets one of them.
  pass(3 * 86400);
  signIn();
  for (int times = 0; times < 3; ++times) ask("ladder", "_open_panel");
  EXPECT_EQ(notices, 1);
  ASSERT_EQ(checks.size(), 1u);
  // He did not look, and hears of it again.
  signIn();
  ask("ladder", "_open_panel");
  EXPECT_TRUE(until([&] { return notices == 2; }));

  const std::vector<Message> records = ask("ladder", "_query_records")["_records"].records();
  ASSERT_EQ(records.size(), 1u);
  const bool held = records[0]["_bt_result"] == "victory";
  EXPECT_EQ(rank(), 1000 - records[0]["_deta_rank"].integer());
  EXPECT_EQ(held, rank() == 1000);
  EXPECT_LE(rank(), 1051);
  const Message replay =
      ask("ladder", "_query_replay", Value::record({{"_record_index", records[0]["_replay_id"].integer()}}));
  battle::BattleEngine engine;
  engine.enter(replaySetup(replay["_record"].record(), ReplayKind::pvp));
  engine.run();
  EXPECT_EQ(engine.result() == battle::resultVictory, !held);
  EXPECT_EQ(checkBattle(engine, checks[0], CheckMode::arena).result == checkArenaWon, !held);
  signIn();
  for (int times = 0; times < 2; ++times) ask("ladder", "_open_panel");
  EXPECT_EQ(notices, 2);

  // Whoever takes the best rank of all is still among those whom the player may challenge.
  arena()["_rank"] = 1;
  arena()["_opponents"] = std::vector<std::int64_t>{2, 3, 4};
  pass(8 * 3600);
  signIn();
  ask("ladder", "_open_panel");
  std::vector<std::int64_t> ranks;
  for (const Message& opponent : ask("ladder", "_open_panel")["_oppos"].records())
    ranks.push_back(opponent["_rank"].integer());
  EXPECT_EQ(rank(), 2);
  EXPECT_EQ(ranks, std::vector<std::int64_t>({1, 3, 4}));
  EXPECT_TRUE(failures.empty()) << failures.front();
}

TEST_F(FightsTest, CrusadesCarryWoundsFromFightToFight) {
  provideDataTable(DataTable::parse("fragment", "fragment", "KN,N\nProduct ID,Fragment ID\n1,124\n"));
  signIn();
  theirs().record()["_level"] = 40;
  raise({1});
  theirs().addHero(2);
  theirs().getHero(2)->data["_level"] = 20;
  Message info = downmsg("tbc_info");
  auto look = [&] { info = ask("tbc", "_open_panel")["_info"].record().copy(); };
  auto begin = [&](int number, int hero) {
    Message start = ask("tbc", "_start_bat", Value::record({{"_heroids", Value::list({hero})}}));
    battle::BattleSetup setup = setupOf(BattleMode::Crusade, -2 - number,
                                        start.has("_rseed") ? start["_rseed"].integer() : 0, {hero});
    for (const Message& known : info["_heroes"].records()) {
      if (known["_tid"].integer() == hero) setup.hero_states.push_back(carriedState(known["_dyna"].record()));
    }
    Message enemies = ask("tbc", "_query_oppo", Value::record({{"_stage_id", number}}));
    for (const Message& enemy : enemies["_oppos"].records()) {
      if (enemy["_dyna"]["_hp_perc"].integer() == 0) continue;
      setup.enemies.push_back(battleHero(enemy["_base"].record()));
      setup.enemy_states.push_back(carriedState(enemy["_dyna"].record()));
    }
    return setup;
  };
  look();
  battle::BattleExit lost = fight(begin(1, 2));
  EXPECT_EQ(lost.result, battle::resultDefeat);
  report(lost);
  expectShown(lost, ReplayKind::tbc);
  lost.stage_id = -4;
  shown(lost);
  EXPECT_EQ(std::exchange(errors, {}).size(), 1u) << "a fight that never was";
  look();
  EXPECT_EQ(info["_heroes"].records().at(0)["_dyna"]["_hp_perc"].integer(), 0);
  // The dead stay away, and nobody comes back from a fight healthier than he was.
  ask("tbc", "_start_bat", Value::record({{"_heroids", Value::list({2})}}));
  EXPECT_EQ(errors.size(), 1u);
  const battle::BattleSetup second = begin(1, 1);
  battle::BattleExit won = fight(second);
  ASSERT_EQ(won.result, battle::resultVictory);
  won.result = battle::resultQuit;
  for (battle::EndState& enemy : won.oppo_heroes) enemy.hp_perc = 1;
  report(won);
  EXPECT_EQ(errors.size(), 2u);
  // Whoever leaves a fight keeps what had happened until then.
  battle::BattleEngine engine;
  engine.enter(second);
  for (int ticks = 0; ticks < 100; ++ticks) engine.tick();
  const battle::BattleExit left = engine.exitReport(battle::resultQuit);
  report(left);
  look();
  EXPECT_EQ(errors.size(), 2u);
  EXPECT_EQ(info["_cur_stage"].integer(), 1);
  EXPECT_EQ(info["_heroes"].records().at(0)["_dyna"]["_hp_perc"].integer(), left.self_heroes[0].hp_perc);
  report(fight(begin(1, 1)));
  look();
  EXPECT_EQ(errors.size(), 2u);
  ASSERT_EQ(info["_cur_stage"].integer(), 2);
  EXPECT_TRUE(info["_stages"].records()[0]["_status"] == "passed");
  // The next fight opens with the chest of this one.
  ask("tbc", "_start_bat", Value::record({{"_heroids", Value::list({1})}}));
  EXPECT_EQ(errors.size(), 3u);
  std::int64_t money = theirs().money();
  ask("tbc", "_draw_reward", Value::record({{"_stage_id", 1}}));
  EXPECT_GT(theirs().money(), money);
  EXPECT_TRUE(failures.empty()) << failures.front();
}

// A raid goes on where the last fight left it, and the next one opens behind it.
TEST_F(FightsTest, GuildRaidsGoOnFromFightToFight) {
  enterRaids();
  Message raid = downmsg("raid_summary");
  auto look = [&] { raid = ask("guild", "_instance_query")["_summary"].records().back().copy(); };
  look();
  const int first = static_cast<int>(raid["_stage_id"].integer());
  const int last = first + lookupDataTable("Raid", "Stages Count", 1).integer();
  battle::BattleExit exit = fightRaid(first);
  ASSERT_NE(exit.result, battle::resultVictory);
  ASSERT_GT(exit.damage, 0);
  const double bonus = lookupDataTable("VIP", "Raid Gold Bonus", theirs().vipLevel()).number();
  const auto gold = theirs().money() + static_cast<std::int64_t>(double(exit.damage / 10) * bonus);
  battle::BattleExit boast = exit;
  boast.damage *= 1000000;
  report(boast);
  EXPECT_EQ(std::exchange(errors, {}).size(), 1u);
  report(exit);
  look();
  EXPECT_EQ(theirs().money(), gold);
  EXPECT_EQ(raid["_stage_progress"].integer(), exit.stage_progress);
  EXPECT_EQ(ask("guild", "_instance_detail", Value::record({{"_stage_id", first}}))["_hp"].integers(),
            std::vector<std::int64_t>(exit.hp_info.begin(), exit.hp_info.end()));
  raise({1, 2, 3});
  for (int stage = first, fights = 0; stage < last; ++fights) {
    ASSERT_LT(fights, 100) << stage;
    exit = fightRaid(stage);
    report(exit);
    if (exit.result == battle::resultVictory) ++stage;
  }
  ASSERT_TRUE(errors.empty()) << errors.front();
  look();
  EXPECT_EQ(raid["_id"].integer(), 2);
  EXPECT_TRUE(failures.empty()) << failures.front();
}

TEST_F(FightsTest, ARaidWaitsForThePlayerWhoFightsThere) {
  enterRaids();
  ask("guild", "_instance_query");
  constexpr int hour = 3600, week = 7 * 24 * hour;
  const Message look = modeRequest("guild", "_instance_query");
  const Message anew = modeRequest("guild", "_instance_open", Value::record({{"_raid_id", 1}}));
  struct Case {
    const char* meanwhile;
    int age, passed;         // of the raid when the fight begins, and until it is told, in seconds
    const Message* request;  // that comes before its end
    bool counts;
  };
  for (const Case& one : {Case{"nobody looks for hours", hour, 3 * hour, nullptr, true},
                          Case{"an officer begins the raid anew", hour, 60, &anew, true},
                          Case{"the raid's days run out", week - 10, 60, &look, true},
                          Case{"the others have given him up", hour, 3 * hour, &look, false},
                          Case{"the raid has closed at last", week - 10, 3 * hour, &look, false}}) {
    SCOPED_TRACE(one.meanwhile);
    const auto now = static_cast<std::int64_t>(time);
    Message guild = server->accounts.find("tester")->stored["_guild"].makeRecord();
    guild["_job"] = "elder";
    guild["_vitality"] = 12000;
    guild["_raided"] = now;
    Message raid = guild["_raids"].records().at(0);
    raid["_since"] = now - one.age;
    const battle::BattleExit exit = fightRaid(static_cast<int>(raid["_stage"].integer()));
    ASSERT_TRUE(errors.empty()) << errors.front();
    pass(one.passed);
    if (one.request) ask(*one.request);
    errors.clear();
    const auto gold = theirs().money();
    report(exit);
    EXPECT_EQ(std::exchange(errors, {}).empty(), one.counts);
    EXPECT_EQ(theirs().money() > gold, one.counts);
  }
}

TEST_F(FightsTest, AWonMineIsWorkedUntilItIsEmpty) {
  signIn();
  theirs().record()["_level"] = 60;
  theirs().record()["_money"] = 100000;
  theirs().record()["_vitality"]["_current"] = 100;
  raise({1, 2, 3});
  std::map<int, battle::EndState> wounds;
  const int learned = theirs().getExp();
  Message mine = ask("excavate", "_search_excavate")["_excavate"].record().copy();
  EXPECT_TRUE(mine["_owner"] == "monster");
  for (const Message& team : std::vector<Message>(mine["_team"].records())) {
    Message start = ask("excavate", "_excavate_start_battle",
                        Value::record({{"_heroids", Value::list({1, 2, 3})},
                                       {"_team_id", team["_team_id"].integer()},
                                       {"_excavate_id", mine["_id"].integer()}}));
    ASSERT_TRUE(errors.empty()) << errors.front();
    const int stage =
        getDataTable("ExcavateWildEnemy")->row(team["_team_id"].integer())->integers("Stage ID").front();
    battle::BattleSetup setup = setupOf(BattleMode::Excavation, stage, start["_rseed"].integer(), {1, 2, 3});
    for (int tid : {1, 2, 3}) {
      setup.hero_states.emplace_back();
      if (!wounds.contains(tid)) continue;
      setup.hero_states.back() = {double(wounds[tid].hp_perc), double(wounds[tid].mp_perc),
                                  wounds[tid].custom_data};
    }
    for (const Guard& guard : getStageEnemyData("down", stage, {})) {
      setup.enemies.push_back(battleHero(guard.base));
      setup.enemy_states.push_back(carriedState(guard.dyna));
    }
    const battle::BattleExit exit = fight(setup);
    ASSERT_EQ(exit.result, battle::resultVictory);
    for (const battle::EndState& hero : exit.self_heroes) wounds[hero.heroid] = hero;
    Message end = report(exit);
    ASSERT_TRUE(errors.empty()) << errors.front();
    if (end.has("_excavate")) mine = end["_excavate"].record().copy();
  }
  EXPECT_TRUE(mine["_owner"] == "mine");
  EXPECT_EQ(theirs().getHero(1)->state(), "mining");
  EXPECT_LT(theirs().getVitality(), 100) << "fights cost vitality";
  EXPECT_EQ(theirs().getExp() - learned, 100 - theirs().getVitality()) << "and teach the team as much";
  // Somebody tries to take it meanwhile.
  pass(4 * 3600);
  ask("excavate", "_query_excavate_data");
  EXPECT_EQ(player.excavateHistoryAmount, 1);
  std::vector<Message> history = ask("excavate", "_query_excavate_history")["_excavate_history"].records();
  ASSERT_EQ(history.size(), 1u);
  Message wanted = upmsg("query_replay");
  wanted["_record_index"] = history[0]["_id"].integer();
  const Message attack = ask(wanted)["_record"].record();
  EXPECT_EQ(history[0]["_result"] == "win", attack["_result"] == "defeat");
  EXPECT_FALSE(attack["_oppo_robot"].flag()) << "the heroes defend it with what they have";

  // What was dug up stays so when fewer go on digging.
  const DataRow& kind = *getDataTable("ExcavateTreasure")->row(mine["_type_id"].integer());
  const double storage = kind.number("Storage Amount");
  const double minutes = storage / kind.number("Priduce Speed Per Minute");  // for one hero alone
  const double before = (time - static_cast<double>(mine["_state_end_ts"].integer())) / 60;
  pass((minutes / 6 - before) * 60);
  ask("excavate", "_set_excavate_team",
      Value::record({{"_excavate_id", mine["_id"].integer()}, {"_tid", Value::list({1})}}));
  auto mined = [&]() -> double {
    std::vector<Message> mines = ask("excavate", "_query_excavate_data")["_excavate"].records();
    return mines.empty() ? -1 : mines[0]["_team"].records().at(0)["_res_got"].number();
  };
  EXPECT_NEAR(mined(), storage * 0.5, storage / 50);
  pass(minutes * 0.4 * 60);
  EXPECT_NEAR(mined(), storage * 0.9, storage / 50);
  pass(minutes * 0.15 * 60);
  EXPECT_EQ(mined(), -1);
  EXPECT_EQ(theirs().getHero(1)->state(), "idle");
  EXPECT_EQ(player.newMailAmount, 2) << "the welcome lies there, too";
  EXPECT_TRUE(errors.empty()) << errors.front();
  EXPECT_TRUE(failures.empty()) << failures.front();
}

// From the search to the yield, the client's own estimate and the server's record tell the same.
TEST_F(FightsTest, BothSidesReckonAMineAlike) {
  signInMiner();
  std::int64_t id = 0;
  const auto agree = [&](const char* when) {
    SCOPED_TRACE(when);
    EXPECT_TRUE(errors.empty()) << errors.front();
    EXPECT_EQ(player.money(), theirs().money());
    EXPECT_EQ(player.rmb(), theirs().rmb());
    EXPECT_EQ(player.equip_qunty(), theirs().equip_qunty());
    for (int tid : {1, 2, 3}) EXPECT_EQ(player.getHero(tid)->state(), theirs().getHero(tid)->state()) << tid;
    const auto estimate = excavation::getData(id);
    const double produced = excavation::getProduced(id);
    const int searches = excavation::getExcavateSearchTimes();
    ask("excavate", "_query_excavate_data");
    const auto settled = excavation::getData(id);
    ASSERT_EQ(estimate.has_value(), settled.has_value());
    EXPECT_EQ(excavation::getExcavateSearchTimes(), searches);
    if (!settled) return;
    EXPECT_EQ((*estimate)["_owner"].text(), (*settled)["_owner"].text());
    EXPECT_EQ((*estimate)["_state"].text(), (*settled)["_state"].text());
    EXPECT_NEAR(excavation::getProduced(id), produced, 0.001);
  };
  id = ask("excavate", "_search_excavate")["_excavate"]["_id"].integer();
  agree("found");
  conquer(id);
  agree("won");
  EXPECT_EQ(player.getHero(2)->state(), "mining");

  pass(3 * 3600);
  agree("worked");
  pass(1800);
  command("_set_excavate_team", Value::record({{"_excavate_id", id}, {"_tid", Value::list({2, 3})}}),
          SetGarrison{id, {2, 3}});
  agree("worked by others");
  pass(3600);
  command("_withdraw_excavate_hero", Value::record({{"_hero_id", 3}}), WithdrawHero{3});
  EXPECT_EQ(player.getHero(3)->state(), "idle");
  ask("excavate", "_query_excavate_data");
  pass(3600);
  EXPECT_GT(excavation::getProduced(id), 0);
  agree("worked by one");
  command("_drop_excavate", Value::record({{"_mine_id", id}}), GiveUpTreasure{id});
  agree("given up");
  EXPECT_FALSE(excavation::getData(id));
}

TEST_F(FightsTest, ALostMineIsTakenBackWithPlunder) {
  signInMiner();
  const std::int64_t id = ask("excavate", "_search_excavate")["_excavate"]["_id"].integer();
  conquer(id);
  const int prepareTime = excavation::getRow(id)->integer("Prepare Time");
  command("_set_excavate_team", Value::record({{"_excavate_id", id}, {"_tid", Value::list({4})}}),
          SetGarrison{id, {4}});
  EXPECT_EQ(player.getHero(4)->state(), "mining");
  pass(prepareTime + 2 * 3600);
  ask("excavate", "_query_excavate_data");
  EXPECT_EQ(excavation::getTagType(id), excavation::Tag::revenge);
  EXPECT_TRUE((*excavation::getData(id))["_state"] == "revengeProtect");
  EXPECT_EQ(player.getHero(4)->state(), "idle");
  EXPECT_EQ(theirs().getHero(4)->state(), "idle");
  const Message lost = ask("excavate", "_query_excavate_history")["_excavate_history"].records().at(0);
  EXPECT_TRUE(lost["_result"] == "lose");

  // The robber is safe until he begins to dig, and then worth a visit.
  const Value attack = Value::record(
      {{"_heroids", Value::list({1})},
       {"_team_id", (*excavation::getData(id))["_team"].records().front()["_team_id"].integer()},
       {"_excavate_id", id}});
  ask("excavate", "_excavate_start_battle", attack);
  EXPECT_EQ(errors.size(), 1u);
  errors.clear();
  pass(prepareTime + 4 * 3600);
  ask("excavate", "_query_excavate_data");
  const int plunder = excavation::robbersShare(*excavation::getRow(id), excavation::getProduced(id));
  EXPECT_GT(plunder, 0);
  conquer(id);
  const auto reward = excavation::getBattleReward();
  ASSERT_TRUE(reward);
  EXPECT_EQ((*reward)[(*reward)["_type"] == "item" ? "_param2" : "_param1"].integer(), plunder);
  EXPECT_EQ(player.money(), theirs().money());
  EXPECT_EQ(player.equip_qunty(), theirs().equip_qunty());
  EXPECT_TRUE(failures.empty()) << failures.front();
}

TEST_F(FightsTest, TreasuresAreLostInTimeOrGivenUpForLess) {
  signIn();
  theirs().record()["_level"] = 60;
  theirs().record()["_money"] = 100000;
  theirs().record()["_vitality"]["_current"] = 100;
  const auto search = [this] { return ask("excavate", "_search_excavate")["_excavate"].record().copy(); };
  const auto attack = [this](const Message& mine) {
    ask("excavate", "_excavate_start_battle",
        Value::record({{"_heroids", Value::list({1})},
                       {"_team_id", mine["_team"].records().front()["_team_id"].integer()},
                       {"_excavate_id", mine["_id"].integer()}}));
  };
  const auto open = [this] { return ask("excavate", "_query_excavate_data"); };
  const Message found = search();
  attack(found);
  // Looking at it gives no more time.
  pass(1700);
  EXPECT_EQ(open()["_excavate"].size(), 1u);
  pass(101);
  attack(found);
  EXPECT_EQ(errors.size(), 1u) << "it is too late to go on";
  errors.clear();
  EXPECT_EQ(open()["_excavate"].size(), 0u);

  const Message mine = search();
  const DataRow& kind = *getDataTable("ExcavateTreasure")->row(mine["_type_id"].integer());
  for (Message known : server->accounts.find("tester")->stored["_excavation"]["_mines"].records()) {
    known.clear("_guards");
    known["_own"] = true;
    known["_garrison"].add(1);
  }
  pass(kind.number("Storage Amount") / kind.number("Priduce Speed Per Minute") * 60);
  const Message reply =
      ask("excavate", "_drop_excavate", Value::record({{"_mine_id", mine["_id"].integer()}}));
  EXPECT_EQ(reply["_reward"][kind.text("Produce Type") == "Item" ? "_param2" : "_param1"].integer(),
            std::int64_t(kind.number("Storage Amount") * (1 - kind.number("Loot Ratio"))));
  EXPECT_TRUE(errors.empty()) << errors.front();
}

}  // namespace
}  // namespace qv
