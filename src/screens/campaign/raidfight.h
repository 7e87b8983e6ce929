#pragma once

#include "screens/prepare/fight.h"

namespace qv::ui {

// A stage of the guild's raids. Its monsters keep their wounds from one member's fight to the next.
class RaidFight : public Fight {
 public:
  static constexpr int usualSeconds = 60;
  explicit RaidFight(int stage, int seconds = usualSeconds);

  std::string listTitle(HeroList list, int secondsLeft) const override;
  void keepTeam(const Lineup& lineup) const override;
  std::optional<StartRefusal> checkStart(const Lineup& lineup) const override;
  StartMessage startMessage(const Lineup& lineup) const override;

  void ended(const battle::BattleExit& exit) const override;
  bool isSettled(const Reply& reply) const override { return reply.result() != "canceled"; }
  // Whatever was done counts, however the fight ended.
  std::optional<BattleOutcome> book(const battle::BattleExit& exit, const Message& reply) const override;
  bool leadsToResult(const battle::BattleExit& exit) const override;

 protected:
  std::vector<HeroPtr> lastTeam() const override;
  void begin(const Message& reply) const override;
  void complete(battle::BattleSetup& setup, const Message& reply) const override;
  bool leadsToMap() const override { return true; }
};

}  // namespace qv::ui
