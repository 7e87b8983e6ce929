#include "screens/login/accountwindow.h"

#include "host/signin.h"
#include "screens/settings/inputbox.h"
#include "ui/layout/readnode.h"

namespace qv::ui {

namespace {
constexpr int longestName = 20;
}  // namespace

AccountWindow::AccountWindow() : PopWindow("account") {
  editorui(nodeList("login", "account"), ui, container);
  edit = addInputBox(*this, "name_bg", longestName);
  edit->setString(host::getPlatform().loginUin());
  registerButton("ok", [this] { confirm(); });
  btRegisterOutClick({.key = "outside"}, {.area = ui["frame"], .clickHandler = [this] { close(); }});
}

void AccountWindow::confirm() {
  const std::string name = edit->getString();
  if (!name.empty() && name != host::getPlatform().loginUin()) host::getPlatform().switchUsers(name);
  close();
}

void AccountWindow::close() {
  edit->setVisible(false);
  destroy();
}

}  // namespace qv::ui
