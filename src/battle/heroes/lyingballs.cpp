/*
 * Keeps the list of balls on the field and moves each from its drop to a holding slot or to its
 * end. A drop takes a place on the field, a pick starts the flight, and update ends it by handing
 * the ball to the energy ball manager. The place on the field stays taken until the ball leaves
 * the list through update.
 */
#include "battle/heroes/lyingballs.h"

#include <algorithm>
#include <array>

namespace qv::battle::heroes {

namespace {
constexpr double epsilon = 1e-6;
constexpr std::array<std::string_view, 3> kinds = {"ice", "fire", "lightning"};
}  // namespace

LyingBalls::LyingBalls(Unit& kael)
    : kael(kael),
      aiMode(kael.engine.isArenaFight() ||
             (kael.camp == emCampEnemy && kael.engine.mode != BattleMode::Replay)) {}

void LyingBalls::deliverBall(std::string_view kind, const Drop& drop) {
  BattleEngine& engine = kael.engine;
  double x = drop.deliverer.position.x;
  int ball = engine.increBall();
  int place = drop.isManual ? engine.getManualDeliveredEmptySlot(x) : engine.getDeliveredEmptySlot(x);
  balls.push_back({ball, kind, drop.lifetime, place});
  engine.usedDeliveredBallSlots[place] = true;
  if (engine.view && kael.energy_ball_manager->displayBall) {
    engine.view->BallCreate(drop.deliverer, kind, ball, place, drop.lifetime, drop.skill,
                            drop.skill != nullptr);
  }
}

void LyingBalls::deliverRandBall(const Drop& drop) {
  // The cast cuts off the fraction: a roll of 0.5 gives 1.5, so index 1, fire. This needs rand to
  // stay below 1.
  deliverBall(kinds[static_cast<size_t>(kael.engine.rand() * kinds.size())], drop);
}

void LyingBalls::showBall(Unit& deliverer, const Skill& skill, int eventIndex) {
  std::span<const std::string> tags = skill.info->skillTags;
  // Event indexes count from 1, so event 1 reads tags[0].
  if (!kael.isAlive() || eventIndex < 1 || eventIndex > static_cast<int>(tags.size())) return;
  auto kind = std::find(kinds.begin(), kinds.end(), tags[eventIndex - 1]);
  // Passes on the entry of kinds, not the tag, so the view stored in the ball points to text that
  // lasts.
  if (kind != kinds.end()) deliverBall(*kind, {.deliverer = deliverer});
}

void LyingBalls::tapBall(int ball, int slot) {
  auto found =
      std::find_if(balls.begin(), balls.end(), [ball](const Ball& other) { return other.idx == ball; });
  if (found == balls.end()) {
    // The ball went before the tap arrived, so the slot reserved for it is given back. Slots count
    // from 1 here.
    if (slot >= 1 && slot <= 3) kael.energy_ball_manager->slots[slot - 1].occupied = false;
    return;
  }
  found->startAutoGet = true;
  found->myslotidx = slot;
  if (kael.engine.view && kael.energy_ball_manager->displayBall) kael.engine.view->tapBall(ball, slot);
}

void LyingBalls::autoTapBall() {
  for (Ball& ball : balls) {
    if (ball.autoPick >= epsilon || ball.tapped) continue;
    EnergyBallManager::Slot* slot = kael.energy_ball_manager->getEmptySlot(true);
    if (!slot) return;
    slot->occupied = true;
    // Set before the tap, so that a later pass can't reserve a second slot for the same ball.
    ball.tapped = true;
    if (aiMode) {
      tapBall(ball.idx, slot->myslotidx);
    } else {
      // What happens on the player's side must be in the log of the battle.
      kael.engine.manualTapBall(kael, ball.idx, slot->myslotidx, true);
    }
  }
}

void LyingBalls::update(double dt) {
  std::erase_if(balls, [this, dt](Ball& ball) { return !updateBall(ball, dt); });
}

bool LyingBalls::updateBall(Ball& ball, double dt) {
  BattleEngine& engine = kael.engine;
  ball.duration -= dt;
  // A ball already in flight no longer vanishes when its time runs out.
  if (ball.duration < epsilon && !ball.startAutoGet) {
    if (engine.view && kael.energy_ball_manager->displayBall) engine.view->removeBall(ball.idx);
    engine.usedDeliveredBallSlots[ball.deliveredSlotIdx] = false;
    return false;
  }
  if (ball.autoPick > epsilon) ball.autoPick -= dt;
  if (!ball.startAutoGet) return true;
  // With ticks of 0.1 the flight of 0.25 goes to 0.15, 0.05 and -0.05, so the third tick delivers.
  ball.autoGet -= dt;
  if (ball.autoGet >= epsilon) return true;
  engine.usedDeliveredBallSlots[ball.deliveredSlotIdx] = false;
  kael.energy_ball_manager->addEnergyBall(ball.balltype, ball.myslotidx);
  return false;
}

}  // namespace qv::battle::heroes
