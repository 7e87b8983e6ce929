#include "net/request.h"
#include "player/excavation.h"
#include "screens/mines/explain.h"
#include "screens/mines/giveup.h"
#include "screens/mines/history.h"
#include "screens/mines/invite.h"
#include "screens/mines/map.h"
#include "screens/mines/minerequests.h"
#include "screens/mines/search.h"
#include "screens/mines/team.h"
#include "ui/openscreen.h"
#include "view/app.h"

namespace qv::ui::mines {

namespace {

// A garrison that nobody is left in gives its treasure up, and its preparation is over.
void leaveWithoutGarrison(std::int64_t treasure) {
  openGiveUp(treasure, GiveUpReason::noGarrison, [asker = std::weak_ptr(getCurrentScene())] {
    if (const auto open = asker.lock()) leaveScene(*open);
  });
}

std::int64_t idIn(const Value& arguments, const char* name) {
  return static_cast<std::int64_t>(arguments[name].number());
}

}  // namespace

}  // namespace qv::ui::mines

namespace qv::ui {

void loadMines() {
  using namespace mines;
  registerScreen("excavatemap", [](const Value& arguments) {
    pushScene(std::make_shared<ExcavateMap>(ExcavateMapInfo::of(arguments)));
  });
  // From a message in the chat: the player's own treasure, or that of a mate who asks for defenders.
  registerScreen("excavatelink", [](const Value& link) {
    const std::int64_t owner = idIn(link, "owner"), treasure = idIn(link, "treasure");
    owner == getUserid() ? openMines({}, treasure) : openDefence({}, treasure, owner);
  });
  registerScreen("excavatesearch", [](const Value&) { pushScene(std::make_shared<ExcavateSearch>()); });
  registerScreen("excavatehistory", [](const Value&) { openHistory(); });
  registerScreen("excavateinvite", [](const Value& treasure) {
    const std::int64_t id = idIn(treasure, "id");
    const auto known = excavation::getData(player, id);
    if (!known) return;
    openWindow<ExcavateInvite>(id, (*known)["_type_id"].int32());
  });
  registerScreen("excavateexplain", [](const Value&) { openWindow<ExcavateExplain>(); });
  registerScreen("excavateteam", [](const Value& point) {
    openTeam(idIn(point, "excavateId"), idIn(point, "teamId"), point["skipWindow"].flag());
  });
  // From a preparation that ends without defenders.
  registerScreen("excavategiveup", [](const Value& treasure) { leaveWithoutGarrison(idIn(treasure, "id")); });
}

}  // namespace qv::ui
