/*
 * Spreads the guild's news over its themes. A list of guilds or a query closes all layers first,
 * then goes to the join page or to showGuild of every theme; the new day skips the closing, so
 * open layers stay.
 */
#include "screens/guild/guildscene.h"

#include "event/event.h"
#include "player/account.h"
#include "ui/followplayer.h"
#include "ui/toast.h"

namespace qv::ui::guild {

GuildScene::GuildScene() : BaseScene("guild") {
  // What the guild grants for a day is there again.
  onNewDay(mainLayer, [this] {
    if (getGuildId(player) != 0)
      askGuild("_open_pannel", Value::table(),
               {.owner = lifetime, .handler = [this](const Reply& reply) { tellThemes(reply.record); }});
  });
}

void GuildScene::showList(const Message& list) {
  for (GuildTheme* theme : themes()) theme->hideAll();
  join.showList(list);
}

void GuildScene::showGuild(const Message& query) {
  for (GuildTheme* theme : themes()) theme->hideAll();
  tellThemes(query);
}

// What is open stays open.
void GuildScene::tellThemes(const Message& query) {
  // An answer without `_info` tells of no guild, so the themes keep what they show.
  if (!query.has("_info")) return;
  for (GuildTheme* theme : themes()) theme->showGuild(query);
  constexpr double toastDelay = 0.5;
  if (query["_to_chairman"].flag()) ListenTimer(Timer::Once(toastDelay), [] { tell("guild.1.10.054"); });
}

void GuildScene::memberChanged(std::int64_t uid) {
  page.memberChanged(uid);
  management.refreshCount();
  posts.memberChanged(uid);
}

}  // namespace qv::ui::guild
