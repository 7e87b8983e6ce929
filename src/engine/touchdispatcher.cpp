#include "engine/touchdispatcher.h"

#include <algorithm>

#include "engine/scene.h"
#include "host/protect.h"

namespace engine {

namespace {

using Listeners = std::vector<std::weak_ptr<Node>>;

}  // namespace

void TouchDispatcher::add(Layer& layer) {
  remove(layer);
  layer.registration = ++lastRegistration;
  layers.push_back(&layer);
}

void TouchDispatcher::remove(Layer& layer) {
  release(layer);
  std::erase(layers, &layer);
}

void TouchDispatcher::release(Layer& layer) {
  if (std::erase_if(claims, [&](const Claim& claim) { return claim.layer == &layer; }) > 0)
    layer.onTouchLost();
}

bool TouchDispatcher::listens(const Layer& layer) {
  return layer.isRunning() && layer.touches && layer.touchHandler;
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
    bool holds = layer && std::any_of(claims.begin(), claims.end(), [&](const Claim& claim) {
                   return claim.finger == touch.finger && claim.layer == layer.get();
                 });
    if (!holds || !listens(*layer)) continue;
    KeepAlive keep(layer.get());
    auto handler = layer->touchHandler;
    host::protect([&] { handler(touch); });
  }
  if (touch.phase != TouchPhase::Moved) {
    std::erase_if(claims, [&](const Claim& claim) { return claim.finger == touch.finger; });
  }
}

void TouchDispatcher::began(const Touch& touch) {
  std::erase_if(claims, [&](const Claim& claim) { return claim.finger == touch.finger; });
  std::vector<Layer*> order;
  std::copy_if(layers.begin(), layers.end(), std::back_inserter(order),
               [](const Layer* layer) { return listens(*layer); });
  std::sort(order.begin(), order.end(), [](const Layer* left, const Layer* right) {
    if (left->priority != right->priority) return left->priority < right->priority;
    return left->registration > right->registration;
  });
  Listeners asked;
  for (Layer* layer : order) asked.push_back(layer->weak_from_this());

  for (const auto& one : asked) {
    auto layer = std::static_pointer_cast<Layer>(one.lock());
    if (!layer || !listens(*layer)) continue;
    KeepAlive keep(layer.get());
    auto handler = layer->touchHandler;
    bool claimed = false;
    host::protect([&] { claimed = handler(touch); });
    if (!claimed) continue;
    // The handler may have switched its layer off or removed it; it still keeps others from the touch.
    if (listens(*layer)) claims.push_back({touch.finger, layer.get()});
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
