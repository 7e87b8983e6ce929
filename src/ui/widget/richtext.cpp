/*
 * Turns markup into nodes under one root and measures them on the way. `setString` cuts the markup
 * into segments, `makePiece` builds a node for each, and a pen sets them side by side; a segment
 * that yields no node ends the line. The size and link it leaves behind serve `fitWidth` and the
 * touch methods, and a new anchor shows only after the next `setString`. `confineMarkup` reads
 * with the same parsers as the layout, so both agree on where a segment or its width begins.
 */
#include "ui/widget/richtext.h"

#include <algorithm>
#include <charconv>

#include "core/memory.h"
#include "core/stringutil.h"
#include "core/text.h"
#include "view/numbers.h"

namespace qv::ui {

namespace {

// The insides of the segments in order.
std::vector<std::string> segmentsOf(std::string_view markup) {
  std::vector<std::string> segments;
  // Whatever stands outside the brackets is dropped, and a "<" that is never closed ends the
  // search: "a<text|s|b>c<x" gives just "text|s|b".
  while (true) {
    size_t open = markup.find('<');
    if (open == std::string_view::npos) return segments;
    size_t close = markup.find('>', open);
    if (close == std::string_view::npos) return segments;
    segments.emplace_back(markup.substr(open + 1, close - open - 1));
    markup.remove_prefix(close + 1);
  }
}

// The whole text has to be a number; "12px" and "" give nothing.
std::optional<double> numberOf(std::string_view text) {
  double number = 0;
  auto result = std::from_chars(text.data(), text.data() + text.size(), number);
  if (text.empty() || result.ec != std::errc() || result.ptr != text.data() + text.size())
    return std::nullopt;
  return number;
}

double fieldNumber(const std::vector<std::string>& fields, size_t place, double fallback) {
  return place < fields.size() ? numberOf(fields[place]).value_or(fallback) : fallback;
}

// "text|style|string|width": the string may hold bars itself, so the width is a number behind the first of
// them.
struct TextSegment {
  explicit TextSegment(const std::string& segment) {
    size_t styleAt = segment.find('|');
    if (styleAt == std::string::npos) return;
    size_t stringAt = segment.find('|', styleAt + 1);
    style = segment.substr(styleAt + 1, stringAt == std::string::npos ? stringAt : stringAt - styleAt - 1);
    if (stringAt != std::string::npos) text = segment.substr(stringAt + 1);
    // "text|s|ab|120" gives "ab" and the width 120. In "text|s|a|b|120" the part behind the first
    // bar is "b|120", which is no number, so the string keeps all its bars and there is no width.
    if (size_t bar = text.find('|'); bar != std::string::npos) {
      width = numberOf(std::string_view(text).substr(bar + 1));
      if (width) text.resize(bar);
    }
  }

  std::string style, text;
  std::optional<double> width;
};

std::shared_ptr<Label> makeText(const std::string& segment) {
  const TextSegment parts(segment);
  auto label = createLabelWithFontInfo(parts.text, parts.style);
  if (!label) return nullptr;
  if (parts.width) label->setDimensions({*parts.width, 0});
  label->setAlignment(HorizontalAlignment::Left);
  return label;
}

struct ItemIcon {
  std::function<NodePtr(int itemId, int amount)> create;
};

}  // namespace

std::function<NodePtr(int itemId, int amount)>& RichText::itemIcon() {
  return duringGame<ItemIcon>().create;
}

RichText::RichText() : rootNode(make<Node>()) {}

void RichText::setPosition(Point point) {
  position = point;
  rootNode->setPosition(point);
}

void RichText::fitWidth(double width) {
  // Measured against the unscaled size, so repeated calls do not add up and a wider limit brings
  // the scale back to 1.
  const double scale = size.width > width ? width / size.width : 1;
  rootNode->setScale(scale);
  // The root stands at the left end of the line, so a shrunk line has to be centred anew: 400
  // wide, fitted to 300 around x = 200, it starts at 50.
  if (middle && position) rootNode->setPosition(position->x - size.width * scale / 2, position->y);
}

RichText::Piece RichText::makePiece(const std::vector<std::string>& fields, const std::string& segment,
                                    const Value& extraData) {
  const std::string& kind = fields.empty() ? segment : fields[0];
  if (kind == "text") {
    // Gets the whole segment, as the fields are already split at the bars that the string may
    // hold.
    auto label = makeText(segment);
    return label ? Piece{label, label->contentSize()} : Piece{};
  }
  if (fields.size() < 2) return {};
  if (kind == "sprite") {
    auto sprite = createSprite(fields[1]);
    double scale = fieldNumber(fields, 2, 1);
    if (fields.size() > 2) sprite->setScale(scale);
    return {sprite, sprite->contentSize() * scale};
  }
  if (kind == "artnum") {
    auto digits = make<Sprite>();
    // The markup names the digits before the number, while `createNumbers` takes them last.
    Size size = createNumbers(digits, fields.size() > 2 ? fields[2] : "", -2, false, fields[1]);
    return {digits, size};
  }
  if (kind == "item" && itemIcon()) {
    NodePtr icon =
        itemIcon()(static_cast<int>(fieldNumber(fields, 1, 0)), static_cast<int>(fieldNumber(fields, 3, 0)));
    if (!icon) return {};
    double scale = fieldNumber(fields, 2, 1);
    if (fields.size() > 2) icon->setScale(scale);
    return {icon, icon->contentSize() * scale};
  }
  if (kind == "link") {
    auto made = SuperLink::create(fields[1], fields.size() > 2 ? fields[2] : "", extraData);
    if (!made || !made->node()) return {};
    // There is one link to touch per text: a later one in the same markup takes the place of an
    // earlier one.
    link = made;
    return {made->node(), made->getSize()};
  }
  return {};
}

void RichText::setString(const std::string& markup, const Value& extraData) {
  rootNode->removeAllChildren();
  link = nullptr;
  size = {};
  Point pen;
  double lineHeight = 0, lastHeight = 0;
  bool newLine = false;
  for (const std::string& segment : segmentsOf(markup)) {
    Piece piece = makePiece(SplitEx(segment, "|"), segment, extraData);
    if (!piece.node) {
      // The height of a line counts once, at the break behind it. A second break in a row finds 0
      // and adds no empty line.
      size.height += std::exchange(lineHeight, 0);
      newLine = true;
      continue;
    }
    if (std::exchange(newLine, false)) {
      // Sets the upper edge of the new piece on the lower edge of the last one. With the anchor at
      // 0.5, a piece 30 high after one 20 high moves down by 15 + 10 = 25.
      pen = {0, pen.y - piece.size.height * (1 - anchor.y) - lastHeight * anchor.y};
    }
    piece.node->setAnchor(anchor);
    piece.node->setPosition(pen);
    rootNode->addChild(piece.node);
    pen.x += piece.size.width;
    lastHeight = piece.size.height;
    lineHeight = std::max(lineHeight, piece.size.height);
    size.width = std::max(size.width, pen.x);
  }
  // The last line has no break behind it, so its height is added here.
  size.height += lineHeight;
  if (!middle) return;
  // The centre is remembered before the root moves; read again from the root, it would drift to
  // the left with each new text.
  if (!position) position = rootNode->position();
  rootNode->setPosition(position->x - pen.x / 2, position->y);
}

std::optional<Rect> RichText::getControllerSize() const {
  std::optional<Rect> whole;
  for (const NodePtr& child : rootNode->children()) {
    auto rect = getNodeSize(child);
    if (!rect) continue;
    if (!whole) {
      whole = rect;
      continue;
    }
    // The far edges are taken before the corner moves, since they depend on the old corner.
    double right = std::max(whole->x + whole->width, rect->x + rect->width);
    double top = std::max(whole->y + whole->height, rect->y + rect->height);
    whole->x = std::min(whole->x, rect->x);
    whole->y = std::min(whole->y, rect->y);
    whole->width = right - whole->x;
    whole->height = top - whole->y;
  }
  if (!whole) return whole;
  // The rectangles of the children do not know the root's own scale, which `fitWidth` may have
  // changed.
  const double scale = rootNode->scaleX();
  return Rect{whole->x * scale, whole->y * scale, whole->width * scale, whole->height * scale};
}

std::string escapeMarkup(std::string_view text) {
  std::string result;
  // Going byte by byte is sound for UTF-8, where these three never occur inside a longer
  // character.
  for (char character : text) {
    switch (character) {
      case '<':
        result += "＜";
        break;
      case '>':
        result += "＞";
        break;
      case '|':
        result += "｜";
        break;
      default:
        result += character;
    }
  }
  return result;
}

std::string confineMarkup(std::string_view markup) {
  constexpr int mostCharacters = 200, mostLines = 5;
  constexpr size_t mostSegments = 8;
  constexpr double narrowest = 100, widest = 440, usualLetters = 18;
  std::vector<std::string> segments = segmentsOf(markup);
  segments.resize(std::min(segments.size(), mostSegments));
  std::string result;
  // One budget for all text segments together: after 150 characters the next text gets a limit of
  // 50. Segments of kinds other than text, link and break are left out of the result.
  int left = mostCharacters;
  for (const std::string& segment : segments) {
    if (segment.empty() || segment.starts_with("link|")) {
      result += "<" + stringutil::oneLine(segment, mostCharacters) + ">";
    } else if (segment.starts_with("text|")) {
      const TextSegment parts(segment);
      std::string text = stringutil::oneLine(parts.text, left);
      // A bar would part the words from the width behind them.
      std::ranges::replace(text, '|', '/');
      left -= stringutil::len(text);
      const double length = stringutil::getTextureLen(text, usualLetters);
      result += "<text|" + stringutil::oneLine(parts.style, mostCharacters) + "|" + text;
      // Short words without a width stay as they are; those longer than 440 are given one, so that
      // they wrap.
      if (parts.width || length > widest) {
        // What is no number at all gives the widest, too.
        const double least = std::max(narrowest, length / mostLines), wanted = parts.width.value_or(widest);
        // For words 1000 long `least` is 200, so that they fit about five lines: a wanted 120
        // becomes 200, 300 stays, and 600 becomes 440. The outer minimum keeps 440 even where
        // `least` is greater.
        result += "|" + textOf(wanted < widest ? std::min(std::max(wanted, least), widest) : widest);
      }
      result += ">";
    }
  }
  return result;
}

}  // namespace qv::ui
