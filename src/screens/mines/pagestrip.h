#pragma once

#include "view/resources.h"

namespace qv::ui::mines {

// The strip of small pictures that tells which of the treasures the player looks at, five of them at most.
class PageStrip {
 public:
  // The layer with the bar, and the shades that lie over its ends while there is more.
  PageStrip(NodePtr bar, NodePtr leftShade, NodePtr rightShade);

  // Shows where the player is.
  void show(size_t page);
  // Goes along when he turns from one page to the next and other pictures come into sight.
  void slide(size_t from, size_t to);

 private:
  void create(size_t first, size_t last, size_t page, double left);
  NodePtr createIcon(size_t page, bool current);

  const NodePtr bar, leftShade, rightShade;
  NodePtr clip, icons;
};

}  // namespace qv::ui::mines
