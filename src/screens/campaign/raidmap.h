#pragma once

#include <cstdint>
#include <string>

#include "net/request.h"
#include "player/raids.h"
#include "screens/campaign/campaignmap.h"
#include "ui/basescene.h"

// What raid mode adds to the campaign map.
namespace qv::ui {

// The looks of a stage with the raid that is open in its chapter, or nullptr. Without a raid a key stage is
// locked, as behind the details of a stage.
MarkLook getRaidStageRes(const stageselectres::StageMark& mark, const raids::OpenRaid* raid);

// What the panel below the map says of the raid. `entries` is how often the player may enter a raid in all.
struct RaidPanelText {
  std::string entries, time;
  bool buttons = false;
};
RaidPanelText raidPanelText(const raids::OpenRaid* raid, int entries, std::int64_t now);

// The raid that is fought in a chapter; 0 for none.
int raidOfChapter(int chapter);

// The panel below the map: how often the player may still enter, how long the raid stays open, and the ways
// to its spoils and to the damage that everybody did.
class RaidPanel {
 public:
  RaidPanel(BaseScene& scene, const NodePtr& parent);

  // Hides it when it is not raid mode.
  void show(MapMode mode, int chapter);

 private:
  void addButton(const char* name, FieldName part, std::function<void(const Reply&)> answered);

  BaseScene& scene;
  NodePtr root;
  NodeTable ui;
  int chapter = 0;
  Lifetime lifetime;
};

}  // namespace qv::ui
