/*
 * Logs a developer in and goes straight to the given screens: the constructor sets the server and
 * identity and sends the login, and the reply runs open, which shows "main" before the others in
 * their given order.
 */
#include "ui/developerstart.h"

#include "core/identity.h"
#include "core/text.h"
#include "host/signin.h"
#include "net/connection.h"
#include "net/request.h"
#include "ui/openscreen.h"

namespace qv::ui {

DeveloperStart::DeveloperStart(std::vector<std::string> screens)
    : BaseScene("developerstart"), screens(std::move(screens)) {
  // The first server of the list, as "id_name_ip_port".
  const std::vector<std::string> server = SplitEx(host::SeverConsts::getServerString(), "_");
  gameServer() = {server.at(2), std::stoi(server.at(3))};
  qv::identity().game_server_id = server.at(0);
  setPuid("developer");
  send(upmsg("login"), "login", lifetime, [this](const Reply&) { open(); });
}

void DeveloperStart::open() const {
  // A copy, so that the loop does not depend on this scene outliving the opening of "main".
  const std::vector<std::string> names = screens;
  openScreen("main");
  for (const std::string& name : names) {
    if (name != "main") openScreen(name);
  }
}

}  // namespace qv::ui
