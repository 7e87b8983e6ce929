/*
 * Shows buttons with up to three looks and follows one finger from press to release. The menu
 * takes a touch only if it begins on an enabled, visible item, shows that item pressed while the
 * finger is over it, and activates it if the touch ends there. A toggle changes its state before
 * the handler runs.
 */
#include "engine/menu.h"

#include "engine/director.h"
#include "engine/tap.h"
#include "host/protect.h"

namespace engine {

MenuItem::MenuItem(NodePtr normal, NodePtr pressed, NodePtr disabled) {
  markButton();
  setAnchor(0.5, 0.5);
  setCascadeOpacity(true);
  setCascadeColor(true);
  setLooks(std::move(normal), std::move(pressed), std::move(disabled));
}

void MenuItem::setLooks(NodePtr normal, NodePtr pressed, NodePtr disabled) {
  for (const NodePtr& old : {normalLook, pressedLook, disabledLook}) {
    if (old) old->removeFromParent();
  }
  normalLook = std::move(normal);
  // A missing look is replaced by the normal one, so one node may stand in several places.
  pressedLook = pressed ? std::move(pressed) : normalLook;
  disabledLook = disabled ? std::move(disabled) : normalLook;
  for (const NodePtr& look : {normalLook, pressedLook, disabledLook}) {
    // The check for a parent keeps a shared look from being added twice.
    if (look && !look->parent()) addChild(look);
  }
  refresh();
}

void MenuItem::refresh() {
  const NodePtr& shown = !active ? disabledLook : down ? pressedLook : normalLook;
  for (const NodePtr& look : {normalLook, pressedLook, disabledLook}) {
    // Compares nodes, not roles, so a shared look stays visible.
    if (look) look->setVisible(look == shown);
  }
  if (!shown) return;
  // A mirrored look has a negative scale: 80 wide at -0.5 takes up 40.
  setContentSize({shown->contentSize().width * std::abs(shown->scaleX()),
                  shown->contentSize().height * std::abs(shown->scaleY())});
  shown->setAnchor(0.5, 0.5);
  shown->setPosition(contentSize().width / 2, contentSize().height / 2);
}

void MenuItem::setEnabled(bool enabled) {
  active = enabled;
  refresh();
}

void MenuItem::setPressed(bool pressed) {
  if (down == pressed) return;
  down = pressed;
  refresh();
}

void MenuItem::activate() {
  if (!active || !onTap) return;
  // The handler may remove this item, which has to last until the call is over.
  KeepAlive keep(this);
  // A copy, since the function may put another in its place.
  auto tapped = onTap;
  host::protect([&] { runTap(tapped); });
}

MenuToggle::MenuToggle(State first, State second)
    : MenuItem(first.normal, first.pressed), states{std::move(first), std::move(second)} {}

void MenuToggle::select(int index) {
  if (index == state || index < 0 || index > 1) return;
  state = index;
  setLooks(states[state].normal, states[state].pressed, nullptr);
}

void MenuToggle::activate() {
  // A second click would undo the first.
  if (!enabled() || director().touches().intent() == TouchDispatcher::Intent::repeated) return;
  // First the change, so that the handler already meets the new state.
  select(1 - state);
  MenuItem::activate();
}

Menu::Menu(std::vector<std::shared_ptr<MenuItem>> items, int priority) {
  setCascadeOpacity(true);
  setCascadeColor(true);
  for (const auto& item : items) addItem(item);
  setTouchHandler([this](const Touch& touch) { return onTouch(touch); }, priority, true);
}

void Menu::addItem(const std::shared_ptr<MenuItem>& item) {
  // Keeps the item's own z; the check avoids reading it from a null item.
  addChild(item, item ? item->z() : 0);
}

std::shared_ptr<MenuItem> Menu::itemAt(Point point) const {
  if (!visibleInTree()) return nullptr;
  for (const NodePtr& child : children()) {
    auto item = std::dynamic_pointer_cast<MenuItem>(child);
    if (item && item->visible() && item->enabled() &&
        item->touchRect().contains(item->convertToNode(point))) {
      return item;
    }
  }
  return nullptr;
}

bool Menu::onTouch(const Touch& touch) {
  if (touch.phase == TouchPhase::Began) {
    // While one finger is held, others are refused, and so is the wheel.
    auto item = finger || touch.wheel ? nullptr : itemAt(touch.point);
    if (!item) return false;
    finger = touch.finger;
    held = item;
    item->setPressed(true);
    return true;
  }
  // Held weakly, as the item may be gone or moved to another parent before the finger lifts.
  auto item = held.lock();
  bool inside =
      item && item->parent() == this && item->touchRect().contains(item->convertToNode(touch.point));
  if (touch.phase == TouchPhase::Moved) {
    // Sliding off releases the look, and sliding back presses it again.
    if (item) item->setPressed(inside);
    return true;
  }
  if (item) item->setPressed(false);
  // Cleared before the item is activated, so the menu is ready for the next touch whatever the
  // handler does.
  held.reset();
  finger.reset();
  // A touch that finishes in another phase releases the item without a tap.
  if (touch.phase == TouchPhase::Ended && inside) item->activate();
  return true;
}

}  // namespace engine
