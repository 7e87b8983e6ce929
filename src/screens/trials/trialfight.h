#pragma once

#include "screens/campaign/stagefight.h"

namespace qv::ui {

// A stage of a trial. Trials that admit or favour some heroes have a team of their own.
class TrialFight : public StageFight {
 public:
  explicit TrialFight(int stage, const Preparation& preparation = {});

  std::string listTitle(HeroList list, int secondsLeft) const override;
  StartMessage startMessage(const Lineup& lineup) const override;

  std::optional<BattleOutcome> book(const battle::BattleExit& exit, const Message& reply) const override;

 protected:
  std::string teamKind() const override;
};

}  // namespace qv::ui
