/*
 * Decides when and where the numbers and words over units appear, and builds them as nodes that
 * move and then remove themselves. Two classes keep state by the unit's address: one books ticks
 * so that popups follow one another, the other merges quick blows into one sum. createPopup picks
 * a motion by style, asks PopupPlaces for a spot to be read in after the rise, and starts the node
 * lower by that rise so that it arrives there. An action on the node holds the shared pointer that
 * reserves the spot.
 */
#include "screens/battle/popups.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "view/numbers.h"

namespace qv::ui {

// Three calls for one unit at tick 10 get the slots 10, 12 and 14 with delays 0, 2 and 4. Each
// booked slot becomes the latest, so a caller must use the turn it takes or later popups wait for
// nothing.
PopupSpacing::Turn PopupSpacing::take(const battle::Unit& over, std::int64_t now) {
  constexpr std::int64_t gap = 2;
  Turn turn{now, 0};
  auto found = latest.find(&over);
  if (found != latest.end() && now <= found->second) {
    turn.slot = found->second + gap;
    turn.delay = turn.slot - now;
  }
  latest[&over] = turn.slot;
  return turn;
}

// Blows at ticks 10, 12, 14, 16 and 18 make one sum, as 18 - 10 is still 8; one at 20 starts anew.
// Another colour starts anew as well, and one critical blow marks the whole sum.
DamageSums::Sum& DamageSums::add(const battle::Unit& over, int amount, std::string_view colour, bool critical,
                                 std::int64_t now) {
  constexpr std::int64_t pause = 2, longest = 8;
  Sum& sum = sums[&over];
  if (sum.colour != colour || now - sum.latest > pause || now - sum.begin > longest) {
    // This also empties `shown`, so the popup of the finished sum is not taken down below and runs
    // to its end.
    sum = {.begin = now, .colour = std::string(colour)};
  }
  if (const auto shown = sum.shown.lock()) shown->removeFromParent();
  sum.latest = now;
  sum.amount += amount;
  sum.critical = sum.critical || critical;
  return sum;
}

void PopupSpacing::ended(const battle::Unit& over, std::int64_t slot) {
  // A later popup may have booked a newer slot; that booking must stay, so the entry goes only if
  // the slot is still the latest.
  auto found = latest.find(&over);
  if (found != latest.end() && found->second == slot) latest.erase(found);
}

namespace {

// A way off the place that a popup would like, and what it costs: beside a fighter stands the next, to whom
// it would seem to belong, and lower down it hides his face.
struct Shift {
  double x, y, cost;
};

std::vector<Shift> shiftsByCost() {
  constexpr double farAside = 48, farUp = 72, step = 6;
  std::vector<Shift> shifts;
  for (double x = -farAside; x <= farAside; x += step) {
    for (double y = -farUp; y <= farUp; y += step) {
      // Up is cheapest: 12 points up cost 12, down 18 and sideways 30.
      shifts.push_back({x, y, std::hypot(2.5 * x, y < 0 ? 1.5 * y : y)});
    }
  }
  // The shift of nothing comes first at cost 0. Equal costs keep the order of the loops, left
  // before right.
  std::ranges::stable_sort(shifts, {}, &Shift::cost);
  return shifts;
}

// How much of the smaller one lies under the other.
double shareCovered(const Rect& one, const Rect& other) {
  const Rect both = one.intersection(other);
  // A small box wholly inside a large one gives 1, whatever their sizes. The lower bound of 1
  // avoids dividing by an empty area.
  return both.width * both.height /
         std::max(1.0, std::min(one.width * one.height, other.width * other.height));
}

}  // namespace

PopupPlaces::Place PopupPlaces::take(Size box, Point middle, const std::vector<Rect>& bars) {
  // Nothing is read under the line of clock and markers, or beyond an edge.
  const DisplayVertex edges = getDisplayVertex();
  const double right = edges.right - box.width, top = headerHeight(edges) - 26 - box.height;
  // The clamp needs a box no wider than the screen. As the wish itself is within the limits tested
  // below, the first shift always passes and `best` is always set.
  const Point wanted{std::clamp(middle.x - box.width / 2, edges.left, right),
                     std::min(middle.y - box.height / 2, top)};
  // Half over a popup costs 500, more than the dearest shift of about 161. Half over a bar costs
  // 30, so a free place 24 points up is preferred, but not one 36 up.
  constexpr double overPopup = 1000, overBar = 60;
  static const std::vector<Shift> shifts = shiftsByCost();
  // Places whose holders are gone are dropped first, which is why the lock below is used without a
  // check.
  std::erase_if(taken, [](const auto& other) { return other.expired(); });

  Rect best;
  double least = std::numeric_limits<double>::infinity();
  for (const Shift& shift : shifts) {
    // Overlaps only add to the cost, so with the shifts sorted no later one can do better.
    if (shift.cost >= least) break;
    const Rect place{wanted.x + shift.x, wanted.y + shift.y, box.width, box.height};
    if (place.x < edges.left || place.x > right || place.y > top) continue;
    double cost = shift.cost;
    for (const auto& other : taken) cost += overPopup * shareCovered(place, *other.lock());
    for (const Rect& bar : bars) cost += overBar * shareCovered(place, bar);
    if (cost >= least) continue;
    best = place;
    least = cost;
  }
  auto place = std::make_shared<const Rect>(best);
  // Only a weak pointer stays here; the caller's copy is the reservation.
  taken.push_back(place);
  return place;
}

namespace {

constexpr double life = 0.8;

// How the popups of one style move: where they start above the ground, how large, and their way. They can be
// read after their first rise, for some seconds of their life, and drift on meanwhile.
struct Motion {
  double height;
  double scale;
  ActionPtr action;
  double rise = 0;
  double growth = 1;
  double drift = 0;
  double readable = life;
};

// Times are shares of `life`, except for gold. `rise`, `growth` and `drift` repeat what the
// actions do, and createPopup computes the box from them, so change both together.
Motion motionOf(const Popup& popup) {
  using namespace engine;
  const auto burst = [](double rise) {
    return spawn({easeExponentialOut(moveBy(life * 0.2, {0, rise})), scaleBy(life * 0.2, 2)});
  };
  if (popup.style == "heal") {
    return {.height = 100,
            .scale = 0.75,
            .action = spawn({moveBy(life, {0, 100}), fadeOut(life)}),
            .drift = 50,
            .readable = life * 0.5};
  }
  if (popup.style == "gold") {
    return {.height = 30,
            .scale = 0.75,
            .action = sequence({fadeTo(0, 0), delay(0.3),
                                spawn({easeOut(moveBy(0.625, {0, 80}), 4), fadeIn(0.625)}), delay(0.15),
                                fadeOut(0.1)}),
            .rise = 80,
            .readable = 1.1};
  }
  if (popup.style == "text") {
    return {.height = popup.height + 100,
            .scale = 0.5,
            .action = sequence({burst(50), delay(life * 0.4), fadeOut(life * 0.4)}),
            .rise = 50,
            .growth = 2,
            .readable = life * 0.8};
  }
  const double rise = popup.critical ? 70 : 45;
  return {
      .height = 75,
      .scale = popup.slight     ? 0.25
               : popup.critical ? 0.6
                                : 0.375,
      .action = sequence({burst(rise), spawn({easeIn(moveBy(life * 0.8, {0, 60}), 3), fadeOut(life * 0.8)})}),
      .rise = rise,
      .growth = 2,
      .drift = 7,
      .readable = life * 0.6};
}

}  // namespace

NodePtr createPopup(const Popup& popup, PopupPlaces& places, const std::vector<Rect>& bars,
                    std::function<void()> after) {
  std::shared_ptr<Sprite> node;
  if (popup.style == "text") {
    node = createSprite(art + "battletext/battletext_" + popup.text + "_" + popup.colour + ".png");
  } else {
    node = make<Sprite>();
    const Size row = createNumbers(node, popup.text, -2, false, popup.colour);
    node->setContentSize({row.width, 20});
    node->setAnchor(0.5, 0);  // the middle of the digits lies there
    node->setCascadeOpacity(true);
  }
  const Motion motion = motionOf(popup);
  // Gold waits before it fades in, and must not be seen before its action takes its first step.
  if (popup.style == "gold") node->setOpacity(0);
  node->setScale(motion.scale);

  const double readScale = motion.scale * motion.growth;
  const Size size{node->contentSize().width * readScale,
                  node->contentSize().height * readScale + motion.drift};
  const Point wanted = toViewPosition(popup.over, motion.height + motion.rise + motion.drift / 2);
  const PopupPlaces::Place place = places.take(size, wanted, bars);
  // Undoes the rise in advance. Plain damage 20 high is read at scale 0.75, so its box is 15 + 7 =
  // 22 high; the digits start 45 below and arrive with their middle 7.5 above the bottom of the
  // box, which leaves 7 to drift.
  node->setPosition(place->x + size.width / 2, place->y + (size.height - motion.drift) / 2 - motion.rise);
  // The place is taken for as long as this action is kept.
  node->run(engine::sequence({engine::delay(motion.readable), engine::call([place] {})}));
  node->run(engine::sequence({motion.action, engine::call(std::move(after)), engine::removeSelf()}));
  return node;
}

}  // namespace qv::ui
