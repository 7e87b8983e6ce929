#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "view/resources.h"

// What a player sees of the screen: its texts, pictures and buttons, and how much of each.
namespace qv {

// Below this nothing can be read.
inline constexpr double faintest = 0.15;

// Something that is drawn, in the space of the screen.
struct Drawn {
  std::string what;  // the words of a text, the path of a picture
  bool isText = false;
  Rect area;
  std::optional<Rect> clip;  // the window through which it shows
  double letters = 0;        // the size of a text
  bool isCut = false;        // the end of a text is missing

  Rect seen() const { return clip ? area.intersection(*clip) : area; }
};

// Goes through a tree in the order in which it is drawn.
class Sight {
 public:
  void visit(const Node& node, double inherited = 1, std::optional<Rect> clip = std::nullopt);

  std::vector<Drawn> drawn;
  std::vector<Point> figures;                // the feet of whoever moves, who has no size
  std::function<bool(const Node&)> ignores;  // nodes that are passed over with all below them

 private:
  void add(const Node& node, double opacity, const std::optional<Rect>& clip);
};

// The upright rectangle on the screen around an area of a node.
Rect onScreen(const Node& node, const Rect& area);

}  // namespace qv
