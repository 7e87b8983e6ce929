#pragma once

#include <string>

#include "player/guilds.h"
#include "player/raids.h"
#include "screens/guild/guildtheme.h"

namespace qv::ui::guild {

// What somebody can do with a raid: nothing, fight in it, manage or open it as an officer. It is locked while
// the guild has not come so far.
enum class RaidOffer { nothing, go, manage, open, locked };
RaidOffer offerOf(const raids::Raids& raids, int id, guilds::Post post);

// How long a raid stays open, or what it has brought when it is complete; empty in its last minute.
std::string raidTimeText(const raids::OpenRaid& raid, std::int64_t now);

// The raids that the guild fights together: which are open, and the way to their maps. Officers open them and
// begin them anew, for vitality of the guild.
class Raids : public GuildTheme {
 public:
  explicit Raids(GuildScene& scene);

  // The button of the page: asks for the raids and lists them.
  void open();

 private:
  PanelLogic logic();
  void showRaids();
  void refreshRaids();
  void refreshRow(const ListRow& row);
  int raidOfRow(int index);

  void showInstanceManager(int index);
  void closeInstanceMangaer();
  void goInstance(int id);
  void openInstance(int id);
  void selectInstance(int id);
  static bool mayOpenAnew(int id);
  void sendOpening(int id);
  void openRule();

  bool listed = false;
  int managed = 0;   // the raid whose menu is open
  int selected = 0;  // the raid that may begin anew
  int fresh = 0;     // the raid that was opened last
};

}  // namespace qv::ui::guild
