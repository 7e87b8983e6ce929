/*
 * Shows the name of the signed-in account and offers the steps that suit it: a guest, known by an
 * empty username, gets the binding button, while others get the password change and logoff. Each
 * of these buttons closes the window before it calls a method of Newbie.
 */
#include "screens/login/accountwindow.h"

#include "screens/login/serverlogin.h"
#include "ui/layout/readnode.h"
#include "view/placement.h"

namespace qv::ui {

AccountWindow::AccountWindow() : PopWindow("account") {
  editorui(nodeList("account", "account"), ui, container);
  setString(ui.get<Label>("who"), Newbie::accountName());
  shrinkNodeToWidth(ui["who"], 340);
  const bool isGuest = Newbie::account().username.empty();
  for (const char* name : {"guest_hint", "bind"}) ui[name]->setVisible(isGuest);
  for (const char* name : {"change_password", "logoff"}) ui[name]->setVisible(!isGuest);
  addWay("bind", &Newbie::openBinding);
  addWay("change_password", &Newbie::openPasswordChange);
  addWay("other", &Newbie::openLogin);
  addWay("logoff", &Newbie::doLogout);
  leaveBeside(ui["frame"]);
}

void AccountWindow::addWay(const char* name, void (Newbie::*action)()) {
  onTap(name, [this, action] {
    destroy([action] {
      // Looked up only once the window has closed; without a current Newbie the tap just closes
      // the window.
      if (const auto newbie = ServerLogin::currentNewbie()) ((*newbie).*action)();
    });
  });
}

}  // namespace qv::ui
