/*
 * Runs the sign-in screen, from getting the server list to entering the game. The list comes from
 * a stored string or, when that gives no servers, is fetched repeatedly; pick then writes the
 * chosen server to gameServer. enterGame needs both a server and a login. If the login is missing,
 * it starts one and leaves wantsToEnter set, and refreshAccount enters the game once the login is
 * there. serverlogin::load has to run before the screen is entered, because entering fires SDKInit
 * and load holds the listener that starts the SDK's login.
 */
#include "screens/login/serverlogin.h"

#include <cstdlib>

#include "core/localstring.h"
#include "core/memory.h"
#include "core/text.h"
#include "host/device.h"
#include "host/preferences.h"
#include "host/settings.h"
#include "host/signin.h"
#include "host/updater.h"
#include "net/connection.h"
#include "net/request.h"
#include "player/player.h"
#include "screens/login/accountwindow.h"
#include "screens/login/logo.h"
#include "ui/back.h"
#include "ui/dialog.h"
#include "ui/layout/readnode.h"
#include "ui/toast.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

constexpr double listRetryTime = 1;
constexpr double listPatience = 5;
// The server knows who is asking only when it has answered the login.
constexpr int placeholderUserId = 1;

// Once for each start of the client, whoever signs in.
struct Announcement {
  bool started = false;
};

// Null while some other scene is current, so callers have to check.
std::shared_ptr<ServerLogin> currentServerLogin() {
  return std::dynamic_pointer_cast<ServerLogin>(getCurrentScene());
}

// The messages are enciphered with a key that client and server have agreed on.
std::string sessionId() {
  return host::setting("session_id").value_or("0");
}

void onSDKLogin(const EventArguments& success) {
  host::Platform& platform = host::getPlatform();
  // An event without its first argument starts a login and sets no ids.
  if (!success[0].present()) {
    platform.login();
    return;
  }
  setDeviceId(host::KorvaxGetDeviceID());
  setUserid(std::atoll(platform.loginUin().c_str()));
  host::KorvaxRefreshServerInfo(1, "korvax", platform.loginUin(), 1);
}

void onSDKLoginRsp(const EventArguments& result) {
  if (result[0] == "fail") {
    showAlertDialog({.text = T(LSTR("SERVERLOGIN.LOGIN_FAILED_PLEASE_TRY_AGAIN")),
                     .buttonText = T(LSTR("ERRORNET.RETRY")),
                     .handler = [] { host::KorvaxSDKLogin(); }});
  } else if (result[0] == "success") {
    // Clears all scenes and not just the top one, since this listener also stays during play, when
    // others may be open. Results other than fail and success are ignored.
    replaceAllScenes(std::make_shared<Logo>());
  }
}

void onDebugLogin() {
  setCryptKey(sessionId());
  if (!host::getPlatform().getLogined()) host::getPlatform().login();
}

// The device id that the game server sees stays the same although the device may report another one later.
std::string gameDeviceId() {
  std::string id = host::preferences().text("gameDeviceID");
  if (id.empty()) {
    id = host::KorvaxGetDeviceID();
    host::preferences().setText("gameDeviceID", id);
  }
  return id;
}

void identifyAs(const std::string& user) {
  setPuid(user);
  setUserid(placeholderUserId);
  setSessionKey(host::getPlatform().loginToken());
  setCryptKey(sessionId());
  // On Windows the device id follows the user, so that each user counts as a separate device: user
  // 42 becomes win32_42. Elsewhere all users of a device share the stored id.
  if (host::GetPlatformOS() == PlatformCode::PLATFORM_WIN32) {
    setDeviceId("win32_" + user);
    host::preferences().setText("lastloginname", user);
    host::preferences().flush();
  } else {
    setDeviceId(gameDeviceId());
  }
}

}  // namespace

// The panels come first because the callbacks of the account screen use both containers.
// doInitServer comes after the list has been read, since an empty list makes it start waiting.
ServerLogin::ServerLogin() : BaseScene("serverlogin", {.place = StackPlace::first}), entrance(*this) {
  createPanels();
  createAccountScreen();
  registerButtons();
  registerOnEnterHandler("serverlogin", [] { FireEvent("SDKInit"); });
  loadSoundSwitch();
  if (getSoundSwitch()) playMusic(music("map"));
  ParsedServers parsed = parseServerString(host::SeverConsts::getServerString());
  // This copy must be taken before the next line moves the list away. Only a list marked as whole
  // reaches the shared data.
  servers = parsed.list;
  if (parsed.whole) serverListData() = std::move(parsed.list);
  doInitServer();
  registerUpdateHandler("account", [this](double) { refreshAccount(); });
  // Drops a listener left by an earlier sign-in screen. The new one closes itself when it runs, so
  // the event works once for each screen.
  CloseEvent("DebugLogin");
  ListenEvent("DebugLogin", [] {
    CloseEvent("DebugLogin");
    onDebugLogin();
  });
}

void ServerLogin::createPanels() {
  enterContainer = editorui(nodeList("login", "enterpanel"), ui, make<Layer>());
  selectServerContainer = editorui(nodeList("login", "serverpanel"), ui, make<Layer>());
  mainLayer->addChild(enterContainer);
  mainLayer->addChild(selectServerContainer);
  showPanel(true);
}

void ServerLogin::createAccountScreen() {
  AccountHost host;
  host.showEnter = [this](bool visible) {
    // Hiding the controls withdraws a pending wish to enter, so that a later sign-in does not lead
    // straight into the game.
    if (!visible) wantsToEnter = false;
    enterContainer->setVisible(visible);
    selectServerContainer->setVisible(false);
  };
  // Who signs in as at every start need not be told.
  host.SetLogined = [this](const std::string& text) {
    if (!enterContainer->visible()) showToast(text, Point{400, 300});
  };
  newbie = std::make_shared<Newbie>(host);
  mainLayer->addChild(newbie->container, 1);
}

std::shared_ptr<Newbie> ServerLogin::currentNewbie() {
  const auto scene = currentServerLogin();
  return scene ? scene->newbie : nullptr;
}

// Shows exactly one of the two panels, whereas showEnter(false) hides both.
void ServerLogin::showPanel(bool enter) {
  enterContainer->setVisible(enter);
  selectServerContainer->setVisible(!enter);
}

void ServerLogin::registerButtons() {
  const auto add = [this](const char* name, void (ServerLogin::*action)(), bool whenReady) {
    onTap(name, [this, action] { (this->*action)(); },
          {.extraCheckHandler = [this, whenReady](Point) { return ready() || !whenReady; }});
  };
  // This button takes touches even before the screen is ready, and enterGame makes the check
  // itself.
  add("entergame", &ServerLogin::enterGame, false);
  add("selectserver", &ServerLogin::selectServer, true);
  add("selectusername", &ServerLogin::selectUsername, true);
  add("selectlastserve", &ServerLogin::selectLastServer, true);
  markWayOut(ui["selectlastserve"]);
}

// Servers

void ServerLogin::doInitServer() {
  // Closing the old timers first lets this be called again, from the poll or from the reconnect
  // button, without a second set running beside the first.
  endWait();
  if (servers.empty()) {
    waitForServers();
    return;
  }
  showServers();
  // Only the name is settled here; gameServer stays as it is until pick.
  serverName = chooseServer(servers, host::preferences().text("lastservername"),
                            host::SeverConsts::getSeverDefaultID());
  setString(ui.get<Label>("servername"), serverName);
  setString(ui.get<Label>("lastservername"), serverName);
}

// Asks for the file every second and shows an alert after five. Both timers share waitScope, so
// endWait stops them together. The alert does not stop the poll, and a list that arrives behind it
// is still taken.
void ServerLogin::waitForServers() {
  loadBegin();
  ListenTimer(
      Timer::Always(listRetryTime),
      [this] {
        const std::string text = host::KorvaxFileFromPatchServer("serverlist.txt");
        if (text.empty()) return;
        servers = parseServerFile(text);
        if (!servers.empty()) doInitServer();
      },
      waitScope);
  ListenTimer(
      Timer::Once(listPatience),
      [this] {
        showAlertDialog({.text = T(LSTR("SERVERLOGIN.FAILED_TO_CONNECT_TO_SERVER")),
                         .buttonText = T(LSTR("SERVERLOGIN.RECONNECT")),
                         .handler = lifetime.guard([this] { doInitServer(); })});
      },
      waitScope);
}

void ServerLogin::endWait() {
  CloseScope(waitScope);
  loadEnd();
}

void ServerLogin::showServers() {
  constexpr Rect area{200, 20, 400, 200};
  // The rows and their hooks are made once; later calls only refill them.
  if (!rows) {
    DragListInfo info{.cliprect = area, .noshade = true};
    info.hooks.doPressIn = [this](Point point) {
      // While the panel is hidden a press counts as row 0, so it cannot pick a server.
      const int row = selectServerContainer->visible() ? rows->rowAt(point) : 0;
      rows->light(row);
      return row;
    };
    info.hooks.cancelPressIn = info.hooks.cancelClickIn = [this](Point, int) { rows->light(0); };
    info.hooks.doClickIn = [this](Point point, int row) {
      // A click counts only when it ends on the row where it began. Row 3 is rowNames[2].
      if (rows->rowAt(point) == row) refreshCurrentServerInfo(rowNames.at(row - 1));
    };
    rows = std::make_unique<ServerRows>(selectServerContainer, info);
  }
  rows->clear();
  rowNames.clear();
  for (const ServerRecord& server : servers) {
    // Nameless servers get neither a row nor an entry in rowNames, which keeps the two in step;
    // servers itself may have more entries.
    if (server.name.empty()) continue;
    const ServerState& state = serverState(server.state);
    // A server's own colour goes before that of its state.
    Color3 color = server.color ? toColor3(*server.color) : state.color;
    rows->addRow({{server.name, 16, 0, 250}, {T(LSTR(state.textKey)), area.width - 16, 1}}, color);
    rowNames.push_back(server.name);
  }
}

void ServerLogin::refreshCurrentServerInfo(const std::string& name) {
  if (auto scene = currentServerLogin()) scene->pick(name);
}

void ServerLogin::pick(const std::string& name) {
  const ServerRecord* server = findServer(servers, name);
  // An unknown name changes nothing, so gameServer keeps its earlier value.
  if (!server) return;
  gameServer() = {server->ip, server->port.value_or(0), server->id};
  serverName = server->name;
  setString(ui.get<Label>("servername"), serverName);
  showPanel(true);
}

// Buttons

void ServerLogin::selectServer() {
  if (!ready()) return;
  showPanel(false);
  const ServerRecord* server = findServer(servers, serverName);
  if (!server) return;
  setString(ui.get<Label>("lastservername"), server->name);
  setString(ui.get<Label>("lastserverstate"), T(LSTR(serverState(server->state).textKey)));
}

void ServerLogin::selectLastServer() {
  // Picks the server that is already current, which leads back to the enter panel.
  pick(serverName);
}

void ServerLogin::selectUsername() {
  host::getPlatform().switchUsers();
}

void ServerLogin::enterGame() {
  if (!ready()) return;
  pick(serverName);
  // Stops here for a server without an address, before anything is saved.
  if (gameServer().ip.empty()) return;
  host::preferences().setText("lastservername", serverName);
  host::preferences().flush();
  host::Platform& platform = host::getPlatform();
  const std::string user = platform.loginUin();
  if (!platform.getLogined() || user.empty()) {
    // Set before login(), so that if the call opens a panel that hides the enter controls,
    // showEnter can still withdraw the wish.
    wantsToEnter = true;
    platform.login();
    return;
  }
  identifyAs(user);
  replaceScene(std::make_shared<Logo>());
}

void ServerLogin::refreshAccount() {
  const host::Platform& platform = host::getPlatform();
  setString(ui.get<Label>("username"), Newbie::accountName());
  // The login is tested first, so the wish is not used up while nobody is signed in. The exchange
  // clears it before enterGame runs, which may set it again when the user id is empty.
  if (platform.getLogined() && std::exchange(wantsToEnter, false)) return enterGame();
  // Here too the flag is set only after a login. It lives in duringGame and not in the screen, so
  // a new sign-in screen does not call startDown again.
  if (!platform.getLogined() || std::exchange(duringGame<Announcement>().started, true)) return;
  ListenTimer(Timer::Once(0.5), [] { host::startDown(); });
}

namespace serverlogin {

void load() {
  host::getPlatform().forget();
  // The platform's callbacks look the screen up at each call, since they outlast any one screen.
  // Without a sign-in screen this one does nothing.
  host::getPlatform().accountService = [] {
    if (const auto newbie = ServerLogin::currentNewbie()) newbie->signIn();
  };
  // Opens the login panel only on the sign-in screen and while nobody is signed in; in all other
  // cases the account window opens.
  host::getPlatform().accountWindow = [] {
    const auto newbie = ServerLogin::currentNewbie();
    if (newbie && !host::getPlatform().getLogined()) return newbie->openLogin();
    openWindow<AccountWindow>();
  };
  ListenEvent("SDKInit", [] {
    host::KorvaxSDKLogin();
    host::KorvaxEnableSDKUI(0);
  });
  // These stay while the player plays: a sign-in may be renewed.
  ListenEvent("SDKLogin", onSDKLogin);
  ListenEvent("SDKLoginRsp", onSDKLoginRsp);
  // From phones alone.
  ListenEvent("GoogleConnectResponse",
              [](const EventArguments& answer) { host::getPlatform().isGoogleLinked = answer[0] == "true"; });
}

}  // namespace serverlogin

}  // namespace qv::ui
