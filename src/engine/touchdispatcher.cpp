#include "engine/touchdispatcher.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "engine/director.h"
#include "host/protect.h"

namespace engine {

namespace {

using Listeners = std::vector<std::weak_ptr<Node>>;

// Clicks that follow each other so soon and so closely belong together.
constexpr double clickPause = 1;
constexpr double clickDistance = 12;
constexpr double dragDistance = 7;
// The second click of a double click comes sooner.
constexpr double doubleClickTime = 0.45;

// Buttons may answer a little beside their picture.
bool isUnder(const Node& node, Point point) {
  constexpr double margin = 5;
  const Rect& area = node.messageRect();
  const Size size = area.width > 0 && area.height > 0 ? area.size() : node.contentSize();
  const Point inside = node.convertToNode(point) - area.origin();
  return Rect{-margin, -margin, size.width + 2 * margin, size.height + 2 * margin}.contains(inside);
}

std::string fullName(const Node& node) {
  return node.name().empty() || !node.parent() ? "" : node.parent()->name() + "/" + node.name();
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

std::vector<TouchDispatcher::Thing> TouchDispatcher::thingsAt(Point point) const {
  std::vector<Thing> things;
  bool hitsButton = false;
  const std::function<void(const NodePtr&)> look = [&](const NodePtr& node) {
    if (!node->visible()) return;
    const auto* layer = dynamic_cast<const Layer*>(node.get());
    const bool isHit = node->isButton() && isUnder(*node, point);
    if ((isHit || (layer && listens(*layer))) && !isCovered(*node)) {
      things.push_back({node, isHit ? fullName(*node) : ""});
      hitsButton = hitsButton || isHit;
    }
    for (const NodePtr& child : node->children()) look(child);
  };
  const auto scene = director().runningScene();
  look(scene);
  if (!hitsButton) things.push_back({scene});  // a click beside all buttons means something, too
  return things;
}

// Finds out what the click means, and remembers it for the next one. False for one that is lost.
bool TouchDispatcher::takeClick(const Touch& touch) {
  if (touch.wheel || touch.key) {
    meant = Intent::clear;
    return true;
  }
  const bool follows = click && touch.finger == click->finger && now - click->time < clickPause &&
                       distance(touch.point, click->point) < clickDistance;
  if (!follows) ++rows;
  Click next{now, touch.point, touch.finger, thingsAt(touch.point)};
  double newest = never;
  std::optional<double> newestButton;
  for (Thing& thing : next.things) {
    const NodePtr node = thing.node.lock();
    if (follows) {
      const auto isSame = [&](const Thing& old) { return old.node.lock() == node; };
      const auto isAnew = [&](const Thing& old) { return !old.name.empty() && old.name == thing.name; };
      auto known = std::ranges::find_if(click->things, isSame);
      // One that is made anew is as old as the layers on which it lies.
      if (known == click->things.end()) {
        thing.missing = newest;
        known = std::ranges::find_if(click->things, isAnew);
      }
      thing.missing = known == click->things.end() ? click->time : std::max(thing.missing, known->missing);
    }
    newest = std::max(newest, thing.missing);
    if (node->isButton()) newestButton = std::max(newestButton.value_or(never), thing.missing);
  }
  click = std::move(next);
  if (now - newest < doubleClickTime) return false;
  const bool repeats = follows && now - counted < clickPause;
  if (!repeats) counted = now;
  // What has come beside a button doesn't change it.
  const bool isNew = newestButton.value_or(newest) > never;
  meant = isNew ? Intent::hasty : repeats ? Intent::repeated : Intent::clear;
  return true;
}

// Some things are done only when a window has closed.
TouchDispatcher::Intent TouchDispatcher::intent() const {
  return click && now - click->time < clickPause ? meant : Intent::clear;
}

void TouchDispatcher::dispatch(const Touch& touch) {
  if (touch.phase == TouchPhase::Began) {
    began(touch);
    return;
  }
  // Whoever drags has not clicked, and nothing follows.
  if (touch.phase == TouchPhase::Moved && click && touch.finger == click->finger &&
      distance(touch.point, click->point) > dragDistance)
    click->finger.reset();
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
}

void TouchDispatcher::began(const Touch& touch) {
  // Its last end was never told, as when a second mouse presses too. Whoever still waits for it lets go.
  dispatch({TouchPhase::Cancelled, touch.point, touch.finger});
  const auto scene = director().runningScene();
  if (!scene || !takeClick(touch)) return;
  Listeners asked;
  const auto& shown = scene->children();
  for (auto child = shown.rbegin(); child != shown.rend(); ++child) {
    std::vector<Group> groups;
    gather(*child, groups);
    for (Layer* layer : sorted(groups)) asked.push_back(layer->weak_from_this());
  }
  for (const auto& one : asked) {
    auto layer = std::static_pointer_cast<Layer>(one.lock());
    if (!layer || !listens(*layer)) continue;
    KeepAlive keep(layer.get());
    auto handler = layer->touchHandler;
    bool claimed = false;
    host::protect([&] { claimed = handler(touch); });
    if (!claimed) continue;
    // The handler may have switched its layer off or removed it; it still keeps others from the touch.
    if (listens(*layer)) claims.push_back({touch.finger, layer.get(), touch.point});
    if (layer->swallows) break;
  }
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
