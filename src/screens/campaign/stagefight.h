/*
 * Supplies what a campaign stage does in its own way within a fight: the team that it keeps, the
 * start check and message, and the vitality, which begin pays when it is handed a reply, whatever
 * that says.
 */
#pragma once

#include "screens/prepare/fight.h"

namespace qv::ui {

// A stage of the campaign.
class StageFight : public Fight {
 public:
  explicit StageFight(int stage, Preparation preparation = {}, readhero::HeroLimit heroLimit = {});

  void keepTeam(const Lineup& lineup) const override;
  void pressedGo(const Lineup& lineup) const override;
  std::optional<StartRefusal> checkStart(const Lineup& lineup) const override;
  StartMessage startMessage(const Lineup& lineup) const override;

 protected:
  std::vector<HeroPtr> lastTeam() const override;
  void begin(const Message& /*reply*/) const override { payVitality(); }
  Preparation preparation() const override { return opened; }
  bool leadsToMap() const override { return true; }

  // Under which the device keeps the team.
  virtual std::string teamKind() const { return "common"; }

 private:
  const Preparation opened;
};

}  // namespace qv::ui
