/*
 * Derives from the server's record which fight is open, which chest waits and how far the map
 * scrolls, all from currentStage and the statuses that winCurrent and openChest move on.
 */
#include "screens/crusade/chain.h"

#include <algorithm>

namespace qv::ui::crusade {

namespace {

Status statusOf(const std::string& word) {
  return word == "rewarded" ? Status::rewarded : word == "passed" ? Status::passed : Status::unpassed;
}

}  // namespace

Chain::Chain(const Message& info, int resetsADay)
    : currentStage(info["_cur_stage"].int32()), leftTime(resetsADay - info["_reset_times"].int32()) {
  // A stage outside 1 to 15 becomes 16, which stands for no fight left; next() then offers at most
  // the last chest.
  if (currentStage < 1 || currentStage > fights) currentStage = fights + 1;
  size_t place = 0;
  for (const Message& stage : info["_stages"].records()) {
    if (place < stages.size())
      stages[place++] = {statusOf(stage["_status"].text()), stage["_rewards"].records()};
  }
}

void Chain::winCurrent() {
  if (currentStage > fights) return;
  stages[static_cast<size_t>(currentStage - 1)].status = Status::passed;
  ++currentStage;
}

bool Chain::isOpen(int fight) const {
  if (fight == currentStage) return fight == 1 || status(fight - 1) == Status::rewarded;
  return fight < currentStage || status(fight) != Status::unpassed;
}

bool Chain::showsPreview(int fight) const {
  // At stage 4 the gate is (4 + 2) / 3 = 2, so unpassed fights up to 6 show theirs. At stage 13 it
  // is 5, beyond the last gate, and the bound falls away.
  const int gate = (currentStage + fightsToAGate - 1) / fightsToAGate;
  return status(fight) == Status::unpassed && (gate > gates || fight <= gate * fightsToAGate);
}

std::optional<Chain::Step> Chain::next() const {
  // A waiting chest comes before the fight, since isOpen keeps that fight shut until the chest is
  // drawn.
  if (currentStage > 1 && status(currentStage - 1) == Status::passed) return Step{currentStage - 1, true};
  if (currentStage > fights) return std::nullopt;
  return Step{currentStage, false};
}

double Chain::maxRight() const {
  return currentStage <= 5 ? -100 : currentStage <= 8 ? -720 : -1220;
}

double Chain::startPosition() const {
  // Stage 7 gives 150 + 450 = 600, so the map starts at -600, still within its limit of -720.
  double offset = std::max(currentStage - 4, 0) * 50;
  if (currentStage > 5) offset += 450;
  if (currentStage > 9) offset += 400;
  return std::max(-offset, maxRight());
}

}  // namespace qv::ui::crusade
