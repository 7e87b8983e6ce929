/*
 * Builds the nodes of one chapter page and finds the marker under a finger. The constructor lays
 * the ground and the route, then hands each mark to `addMarker`, which chooses its look, records
 * it in `stages` and adds stars, pointer or raid bar as the state asks. `pressableAt`, `markerAt`
 * and `addGetWay` work from that list. Marker states are settled at construction and not read from
 * the player again.
 */
#include "screens/campaign/chapterpage.h"

#include <algorithm>
#include <cmath>

#include "player/stages.h"
#include "screens/campaign/raidmap.h"
#include "view/geometry.h"
#include "view/look.h"

namespace qv::ui {

namespace {

// The second move undoes the first, so the node returns to its place each round and does not
// drift.
ActionPtr backAndForth(double seconds, Point way) {
  return engine::repeatForever(
      engine::sequence({engine::moveBy(seconds, way), engine::moveBy(seconds, way * -1)}));
}

NodePtr makePageNode() {
  auto node = make<Node>();
  node->setCascadeOpacity(true);
  return node;
}

}  // namespace

ChapterPage::ChapterPage(Player& player, int chapter, MapMode mode)
    : chapter(chapter), mode(mode), node(makePageNode()) {
  const stageselectres::MapPage page = stageselectres::page(chapter);
  addPicture(node, page.bg.res, page.bg.pos);
  if (!page.route.res.empty()) addPicture(node, page.route.res, page.route.pos);
  for (const stageselectres::StageMark& mark : page.stage) addMarker(player, mark, page.tag);
}

void ChapterPage::addMarker(Player& player, const stageselectres::StageMark& mark, int tag) {
  const bool isRaid = mode == MapMode::guild;
  // Stays nullptr when the chapter has no open raid; `getRaidStageRes` accepts that and locks the
  // key stages.
  const raids::OpenRaid* raid = isRaid ? raids::getInstanceInfo(player, chapter) : nullptr;
  const MarkLook look = isRaid ? getRaidStageRes(mark, raid) : getStageRes(player, mark, tag, mode);
  if (!look.mask.empty()) {
    addPicture(node, look.mask, mark.pos, 1)
        ->run(engine::repeatForever(engine::sequence({engine::fadeTo(1, 0), engine::fadeTo(1, 255)})));
  }
  auto icon = addPicture(node, look.res, mark.pos, 2);
  icon->setName("stage" + std::to_string(mark.id));
  // Recorded before the pointer is added: `pressableAt` relies on a current marker being in
  // `stages` whenever there is a pointer.
  stages.push_back({mark, look.type, icon});
  if (mark.isKey() && !isRaid) {
    // Elite stars are kept under the elite stage's own number, not under the one the marker is
    // named after.
    const int stars = getStageStar(player, mode == MapMode::elite ? mark.eid : mark.id);
    if (stars > 0) addStars(*icon, mark.pos, stars);
  }
  // An elite stage can be next before its normal twin is won; nothing leads there then.
  const bool reachable = mode != MapMode::elite || getStageStar(player, mark.id) > 0;
  if (look.type == MarkState::current && reachable) addPointer(mark);
  if (look.type == MarkState::current && raid)
    addProgress(mark, double(raid->progress) / raids::wholePercent);
}

// `done` is a child of `back` and is placed in its space. Anchored at the middle of its left edge,
// it grows to the right when scaled: a share of 0.25 fills the first quarter. The clamp keeps it
// from running over the end or turning around.
void ChapterPage::addProgress(const stageselectres::StageMark& mark, double share) {
  const std::string bar = art + "guild/guildraid_stageselect_progress_";
  auto back = addPicture(node, bar + "bg.png", mark.pos - Point{0, 42}, 3);
  auto done = addPicture(back, bar + "done.png", {2, back->contentSize().height / 2});
  done->setAnchor(0, 0.5);
  done->setScale(std::clamp(share, 0.0, 1.0), 1);
  done->setName("raid_progress");
}

// The plate hangs on the page and not on the icon, so its place is worked out from the mark's
// position and the icon's size.
void ChapterPage::addStars(const Sprite& icon, Point place, int stars) {
  const Size size = icon.contentSize();
  auto plate = addPicture(node, art + "stageselect_star_bg.png",
                          place + Point{size.width * 0.32, size.height * 0.42}, 3);
  plate->setCascadeOpacity(true);
  const Size room = plate->contentSize();
  for (int star = 0; star < stars; ++star) {
    // Centres the row on the plate, 16 apart: three stars stand at -16, 0 and 16 from the middle,
    // two at -8 and 8.
    const double x = room.width / 2 + (star - (stars - 1) / 2.0) * 16;
    addPicture(plate, art + "stageselect_star.png", {x, room.height / 2});
  }
}

void ChapterPage::addPointer(const stageselectres::StageMark& mark) {
  const Point above = mark.isKey() ? Point{0, 60} : Point{-1, 30};
  // Below the words of the title, which come down in wide windows.
  const double highest = 361 - getDisplayVertex().bottom;
  const Point place = mark.pos + above;
  // Only the height is limited. With the display's lower edge at 0, a key stage at y = 320 would
  // put the pointer at 380, and it is held at 361.
  pointer = addPicture(node, art + "stagepointer.png", {place.x, std::min(place.y, highest)}, 4);
  pointer->setName("next_stage");
  pointer->run(backAndForth(0.5, {0, 10}));
}

// Markers come before the pin, so where the pin overlaps a neighbouring stage that takes taps,
// that stage gets the tap. If several circles cover the point, the last in the order of play wins.
const ChapterPage::Marker* ChapterPage::pressableAt(Point point) const {
  const Marker* found = nullptr;
  for (const Marker& marker : stages) {
    if (canPress(marker.mark, marker.type, mode) && isPointInCircle(marker.mark.pos, stageRadius, point)) {
      found = &marker;
    }
  }
  if (found || !pointer || !pointer->visible()) return found;
  // Uses the pointer's present position, so the area that takes the tap moves along as it bobs.
  const Point way = point - pointer->position();
  const Size pin = pointer->contentSize();
  if (std::abs(way.x) > pin.width / 2 || std::abs(way.y) > pin.height / 2) return nullptr;
  // The search cannot come up empty, as a pointer is only made for a marker that is current.
  return &*std::ranges::find(stages, MarkState::current, &Marker::type);
}

const ChapterPage::Marker* ChapterPage::markerAt(Point point) const {
  const Marker* nearest = nullptr;
  // Starting from the radius does two jobs: markers more than 45 away are passed over, and each
  // hit narrows the limit for the rest. With markers 30 and 20 away, the second is returned.
  double least = stageRadius;
  for (const Marker& marker : stages) {
    const Point way = marker.mark.pos - point;
    const double distance = std::hypot(way.x, way.y);
    if (distance > least) continue;
    nearest = &marker;
    least = distance;
  }
  return nearest;
}

// `stage` is compared with the normal number of a mark, also on an elite page. When no mark bears
// it, nothing is added.
void ChapterPage::addGetWay(int stage) {
  for (const Marker& marker : stages) {
    if (marker.mark.id != stage) continue;
    getWay = makePageNode();
    getWay->setPosition(marker.mark.pos);
    node->addChild(getWay, 5);
    addPicture(getWay, art + "tutorial_circle.png", {})
        ->run(
            engine::repeatForever(engine::sequence({engine::scaleTo(0.65, 1.35), engine::scaleTo(0.65, 1)})));
    auto finger = addPicture(getWay, art + "tutorial_finger.png", {-4, 4}, 1);
    finger->setAnchor(0, 1);
    finger->run(backAndForth(0.65, {17.5, -17.5}));
  }
}

// May be called when no hint is shown.
void ChapterPage::removeGetWay() {
  if (getWay) getWay->removeFromParent();
  getWay = nullptr;
}

}  // namespace qv::ui
