/*
 * Keeps one list of the open windows, by weak pointer, and works out from it how high the next one
 * lies. Opening adds to the list, and closing takes the window off before its node need be gone.
 */
#include "ui/ontop.h"

#include <algorithm>

#include "engine/director.h"

namespace qv {

namespace {

std::vector<std::weak_ptr<Node>>& openWindows() {
  // Outlives every window: some close only as the program ends.
  static auto& windows = *new std::vector<std::weak_ptr<Node>>;
  return windows;
}

}  // namespace

void openOnTop(const NodePtr& window, double z, const NodePtr& container) {
  const NodePtr parent = container ? container : engine::director().topScene();
  if (!parent) return;
  // Otherwise a window opened twice would be listed twice and measured against its own old height.
  leaveTop(window);
  parent->addChild(window, heightOnTop(z, parent));
  openWindows().push_back(window);
}

void leaveTop(const NodePtr& window) {
  std::erase_if(openWindows(), [&](const auto& open) { return open.expired() || open.lock() == window; });
}

bool isOnTop(const NodePtr& window) {
  return std::any_of(openWindows().begin(), openWindows().end(),
                     [&](const auto& open) { return open.lock() == window; });
}

bool isOnScreen(const NodePtr& node) {
  const Node* root = node.get();
  while (root && root->parent()) root = root->parent();
  return root && root == engine::director().topScene().get();
}

double heightOnTop(double z, const NodePtr& container) {
  for (const auto& open : openWindows()) {
    const NodePtr window = open.lock();
    // Only windows on the same parent count: with two there at 300 and 500, a wish for 300 gives
    // 500.
    if (window && window->parent() == container.get()) z = std::max(z, window->z());
  }
  return z;
}

}  // namespace qv
