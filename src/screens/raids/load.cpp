/*
 * Registers the raid windows by name, each with a function that opens its window and hands it the
 * data. Most of these functions first turn the reply into a message of the type that the window's
 * show() reads. Two of the windows go through tellNews, which gets a function that opens, fills
 * and returns the panel.
 */
#include "core/localstring.h"
#include "core/text.h"
#include "screens/raids/lists.h"
#include "screens/raids/loots.h"
#include "screens/raids/rewardpoolwindow.h"
#include "tables/stages.h"
#include "ui/news.h"
#include "ui/openscreen.h"
#include "ui/toast.h"

namespace qv::ui::raidwindows {

namespace {

// The part of the server's answer that a screen hands on.
Message messageOf(const char* type, const Value& fields) {
  // The fields are set into a new message of the named type, so the reply itself stays as it is.
  Message message = downmsg(type);
  message.set(fields);
  return message;
}

}  // namespace

}  // namespace qv::ui::raidwindows

namespace qv::ui {

void loadRaids() {
  using namespace raidwindows;
  registerScreen("guildDamage", [](const Value& reply) {
    openedOnce<DamageList>()->show(messageOf("instance_damage", reply));
  });
  registerScreen("guildRewardRecord", [](const Value& reply) {
    const Message history = messageOf("items_history", reply);
    // This is checked before openedOnce, so without a history the player gets a toast and no
    // window is opened.
    if (!history.has("_item_historys")) return showToast(T(LSTR("guild.1.10.053")));
    openedOnce<RewardRecord>()->show(history);
  });
  registerScreen("guildInstanceRank", [](const Value& reply) {
    openedOnce<StageRank>()->show(messageOf("guild_stage_rank", reply));
  });
  registerScreen("guildReward", [](const Value& reply) {
    openedOnce<RewardPoolWindow>()->show(messageOf("instance_drop", reply));
  });
  // {raid}
  registerScreen("guildInstanceReward", [](const Value& arguments) {
    const int raid = arguments["raid"].integer();
    // A profile with id 0 counts as no raid at all, and then nothing opens.
    if (raidProfile(raid)->id != 0) openedOnce<SpecialReward>()->show(raid);
  });
  // Amounts by item.
  registerScreen("guildLoots", [](const Value& loots) {
    // The loots are captured by copy, so the function does not depend on the handler's argument
    // still being there when it runs.
    tellNews(News::reward, [loots] {
      const auto panel = openedOnce<SpecialLoots>();
      panel->show(loots);
      return panel;
    });
  });
  registerScreen("guildHistoryRank", [](const Value& record) {
    tellNews(News::reward, [record] {
      const auto panel = openedOnce<HistoryRank>();
      panel->show(messageOf("break_history", record));
      return panel;
    });
  });
}

}  // namespace qv::ui
