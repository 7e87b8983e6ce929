/*
 * Plays the client against the server and checks that fights pay, cost and refuse the same on both
 * sides. The tests mostly change the server's player through theirs(), and sign in where the
 * client has to take the change over. A fight then goes in order: a request begins it and brings
 * the seed, the engine plays it out here with that seed, and the exit goes back as a report.
 * Refused requests pile up in errors, so the expected counts include earlier refusals until a test
 * empties the list.
 */
#include "fights.h"

#include <set>

#include "core/datatable.h"
#include "core/time.h"
#include "net/requestdata.h"
#include "player/battlecheck.h"
#include "player/digest.h"
#include "player/playerlimit.h"
#include "player/readhero.h"
#include "player/stages.h"
#include "practice/ladder.h"
#include "support/tables.h"
#include "tables/parameter.h"
#include "tables/stages.h"
#include "tables/units.h"

// What the fights of stages, the arena and the crusade bring.
namespace qv {
namespace {

// Gives the rewards that a stage shows, in the order of its profile and without the zeros, so that
// the count can be compared with the loot of an entrance.
std::vector<int> shownLoots(int stage) {
  std::vector<int> shown;
  for (int id : stageProfile(stage)->rewards) {
    if (id != 0) shown.push_back(id);
  }
  return shown;
}

// The client works out its own cost and reward while the server does the same on its side. Equal
// digests at the start and at the end prove that both came to the same player.
TEST_F(FightsTest, AStageIsPaidAlikeOnBothSides) {
  signIn();
  EXPECT_EQ(player.money(), 5000);
  EXPECT_EQ(player.getLevel(), 1);
  // A strong hero who is about to reach the next level.
  Message hero = theirs().getHero(1)->data;
  // One point short of what the table asks at level 9, so the experience of a single win has to
  // lift him to level 10, which is checked below.
  hero["_rank"] = 4;
  hero["_level"] = 9;
  hero["_exp"] = lookupDataTable("Levels", "Exp", 9).integer() - 1;
  // The hero was changed on the server only. Signing in again brings him to the client, and
  // without that the digests would differ before the fight began.
  signIn();
  EXPECT_EQ(tomd5(player), tomd5(theirs()));

  // What team preparation and the battle do around the two requests.
  const DataRow* stage = getDataTable("Stage")->row(1);
  // The reply handler fills these two in, so they may be read only after settle() has let the
  // reply arrive.
  std::int64_t seed = 0;
  size_t loots = 0;
  auto enter = [&] {
    delaySend(tomd5(player), "important_data_md5", true);
    Message message = upmsg("enter_stage");
    message["_stage_id"] = 1;
    send(std::move(message), "enter_stage", Request{.handler = [&](const Reply& reply) {
           seed = reply.record["_rseed"].integer();
           loots = reply.record["_loots"].size();
           // Entering takes the cost less the part that comes back, and the win below takes that
           // part as well. With a cost of 6 and a return of 5, the entrance takes 1 and the win 5,
           // together 6.
           player.addVitality(stage->integer("Vit Return") - stage->integer("Vitality Cost"));
         }});
    return settle();
  };
  ASSERT_TRUE(enter());
  EXPECT_EQ(loots, shownLoots(1).size()) << "the first time, everything that the stage shows";
  const battle::BattleExit exit = fight(setupOf(BattleMode::Stage, 1, seed, {1}));
  ASSERT_EQ(exit.result, battle::resultVictory);

  // Nobody wins with a hero whom he lacks, or with one hero in every place.
  for (const std::vector<std::int64_t>& team : {std::vector<std::int64_t>{7}, {1, 1, 1, 1, 1}, {}}) {
    // Each round begins with a fresh message from the true exit and replaces only the team. The
    // true exit is accepted further down, so a refusal must leave the entrance open.
    Message forged = battleExitMessage(exit);
    forged["_heroes"] = team;
    send(std::move(forged), "exit_stage");
    ASSERT_TRUE(settle());
  }
  EXPECT_EQ(errors.size(), 3u);
  EXPECT_EQ(getStageProgress(theirs()), 1);

  // Another hero of his kind was hired, but stayed at home.
  Message hired = downmsg("hired_hero");
  // He has the same kind, 1, as the hero who fought. A server that looked for heroes by kind alone
  // could pay or check the wrong one.
  hired["_hero"]["_base"] = newHeroRecord(1);
  server->accounts.find("tester")->stored["_lent"] = hired.serialize();

  // The battle goes to whoever checks battles, as it was fought.
  std::optional<Message> check;
  // Set only after the forged reports, so it catches the accepted one. If the server never calls
  // it, check stays empty, which is why it is asserted before it is read.
  server->accounts.fought = [&](CheckMode, const Message& record) { check = record; };
  send(battleExitMessage(exit), "exit_stage",
       Request{.data = ExitStage{1, 0}, .handler = [&](const Reply& reply) {
                 EXPECT_TRUE(reply.success);
                 // The client books the reward by its own reckoning from the stars, the heroes and
                 // the loot it kept since the entrance. The digests below show whether the server
                 // reckoned alike.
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
  EXPECT_EQ(player.getHero(1)->gs(), qv::powerOf(*theirs().getHero(1)));
  EXPECT_EQ(player.getVitality(), theirs().getVitality());
  EXPECT_EQ(tomd5(player), tomd5(theirs()));
  // The text after << is evaluated only when the expectation fails, so front() is not called on an
  // empty list.
  EXPECT_TRUE(failures.empty()) << failures.front();
}

// The stage is entered twice but no end is reported, so it is still unwon at the second entrance.
// The hero is unknown the first time and known the second, and this order matters because he stays
// once he is added.
TEST_F(FightsTest, AFirstWinDropsAllThatTheStageShows) {
  signIn();
  const int stage = 4, hero = 12;
  // Stages 1 to 3 are won beforehand, which makes stage 4 the next one and leaves its first win
  // still to come.
  for (int won = 1; won < stage; ++won) setStageStars(theirs(), won, 3);
  signIn();
  for (const bool isKnown : {false, true}) {
    if (isKnown) theirs().addHero(hero);
    std::map<int, int> dropped;
    Message enter = upmsg("enter_stage");
    enter["_stage_id"] = stage;
    send(std::move(enter), "enter_stage", Request{.handler = [&](const Reply& reply) {
           // The low ten bits of a word tell the item, and the rest is masked off. The map counts
           // how often each item fell.
           for (std::int64_t word : reply.record["_loots"].integers()) ++dropped[word & 0x3ff];
         }});
    ASSERT_TRUE(settle());
    for (const int shown : shownLoots(stage)) {
      // The condition takes in both comparisons: a shown hero 12 who is already known must drop 0
      // times, and anything else once. An item that did not fall reads as 0, because the map
      // creates missing entries with that value.
      EXPECT_EQ(dropped[shown], shown == hero && isKnown ? 0 : 1) << shown;
    }
    const int stones =
        lookupDataTable("HeroStars", "Convert Fragments", unitProfile(hero)->initialStars).integer();
    EXPECT_EQ(dropped[readhero::getStoneid(hero)], isKnown ? stones : 0)
        << "soul stones for whoever has the hero";
  }
}

// Elite stages, for a player who may sweep them, too.
class EliteTest : public FightsTest {
 protected:
  static constexpr int stage = 10001;

  // No sign-in follows these changes, so the client's player does not have them. The tests of this
  // class therefore look at theirs() and at replies, not at player.
  void SetUp() override {
    FightsTest::SetUp();
    signIn();
    theirs().record()["_level"] = 60;
    theirs().record()["_vitality"]["_current"] = 100;
    theirs().addEquip(parameter::sweep_coin_id, 50);
    for (int won = 1; won <= 40; ++won) setStageStars(theirs(), won, 3);
    setStageStars(theirs(), stage, 3);
    raise({1});
  }
  Message enter() {
    Message message = upmsg("enter_stage");
    message["_stage_id"] = stage;
    return ask(message);
  }
  // The reply is not looked at. A refused sweep shows only as one more entry in errors, so callers
  // compare the count.
  void sweep(int swept) {
    Message message = upmsg("sweep_stage");
    message.set(Value::record({{"_type", "sweep_with_ticket"}, {"_stageid", swept}, {"_times", 1}}));
    ask(message);
  }
  // Fights as the last entrance told, and reports that end, or another one.
  void finish(const Message& entered, std::optional<int> result = std::nullopt) {
    // The battle is fought to its end in either case, and a given result replaces only the
    // outcome. The state of the heroes stays as the fight left it.
    battle::BattleExit exit = fight(setupOf(BattleMode::Stage, stage, entered["_rseed"].integer(), {1}));
    exit.result = result.value_or(exit.result);
    report(exit);
  }
};

TEST_F(EliteTest, AWinIsPaidInFullAndCountsForItsDay) {
  const auto costs = stageProfile(stage);
  // Just enough for one win. The entrance leaves no more than the returnable part, the sweep eats
  // into that, and the first report can no longer be paid. The same report succeeds once there is
  // vitality again, so the refusal did not use up the entrance.
  theirs().record()["_vitality"]["_current"] = costs->vitalityCost;
  Message entered = enter();
  sweep(1);
  // Taken after the sweep, so that its income cannot pass for the reward of the win.
  const std::int64_t money = theirs().money();
  EXPECT_TRUE(errors.empty()) << errors.front();
  finish(entered);
  EXPECT_EQ(errors.size(), 1u) << "what the win costs went into the sweep";
  theirs().record()["_vitality"]["_current"] = 100;
  finish(entered);
  EXPECT_EQ(theirs().getVitality(), 100 - costs->vitalityReturn);
  EXPECT_GT(theirs().money(), money);

  // The win above was the first of the day, and the two sweeps are the second and third. The
  // entrance between them is allowed with two used, but its win would be the fourth and is refused
  // at the report.
  sweep(stage);
  entered = enter();
  sweep(stage);
  EXPECT_EQ(errors.size(), 1u);
  finish(entered);
  EXPECT_EQ(errors.size(), 2u) << "a fourth time";
  EXPECT_EQ(getStageLimit(theirs(), stage), 3);
}

TEST_F(EliteTest, NobodyEntersUntilHeLikesTheSpoils) {
  // A multiset ignores the order of the words but still counts doubles. Only the item bits are
  // compared.
  const auto spoilsOf = [](const Message& entered) {
    std::multiset<std::int64_t> items;
    for (const std::int64_t word : entered["_loots"].integers()) items.insert(word & 0x3ff);
    return items;
  };
  const Message first = enter();
  // Enters again, checks that the spoils are still those of the first entrance, and hands the
  // reply on so that the caller can compare the seeds.
  const auto next = [&] {
    const Message entered = enter();
    EXPECT_EQ(spoilsOf(entered), spoilsOf(first));
    return entered;
  };
  EXPECT_EQ(next()["_rseed"].integer(), first["_rseed"].integer()) << "its end was never told";
  finish(first, battle::resultQuit);
  EXPECT_EQ(next()["_rseed"].integer(), first["_rseed"].integer());
  // A defeat changes the seed but not the spoils, whereas an entrance without an end and a quit
  // keep both.
  finish(first, battle::resultDefeat);
  const Message second = next();
  EXPECT_NE(second["_rseed"].integer(), first["_rseed"].integer()) << "whoever has lost may hope for luck";
  // He gets them by a sweep, too, and then the dice fall again.
  std::set<std::multiset<std::int64_t>> others;
  for (int times = 0; times < 10; ++times) {
    // Each round needs fresh vitality and a fresh daily limit, or the sweeps would soon be refused
    // and the spoils would stay as they were.
    theirs().record()["_vitality"]["_current"] = 100;
    resetEliteLimit(theirs());
    sweep(stage);
    others.insert(spoilsOf(enter()));
  }
  EXPECT_GT(others.size(), 1u);
  EXPECT_TRUE(errors.empty()) << errors.front();
}

TEST_F(FightsTest, TheArenaMovesThePlayerUp) {
  signIn();
  theirs().record()["_level"] = 30;
  raise({1});
  theirs().addHero(2);
  Message rival = ask("ladder", "_open_panel")["_oppos"].records().front();
  const std::int64_t wanted = rival["_rank"].integer();
  // Starts an attack with one hero and fights it with the seed and the enemies that the server
  // names. The exit comes back unreported, so the caller can falsify it first.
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
  // Two fights were begun but only one is on record, so the false report left no trace here.
  ASSERT_EQ(records["_records"].size(), 1u);
  // Who watches it later sees the heroes as they were, not as they came out of it.
  const std::int64_t id = records["_records"].records().front()["_replay_id"].integer();
  Message replay = ask("ladder", "_query_replay", Value::record({{"_record_index", id}}));
  battle::BattleEngine engine;
  engine.enter(replaySetup(replay["_record"].record(), ReplayKind::pvp));
  engine.run();
  EXPECT_EQ(engine.result(), battle::resultVictory);
  // The error of the false report is still in the list and has to go before the next refusal is
  // counted.
  errors.clear();
  ask("ladder", "_query_replay", Value::record({{"_record_index", id + 1}}));
  EXPECT_EQ(errors.size(), 1u) << "another fight";

  // Every evening brings the prize of the rank, to those who stay away, too.
  const auto letters = [&] {
    send(upmsg("get_maillist"), "get_maillist");
    EXPECT_TRUE(settle());
    return player.mail_list->size();
  };
  const size_t before = letters();
  pass(3 * 86400);
  // Three days bring three letters, and asking a second time must not bring them again.
  EXPECT_EQ(letters(), before + 3);
  EXPECT_EQ(letters(), before + 3);
  std::int64_t mail = player.mail_list->back()["_id"].integer();
  EXPECT_EQ(serverDate(player.mail_list->back()["_mail_time"].integer()).hour, 21) << "whenever he reads it";
  Message read = upmsg("read_mail");
  read["_id"] = mail;
  send(std::move(read), "read_mail", Request{.data = ReadMail{mail}});
  ASSERT_TRUE(settle());
  EXPECT_GE(player.getPoint("arenapoint"), 120);
  EXPECT_EQ(player.getPoint("arenapoint"), theirs().getPoint("arenapoint"));
}

TEST_F(FightsTest, TheArenaOffersSomebodyWhomOneCanBeat) {
  signIn();
  theirs().record()["_level"] = playerlimit::getAreaUnlockLevel("PVP");
  // Looks the record up anew at each call. What is assigned through it changes the server's own
  // data, and so the tests set ranks with it.
  const auto arena = [this] { return server->accounts.find("tester")->stored["_arena"].record(); };
  const struct {
    const char* who;
    std::vector<int> heroes;
    int level;
  } players[] = {{"a careless newcomer", {1, 2, 3}, 5},
                 {"a keen newcomer", {1, 2, 3, 12}, 9},
                 {"in the middle", {1, 2, 30, 17, 12}, 45},
                 {"at the top", {14, 4, 28, 5, 22}, 80}};
  for (const auto& [who, heroes, level] : players) {
    Message lineup = modeRequest("ladder", "_set_lineup");
    battle::BattleSetup setup{.mode = BattleMode::Arena};
    for (int tid : heroes) {
      if (!theirs().getHero(tid)) theirs().addHero(tid);
      // Some heroes stand in several rows of the table. Replacing the whole record keeps the level
      // of the previous player from reaching into this one.
      theirs().getHero(tid)->data.assign(practice::trainedHero(tid, level));
      setup.heroes.push_back(battleHero(*theirs().getHero(tid)));
      lineup["_set_lineup"]["_lineup"].add(tid);
    }
    ask(lineup);
    for (int rank : {practice::lowestRank(), 9000, 500, 2, 1}) {
      SCOPED_TRACE(std::string(who) + ", rank " + std::to_string(rank));
      arena()["_rank"] = rank;
      std::set<std::int64_t> all;
      for (int times = 0; times < 3; ++times) {
        std::set<std::int64_t> others;
        int most = 0;
        for (const Message& rival : ask("ladder", "_apply_opponent")["_oppos"].records()) {
          others.insert(rival["_rank"].integer());
          // The own heroes stay for all rivals, but the enemies must be emptied, or each rival
          // would fight beside those before him.
          setup.enemies.clear();
          for (const Message& hero : practice::holderOf(arena(), rival["_rank"].int32()).heroes)
            setup.enemies.push_back(battleHero(hero));
          // With the first of these seeds the server has tried him; with others, luck would have its say.
          int won = 0;
          // The seed of the setup is itself the loop counter. That works because fight() takes the
          // setup by value and cannot move it.
          for (setup.seed = 1; setup.seed <= 10; ++setup.seed)
            won += fight(setup).result == battle::resultVictory;
          // Only the easiest rival counts: with 2, 7 and 4 wins the result is 7, which passes.
          most = std::max(most, won);
        }
        EXPECT_GE(most, 6) << "of ten fights against the easiest rival. After a change of heroes or skills, "
                              "tools/battletables/fit.py --heroes balances them anew.";
        EXPECT_EQ(others.size(), 3u);
        EXPECT_FALSE(others.contains(rank));
        // merge() moves the new ranks out of others, so the checks on others have to come before
        // it. Three offers of the same three ranks would leave all at 3 and fail below.
        all.merge(others);
      }
      EXPECT_GT(all.size(), 3u) << "others mean new ones";
    }
  }
  EXPECT_TRUE(errors.empty()) << errors.front();
}

// Else whoever stands below a step finds nobody whom he can beat.
TEST_F(FightsTest, TheLadderHasNoSteps) {
  // The mean over twenty neighbours evens out single strong or weak robots, so that only a real
  // step in the ladder shows.
  const auto powerAround = [](int rank) {
    int sum = 0;
    for (int next = 0; next < 20; ++next) sum += practice::ladderRobot(rank + next).power();
    return sum / 20;
  };
  // Ranks grow by a twentieth, rounded down: 300, 315, 330. Each is compared with the rank about
  // five percent better, 285 for 300, whose robots may be less than seven percent stronger.
  for (int rank = 300; rank < 3000; rank = rank * 21 / 20)
    EXPECT_LT(powerAround(rank * 20 / 21), powerAround(rank) * 1.07) << rank;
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
    // Copied because it is read long after this call, when the check of the battle is repeated at
    // the end.
    checks.push_back(record.copy());
  };
  const auto rank = [&] { return arena()["_rank"].integer(); };
  // One minute short of eight hours, so nobody may have come yet.
  pass(8 * 3600 - 60);
  signIn();
  ask("ladder", "_open_panel");
  EXPECT_EQ(notices, 0);
  // Whoever was away for days meets one of them.
  pass(3 * 86400);
  signIn();
  for (int times = 0; times < 3; ++times) ask("ladder", "_open_panel");
  // Three days hold nine spans of eight hours, yet one attack is all that happens, however often
  // the panel is opened.
  EXPECT_EQ(notices, 1);
  ASSERT_EQ(checks.size(), 1u);
  // He did not look, and hears of it again.
  signIn();
  ask("ladder", "_open_panel");
  EXPECT_TRUE(until([&] { return notices == 2; }));

  const std::vector<Message> records = ask("ladder", "_query_records")["_records"].records();
  ASSERT_EQ(records.size(), 1u);
  // Either outcome is right here, so what follows is tied to this one. If the player held out, his
  // rank is still 1000. If he lost 20 places, the record says -20 and the rank is 1020.
  const bool held = records[0]["_bt_result"] == "victory";
  EXPECT_EQ(rank(), 1000 - records[0]["_deta_rank"].integer());
  EXPECT_EQ(held, rank() == 1000);
  EXPECT_LE(rank(), 1051);
  const Message replay =
      ask("ladder", "_query_replay", Value::record({{"_record_index", records[0]["_replay_id"].integer()}}));
  battle::BattleEngine engine;
  engine.enter(replaySetup(replay["_record"].record(), ReplayKind::pvp));
  engine.run();
  // The engine sees the fight from the attacker's side, so its victory is the player's defeat.
  EXPECT_EQ(engine.result() == battle::resultVictory, !held);
  EXPECT_EQ(checkBattle(engine, checks[0], CheckMode::arena).result == checkArenaWon, !held);
  signIn();
  for (int times = 0; times < 2; ++times) ask("ladder", "_open_panel");
  EXPECT_EQ(notices, 2);

  // Whoever takes the best rank of all is still among those whom the player may challenge.
  arena()["_rank"] = 1;
  // The rival from rank 2 wins and changes places with the player. The player now stands at 2, so
  // the list must turn from 2, 3, 4 into 1, 3, 4 and not offer him himself.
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
  provideTable("fragment", "KN,N\nProduct ID,Fragment ID\n1,124\n");
  signIn();
  theirs().record()["_level"] = 40;
  raise({1});
  theirs().addHero(2);
  theirs().getHero(2)->data["_level"] = 20;
  Message info = downmsg("tbc_info");
  // begin() takes the wounds of the heroes from info, so look() has to run after a report and
  // before the next fight, or he would fight with his old state.
  auto look = [&] { info = ask("tbc", "_open_panel")["_info"].record().copy(); };
  auto begin = [&](int number, int hero) {
    Message start = ask("tbc", "_start_bat", Value::record({{"_heroids", Value::list({hero})}}));
    // Stage 1 becomes -3 and stage 2 becomes -4. That is why the exit altered to -4 below names a
    // fight that did not take place.
    battle::BattleSetup setup = setupOf(BattleMode::Crusade, -2 - number,
                                        start.has("_rseed") ? start["_rseed"].integer() : 0, {hero});
    for (const Message& known : info["_heroes"].records()) {
      if (known["_tid"].integer() == hero) setup.hero_states.push_back(carriedState(known["_dyna"].record()));
    }
    Message enemies = ask("tbc", "_query_oppo", Value::record({{"_stage_id", number}}));
    for (const Message& enemy : enemies["_oppos"].records()) {
      // The dead are left out of both lists at once, which keeps enemies and enemy_states paired
      // by position.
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
  // exchange() hands over the errors and leaves the list empty, so the next count starts from
  // zero.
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
  // One refusal is for the start with the dead hero, the other for the altered report.
  EXPECT_EQ(std::exchange(errors, {}).size(), 2u);
  // Whoever leaves a fight keeps what had happened until then.
  battle::BattleEngine engine;
  engine.enter(second);
  // Ticked by hand instead of run(), so that the fight is left somewhere on its way and the wounds
  // up to then can be compared.
  for (int ticks = 0; ticks < 100; ++ticks) engine.tick();
  const battle::BattleExit left = engine.exitReport(battle::resultQuit);
  report(left);
  look();
  EXPECT_TRUE(errors.empty());
  EXPECT_EQ(info["_cur_stage"].integer(), 1);
  EXPECT_EQ(info["_heroes"].records().at(0)["_dyna"]["_hp_perc"].integer(), left.self_heroes[0].hp_perc);
  const battle::BattleSetup again = begin(1, 1);
  EXPECT_EQ(again.seed, second.seed) << "nobody leaves a fight until he likes the dice";
  won = fight(again);
  report(won);
  pass(60);
  expectShown(won, ReplayKind::tbc);
  look();
  EXPECT_TRUE(errors.empty());
  ASSERT_EQ(info["_cur_stage"].integer(), 2);
  EXPECT_TRUE(info["_stages"].records()[0]["_status"] == "passed");
  // The next fight opens with the chest of this one.
  ask("tbc", "_start_bat", Value::record({{"_heroids", Value::list({1})}}));
  EXPECT_EQ(errors.size(), 1u);
  std::int64_t money = theirs().money();
  ask("tbc", "_draw_reward", Value::record({{"_stage_id", 1}}));
  EXPECT_GT(theirs().money(), money);
  EXPECT_TRUE(failures.empty()) << failures.front();
}

// A crash costs nothing but the fight, and nobody begins one until he likes the dice.
TEST_F(FightsTest, AFightWhoseEndWasNeverToldCountsAsLeft) {
  signIn();
  theirs().record()["_level"] = 60;
  theirs().record()["_money"] = 100000;
  theirs().record()["_vitality"]["_current"] = 100;
  theirs().addHero(2);
  theirs().getHero(2)->data["_level"] = parameter::join_excavate_hero_level_limit;
  const Value team = Value::list({2});
  const auto begin = [&] {
    return ask("tbc", "_start_bat", Value::record({{"_heroids", team}}))["_rseed"].integer();
  };
  ask("tbc", "_open_panel");
  const std::int64_t seed = begin();
  // Signing in without having reported stands for the crash. The hero must come out unhurt, and
  // the next start must bring the same seed.
  signIn();
  EXPECT_EQ(ask("tbc", "_open_panel")["_info"]["_heroes"].size(), 0u);
  EXPECT_EQ(begin(), seed);

  const Message mine = ask("excavate", "_search_excavate")["_excavate"].record();
  // Both starts send this same value, so a different seed could not be put down to a different
  // request.
  const Value attack = Value::record({{"_heroids", team},
                                      {"_team_id", mine["_team"].records().front()["_team_id"].integer()},
                                      {"_excavate_id", mine["_id"].integer()}});
  const Message first = ask("excavate", "_excavate_start_battle", attack);
  signIn();
  // The hero does not count as having fought, so he is free for the same attack again.
  EXPECT_EQ(ask("excavate", "_query_excavate_data")["_bat_heroes"].size(), 0u);
  EXPECT_EQ(ask("excavate", "_excavate_start_battle", attack)["_rseed"].integer(), first["_rseed"].integer());
  EXPECT_TRUE(errors.empty()) << errors.front();
  EXPECT_TRUE(failures.empty()) << failures.front();
}

}  // namespace
}  // namespace qv
