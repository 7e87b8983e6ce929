#pragma once

#include "battle/setup.h"
#include "net/request.h"
#include "screens/battle/outcome.h"

namespace qv::ui {

// What the end of a battle means to the player. Whoever starts the battle hands it in; what he doesn't say is
// as in the campaign.
class Aftermath {
 public:
  virtual ~Aftermath() = default;

  // Hears how the battle ended, before the server does.
  virtual void ended(const battle::BattleExit& /*exit*/) const {}
  // The server's answer settles the fight.
  virtual bool isSettled(const Reply& reply) const { return reply.success; }
  // Books what a settled fight brought, also when the player has left the battle meanwhile. Nothing for a
  // defeat.
  virtual std::optional<BattleOutcome> book(const battle::BattleExit& exit, const Message& reply) const;
  // The answer is shown by a result screen. Whoever left waits for none, and when time ran out it stands
  // there already.
  virtual bool leadsToResult(const battle::BattleExit& exit) const;
};

// Books a victory, and tells what it brought.
BattleOutcome bookVictory(const battle::BattleExit& exit);
// What is known of any end.
BattleOutcome outcomeOf(const battle::BattleExit& exit);
// The team as the player model knows it. The outcome learns who of them is hired.
std::vector<HeroPtr> teamOf(const battle::BattleExit& exit, BattleOutcome& result);

}  // namespace qv::ui
