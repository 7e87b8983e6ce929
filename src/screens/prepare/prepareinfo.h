#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "battle/setup.h"
#include "player/readhero.h"

namespace qv::ui {

// What a team is prepared for. Two of these start no fight: they set who defends.
enum class PrepareMode {
  stage,  // of the campaign, or a trial
  arenaAttack,
  arenaDefend,
  crusade,
  guildInstance,
  excavateChange,  // the heroes who hold a treasure
  excavateAttack
};

// What whoever opens the preparation says about the fight. A field that a mode does not name is not read in
// it.
struct PrepareInfo {
  PrepareMode mode = PrepareMode::stage;
  int stage_id = 0;
  readhero::HeroLimit heroLimit = {};

  // For the screens that follow the battle.
  bool GWMode = false;  // the stage was opened from the sources of an item
  std::string actType = "";

  // Arena.
  std::int64_t enemyId = 0;
  std::vector<int> heros = {};  // the present defenders

  // Crusade and excavation: whom the team meets, and the hero who was hired for all of these fights.
  struct Defender {
    battle::HeroRecord base;
    battle::CarriedState dyna;
  };
  std::vector<Defender> enemies = {};
  std::string enemyName = "";
  bool enemyIsBot = false;
  HeroPtr hireMercenary = nullptr;

  // Guild raid: seconds in which the fight must begin.
  int prepareTime = 60;

  // Excavation.
  std::int64_t excavateid = 0;
  int excavateTypeid = 0;
  std::int64_t excavateTeamid = 0, excavateTeamSvrid = 0;  // the team under attack
  std::vector<int> excavateTeam = {};                      // the heroes who hold the treasure now
};

}  // namespace qv::ui
