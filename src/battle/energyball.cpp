/*
 * Fills, ripens and empties the three ball slots of one unit. `addEnergyBall` marks a slot Born,
 * `update` turns it Available when its ripening time has run out, and `consumeEnergyBall` resets
 * the three together once they are Available. The wait after a cast, `skillCastCDTime`, belongs to
 * the whole manager and holds back new balls whichever slot they are meant for.
 */
#include "battle/energyball.h"

#include <algorithm>

#include "battle/unit.h"
#include "core/packing.h"

namespace qv::battle {

namespace {
constexpr double epsilon = 1e-6;
}

// Leaves `cdTime` and `myslotidx` alone: the slot's own wait outlasts the ball, and the index is
// set once, by the constructor.
void EnergyBallManager::Slot::slotReset() {
  ballType = {};
  ballStatus = BallStatus::Empty;
  ballCDTime = 0;
  occupied = false;
}

EnergyBallManager::EnergyBallManager(Unit& unit) : unit(unit) {
  for (size_t i = 0; i < slots.size(); ++i) slots[i].myslotidx = static_cast<int>(i) + 1;
}

EnergyBallManager::Slot* EnergyBallManager::getEmptySlot(bool checkOccupied) {
  if (skillCastCDTime > epsilon) return nullptr;
  for (Slot& slot : slots) {
    if (slot.ballType.empty() && slot.cdTime <= epsilon && !(checkOccupied && slot.occupied)) return &slot;
  }
  return nullptr;
}

bool EnergyBallManager::isSlotsFull() const {
  return std::none_of(slots.begin(), slots.end(), [](const Slot& slot) { return slot.ballType.empty(); });
}

bool EnergyBallManager::isSlotsAvailable() const {
  return std::all_of(slots.begin(), slots.end(),
                     [](const Slot& slot) { return slot.ballStatus == BallStatus::Available; });
}

void EnergyBallManager::addEnergyBall(std::string_view ballType, int myslotidx) {
  if (!unit.isAlive() || skillCastCDTime > epsilon) return;
  Slot* slot = nullptr;
  if (myslotidx == 0) slot = getEmptySlot(false);
  // Any index other than 0 to 3 leaves `slot` null, and the ball is dropped without a word.
  if (myslotidx >= 1 && myslotidx <= static_cast<int>(slots.size())) slot = &slots[myslotidx - 1];
  if (!slot) return;
  slot->ballType = ballType;
  slot->ballStatus = BallStatus::Born;
  slot->ballCDTime = ballCD;
  slot->cdTime = slotCD;
  if (unit.ballBar) unit.ballBar->addBall(ballType, slot->myslotidx);
}

void EnergyBallManager::consumeEnergyBall() {
  if (!unit.isAlive() || !isSlotsAvailable()) return;
  clear();
  skillCastCDTime = skillCastCD;
  if (unit.ballBar) unit.ballBar->playCompose();
}

void EnergyBallManager::update(double dt) {
  for (Slot& slot : slots) {
    if (slot.cdTime >= epsilon) slot.cdTime -= dt;
    if (slot.ballStatus != BallStatus::Born) continue;
    slot.ballCDTime -= dt;
    // With `ballCD` at 0 a ball ripens at the first update after it was put in, not at once.
    if (slot.ballCDTime <= epsilon) slot.ballStatus = BallStatus::Available;
  }
  if (skillCastCDTime > epsilon) skillCastCDTime -= dt;
}

int EnergyBallManager::getAvailableBalls() const {
  auto count = [&](std::string_view kind) {
    // Unripe balls count too.
    return std::count_if(slots.begin(), slots.end(), [&](const Slot& slot) { return slot.ballType == kind; });
  };
  return makebits(2, count("ice"), 2, count("fire"), 2, count("lightning"));
}

bool EnergyBallManager::canCastSkill(const Mix* required) const {
  if (!required) return true;
  // Two ice and one fire match in whichever slots they lie, but not before the three are ripe.
  return isSlotsAvailable() &&
         makebits(2, required->ice, 2, required->fire, 2, required->lightning) == getAvailableBalls();
}

void EnergyBallManager::clear() {
  for (Slot& slot : slots) slot.slotReset();
}

}  // namespace qv::battle
