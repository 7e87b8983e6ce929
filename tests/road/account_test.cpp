// Guests, accounts and passwords, by taps on the sign-in screen.
#include <filesystem>

#include "core/languagetexts.h"
#include "core/localstring.h"
#include "engine/textinput.h"
#include "host/files.h"
#include "host/settings.h"
#include "host/signin.h"
#include "road.h"

namespace qv {
namespace {

// Drives the sign-in panels by the names of their controls. A second start() in a test stands for
// the next launch on the same device, where the stored login is still found.
class AccountRoad : public Road {
 protected:
  AccountRoad() { host::provideSetting("user", {}); }

  void openAccount() {
    arrive("serverlogin");
    tap("selectusername");
    play(0.5);
  }
  void fill(const char* input, const std::string& text) {
    tap(input);
    type(text);
  }
  void fillRegistration(const std::string& email, const std::string& password) {
    fill("registerpanel_img_username_bg", email);
    // The address has been typed already; each tab moves on to one of the two password fields,
    // which must both hold the same text.
    for (int field = 0; field < 2; ++field) {
      engine::EditBox::typeTab(false);
      type(password);
    }
    look("registration");
    tap("registerpanel_btn_register");
    play(0.5);
  }
  void fillLogin(const std::string& email, const std::string& password) {
    fill("newbiebg_img_username_bg", email);
    fill("newbiebg_img_password_bg", password);
    look("login");
    tap("newbiebg_btn_login");
    play(0.5);
  }
  // Returns the id with which the player got in, so that a test can tell one account from another.
  std::string enter() {
    tap("entergame");
    arrive("main", 5);
    return host::getPlatform().loginUin();
  }
};

TEST_F(AccountRoad, AGuestKeepsTheTeamOnceItHasAnAddress) {
  start();
  ASSERT_TRUE(until([] { return find("entergame").has_value(); }));
  // One tap is enough, however early.
  EXPECT_EQ(enter(), "player");
  // An amount that marks this team, so that it can be recognised after the guest has got an
  // address.
  server->accounts.find("player")->player.addMoney(777);

  start();
  openAccount();
  look("guest");
  tap("bind");
  play(0.5);
  fillRegistration("anna@example.org", "secret");
  look("bound");
  // Binding keeps the guest's id, and with it the team on the server.
  EXPECT_EQ(enter(), "player");
  EXPECT_EQ(player.money(), server->accounts.find("player")->player.money());

  // Somebody else registers on the same device, with a team of his own.
  start();
  openAccount();
  look("member");
  tap("other");
  play(0.5);
  tap("newbiebg_btn_register");
  play(0.5);
  fillRegistration("anna@example.org", "others");
  EXPECT_TRUE(find("registerpanel")) << "the address is taken";
  look("taken");
  tap("registerpanel_btn_back_reg");
  play(0.5);
  tap("newbiebg_btn_register");
  play(0.5);
  fill("registerpanel_img_username_bg", "a");  // goes on where it was left: anna@example.orga
  // The passwords are still in their fields too, so the new address is all that was needed.
  tap("registerpanel_btn_register");
  play(0.5);
  const std::string second = enter();
  EXPECT_EQ(second.size(), 9u);
  EXPECT_EQ(player.money(), server->accounts.find(second)->player.money());
  // The guest's account, which now has an address, and the second one; the refused attempt has
  // left none behind.
  EXPECT_EQ(server->accounts.all().size(), 2u);

  // The next start remembers him; the first one comes back with the right password alone.
  start();
  openAccount();
  // Known before anything is typed, from the stored login.
  EXPECT_EQ(host::getPlatform().loginUin(), second);
  tap("other");
  play(0.5);
  fillLogin("anna@example.org", "wrong");
  EXPECT_TRUE(find("newbiebg"));
  look("refused");
  tap("newbiebg_img_password_bg");
  // One for each letter of "wrong", which the refused attempt left in the field.
  for (int i = 0; i < 5; ++i) engine::EditBox::typeBackspace();
  type("secret");
  tap("newbiebg_btn_login");
  play(0.5);
  EXPECT_EQ(enter(), "player");
}

TEST_F(AccountRoad, AForgottenPasswordComesByLetterAndIsChanged) {
  // Created directly in the book, so that the test begins with an account that this device has not
  // seen.
  const auto account = logins->book.create("otto@example.org", "forgotten");
  start();
  openAccount();
  tap("other");
  play(0.5);
  tap("newbiebg_labForgetPass");
  play(0.5);
  fill("forgetpass_imgoldpass_2", "otto@example.org");
  tap("forgetpass_btn_resetpass");
  play(0.5);
  look("letter");
  const auto letters = device.folder / "players" / "letters";
  const std::string letter =
      host::readFile(letters / (std::to_string(account.uin) + ".txt")).value_or("no letter");
  // The new password is the ten characters after "with ". Without the check a missing letter would
  // give a place that is no position at all.
  const size_t place = letter.find("with ");
  ASSERT_NE(place, std::string::npos) << letter;
  const std::string password = letter.substr(place + 5, 10);
  tap("forgetpass_btn_back_login");
  play(0.5);
  fillLogin("otto@example.org", password);

  openAccount();
  tap("change_password");
  play(0.5);
  fill("forgetpass_imgoldpass", password);
  // Five characters are refused and the panel stays open with its contents. The next input adds to
  // them, which makes "shorter", while the old password need not be typed again.
  fill("forgetpass_imgnewpass", "short");
  tap("updatepass_btn_changepass");
  play(0.3);
  look("too-short");
  fill("forgetpass_imgnewpass", "er");
  fill("forgetpass_imgnewpass1", "shorter");
  tap("updatepass_btn_changepass");
  play(0.5);
  EXPECT_FALSE(find("updatepass"));
  // Just the last password is valid: the change has replaced the one from the letter, which had
  // itself replaced the forgotten one.
  EXPECT_EQ(logins->book.login("otto@example.org", "shorter").error, AccountError::none);
  EXPECT_EQ(logins->book.login("otto@example.org", "forgotten").error, AccountError::wrongPassword);
  EXPECT_EQ(logins->book.login("otto@example.org", password).error, AccountError::wrongPassword);
  // The password from the letter must not turn up in the log.
  for (const std::string& line : device.log) EXPECT_EQ(line.find(password), std::string::npos);
  EXPECT_EQ(enter(), account.name);
}

TEST_F(AccountRoad, WhoWasAwayTooLongSignsInAgain) {
  start();
  openAccount();
  tap("bind");
  play(0.5);
  fillRegistration("anna@example.org", "secret");
  const auto token = device.folder / "token";
  // The owner alone may read and write the stored login, and the next check makes sure that the
  // token does not stand in it as plain text.
  EXPECT_EQ(std::filesystem::status(token).permissions(),
            std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
  EXPECT_EQ(host::readFile(token)->find(host::getPlatform().loginToken()), std::string::npos);

  // After 31 days the stored login no longer signs in. The panel opens by itself and still knows
  // the address, so the password is enough.
  device.now += 31 * 86400;
  start();
  arrive("serverlogin");
  EXPECT_TRUE(find("newbiebg"));
  look("expired");
  fill("newbiebg_img_password_bg", "secret");
  tap("newbiebg_btn_login");
  play(0.5);
  EXPECT_EQ(enter(), "player");
}

TEST_F(AccountRoad, AGuestIsCalledSoInTheNewLanguage) {
  start();
  arrive("serverlogin");
  enter();
  tap("head_frame");
  play(0.5);
  tap("language_button");
  play(0.5);
  tap(engine::Point{286, 320});  // the second of them
  play(0.5);
  tap("dialog_right");
  arrive("serverlogin", 5);
  EXPECT_TRUE(until([] { return shows(textIn("de-DE", "ACCOUNT.GUEST")); }, 3));
  // The language outlasts the test, so it is set back for those that follow.
  setCurrentLanguage("en-US");
}

TEST_F(AccountRoad, AGuestWhoCannotGetInKeepsTheStoredLogin) {
  start();
  openAccount();
  tap("bind");
  play(0.5);
  fillRegistration("anna@example.org", "secret");
  start();
  openAccount();
  tap("other");
  play(0.5);
  // Read before the account server is gone, so that it can come back at the same port, where the
  // game looks for it.
  const int port = logins->port();
  logins.reset();
  tap("newbiebg_labGuest");
  // Time enough for the attempt without a server to fail. The login of the member must survive it,
  // as the next start shows.
  play(10);
  openLogins(port);
  start();
  arrive("serverlogin");
  EXPECT_EQ(host::getPlatform().nickName(), "anna@example.org");
  openAccount();
  tap("other");
  play(0.5);
  tap("newbiebg_labGuest");
  play(1);
  // Once the guest does get in, the stored login is given up.
  EXPECT_FALSE(std::filesystem::exists(device.folder / "token"));
}

TEST_F(AccountRoad, WithoutTheAccountServerThePanelComesBack) {
  logins->book.create("anna@example.org", "secret");
  start();
  openAccount();
  tap("other");
  play(0.5);
  const int port = logins->port();
  logins.reset();
  fillLogin("anna@example.org", "secret");
  // The panel is hidden while the attempt runs and returns when it has failed, here within nine
  // seconds.
  EXPECT_FALSE(find("newbiebg"));
  EXPECT_TRUE(until([] { return find("newbiebg").has_value(); }, 9));
  play(0.5);
  look("unreachable");
  tap("tryAgain");
  openLogins(port);
  // Both fields have kept their text, so one tap is enough once the server is back.
  tap("newbiebg_btn_login");
  play(1);
  EXPECT_EQ(host::getPlatform().nickName(), "anna@example.org");
}

}  // namespace
}  // namespace qv
