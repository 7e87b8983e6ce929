#include "player/record.h"
#include "screens/crusade/crusade.h"
#include "ui/openscreen.h"

namespace qv::ui::crusade {

namespace {

// The jobs that want a victory here hear of it wherever the player is when the server confirms it.
void countVictory(const EventArguments& arguments) {
  const Message* reply = arguments.object.as<Message>();
  if (!reply || !reply->has("_end_bat")) return;
  const Field result = (*reply)["_end_bat"]["_result"];
  if (result == "victory" || result == "timeout") record.refreshCommonRecord("completeCrusadeStage");
}

void open(const Message& info) {
  if (const auto crusade = comeBackTo<Crusade>("crusade")) return crusade->initPanel(info);
  pushScene(std::make_shared<Crusade>(info));
}

}  // namespace

}  // namespace qv::ui::crusade

namespace qv::ui {

void loadCrusade() {
  using namespace crusade;
  ListenEvent("CrusadeRsp", countVictory);
  // With the server's answer.
  registerScreen("crusade", [](const Value& reply) {
    Message panel = downmsg("tbc_open_panel");
    panel.set(reply);
    open(panel["_info"].record());
  });
}

}  // namespace qv::ui
