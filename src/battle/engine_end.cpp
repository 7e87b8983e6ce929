// How battles end, and what is read from one that has ended.
#include <algorithm>
#include <cmath>
#include <ctime>

#include "battle/engine.h"
#include "core/debug/qvebug.h"
#include "core/value.h"
#include "host/files.h"
#include "host/log.h"

namespace qv::battle {

namespace {

// What a division adds or loses by itself does not count, or a wound that nobody touches would heal by a
// ten-thousandth from fight to fight.
constexpr double noise = 1e-9;

// A part of a maximum in ten-thousandths, rounded up; 0 of a maximum of 0.
int shareOf(double part, double maximum) {
  // Rounding up keeps a last bit of health from vanishing: 1 of 30000 is a third of a
  // ten-thousandth and gives 1, not 0.
  return maximum > 0 ? static_cast<int>(std::ceil(part / maximum * wholeShare - noise)) : 0;
}

// The same, rounded down.
int progressOf(double done, double total) {
  return total > 0 ? static_cast<int>(std::floor(done / total * wholeShare + noise)) : 0;
}

}  // namespace

// Folds the damage of summoned units into their summoners before those units leave unit_list; the
// other order would lose it. The alive units are not touched here, so victory() can still meet
// living summons afterwards.
void BattleEngine::onBattleEnd() {
  for (Unit* unit : unit_list) {
    if (unit->config.is_summoned && unit->config.summoner) {
      unit->config.summoner->dmg_statistics += unit->dmg_statistics;
    }
  }
  std::erase_if(unit_list, [](const Unit* unit) { return unit->config.is_summoned; });
  // Size and element are read afresh at each step, since a buff may run a script when it is
  // removed.
  for (size_t i = 0; i < unit_list.size(); ++i) unit_list[i]->removeAllBuffs();
}

void BattleEngine::victory(bool skip) {
  running = false;
  bool inWaves = mode == BattleMode::Stage || mode == BattleMode::GuildRaid;
  // With 3 waves, a victory in wave 1 or 2 leads on to the next one, and wave 3 ends the stage;
  // skip ends it at any wave.
  if (inWaves && wave_id < stage_info->waves && !skip) {
    for (Unit* unit : foreachAliveUnit(emCampPlayer)) {
      if (unit->config.is_summoned) unit->die();
    }
    // Without a view nextBattle() is called at once; with one the field stays stopped and shows
    // the next button.
    if (!view) {
      nextBattle();
      return;
    }
    view->showNextButton();
    for (Unit* unit : alive(emCampPlayer)) {
      if (unit->actor) unit->actor->waitAfterBattle();
    }
  } else {
    death_count = static_cast<int>(std::count_if(unit_list.begin(), unit_list.end(), [](const Unit* unit) {
      return unit->camp == emCampPlayer && unit->isHero() && !unit->isAlive();
    }));
    // No fallen hero gives 3 stars, one gives 2, two or more give 1. A victory thus never has 0
    // stars, which result() relies on.
    result_stars = std::max(1, 3 - death_count);
    if (carriesWounds(mode)) battleSupply();
    stage_ended = true;
    if (!view) return;
    exitStage(resultVictory);
    for (Unit* unit : alive(emCampPlayer)) {
      if (unit->actor) unit->actor->cheer();
    }
  }
  for (Unit* unit : unit_list) {
    if (unit->camp == emCampEnemy && unit->actor) unit->actor->onUnitDeath();
  }
}

void BattleEngine::exitStage(int result, bool exitFlag) {
  running = false;
  enabled = false;
  stage_ended = true;
  playerKaelHero = enemyKaelHero = nullptr;
  if (!view) return;
  if (errorHandling().debug_mode) {
    printStatistics();
    saveBattleLog();
  }
  if (result == resultDefeat) {
    for (Unit* unit : alive(emCampEnemy)) {
      if (unit->actor) unit->actor->waitAfterBattle();
    }
  }
  if (result == resultTimeOut && mode == BattleMode::GuildRaid) view->addTimeOutUI();
  view->onExit(exitReport(result), exitFlag);
}

void BattleEngine::printStatistics() const {
  constexpr double longestBar = 20;
  // Starting from 1 avoids a division by zero when nobody has done damage. With a largest of 2000,
  // a unit with 500 gets 5 marks.
  double largest = 1;
  for (const Unit* unit : unit_list) largest = std::max(largest, unit->dmg_statistics);
  for (const Unit* unit : unit_list) {
    std::string bar(static_cast<size_t>(unit->dmg_statistics / largest * longestBar), '#');
    host::KorvaxLog(unit->display() + " " + bar + " " + textOf(std::floor(unit->dmg_statistics)));
  }
}

void BattleEngine::saveBattleLog() const {
  char name[40];
  std::time_t now = std::time(nullptr);
  std::strftime(name, sizeof name, "%Y-%m-%d %H-%M-%S.log", std::localtime(&now));
  host::writeFile(host::writableFolder() / "btlog" / name, battleLog);
}

// Stars are asked first, so a victory stays one however little time is left. No stars with time
// left reads as a defeat, so the answer means something only after the end.
BattleResult BattleEngine::result() const {
  if (result_stars > 0) return resultVictory;
  return time_limit <= 0 ? resultTimeOut : resultDefeat;
}

BattleExit BattleEngine::exitReport(int result) const {
  BattleExit exit;
  exit.mode = mode;
  exit.stage_id = stage_info->id;
  exit.result = result;
  exit.stars = result == resultVictory ? result_stars : 0;
  exit.heroes = hero_id_list;
  exit.hired_heroes = getMercenaryNum();
  exit.operations = getOprationList();
  getBattleResult(exit.self_heroes, exit.oppo_heroes, exit.hired);
  exit.type_id = excavate_type_id;
  exit.wave = wave_id;
  if (mode == BattleMode::GuildRaid) {
    exit.hp_info = getEnemyHpInfo();
    exit.damage = getPlayerTotalDamage();
    exit.stage_progress = getStageProgress();
    exit.progress = getRaidProgress(exit.stage_progress);
  }
  return exit;
}

// own and hired grow together, so hired[i] tells of own[i]. Summoned units appear in neither.
void BattleEngine::getBattleResult(std::vector<EndState>& own, std::vector<EndState>& enemy,
                                   std::vector<bool>& hired) const {
  own.clear();
  hired.clear();
  // Guards that did not fight are still there as they were.
  enemy = origin_enemy_team;
  bool inOrderGiven = mode == BattleMode::Excavation || mode == BattleMode::Replay;
  for (const Unit* unit : unit_list) {
    if (unit->config.is_summoned) continue;
    EndState state{unit->tid, shareOf(unit->hp, unit->attribs[Attribute::HP]),
                   shareOf(unit->mp, unit->attribs[Attribute::MP]), unit->custom_data};
    if (unit->camp == emCampPlayer) {
      own.push_back(state);
      hired.push_back(unit->isMercenary());
    } else if (inOrderGiven && unit->index_in_team > 0) {
      // Places count from 1: the third guard goes to enemy[2]. A list that is too short is first
      // filled up with default states.
      size_t place = unit->index_in_team;
      if (enemy.size() < place) enemy.resize(place);
      enemy[place - 1] = state;
    } else {
      enemy.push_back(state);
    }
  }
}

std::array<BattleEngine::SlotHealth, 5> BattleEngine::getEnemyFinalHpInfo() const {
  std::array<SlotHealth, 5> slots;
  for (const Unit* unit : unit_list) {
    // monster_idx has to lie between 1 and 5, or be 0 for a unit without a slot. onUnitDie()
    // leaves the dead in unit_list, so a beaten enemy keeps its slot and its maximum.
    if (unit->camp != emCampEnemy || unit->config.is_summoned || unit->monster_idx == 0) continue;
    slots[unit->monster_idx - 1] = {unit->hp, unit->attribs[Attribute::HP]};
  }
  return slots;
}

std::array<int, 5> BattleEngine::getEnemyHpInfo() const {
  std::array<int, 5> shares{};
  std::array<SlotHealth, 5> slots = getEnemyFinalHpInfo();
  for (size_t i = 0; i < slots.size(); ++i) shares[i] = shareOf(slots[i].HP, slots[i].SumHP);
  return shares;
}

double BattleEngine::getEnemyTotalHp() const {
  double total = 0;
  for (const SlotHealth& slot : getEnemyFinalHpInfo()) total += slot.SumHP;
  return total;
}

// The part of the health that was taken, and the amount: maxima of 1000 and 500 with 300 and 0
// left give 0.8 and 1200.
std::pair<double, double> BattleEngine::getEenemyConsumePercent() const {
  double total = getEnemyTotalHp(), left = 0;
  for (const SlotHealth& slot : getEnemyFinalHpInfo()) left += slot.HP;
  return {total > 0 ? 1 - left / total : 0, total - left};
}

// Waves before the current one count in full, the current one by the health taken, later ones only
// in the total. With weights 40 and 60, in wave 2, two monsters at shares 5000 and 0 have lost
// three quarters, so 40 + 45 of 100 gives 8500.
int BattleEngine::getStageProgress() const {
  double total = 0, done = 0;
  for (int number = 1; number <= stage_info->waves; ++number) {
    const WaveInfo* wave = tables->wave(stage_info->id, number);
    double weight = wave ? wave->raidWaveWeight : 0;
    total += weight;
    if (number < wave_id) done += weight;
    if (number == wave_id && monsterNum > 0) {
      double whole = monsterNum * wholeShare, left = 0;
      for (int share : getEnemyHpInfo()) left += share;
      done += (whole - left) / whole * weight;
    }
  }
  return progressOf(done, total);
}

// Stages of the raid before this one count in full, later ones only widen the total. An unknown
// raid gives 0.
int BattleEngine::getRaidProgress(int stageProgress) const {
  const RaidInfo* raid = tables->raid(raid_id);
  if (!raid) return 0;
  double total = 0, done = 0;
  for (int stage = raid->beginStageId; stage < raid->beginStageId + raid->stagesCount; ++stage) {
    double weight = tables->getStageTotalPercent(stage);
    total += weight;
    if (stage < stage_info->id) done += weight;
    if (stage == stage_info->id) done += stageProgress / wholeShare * weight;
  }
  return progressOf(done, total);
}

std::int64_t BattleEngine::getPlayerTotalDamage() const {
  double total = 0;
  for (const Unit* unit : unit_list) {
    if (unit->camp == emCampPlayer) total += unit->dmg_statistics;
  }
  // Rounded once, after the sum: 10.6 and 10.6 give 21, not 20.
  return static_cast<std::int64_t>(std::floor(total));
}

int BattleEngine::getMercenaryNum() const {
  return static_cast<int>(std::count_if(unit_list.begin(), unit_list.end(), [](const Unit* unit) {
    return unit->camp == emCampPlayer && unit->isMercenary();
  }));
}

}  // namespace qv::battle
