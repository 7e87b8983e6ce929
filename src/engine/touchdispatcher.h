#pragma once

#include <string_view>
#include <vector>

#include "engine/touch.h"

namespace engine {

class Layer;

// Brings touches and keys to the layers of the running scene. Each finger is a touch of its own with its own
// claims. While an event is under way layers may be removed, added, or switched on and off.
class TouchDispatcher {
 public:
  void dispatch(const Touch& touch);
  // All layers with a key handler hear of it, the latest first.
  void key(std::string_view event);

  // Adds a layer behind all others in the order of registration; the later one is asked first.
  void add(Layer& layer);
  void remove(Layer& layer);
  // Takes away the touches that the layer holds; its handler hears that they are cancelled.
  void release(Layer& layer);

 private:
  struct Claim {
    int finger;
    Layer* layer;
    Point last;  // where the finger was heard of
  };
  void began(const Touch& touch);
  static bool listens(const Layer& layer);

  std::vector<Layer*> layers;
  std::vector<Claim> claims;
  long lastRegistration = 0;
};

}  // namespace engine
