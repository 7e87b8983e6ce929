#pragma once

#include <limits>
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
// People click twice by habit, or click on while nothing seems to happen, and the next click lands on what
// the first one has opened. So clicks at one place that follow each other within a second belong together:
//   - One is lost on what was not there yet for another, less than 0.45 s before: a double click that opens a
//     shop buys nothing in it.
//   - What has come since the first of them takes no payment from them, but asks: see `ui/payment.h`.
//   - Where nothing has changed, one a second pays.
class TouchDispatcher {
 public:
  void dispatch(const Touch& touch);
  void step(double dt) { now += dt; }
  double time() const { return now; }
  // The next touch is the first, however soon it comes: what was clicked has gone, or it was an arrow, which
  // now stands beside another page.
  void forget() { click.reset(); }
  // How much the player means what he has just clicked.
  enum class Intent {
    clear,
    repeated,  // too soon after one that was clear: it would pay, or undo, once too often
    hasty,     // on what has come since the first of the clicks there
  };
  Intent intent() const;
  // The number of the clicks that belong together, of which there was one last.
  int row() const { return rows; }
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
  static constexpr double never = std::numeric_limits<double>::lowest();
  // A layer or button that a click could press.
  struct Thing {
    std::weak_ptr<Node> node;
    std::string name;        // with its parent's: one that is made anew still is the same for the player
    double missing = never;  // when he last clicked there without it
  };
  struct Click {
    double time;
    Point point;
    std::optional<int> finger;
    std::vector<Thing> things;
  };
  std::vector<Thing> thingsAt(Point point) const;
  bool takeClick(const Touch& touch);
  struct Group;
  static void gather(const std::shared_ptr<Node>& node, std::vector<Group>& groups);
  static std::vector<Layer*> sorted(std::vector<Group>& groups);
  void began(const Touch& touch);
  static bool listens(const Layer& layer);
  bool liesBehind(const Node& node, bool (*counts)(const Layer&)) const;

  std::vector<Layer*> layers;
  std::vector<Claim> claims;
  double now = 0;
  std::optional<Click> click;    // the last one
  double counted = 0;            // when one was clear
  int rows = 0;                  // of clicks that belong together
  Intent meant = Intent::clear;  // by the last one that was not lost
};

}  // namespace engine
