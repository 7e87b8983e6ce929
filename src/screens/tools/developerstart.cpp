#include "screens/tools/developerstart.h"

#include "core/identity.h"
#include "core/text.h"
#include "engine/shader.h"
#include "host/signin.h"
#include "net/connection.h"
#include "net/request.h"
#include "ui/openscreen.h"

namespace qv::ui {

namespace {

// "shop:id=3,replace=1" opens the shop with these arguments.
void openByText(const std::string& text) {
  const size_t colon = text.find(':');
  Value arguments;
  if (colon != std::string::npos) {
    for (const std::string& pair : SplitEx(text.substr(colon + 1), ",")) {
      const size_t equal = pair.find('=');
      const std::string value = equal == std::string::npos ? "1" : pair.substr(equal + 1);
      const bool number = value.find_first_not_of("-0123456789") == std::string::npos;
      arguments.set(pair.substr(0, equal), number ? Value(std::stoi(value)) : Value(value));
    }
  }
  openScreen(text.substr(0, colon), arguments);
}

}  // namespace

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
  for (const char* shader : {"GrayScalingShader", "Blur"}) engine::KorvaxLoadShader(shader);
  const std::vector<std::string> names = screens;
  openScreen("main");
  for (const std::string& name : names) {
    if (name != "main") openByText(name);
  }
}

}  // namespace qv::ui
