#include "engine/touchdispatcher.h"

#include <algorithm>

#include "engine/director.h"
#include "host/protect.h"

namespace engine {

namespace {

using Listeners = std::vector<std::weak_ptr<Node>>;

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

void TouchDispatcher::dispatch(const Touch& touch) {
  if (touch.phase == TouchPhase::Began) {
    began(touch);
    return;
  }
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
  if (!scene) return;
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
    if (layer->swallows) return;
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
