/*
 * Scrolls a layer of items behind a clip rectangle. began records the press, moved drags the layer
 * once the finger has gone far enough, and ended decides between click, click outside and nothing,
 * while release lets the layer glide or spring back. A scheduled update runs beside this,
 * measuring the speed that release uses, counting long presses and moving the bar; it stops itself
 * when nothing is going on. The range of movement comes from the home position, the clip size and
 * the extent, so the extent must be set whenever the content changes size.
 */
#include "ui/draglist.h"

#include <algorithm>

#include "engine/director.h"
#include "engine/tap.h"
#include "host/protect.h"
#include "ui/basetouchnode.h"

namespace qv::ui {

namespace {

// Measured in a straight line from the press: 5 across and 4 up is about 6.4 and still a tap, 7
// and 2 is about 7.3 and a drag.
constexpr double dragTolerance = 7;
constexpr double backOutTime = 0.5;
constexpr double glideTime = 2;
// A list that got shorter springs back after so long; it may just be filled anew.
constexpr double strayLimit = 0.1;

}  // namespace

std::shared_ptr<DragList> DragList::create(const DragListInfo& info, const NodePtr& container,
                                           double zorder) {
  auto list = make<DragList>(info);
  NodePtr parent = container ? container : engine::director().topScene();
  // With neither container nor scene the list comes back without a parent, held only by the
  // caller.
  if (parent) parent->addChild(list, zorder);
  return list;
}

DragList::DragList(const DragListInfo& info)
    : cliprect(info.cliprect),
      listLayer(make<Layer>()),
      hooks(info.hooks),
      clipLayer(make<engine::ClipLayer>()),
      frame(info.rect),
      home(info.position.value_or(Point{})),
      outoffset(info.outoffset),
      noshade(info.noshade),
      isFinal(info.isFinal) {
  clipLayer->setClipRect(cliprect);
  clipLayer->addChild(listLayer);
  addChild(clipLayer, 10);
  listLayer->setPosition(home);
  createShades(info);
  if (info.message) {
    setTouchHandler(
        [this](const engine::Touch& touch) {
          doListLayerTouch(touch);
          return true;
        },
        info.priority, info.swallow);
  }
  // Made before the first extents are set, since setExtent refreshes it.
  if (info.bar) bar = std::make_unique<ScrollBar>(*this, *info.bar);
  initListWidth(0);
  initListHeight(0);
}

DragList::~DragList() {
  // The scheduled function holds a bare `this`, so it must not outlive the list.
  engine::director().scheduler().unschedule(updater);
}

void DragList::createShades(const DragListInfo& info) {
  Rect area = frame.value_or(cliprect);
  double middleX = area.x + area.width / 2, middleY = area.y + area.height / 2;
  up = createSprite(info.upShade);
  down = createSprite(info.downShade);
  left = createSprite(info.leftShade);
  right = createSprite(info.rightShade);
  down->setFlipY(true);
  right->setFlipX(true);
  for (const auto& shade : {up, down}) {
    // Stretches the picture over the area and 6 percent more: 300 over a picture of 100 gives
    // 3.18. The check avoids dividing by zero when the picture has no size.
    if (up->contentSize().width > 0) shade->setScale(area.width / up->contentSize().width * 1.06, 1);
  }
  for (const auto& shade : {left, right}) {
    if (left->contentSize().height > 0) shade->setScale(1, area.height / left->contentSize().height * 1.06);
  }
  up->setPosition(middleX, area.y + area.height - up->contentSize().height / 2);
  down->setPosition(middleX, area.y + down->contentSize().height / 2 - 2);
  left->setPosition(area.x + left->contentSize().width / 2 - 2, middleY);
  right->setPosition(area.x + area.width - left->contentSize().width / 2, middleY);
  for (const auto& shade : {up, down, left, right}) addChild(shade, 20);
  setShades(false, false, false, false);
}

// The arguments are only wishes: a direction that cannot be dragged, or a list with `noshade`,
// shows none.
void DragList::setShades(bool showUp, bool showDown, bool showLeft, bool showRight) {
  up->setVisible(showUp && vertical.canDrag && !noshade);
  down->setVisible(showDown && vertical.canDrag && !noshade);
  left->setVisible(showLeft && horizontal.canDrag && !noshade);
  right->setVisible(showRight && horizontal.canDrag && !noshade);
}

void DragList::refreshShade() {
  // A shade marks content hidden beyond that edge. At rest at home, y equals vertical.low, so
  // nothing is hidden above.
  Point position = getListPos();
  setShades(position.y > vertical.low, position.y < vertical.high,
            position.x<horizontal.high, position.x> horizontal.low);
}

void DragList::refreshAxes() {
  // Content hangs down and to the right from home, so the layer moves up and to the left to show
  // the rest. With home 0,0, a clip of 300 by 200 and an extent of 500 by 500, x runs from -200 to
  // 0 and y from 0 to 300. Content that fits has equal ends and cannot be dragged.
  horizontal = {home.x + std::min(cliprect.width - extent.width, 0.0), home.x, cliprect.width,
                extent.width > cliprect.width};
  vertical = {home.y, home.y + std::max(extent.height - cliprect.height, 0.0), cliprect.height,
              extent.height > cliprect.height};
}

void DragList::initListHeight(double height, bool needReset) {
  setExtent({extent.width, height}, needReset);
}

void DragList::initListWidth(double width, bool needReset) {
  setExtent({width, extent.height}, needReset);
}

void DragList::setExtent(Size size, bool needReset) {
  extent = size;
  // The limits come first, because the shades and the check for a stray list below read them.
  refreshAxes();
  if (needReset) reset();
  refreshShade();
  refreshHint();
  // Without a reset the position stays, and after shrinking it may lie past the new end. This only
  // notes it; update brings the list back if nothing else does in time.
  if (!needReset && isAstray()) {
    shrunk = true;
    startUpdating();
  }
  if (!bar) return;
  bar->refresh();
  if (needReset) bar->hide();
}

// Beyond its ends, with nothing that brings it back.
bool DragList::isAstray() const {
  const Point position = getListPos();
  return !pressPos && listLayer->runningActions() == 0 &&
         (horizontal.outside(position.x) || vertical.outside(position.y));
}

bool DragList::isFlying() const {
  // A running movement alone is not enough: the slow end of a glide does not count as flight.
  return listLayer->runningActions() > 0 && !(speedX.isSlow() && speedY.isSlow());
}

void DragList::onEnter() {
  Layer::onEnter();
  // What was under way when another screen came goes on.
  startUpdating();
}

void DragList::reset() {
  // A movement still running would carry the layer away from home again.
  listLayer->stopAllActions();
  listLayer->setPosition(home);
}

void DragList::addItem(const NodePtr& node, std::optional<Point> position) {
  if (!node) return;
  if (position) node->setPosition(*position);
  listLayer->addChild(node);
  refreshHint();
}

void DragList::clearList() {
  // The pressed element may be among those removed, so the coming release must neither click it
  // nor cancel its press.
  pressElement = 0;
  listLayer->removeAllChildren();
}

void DragList::sayWhenEmpty(const std::string& text, engine::Color3 color) {
  const Rect& area = frame ? *frame : cliprect;
  if (hint) hint->removeFromParent();
  hint = addText(shared_from_this(), text, {area.x + area.width / 2, area.y + area.height / 2},
                 {.size = 18, .color = color, .anchor = middleAnchor, .z = 11});
  hint->setAlignment(HorizontalAlignment::Center, VerticalAlignment::Center);
  hint->setDimensions({area.width * 0.8, 0});
  refreshHint();
}

void DragList::refreshHint() {
  if (!hint) return;
  const auto& items = listLayer->children();
  // Goes by visible items, so a list whose items are all hidden shows the hint too.
  hint->setVisible(
      std::none_of(items.begin(), items.end(), [](const auto& item) { return item->visible(); }));
}

void DragList::setListPos(Point position) {
  listLayer->setPosition(position);
  refreshShade();
}

Rect DragList::getTouchArea() const {
  const Rect& area = frame ? *frame : cliprect;
  Point origin = convertToWorld(area.origin());
  return {origin.x, origin.y, area.width, area.height};
}

Rect DragList::getTouchAreaWithOffset() const {
  Rect area = getTouchArea();
  // The offset is added on each side: 10 by 5 turns an area of 100 by 50 into 120 by 60.
  return {area.x - outoffset.width, area.y - outoffset.height, area.width + 2 * outoffset.width,
          area.height + 2 * outoffset.height};
}

void DragList::refreshClipRect(double scale) {
  clipLayer->setClipRect({cliprect.x * scale, cliprect.y * scale, std::max(cliprect.width * scale, 0.0),
                          std::max(cliprect.height * scale, 0.0)});
}

void DragList::registerLongPressHandler(const std::string& key, std::function<void(Point)> handler,
                                        double delay) {
  // A second handler under the same key replaces the first. The entries are shared, so a copy of
  // the map still sees the same `fired`.
  longPressHandlers[key] = std::make_shared<LongPress>(LongPress{std::move(handler), delay});
}

void DragList::doListLayerTouch(const engine::Touch& touch) {
  // Hooks called on the way may remove the list, so it is kept alive until the call ends.
  auto self = shared_from_this();
  if (touch.phase == engine::TouchPhase::Began) {
    // A list that cannot be seen is not there for the finger.
    if ((!pressing || touch.finger == finger) && visibleInTree()) began(touch);
    return;
  }
  // One finger at a time: others are ignored until the one that began has ended.
  if (!pressing || touch.finger != finger) return;
  lastTouch = touch.point;
  if (touch.phase == engine::TouchPhase::Moved) {
    moved(touch.point);
  } else {
    ended(touch.point, touch.phase == engine::TouchPhase::Cancelled);
  }
}

void DragList::cancelTouch() {
  auto self = shared_from_this();
  // There is no touch point to go by here, so the last known one is used.
  if (pressing) ended(lastTouch, true);
}

void DragList::began(const engine::Touch& touch) {
  finger = touch.finger;
  lastTouch = touch.point;
  pressing = true;
  dragging = false;
  isLongPress = false;
  flightStopped = false;
  pressElement = 0;
  pressPos.reset();
  lastDrag.reset();
  // A press outside still counts as `pressing` but leaves `pressPos` empty, so it cannot drag, and
  // its release can only become a click outside.
  if (!getTouchArea().contains(touch.point)) return;
  pressPos = touch.point;
  pressTime = 0;
  // Marked as already fired for the wheel, so that scrolling with it never counts as a long press.
  for (auto& [key, press] : longPressHandlers) press->fired = touch.wheel;
  // A finger that stops a list in full flight means to stop it, not to press what happens to be there.
  flightStopped = isFlying();
  if (listLayer->runningActions() > 0 && !flightStopped) {
    // Forgets the speed of a slow glide or a spring back, so that it does not push the list on
    // release.
    speedX.stop();
    speedY.stop();
  }
  listLayer->stopAllActions();
  startUpdating();
  if (hooks.doPressIn && !flightStopped && !touch.wheel && !(isFinal && isHasty()))
    pressElement = hooks.doPressIn(touch.point);
}

void DragList::moved(Point point) {
  if (!pressPos) return;
  // Stays set until the next press, so coming back to the starting point does not turn a drag into
  // a click.
  if (distance(*pressPos, point) > dragTolerance && (horizontal.canDrag || vertical.canDrag)) dragging = true;
  if (!dragging) return;
  if (hooks.onSwitchToDragMode) hooks.onSwitchToDragMode();
  setShades(true, true, true, true);
  if (hooks.cancelClickIn && pressElement) hooks.cancelClickIn(point, pressElement);
  if (bar && lastDrag && getTouchArea().contains(point)) bar->show();
  // The first step is zero, so the list does not jump by the distance that the finger needed to
  // start the drag.
  Point step = lastDrag ? point - *lastDrag : Point{};
  lastDrag = point;
  Point position = getListPos();
  if (vertical.canDrag) position.y += vertical.step(position.y, step.y);
  if (horizontal.canDrag) position.x += horizontal.step(position.x, step.x);
  listLayer->setPosition(position);
}

void DragList::ended(Point point, bool cancelled) {
  pressing = false;
  refreshShade();
  // Press and element are taken out before any hook runs, so a hook that cancels the touch or
  // clears the list finds nothing left to end.
  auto start = std::exchange(pressPos, std::nullopt);
  const int element = std::exchange(pressElement, 0);
  const bool clicked =
      element && !cancelled && !dragging && !isLongPress && start && getTouchArea().contains(point);
  if (start) release();
  if (hooks.cancelPressIn && element) hooks.cancelPressIn(point, element);
  if (hooks.doClickIn && clicked) engine::runTap([&] { hooks.doClickIn(point, element); });
  if (!hooks.doClickOut || cancelled) return;
  const Rect area = getTouchAreaWithOffset();
  // Fires only if the finger let go outside the widened area and did not come from a press inside
  // the list.
  if (!area.contains(point) && !(start && area.contains(*start))) hooks.doClickOut(point);
}

void DragList::release() {
  Point position = getListPos();
  Point target = position;
  bool backOut = false;
  if (vertical.canDrag) {
    target.y = vertical.restingPlace(position.y, speedY.value());
    // A list past its end on either axis springs back in 0.5 seconds; otherwise both axes glide
    // for 2.
    backOut = vertical.outside(position.y);
  }
  if (horizontal.canDrag) {
    target.x = horizontal.restingPlace(position.x, speedX.value());
    backOut = backOut || horizontal.outside(position.x);
  }
  listLayer->stopAllActions();
  // No movement is started when there is nowhere to go, so update can come to rest.
  if (target == position) return;
  listLayer->run(backOut ? engine::easeBackOut(engine::moveTo(backOutTime, target))
                         : engine::easeExponentialOut(engine::moveTo(glideTime, target)));
}

void DragList::springBack() {
  // Uses speed 0, so only the limits decide the target. The running movement then makes isAstray
  // false, which clears `shrunk` in the next update and keeps this from starting over.
  const Point position = getListPos();
  listLayer->run(engine::easeBackOut(engine::moveTo(
      backOutTime, {horizontal.restingPlace(position.x, 0), vertical.restingPlace(position.y, 0)})));
}

void DragList::startUpdating() {
  // Calling it again while it runs changes nothing, and the speeds measured so far are kept.
  if (updater) return;
  speedX.start();
  speedY.start();
  updater = engine::director().scheduler().schedule([this](double dt) { update(dt); });
}

// Measures the speed, counts long presses and moves the bar, for as long as anything is going on.
void DragList::update(double dt) {
  shrunk = shrunk && isAstray();
  // Any touch or movement sets the time back to 0. With frames of 0.04 seconds the list springs
  // back on the third, at 0.12.
  strayTime = shrunk ? strayTime + dt : 0;
  if (strayTime > strayLimit) springBack();
  const bool held = pressPos || listLayer->runningActions() > 0;
  if (bar) bar->follow(held);
  if (!pressPos) refreshShade();
  // A visible bar keeps the updates going after the list has stopped, because follow is called
  // only from here. Off the screen they end in any case, and onEnter starts them again.
  if (!isRunning() || (!held && !shrunk && !(bar && bar->visible()))) {
    engine::director().scheduler().unschedule(updater);
    updater = 0;
    return;
  }
  const Point position = getListPos();
  speedX.sample(position.x, dt);
  speedY.sample(position.y, dt);
  if (pressPos && !dragging) countLongPress(dt);
}

void DragList::countLongPress(double dt) {
  pressTime += dt;
  auto self = shared_from_this();
  // A copy, since handlers may clear the list of them.
  const auto all = longPressHandlers;
  for (const auto& [key, press] : all) {
    if (press->fired || pressTime <= press->delay) continue;
    // Set before the call, so each handler runs once a press even if it fails. `isLongPress` then
    // keeps the release from being a click.
    press->fired = true;
    isLongPress = true;
    host::protect([&, press = press] { press->handler(*pressPos); });
    // The handler may have ended the touch, and the next one would read an empty `pressPos`.
    if (!pressPos) return;
  }
}

}  // namespace qv::ui
