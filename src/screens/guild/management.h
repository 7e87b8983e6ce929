#pragma once

#include <set>

#include "player/guilds.h"
#include "screens/guild/guildtheme.h"

namespace qv::ui::guild {

// What the officers do: decide applications, write the announcement, set who may join, and dissolve the
// guild.
class Management : public GuildTheme {
 public:
  explicit Management(GuildScene& scene);

  // The button of the page.
  void open();
  void showGuild(const Message& query) override;
  // Draws anew how many members there are.
  void refreshCount();
  void hideApplyTab() { part("applyTab")->setVisible(false); }

 private:
  PanelLogic logic();
  Named<Node> part(const char* name) { return layer("managerLayer").ui[name]; }
  // One of the pages, with the box to write in when it is that of the announcement; none closes the layer.
  void showPage(const std::string& page);

  void changeApply();
  void OnGuildApplyClick(const ListRow& row, Point point);
  void decide(std::int64_t uid, bool accept);
  void showDecision(std::int64_t uid, const char* textKey);

  void changeAdvertise();
  void applyAdvice();
  void onSettingChange(const Reply& reply);

  void changeSetting();
  void showSettings();
  void stepType(int by);
  void stepLimit(int by);
  void applySetting();

  void dismissGuild();

  guilds::Settings edited;
  std::set<std::int64_t> deciding;  // applications that the server has been told of
};

}  // namespace qv::ui::guild
