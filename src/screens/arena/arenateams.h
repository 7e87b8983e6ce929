/*
 * Adapts the steps of preparing a team to the arena. ArenaFight covers an attack from the
 * remembered team to the booked result, while ArenaDefence needs only a team to begin with, a
 * check and a message.
 */
#pragma once

#include "screens/prepare/fight.h"

namespace qv::ui {

// An attack on another player of the ladder.
class ArenaFight : public Fight {
 public:
  explicit ArenaFight(std::int64_t opponent);

  void keepTeam(const Lineup& lineup) const override;
  void pressedGo(const Lineup& lineup) const override;
  std::optional<ConfirmInfo> question(const Lineup& lineup) const override;
  StartMessage startMessage(const Lineup& lineup) const override;

  std::optional<BattleOutcome> book(const battle::BattleExit& exit, const Message& reply) const override;

 protected:
  std::vector<HeroPtr> lastTeam() const override;
  void begin(const Message& reply) const override;
  void complete(battle::BattleSetup& setup, const Message& reply) const override;

 private:
  // The user id that startMessage sends to the server.
  const std::int64_t opponent;
};

// The team that others meet.
class ArenaDefence : public Occasion {
 public:
  explicit ArenaDefence(std::vector<int> defenders);

  std::optional<StartRefusal> checkStart(const Lineup& lineup) const override;
  StartMessage startMessage(const Lineup& lineup) const override;

 protected:
  std::vector<HeroPtr> lastTeam() const override;

 private:
  // The team to begin with. A new choice goes out in startMessage and does not change this one.
  const std::vector<int> defenders;
};

}  // namespace qv::ui
