/*
 * Sends the current language to the server and handles the answer. load() installs a hook that
 * reports the language if the state asks for it, and a listener that stores the language once the
 * server has accepted it.
 */
#include "screens/settings/languagereport.h"

#include <utility>

#include "core/language.h"
#include "core/localstring.h"
#include "event/event.h"
#include "net/networkhooks.h"
#include "net/request.h"
#include "view/app.h"

namespace qv::ui {

void sendLanguage() {
  auto message = upmsg("system_setting");
  message["_change"]["key"] = "language";
  message["_change"]["value"] = currentLanguage();
  send(std::move(message), "system_setting");
}

namespace languagereport {

void load() {
  networkHooks().checkLanguageUpdate = [] {
    if (languageState().sendLanguageToServer) sendLanguage();
  };
  ListenEvent("SystemSettingReply", [](const EventArguments& arguments) {
    const Message* reply = arguments.object.as<Message>();
    if (!reply || (*reply)["_change"]["_result"].text() != "success") return;
    saveCurrentLanguage();
    // The exchange clears the flag before the restart, so one change begins the game anew only
    // once.
    if (std::exchange(languageState().needRestart, false)) OnRestartGame()();
  });
}

}  // namespace languagereport

}  // namespace qv::ui
