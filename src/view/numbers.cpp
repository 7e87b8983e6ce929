/*
 * Draws texts as rows of pictures, one for each character. `pictureNames` turns characters into
 * file names; `getNumberNode` makes a new node of them, and `createNumbers` fills a node that is
 * there already. `refreshNumberNode` swaps a node for a fresh one, with the style that the old one
 * kept.
 */
#include "view/numbers.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <map>

#include "core/text.h"

namespace qv {

namespace {

const std::string digitFolder = "UI/alpha/HVGA/digits/";

// The file names of the pictures of the characters.
std::vector<std::string> pictureNames(const std::string& text) {
  static const std::map<char, std::string> signs{
      {':', "colon"}, {',', "comma"}, {'.', "point"}, {'/', "slash"}, {' ', "space"}};
  std::vector<std::string> names;
  // The loop goes byte by byte, so the no-break space, two bytes in UTF-8, must become a plain one
  // first. "1,250" gives 1, comma, 2, 5, 0.
  for (char character : replaceAll(text, "\u00a0", " ")) {
    const auto sign = signs.find(character);
    names.push_back(sign == signs.end() ? std::string(1, character) : sign->second);
  }
  return names;
}

// The pictures of an arena rank: a medal for the first three, large digits for the next seven.
std::vector<std::string> rankPictures(const std::string& rank) {
  static const char* const medals[] = {"1st", "2nd", "3rd"};
  std::string digits = rank;
  // Only the number is read without signs; the pictures below come from the whole text. A text
  // without digits counts as 0.
  std::erase_if(digits, [](unsigned char character) { return !std::isdigit(character); });
  const int number = std::atoi(digits.c_str());
  if (number >= 1 && number <= 3) {
    return {std::string("UI/alpha/HVGA/pvp/pvp_rank_") + medals[number - 1] + ".png"};
  }
  std::vector<std::string> paths;
  for (const std::string& name : pictureNames(rank)) {
    // Rank 8 takes the large digits, rank 11 the small ones.
    paths.push_back(digitFolder + (number <= 10 ? "big_pvp/" : "small_pvp/") + name + ".png");
  }
  return paths;
}

}  // namespace

std::shared_ptr<NumberNode> getNumberNode(const std::string& text, const NumberStyle& style) {
  auto holder = make<NumberNode>();
  holder->style = style;
  holder->setCascadeOpacity(true);
  std::string folder = style.path.empty() ? digitFolder + style.folder : style.path;
  double width = 0;
  double height = 0;
  for (const std::string& name : pictureNames(text)) {
    auto digit = createSprite(folder + "/" + name + style.suffix);
    height = std::max(height, digit->contentSize().height);
    digit->setAnchor(0, 0.5);
    digit->setPosition(width, height / 2);
    holder->addChild(digit);
    // The padding follows the last character too: three digits 20 wide with padding 2 make 66.
    width += digit->contentSize().width + style.padding;
  }
  holder->setContentSize({width, height});
  return holder;
}

void refreshNumberNode(std::shared_ptr<NumberNode>& node, const std::string& text,
                       const std::optional<NumberStyle>& style) {
  if (!node) return;
  auto fresh = getNumberNode(text, style.value_or(node->style));
  fresh->setAnchor(node->anchor());
  fresh->setPosition(node->position());
  // Read before the node is removed, as it has no parent afterwards.
  engine::Node* parent = node->parent();
  node->removeFromParent();
  if (parent) parent->addChild(fresh);
  // The caller's own pointer now holds the new node; other copies still hold the old one.
  node = fresh;
}

Size createNumbers(const NodePtr& node, const std::string& text, double padding, bool rightAlign,
                   const std::string& color, const std::string& path, const std::string& suffix) {
  if (!node) return {};
  node->removeAllChildren();
  std::vector<std::string> pictures;
  // This colour chooses its own pictures, so `path` and `suffix` do not count for it.
  if (color == "big_pvp1") {
    pictures = rankPictures(text);
  } else {
    std::string folder = path.empty() ? digitFolder + color : path;
    for (const std::string& name : pictureNames(text)) pictures.push_back(folder + "/" + name + suffix);
  }
  // Right-aligned rows are laid from the right edge leftwards, so the last character comes first.
  // For "42" with digits 20 wide and no padding, the 2 stands at -10 and the 4 at -30.
  if (rightAlign) std::reverse(pictures.begin(), pictures.end());

  Size whole;
  for (const std::string& picture : pictures) {
    auto digit = createSprite(picture);
    double step = digit->contentSize().width + padding;
    double center = whole.width + step / 2;
    digit->setPosition(rightAlign ? -center : center, 0);
    node->addChild(digit);
    whole = {whole.width + step, digit->contentSize().height};
  }
  return whole;
}

}  // namespace qv
