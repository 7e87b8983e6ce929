/*
 * Builds a theme's panel and shows its layers. build stores file and name before it calls
 * layers(), which finds the descriptions by them and is empty without a file.
 */
#include "screens/guild/guildtheme.h"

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

}  // namespace qv::ui::guild
