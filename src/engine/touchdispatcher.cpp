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
