/*
 * Supplies what is particular to a stage in a fight: a team stored and read back under the same
 * teamKind, the reports on the go button, a level check before the general ones, and the start
 * message with the stage number.
 */
#include "screens/campaign/stagefight.h"

#include "screens/prepare/savedteams.h"
#include "ui/guide.h"
#include "ui/report.h"

namespace qv::ui {

StageFight::StageFight(int stage, Preparation preparation, readhero::HeroLimit heroLimit)
    : Fight({.heroLimit = std::move(heroLimit), .hiring = Hiring{.from = "stage"}}, battle::BattleMode::Stage,
            stage),
      opened(std::move(preparation)) {}

std::vector<HeroPtr> StageFight::lastTeam() const {
  return storedTeam(teamKind(), terms.heroLimit);
}

void StageFight::keepTeam(const Lineup& lineup) const {
  storeTeam(teamKind(), lineup);
}

void StageFight::pressedGo(const Lineup& /*lineup*/) const {
  report("battleprepare", "clickgo");
  reportTeach("gotoBattle");
  endTeach("selectHero");
  endTeach("gotoBattle");
}

std::optional<StartRefusal> StageFight::checkStart(const Lineup& lineup) const {
  // Too low a level is told first; the general checks run only when it gives no refusal.
  const auto tooEarly = checkStageLevel(stage);
  return tooEarly ? tooEarly : Fight::checkStart(lineup);
}

StartMessage StageFight::startMessage(const Lineup& /*lineup*/) const {
  StartMessage start{.message = upmsg("enter_stage"), .withDigest = true};
  start.message["_stage_id"] = stage;
  return start;
}

}  // namespace qv::ui
