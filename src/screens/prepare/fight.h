#pragma once

#include <memory>

#include "battle/setup.h"
#include "screens/battle/aftermath.h"
#include "screens/prepare/occasion.h"

namespace qv::ui {

// Whom the team meets where the server tells it before the fight: the crusade and the mines.
struct Opponents {
  std::string name;
  bool isBot = false;
  std::vector<battle::HeroRecord> heroes;
  std::vector<battle::CarriedState> states;  // at the places of the heroes
};

// An occasion that leads to a battle. The server is asked for it, and its answer makes the battle of the
// team. What the end of the battle means is said here, too.
class Fight : public Occasion, public Aftermath, public std::enable_shared_from_this<Fight> {
 public:
  std::optional<ConfirmInfo> question(const Lineup& lineup) const override;
  int vitality() const override;
  void apply(const Reply& reply) const override;
  // Begins the battle in the place of the preparation, or of the screen that opened it.
  void takeReply(const BaseScene& preparation, const Lineup& lineup, const Reply& reply) const override;

  battle::BattleSetup setup(const Lineup& lineup, const Message& reply) const;

  bool isSettled(const Reply& reply) const override;

 protected:
  // The stage is 0 or less outside the maps.
  Fight(Terms terms, battle::BattleMode mode, int stage)
      : Occasion(std::move(terms)), mode(mode), stage(stage) {}

  // What the player gives and gets as the fight begins.
  virtual void begin(const Message& /*reply*/) const {}
  // Whom the team meets, and what else the mode knows.
  virtual void complete(battle::BattleSetup& /*setup*/, const Message& /*reply*/) const {}
  // For the result screen.
  virtual Preparation preparation() const { return {}; }

  // The part of the cost that a defeat doesn't give back.
  void payVitality() const;
  static void meet(battle::BattleSetup& setup, const Opponents& opponents);

  // Fights of the map come back to the map; the others to the screen from which they were prepared.
  virtual bool leadsToMap() const { return false; }

  const battle::BattleMode mode;
  const int stage;
};

// Stages open with the player's level.
std::optional<StartRefusal> checkStageLevel(int stage);

}  // namespace qv::ui
