/*
 * Takes treasures from the search through the fights with their guards to the digging, and on to
 * the loss, the surrender or the empty mine. Each fight starts with a request whose reply gives
 * the seed, is fought here with that seed, and is reported to the server for its verdict. The
 * client keeps its own reckoning in player and the server its record in theirs(), and several
 * tests compare the two. Time moves by pass(), and a query then brings the client what the server
 * has settled.
 */
#include "fights.h"
#include "net/requestdata.h"
#include "player/excavation.h"
#include "tables/parameter.h"

// The mines, from the search to the yield.
namespace qv {
namespace {

class MineFightsTest : public FightsTest {
 protected:
  // Beats whoever holds the treasure, as the client knows them, with the first three heroes.
  void conquer(std::int64_t id) {
    // A copy, since the wounds and the reports change the client's data while the loop goes over
    // the teams.
    const Message treasure = excavation::getData(player, id)->copy();
    const bool wild = treasure["_owner"] == "monster";
    for (const Message& team : treasure["_team"].records()) {
      const std::int64_t guards = team["_team_id"].integer();
      // The server has to allow the fight first, and its seed goes into the setup so that both
      // sides fight the same battle.
      const Message start = ask(
          "excavate", "_excavate_start_battle",
          Value::record({{"_heroids", Value::list({1, 2, 3})}, {"_team_id", guards}, {"_excavate_id", id}}));
      // Leaves only this function: the test that called it goes on. Errors from earlier steps
      // count here, too, so a test has to clear those it expected.
      ASSERT_TRUE(errors.empty()) << errors.front();
      excavation::beginAttack(player, id);
      // Wild guards stand in the table under the number of their team, while for other holders the
      // stage comes from the kind of treasure.
      const int stage = wild ? getDataTable("ExcavateWildEnemy")->row(guards)->integers("Stage ID").front()
                             : excavation::getKind(player, id)->stage;
      battle::BattleSetup setup =
          setupOf(BattleMode::Excavation, stage, start["_rseed"].integer(), {1, 2, 3});
      setup.enemy_is_bot = wild;
      // Wounds from the fight with the last team are carried into this one, so each of the three
      // must have such data by now.
      for (int tid : {1, 2, 3}) setup.hero_states.push_back(*player.getHero(tid)->excavateData);
      for (const Message& guard : team["_hero_bases"].records()) setup.enemies.push_back(battleHero(guard));
      // In the same order as the enemies above, as the states belong to them by position.
      for (const Message& state : team["_hero_dynas"].records())
        setup.enemy_states.push_back(carriedState(state));
      const battle::BattleExit exit = fight(setup);
      ASSERT_EQ(exit.result, battle::resultVictory);
      // Kept on the client before the report, as a client would do it, so that the next team meets
      // the heroes and guards as this fight left them.
      excavation::keepWounds(player, id, guards, exit);
      report(exit);
      expectShown(exit, ReplayKind::excavateReply);
      ASSERT_TRUE(errors.empty()) << errors.front();
    }
    // Once the last team is beaten, the treasure is the player's.
    EXPECT_EQ(excavation::getTagType(player, id), excavation::Tag::mine);
  }
  // Sends a part of the mines with what the reply needs to know.
  void command(FieldName part, const Value& fields, std::any data) {
    // The data must have the type that belongs to the part, such as SetGarrison for
    // "_set_excavate_team". From it the client knows what to change when the reply comes.
    send(modeRequest("excavate", part, fields), "excavate", {.data = std::move(data)});
    EXPECT_TRUE(settle());
  }
  // A player who may go to the mines, with heroes who win there.
  void signInMiner() {
    // Signs in to have an account, changes it on the server, and signs in again so that the client
    // knows of it.
    signIn();
    theirs().record()["_level"] = 60;
    theirs().record()["_money"] = 100000;
    theirs().record()["_vitality"]["_current"] = 100;
    theirs().addHero(4);
    // Just strong enough to be sent to the mines, but not raised like the others.
    theirs().getHero(4)->data["_level"] = parameter::join_excavate_hero_level_limit;
    raise({1, 2, 3});
    signIn();
  }
};

TEST_F(MineFightsTest, AWonMineIsWorkedUntilItIsEmpty) {
  signIn();
  theirs().record()["_level"] = 60;
  theirs().record()["_money"] = 100000;
  theirs().record()["_vitality"]["_current"] = 100;
  raise({1, 2, 3});
  // Unlike conquer(), this test carries the wounds from fight to fight itself, as they stood at
  // the end of the last one.
  std::map<int, battle::EndState> wounds;
  const int learned = theirs().getExp();
  Message mine = ask("excavate", "_search_excavate")["_excavate"].record().copy();
  EXPECT_TRUE(mine["_owner"] == "monster");
  // Goes over a copy of the list, because mine is replaced inside the loop when a report brings
  // the treasure anew.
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
      // Every hero needs an entry, as they are matched by position. One who has not fought yet
      // keeps the default state.
      setup.hero_states.emplace_back();
      if (!wounds.contains(tid)) continue;
      setup.hero_states.back() = {double(wounds[tid].hp_perc), double(wounds[tid].mp_perc),
                                  wounds[tid].custom_data};
    }
    // The guards come from the table of the stage here and not from the reply, so the server must
    // have meant the same ones.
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
  // With 88 left of the 100, the team has gained 12.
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
  // The replay tells the fight from the robber's side, so a win in the history is a defeat there.
  EXPECT_EQ(history[0]["_result"] == "win", attack["_result"] == "defeat");
  EXPECT_FALSE(attack["_oppo_robot"].flag()) << "the heroes defend it with what they have";
  signIn();
  EXPECT_EQ(player.excavateHistoryAmount, 0) << "what was read is no news";

  // What was dug up stays so when fewer go on digging.
  const auto kind = treasureProfile(mine["_type_id"].int32());
  const double storage = kind->storage;
  // The speed is per minute and hero, so this is how long one hero would need for the whole
  // storage.
  const double minutes = storage / kind->speed;  // for one hero alone
  // The minutes that have gone by since the digging began, with the four hours from above among
  // them.
  const double before = (time - static_cast<double>(mine["_state_end_ts"].integer())) / 60;
  // Three heroes dig for a sixth of the time that one would need, which makes half the storage.
  // With 600 minutes for one, that is 100 minutes for three. What has already passed is taken off,
  // so it must be less than that sixth.
  pass((minutes / 6 - before) * 60);
  ask("excavate", "_set_excavate_team",
      Value::record({{"_excavate_id", mine["_id"].integer()}, {"_tid", Value::list({1})}}));
  // Asks the server anew each time, and gives -1 when no mine is left.
  auto mined = [&]() -> double {
    std::vector<Message> mines = ask("excavate", "_query_excavate_data")["_excavate"].records();
    return mines.empty() ? -1 : mines[0]["_team"].records().at(0)["_res_got"].number();
  };
  EXPECT_NEAR(mined(), storage * 0.5, storage / 50);
  // One hero alone now: 0.4 of his full time adds 0.4 of the storage to the half that was there.
  pass(minutes * 0.4 * 60);
  EXPECT_NEAR(mined(), storage * 0.9, storage / 50);
  // Brings the sum to 1.05, a little over the whole, so the mine is empty and gone.
  pass(minutes * 0.15 * 60);
  EXPECT_EQ(mined(), -1);
  EXPECT_EQ(theirs().getHero(1)->state(), "idle");
  EXPECT_EQ(player.newMailAmount, 2) << "the welcome lies there, too";
  EXPECT_TRUE(errors.empty()) << errors.front();
  EXPECT_TRUE(failures.empty()) << failures.front();
}

// From the search to the yield, the client's own estimate and the server's record tell the same.
TEST_F(MineFightsTest, BothSidesReckonAMineAlike) {
  signInMiner();
  std::int64_t id = 0;
  // Compares what the client has reckoned by itself with what the server says. It has to be called
  // before any other query, which would replace the estimate by the answer and leave nothing to
  // compare.
  const auto agree = [&](const char* when) {
    SCOPED_TRACE(when);
    EXPECT_TRUE(errors.empty()) << errors.front();
    EXPECT_EQ(player.money(), theirs().money());
    EXPECT_EQ(player.rmb(), theirs().rmb());
    EXPECT_EQ(player.equip_qunty(), theirs().equip_qunty());
    for (int tid : {1, 2, 3}) EXPECT_EQ(player.getHero(tid)->state(), theirs().getHero(tid)->state()) << tid;
    // These three are taken before the query, since it overwrites them.
    const auto estimate = excavation::getData(player, id);
    const double produced = excavation::getProduced(player, id);
    const int searches = excavation::getExcavateSearchTimes(player);
    ask("excavate", "_query_excavate_data");
    const auto settled = excavation::getData(player, id);
    // Both may be without the treasure, as after it was given up, but not just one of them. When
    // neither has it, there is no more to compare.
    ASSERT_EQ(estimate.has_value(), settled.has_value());
    EXPECT_EQ(excavation::getExcavateSearchTimes(player), searches);
    if (!settled) return;
    EXPECT_EQ((*estimate)["_owner"].text(), (*settled)["_owner"].text());
    EXPECT_EQ((*estimate)["_state"].text(), (*settled)["_state"].text());
    EXPECT_NEAR(excavation::getProduced(player, id), produced, 0.001);
  };
  id = ask("excavate", "_search_excavate")["_excavate"]["_id"].integer();
  agree("found");
  conquer(id);
  agree("won");
  EXPECT_EQ(player.getHero(2)->state(), "mining");

  pass(3 * 3600);
  agree("worked");
  pass(1800);
  // Hero 1 goes home, and what he has dug so far has to stay in the reckoning of both sides.
  command("_set_excavate_team", Value::record({{"_excavate_id", id}, {"_tid", Value::list({2, 3})}}),
          SetGarrison{id, {2, 3}});
  agree("worked by others");
  pass(3600);
  command("_withdraw_excavate_hero", Value::record({{"_hero_id", 3}}), WithdrawHero{3});
  EXPECT_EQ(player.getHero(3)->state(), "idle");
  ask("excavate", "_query_excavate_data");
  pass(3600);
  // Two sides that both say nothing would agree as well, so there has to be something.
  EXPECT_GT(excavation::getProduced(player, id), 0);
  agree("worked by one");
  command("_drop_excavate", Value::record({{"_mine_id", id}}), GiveUpTreasure{id});
  agree("given up");
  EXPECT_FALSE(excavation::getData(player, id));
}

TEST_F(MineFightsTest, ALostMineIsTakenBackWithPlunder) {
  signInMiner();
  const std::int64_t id = ask("excavate", "_search_excavate")["_excavate"]["_id"].integer();
  conquer(id);
  const int prepareTime = excavation::getKind(player, id)->prepareTime;
  // Leaves hero 4 alone in the mine. He was not raised, so the robber who comes beats him.
  command("_set_excavate_team", Value::record({{"_excavate_id", id}, {"_tid", Value::list({4})}}),
          SetGarrison{id, {4}});
  EXPECT_EQ(player.getHero(4)->state(), "mining");
  pass(prepareTime + 2 * 3600);
  ask("excavate", "_query_excavate_data");
  EXPECT_EQ(excavation::getTagType(player, id), excavation::Tag::revenge);
  EXPECT_TRUE((*excavation::getData(player, id))["_state"] == "revengeProtect");
  EXPECT_EQ(player.getHero(4)->state(), "idle");
  EXPECT_EQ(theirs().getHero(4)->state(), "idle");
  const Message lost = ask("excavate", "_query_excavate_history")["_excavate_history"].records().at(0);
  EXPECT_TRUE(lost["_result"] == "lose");

  // The robber is safe until he begins to dig, and then worth a visit.
  const Value attack = Value::record(
      {{"_heroids", Value::list({1})},
       {"_team_id", (*excavation::getData(player, id))["_team"].records().front()["_team_id"].integer()},
       {"_excavate_id", id}});
  ask("excavate", "_excavate_start_battle", attack);
  EXPECT_EQ(errors.size(), 1u);
  // The one refusal was expected. It has to go, as conquer() stops at any error in the list.
  errors.clear();
  pass(prepareTime + 4 * 3600);
  ask("excavate", "_query_excavate_data");
  // Reckoned before the fight, because afterwards the treasure is no longer the robber's.
  const int plunder =
      excavation::robbersShare(*excavation::getKind(player, id), excavation::getProduced(player, id));
  EXPECT_GT(plunder, 0);
  conquer(id);
  const auto reward = excavation::getBattleReward(player);
  ASSERT_TRUE(reward);
  // An item has its amount in "_param2", as its number takes the first place. Money has it in
  // "_param1".
  EXPECT_EQ((*reward)[(*reward)["_type"] == "item" ? FieldName("_param2") : "_param1"].integer(), plunder);
  EXPECT_EQ(player.money(), theirs().money());
  EXPECT_EQ(player.equip_qunty(), theirs().equip_qunty());
  EXPECT_TRUE(failures.empty()) << failures.front();
}

TEST_F(MineFightsTest, TreasuresAreLostInTimeOrGivenUpForLess) {
  signIn();
  theirs().record()["_level"] = 60;
  theirs().record()["_money"] = 100000;
  theirs().record()["_vitality"]["_current"] = 100;
  raise({1});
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
  // Together 1801 seconds since the attack, just over half an hour. The query in between must not
  // have started the time anew.
  pass(101);
  attack(found);
  EXPECT_EQ(errors.size(), 1u) << "it is too late to go on";
  errors.clear();
  EXPECT_EQ(open()["_excavate"].size(), 0u);

  // Whoever gives up what he has only found gets nothing of what its guards have dug.
  const Message left = search();
  pass(600);
  // The reply to giving it up has no "_reward", though guards had been there all the time.
  EXPECT_FALSE(
      ask("excavate", "_drop_excavate", Value::record({{"_mine_id", left["_id"].integer()}})).has("_reward"));

  const Message mine = search();
  const auto kind = treasureProfile(mine["_type_id"].int32());
  // Makes the found treasure his own without a fight: the guards go, and hero 1 digs alone. The
  // records point into the store, so changing them here is enough.
  for (Message known : server->accounts.find("tester")->stored["_excavation"]["_mines"].records()) {
    known.clear("_guards");
    known["_own"] = true;
    known["_garrison"].add(1);
  }
  // The time one hero needs for the whole storage, in seconds, and a minute more, so that it is
  // full for certain.
  pass(kind->storage / kind->speed * 60 + 60);
  const Message reply =
      ask("excavate", "_drop_excavate", Value::record({{"_mine_id", mine["_id"].integer()}}));
  // He gets what is left after the part that would be looted, cut to a whole number: 1000 with a
  // ratio of 0.25 gives 750.
  EXPECT_EQ(reply["_reward"][kind->yield == "Item" ? FieldName("_param2") : "_param1"].integer(),
            std::int64_t(kind->storage * (1 - kind->lootRatio)));
  EXPECT_TRUE(errors.empty()) << errors.front();
}

}  // namespace
}  // namespace qv
