/*
 * Runs the account panels: checks what is typed, sends the sign-in, registration and password
 * messages, and acts on the replies. Messages go out through the AccountClient in Shared, which
 * load() drives from a game update handler, and replies come back to dispatch(). A successful
 * sign-in passes through onSignedIn() and jumpToGame(), which store the account and return control
 * to the host; a failed one brings a panel back. The client and the account outlive a single
 * Newbie, while sentName and requestPanel remember what the latest request was about.
 */
#include "screens/login/newbie.h"

#include <random>

#include "core/localstring.h"
#include "core/memory.h"
#include "core/text.h"
#include "engine/action.h"
#include "event/event.h"
#include "host/application.h"
#include "host/device.h"
#include "host/log.h"
#include "host/preferences.h"
#include "host/settings.h"
#include "host/signin.h"
#include "host/store.h"
#include "net/accountclient.h"
#include "net/accountrules.h"
#include "screens/login/accountreplies.h"
#include "screens/login/waitingoverlay.h"
#include "screens/settings/inputbox.h"
#include "ui/back.h"
#include "ui/dialog.h"
#include "ui/layout/readnode.h"
#include "ui/toast.h"
#include "view/app.h"

namespace qv::ui {

namespace {

constexpr int newbieTouchPriority = -130;
constexpr int longestInput = 60;
constexpr double fadeTime = 0.2;
constexpr double overlayPatience = 0.5;
constexpr const char* panels[] = {"newbiebg", "registerpanel", "forgetpass", "updatepass"};
// The name under which this device plays as a guest.
constexpr const char* guestName = "platform_user";

// The guest name stored by the last successful guest sign-in, or "player" on a device that has
// none.
std::string lastGuest() {
  const std::string name = host::preferences().text(guestName);
  return name.empty() ? "player" : name;
}

// One client and one account for the whole game: the update handler of load() and the static
// account() use them without a Newbie at hand.
struct Shared {
  AccountClient client;
  AccountState state;
};
Shared& shared() {
  return duringGame<Shared>();
}

struct InputBox {
  int number;
  const char* background;
  const char* placeholder;
  bool isPassword;
  const char* confirmedBy;
};
// The numbers are the keys under which typed() and boxes find an input, so they must stay in step
// with the request methods. Boxes 7 to 9 have names beginning with "forgetpass" but belong to the
// password change, as their confirming button shows.
constexpr InputBox inputBoxes[] = {
    {1, "newbiebg_img_username_bg", "newbie.1.10.1.024", false, "newbiebg_btn_login"},
    {2, "newbiebg_img_password_bg", "newbie.1.10.1.025", true, "newbiebg_btn_login"},
    {3, "registerpanel_img_username_bg", "newbie.1.10.1.026", false, "registerpanel_btn_register"},
    {4, "registerpanel_img_password_bg", "newbie.1.10.1.027", true, "registerpanel_btn_register"},
    {5, "registerpanel_img_password_bg1", "newbie.1.10.1.028", true, "registerpanel_btn_register"},
    {6, "forgetpass_imgoldpass_2", "newbie.1.10.1.029", false, "forgetpass_btn_resetpass"},
    {7, "forgetpass_imgoldpass", "newbie.1.10.1.030", true, "updatepass_btn_changepass"},
    {8, "forgetpass_imgnewpass", "newbie.1.10.1.027", true, "updatepass_btn_changepass"},
    {9, "forgetpass_imgnewpass1", "newbie.1.10.1.028", true, "updatepass_btn_changepass"},
};

}  // namespace

const AccountState& Newbie::account() {
  return shared().state;
}

std::string Newbie::accountName() {
  const host::Platform& platform = host::getPlatform();
  // Three cases: "" while nobody is signed in, the translated word for a guest when there is no
  // nickname, and otherwise the nickname.
  if (!platform.getLogined()) return "";
  return platform.nickName().empty() ? T(LSTR("ACCOUNT.GUEST")) : platform.nickName();
}

Newbie::Newbie(AccountHost wanted) : container(make<Layer>()), host(std::move(wanted)) {
  editorui(nodeList("account", "newbie"), ui, container);
  hidePanels();
  createInputs();
  registerButtons();
  container->setTouchHandler(btGetMainTouchHandler(), newbieTouchPriority, true);
  // The container takes touches only while a panel is open; show() and doBackToServerLogin()
  // switch this on and off.
  container->setTouchEnabled(false);
  AccountClient& client = shared().client;
  // The client lives longer than this object, so its callbacks are guarded by lifetime and do not
  // reach a Newbie that is gone. Another Newbie simply puts its own callbacks in their place.
  client.dispatch = lifetime.guard([this](const Message& reply) { dispatch(reply); });
  client.unreadable = lifetime.guard([this] { showRequestPanel(); });
  client.timedOut = lifetime.guard([this] {
    showRequestPanel();
    FireEvent("SendMsgFail");
  });
  client.sendingFailed = lifetime.guard([this] {
    showRequestPanel();
    showToast(T(LSTR("NETWORK.SENDING_FAILED_PLEASE_CHECK_THE_NETWORK_SETTING")));
  });
}

void Newbie::createInputs() {
  for (const InputBox& input : inputBoxes) {
    auto box = addInputBox(*this, ui, input.background, longestInput, input.confirmedBy);
    box->setPlaceHolder(T(LSTR(input.placeholder)));
    box->setPassword(input.isPassword);
    // Every input that is not a password is an email address here.
    box->setEmailMode(!input.isPassword);
    boxes[input.number] = box;
  }
}

void Newbie::registerButtons() {
  const auto add = [this](const std::string& name, void (Newbie::*action)()) {
    onTap(name, [this, action] { (this->*action)(); }, {.mcpMode = true});
  };
  add("newbiebg_btn_register", &Newbie::doGoRegister);
  add("newbiebg_btn_login", &Newbie::doLogin);
  add("registerpanel_btn_back_reg", &Newbie::doBackToLogin);
  add("registerpanel_btn_register", &Newbie::doRegister);
  add("forgetpass_btn_back_login", &Newbie::openLogin);
  add("forgetpass_btn_resetpass", &Newbie::doResetPassword);
  add("updatepass_btn_changepass", &Newbie::doChangePassword);
  add("updatepass_btn_back_login", &Newbie::doBackToServerLogin);
  add("newbiebg_btn_close", &Newbie::doBackToServerLogin);
  add("newbiebg_labGuest", &Newbie::playAsGuest);
  onTap("newbiebg_labForgetPass", [this] { show("forgetpass"); }, {.mcpMode = true});
  for (const char* name : {"newbiebg_btn_close", "registerpanel_btn_back_reg", "forgetpass_btn_back_login",
                           "updatepass_btn_back_login"}) {
    markWayOut(ui[name]);
  }
}

// Panels

void Newbie::show(const std::string& panel) {
  // Hiding all panels first leaves exactly one open, whichever was shown before.
  hidePanels();
  host.showEnter(false);
  container->setTouchEnabled(true);
  ui[panel]->setVisible(true);
  ui[panel]->setOpacity(0);
  ui[panel]->run(engine::fadeIn(fadeTime));
}

void Newbie::hidePanels() {
  for (const char* panel : panels) ui[panel]->setVisible(false);
}

void Newbie::showRequestPanel() {
  // Empty when no panel belongs to the request, as after doBackToServerLogin(); a failure then
  // opens nothing over the host's screen.
  if (!requestPanel.empty()) show(requestPanel);
}

void Newbie::openLogin() {
  // A guest who is already signed in has no use for the guest entry, so it is hidden for him.
  const bool isGuest = host::getPlatform().getLogined() && account().username.empty();
  ui["newbiebg_labGuest"]->setVisible(!isGuest);
  isBinding = false;
  show("newbiebg");
}

void Newbie::openBinding() {
  // Registration and binding share one panel. This flag decides whether doRegister() sends the
  // current account along and where the back button leads.
  isBinding = true;
  show("registerpanel");
}

void Newbie::openPasswordChange() {
  // Passwords from an earlier visit must not stand in the boxes when the panel opens again.
  for (int box : {7, 8, 9}) boxes[box]->setString("");
  show("updatepass");
}

void Newbie::doGoRegister() {
  isBinding = false;
  show("registerpanel");
}

void Newbie::doBackToLogin() {
  // Binding is entered from outside the login panel, so going back leaves the panels altogether; a
  // plain registration returns to the login.
  isBinding ? doBackToServerLogin() : openLogin();
}

void Newbie::doBackToServerLogin() {
  hidePanels();
  requestPanel.clear();
  container->setTouchEnabled(false);
  host.showEnter(true);
}

void Newbie::hideErrors(std::initializer_list<const char*> labels) {
  for (const char* label : labels) ui[label]->setVisible(false);
}

void Newbie::showError(const char* label, const char* textKey) {
  setString(ui.get<Label>(label), T(LSTR(textKey)));
  ui[label]->setVisible(true);
}

// Requests

void Newbie::request(const Message& message, const std::string& type, const std::string& panel, bool hides) {
  // When the client does not take the message, the panel stays as it is and requestPanel still
  // names the one of the earlier request.
  if (!shared().client.send(message, type)) return;
  requestPanel = panel;
  if (hides) hidePanels();
}

void Newbie::signIn() {
  if (shared().client.isBusy()) return;
  // A "user" setting goes before everything else and signs in as that guest. Without it a complete
  // stored account is used, and only then the last guest name.
  const auto wanted = host::setting("user");
  if (!wanted && account().isComplete()) return autoLogin();
  doGuest(wanted.value_or(lastGuest()));
}

void Newbie::autoLogin() {
  // The stored uin and token stand for the typed address and password, which are sent empty.
  Message login("loginup", "login");
  login["email"] = "";
  login["passwd"] = "";
  login["uin"] = account().uin;
  login["token"] = account().token;
  // The reply is not asked for the username: onSignedIn() takes it from sentName, so each sign-in
  // must set it before the request.
  sentName = account().username;
  boxes[1]->setString(account().username);
  request(login, "login", "newbiebg", true);
}

void Newbie::doGuest(const std::string& name) {
  Message guest("loginup", "guest");
  guest["name"] = name;
  guest["secret"] = guestSecret();
  sentName = name;
  // Keeps the panel that is already set, so a failed guest sign-in returns to where it was
  // started; at the start of the game there is none.
  request(guest, "guest", requestPanel, true);
}

void Newbie::playAsGuest() {
  if (shared().client.isBusy()) return;
  // Set before doGuest(), which passes requestPanel on unchanged; a timeout then brings the login
  // panel back.
  requestPanel = "newbiebg";
  doGuest(host::setting("user").value_or(lastGuest()));
}

void Newbie::doLogin() {
  // Errors of the last attempt are cleared first, then the checks stop at the first that fails, so
  // one message shows at a time.
  hideErrors({"newbiebg_lab_username_error", "newbiebg_lab_password_error"});
  const std::string email = typed(1), password = typed(2);
  if (email.empty()) return showError("newbiebg_lab_username_error", "newbie.1.10.1.017");
  if (!isRightEmail(email)) return showError("newbiebg_lab_username_error", "newbie.1.10.1.018");
  if (password.empty()) return showError("newbiebg_lab_password_error", "newbie.1.10.1.019");
  Message login("loginup", "login");
  login["email"] = email;
  login["passwd"] = password;
  login["device"] = deviceSecret();
  login["uin"] = 0;
  sentName = email;
  request(login, "login", "newbiebg", true);
}

void Newbie::doRegister() {
  hideErrors({"registerpanel_lab_username_error", "registerpanel_lab_password_error",
              "registerpanel_lab_password_error1"});
  const std::string email = typed(3), password = typed(4);
  if (email.empty()) return showError("registerpanel_lab_username_error", "newbie.1.10.1.017");
  // A new address is held to canGetMail(), whereas signing in and resetting use isRightEmail().
  if (!canGetMail(email)) return showError("registerpanel_lab_username_error", "newbie.1.10.1.018");
  if (password.size() < shortestPassword)
    return showError("registerpanel_lab_password_error", "newbie.1.10.1.022");
  if (password != typed(5)) return showError("registerpanel_lab_password_error1", "newbie.1.10.1.020");
  Message user("loginup", "create_user");
  user["email"] = email;
  user["passwd"] = password;
  user["device"] = deviceSecret();
  // The uin and token of the current account go along only when binding; a plain registration is
  // sent without them.
  if (isBinding) {
    user["uin"] = account().uin;
    user["token"] = account().token;
  }
  sentName = email;
  request(user, "create_user", "registerpanel", true);
}

void Newbie::doResetPassword() {
  if (!isRightEmail(typed(6))) return showToast(T(LSTR("newbie.1.10.1.021")));
  Message reset("loginup", "reset_passwd");
  reset["email"] = typed(6);
  // The panel stays open during this request, so the player can correct the address and send again
  // after the toast.
  request(reset, "reset_passwd", "forgetpass", false);
}

void Newbie::doChangePassword() {
  hideErrors({"forgetpass_laberr1", "forgetpass_laberr2"});
  const std::string password = typed(8);
  // The old password in box 7 is sent as typed; only the new one is checked here, for its length
  // and against its repetition.
  if (password.size() < shortestPassword) return showError("forgetpass_laberr1", "newbie.1.10.1.022");
  if (password != typed(9)) return showError("forgetpass_laberr2", "newbie.1.10.1.023");
  Message change("loginup", "update_passwd");
  change["uin"] = account().uin;
  change["token"] = account().token;
  change["oldpasswd"] = typed(7);
  change["newpasswd"] = password;
  request(change, "update_passwd", "updatepass", false);
}

void Newbie::doLogout() {
  Message logout("loginup", "logout");
  logout["uin"] = account().uin;
  logout["token"] = account().token;
  // Sent straight through the client, since no panel has to be hidden or brought back; dispatch()
  // deals with the reply.
  shared().client.send(logout, "logout");
}

void Newbie::doDeviceInfo() {
  Message device("loginup", "deviceinfo");
  device["uin"] = account().uin;
  for (const auto& [field, text] : host::device().wp8deviceInfo) device.at(field) = text;
  constexpr bool isQuiet = true;
  shared().client.send(device, "deviceinfo", isQuiet);
}

// Replies

void Newbie::dispatch(const Message& reply) {
  for (const std::string& name : reply.fieldNames()) {
    host::KorvaxLog(">>> down msg: " + name);
    const Message answer = reply.at(name).record();
    const int code = answer["error_code"].int32();
    const bool signsIn = name == "login_reply" || name == "create_user_reply" || name == "guest_reply";
    // A successful sign-in ends the work on this message; fields after it are not looked at.
    if (signsIn && code == 0) return onSignedIn(answer);
    host::KorvaxLog(name + " errcode:" + std::to_string(code));
    // Only a name chosen by the game is replaced, for example by "player4711"; one from the "user"
    // setting is kept, and its failure is shown instead.
    if (name == "guest_reply" && code == static_cast<int>(AccountError::taken) && !host::setting("user")) {
      // Somebody else's device was faster with the name that every newcomer begins with.
      return doGuest("player" + std::to_string(std::random_device()() % 1'000'000));
    }
    if (const std::string text = textOfReply(name, code); !text.empty()) showToast(text);
    // A failed guest has no form to correct and gets the login panel; the other sign-ins return to
    // the panel they were sent from.
    if (signsIn) name == "guest_reply" ? openLogin() : showRequestPanel();
    if (name == "update_passwd_reply" && code == 0) doBackToServerLogin();
    if (name == "logout_reply" && code == 0) {
      // The account is cleared in memory and in its file before the alert, whose button ends the
      // program.
      shared().state = {};
      AccountState::resetTokenFile();
      showAlertDialog({.text = T(LSTR("newbie.1.10.1.009")),
                       .buttonText = T(LSTR("NETWORK.QUIT")),
                       .handler = host::KorvaxExit});
    }
  }
}

void Newbie::onSignedIn(const Message& reply) {
  AccountState& state = shared().state;
  const bool isGuest = reply.type() == "guest_reply";
  // A guest is marked by an empty username, and openLogin() and the account window rely on that.
  state.username = isGuest ? "" : sentName;
  state.uin = reply["uin"].integer();
  state.token = reply["token"].text();
  host::KorvaxLog("account " + std::to_string(state.uin));
  host::QVMicroSoftIapSwitch(reply["open_pay"].int32());
  // Only a name that did not come from the "user" setting is remembered, so that lastGuest() finds
  // it at the next start.
  if (isGuest && !host::setting("user")) {
    AccountState::resetTokenFile();
    host::preferences().setText(guestName, sentName);
  }
  // Without a name in the reply the uin in digits serves instead: 1234 becomes "1234".
  jumpToGame(reply["name"].text(std::to_string(state.uin)));
}

void Newbie::jumpToGame(const std::string& name) {
  account().save();
  host::KorvaxLog("login ok,jump to game!");
  // Empties all the inputs, passwords included, now that they have served.
  for (const auto& [number, box] : boxes) box->setString("");
  std::string nick = account().username;
  // An ordinary guest keeps an empty nickname and is shown as a guest; one from the "user" setting
  // gets the name of the reply.
  if (nick.empty() && host::setting("user")) nick = name;
  host::getPlatform().switchUsers({name, nick, account().token});
  // Must follow switchUsers(), because accountName() reads the platform's signed-in user.
  host.SetLogined(T(LSTR("newbie.1.10.1.001")) + accountName());
  doBackToServerLogin();
  doDeviceInfo();
}

namespace newbie {

void load() {
  // The stored account is read before any screen asks for it; signIn() depends on it to choose
  // between the stored account and a guest.
  shared().state = AccountState::load();
  auto overlay = std::make_shared<WaitingOverlay>([] { return shared().client.waiting(); }, overlayPatience);
  registerGameUpdateHandler("newbie", [overlay](double dt) {
    // The client moves on even when no Newbie is open, and the overlay is updated after it so that
    // it sees the state of this same frame.
    shared().client.proc_net(dt);
    overlay->update(dt);
  });
}

bool isWaiting() {
  return shared().client.isBusy();
}

}  // namespace newbie

}  // namespace qv::ui
