#pragma once

#include "screens/prepare/fight.h"

namespace qv::ui {

// An attack on a team that holds a treasure. Heroes bring the wounds of earlier attempts.
class MineFight : public Fight {
 public:
  MineFight(const Message& treasure, const Message& team);

  PickAnswer checkHero(const Hero& hero) const override;
  std::string listTitle(HeroList list, int secondsLeft) const override;
  void keepTeam(const Lineup& lineup) const override;
  StartMessage startMessage(const Lineup& lineup) const override;
  void apply(const Reply& reply) const override;
  void takeReply(const BaseScene& preparation, const Lineup& lineup, const Reply& reply) const override;

  void ended(const battle::BattleExit& exit) const override;
  std::optional<BattleOutcome> book(const battle::BattleExit& exit, const Message& reply) const override;

 protected:
  std::vector<HeroPtr> lastTeam() const override;
  void begin(const Message& /*reply*/) const override { payVitality(); }
  void complete(battle::BattleSetup& setup, const Message& reply) const override;
  Preparation preparation() const override { return {.enemyName = opponents.name}; }

 private:
  const std::int64_t treasure, team, teamServer;
  const int kind;
  Opponents opponents;
};

// The heroes who hold a treasure of the player. Nobody is left elsewhere to dig for them.
class Garrison : public Occasion {
 public:
  Garrison(std::int64_t treasure, std::vector<int> holders);

  PickAnswer checkHero(const Hero& hero) const override;
  readhero::HeroIconOptions iconOptions() const override;
  std::string listTitle(HeroList list, int secondsLeft) const override;
  std::optional<StartRefusal> checkStart(const Lineup& lineup) const override;
  StartMessage startMessage(const Lineup& lineup) const override;
  void takeReply(const BaseScene& preparation, const Lineup& lineup, const Reply& reply) const override;

 protected:
  std::vector<HeroPtr> lastTeam() const override;

 private:
  const std::int64_t treasure;
  const std::vector<int> holders;
};

}  // namespace qv::ui
