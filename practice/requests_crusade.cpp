/*
 * The crusade is a chain of fights whose enemies are not stored but made again from the chain's
 * seed and level. Starting a fight stores the team and a seed; ending it builds the same setup
 * from them, works out the result, books the wounds and moves the stage on. The chest of a won
 * fight must be opened before the next fight can start. Wounds of the player's heroes last through
 * the chain, those of enemies until their fight is won.
 */
#include <algorithm>

#include "core/datatable.h"
#include "core/message.h"
#include "practice/crusade.h"
#include "practice/fights.h"
#include "practice/goods.h"
#include "practice/visit.h"
#include "tables/parameter.h"

namespace practice {

namespace {

constexpr int fights = crusadeFights;
constexpr int lowestHeroLevel = 20;

// The level is the one stored when the chain began, so a player who rises midway still meets the
// same enemies.
Robot enemyOf(const Message& crusade, int fight) {
  return crusadeEnemy(crusade["_seed"].integer(), crusade["_level"].int32(), fight);
}

void beginChain(Visit& visit, Message crusade) {
  crusade["_seed"] = visit.seed();
  crusade["_level"] = visit.player.getLevel();
  // Fights are counted from 1. A stage of 0 means that the chain is finished, see
  // bookCrusadeFight.
  crusade["_stage"] = 1;
  // The old status words must go before the new ones are added, or the list would grow with each
  // reset. Wounds and the hired hero end with the old chain.
  crusade.clear({"_status", "_heroes", "_enemies", "_fighting", "_hired", "_with_hired"});
  for (int fight = 0; fight < fights; ++fight) crusade["_status"].add("unpassed");
}

Message crusadeOf(Visit& visit) {
  Message crusade = visit.account.stored["_crusade"].makeRecord();
  // A missing status marks a crusade that was never begun, so the first request of any kind begins
  // it. Handlers that come through here can count on one status word for each fight.
  if (!crusade.has("_status")) beginChain(visit, crusade);
  return crusade;
}

void setStatus(Message crusade, int fight, std::string_view status) {
  std::vector<std::string> all = crusade["_status"].texts();
  // The third fight has the index 2. The list is written anew as a whole, which keeps the order of
  // the words.
  all[static_cast<size_t>(fight - 1)] = status;
  crusade.clear("_status");
  for (const std::string& one : all) crusade["_status"].add(one);
}

int goldOf(const Message& crusade, int fight) {
  // The second fight of a chain of level 30 gives 1000 + 3600 = 4600.
  return 500 * fight + 60 * fight * crusade["_level"].int32();
}

// Every third chest holds a soul stone.
int stoneInChest(const Message& crusade, int fight) {
  // Zero means no stone, and callers test for it. Otherwise the stone is that of the enemy's first
  // hero, so it is the same whenever the chest is described or opened.
  if (fight % 3 != 0) return 0;
  Robot enemy = enemyOf(crusade, fight);
  return stonesFor(static_cast<int>(enemy.heroes.front()["_tid"].integer())).id;
}

void describeChain(Visit& visit, const Message& crusade, Message info) {
  info["_reset_times"] = visit.usedToday("crusade");
  info["_cur_stage"] = crusade["_stage"].integer();
  std::vector<std::string> status = crusade["_status"].texts();
  for (int fight = 1; fight <= fights; ++fight) {
    Message stage = info["_stages"].add();
    stage["_status"] = status[static_cast<size_t>(fight - 1)];
    // What is listed here has to agree with what openChest gives: the same gold before the bonus,
    // and three stones.
    Message gold = stage["_rewards"].add();
    gold["_type"] = "gold";
    gold["_param1"] = goldOf(crusade, fight);
    stage["_rewards"].add()["_type"] = "chestbox";
    if (int stone = stoneInChest(crusade, fight)) {
      Message item = stage["_rewards"].add();
      item["_type"] = "item";
      item["_param1"] = stone;
      item["_param2"] = 3;
    }
  }
  for (const Message& hero : crusade["_heroes"].records()) {
    Message entry = info["_heroes"].add();
    entry["_tid"] = hero["_tid"].integer();
    writeState(hero, entry["_dyna"].makeRecord());
  }
  if (crusade.has("_hired")) {
    info["_hire_hero"] = Message::parse("down", "hired_hero", crusade["_hired"].text()).value();
  }
}

void openCrusade(Visit& visit, const Request&) {
  describeChain(visit, crusadeOf(visit), visit.reply["_tbc_reply"]["_open_panel"]["_info"].makeRecord());
}

void enemies(Visit& visit, const Request& request) {
  Message crusade = crusadeOf(visit);
  int fight = request.number("_stage_id", 1, fights);
  Robot robot = enemyOf(crusade, fight);
  Message reply = visit.reply["_tbc_reply"]["_query_oppo"].makeRecord();
  reply["_summary"] = robot.summary();
  std::int64_t current = crusade["_stage"].integer();
  // Of beaten enemies the client remembers who they were.
  if (current == 0 || fight < current) return;
  // Only the enemy whose turn it is can have wounds. Later ones are shown whole.
  std::vector<Message> wounds = fight == current ? crusade["_enemies"].records() : std::vector<Message>();
  for (const Message& hero : robot.heroes) {
    Message enemy = reply["_oppos"].add();
    enemy["_base"] = hero;
    Message state = enemy["_dyna"].makeRecord();
    // Each enemy starts with full health and no energy, and a stored wound with the same _tid then
    // overwrites this.
    state["_hp_perc"] = qv::battle::wholeShare;
    state["_mp_perc"] = 0;
    for (const Message& wound : wounds) {
      if (wound["_tid"].integer() == hero["_tid"].integer()) writeState(wound, state);
    }
  }
}

// Whoever has begun a fight and never told of its end has left it: all have the wounds of its start, and the
// next one meets the same seed.
void startCrusadeFight(Visit& visit, const Request& request) {
  Message crusade = crusadeOf(visit);
  std::int64_t fight = crusade["_stage"].integer();
  std::vector<std::string> status = crusade["_status"].texts();
  // The fight before must be "rewarded", not just "passed": for fight 4 the word at index 2 is
  // read, that of fight 3. The first fight has none before it, and the finished chain with its 0
  // is refused.
  visit.need(fight > 0 && (fight == 1 || status[static_cast<size_t>(fight - 2)] == "rewarded"));
  // This is stored before hiredFor is asked, because the choice is read from the crusade here and
  // again when the fight ends.
  crusade["_with_hired"] = request.number("_use_hire", 0, 1);
  const Field hired = hiredFor(crusade);
  visit.need(hired.present() || !crusade["_with_hired"].flag(), "no_such_hired_hero");
  std::vector<std::int64_t> team = request.team("_heroids", kindOfHired(hired));
  for (std::int64_t tid : team) {
    // The hired hero is not one of the player's own, so the lowest level is not asked of him.
    if (tid != kindOfHired(hired))
      visit.need(visit.hero(tid).level() >= lowestHeroLevel, "hero_level_not_meet");
  }
  needAlive(team, crusade["_heroes"], hired);
  crusade["_fighting"] = team;
  // The seed is kept in _rseed until a fight ends otherwise than by quitting.
  visit.reply["_tbc_reply"]["_start_bat"]["_rseed"] = seedOfFight(visit, crusade["_rseed"]);
}

// Enemies who fell in an earlier fight stay away.
std::vector<Message> enemiesLeft(const Message& crusade) {
  std::vector<Message> heroes = enemyOf(crusade, crusade["_stage"].int32()).heroes;
  std::erase_if(heroes, [&](const Message& hero) {
    // The wounds are those of earlier tries at this same fight, since a win clears them.
    return stateOf(crusade["_enemies"], hero["_tid"].integer()).hp_perc == 0;
  });
  return heroes;
}

// The fight that has begun.
battle::BattleSetup crusadeSetup(Visit& visit, const Message& crusade) {
  battle::BattleSetup setup;
  setup.mode = battle::BattleMode::Crusade;
  // Stage 1 becomes -3 and stage 5 becomes -7, so these numbers stay below zero.
  setup.stage_id = -2 - crusade["_stage"].int32();
  setup.seed = crusade["_rseed"].integer();
  const Field hired = hiredFor(crusade);
  addTeam(setup, fighters(visit, crusade["_fighting"].integers(), hired), crusade["_heroes"], hired);
  for (const Message& hero : enemiesLeft(crusade)) {
    // Heroes and their states are matched by position, so both lists must grow together.
    setup.enemies.push_back(qv::battleHero(hero));
    setup.enemy_states.push_back(stateOf(crusade["_enemies"], hero["_tid"].integer()));
  }
  return setup;
}

// The chain goes on from there.
void bookCrusadeFight(Visit& visit, Message crusade, const battle::BattleExit& exit) {
  crusade.clear("_fighting");
  // Whoever quits meets the same seed again and cannot get another course of the fight by leaving.
  if (exit.result != battle::resultQuit) crusade.clear("_rseed");
  carryTeam(crusade["_heroes"], crusade["_hired"], exit);
  carryStates(crusade["_enemies"], exit.oppo_heroes);
  // Running out of time counts as getting through. After any other result the stage stays, and the
  // wounds booked above remain on both sides for the next try.
  if (exit.result != battle::resultVictory && exit.result != battle::resultTimeOut) return;
  int fight = crusade["_stage"].int32();
  setStatus(crusade, fight, "passed");
  crusade["_stage"] = fight == fights ? 0 : fight + 1;
  // The next enemy has other heroes, and old wounds must not be taken for theirs.
  crusade.clear("_enemies");
  visit.record.refreshCommonRecord("completeCrusadeStage");
}

void endCrusadeFight(Visit& visit, const Request& request) {
  Message crusade = crusadeOf(visit);
  visit.need(crusade.has("_fighting"), "excav_battle_not_start");
  // All that describes the fight is gathered before it is booked. Afterwards _fighting is gone,
  // and after a win _stage already names the next enemy.
  const battle::BattleSetup setup = crusadeSetup(visit, crusade);
  const battle::BattleExit exit = fightAgain(setup, request);
  Message record("bcdown", "tbc_check_msg");
  Message shown = qv::downmsg("battle_record");
  for (const Message& hero : enemiesLeft(crusade)) {
    record["_oppo_heroes"].add(hero);
    shown["_oppo_heroes"].add(hero);
  }
  const std::vector<qv::HeroPtr> team = fighters(visit, crusade["_fighting"].integers(), hiredFor(crusade));
  askForCheck(visit, qv::CheckMode::tbc, record, team, setup, exit);
  keepFight(visit, shown, enemyOf(crusade, crusade["_stage"].int32()).summary(), team, setup, exit);
  visit.reply["_tbc_reply"]["_end_bat"]["_result"] = resultWord(exit.result);
  bookCrusadeFight(visit, crusade, exit);
}

void openChest(Visit& visit, const Request& request) {
  Message crusade = crusadeOf(visit);
  int fight = request.number("_stage_id", 1, fights);
  std::vector<std::string> status = crusade["_status"].texts();
  // A chest opens once, as its word changes from "passed" to "rewarded". That same word lets the
  // next fight start.
  visit.need(status[static_cast<size_t>(fight - 1)] == "passed");
  setStatus(crusade, fight, "rewarded");
  int bonus = visit.vipLimit("Crusade Money Bonus");
  Message reply = visit.reply["_tbc_reply"]["_draw_reward"].makeRecord();
  reply["_result"] = "success";
  reply["_stage_id"] = fight;
  auto give = [&](const char* type, int first, int second) {
    Message reward = reply["_rewards"].add();
    reward["_type"] = type;
    reward["_param1"] = first;
    reward["_param2"] = second;
  };
  // A bonus of 50 turns 4600 into 4600 * 150 / 100 = 6900. The fraction is dropped.
  int gold = goldOf(crusade, fight) * (100 + bonus) / 100;
  visit.player.addMoney(gold);
  give("gold", gold, 0);
  // The second fight gives 28 points. The bonus does not touch them.
  int points = 20 + 4 * fight;
  visit.player.addPoint("crusadepoint", points);
  give("crusadepoint", points, 0);
  if (int stone = stoneInChest(crusade, fight)) {
    visit.player.addEquip(stone, 3);
    give("item", stone, 3);
  }
}

void reset(Visit& visit, const Request&) {
  Message crusade = crusadeOf(visit);
  // The day's count is used before the old chain is thrown away, so a refused reset leaves it as
  // it was. The description below then shows the new count and the new chain.
  visit.useToday("crusade", visit.vipLimit("Crusade Free Chance"));
  beginChain(visit, crusade);
  visit.reply["_tbc_reply"]["_reset"]["_result"] = "success";
  describeChain(visit, crusade, visit.reply["_tbc_reply"]["_reset"]["_info"].makeRecord());
}

}  // namespace

Robot crusadeEnemy(std::int64_t seed, int level, int fight) {
  // High up, players have more good heroes than five.
  const int moreHeroes = std::clamp((level - 40) / 5, -2, 3);
  // The first enemy has a little more than half the player's level and the last one all of it,
  // before the correction: at level 60 the last one has 60 + 3 = 63, unless the highest level caps
  // it.
  const int enemyLevel = level * (fights + fight) / (2 * fights) + moreHeroes;
  // Adding the number of the fight gives each fight its own robot from the one seed of the chain.
  Robot robot = makeRobot(static_cast<std::uint64_t>(seed + fight),
                          std::clamp(enemyLevel, 5, qv::parameter::team_level_max));
  train(robot);
  return robot;
}

std::span<const RequestKind> crusadeRequests() {
  // The caller gets a view of this table, so it has to outlive the call.
  static constexpr RequestKind requests[] = {
      {"tbc._open_panel", openCrusade, "Crusade"},      {"tbc._query_oppo", enemies, "Crusade"},
      {"tbc._start_bat", startCrusadeFight, "Crusade"}, {"tbc._end_bat", endCrusadeFight, "Crusade"},
      {"tbc._draw_reward", openChest, "Crusade"},       {"tbc._reset", reset, "Crusade"},
  };
  return requests;
}

}  // namespace practice
