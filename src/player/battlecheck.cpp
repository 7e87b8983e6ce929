/*
 * Fights a recorded battle again in the engine and holds the claims of the record against the
 * outcome. `checkBattle` sets the engine up from the record, ticks it to the end and lets
 * `verdictOn` judge; which claims count depends on the mode. `checkLine` then turns the record and
 * the verdict into a line of text. `verdictOn` merely reads the engine's state, so it makes sense
 * only after the last tick.
 */
#include "player/battlecheck.h"

#include "core/text.h"

namespace qv {

namespace {

// A battle that never ends would hold the worker for ever.
constexpr std::int64_t mostTicks = 1'000'000;
constexpr int ticksBetweenLooks = 64;

// The end states by their place: the client made its list from the same engine call.
bool sameStates(const std::vector<battle::EndState>& found, const Field& claimed) {
  std::vector<Message> states = claimed.records();
  // Fewer claimed states than fighters is a mismatch, and leaving here keeps the index below
  // within the list.
  if (states.size() < found.size()) return false;
  for (size_t i = 0; i < found.size(); ++i) {
    const Message& state = states[i];
    // A share must be present as well as equal, so that one left out does not pass for 0.
    if (!state.has("_hp_perc") || state["_hp_perc"].integer() != found[i].hp_perc) return false;
    if (!state.has("_mp_perc") || state["_mp_perc"].integer() != found[i].mp_perc) return false;
    // Custom data has to be there on both sides or on neither.
    if (state.has("_custom_data") != found[i].custom_data.has_value()) return false;
    if (found[i].custom_data && state["_custom_data"].integer() != *found[i].custom_data) return false;
  }
  return true;
}

bool checkDynaResult(const battle::BattleEngine& engine, const Message& record) {
  std::vector<battle::EndState> own, enemy;
  std::vector<bool> hired;
  engine.getBattleResult(own, enemy, hired);
  return sameStates(own, record["_self_dyna_end"]) && sameStates(enemy, record["_oppo_dyna_end"]);
}

bool checkGuildInstanceResult(const battle::BattleEngine& engine, const Message& record) {
  if (engine.wave_id != record["_end_wave"].integer()) return false;
  if (engine.getPlayerTotalDamage() != record["_dps"].integer()) return false;
  std::vector<std::int64_t> claimed = record["_hp_end"].integers();
  auto found = engine.getEnemyHpInfo();
  // Fills up with zeros, so enemies missing at the end of the claim count as claimed at 0.
  // `std::equal` is given no end for the claim and would otherwise read past it.
  claimed.resize(std::max(claimed.size(), found.size()));
  return std::equal(found.begin(), found.end(), claimed.begin());
}

int resultOf(const battle::BattleEngine& engine, const Message& record, CheckMode mode) {
  switch (mode) {
    case CheckMode::stage: {
      // A battle that is not claimed as won counts as 0 stars, whatever `_stars` holds. A claimed
      // victory with 3 stars fails when the engine finds 2.
      std::int64_t claimed =
          record["_result"].integer() == battle::resultVictory ? record["_stars"].integer() : 0;
      return claimed == engine.result_stars ? checkPass : checkFail;
    }
    case CheckMode::arena:
      // No claim is compared here: the new fight itself says who won.
      return engine.result_stars > 0 ? checkArenaWon : checkArenaLost;
    case CheckMode::guild:
      return checkGuildInstanceResult(engine, record) ? checkPass : checkFail;
    case CheckMode::tbc:
    case CheckMode::excav:
      return checkDynaResult(engine, record) ? checkPass : checkFail;
  }
  return checkFail;
}

std::string teamText(const Field& team, std::int64_t user) {
  std::string text = "u" + std::to_string(user) + " [";
  std::vector<Message> heroes = team.records();
  // Five places are written even for a smaller team, stars before level: a single hero gives
  // "[Name 2-40, , , , ]".
  for (size_t i = 0; i < 5; ++i) {
    if (i > 0) text += ", ";
    if (i >= heroes.size()) continue;
    const Message& hero = heroes[i];
    text += lookupDataTable("Unit", "Name", hero["_tid"].integer()).text();
    text += " " + std::to_string(hero["_stars"].integer()) + "-" + std::to_string(hero["_level"].integer());
  }
  return text + "]";
}

}  // namespace

const char* checkModeName(CheckMode mode) {
  switch (mode) {
    case CheckMode::stage:
      return "stage";
    case CheckMode::arena:
      return "arena";
    case CheckMode::tbc:
      return "tbc";
    case CheckMode::guild:
      return "guild";
    case CheckMode::excav:
      return "excav";
  }
  return "";
}

BattleVerdict verdictOn(const battle::BattleEngine& engine, const Message& record, CheckMode mode) {
  BattleVerdict verdict;
  verdict.result = resultOf(engine, record, mode);
  verdict.seconds = static_cast<int>(static_cast<double>(engine.ticks) * battle::tick_interval);
  // Asks first whether this type of record has the field at all, then whether it was filled in.
  if (record.knows("_cli_battle_time") && record.has("_cli_battle_time")) {
    // The claim gets 3 seconds of grace. For a battle of 60 seconds, 26 is too fast, as 29 lies
    // below 30, but 27 is not. The flag leaves the result untouched.
    verdict.tooFast = static_cast<double>(record["_cli_battle_time"].integer() + 3) < verdict.seconds * 0.5;
  }
  return verdict;
}

BattleVerdict checkBattle(battle::BattleEngine& engine, Message& record, CheckMode mode,
                          const std::function<void()>& afterTick) {
  // For a wild guard this writes the enemy team into the record, which is why the record is not
  // const and why `checkLine` can name that team afterwards.
  engine.enter(checkSetup(record, mode));
  // A line-up that breaks a stage's rules ends before the first tick, whatever was claimed.
  bool fought = engine.running;
  while (engine.running && engine.ticks < mostTicks) {
    engine.tick();
    // Comes round whenever the tick count is a multiple of 64.
    if (afterTick && engine.ticks % ticksBetweenLooks == 0) afterTick();
  }
  BattleVerdict verdict = verdictOn(engine, record, mode);
  // Without this, an engine that never ran could still match the claim. The arena is left out
  // because its results tell a winner, not a pass.
  if (!fought && mode != CheckMode::arena) verdict.result = checkFail;
  return verdict;
}

std::string checkLine(const Message& record, CheckMode mode, const BattleVerdict& verdict) {
  std::int64_t stage = record.knows("_stageid") ? record["_stageid"].integer() : 0;
  // Stage records keep the player's team under another name than those of the other modes.
  std::string own = teamText(record[mode == CheckMode::stage ? FieldName("_heroes") : "_self_heroes"],
                             record["_userid"].integer());
  std::string other;
  if (mode == CheckMode::stage) {
    other = fillPatterns("[Stage %d] (%d ops, %d stars)",
                         {stage, record["_oprations"].size(), record["_stars"].integer()});
  } else if (mode == CheckMode::guild) {
    other = fillPatterns("[Stage %d]", {stage});
  } else {
    other = teamText(record["_oppo_heroes"], record["_oppo_userid"].integer());
  }
  const char* word = verdict.result == checkPass       ? "Pass"
                     : verdict.result == checkFail     ? "CHEAT!!"
                     : verdict.result == checkArenaWon ? "victory"
                                                       : "defeat";
  return fillPatterns("%d\t%s vs %s -> %s (%ds)",
                      {record["_checkid"].integer(), own, other, word, verdict.seconds});
}

}  // namespace qv
