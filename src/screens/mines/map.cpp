#include "screens/mines/map.h"

#include "player/excavation.h"
#include "player/herostates.h"
#include "ui/back.h"
#include "ui/layout/readnode.h"

namespace qv::ui {

ExcavateMapInfo ExcavateMapInfo::of(const Value& arguments) {
  return {.defend = arguments["type"].text("") == "defend",
          .fromChat = arguments["from"].text("") == "chatLink",
          .initId = static_cast<std::int64_t>(arguments["initId"].number()),
          .searchOwner = arguments["searchOwner"].text(""),
          .searchTypeid = static_cast<int>(arguments["searchTypeid"].number())};
}

ExcavateMap::ExcavateMap(ExcavateMapInfo info) : BaseScene("excavatemap"), info(std::move(info)) {
  editorui(nodeList("mines", "excavatemap"), ui, mainLayer);
  btRegisterButtonClick({.key = "back_button"},
                        {.button = ui["back_button"],
                         .press = ui["back_button_press"],
                         .clickHandler = [] { popScene(); }});
  registerOnEnterHandler("enter_map", [this] { initMap(); });
}

bool ExcavateMap::checkWork() {
  if (!excavation::getData().empty()) return true;
  popScene();
  return false;
}

void ExcavateMap::initMap(size_t index) {
  if (!checkWork()) return;
  const std::vector<Message>& treasures = excavation::getData();
  const Message& treasure = treasures[index >= 1 && index <= treasures.size() ? index - 1 : 0];
  if (mapContainer) mapContainer->removeFromParent();
  mapContainer = make<Node>();
  ui["frame_container"]->addChild(mapContainer, 2);
  if (const DataRow* row = excavation::getRow(treasure["_id"].integer()))
    addPicture(mapContainer, row->text("Picture"), BZccp(510, 285));
  refreshHistoryTag();
}

void ExcavateMap::refreshHistoryTag() {
  ui["history_red_tag"]->setVisible(checkUnreadExcavateHistory(player));
}

}  // namespace qv::ui
