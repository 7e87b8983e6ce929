#include "screens/guild/guildtheme.h"

#include "event/event.h"
#include "player/raids.h"
#include "screens/guild/guildscene.h"

namespace qv::ui::guild {

void GuildTheme::build(const char* layoutFile, const char* panelName, const PanelLogic& logic) {
  file = layoutFile;
  name = panelName;
  panel = std::make_unique<Panel>(scene, layers(), logic);
}

const LayerList& GuildTheme::layers() const {
  static const LayerList none;
  return *file ? layerList(file, name) : none;
}

void GuildTheme::show(const std::string& layerName) {
  layer(layerName).setVisible(true);
}

void askGuild(FieldName part, const Value& fields, Request request) {
  Message message = upmsg("guild");
  message[part].makeRecord().set(fields);
  send(std::move(message), "guild", std::move(request));
}

void whenToldOfRaids(BaseScene& scene, std::function<void()> then) {
  ListenEvent(
      "GuildRsp",
      [&scene, then = std::move(then)](const EventArguments& arguments) {
        const Message* reply = arguments.object.as<Message>();
        if (!reply || !reply->has("_instance_query") || !scene.checkRunning()) return;
        then();
      },
      scene.visibleEventScope);
}

}  // namespace qv::ui::guild
