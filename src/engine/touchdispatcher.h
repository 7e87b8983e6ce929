#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/touch.h"

namespace engine {

class Layer;
class Node;

// Brings touches and keys to the layers of the running scene. Each finger is a touch of its own with its own
// claims. While an event is under way layers may be removed, added, or switched on and off.
class TouchDispatcher {
 public:
  void dispatch(const Touch& touch);
  // All layers with a key handler hear of it, the latest first.
  void key(std::string_view event);

  // Whether the player can neither reach the node nor see it well: a layer that darkens the screen and takes
  // every touch lies before it.
  bool isShaded(const Node& node) const;
  // Whether a window lies before it, be it one that leaves the screen as bright as it is.
  bool isCovered(const Node& node) const;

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
  struct Group;
  static void gather(const std::shared_ptr<Node>& node, std::vector<Group>& groups);
  static std::vector<Layer*> sorted(std::vector<Group>& groups);
  void began(const Touch& touch);
  static bool listens(const Layer& layer);
  bool liesBehind(const Node& node, bool (*counts)(const Layer&)) const;

  std::vector<Layer*> layers;
  std::vector<Claim> claims;
};

}  // namespace engine
