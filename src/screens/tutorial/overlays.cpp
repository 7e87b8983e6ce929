#include "screens/tutorial/overlays.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <string>
#include <utility>

#include "core/localstring.h"
#include "core/text.h"
#include "engine/scene.h"
#include "engine/tap.h"
#include "screens/tutorial/clearview.h"
#include "ui/back.h"
#include "ui/ontop.h"
#include "view/geometry.h"
#include "view/placement.h"
#include "view/sound.h"

namespace qv::tutorial {

namespace {

constexpr double fadeInTime = 0.2, fadeOutTime = 0.5;
constexpr double beat = 0.65;  // seconds from one end of the finger's way to the other
constexpr double overlayTextSize = 20;
constexpr Color3 bubbleColor{253, 246, 143}, announceColor{103, 47, 0};

std::string picture(const std::string& name) {
  return "UI/alpha/HVGA/" + name + ".png";
}

struct BubbleKind {
  const char* picture;
  Size size;
  double textWidth;
  double gapAbove;  // from an arrow that points up or down
};
constexpr BubbleKind bigBubble{"tutorial_bubble_big", {174, 134}, 125, 70};
constexpr BubbleKind smallBubble{"tutorial_bubble_small", {172, 90}, 110, 50};
constexpr double gapBeside = 90;

// From the target to the bubble, when the arrow points that way.
Point bubblePlace(Step::Side direction, const BubbleKind& kind) {
  switch (direction) {
    case Step::Side::left:
      return {gapBeside, 0};
    case Step::Side::bottom:
      return {0, kind.gapAbove};
    case Step::Side::top:
      return {0, -kind.gapAbove};
    default:
      return {-gapBeside, 0};
  }
}

std::shared_ptr<Sprite> createArrow(Step::Side direction) {
  const char* name = direction == Step::Side::left    ? "tutorial_arrow_left"
                     : direction == Step::Side::right ? "tutorial_arrow_right"
                                                      : "tutorial_arrow_down";
  auto arrow = createSprite(picture(name));
  arrow->setFlipY(direction == Step::Side::top);
  return arrow;
}

// How the circle lies around its target, and where the finger taps.
struct Ring {
  Point middle;
  Size scale{1, 1};
  double growth = 1.35;
  Point finger;
};
constexpr double ringInPicture = 0.84;  // the rest of the picture is room

// A wide button has words in its middle: the ring goes round them, and the finger stays beside them.
Ring ringAround(Size target, Size circle, bool isText) {
  if (target.width <= 1.5 * target.height) {
    // Around a small button it leaves what stands beside it.
    constexpr double room = 20, smallest = 0.7;
    const double side = std::max(target.width, target.height) + room;
    const double scale = std::clamp(side / (ringInPicture * circle.width), smallest, 1.0);
    return {.scale = {scale, scale}};
  }
  // Lines without a button reach into the corners.
  if (isText) target.height *= 1.8;
  constexpr double gap = 4;
  return {.scale = {(target.width + gap) / (ringInPicture * circle.width),
                    (target.height + gap) / (ringInPicture * circle.height)},
          .growth = 1.1,
          .finger = {0.25 * target.width, 8}};
}

// The smallest ring that holds most of the target and the whole name below it: it goes through a point near
// the top of the one and through the lower corners of the other. Its middle stays on the target.
Ring ringWithName(double radius, const Rect& name, Size circle) {
  constexpr double gap = 9;
  const double top = 0.75 * radius, bottom = name.y - gap;
  const double x = (name.x + name.width / 2) / 2, halfWidth = name.width / 2 + std::abs(x) + gap;
  const double y =
      std::max(-0.4 * radius, (top * top - bottom * bottom - halfWidth * halfWidth) / (2 * (top - bottom)));
  const double scale = 2 * std::hypot(halfWidth, y - bottom) / (ringInPicture * circle.width);
  return {.middle = {x, y}, .scale = {scale, scale}, .growth = 1.1};
}

constexpr double fingerLength = 66, fingerWay = 13.5;

// Of the places on and beside the target the nearest where the finger is whole and hides the fewest words.
Point fingerPlace(Point wanted, Point target, Size reach, double side) {
  constexpr double far = 50;
  const double edge = getDisplayVertex().bottom;
  const ClearView view;
  Point best = wanted;
  double least = std::numeric_limits<double>::max();
  for (double right : {0.0, 0.25, 0.5}) {
    for (double up : {0.0, 0.25, 0.5, 0.75, 1.0}) {
      const Point tip = wanted + Point{side * right * (reach.width - std::abs(wanted.x)), up * reach.height};
      const Point corner = target + tip + Point{side > 0 ? 0 : -fingerLength, -fingerLength};
      // Its share below the window.
      const double cut = std::max(0.0, edge + fingerWay - corner.y) / fingerLength;
      const double cost = view.wordsHiddenBy({corner.x, corner.y, fingerLength, fingerLength}) + 2 * cut +
                          distance(tip, wanted) / far;
      if (cost >= least) continue;
      least = cost;
      best = tip;
    }
  }
  return best;
}

}  // namespace

Pointer::Pointer(const Step& step, const TeachTarget& target)
    : StepLayer(step, StepTarget(target, step)), marks(make<Node>()) {
  setName(step.key);
  if (!this->target.isAnything()) return;
  marks->setCascadeOpacity(true);
  addChild(marks);
  std::optional<Rect> name = getNodeSize(target.caption);
  if (name) {
    const Point center = this->target.center();
    name->x -= center.x;
    name->y -= center.y;
  }
  addFinger(name);
  if (!step.text.empty()) addBubble();
  marks->setOpacity(0);
  marks->run(engine::fadeIn(fadeInTime));
  if (step.duration > 0)
    run(engine::sequence({engine::delay(step.duration), engine::call([this] { fadeAway(); })}));
  hearTaps();
}

void Pointer::addFinger(const std::optional<Rect>& name) {
  const Point place = step.text.empty() ? step.offset : Point{};
  const auto circle =
      addPicture(marks, picture(step.bigCircle ? "tutorial_circle_big" : "tutorial_circle"), place);
  circle->setName("pointer");
  const Rect area = target.area();
  const Ring ring = name             ? ringWithName(area.width / 2, *name, circle->contentSize())
                    : step.bigCircle ? Ring{}
                                     : ringAround(area.size(), circle->contentSize(), target.isText());
  circle->setPosition(place + ring.middle);
  const auto [width, height] = ring.scale;
  circle->setScale(width, height);
  circle->run(engine::repeatForever(
      engine::sequence({engine::scaleTo(beat, ring.growth * width, ring.growth * height),
                        engine::scaleTo(beat, width, height)})));
  finger = addPicture(marks, picture("tutorial_finger"), {}, 1);
  const auto point = [this, place, beside = ring.finger] { pointFinger(place, beside); };
  point();
  // Lists fill and pages turn while it comes.
  run(engine::sequence({engine::delay(arrivalTime), engine::call(point)}));
}

void Pointer::pointFinger(Point middle, Point beside) {
  const auto tipFrom = [&](double side) {
    const Point usual = middle + Point{side * beside.x, beside.y};
    return fingerPlace(usual, target.center(), target.area().size() * 0.5, side);
  };
  double side = step.fingerBeLeft ? -1 : 1;
  Point tip = tipFrom(side);
  // Where the window ends beside the target, it comes from the other side.
  if (target.center().x + tip.x + side * fingerLength > getDisplayVertex().right) tip = tipFrom(side = -1);
  const Point away = tip + Point{side * fingerWay, -fingerWay};
  if (std::exchange(fingerAway, away) == away) return;
  finger->setFlipX(side < 0);
  finger->setAnchor(side < 0 ? 1 : 0, 1);
  finger->setPosition(tip + Point{-4, 4});
  finger->stopAllActions();
  finger->run(engine::repeatForever(
      engine::sequence({engine::moveTo(beat, away), engine::moveTo(beat, tip + Point{side * -4, 4})})));
}

void Pointer::addBubble() {
  const BubbleKind& kind = step.smallBubble ? smallBubble : bigBubble;
  const auto arrow = createArrow(step.arrowDirection);
  arrow->setPosition(step.offset);
  marks->addChild(arrow);

  const auto board = createScale9Sprite(picture(kind.picture), Rect{60, 62, 54, 10});
  const auto words = createLabelTTF(T(LSTR(step.text)), overlayTextSize);
  setLabelColor(words, bubbleColor);
  setLabelStroke(words, {103, 47, 0}, 1);
  if (!step.oneLine) words->setDimensions({kind.textWidth, 0});
  constexpr double margin = 35;
  Size size = kind.size;
  if (words->contentSize().width + margin > size.width) {
    size.width = words->contentSize().width + margin;
  } else {
    size.height = std::max(size.height, words->contentSize().height);
  }
  board->setContentSize(size);
  board->setCascadeOpacity(true);
  words->setPosition(getCenterPos(board));
  board->addChild(words);
  marks->addChild(board);
  bubble = board;
  besideTarget = step.offset + bubblePlace(step.arrowDirection, kind);
}

void Pointer::follow() {
  const Point center = target.center();
  marks->setPosition(convertToNode(center));
  if (!bubble) return;
  // A bubble at the edge moves in, so that all of its words can be read.
  const DisplayVertex shown = getDisplayVertex();
  const double halfWidth = bubble->contentSize().width / 2;
  const double x = std::clamp(center.x + besideTarget.x, shown.left + halfWidth,
                              std::max(shown.left + halfWidth, shown.right - halfWidth));
  bubble->setPosition(x - center.x, besideTarget.y);
  // Without its target in sight it would speak of nothing.
  bubble->setVisible(center.x >= shown.left && center.x <= shown.right);
}

void Pointer::tapped() {
  removeTouchHandler();
  fadeAway();
}

void Pointer::fadeAway() {
  marks->stopAllActions();
  marks->run(engine::sequence({engine::fadeOut(fadeOutTime), engine::call([this] { removeFromParent(); })}));
}

Announcement::Announcement(const Step& step) : panel(make<Layer>()) {
  setName("announcement");
  const auto shade = make<engine::ColorLayer>(Color4{0, 0, 0, 150});
  ui::markWayOut(shade);  // a tap anywhere goes on
  addChild(shade);
  addChild(panel);
  const Size screen = visibleSize();
  const Point middle{screen.width / 2, screen.height / 2};
  const Point emblem = middle + Point{0, 50}, plate = middle - Point{0, 85};
  addPicture(panel, picture("unlock_bg"), plate);
  const auto light = addPicture(panel, picture("lettherebelight"), emblem);
  light->setScale(0.8);
  light->run(engine::repeatForever(engine::rotateBy(5, 360)));
  if (!step.effect.empty()) {
    if (const auto effect = createFcaNode(step.effect)) {
      // It is that of a building, which stands above its place on the map.
      effect->setPosition(emblem - Point{0, 25});
      effect->setScale(step.effectScale);
      panel->addChild(effect);
    }
  } else if (!step.icon.empty()) {
    addPicture(panel, step.icon, emblem);
  }
  const auto words = addText(panel, T(LSTR(step.text)), plate,
                             {.size = overlayTextSize, .color = announceColor, .anchor = middleAnchor});
  words->setDimensions({340, 0});
  words->setRoom({0, 60});

  setTouchHandler(
      [this](const engine::Touch& touch) {
        if (touch.phase == engine::TouchPhase::Ended) engine::runTap([this] { close(); });
        return true;
      },
      -305, true);
}

void Announcement::open(double z) {
  constexpr double growTime = 0.2;
  openOnTop(shared_from_this(), z);
  panel->setScale(0);
  playEffect(sound("tutorial", "exhibition"));
  panel->run(engine::easeBackOut(engine::scaleTo(growTime, 1)));
}

void Announcement::close() {
  constexpr double shrinkTime = 0.2;
  // It goes on keeping touches away until it has gone.
  setTouchHandler([](const engine::Touch&) { return true; }, -305, true);
  panel->stopAllActions();
  leaveTop(shared_from_this());
  panel->run(engine::sequence(
      {engine::easeBackIn(engine::scaleTo(shrinkTime, 0)), engine::call([this] { removeFromParent(); })}));
}

}  // namespace qv::tutorial
