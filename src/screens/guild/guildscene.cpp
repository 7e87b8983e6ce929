#include "screens/guild/guildscene.h"

#include "player/guilds.h"

namespace qv::ui::guild {

GuildScene::GuildScene() : BaseScene("guild") {}

void GuildScene::OnPopScene() {
  left = true;
  BaseScene::OnPopScene();
}

void GuildScene::showList(const Message& list) {
  guilds::leave(player);
  for (GuildTheme* theme : themes()) theme->hideAll();
  join.showList(list);
}

void GuildScene::showGuild(const Message& query) {
  guilds::enter(player, query["_info"].record());
  for (GuildTheme* theme : themes()) theme->hideAll();
  for (GuildTheme* theme : themes()) theme->showGuild(query);
}

void GuildScene::memberChanged(std::int64_t uid) {
  page.memberChanged(uid);
  management.refreshCount();
  posts.memberChanged(uid);
}

}  // namespace qv::ui::guild
