/*
 * Keeps a list of nodes in which each one remembers its own index, so that leaving takes no
 * search. A removal only leaves a null, and the gaps close at the end of a step, so no index
 * shifts while callbacks run.
 */
#include "engine/actionrunner.h"

#include "engine/action.h"
#include "engine/node.h"

namespace engine {

void ActionRunner::add(Node& node) {
  node.runnerSlot = nodes.size();
  nodes.push_back(&node);
}

void ActionRunner::remove(Node& node) {
  nodes[node.runnerSlot] = nullptr;
  node.runnerSlot = Node::noSlot;
  hasEmptyPlaces = true;
}

void ActionRunner::step(double dt) {
  // By index: callbacks add nodes, and drop others.
  size_t count = nodes.size();
  for (size_t i = 0; i < count; i++) {
    Node* node = nodes[i];
    if (!node || !node->running) continue;
    // Its callbacks may give up the last other owner, and its list is read afterwards.
    NodePtr keep = node->weak_from_this().lock();
    node->stepActions(dt, currentFrame);
    if (node->actions.empty()) remove(*node);
  }
  currentFrame++;
  if (hasEmptyPlaces) dropEmptyPlaces();
}

void ActionRunner::dropEmptyPlaces() {
  size_t used = 0;
  for (Node* node : nodes) {
    if (!node) continue;
    node->runnerSlot = used;
    nodes[used++] = node;
  }
  nodes.resize(used);
  hasEmptyPlaces = false;
}

}  // namespace engine
