// How a battle runs: ticks, operations, freezing, and who joins and leaves.
#include <algorithm>
#include <cmath>
#include <utility>

#include "battle/engine.h"
#include "core/packing.h"

namespace qv::battle {

namespace {

// Widths in bits of the fields of a packed operation.
constexpr int tickBits = 12, unitBits = 3, ballBits = 9, slotBits = 2, codeBits = 3;

// Room for ticks 0 to 4095, units 0 to 7, balls 0 to 511 and slots 0 to 3. The two parts of ext
// are checked for other operations too, although only op 5 packs them.
bool fitsIntoLog(const BattleOperation& operation) {
  auto fits = [](std::int64_t value, int width) { return value >= 0 && value < 1 << width; };
  return fits(operation.tick, tickBits) && fits(operation.unit_index, unitBits) &&
         fits(operation.ext[0], ballBits) && fits(operation.ext[1], slotBits);
}

}  // namespace

// Runs at most one tick for each call. Time beyond it is not caught up but dropped: with an
// interval of 0.1, a next_tick of 0.05 and a dt of 0.32, one tick runs and the next is 0.03 away.
void BattleEngine::update(double dt) {
  if (!running) return;
  next_tick -= dt;
  if (next_tick > 0) return;
  tick();
  while (next_tick <= 0) next_tick += tick_interval;
}

void BattleEngine::run() {
  while (running) tick();
}

void BattleEngine::tick() {
  if (beforeTick) beforeTick();
  // The hook may have stopped the battle; then neither time nor ticks move on.
  if (!running) return;
  time_limit -= tick_interval;
  applyOperations();
  updateEntities();
  ++ticks;
  if (do_battle_log) logTick();
  checkEnd();
}

void BattleEngine::updateEntities() {
  // Who joins a list during its walk still gets its turn.
  for (size_t i = 0; i < unit_list.size(); ++i) {
    if (!unit_list[i]->frozen_model) unit_list[i]->update(tick_interval);
  }
  // Closes the gaps while it walks: of A, B and C with B ended, C moves to place 1 and the list
  // shrinks to 2. Writing never overtakes reading, and entities that join meanwhile are walked
  // too. What ended before its turn is not updated.
  auto updateAndDropEnded = [](auto& list) {
    size_t staying = 0;
    for (size_t i = 0; i < list.size(); ++i) {
      auto* entity = list[i];
      if (!entity->frozen_model && !entity->terminated) entity->update(tick_interval);
      if (!entity->terminated) list[staying++] = entity;
    }
    list.resize(staying);
  };
  // After the units, so a missile that one of them has just launched is updated in the same tick.
  updateAndDropEnded(projectile_list);
  updateAndDropEnded(npc_list);
}

// Out of time comes before victory, and victory before defeat: if the last enemy falls on the last
// tick it is a time-out, and if both sides fall together it is a victory. The field thaws first,
// and onBattleEnd() settles the damage before the stage exits and reports.
void BattleEngine::checkEnd() {
  if (time_limit <= 0) {
    result_stars = 0;
    if (carriesWounds(mode)) {
      for (size_t i = 0; i < unit_list.size(); ++i) unit_list[i]->die();
    }
    unfreeze(true);
    onBattleEnd();
    exitStage(resultTimeOut);
  } else if (alive(emCampEnemy).empty()) {
    unfreeze(true);
    onBattleEnd();
    victory();
  } else if (alive(emCampPlayer).empty()) {
    result_stars = 0;
    unfreeze(true);
    onBattleEnd();
    if (mode == BattleMode::Excavation) battleSupply(true);
    exitStage(resultDefeat);
  }
}

// --- the log of operations ---

void BattleEngine::applyOperations() {
  while (next_operation_index < operation_list.size()) {
    // A copy, since performing it may note another operation and move the list in memory.
    const BattleOperation operation = operation_list[next_operation_index];
    // Expects ticks in rising order: behind an operation of tick 7, one of tick 5 waits until 7
    // and is then reported as late.
    if (operation.tick > ticks) return;
    ++next_operation_index;
    if (operation.tick < ticks) {
      reportLog("an operation of tick " + std::to_string(operation.tick) + " comes at tick " +
                std::to_string(ticks));
    } else {
      perform(operation);
    }
  }
}

// Once for each battle: a log from elsewhere may have thousands of faults.
void BattleEngine::reportLog(const std::string& fault) {
  if (!std::exchange(log_is_wrong, true)) report(fault);
}

void BattleEngine::perform(const BattleOperation& operation) {
  if (operation.unit_index < 1 || operation.unit_index > static_cast<int>(unit_list.size())) {
    reportLog("an operation of a unit that is not there: " + std::to_string(operation.unit_index));
    return;
  }
  // Units count from 1 in the order of unit_list, so a log fits only a battle whose units stand in
  // the same order.
  Unit& unit = *unit_list[operation.unit_index - 1];
  if (operation.op != 5) {
    unit.castManualSkill();
  } else if (const UnitOperations* scripted = unit.operationsIfAny(); scripted && scripted->tapBall) {
    scripted->tapBall(operation.ext[0], operation.ext[1]);
  }
}

// Only notes the cast; perform() carries it out in the next tick, just as it would from a loaded
// log.
void BattleEngine::manuallyCastSkill(Unit& unit) {
  if (view) view->onManualSkill();
  // Between two ticks `ticks` is the number of the next one.
  note({.op = 0, .wave = wave_id, .tick = ticks, .unit_index = unit.index_in_engine});
}

// A pick may be noted for the tick after the next one, and an ultimate before it: the log stays in order.
void BattleEngine::note(const BattleOperation& operation) {
  // upper_bound puts it behind others of the same tick, so they keep the order in which they were
  // noted.
  auto later =
      std::upper_bound(operation_list.begin(), operation_list.end(), operation.tick,
                       [](std::int64_t tick, const BattleOperation& other) { return tick < other.tick; });
  operation_list.insert(later, operation);
}

void BattleEngine::manualTapBall(Unit& deliverer, int ball, int slot, bool nexttick) {
  // The tap is noted for the hero of the deliverer's side, whoever delivered the ball; a side
  // without one notes nothing.
  const Unit* hero = deliverer.camp == emCampPlayer ? playerKaelHero : enemyKaelHero;
  if (!hero) return;
  note({.op = 5,
        .wave = wave_id,
        .tick = ticks + (nexttick ? 1 : 0),
        .unit_index = hero->index_in_engine,
        .ext = {ball, slot}});
}

std::vector<std::int64_t> BattleEngine::getOprationList() const {
  std::vector<std::int64_t> packed;
  for (const BattleOperation& operation : operation_list) {
    if (!fitsIntoLog(operation)) {
      report("an operation of tick " + std::to_string(operation.tick) + " has no place in the log");
      continue;
    }
    // The code lies at bit 0 in both forms, 29 bits with a ball and 18 without, so
    // setOperationList() can read it before it knows the form. The wave is not packed and comes
    // back as 0.
    packed.push_back(
        operation.op == 5
            ? makebits(tickBits, operation.tick, unitBits, operation.unit_index, ballBits, operation.ext[0],
                       slotBits, operation.ext[1], codeBits, operation.op)
            : makebits(tickBits, operation.tick, unitBits, operation.unit_index, codeBits, operation.op));
  }
  return packed;
}

void BattleEngine::setOperationList(const std::vector<std::int64_t>& packed) {
  operation_list.clear();
  for (std::int64_t word : packed) {
    BattleOperation& operation = operation_list.emplace_back();
    if (bits(word, 0, codeBits) == 5) {
      auto [tick, unit, ball, slot, code] = splitbits(word, tickBits, unitBits, ballBits, slotBits, codeBits);
      operation = {.op = code, .wave = 0, .tick = tick, .unit_index = unit, .ext = {ball, slot}};
    } else {
      auto [tick, unit, code] = splitbits(word, tickBits, unitBits, codeBits);
      operation = {.op = code, .wave = 0, .tick = tick, .unit_index = unit};
    }
  }
}

// --- freezing ---

void BattleEngine::freeze() {
  // Only the first of nested freezes stops the field; each further one just raises the level and
  // wants its own unfreeze().
  if (freeze_level == 0) {
    if (view) view->onSceneFreezeBegin();
    for (Unit* unit : unit_list) unit->freeze();
    for (Entity* missile : projectile_list) missile->freeze();
    for (Npc* npc : npc_list) npc->freeze();
  }
  ++freeze_level;
}

void BattleEngine::unfreeze(bool force) {
  if (freeze_level == 0) {
    if (!force) report("the field thaws although it is not frozen");
    return;
  }
  // From level 3 an ordinary call leaves 2 and the field stays frozen; force goes straight to 0.
  freeze_level = force ? 0 : freeze_level - 1;
  if (freeze_level > 0) return;
  for (Unit* unit : unit_list) unit->unfreeze();
  for (Entity* missile : projectile_list) missile->unfreeze();
  for (Npc* npc : npc_list) npc->unfreeze();
  if (view) view->onSceneFreezeEnd();
}

// --- who joins and leaves ---

void BattleEngine::summonUnit(Unit& unit, Point position, Unit* summoner, std::string_view bornActionName) {
  unit.config.is_summoned = true;
  unit.position = position;
  addUnit(unit);
  unit.summon(bornActionName);
  unit.config.summoner = summoner;
}

void BattleEngine::addProjectile(Projectile* projectile) {
  if (!projectile) return;
  projectile->previous_position = projectile->position;
  projectile_list.push_back(projectile);
  if (view) view->addProjectile(*projectile);
}

void BattleEngine::addChain(Chain* chain) {
  if (chain) projectile_list.push_back(chain);
}

void BattleEngine::onUnitDie(Unit& unit, Unit* killer) {
  constexpr double manaOfAKill = 300;
  // Adding 1 turns the camps -1, 0 and 1 into places 0, 1 and 2.
  std::erase(alive_units[unit.camp + 1], &unit);
  // A copy, as a witness may kill or summon while it is told; hence also the second look at
  // isAlive().
  const std::vector<Unit*> witnesses = alive(emCampBoth);
  for (Unit* witness : witnesses) {
    if (witness != &unit && witness->isAlive()) witness->handleUnitDieEvent(unit, killer);
  }
  std::erase(alive_units[emCampBoth + 1], &unit);
  if (killer && killer->isHero() && !unit.config.is_summoned) {
    killer->setMP(killer->mp + manaOfAKill);
    killer->popupWord("kill", true);
  }
  if (!view) return;
  if (unit.camp == emCampEnemy) view->showMonsterLoots(wave_id, unit);
  view->onUnitDie(unit, killer);
}

void BattleEngine::onNpcDie(Npc& npc) {
  npc.terminate();
}

void BattleEngine::battleSupply(bool supplyEnemy) {
  double coefficient = stage_info->mpsRestraint > 0 ? stage_info->mpsRestraint / 100 : 1;
  for (Unit* unit : foreachAliveUnit(supplyEnemy ? emCampEnemy : emCampPlayer)) {
    unit->battleSupply(coefficient);
    unit->removeAllBuffs();
  }
  if (!supplyEnemy) supplied = true;
}

// --- places of energy balls ---

int BattleEngine::nearestEmptySlot(double x, int first) const {
  // 0 stands for no empty slot, so slots start at 1. On equal distance the lower number stays,
  // since only a strictly nearer one replaces it.
  int nearest = 0;
  for (int slot = first; slot < first + 10; ++slot) {
    if (usedDeliveredBallSlots[slot]) continue;
    if (nearest == 0 || std::abs(slotPositions[slot].x - x) < std::abs(slotPositions[nearest].x - x))
      nearest = slot;
  }
  return nearest;
}

int BattleEngine::getDeliveredEmptySlot(double x) {
  int slot = nearestEmptySlot(x, 1);
  return slot != 0 ? slot : static_cast<int>(rand() * 9 + 1);
}

int BattleEngine::getManualDeliveredEmptySlot(double x) {
  int slot = nearestEmptySlot(x, 11);
  return slot != 0 ? slot : static_cast<int>(rand() * 10 + 1);
}

EnergyBallManager::Slot* BattleEngine::getAvailableBallSlot(const Unit& deliverer) const {
  for (Unit* unit : unit_list) {
    if (unit->camp == deliverer.camp && unit->energy_ball_manager)
      return unit->energy_ball_manager->getEmptySlot(true);
  }
  return nullptr;
}

void BattleEngine::deliverBall(Unit& deliverer, Skill& skill, int eventIndex) {
  for (size_t i = 0; i < unit_list.size(); ++i) {
    const UnitOperations* scripted = unit_list[i]->operationsIfAny();
    if (unit_list[i]->camp == deliverer.camp && scripted && scripted->showBall) {
      scripted->showBall(deliverer, skill, eventIndex);
    }
  }
}

void BattleEngine::logTick() {
  // The count has already gone up: what was noted for tick 7 is logged under 8.
  btlog("%s", std::string(39, '-').c_str());
  btlog("tick %d", static_cast<int>(ticks));
  for (const Unit* unit : unit_list) battleLog += unit->text();
}

}  // namespace qv::battle
