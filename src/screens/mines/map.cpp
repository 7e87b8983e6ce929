/*
 * Runs the map of treasures, with one page for each entry in the player's list. Entering the map
 * and fresh data from the server both first check that the list isn't empty, then pick an index,
 * build that page and refresh what surrounds it. Building a page sets the current id from the
 * current index, and the box, the shade and the clock work with that id from then on. A tap on a
 * point leads to an invitation, a toast or the team screen. The update handler watches for a
 * timeout and keeps the figures fresh.
 */
#include "screens/mines/map.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/localstring.h"
#include "core/text.h"
#include "player/account.h"
#include "player/excavation.h"
#include "screens/mines/search.h"
#include "ui/dialog.h"
#include "ui/guide.h"
#include "ui/layout/readnode.h"
#include "ui/openscreen.h"
#include "ui/toast.h"
#include "view/look.h"

namespace qv::ui {

namespace {

constexpr double second = 1, minute = 60;

std::int64_t idOf(const Message& treasure) {
  return treasure["_id"].integer();
}

int kindOf(const Message& treasure) {
  return treasure["_type_id"].int32();
}

// Points count from 1. Registering and removing taps both go through this key, so they always mean
// the same button.
std::string pointKey(size_t point) {
  return "defense_button_" + std::to_string(point);
}

}  // namespace

ExcavateMapInfo ExcavateMapInfo::of(const Value& arguments) {
  return {.defend = arguments["type"].text("") == "defend",
          .fromChat = arguments["from"].text("") == "chatLink",
          .initId = static_cast<std::int64_t>(arguments["initId"].number()),
          .searchOwner = arguments["searchOwner"].text(""),
          .searchTypeid = static_cast<int>(arguments["searchTypeid"].number())};
}

ExcavateMap::ExcavateMap(ExcavateMapInfo opened)
    : MineScene("excavatemap"),
      info(std::move(opened)),
      currentid(info.initId),
      infoBox(ui),
      pageStrip(ui["page_tag_container"], ui["tag_shade_left"], ui["tag_shade_right"]) {
  if (info.defend) {
    for (const char* name : {"research_frame", "histroy_button", "explain_button"})
      ui[name]->setVisible(false);
  }
  searchButton("research_button", [this] { clickSearch(); });
  registerPaging();
  registerOnEnterHandler("enter_map", [this] { onEnterMap(); });
  registerUpdateHandler("refresh_excavate_information", [this](double dt) { watchTreasure(dt); });
}

// The player comes back to the treasure that he left, and otherwise to one that is still to be won.
void ExcavateMap::onEnterMap() {
  // When this fails, another scene is already on its way and there is no page to build.
  if (!checkWork()) return;
  // The owner is emptied as it is read, so coming back to the map later doesn't announce the same
  // find again.
  showSearchText(std::exchange(info.searchOwner, ""), info.searchTypeid);
  // The reward is looked at before the page is rebuilt, because its notice takes the kind of
  // treasure won from the page still standing.
  showLastPage(showBattleReward());
  // What is already known is shown at once; while a battle's end is awaited, the server is asked
  // too and the page is built again from its answer.
  if (excavation::awaitsBattleEnd(player) && !info.defend)
    refreshMines(lifetime, [this] { showTreasures(); });
}

void ExcavateMap::showTreasures() {
  if (checkWork()) showLastPage(false);
}

void ExcavateMap::showLastPage(bool noticed) {
  const std::vector<Message>& treasures = excavation::getData(player);
  const auto last = std::find_if(treasures.begin(), treasures.end(),
                                 [this](const Message& treasure) { return idOf(treasure) == currentid; });
  // List positions count from 0 and pages from 1, so a treasure at position 2 is page 3. If the
  // current one is gone, the fighting one is taken, and showPage turns an index out of range into
  // 1.
  showPage(last == treasures.end() ? excavation::getFightingID(player) + 1 : last - treasures.begin() + 1,
           noticed);
}

bool ExcavateMap::checkWork() {
  if (!excavation::getData(player).empty()) return true;
  if (info.defend || info.fromChat) {
    leaveScene(*this);
  } else {
    // Replaces the map instead of covering it, so the way back from the search doesn't end on an
    // empty map.
    replaceScene(std::make_shared<mines::ExcavateSearch>());
  }
  return false;
}

// --- pages ---

void ExcavateMap::initMap(size_t index) {
  if (checkWork()) showPage(index, false);
}

void ExcavateMap::showPage(size_t index, bool noticed) {
  // An index outside the list becomes 1: page 5 of three treasures shows the first. The list must
  // not be empty, as the page is read from it right after.
  currentIndex = index >= 1 && index <= excavation::getData(player).size() ? index : 1;
  // The parent is the clipping layer made for the last page; removing it takes the old page's
  // nodes along.
  if (animLayer) animLayer->parent()->removeFromParent();
  const auto opening = make<engine::ClipLayer>();
  opening->setClipRect(BZRectMake(65, 40, 915, 480));
  animLayer = make<Node>();
  opening->addChild(animLayer);
  ui["frame_container"]->addChild(opening, 2);
  nextPage = nullptr;
  lockTurnPage = false;
  page = createPage(noticed);
  animLayer->addChild(page->container);
  // A full second is set so that the time is written on the very next update. The minute starts at
  // 0, because refreshMap has just filled the whole box.
  sinceSecond = second;
  sinceMinute = 0;
  refreshMap();
}

std::unique_ptr<mines::TreasurePage> ExcavateMap::createPage(bool noticed) {
  const Message& treasure = excavation::getData(player)[currentIndex - 1];
  currentid = idOf(treasure);
  // The mark of a fresh conquest is held back when the notice has just told of it.
  auto created = std::make_unique<mines::TreasurePage>(
      treasure, getUserid(), !noticed && excavation::isLastOccupy(player, currentid));
  for (const auto& flag : created->flags) addFca(flag);
  // Every possible point is cleared, not just those of the new page, since the page before may
  // have had more of them.
  for (size_t point = 1; point <= mines::mostPoints; ++point) btRemoveMainTouchHandler(pointKey(point));
  size_t number = 0;
  for (const auto& [point, button] : created->points) {
    // Point and treasure are copied into the handler, so a tap doesn't depend on the list staying
    // as it is. Taps are refused while the revenge shade lies over the page.
    onTap(pointKey(++number), [this, point = point, treasure] { clickPoint(point, treasure); },
          {.button = button,
           .pressScale = 0.95,
           .extraCheckHandler = [this](qv::Point) { return !revenge_shade_layer; },
           .mcpMode = true});
  }
  if (treasure["_owner"] == "mine" && treasure["_team"].size() == 0 && !noticed)
    showToast(T(LSTR("map.1.10.1.001")));
  // The old shade goes first; creating a new one overwrites the only pointer to it.
  clearRevengeShade();
  if (excavation::needRevengeCheck(player, currentid)) createRevengeShade();
  return created;
}

void ExcavateMap::refreshMap() {
  if (currentIndex < 1 || currentIndex > excavation::getData(player).size()) return;
  const Message& treasure = excavation::getData(player)[currentIndex - 1];
  ui["search_label"]->setVisible(!excavation::checkSearching(player));
  ui["research_label"]->setVisible(excavation::checkSearching(player));
  infoBox.refreshBaseRecord(currentid);
  refreshPageTitle(mines::titleArt(kindOf(treasure)));
  pageStrip.show(currentIndex);
  showArrow();
}

void ExcavateMap::refreshPageTitle(const std::string& art) {
  initSpriteWithFrame(ui.get<Sprite>("title"), art);
}

// --- what stands on a page ---

void ExcavateMap::clickPoint(const mines::DefencePoint& point, const Message& treasure) {
  // An own team to be sent opens under the player's id and skips the window; any other garrison
  // opens under its own team id.
  switch (point.state) {
    case mines::PointState::invite:
      return doInvite();
    case mines::PointState::empty:
      return showToast(T(LSTR("MAP.THIS_DEFENSIVE_POINT_GUARD_UNMANNED")));
    case mines::PointState::send:
      openTeam(treasure, getUserid(), true);
      break;
    default:
      openTeam(treasure, point.team, false);
  }
  // Reached only when the team screen was opened; an invitation or an unmanned point returns
  // earlier and leaves the lesson running.
  const std::string lesson = mines::lessonFor(mines::pointsOf(treasure));
  if (!lesson.empty()) endTeach(lesson);
}

void ExcavateMap::openTeam(const Message& treasure, std::int64_t team, bool skipWindow) {
  openScreen("excavateteam", Value::record({{"owner", treasure["_owner"].text()},
                                            {"excavateId", idOf(treasure)},
                                            {"teamId", team},
                                            {"typeid", kindOf(treasure)},
                                            {"skipWindow", skipWindow}}));
}

void ExcavateMap::doInvite() {
  if (getGuildId(player) == 0)
    return showToast(T(LSTR("MAP.YOU_NEED_TO_JOIN_A_GUILDTO_INVITE_MEMBERS_TO_DEFEND")));
  openScreen("excavateinvite", Value::record({{"id", currentid}}));
}

// Lies over a treasure that somebody has taken from the player until he has taken notice.
void ExcavateMap::createRevengeShade() {
  revenge_shade_layer = make<Node>();
  ui["frame_container"]->addChild(revenge_shade_layer, 15);
  // Must follow the assignment above, as the visibility is worked out from whether the shade
  // exists.
  showInformation();
  NodeReader(revenge_shade_layer, &ui).addNode(nodeList("mines", "revenge"));
  onTap("revenge_check", [this] {
    excavation::revengeCheck(player, currentid);
    clearRevengeShade();
  });
}

void ExcavateMap::clearRevengeShade() {
  if (!revenge_shade_layer) return;
  // The member is null before the visibility is worked out again, so the box returns unless fog
  // still lies there.
  std::exchange(revenge_shade_layer, nullptr)->removeFromParent();
  showInformation();
}

void ExcavateMap::showInformation() {
  ui["info_layer"]->setVisible(!fogLayer && !revenge_shade_layer);
}

// --- time ---

void ExcavateMap::watchTreasure(double dt) {
  if (!checkWork()) return;
  // After a timeout the box isn't refreshed any more; the dialog's handler removes the treasure
  // and builds the map anew.
  if (excavation::checkTimeout(player, currentid)) return tellTimeout();
  const auto passes = [dt](double& since, double period) {
    since += dt;
    if (since < period) return false;
    // The remainder carries over, so the beat doesn't drift: 0.95 and a step of 0.1 make 1.05,
    // which passes and leaves 0.05. A long step of several periods still passes only once.
    since = std::fmod(since, period);
    return true;
  };
  if (passes(sinceSecond, second)) infoBox.refreshCountTime(currentid);
  if (passes(sinceMinute, minute)) infoBox.refreshBaseRecord(currentid);
}

}  // namespace qv::ui
