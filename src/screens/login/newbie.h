#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "core/message.h"
#include "net/accountstate.h"
#include "ui/controllers/editbox.h"
#include "ui/surface.h"

namespace qv::ui {

// What the account screen needs of the screen that it lies over.
struct AccountHost {
  std::function<void(bool visible)> showEnter;              // the controls that lead into the game
  std::function<void(const std::string& text)> SetLogined;  // tells who has signed in
};

// Registering, signing in, and passwords: four panels over the sign-in screen, of which one shows at a time.
// It also signs in by itself whoever played last on this device, as a guest when nobody has an account.
//
// All of them share the connection to the account server and what is known of the account.
class Newbie : public Surface {
 public:
  explicit Newbie(AccountHost host);

  // Takes all touches while a panel shows or waits for its answer.
  const std::shared_ptr<Layer> container;

  // The account that is signed in, or was last.
  static const AccountState& account();
  // Who is signed in, in words for people and in their language.
  static std::string accountName();

  // Whoever played last.
  void signIn();
  void openLogin();
  // Gives the guest an address and a password.
  void openBinding();
  void openPasswordChange();
  void doLogout();

 private:
  void createInputs();
  void registerButtons();

  // Panels.
  void show(const std::string& panel);
  void hidePanels();
  void showRequestPanel();
  void doGoRegister();
  void doBackToLogin();
  void doBackToServerLogin();

  // Requests.
  void doLogin();
  void autoLogin();
  void doGuest(const std::string& name);
  void playAsGuest();
  void doRegister();
  void doResetPassword();
  void doChangePassword();
  void doDeviceInfo();
  // Sends for that panel, which hides meanwhile or stays.
  void request(const Message& message, const std::string& type, const std::string& panel, bool hides);

  void dispatch(const Message& reply);
  void onSignedIn(const Message& reply);
  void jumpToGame(const std::string& name);

  void hideErrors(std::initializer_list<const char*> labels);
  void showError(const char* label, const char* textKey);
  std::string typed(int box) const { return boxes.at(box)->getString(); }

  AccountHost host;
  std::map<int, std::shared_ptr<EditBox>> boxes;  // by their numbers in the layout, from 1
  std::string requestPanel;                       // that comes back when its request fails
  std::string sentName;  // the address, or the guest's name, of the request under way
  bool isBinding = false;
};

namespace newbie {
// Connects the account server with the frame step.
void load();
// True while the account server owes an answer.
bool isWaiting();
}  // namespace newbie

}  // namespace qv::ui
