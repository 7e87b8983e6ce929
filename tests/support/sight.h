#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/clip.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "support/windowshapes.h"

// What a player sees of the screen: its texts and pictures, and how much of each.
namespace qv::ui::shapes {

// Points by which words may reach over an edge before anybody sees it.
inline constexpr double tolerance = 2;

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
  void visit(const Node& node, double inherited = 1, std::optional<Rect> clip = std::nullopt) {
    if (!node.visible()) return;
    const double opacity = inherited * node.opacity() / 255;
    const double handedDown = node.cascadesOpacity() ? opacity : inherited;
    if (auto window = clipOf(node)) clip = clip ? clip->intersection(*window) : *window;
    auto child = node.children().begin();
    const auto end = node.children().end();
    for (; child != end && (*child)->z() < 0; ++child) visit(**child, handedDown, clip);
    add(node, opacity, clip);
    for (; child != end; ++child) visit(**child, handedDown, clip);
  }

  std::vector<Drawn> drawn;

 private:
  static std::optional<Rect> clipOf(const Node& node) {
    const auto* layer = dynamic_cast<const engine::ClipLayer*>(&node);
    if (!layer || !layer->clipRect()) return std::nullopt;
    const Rect& clip = *layer->clipRect();
    const Point origin = node.convertToWorld({});
    return Rect{origin.x + clip.x, origin.y + clip.y, clip.width, clip.height};
  }

  // Whether only its beginning is shown.
  static bool isCut(const Label& label) {
    if (label.dimensions().width > 0) return false;
    const Size whole = engine::measureText(label.text(), label.font(), label.shownSize());
    return whole.width > label.textRect().width + tolerance;
  }

  // Rays and glows have no edge that words could leave.
  static bool isLight(const std::string& path) {
    return path.find("light") != std::string::npos || path.find("shine") != std::string::npos;
  }

  void add(const Node& node, double opacity, const std::optional<Rect>& clip) {
    const Rect whole{0, 0, node.contentSize().width, node.contentSize().height};
    if (dynamic_cast<const engine::ColorLayer*>(&node)) {
      // What lies below the shade of a window is no neighbour of what lies upon it.
      const Rect area = onScreen(node, whole);
      if (area.width >= visibleSize().width && area.height >= visibleSize().height) drawn.clear();
    }
    if (opacity < faintest) return;
    if (auto label = dynamic_cast<const Label*>(&node)) {
      if (label->text().find_first_not_of(" \n") == std::string::npos) return;
      // Without the air above and below the letters.
      Rect words = label->textRect();
      words.y += label->shownSize() * 0.1;
      words.height -= label->shownSize() * 0.35;
      const double letters = onScreen(node, {0, 0, 0, label->shownSize()}).height;
      drawn.push_back({label->text(), true, onScreen(node, words), clip, letters, isCut(*label)});
    } else if (auto sprite = dynamic_cast<const Sprite*>(&node); sprite && sprite->frame()) {
      const std::string& path = sprite->frame()->texture->path();
      if (!isLight(path)) drawn.push_back({path, false, onScreen(node, whole), clip});
    }
  }
};

}  // namespace qv::ui::shapes
