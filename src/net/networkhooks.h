#pragma once

#include <functional>
#include <string>

#include "core/message.h"

namespace qv {

// What the connection needs shown, and the few services of higher rooms that replies call for. The UI fills
// this in when it loads; until then every call only leaves a line in the log.
//
// The waiting overlay is not a hook: the UI looks at `waiting()` once a frame and shows it over the running
// scene while `running`, `visible` and an `elapsed` of more than 1 s come together. It takes every touch at
// priority -240 and lies at z 600.
struct NetworkHooks {
  // Toast "NETWORK.SENDING_FAILED_PLEASE_CHECK_THE_NETWORK_SETTING".
  std::function<void()> showSendingFailed;
  // A request got no reply: the network-error panel, whose button calls `retry`.
  std::function<void(std::function<void()> retry)> showNetworkError;
  // It went unanswered again: the host's server-update message, whose button calls `retry`.
  std::function<void(std::function<void()> retry)> showServerUpdate;
  // And too often: a new platform-logo scene replaces the current one.
  std::function<void()> returnToLogo;
  // The server closed the connection with a code: 3 reload, 4 gray server, 5 player data error, 6 server
  // full, any other kicked out. 3 and the others restart the application, 4 to 6 lead to a new server-login
  // scene.
  std::function<void(int code)> showServerError;

  // A refused request: alert with this text. With `quits` its button "NETWORK.QUIT" exits the application.
  std::function<void(const std::string& text, bool quits)> showErrorInfo;
  // popSuperLinkAlertDialog.
  std::function<void(const std::string& text, const std::string& address)> showSuperLink;
  // Alert "network.1.10.1.001", whose button "NETWORK.QUIT" exits the application.
  std::function<void()> showBattleCheckFailed;
  // Toast with the text of this key.
  std::function<void(const std::string& textKey)> showToast;
  // Alert with the text of this key.
  std::function<void(const std::string& textKey)> showAlert;

  std::function<void()> restartApplication;
  // After a login: sends the client's language when the start-up check asked for it.
  std::function<void()> checkLanguageUpdate;
  // `updateServerList` of the server-switch window, with the `change_server_reply`.
  std::function<void(const Message& reply)> updateServerList;
  // The text log of the last battle, compressed; "" without one.
  std::function<std::string()> battleLog;
  // Starts the guidance step of that key; "unlockSpecialShop" for one.
  std::function<void(const std::string& key)> teach;
};
NetworkHooks& networkHooks();

}  // namespace qv
