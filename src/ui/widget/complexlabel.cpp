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
  return piece.starts_with("<label") && piece.find_first_not_of(':', 6) == piece.size() - 1;
}

NodePtr makePiece(const std::string& piece, double size, const std::string& font) {
  if (piece.starts_with("<icon:")) {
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

bool isComplexText(std::string_view text) {
  size_t icon = text.find("<icon:");
  if (icon != std::string_view::npos && text.find('>', icon) != std::string_view::npos) return true;
  size_t label = text.find("<label");
  if (label == std::string_view::npos) return false;
  size_t end = text.find_first_not_of(':', label + 6);
  return end != std::string_view::npos && text[end] == '>';
}

NodePtr createComplexLabel(const std::string& text, double size, const std::string& font) {
  if (!isComplexText(text)) return createttf(text, size, font);
  std::vector<Placed> pieces;
  for (const std::string& piece : splitText(text)) {
    if (NodePtr node = makePiece(piece, size, font)) pieces.push_back({node});
  }
  auto row = horizontalArrange(pieces);
  // Colours given to the row reach its labels.
  row->setCascadeColor(true);
  return row;
}

}  // namespace qv::ui
