#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/node.h"

namespace engine {

// Lays out a small subset of HTML in a given width: paragraphs, coloured text, line breaks and links. Unknown
// tags are skipped, their text is shown. The height follows the text.
class HtmlLabel : public Node {
 public:
  HtmlLabel(std::string_view html, Size room);
  // Hears a tap on a link: its id and its value.
  void setClickHandler(std::function<void(int id, const std::string& value)> handler) {
    onClick = std::move(handler);
  }
  // The link at a point of the node's space runs its handler; answers whether there was one.
  bool click(Point point);
  // The id of the link there, or 0.
  int linkAt(Point point) const;

 private:
  struct Link {
    Rect area;
    int id;
    std::string value;
  };
  std::vector<Link> links;
  std::function<void(int, const std::string&)> onClick;
};

}  // namespace engine
