#include "screens/battle/battleexit.h"

#include "core/localstring.h"
#include "core/text.h"
#include "event/event.h"
#include "host/log.h"
#include "host/preferences.h"
#include "net/battleexit.h"
#include "net/request.h"
#include "net/requestdata.h"
#include "player/mercenary.h"
#include "player/player.h"
#include "player/raids.h"
#include "player/stages.h"
#include "screens/announce/announce.h"
#include "screens/battle/battlescene.h"
#include "tables/stages.h"
#include "ui/dialog.h"
#include "ui/openscreen.h"
#include "ui/toast.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

using battle::BattleExit;
using battle::BattleMode;

constexpr double chestDelay = 2.8;  // the last chests are picked up while the heroes cheer
constexpr double victoryDelay = 3.6;
constexpr double defeatDelay = 2.5;
constexpr double replayDelay = 2;
constexpr double raidDelay = 2;
// Who fights on this device; nobody when every fight has come to its end.
constexpr const char* openFight = "open_fight";
constexpr const char* goesOn = " goes on";  // without the player

// Runs it later, unless the battle has left the screen by then.
void after(BattleScene& scene, double seconds, std::function<void()> call) {
  scene.ccScene()->run(
      engine::sequence({engine::delay(seconds), engine::call(scene.guard(std::move(call)))}));
}

void playResultSound(const char* name) {
  stopMusic();
  if (auto id = playEffect(sound("battle", name))) audioParam().effects["battleResult"] = *id;
}

BattleOutcome resultOf(const BattleExit& exit) {
  BattleOutcome result;
  result.stage_id = exit.stage_id;
  result.heroes = exit.heroes;
  result.excavate_mode = exit.mode == BattleMode::Excavation;
  result.isPveMode = exit.mode == BattleMode::Stage;
  return result;
}

void doFailed(BattleScene& scene, const BattleExit& exit, LoseType type, double delay) {
  playResultSound("lose");
  BattleOutcome result = resultOf(exit);
  result.loseType = type;
  result.levelBefore = scene.levelBefore;
  after(scene, delay + defeatDelay,
        [&scene, result] { resultScreen()(result, scene.modeInfo().preparation); });
}

// The team as the player model knows it.
std::vector<HeroPtr> teamOf(const BattleExit& exit, BattleOutcome& result) {
  std::vector<HeroPtr> team;
  for (size_t i = 0; i < exit.heroes.size(); ++i) {
    HeroPtr hero;
    if (i < exit.hired.size() && exit.hired[i]) {
      for (const HeroPtr& lent :
           {mercenary::getCrusadeMercenary(player), mercenary::getExcavateMercenary(player)}) {
        if (lent && lent->tid() == exit.heroes[i]) hero = lent;
      }
      for (const HeroPtr& lent : mercenary::offers(player)) {
        if (!hero && lent->tid() == exit.heroes[i]) hero = lent;
      }
      // Gone from the offers, it still has its share of the experience.
      if (!hero) hero = std::make_shared<Hero>(downmsg("hero"));
      if (!hero->mercenaryData) hero->mercenaryData.emplace();
      result.mercenaryInfo = {static_cast<int>(i) + 1, hero->mercenaryData->uid};
    } else {
      hero = player.getHero(exit.heroes[i]);
    }
    if (hero) team.push_back(hero);
  }
  return team;
}

// Books a victory that the server has accepted, and tells what it brought.
BattleOutcome bookVictory(const BattleExit& exit) {
  const int stage = exit.stage_id;
  const std::string_view type = stageType(stage);
  if (type == "elite") addStageLimit(player, stage);
  if (type == "act") {
    addActTimes(player, stageProfile(stage)->group);
    refreshActResetTime(player);
  }
  BattleOutcome result = resultOf(exit);
  result.victory = true;
  // A hired hero costs a star, but a victory never counts for nothing.
  result.stars = std::max(1, exit.stars - exit.hired_heroes);
  result.loots = getStageLoots(player);
  takeStageReward(player, stage, result.stars, teamOf(exit, result), result.loots);
  if (result.isPveMode) {
    player.addVitality(-stageProfile(stage)->vitalityReturn);
  } else {
    result.stars.reset();
  }
  return result;
}

void showVictory(BattleScene& scene, const BattleOutcome& result) {
  playResultSound("win");
  after(scene, result.guildInstanceData ? raidDelay : victoryDelay,
        [&scene, result] { resultScreen()(result, scene.modeInfo().preparation); });
}

// The server did not accept the end. The player reads why, and then goes on as after a defeat.
void failOnceRead(BattleScene& scene, const BattleExit& exit) {
  if (!isDialogOpen()) return doFailed(scene, exit, LoseType::fail, 0);
  after(scene, 0.2, [&scene, exit] { failOnceRead(scene, exit); });
}

BestRankReward bestRankOf(const Message& ladder) {
  const auto number = [&](FieldName field) { return ladder[field].int32(); };
  return {number("_best_rank_reward"), number("_best_rank"), number("_cur_rank")};
}

bool carriesWounds(BattleMode mode) {
  return mode == BattleMode::Crusade || mode == BattleMode::Excavation;
}

bool accepts(const Reply& reply, BattleMode mode) {
  if (mode == BattleMode::GuildRaid) return reply.result() != "canceled";
  // For these any word settles the fight.
  return carriesWounds(mode) ? !reply.result().empty() : reply.success;
}

// The reply is answered by a result screen. Whoever left waits for none, and when time ran out it stands
// there already; a raid alone counts what was done until then.
bool leadsToResult(const BattleExit& exit) {
  return exit.result == battle::resultVictory || exit.result == battle::resultDefeat ||
         (exit.mode == BattleMode::GuildRaid && exit.result == battle::resultTimeOut);
}

void tellServer(BattleScene& scene, const BattleExit& exit) {
  host::preferences().setText(openFight, "");
  Message message = battleExitMessage(exit);
  const std::string type = message.type();
  Request request{.owner = scene.weak_from_this(), .data = ExitStage{exit.stage_id, exit.result}};
  auto won = std::make_shared<std::optional<BattleOutcome>>();
  if (exit.result == battle::resultVictory || exit.mode == BattleMode::GuildRaid) {
    // The reward is booked even when the player has left the battle meanwhile.
    request.apply = [exit, won, levelBefore = scene.levelBefore](const Reply& reply) {
      if (!accepts(reply, exit.mode)) return;
      *won = exit.mode == BattleMode::GuildRaid ? bookRaid(exit, reply.record) : bookVictory(exit);
      if (exit.mode == BattleMode::Arena) (*won)->bestRankReward = bestRankOf(reply.record);
      if (getCurrentScene()->identity != "battle") tellNewLevel(levelBefore);
    };
  }
  if (leadsToResult(exit)) {
    request.handler = [&scene, exit, won](const Reply&) {
      *won ? showVictory(scene, **won) : doFailed(scene, exit, LoseType::fail, 0);
    };
    request.ended = [&scene, exit](bool answered) {
      if (!answered) failOnceRead(scene, exit);
    };
  } else if (exit.mode == BattleMode::Crusade) {
    // The map shows wounds then that the server does not know, and the player may be there already.
    request.owner = {};
    request.ended = [](bool answered) {
      if (!answered) FireEvent("CrusadeEndRefused");
    };
  }
  if (exit.mode == BattleMode::Excavation && exit.result != battle::resultVictory &&
      exit.result != battle::resultQuit) {
    // The team learns from a fight for a treasure even when it loses.
    request.apply = [stage = exit.stage_id](const Reply& reply) {
      if (accepts(reply, BattleMode::Excavation)) takeStageExp(player, stage);
    };
  }
  send(std::move(message), type, std::move(request));
}

void timedOut(BattleScene& scene, const BattleExit& exit) {
  // The server's answer tells what a raid has brought until then.
  if (exit.mode == BattleMode::GuildRaid && !scene.modeInfo().practice) {
    host::KorvaxLog("guildInstance_mode time out");
    return;
  }
  const bool carried = exit.mode == BattleMode::Crusade || exit.mode == BattleMode::Excavation;
  doFailed(scene, exit, LoseType::timeout, carried ? 2 : 0);
}

}  // namespace

void stopBattleSound() {
  auto& effects = audioParam().effects;
  const auto found = effects.find("battleResult");
  if (found == effects.end()) return;
  stopEffect(found->second);
  effects.erase(found);
}

std::function<void(const BattleOutcome&, const Preparation&)>& resultScreen() {
  static std::function<void(const BattleOutcome&, const Preparation&)> open;
  return open;
}

void tellNewLevel(int levelBefore) {
  announce(announcement::PlayerLevelup{.preLevel = levelBefore});
  FireEvent("playerLevelup");
}

BattleOutcome bookRaid(const BattleExit& exit, const Message& reply) {
  const Message summary = reply["_summary"].record();
  BattleOutcome result = resultOf(exit);
  result.victory = true;
  GuildInstanceData& raid = result.guildInstanceData.emplace();
  raid.damage = exit.damage;
  raid.oldProgress = reply["_stage_old_progress"].int32();
  raid.nowProgress = summary["_stage_progress"].int32();
  if (raids::takeEnd(player, exit.stage_id, summary)) {
    raid.nowProgress = raids::wholePercent;
    raid.guildCoin = raidStagePoints;
  }
  raid.gold = static_cast<int>(raidGold(player, exit.damage));
  player.addMoney(raid.gold);
  player.addPoint("guildpoint", raid.guildCoin);
  if (reply.has("_break_history")) {
    raid.breakHistory = reply["_break_history"].record();
    player.addPoint("guildpoint", (*raid.breakHistory)["_guildpoint"].integer());
    player.addPoint("diamond", (*raid.breakHistory)["_diamond"].integer());
  }
  for (std::int64_t id : reply["_rewards"].integers())
    result.loots.push_back({itemType(static_cast<int>(id)), static_cast<int>(id)});
  for (std::int64_t id : reply["_apply_rewards"].integers()) ++raid.specialLoots[static_cast<int>(id)];
  takeStageReward(player, exit.stage_id, std::nullopt, teamOf(exit, result), result.loots);
  return result;
}

void rememberFight(BattleMode mode) {
  host::preferences().setText(openFight, std::to_string(getUserid()) + (carriesWounds(mode) ? goesOn : ""));
}

void tellOfBrokenFight() {
  const std::string open = host::preferences().text(openFight), own = std::to_string(getUserid());
  if (open != own && open != own + goesOn) return;
  host::preferences().setText(openFight, "");
  showToast(T(open == own ? LSTR("BATTLE.THE_GAME_WAS_CLOSED_DURING_A_FIGHT")
                          : LSTR("BATTLE.YOUR_HEROES_FOUGHT_ON")),
            {.constant = 4});
}

void endBattle(BattleScene& scene, const BattleExit& exit, bool playerLeft) {
  stopMusic();
  if (scene.simulation().gmMode) {
    doFailed(scene, exit, LoseType::timeout, 0);
    return;
  }
  const BattleModeInfo& mode = scene.modeInfo();
  if (exit.mode == BattleMode::Replay || mode.watched) {
    if (playerLeft) return;
    if (mode.onEnd) mode.onEnd(exit);
    after(scene, replayDelay, [&scene] { scene.modeInfo().watched ? scene.exit() : openScreen("vcdLayer"); });
    return;
  }
  if (mode.skip) {
    mode.onEnd(exit);
    if (playerLeft) tellServer(scene, exit);
    return;
  }
  switch (exit.result) {
    case battle::resultVictory:
      FireEvent("BattleEnding", {exit.stage_id, "success"});
      scene.autoCollectLoots(chestDelay);
      break;
    case battle::resultDefeat:
      FireEvent("BattleEnding", {exit.stage_id, "failed"});
      break;
    case battle::resultQuit:
      break;
    default:
      timedOut(scene, exit);
  }
  if (mode.onEnd) mode.onEnd(exit);
  if (!mode.practice) {
    tellServer(scene, exit);
  } else if (exit.result == battle::resultVictory) {
    showVictory(scene, bookVictory(exit));
  } else if (exit.result == battle::resultDefeat) {
    doFailed(scene, exit, LoseType::fail, 0);
  }
}

}  // namespace qv::ui
