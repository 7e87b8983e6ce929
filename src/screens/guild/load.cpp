#include "player/account.h"
#include "screens/guild/guildscene.h"
#include "screens/settings/bename.h"
#include "ui/openscreen.h"

namespace qv::ui::guild {

namespace {

// Whoever has no name yet chooses one, or goes back.
void askForName(const std::shared_ptr<GuildScene>& scene) {
  if (!getName(player).empty()) return;
  openNaming({.destroyHandler = [scene = std::weak_ptr(scene)] {
    if (const auto open = scene.lock()) leaveScene(*open);
  }});
}

std::shared_ptr<GuildScene> guildScreen() {
  if (const auto open = comeBackTo<GuildScene>("guild")) return open;
  const auto scene = std::make_shared<GuildScene>();
  pushScene(scene);
  askForName(scene);
  return scene;
}

}  // namespace

}  // namespace qv::ui::guild

namespace qv::ui {

void loadGuild() {
  using namespace guild;
  // With the server's answer: the player's guild, or those that he may join.
  registerScreen("guild", [](const Value& reply) {
    if (!reply.has("_info")) {
      Message list = downmsg("guild_list");
      list.set(reply);
      return guildScreen()->showList(list);
    }
    Message query = downmsg("guild_query");
    query.set(reply);
    guildScreen()->showGuild(query);
  });
}

}  // namespace qv::ui
