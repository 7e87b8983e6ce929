#pragma once

#include <optional>

#include "view/resources.h"

// Numbers made of digit pictures. ":", "," and "/" have pictures, too.
namespace qv {

// Where the pictures lie, and how far apart they stand.
struct NumberStyle {
  double padding = 0;
  std::string path = "";         // a folder of digit pictures in place of the usual one
  std::string folder = "white";  // a folder under "UI/alpha/HVGA/digits/"
  std::string suffix = ".png";
};
class NumberNode : public Sprite {
 public:
  NumberStyle style;
};
std::shared_ptr<NumberNode> getNumberNode(const std::string& text, const NumberStyle& style = {});
// Puts a new number in the place of an old one, in the same look unless another is given. Dormant.
void refreshNumberNode(std::shared_ptr<NumberNode>& node, const std::string& text,
                       const std::optional<NumberStyle>& style = {});
// Fills the node with the digits of the text; answers their whole width and the height of the last.
Size createNumbers(const NodePtr& node, const std::string& text, double padding = -2, bool rightAlign = false,
                   const std::string& color = "white", const std::string& path = "",
                   const std::string& suffix = ".png");

}  // namespace qv
