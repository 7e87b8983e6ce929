#pragma once

#include <memory>
#include <string>

#include "net/request.h"
#include "ui/layout/panel.h"

// The guild is made of themes: joining, its main page, its management, worship, the mercenary camp, raids.
// Each has a class of its own with its layers, and a layout file of its own. To add a layer to a theme:
//
//   1. Describe it in the theme's layout file, such as data/layout/guildcamp.yaml, with `delayLoad: true` and
//      `initVisible: false`. It is built when it is first asked for.
//   2. Name the functions of its controls where the theme calls `build`:
//          logic.leaveBy("closeCampInfo", [this] { hide("campLayer"); });
//   3. Show and fill it:
//          layer("campLayer").ui.get<Label>("sendNum")  // other layers have their own "sendNum"
//          show("campLayer");
//   4. Add its named parts to the list in tests/screens/guild_test.cpp.
//
// What a theme asks of the server is answered to the request itself. `apply` books what the answer brings,
// wherever the player is by then; the others are called only while the guild is open:
//
//     askGuild("_del_hire", Value::record({{"_heroid", tid}}),
//              {.owner = lifetime,
//               .apply = [](const Reply& reply) { ... },
//               .handler = [this](const Reply& reply) { ... },
//               .ended = [this](bool) { ... }});
//
// `Reply::success` knows only the result "success"; where others are good news, read `result()`.
namespace qv::ui::guild {

class GuildScene;

class GuildTheme {
 public:
  explicit GuildTheme(GuildScene& scene) : scene(scene) {}
  virtual ~GuildTheme() = default;
  GuildTheme(const GuildTheme&) = delete;
  GuildTheme& operator=(const GuildTheme&) = delete;

  // The server has told of the player's guild, with a `guild_query`; `guilds::own` knows the guild
  // already, and the layers are closed.
  virtual void showGuild(const Message& /*query*/) {}

  // All layers, and one of them, built by now.
  const LayerList& layers() const;
  PanelLayer& layer(const std::string& layerName) { return panel->layer(layerName); }
  // Its buttons named "close..." are what the back key presses.
  void show(const std::string& layerName);
  void hide(const std::string& layerName) { layer(layerName).setVisible(false); }
  void hideAll() {
    if (panel) panel->setVisible(false);
  }

 protected:
  // Once, by the constructor: the panel of that name in data/layout/FILE.yaml.
  void build(const char* layoutFile, const char* panelName, const PanelLogic& logic);

  GuildScene& scene;
  Lifetime lifetime;

 private:
  const char* file = "";  // none while the theme has no layers
  const char* name = "";
  std::unique_ptr<Panel> panel;
};

// Sends one part of the message "guild".
inline void askGuild(FieldName part, const Value& fields = Value::table(), Request request = {}) {
  sendPart("guild", part, fields, std::move(request));
}

}  // namespace qv::ui::guild
