#include "engine/touchdispatcher.h"

#include <algorithm>
#include <utility>

#include "engine/director.h"
#include "host/protect.h"

namespace engine {

namespace {

using Listeners = std::vector<std::weak_ptr<Node>>;

// Two clicks that follow each other so soon and so closely are a double click.
constexpr double clickPause = 1;
// Some click on and on. After so long they have seen what is there now.
constexpr double clickPatience = 2;
constexpr double clickDistance = 12;
constexpr double dragDistance = 7;

// Buttons may answer a little beside their picture.
bool isUnder(const Node& node, Point point) {
  constexpr double margin = 5;
  const Rect& area = node.messageRect();
  const Size size = area.width > 0 && area.height > 0 ? area.size() : node.contentSize();
  const Point inside = node.convertToNode(point) - area.origin();
  return Rect{-margin, -margin, size.width + 2 * margin, size.height + 2 * margin}.contains(inside);
}

void gatherButtons(const NodePtr& node, Point point,
                   std::vector<std::pair<std::weak_ptr<Node>, std::string>>& found) {
  if (!node->visible()) return;
  if (node->isButton() && isUnder(*node, point)) found.emplace_back(node, node->name());
  for (const NodePtr& child : node->children()) gatherButtons(child, point, found);
}

bool isShade(const Node& node) {
  return node.visible() && node.opacity() > 0 && node.contentSize().width >= screenSize.width &&
         dynamic_cast<const ColorLayer*>(&node);
}

// Itself, or by what lies lowest in it.
bool darkens(const Layer& layer) {
  return isShade(layer) || (!layer.children().empty() && isShade(*layer.children().front()));
}

}  // namespace

void TouchDispatcher::add(Layer& layer) {
  remove(layer);
  layer.registered = true;
  layers.push_back(&layer);
}

void TouchDispatcher::remove(Layer& layer) {
  release(layer);
  std::erase(layers, &layer);
}

void TouchDispatcher::release(Layer& layer) {
  std::vector<Touch> lost;
  std::erase_if(claims, [&](const Claim& claim) {
    if (claim.layer != &layer) return false;
    lost.push_back({TouchPhase::Cancelled, claim.last, claim.finger});
    return true;
  });
  if (lost.empty() || !layer.touchHandler) return;
  KeepAlive keep(&layer);
  auto handler = layer.touchHandler;
  for (const Touch& touch : lost) host::protect([&] { handler(touch); });
}

bool TouchDispatcher::listens(const Layer& layer) {
  return layer.isRunning() && layer.touches && layer.touchHandler;
}

bool TouchDispatcher::liesBehind(const Node& node, bool (*counts)(const Layer&)) const {
  return std::any_of(layers.begin(), layers.end(), [&](const Layer* layer) {
    return layer->swallows && listens(*layer) && counts(*layer) && layer->visibleInTree() &&
           node.liesBehind(*layer);
  });
}

bool TouchDispatcher::isShaded(const Node& node) const {
  return liesBehind(node, darkens);
}

bool TouchDispatcher::isCovered(const Node& node) const {
  return liesBehind(node, [](const Layer& layer) {
    return dynamic_cast<const ColorLayer*>(&layer) != nullptr || darkens(layer);
  });
}

// Layers that stay together in the order of touches: one alone, or a swallowing one behind what lies in it.
struct TouchDispatcher::Group {
  int priority;
  std::vector<Layer*> layers;
};

// Finds the groups from the top of the picture downwards.
void TouchDispatcher::gather(const NodePtr& node, std::vector<Group>& groups) {
  auto* layer = dynamic_cast<Layer*>(node.get());
  if (layer && !layer->touches) return;
  if (layer && !listens(*layer)) layer = nullptr;
  std::vector<Group> inside;
  std::vector<Group>& scope = layer && layer->swallows ? inside : groups;
  const auto& children = node->children();
  for (auto child = children.rbegin(); child != children.rend(); ++child) gather(*child, scope);
  if (!layer) return;
  Group whole{layer->priority, sorted(inside)};
  whole.layers.push_back(layer);
  groups.push_back(std::move(whole));
}

std::vector<Layer*> TouchDispatcher::sorted(std::vector<Group>& groups) {
  std::stable_sort(groups.begin(), groups.end(),
                   [](const Group& left, const Group& right) { return left.priority < right.priority; });
  std::vector<Layer*> order;
  for (const Group& group : groups) order.insert(order.end(), group.layers.begin(), group.layers.end());
  return order;
}

bool TouchDispatcher::Click::reached(const Node& layer) const {
  return std::any_of(layers.begin(), layers.end(),
                     [&](const std::weak_ptr<Node>& known) { return known.lock().get() == &layer; });
}

bool TouchDispatcher::Click::knows(const Node& button) const {
  return std::any_of(buttons.begin(), buttons.end(), [&](const auto& known) {
    return known.first.lock().get() == &button || (!button.name().empty() && known.second == button.name());
  });
}

void TouchDispatcher::notice(const Touch& touch) {
  const bool clicksOn = click && !touch.wheel && !touch.key && touch.finger == click->finger &&
                        now - click->last < clickPause && distance(touch.point, click->point) < clickDistance;
  repeats = clicksOn && now - click->time < clickPatience;
  present = Click{now, touch.point, touch.finger};
  gatherButtons(director().runningScene(), touch.point, present->buttons);
  if (!clicksOn) first = present;
  isSecond = clicksOn && (now - counted < clickPause || !hitsSameButton(*first));
  if (!isSecond) counted = now;
  // Who clicks on after a click in vain, at a button like the first, leaves one screen after another.
  const bool wasInVain = repeats && click->last > click->time;
  if (wasInVain && now - click->time >= clickPause && hitsSameButton(*click)) repeats = false;
}

// Whether all that the player could press now is what he could press with that click.
bool TouchDispatcher::hitsSameButton(const Click& before) const {
  bool isSame = false;
  for (const auto& [button, name] : present->buttons) {
    const NodePtr node = button.lock();
    if (isCovered(*node)) continue;
    if (!before.knows(*node)) return false;
    isSame = true;
  }
  return isSame;
}

// A button that is made anew at every change still is the same for the player.
bool TouchDispatcher::missed(const Node& button) {
  if (!repeats) return false;
  const bool seen = click->knows(button);
  if (!seen) lose();
  return !seen;
}

bool TouchDispatcher::missedOutside() {
  if (repeats) lose();
  return repeats;
}

void TouchDispatcher::dispatch(const Touch& touch) {
  if (touch.phase == TouchPhase::Began) {
    began(touch);
    return;
  }
  // Whoever drags has not clicked.
  if (touch.phase == TouchPhase::Moved && click && touch.finger == click->finger &&
      distance(touch.point, click->point) > dragDistance)
    click.reset();
  Listeners holders;
  for (const Claim& claim : claims) {
    if (claim.finger == touch.finger) holders.push_back(claim.layer->weak_from_this());
  }
  for (const auto& holder : holders) {
    auto layer = std::static_pointer_cast<Layer>(holder.lock());
    auto claim = std::find_if(claims.begin(), claims.end(), [&](const Claim& claim) {
      return claim.finger == touch.finger && claim.layer == layer.get();
    });
    if (!layer || claim == claims.end()) continue;
    claim->last = touch.point;
    // Over before its handler runs, which may take the layer away.
    if (touch.phase != TouchPhase::Moved) claims.erase(claim);
    if (!listens(*layer)) continue;
    KeepAlive keep(layer.get());
    auto handler = layer->touchHandler;
    host::protect([&] { handler(touch); });
  }
  if (touch.phase != TouchPhase::Moved) repeats = isSecond = false;
}

void TouchDispatcher::began(const Touch& touch) {
  // Its last end was never told, as when a second mouse presses too. Whoever still waits for it lets go.
  dispatch({TouchPhase::Cancelled, touch.point, touch.finger});
  const auto scene = director().runningScene();
  if (!scene) return;
  Listeners asked;
  const auto& shown = scene->children();
  for (auto child = shown.rbegin(); child != shown.rend(); ++child) {
    std::vector<Group> groups;
    gather(*child, groups);
    for (Layer* layer : sorted(groups)) asked.push_back(layer->weak_from_this());
  }

  notice(touch);
  for (const auto& one : asked) {
    auto layer = std::static_pointer_cast<Layer>(one.lock());
    if (!layer || !listens(*layer)) continue;
    // One that is hidden knows by itself that it takes nothing, and may come into sight by this click.
    const bool isSeen = layer->visibleInTree();
    if (repeats && isSeen && !click->reached(*layer)) {
      lose();
      if (layer->swallows) break;
      continue;
    }
    if (present && isSeen) present->layers.push_back(layer);
    KeepAlive keep(layer.get());
    auto handler = layer->touchHandler;
    bool claimed = false;
    host::protect([&] { claimed = handler(touch); });
    if (!claimed) continue;
    // The handler may have switched its layer off or removed it; it still keeps others from the touch.
    if (listens(*layer)) claims.push_back({touch.finger, layer.get(), touch.point});
    if (layer->swallows) break;
  }
  // Who clicks on is heard again once the pause is over.
  if (!present && !repeats) click.reset();
  if (!present && click) click->last = now;
  if (present && !touch.wheel && !touch.key) click = std::exchange(present, std::nullopt);
}

void TouchDispatcher::key(std::string_view event) {
  Listeners asked;
  for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer) {
    if ((*layer)->isRunning() && (*layer)->keyHandler) asked.push_back((*layer)->weak_from_this());
  }
  for (const auto& one : asked) {
    auto layer = std::static_pointer_cast<Layer>(one.lock());
    if (!layer || !layer->isRunning() || !layer->keyHandler) continue;
    KeepAlive keep(layer.get());
    auto handler = layer->keyHandler;
    host::protect([&] { handler(event); });
  }
}

}  // namespace engine
