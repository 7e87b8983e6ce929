/*
 * Turns a chosen team into a running fight, with the differences between the modes kept in
 * switches over the same PrepareInfo. The checks only read the player and the lineup, and the
 * request is built from the same two inputs that later interpret the reply, so both must describe
 * the same mode throughout. Once the reply is there, the global player is changed first: old loot
 * goes, vitality is settled, heroes and raid state are taken over. Only then are the team and its
 * enemies put into the battle setup, which starts the battle.
 */
#include "screens/prepare/battlestart.h"

#include "core/localstring.h"
#include "core/text.h"
#include "player/excavation.h"
#include "player/raids.h"
#include "player/record.h"
#include "player/stages.h"
#include "screens/battle/battleexit.h"
#include "screens/battle/battlescene.h"
#include "tables/stages.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

constexpr size_t fullTeam = 5;

std::vector<std::int64_t> wide(const std::vector<int>& tids) {
  return {tids.begin(), tids.end()};
}

// Decides two things: whether the level is checked before the start, and whether the opening
// screen is popped when the battle begins. A mode added here gets both.
bool needsUnlockedStage(PrepareMode mode) {
  return mode == PrepareMode::stage || mode == PrepareMode::guildInstance;
}

void takeRecords(std::vector<battle::HeroRecord>& heroes, const Field& records) {
  for (const Message& record : records.records()) heroes.push_back(battleHero(record));
}

// The defenders as they stood when the preparation opened, and what the server says of them now.
void takeDefenders(battle::BattleSetup& setup, const PrepareInfo& info, const Message& reply) {
  // Enemies and states are pushed in pairs, so one index means the same defender in both lists.
  for (const PrepareInfo::Defender& defender : info.enemies) {
    setup.enemies.push_back(defender.base);
    setup.enemy_states.push_back(defender.dyna);
  }
  // In the crusade the defenders stay as the preparation knew them; only an attack on a treasure
  // takes newer ones from the reply.
  if (info.mode != PrepareMode::excavateAttack) return;
  // The reply overwrites by place and never lengthens the lists. With three defenders and two
  // records, places 0 and 1 are replaced and place 2 keeps its old value; a fourth record would be
  // dropped.
  size_t place = 0;
  for (const Message& record : reply["_hero_bases"].records()) {
    if (place < setup.enemies.size()) setup.enemies[place++] = battleHero(record);
  }
  place = 0;
  for (const Message& state : reply["_hero_dynas"].records()) {
    if (place < setup.enemy_states.size()) setup.enemy_states[place++] = carriedState(state);
  }
}

// What the start of a raid says beyond the seed.
void takeRaid(battle::BattleSetup& setup, const Message& raid) {
  setup.raid_id = raid["_raid_id"].int32();
  setup.wave = raid["_wave_index"].int32(1);
  const std::vector<std::int64_t> health = raid["_hp_info"].integers();
  // Without health values the setup keeps its own hp_info instead of getting an empty list.
  if (!health.empty()) setup.hp_info = std::vector<double>(health.begin(), health.end());
}

// The loot is replaced but the health drops are appended, so enterBattle has to clear hpLoots
// before it calls this.
void enterRaid(const Message& reply) {
  raids::takeStart(player, reply["_instance_info"].record());
  record.refreshCommonRecord("enterRaid");
  player.loots = reply["_loots"].integers();
  for (const Message& drop : reply["_hp_drop"].records()) player.hpLoots.push_back(readHpLoot(drop));
}

}  // namespace

// The first reason found is the one returned: level, then empty team, then the raid's rest. A raid
// with nobody chosen during the rest hours therefore complains about the empty team.
std::optional<StartRefusal> checkStart(const Player& player, const PrepareInfo& info, const Lineup& lineup,
                                       int hour) {
  if (needsUnlockedStage(info.mode)) {
    const int level = stageProfile(info.stage_id)->unlockLevel;
    if (level > player.getLevel()) {
      return StartRefusal{T(LSTR("BATTLEPREPARE.REACH_LEVEL__D_TO_ENTER_THIS_CHAPTER"), level)};
    }
  }
  if (lineup.empty()) {
    if (info.mode == PrepareMode::crusade) return StartRefusal{};
    if (info.mode == PrepareMode::arenaDefend) {
      return StartRefusal{T(LSTR("BATTLEPREPARE.DEFENSIVE_TEAM_CAN_NOT_BE_EMPTY"))};
    }
    // A change of the treasure's defenders may go on with nobody chosen; startMessage then sends
    // an empty list of tids.
    if (info.mode != PrepareMode::excavateChange) {
      return StartRefusal{T(LSTR("BATTLEPREPARE.PLEASE_SELECT_BATTLE_HERO"))};
    }
  }
  if (info.mode == PrepareMode::guildInstance && raids::raidsRest(hour)) {
    return StartRefusal{T(LSTR("battleprepare.1.10.1.001"))};
  }
  return std::nullopt;
}

// True only if the player owns at least five heroes and has chosen fewer than five. With seven
// owned and four chosen it is true; with four owned and three chosen it is false.
bool lacksHeroes(const Player& player, const PrepareInfo& info, const Lineup& lineup) {
  switch (info.mode) {
    case PrepareMode::crusade:
    case PrepareMode::arenaDefend:
    case PrepareMode::excavateChange:
      return false;
    default:
      return player.ownHeroes().size() >= fullTeam && lineup.members().size() < fullTeam;
  }
}

StartMessage startMessage(const PrepareInfo& info, const Lineup& lineup) {
  const std::vector<std::int64_t> team = wide(lineup.tids());
  const int useHire = lineup.hired() ? 1 : 0;
  // Makes the message for the type, lets the mode fill in its own part and keeps the type beside
  // it. The fillers capture by reference, which holds because they run before this returns.
  const auto made = [](std::string type, bool withDigest, auto fill) {
    StartMessage start{upmsg(type), type, withDigest};
    fill(start.message);
    return start;
  };
  switch (info.mode) {
    case PrepareMode::arenaAttack:
      return made("ladder", false, [&](Message& message) {
        message["_start_battle"]["_attack_lineup"] = team;
        message["_start_battle"]["_oppo_user_id"] = info.enemyId;
      });
    case PrepareMode::arenaDefend:
      return made("ladder", false, [&](Message& message) { message["_set_lineup"]["_lineup"] = team; });
    case PrepareMode::crusade:
      return made("tbc", true, [&](Message& message) {
        message["_start_bat"]["_heroids"] = team;
        message["_start_bat"]["_use_hire"] = useHire;
      });
    case PrepareMode::guildInstance:
      // A raid, like a stage, is requested by its stage alone; the team is not part of the
      // message.
      return made("guild", true,
                  [&](Message& message) { message["_instance_start"]["_stage_id"] = info.stage_id; });
    case PrepareMode::excavateChange:
      return made("excavate", false, [&](Message& message) {
        message["_set_excavate_team"]["_excavate_id"] = info.excavateid;
        message["_set_excavate_team"]["_tid"] = team;
      });
    case PrepareMode::excavateAttack:
      return made("excavate", true, [&](Message& message) {
        Field attack = message["_excavate_start_battle"];
        attack["_heroids"] = team;
        attack["_team_id"] = info.excavateTeamid;
        attack["_team_svr_id"] = info.excavateTeamSvrid;
        attack["_excavate_id"] = info.excavateid;
        attack["_use_hire"] = useHire;
      });
    // Stages leave the switch because their request depends on the type of the stage as well as on
    // the mode.
    case PrepareMode::stage:
      break;
  }
  // Stages of type "act" have a request of their own that also names the group; other stages share
  // the last one.
  if (stageType(info.stage_id) == "act") {
    return made("enter_act_stage", true, [&](Message& message) {
      message["_stage"] = info.stage_id;
      message["_stage_group"] = stageProfile(info.stage_id)->group;
    });
  }
  return made("enter_stage", true, [&](Message& message) { message["_stage_id"] = info.stage_id; });
}

battle::BattleSetup battleSetup(const PrepareInfo& info, const Lineup& lineup, const Message& reply) {
  battle::BattleSetup setup;
  setup.seed = reply["_rseed"].integer();
  // The arena has no stage, so -1 is set whatever stage_id the preparation carries.
  setup.stage_id = info.mode == PrepareMode::arenaAttack ? -1 : info.stage_id;
  for (const Lineup::Member& member : lineup.members()) {
    setup.heroes.push_back(battleHero(*member.hero));
    // A hero without wounds still gets a default state, so that hero_states stays in step with
    // heroes.
    setup.hero_states.push_back(woundsOf(*member.hero, info.mode).value_or(battle::CarriedState{}));
  }
  switch (info.mode) {
    case PrepareMode::arenaAttack:
      setup.mode = battle::BattleMode::Arena;
      takeRecords(setup.enemies, reply["_heroes"]);
      // The arena learns from the reply whether the opponent is a bot; the crusade and the
      // treasures know it from the preparation.
      setup.enemy_is_bot = reply["_is_robot"].integer() > 0;
      break;
    case PrepareMode::crusade:
    case PrepareMode::excavateAttack:
      setup.mode =
          info.mode == PrepareMode::crusade ? battle::BattleMode::Crusade : battle::BattleMode::Excavation;
      takeDefenders(setup, info, reply);
      setup.enemy_is_bot = info.enemyIsBot;
      setup.excavate_type_id = info.excavateTypeid;
      break;
    case PrepareMode::guildInstance:
      setup.mode = battle::BattleMode::GuildRaid;
      takeRaid(setup, reply["_instance_info"].record());
      break;
    // Stages keep the default mode of the setup and get no enemies here.
    default:
      break;
  }
  return setup;
}

void enterBattle(const PrepareInfo& info, const Lineup& lineup, const Message& reply) {
  stopMusic();
  // What an earlier fight left lying is not to be won in this one.
  player.loots.clear();
  // Both lists must be empty before enterRaid runs, since it fills them for the new fight.
  player.hpLoots.clear();
  if (info.stage_id > 0 || info.mode == PrepareMode::excavateAttack) {
    const auto stage = stageProfile(info.stage_id);
    // Books cost and return in one step: with a cost of 6 and a return of 5 the player's vitality
    // changes by -1.
    player.addVitality(stage->vitalityReturn - stage->vitalityCost);
  }
  if (info.mode == PrepareMode::arenaAttack) {
    // Runs before battleSetup, so that the player's heroes are updated before the team is read.
    for (const Message& hero : reply["_self_heroes"].records()) player.resetHero(hero);
  }
  if (info.mode == PrepareMode::guildInstance) enterRaid(reply);
  const battle::BattleSetup setup = battleSetup(info, lineup, reply);
  // The fights of the map come back to the map; the others to the screen from which they were prepared.
  if (needsUnlockedStage(info.mode)) popScene();
  BattleModeInfo mode{.preparation = {info.GWMode, info.actType, info.heroLimit, info.enemyName}};
  if (info.mode == PrepareMode::excavateAttack) {
    // The ids are copied into the handler because it runs when the battle ends, after this call
    // and its info are gone.
    mode.onEnd = [treasure = info.excavateid, team = info.excavateTeamid](const battle::BattleExit& exit) {
      excavation::keepWounds(player, treasure, team, exit);
    };
  }
  rememberFight(setup.mode);
  startBattle(setup, std::move(mode));
}

}  // namespace qv::ui
