#pragma once

#include "screens/prepare/fight.h"

namespace qv::ui {

// A fight of the crusade. Heroes bring the wounds of those before, and whoever is hired stays to the last.
class CrusadeFight : public Fight {
 public:
  CrusadeFight(int number, Opponents opponents);

  PickAnswer checkHero(const Hero& hero) const override;
  std::string listTitle(HeroList list, int secondsLeft) const override;
  void keepTeam(const Lineup& lineup) const override;
  void pressedGo(const Lineup& lineup) const override;
  std::optional<StartRefusal> checkStart(const Lineup& lineup) const override;
  std::optional<ConfirmInfo> question(const Lineup& /*lineup*/) const override { return std::nullopt; }
  StartMessage startMessage(const Lineup& lineup) const override;

  void ended(const battle::BattleExit& exit) const override;

 protected:
  std::vector<HeroPtr> lastTeam() const override;
  void complete(battle::BattleSetup& setup, const Message& reply) const override;
  Preparation preparation() const override { return {.enemyName = opponents.name}; }

 private:
  const Opponents opponents;
};

}  // namespace qv::ui
