/*
 * Carries a battle from its last moment to the account screen. endBattle turns aside gm battles
 * and replays, announces the outcome, and then either has tellServer report it or, in practice,
 * settles it on the spot. The reply reaches answered, which picks takeVictory or doFailed; both
 * fill a Result and open the account after a delay. A timeout doesn't wait for a reply: timedOut
 * shows its loss at once, and the server is told afterwards.
 */
#include "ui/battle/battleexit.h"

#include "event/event.h"
#include "host/log.h"
#include "net/battleexit.h"
#include "net/mercenary.h"
#include "net/player.h"
#include "net/request.h"
#include "net/requestdata.h"
#include "net/stages.h"
#include "ui/battle/battlescene.h"
#include "ui/openscreen.h"
#include "ui/result/stageaccount.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

using battle::BattleExit;
using battle::BattleMode;
using stageaccount::Result;

constexpr double chestDelay = 2.8;  // the last chests are picked up while the heroes cheer
// Counts from the booking of the victory, while chestDelay is handed over when the battle ends, so
// a slow reply only widens the 0.8 seconds between them.
constexpr double victoryDelay = 3.6;
constexpr double defeatDelay = 2.5;
constexpr double replayDelay = 2;

// Runs it later, unless the battle has left the screen by then.
void after(BattleScene& scene, double seconds, std::function<void()> call) {
  scene.ccScene()->run(
      engine::sequence({engine::delay(seconds), engine::call(scene.guard(std::move(call)))}));
}

void playResultSound(const char* name) {
  stopMusic();
  // The id is kept only when the effect really started; otherwise the earlier entry stays.
  if (auto id = playEffect(sound("battle", name))) audioParam().effects["battleResult"] = *id;
}

// The part that victory and defeat share; stars, loots and the lose type are left to the callers.
Result resultOf(const BattleExit& exit) {
  Result result;
  result.stage_id = exit.stage_id;
  result.heroes = exit.heroes;
  result.excavate_mode = exit.mode == BattleMode::Excavation;
  result.isPveMode = exit.mode == BattleMode::Stage;
  return result;
}

void doFailed(BattleScene& scene, const BattleExit& exit, stageaccount::LoseType type, double delay) {
  playResultSound("lose");
  Result result = resultOf(exit);
  result.loseType = type;
  // `delay` comes on top of defeatDelay: 2 makes it 4.5 seconds. The result is captured by value,
  // as this function has long returned by then.
  after(scene, delay + defeatDelay, [result] { stageaccount::initialize(result); });
}

// The team as the player model knows it.
std::vector<HeroPtr> teamOf(const BattleExit& exit, Result& result) {
  std::vector<HeroPtr> team;
  for (size_t i = 0; i < exit.heroes.size(); ++i) {
    HeroPtr hero;
    // A hero beyond the end of the hired flags counts as the player's own.
    if (i < exit.hired.size() && exit.hired[i]) {
      // There is no early exit, so when both lent heroes have the same tid, the excavation one
      // wins.
      for (const HeroPtr& lent : {mercenary::getCrusadeMercenary(), mercenary::getExcavateMercenary()}) {
        if (lent && lent->tid() == exit.heroes[i]) hero = lent;
      }
      // Offers are only a fallback: they count while neither lent hero has matched.
      for (const HeroPtr& lent : mercenary::offers()) {
        if (!hero && lent->tid() == exit.heroes[i]) hero = lent;
      }
      if (hero && hero->mercenaryData) {
        // The position counts from 1 and follows exit.heroes, not the team, which may be shorter.
        result.mercenaryInfo = {static_cast<int>(i) + 1, hero->mercenaryData->uid};
      }
    } else {
      hero = player.getHero(exit.heroes[i]);
    }
    // Heroes that can't be found are left out, so no null reaches the reward.
    if (hero) team.push_back(hero);
  }
  return team;
}

// The server has accepted the victory: books it and shows it.
void takeVictory(BattleScene& scene, const BattleExit& exit, const Message* ladder) {
  const int stage = exit.stage_id;
  const std::string_view type = stageType(stage);
  // Elite runs are counted under the number of the matching normal stage.
  if (type == "elite") addStageLimit(player, elite2NormalStage(stage));
  if (type == "act") {
    addActTimes(player, lookupDataTable("Stage", "Stage Group", stage).integer());
    refreshActResetTime(player);
  }
  Result result = resultOf(exit);
  result.victory = true;
  // A hired hero costs a star, but a victory never counts for nothing.
  result.stars = std::max(1, exit.stars - exit.hired_heroes);
  result.loots = getStageLoots(player);
  // With 3 stars and one hired hero, 2 arrive here; with 1 star and two hired, -1 is lifted to 1.
  // On the way teamOf also fills result.mercenaryInfo.
  takeStageReward(player, stage, result.stars, teamOf(exit, result), result.loots);
  if (result.isPveMode) {
    player.addVitality(-lookupDataTable("Stage", "Vit Return", stage).integer());
  } else {
    // Must come after the reward, which still needs the stars that the account won't show here.
    result.stars.reset();
  }
  if (ladder) {
    // The numbers are copied now because `ladder` points into the reply, which the delayed call
    // can't rely on.
    result.bestRankReward = {static_cast<int>((*ladder)["_best_rank_reward"].integer()),
                             static_cast<int>((*ladder)["_best_rank"].integer()),
                             static_cast<int>((*ladder)["_cur_rank"].integer())};
  }
  playResultSound("win");
  after(scene, victoryDelay, [result] { stageaccount::initialize(result); });
}

void answered(BattleScene& scene, const BattleExit& exit, bool known, const Message* ladder = nullptr) {
  // A victory the server doesn't confirm is shown as a failure, and nothing is booked for it.
  if (known && exit.result == battle::resultVictory) {
    takeVictory(scene, exit, ladder);
  } else {
    doFailed(scene, exit, stageaccount::LoseType::fail, 0);
  }
}

// Heroes of the crusade keep their wounds for its next fight.
void keepWounds(const BattleExit& exit) {
  for (size_t i = 0; i < exit.self_heroes.size(); ++i) {
    const battle::EndState& end = exit.self_heroes[i];
    const HeroPtr hero = exit.hired[i] ? mercenary::getCrusadeMercenary() : player.getHero(end.heroid);
    if (hero)
      hero->crusadeData = battle::CarriedState{double(end.hp_perc), double(end.mp_perc), end.custom_data};
  }
}

void tellServer(BattleScene& scene, const BattleExit& exit) {
  Message message = battleExitMessage(exit);
  // Read before the message is moved into send.
  const std::string type = message.type();
  Request request{.owner = scene.weak_from_this(), .data = ExitStage{exit.stage_id, exit.result}};
  // The guild's screens wait for the end of a raid themselves, and nobody waits when time ran out or the
  // player left.
  const bool shown = exit.result == battle::resultVictory || exit.result == battle::resultDefeat;
  if (shown && exit.mode != BattleMode::GuildRaid) {
    request.handler = [&scene, exit](const Reply& reply) {
      const bool carried = exit.mode == BattleMode::Crusade || exit.mode == BattleMode::Excavation;
      // Crusade and excavation count a non-empty result as acceptance; the other modes go by the
      // success flag.
      const bool known = carried ? !reply.result().empty() : reply.success;
      answered(scene, exit, known, exit.mode == BattleMode::Arena ? &reply.record : nullptr);
    };
  }
  send(std::move(message), type, std::move(request));
}

void timedOut(BattleScene& scene, const BattleExit& exit) {
  if (exit.mode == BattleMode::GuildRaid) {
    host::KorvaxLog("guildInstance_mode time out");
    return;
  }
  // These two modes wait 2 seconds longer before the account, 4.5 in place of 2.5.
  const bool carried = exit.mode == BattleMode::Crusade || exit.mode == BattleMode::Excavation;
  doFailed(scene, exit, stageaccount::LoseType::timeout, carried ? 2 : 0);
}

}  // namespace

void endBattle(BattleScene& scene, const BattleExit& exit, bool playerLeft) {
  stopMusic();
  // Returns before anything is announced or sent, and shows a timeout whatever the real outcome
  // was.
  if (scene.simulation().gmMode) {
    doFailed(scene, exit, stageaccount::LoseType::timeout, 0);
    return;
  }
  if (exit.mode == BattleMode::Replay) {
    if (!playerLeft) after(scene, replayDelay, [] { openScreen("vcdLayer"); });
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
      // No result sound follows a quit, so the map's music can start right away.
      playMusic(music("map"));
      break;
    // Any other result counts as time run out. The steps below still follow, but tellServer
    // attaches no handler, so the account isn't opened twice.
    default:
      timedOut(scene, exit);
  }
  if (exit.mode == BattleMode::Crusade) keepWounds(exit);
  if (scene.modeInfo().onEnd) scene.modeInfo().onEnd(exit);
  if (!scene.modeInfo().practice) {
    tellServer(scene, exit);
  } else if (exit.result == battle::resultVictory || exit.result == battle::resultDefeat) {
    // Practice sends nothing, so the outcome counts as accepted at once. A quit gets no account,
    // and a timeout has been dealt with in timedOut.
    answered(scene, exit, true);
  }
}

}  // namespace qv::ui
