/*
 * Plays fights again on the server's engine and carries the states of heroes from one fight to the
 * next. needAlive checks a team, addTeam puts it into a setup with its states, fightAgain plays
 * the setup with the client's operations and gives the exit, and carryTeam writes the end states
 * back. askForCheck and keepFight turn setup and exit into records. A hired hero comes along as
 * the serialized text of a `hired_hero` with his state inside, while the states of the player's
 * own heroes lie in a list and are found by `_tid`.
 */
#include "practice/fights.h"

#include <map>

#include "battle/engine.h"
#include "battle/unit.h"
#include "net/battleexit.h"

namespace practice {

namespace {

constexpr size_t mostTaps = 10000;

battle::CarriedState stateOfHired(const Field& hired) {
  Message lent = Message::parse("down", "hired_hero", hired.text()).value();
  return qv::carriedState(lent["_hero"]["_dyna"].record());
}

std::vector<battle::EndState> toldStates(const Request& end, FieldName field) {
  std::vector<battle::EndState> states;
  for (const Message& hero : end.raw()[field].records()) {
    const battle::CarriedState state = qv::carriedState(hero);
    // A share that the client leaves out counts as 0, so that it can be compared with the engine's
    // plain numbers.
    states.push_back({hero["_heroid"].int32(), static_cast<int>(state.hp_perc.value_or(0)),
                      static_cast<int>(state.mp_perc.value_or(0)), state.custom_data});
  }
  return states;
}

// The player left at some moment that only he knows: when the heroes stood as he says.
void runUntilLeft(battle::BattleEngine& engine, const Request& end) {
  const std::vector<battle::EndState> own = toldStates(end, "_self_heroes");
  const std::vector<battle::EndState> others = toldStates(end, "_oppo_heroes");
  std::vector<battle::EndState> ownNow, othersNow;
  std::vector<bool> hired;
  while (true) {
    // Compares before the first tick, so that a player who left at once is matched too. The engine
    // stays at the first moment that fits, and the exit is taken from there; if it stops running
    // without such a moment, the report is refused.
    engine.getBattleResult(ownNow, othersNow, hired);
    if (ownNow == own && othersNow == others) return;
    Visit::need(engine.running, "excav_battle_check_fail");
    engine.tick();
  }
}

// What an honest client would have reported is what was reported.
bool isTold(const battle::BattleExit& exit, const Request& end) {
  const Message report = qv::battleExitMessage(exit);
  const bool isRaid = exit.mode == battle::BattleMode::GuildRaid;
  // Compares whole serialized messages, so a difference in any field makes the report untrue, not
  // only one in the result. A guild raid's report lies one level deeper, in `_instance_end`.
  return (isRaid ? report["_instance_end"].record() : report).serialize() == end.raw().serialize();
}

void addStates(Field list, const std::vector<battle::CarriedState>& states) {
  for (const battle::CarriedState& state : states) {
    Message dyna = list.add();
    if (state.hp_perc) dyna["_hp_perc"] = *state.hp_perc;
    if (state.mp_perc) dyna["_mp_perc"] = *state.mp_perc;
    if (state.custom_data) dyna["_custom_data"] = *state.custom_data;
  }
}

}  // namespace

battle::BattleExit fightAgain(battle::BattleSetup setup, const Request& end) {
  const int told = end.number("_result", battle::resultVictory, battle::resultTimeOut);
  // For an arena fight the client's taps are not read, and the operations already in the setup
  // stand.
  if (setup.mode != battle::BattleMode::Arena) setup.operations = end.ids("_oprations", mostTaps);
  battle::BattleEngine engine;
  engine.enter(setup);
  if (told == battle::resultQuit) {
    runUntilLeft(engine, end);
    return engine.exitReport(told);
  }
  engine.run();
  Visit::need(engine.result() == told, "excav_battle_check_fail");
  return engine.exitReport(told);
}

Fight fightAgain(Visit& visit, battle::BattleSetup setup, const Request& end, const Field& hired) {
  setup.operations = end.ids("_oprations", mostTaps);
  // A field of a fresh record is not present, so kindOfHired gives 0 for it and fighters looks up
  // the player's own heroes.
  const Field nobody = Message("practice", "account")["_lent"];
  // The hired hero is tried first, then the player's own of that kind. The first fight whose
  // report equals the client's wins; when neither does, the request is refused below.
  for (const Field& lent : {hired, nobody}) {
    const std::vector<std::int64_t> tids = end.team("_heroes", kindOfHired(lent));
    Fight fight{fighters(visit, tids, lent), {}};
    // The setup serves both rounds, so the heroes of the first must go, or the second would fight
    // with two teams.
    setup.heroes.clear();
    for (const qv::HeroPtr& hero : fight.team) setup.heroes.push_back(qv::battleHero(*hero));
    battle::BattleEngine engine;
    engine.enter(setup);
    engine.run();
    fight.exit = engine.exitReport(engine.result());
    if (isTold(fight.exit, end)) return fight;
  }
  throw Refusal{"excav_battle_check_fail"};
}

std::int64_t seedOfFight(Visit& visit, Field left) {
  // The new seed is written through to the caller's record, where the next call finds it. Nothing
  // here clears it, so it is up to the caller to do so once the fight is over.
  if (!left.present()) left = visit.seed();
  return left.integer();
}

void askForCheck(Visit& visit, qv::CheckMode mode, Message record, const std::vector<qv::HeroPtr>& team,
                 const battle::BattleSetup& setup, const battle::BattleExit& exit) {
  if (!visit.accounts.fought || exit.result == battle::resultQuit) return;
  record["_userid"] = visit.account.userId();
  record["_rseed"] = setup.seed;
  record["_oprations"] = exit.operations;
  record["_stageid"] = setup.stage_id;
  for (const qv::HeroPtr& hero : team) record["_self_heroes"].add(hero->data);
  // The setup still holds the states from before the fight and the exit those from after it, so
  // the record gets both ends.
  addStates(record["_self_dyna_start"], setup.hero_states);
  addStates(record["_oppo_dyna_start"], setup.enemy_states);
  for (const battle::EndState& end : exit.self_heroes) writeState(end, record["_self_dyna_end"].add());
  for (const battle::EndState& end : exit.oppo_heroes) writeState(end, record["_oppo_dyna_end"].add());
  visit.accounts.fought(mode, record);
}

void keepFight(Visit& visit, Message record, const Message& enemy, const std::vector<qv::HeroPtr>& team,
               const battle::BattleSetup& setup, const battle::BattleExit& exit) {
  // Cleared before the result is looked at, so a fight that he left also removes the one shown
  // before.
  visit.account.stored.clear("_shown");
  if (exit.result == battle::resultQuit) return;
  writeCard(record, "_", "_username", summaryOf(visit.player));
  writeCard(record, "_oppo_", "_oppo_name", enemy);
  record["_userid"] = visit.account.userId();
  record["_oppo_robot"] = setup.enemy_is_bot;
  record["_result"] = resultWord(exit.result);
  record["_rseed"] = setup.seed;
  record["_param1"] = setup.stage_id;
  record["_operations"] = exit.operations;
  for (const qv::HeroPtr& hero : team) record["_self_heroes"].add(hero->data);
  addStates(record["_self_dynas"], setup.hero_states);
  addStates(record["_oppo_dynas"], setup.enemy_states);
  visit.account.stored["_shown"] = record.serialize();
}

void writeCard(Message record, const std::string& fields, FieldName name, const Message& card) {
  record[name] = card["_name"].text();
  for (const char* field : {"level", "avatar", "vip"})
    record.at(fields + field) = card.at("_" + std::string(field)).integer();
}

const char* resultWord(int result) {
  constexpr const char* words[] = {"victory", "defeat", "canceled", "timeout"};
  // The result is the index, so it must be from 0 to 3 and the words must keep the order of the
  // result constants: 1 gives "defeat".
  return words[result];
}

std::vector<qv::HeroPtr> fighters(Visit& visit, const std::vector<std::int64_t>& team, const Field& hired) {
  const std::int64_t hiredKind = kindOfHired(hired);
  std::vector<qv::HeroPtr> heroes;
  for (std::int64_t tid : team) {
    if (tid != hiredKind) {
      heroes.push_back(visit.player.getHero(static_cast<int>(tid)));
      Visit::need(heroes.back() != nullptr, "hero_not_found");
      continue;
    }
    Message lent = Message::parse("down", "hired_hero", hired.text()).value();
    heroes.push_back(std::make_shared<qv::Hero>(lent["_hero"]["_base"].record()));
    // Marks him as hired. addTeam goes by this mark, not by his kind, when it chooses where his
    // state comes from.
    heroes.back()->mercenaryData.emplace();
  }
  return heroes;
}

std::int64_t kindOfHired(const Field& hired) {
  if (!hired.present()) return 0;
  return Message::parse("down", "hired_hero", hired.text()).value()["_hero"]["_base"]["_tid"].integer();
}

Field hiredFor(const Message& mode) {
  // Without the flag this is a field of an empty record, which reads as nobody hired even if
  // `_hired` of the mode is still filled.
  return mode["_with_hired"].flag() ? mode["_hired"] : Message("practice", "crusade")["_hired"];
}

// Carried states

void writeState(const Message& carried, Message dyna) {
  for (const FieldName field : FieldNames{"_hp_perc", "_mp_perc", "_custom_data"}) {
    // Cleared even when there is nothing to write, so no value of an earlier state stays behind.
    dyna.clear(field);
    if (carried.has(field)) dyna[field] = carried[field].integer();
  }
}

void writeState(const battle::EndState& end, Message dyna) {
  dyna["_hp_perc"] = end.hp_perc;
  dyna["_mp_perc"] = end.mp_perc;
  dyna.clear("_custom_data");
  if (end.custom_data) dyna["_custom_data"] = *end.custom_data;
}

battle::CarriedState stateOf(const Field& carried, std::int64_t tid) {
  for (const Message& state : carried.records()) {
    if (state["_tid"].integer() == tid) return qv::carriedState(state);
  }
  // A hero without a record gets a state with no values set, which needAlive lets pass.
  return {};
}

void needAlive(const std::vector<std::int64_t>& team, const Field& carried, const Field& hired) {
  const std::int64_t hiredKind = kindOfHired(hired);
  for (std::int64_t tid : team) {
    battle::CarriedState state = tid == hiredKind ? stateOfHired(hired) : stateOf(carried, tid);
    // An unset share is not equal to 0, so a hero who has not fought yet passes; only a stored 0
    // is refused.
    Visit::need(state.hp_perc != 0, "excav_start_battle_hero_hp_zero");
  }
}

void addTeam(battle::BattleSetup& setup, const std::vector<qv::HeroPtr>& team, const Field& carried,
             const Field& hired) {
  for (const qv::HeroPtr& hero : team) {
    setup.heroes.push_back(qv::battleHero(*hero));
    // Heroes and states belong together by place, so each hero adds one state, even an empty one.
    setup.hero_states.push_back(hero->mercenaryData ? stateOfHired(hired) : stateOf(carried, hero->tid()));
  }
}

void carryStates(Field carried, const std::vector<battle::EndState>& ends) {
  std::map<std::int64_t, Message> states;
  // Copies, because the list that these records lie in is emptied before they are written back.
  for (const Message& known : carried.records()) states.emplace(known["_tid"].integer(), known.copy());
  for (const battle::EndState& end : ends) {
    Message state("practice", "carried");
    state["_tid"] = end.heroid;
    writeState(end, state);
    // New states replace old ones of the same kind, and the rest stay. With 3 and 7 known and 7
    // and 9 coming out of a fight, the list ends as 3 as it was, then 7 and 9 as they are now.
    states.insert_or_assign(end.heroid, state);
  }
  carried = qv::Value();
  for (const auto& [tid, state] : states) carried.add(state);
}

void carryTeam(Field carried, Field hired, const battle::BattleExit& exit) {
  std::vector<battle::EndState> own;
  for (size_t place = 0; place < exit.self_heroes.size(); ++place) {
    // `hired` and `self_heroes` of the exit run in parallel. The hired hero must not get into
    // `own`, or his wounds would overwrite those of the player's own hero of that kind.
    if (!exit.hired[place]) {
      own.push_back(exit.self_heroes[place]);
      continue;
    }
    Message lent = Message::parse("down", "hired_hero", hired.text()).value();
    writeState(exit.self_heroes[place], lent["_hero"]["_dyna"].makeRecord());
    // `lent` is a parsed copy, so the new state counts only once the whole is serialized back into
    // the field.
    hired = lent.serialize();
  }
  carryStates(carried, own);
}

}  // namespace practice
