#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/touch.h"

namespace engine {

class Layer;
class Node;

// Brings touches and keys to the layers of the running scene. Each finger is a touch of its own with its own
// claims. While an event is under way layers may be removed, added, or switched on and off.
//
// A tap means what the player saw when he aimed. Many people click everything twice, so the second click of a
// double click reaches only what the first one could have pressed: it is lost on a layer that has come since,
// or was covered, and on a button that has come to rest under the pointer.
class TouchDispatcher {
 public:
  void dispatch(const Touch& touch);
  void step(double dt) { now += dt; }
  // Whether the touch that begins was aimed at something else than this button, and is lost.
  bool missed(const Node& button);
  // The same for whatever the player presses beside a window: the first click would have done it.
  bool missedOutside();
  // The touch that begins meets nothing, and the next one there is no second click.
  void lose() { present.reset(); }
  // What was clicked has gone, and the next touch is the first.
  void forget() { click.reset(); }
  // Whether the last tap was a second click, by which nobody means to pay. Who taps on and on at a button
  // that was there from the first means every tap that comes a pause after the last one that counted.
  bool doubleClicked() const { return isSecond; }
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
  // What a click could have pressed.
  struct Click {
    double time;
    Point point;
    int finger;
    std::vector<std::weak_ptr<Node>> layers;
    std::vector<std::pair<std::weak_ptr<Node>, std::string>> buttons;  // with their names
    double last = time;  // when the player clicked there again, in vain

    bool reached(const Node& layer) const;
    bool knows(const Node& button) const;
  };
  void notice(const Touch& touch);
  bool hitsSameButton(const Click& before) const;
  struct Group;
  static void gather(const std::shared_ptr<Node>& node, std::vector<Group>& groups);
  static std::vector<Layer*> sorted(std::vector<Group>& groups);
  void began(const Touch& touch);
  static bool listens(const Layer& layer);
  bool liesBehind(const Node& node, bool (*counts)(const Layer&)) const;

  std::vector<Layer*> layers;
  std::vector<Claim> claims;
  double now = 0;
  std::optional<Click> click;    // the last one that meant something
  std::optional<Click> present;  // the one that begins
  std::optional<Click> first;    // of those that follow each other without a pause
  double counted = 0;            // when one of them was no second click
  bool isSecond = false;         // the last one to begin is
  bool repeats = false;          // the player may not have seen yet what the one before has changed
};

}  // namespace engine
