/*
 * Turns a text with tags into a row of labels and icons. build() cuts the text into pieces, makes
 * a node of each and takes the size of the finished row. Colour, shadow and stroke are stored
 * apart from the labels, so applyLooks() can put them on again after setString() has made new
 * ones.
 */
#include "ui/widget/complexlabel.h"

#include <map>
#include <utility>

#include "view/placement.h"

namespace qv::ui {

namespace {

const std::map<std::string, std::string, std::less<>> icons = {
    {"stone", "UI/alpha/HVGA/equip_soulstone_tag.png"},
    {"fragment", "UI/alpha/HVGA/fragment_tag.png"},
    {"scroll", "UI/alpha/HVGA/equip_scroll_tag.png"},
    {"diamond", "UI/alpha/HVGA/shop_token_icon.png"}};

// Tags and the runs of text between them.
std::vector<std::string> splitText(const std::string& text) {
  std::vector<std::string> pieces;
  std::string run;
  for (size_t i = 0; i < text.size();) {
    // A tag must close before another "<" opens. "5<icon:diamond> a<b" gives "5", "<icon:diamond>"
    // and " a<b", as the last bracket has no partner and stays text.
    size_t close = text[i] == '<' ? text.find_first_of("<>", i + 1) : std::string::npos;
    if (close != std::string::npos && text[close] == '>') {
      if (!run.empty()) pieces.push_back(std::exchange(run, {}));
      pieces.push_back(text.substr(i, close - i + 1));
      i = close + 1;
    } else {
      run += text[i++];
    }
  }
  if (!run.empty()) pieces.push_back(run);
  return pieces;
}

bool isLabelTag(std::string_view piece) {
  // After the six characters of "<label" only colons may stand before the last one: "<label::>"
  // fits, "<label:red>" does not and is shown as words.
  return piece.starts_with("<label") && piece.find_first_not_of(':', 6) == piece.size() - 1;
}

NodePtr makePiece(const std::string& piece, double size, const std::string& font) {
  if (piece.starts_with("<icon:")) {
    // Cuts off "<icon:" and the closing bracket, so "<icon:diamond>" looks up "diamond". An
    // unknown name gives no node, and build() leaves it out.
    auto found = icons.find(piece.substr(6, piece.size() - 7));
    if (found == icons.end()) return nullptr;
    auto sprite = createSprite(found->second);
    fixNodeSize(sprite, {size, size});
    return sprite;
  }
  if (isLabelTag(piece)) return nullptr;
  return createttf(piece, size, font);
}

}  // namespace

// A label tag makes a text complex, too, though makePiece() draws nothing for it.
bool isComplexText(std::string_view text) {
  size_t icon = text.find("<icon:");
  if (icon != std::string_view::npos && text.find('>', icon) != std::string_view::npos) return true;
  size_t label = text.find("<label");
  if (label == std::string_view::npos) return false;
  size_t end = text.find_first_not_of(':', label + 6);
  return end != std::string_view::npos && text[end] == '>';
}

ComplexLabel::ComplexLabel(std::string text, double size, std::string font)
    : text(std::move(text)), size(size), font(std::move(font)) {
  build();
}

void ComplexLabel::build() {
  removeAllChildren();
  // Has to go together with the children, or applyLooks() would go on dressing labels that are no
  // longer shown.
  words.clear();
  std::vector<Placed> pieces;
  const auto split = isComplexText(text) ? splitText(text) : std::vector{text};
  for (const std::string& piece : split) {
    NodePtr node = makePiece(piece, size, font);
    if (!node) continue;
    if (auto label = std::dynamic_pointer_cast<Label>(node)) words.push_back(label);
    pieces.push_back({node});
  }
  // Happens when every piece was a tag that draws nothing.
  if (pieces.empty()) return setContentSize({});
  auto row = horizontalArrange(pieces);
  row->setAnchor(0, 0);
  setContentSize(row->contentSize());
  addChild(row);
  applyLooks();
}

void ComplexLabel::applyLooks() {
  for (const auto& label : words) {
    if (wordColor) setLabelColor(label, *wordColor);
    if (shadow) setLabelShadow(label, shadow->color, shadow->offset);
    if (stroke) setLabelStroke(label, stroke->color, stroke->width);
  }
}

void ComplexLabel::setString(const std::string& replacement) {
  text = replacement;
  build();
}

void ComplexLabel::setColor(Color3 color) {
  wordColor = color;
  applyLooks();
}

void ComplexLabel::setShadow(Color3 color, Point offset) {
  shadow = Edge{.color = color, .offset = offset};
  applyLooks();
}

void ComplexLabel::setStroke(Color3 color, double width) {
  stroke = Edge{.color = color, .width = width};
  applyLooks();
}

}  // namespace qv::ui
