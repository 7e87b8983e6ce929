/*
 * Lets the player pick a crest and hands its number to whoever called choose last. A timer fills
 * the list the first time, and later calls reuse it; the layer is closed before the handler runs.
 */
#include "screens/guild/iconpicker.h"

#include "core/datatable.h"
#include "screens/guild/guildlooks.h"
#include "screens/guild/guildscene.h"

namespace qv::ui::guild {

IconPicker::IconPicker(GuildScene& scene) : GuildTheme(scene) {
  PanelLogic logic;
  logic.leaveBy("closeIcon", [this] { hide("iconLayer"); });
  logic.onRow("OnIconClick", [this](ListRow&, Point, int icon) {
    hide("iconLayer");
    if (chosen) chosen(icon);
  });
  build("guild", "GuildIconRes", logic);
}

void IconPicker::choose(std::function<void(int icon)> handler) {
  chosen = std::move(handler);
  // One picture a frame, so that opening it never stalls.
  if (layer("iconLayer").ui.control<ListView>("iconList")->isEmpty())
    ListenTimer(
        Timer::Always(0.01), [this] { addIcon(); }, guildScope);
  show("iconLayer");
}

void IconPicker::addIcon() {
  const auto list = layer("iconLayer").ui.control<ListView>("iconList");
  // Icons count from 1 without gaps: with 12 rows there, 13 is next, and the first number missing
  // from the table closes guildScope and the timer with it.
  const int icon = list->getListDataNum() + 1;
  if (!getDataTable("GuildAvatar")->row(icon)) return CloseScope(guildScope);
  list->addItem({guildCrest(icon)});
}

}  // namespace qv::ui::guild
