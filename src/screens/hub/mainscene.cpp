/*
 * Sets up the hub and does the work due whenever it is entered or left. The constructor wires up
 * taps, dragging and the clock. Entering is split in two: onEnterwork opens a scope for event
 * listeners, and onMainLayerEnter brings lessons, titles and marks up to date with the player.
 * onExitwork closes the scope, so those listeners answer only in between.
 */
#include "screens/hub/mainscene.h"

#include "core/localstring.h"
#include "core/text.h"
#include "host/application.h"
#include "host/device.h"
#include "host/preferences.h"
#include "host/signin.h"
#include "net/request.h"
#include "player/account.h"
#include "player/session.h"
#include "screens/battle/battleexit.h"
#include "ui/dialog.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

// The stack of screens knows the hub by this name.
constexpr const char* identityOfHub = "main";

void reportPlayer() {
  host::KorvaxUpdateSvr({.serverId = std::atoi(session().server.c_str()),
                         .playerName = getName(player),
                         .userId = std::to_string(getUserid()),
                         .level = player.getLevel(),
                         .vipLevel = player.vipLevel(),
                         .gold = player.money(),
                         .diamonds = player.rmb()});
}

}  // namespace

std::shared_ptr<MainScene> createMainScene(const MainAddition& addition) {
  host::setIsInLoading(false);
  reportPlayer();
  return std::make_shared<MainScene>(addition);
}

// The map is declared before the buildings, which keep a reference to it and need its layers.
MainScene::MainScene(const MainAddition& addition)
    : Framework(identityOfHub, {.screen = {.place = StackPlace::hub}, .isHub = true}),
      from5v5(addition.from5v5),
      map(mainLayer),
      buildings(*this, map, [this](const std::string& key) { clickBuilding(key); }) {
  mainLayer->setNodeEventHandler(lifetime.guard([this](engine::NodeEvent event) {
    if (event == engine::NodeEvent::Enter) onMainLayerEnter();
  }));
  btRegisterHandler({.key = "drag_map"}, [this](const Touch& touch, bool pressed) {
    // A beginning touch always reaches the map, since it stops the glide and starts the drag;
    // later phases do so only while pressed is set.
    if (touch.phase == TouchPhase::Began || pressed) map.touch(touch);
    return true;
  });
  registerUpdateHandler("main_count", [this](double dt) { map.tick(dt); });
  registerUpdateHandler("commonRefresh", [this](double dt) { commonRefresh(dt); });
  // Otherwise the map stays where its own constructor has put it.
  if (!checkFirstInMain()) map.leaveRoomForMenu();
  registerOnEnterHandler("onEnterwork", [this] { onEnterwork(); });
  registerOnExitHandler("onExitwork", [this] { onExitwork(); });
}

void MainScene::onEnterwork() {
  // Has to come first, because every listener below is tied to this scope.
  enteredScope.emplace();
  if (host::device().KorvaxSDKType == 1) host::KorvaxEnableSDKUI(1);
  // If the opening story has been seen the lesson starts now, otherwise when the story ends.
  // Coming through here again does no harm, as createTavernTeach acts only once.
  if (host::preferences().flag("OpeningMain")) createTavernTeach();
  ListenEvent(
      "StoryEnd",
      [this](const EventArguments& story) {
        if (story[0].text() == "OpeningMain") createTavernTeach();
      },
      *enteredScope);
  // Fights that began since the sign-in have their end, or will have.
  if (!std::exchange(hasEntered, true)) tellOfBrokenFight();
  FireEvent("EnterMainUI");
  ListenEvent(
      "SDKLogin",
      [this](const EventArguments& success) {
        if (success[0].number() > 0) showRestartAlert("MAIN.LOGIN_SUCCESSFULLY_PLEASE_RESTART_THE_GAME");
      },
      *enteredScope);
  ListenEvent(
      "SDKLogOut", [this] { showRestartAlert("MAIN.LOGOUT_SUCCESSFULLY_PLEASE_RESTART_THE_GAME"); },
      *enteredScope);
  ListenEvent(
      "PvpNotifyData", [this] { pvpNotifyChange(); }, *enteredScope);
  ListenEvent(
      "receiveMail", [this] { refreshMailbox(); }, *enteredScope);
  ListenEvent(
      "mailboxClosed", [this] { refreshMailbox(); }, *enteredScope);
}

// Dropping the scope ends all listeners of onEnterwork; the next entering makes them anew.
void MainScene::onExitwork() {
  host::KorvaxEnableSDKUI(0);
  enteredScope.reset();
}

void MainScene::showRestartAlert(const char* textKey) {
  // Confirming closes the game, and the player has to start it again.
  showAlertDialog({.text = T(LSTR(textKey)), .buttonText = T(LSTR("CHATCONFIG.CONFIRM")), .handler = [] {
                     host::KorvaxExit();
                   }});
}

void MainScene::onMainLayerEnter() {
  playMusic(music("map"));
  teachOpenModule();
  refreshButtons();
  refreshTavernTag();
  pvpNotifyChange();
  isPushScene = false;
  endTavernTeach();
  // Lessons may move the map, and the later one wins: this one puts it back to its start at once,
  // ending a glide begun by teachOpenModule.
  teachCampaign();
  doTeachTavernEnch();
  map.restartClock();
}

}  // namespace qv::ui
