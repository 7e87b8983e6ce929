/*
 * Fills the hooks through which the network code reaches the player, so that the connection needs
 * to know nothing of dialogs, toasts or screens. load() must run before the hooks are used. Most
 * of them open a dialog whose button decides how things go on: try again, choose a server, restart
 * or quit. The waiting overlay is driven apart from them, by a game update handler.
 */
#include "screens/login/networkscreens.h"

#include <memory>

#include "battle/engine.h"
#include "core/localstring.h"
#include "core/text.h"
#include "host/application.h"
#include "host/codecs.h"
#include "host/signin.h"
#include "net/networkhooks.h"
#include "screens/battle/battlescene.h"
#include "screens/login/errornet.h"
#include "screens/login/selectserverwin.h"
#include "screens/login/serverlogin.h"
#include "screens/login/waitingoverlay.h"
#include "ui/dialog.h"
#include "ui/guide.h"
#include "ui/toast.h"

namespace qv::ui::networkscreens {

namespace {

void goToServerLogin() {
  replaceAllScenes(std::make_shared<ServerLogin>());
}

// The server does not know the player, or no longer takes the proof for it.
void signInAgain() {
  // The stored sign-in is forgotten before ServerLogin is built, so that the new screen does not
  // start from the rejected one.
  host::getPlatform().forget();
  goToServerLogin();
}

// The server closed the connection and said why.
void showServerError(int code) {
  struct Reason {
    int code;
    const char* text;
    const char* button;
    void (*action)();
  };
  constexpr const char* choose = "SERVERLOGIN.SELECT.SERVER.OK";
  static const Reason reasons[] = {
      {3, "RELOAD.NOTICE", "RELOAD.BUTTON", host::KorvaxRestartApplication},
      {4, "@ServerInGray", choose, goToServerLogin},
      {5, "@LOGIN_PLAYER_DATA_ERROR", choose, signInAgain},
      {6, "@ServerIsFull", choose, goToServerLogin},
  };
  // The fallback for codes that are not in the table: code 4 is found there and leads to the
  // choice of servers, while code 9 keeps this notice and restarts the application.
  Reason reason{code, "KICKOUT.NOTICE", "ERRORNET.RETRY", host::KorvaxRestartApplication};
  for (const Reason& known : reasons) {
    if (known.code == code) reason = known;
  }
  showAlertDialog(
      {.text = T(LSTR(reason.text)), .buttonText = T(LSTR(reason.button)), .handler = reason.action});
}

// Only with quits does the button end the program; otherwise the alert keeps its default button
// and simply closes.
void showErrorInfo(const std::string& text, bool quits) {
  AlertInfo alert{.text = text};
  if (quits) {
    alert.buttonText = T(LSTR("NETWORK.QUIT"));
    alert.handler = host::KorvaxExit;
  }
  showAlertDialog(alert);
}

// The log of the player's last battle. Once he fights or watches another, nothing is left of it.
std::string packedBattleLog() {
  const battle::BattleEngine& fight = *clientEngine();
  const bool isHis = fight.stage_ended && fight.mode != battle::BattleMode::Replay;
  // Empty while a battle is still running, after a replay, and when nothing was logged; only a
  // finished battle of the player is packed.
  return isHis && !fight.battleLog.empty() ? host::quickLz(fight.battleLog) : "";
}

}  // namespace

void load() {
  NetworkHooks& hooks = networkHooks();
  hooks.showSendingFailed = [] {
    showToast(T(LSTR("NETWORK.SENDING_FAILED_PLEASE_CHECK_THE_NETWORK_SETTING")));
  };
  // The retry function travels with the hook, and errornet keeps the latest one if its panel is
  // already up.
  hooks.showNetworkError = errorNet::showError;
  hooks.showServerUpdate = [](const std::function<void()>& retry) {
    showAlertDialog({.text = T(LSTR("@ServerInUpdate")),
                     .buttonText = T(LSTR("SERVERLOGIN.SELECT.SERVER.OK")),
                     .handler = retry});
  };
  hooks.returnToLogo = [] { OnRestartGame()(); };
  hooks.showServerError = showServerError;
  hooks.showErrorInfo = showErrorInfo;
  hooks.showBattleCheckFailed = [] { showErrorInfo(T(LSTR("network.1.10.1.001")), true); };
  hooks.showToast = [](const std::string& textKey) { showToast(T(LSTR(textKey))); };
  hooks.showAlert = [](const std::string& textKey) { showAlertDialog({.text = T(LSTR(textKey))}); };
  hooks.restartApplication = host::KorvaxRestartApplication;
  hooks.updateServerList = SelectServerWin::updateServerList;
  hooks.battleLog = packedBattleLog;
  hooks.teach = [](const std::string& key) { teach(key); };

  auto overlay = std::make_shared<WaitingOverlay>();
  // The handler's copy of the pointer keeps the overlay alive after load() has returned.
  registerGameUpdateHandler("waitingOverlay", [overlay](double dt) { overlay->update(dt); });
}

}  // namespace qv::ui::networkscreens
