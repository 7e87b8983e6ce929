#pragma once

#include <vector>

namespace engine {

class Node;

// Moves on the actions of all nodes that have any, in the order in which the nodes got their first one. Nodes
// outside the running scene stand still.
class ActionRunner {
 public:
  void step(double dt);
  // Counts the frames: an action that was run in one starts in the next.
  long frame() const { return currentFrame; }

  void add(Node& node);
  void remove(Node& node);

 private:
  void dropEmptyPlaces();

  std::vector<Node*> nodes;  // nullptr where a node was dropped
  long currentFrame = 0;
  bool hasEmptyPlaces = false;
};

}  // namespace engine
