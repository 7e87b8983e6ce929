#include "screens/prepare/fight.h"

#include "core/localstring.h"
#include "core/text.h"
#include "screens/battle/battleexit.h"
#include "screens/battle/battlescene.h"
#include "tables/stages.h"
#include "view/sound.h"

namespace qv::ui {

// The player could take more heroes along.
std::optional<ConfirmInfo> Fight::question(const Lineup& lineup) const {
  if (lineup.members().size() >= Lineup::most || player.ownHeroes().size() < Lineup::most)
    return std::nullopt;
  return ConfirmInfo{.text = T(LSTR("battleprepare.1.10.1.002"))};
}

battle::BattleSetup Fight::setup(const Lineup& lineup, const Message& reply) const {
  battle::BattleSetup setup{.mode = mode, .seed = reply["_rseed"].integer(), .stage_id = stage};
  for (const Lineup::Member& member : lineup.members()) {
    setup.heroes.push_back(battleHero(*member.hero));
    setup.hero_states.push_back(woundsOf(*member.hero, terms.wounds).value_or(battle::CarriedState{}));
  }
  complete(setup, reply);
  return setup;
}

void Fight::apply(const Reply& reply) const {
  // What an earlier fight left lying is not to be won in this one.
  player.loots.clear();
  player.hpLoots.clear();
  begin(reply.record);
}

void Fight::takeReply(const BaseScene& preparation, const Lineup& lineup, const Reply& reply) const {
  // The server may have sent the player to the sign-in screen meanwhile.
  if (getCurrentScene().get() != &preparation) return;
  stopMusic();
  const battle::BattleSetup made = setup(lineup, reply.record);
  if (leadsToMap()) leaveScene(preparation);
  rememberFight(mode);
  startBattle(made, {.aftermath = shared_from_this(), .preparation = this->preparation()});
}

// Where heroes carry their wounds, the answer is the result of the fight.
bool Fight::isSettled(const Reply& reply) const {
  return terms.wounds ? !reply.result().empty() : Aftermath::isSettled(reply);
}

int Fight::vitality() const {
  return stage > 0 ? stageProfile(stage)->vitalityCost : 0;
}

void Fight::payVitality() const {
  const auto profile = stageProfile(stage);
  player.addVitality(profile->vitalityReturn - profile->vitalityCost);
}

void Fight::meet(battle::BattleSetup& setup, const Opponents& opponents) {
  setup.enemies = opponents.heroes;
  setup.enemy_states = opponents.states;
  setup.enemy_is_bot = opponents.isBot;
}

std::optional<StartRefusal> checkStageLevel(int stage) {
  const int level = stageProfile(stage)->unlockLevel;
  if (level <= player.getLevel()) return std::nullopt;
  return StartRefusal{T(LSTR("BATTLEPREPARE.REACH_LEVEL__D_TO_ENTER_THIS_CHAPTER"), level)};
}

}  // namespace qv::ui
