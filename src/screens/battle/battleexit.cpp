/*
 * Leads from the end of a fight to its result screen. endBattle sorts the fight by its mode: some
 * ends are shown without the server, others go through tellServer, where the mode's aftermath
 * books the reply before showVictory or doFailed opens the function held by resultScreen. Beside
 * that runs a note in the preferences, written by rememberFight, wiped when the request has ended,
 * and read by tellOfBrokenFight if it was left behind.
 */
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
#include "screens/battle/aftermath.h"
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
constexpr double carriedDelay = 2;  // of a defeat by time where heroes keep their wounds
// Who fights on this device; nobody when every fight has come to its end.
constexpr const char* openFight = "open_fight";
// Follows the user id in the note: player 42 leaves "42", or "42 again" where wounds are carried.
constexpr const char* canBeginAgain = " again";  // where heroes carry their wounds

// Runs it later, unless the battle has left the screen by then.
void after(BattleScene& scene, double seconds, std::function<void()> call) {
  scene.ccScene()->run(
      engine::sequence({engine::delay(seconds), engine::call(scene.guard(std::move(call)))}));
}

void playResultSound(const char* name) {
  stopMusic();
  if (auto id = playEffect(sound("battle", name))) audioParam().effects["battleResult"] = *id;
}

void doFailed(BattleScene& scene, const BattleExit& exit, LoseType type, double delay) {
  playResultSound("lose");
  BattleOutcome result = outcomeOf(exit);
  result.loseType = type;
  result.levelBefore = scene.levelBefore;
  after(scene, delay + defeatDelay,
        [&scene, result] { resultScreen()(result, scene.modeInfo().preparation); });
}

void showVictory(BattleScene& scene, const BattleOutcome& result) {
  playResultSound("win");
  after(scene, result.guildInstanceData ? raidDelay : victoryDelay,
        [&scene, result] { resultScreen()(result, scene.modeInfo().preparation); });
}

// The server did not accept the end. The player reads why, and then goes on as after a defeat.
void failOnceRead(BattleScene& scene, const BattleExit& exit) {
  // Looks again every 0.2 seconds until the dialog is closed. The exit is copied into each round,
  // and the chain breaks off when the battle leaves the screen.
  if (!isDialogOpen()) return doFailed(scene, exit, LoseType::fail, 0);
  after(scene, 0.2, [&scene, exit] { failOnceRead(scene, exit); });
}

void forgetFight() {
  host::preferences().setText(openFight, "");
}

void tellServer(BattleScene& scene, const BattleExit& exit) {
  Message message = battleExitMessage(exit);
  // Taken before the message is moved away in send.
  const std::string type = message.type();
  const auto aftermath = scene.modeInfo().aftermath;
  // Carries the booked outcome from apply to handler, so apply has to run first. Left empty, by an
  // unsettled reply or by book, it leads to a defeat.
  auto won = std::make_shared<std::optional<BattleOutcome>>();
  // The player may be elsewhere by the time of the answer, so it belongs to nobody.
  Request request{.data = ExitStage{exit.stage_id, exit.result}};
  request.apply = [exit, won, aftermath, levelBefore = scene.levelBefore](const Reply& reply) {
    if (!aftermath->isSettled(reply)) return;
    *won = aftermath->book(exit, reply.record);
    // With the battle gone, the guarded handler opens no result screen, so a new level is told
    // from here.
    if (*won && getCurrentScene()->identity != "battle") tellNewLevel(levelBefore);
  };
  std::function<void()> refuse = [] {};
  if (aftermath->leadsToResult(exit)) {
    request.handler = scene.guard([&scene, exit, won](const Reply&) {
      *won ? showVictory(scene, **won) : doFailed(scene, exit, LoseType::fail, 0);
    });
    refuse = scene.guard([&scene, exit] { failOnceRead(scene, exit); });
  }
  request.ended = [refuse](bool answered) {
    forgetFight();
    if (!answered) refuse();
  };
  send(std::move(message), type, std::move(request));
}

// The early return keeps a second result screen from opening beside the one that tellServer leads
// to.
void timedOut(BattleScene& scene, const BattleExit& exit) {
  // The server's answer tells what was done until then.
  if (!scene.modeInfo().practice && scene.modeInfo().aftermath->leadsToResult(exit)) return;
  doFailed(scene, exit, LoseType::timeout, carriesWounds(exit.mode) ? carriedDelay : 0);
}

}  // namespace

void stopBattleSound() {
  auto& effects = audioParam().effects;
  const auto found = effects.find("battleResult");
  if (found == effects.end()) return;
  stopEffect(found->second);
  effects.erase(found);
}

// Empty until somebody assigns it through the returned reference. That has to happen before a
// result is shown, as calling an empty std::function throws.
std::function<void(const BattleOutcome&, const Preparation&)>& resultScreen() {
  static std::function<void(const BattleOutcome&, const Preparation&)> open;
  return open;
}

void tellNewLevel(int levelBefore) {
  announce(announcement::PlayerLevelup{.preLevel = levelBefore});
  FireEvent("playerLevelup");
}

void rememberFight(BattleMode mode) {
  host::preferences().setText(openFight,
                              std::to_string(getUserid()) + (carriesWounds(mode) ? canBeginAgain : ""));
}

void tellOfBrokenFight() {
  const std::string open = host::preferences().text(openFight), own = std::to_string(getUserid());
  // Another player's note on the same device matches neither form and stays for him.
  if (open != own && open != own + canBeginAgain) return;
  forgetFight();
  showToast(T(open == own ? LSTR("BATTLE.THE_GAME_WAS_CLOSED_DURING_A_FIGHT")
                          : LSTR("BATTLE.THE_FIGHT_CAN_BE_BEGUN_AGAIN")),
            {.constant = 4});
}

// The order of the cases matters: gmMode comes first and sends nothing, replays and watched fights
// come next, then modes with a skip action, and what is left is an ordinary or a practice fight.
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
    // A mode with a skip action has to bring an onEnd, as it is called here untested. The server
    // is told from here only if the player left.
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
  mode.aftermath->ended(exit);
  // A practice fight that ran out of time was already shown by timedOut, and one that was quit
  // shows nothing, so two results remain for the branches below.
  if (!mode.practice) {
    tellServer(scene, exit);
  } else if (exit.result == battle::resultVictory) {
    showVictory(scene, bookVictory(exit));
  } else if (exit.result == battle::resultDefeat) {
    doFailed(scene, exit, LoseType::fail, 0);
  }
}

}  // namespace qv::ui
