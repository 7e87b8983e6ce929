/*
 * Turns a small HTML text into a stack of Label children and a list of link areas. The text is
 * split into paragraphs of coloured spans, each paragraph is laid out as one string, and its lines
 * are then cut where a span ends. Positions count down from the top at first, because the full
 * height is known only after the last paragraph, and are then turned over into the node's space,
 * where y goes up. Taps and lookups walk the link areas in order, so the first one that holds the
 * point wins.
 */
#include "engine/htmllabel.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <optional>
#include <utility>

#include "engine/font.h"
#include "engine/label.h"

namespace engine {
namespace {

constexpr double fontSize = 18;
constexpr double defaultMargin = 20;

// A piece of text between two tags.
struct Span {
  std::string text;
  Color3 color;
  // 0 means plain text; only other ids get a link area.
  int linkId = 0;
  std::string linkValue;
};

// One paragraph: spans that flow on, with "\n" for breaks.
struct Paragraph {
  std::vector<Span> spans;
  // Inset at the left and right; half of it also goes above and half below the paragraph.
  double margin = 0;
};

// The value of an attribute, with or without quotes, or nothing.
std::optional<std::string> attribute(std::string_view tag, std::string_view name) {
  for (size_t place = tag.find(name); place != std::string_view::npos; place = tag.find(name, place + 1)) {
    // A hit behind a letter, a digit or a hyphen is the tail of a longer word, so "bgcolor" and
    // "background-color" do not count as "color", and the search goes on.
    const bool startsWord = place > 0 && !std::isalnum(uint8_t(tag[place - 1])) && tag[place - 1] != '-';
    size_t next = place + name.size();
    while (next < tag.size() && tag[next] == ' ') ++next;
    if (!startsWord || next >= tag.size() || (tag[next] != '=' && tag[next] != ':')) continue;
    ++next;
    while (next < tag.size() && tag[next] == ' ') ++next;
    const char quote = next < tag.size() ? tag[next] : ' ';
    if (quote == '"' || quote == '\'') {
      const size_t end = tag.find(quote, next + 1);
      // Without a closing quote the value reaches to the end of the tag.
      return std::string(tag.substr(next + 1, end == std::string_view::npos ? end : end - next - 1));
    }
    // In style="margin:20" the value starts behind the colon and ends before the quote, which
    // gives "20".
    return std::string(tag.substr(next, tag.find_first_of(" ;\"'>", next) - next));
  }
  return std::nullopt;
}

std::optional<Color3> colorOf(std::string_view text) {
  if (!text.starts_with('#') || text.size() != 7) return std::nullopt;
  unsigned value = 0;
  const auto result = std::from_chars(text.data() + 1, text.data() + 7, value, 16);
  // The conversion stops at the first sign that is no hex digit, so all six must have been read;
  // "#12345g" is refused.
  if (result.ptr != text.data() + 7) return std::nullopt;
  // The casts keep the low byte: "#ff8000" gives 255, 128 and 0.
  return Color3{uint8_t(value >> 16), uint8_t(value >> 8), uint8_t(value)};
}

std::string withoutEntities(std::string text) {
  static const std::pair<const char*, const char*> entities[] = {
      {"&nbsp;", " "}, {"&lt;", "<"}, {"&gt;", ">"}, {"&quot;", "\""}, {"&amp;", "&"}};
  // The ampersand comes last, so that "&amp;lt;" ends as the text "&lt;" and is not turned into
  // "<" by a second replacement.
  for (const auto& [entity, character] : entities) {
    for (size_t place = text.find(entity); place != std::string::npos; place = text.find(entity, place + 1)) {
      text.replace(place, std::string_view(entity).size(), character);
    }
  }
  return text;
}

std::vector<Paragraph> parse(std::string_view html) {
  std::vector<Paragraph> paragraphs(1);
  // The last colour is the one in force. Colours and links carry on over paragraph borders until
  // their closing tags.
  std::vector<Color3> colors{Color3{}};
  int linkId = 0;
  std::string linkValue;
  for (size_t place = 0; place < html.size();) {
    // A "<" that no ">" follows is a sign like any other.
    if (html[place] != '<' || html.find('>', place) == std::string_view::npos) {
      // The search starts one sign further on, so a lone "<" is taken as text and the loop always
      // moves forward.
      const size_t end = std::min(html.find('<', place + 1), html.size());
      std::string text = withoutEntities(std::string(html.substr(place, end - place)));
      std::erase(text, '\r');
      paragraphs.back().spans.push_back({text, colors.back(), linkId, linkValue});
      place = end;
      continue;
    }
    const size_t end = html.find('>', place);
    const std::string_view tag = html.substr(place + 1, end - place - 1);
    std::string name;
    for (size_t index = tag.starts_with('/') ? 1 : 0; index < tag.size() && std::isalnum(uint8_t(tag[index]));
         ++index) {
      name += char(std::tolower(uint8_t(tag[index])));
    }
    const bool closes = tag.starts_with('/');
    if (name == "br") {
      paragraphs.back().spans.push_back({"\n", colors.back(), 0, ""});
    } else if (name == "p" || name == "div") {
      // Opening and closing tags both end a paragraph, but an empty one is used again, so
      // "</p><p>" starts one and not two.
      if (!paragraphs.back().spans.empty()) paragraphs.emplace_back();
      if (!closes && name == "p") {
        const auto margin = attribute(tag, "margin");
        // Reads the leading number only, so "20px" gives 20.
        paragraphs.back().margin = margin ? std::atof(margin->c_str()) : defaultMargin;
      }
    } else if (name == "font" && closes) {
      // The first colour stays, since back() needs one even after too many closing tags.
      if (colors.size() > 1) colors.pop_back();
    } else if (name == "font") {
      const auto color = attribute(tag, "color");
      // A colour is pushed even if none can be read, so that the closing tag has its own to take
      // away.
      colors.push_back(color ? colorOf(*color).value_or(colors.back()) : colors.back());
    } else if (name == "a" && closes) {
      linkId = 0;
      linkValue.clear();
    } else if (name == "a") {
      linkId = std::atoi(attribute(tag, "id").value_or("2000").c_str());
      linkValue = attribute(tag, "href").value_or("");
    }
    place = end + 1;
  }
  return paragraphs;
}

}  // namespace

HtmlLabel::HtmlLabel(std::string_view html, Size room) {
  struct Placed {
    std::shared_ptr<Label> label;
    Point upperLeft;
    int linkId;
    std::string linkValue;
  };
  std::vector<Placed> pieces;
  double y = 0;
  for (const Paragraph& paragraph : parse(html)) {
    if (paragraph.spans.empty()) continue;
    y += paragraph.margin / 2;
    // Never narrower than one letter size, however large the margin is. A room of 300 with a
    // margin of 20 leaves 260.
    const double width = std::max(fontSize, room.width - 2 * paragraph.margin);
    std::string text;
    for (const Span& span : paragraph.spans) text += span.text;
    auto span = paragraph.spans.begin();
    // Where the current span ends, counted in bytes of the joined text like the starts of the
    // lines.
    size_t spanEnd = span->text.size();
    for (const TextLayout::Line& line : layOutText(text, "", fontSize, width).lines) {
      // Words of one color that share a line are drawn at once.
      const size_t lineEnd = line.start + line.text.size();
      double x = paragraph.margin;
      // With the spans "Go " and "home" on one line, the pieces are 0 to 3 and 3 to 7. Spans can
      // be empty, so several may be passed at once.
      for (size_t place = line.start; place < lineEnd;) {
        while (spanEnd <= place) spanEnd += (++span)->text.size();
        const size_t end = std::min(spanEnd, lineEnd);
        const auto label = make<Label>(text.substr(place, end - place), "", fontSize);
        label->setColor(span->color);
        pieces.push_back({label, {x, y}, span->linkId, span->linkValue});
        x += label->contentSize().width;
        place = end;
      }
      y += fontSize * lineHeightShare;
    }
    y += paragraph.margin / 2;
  }
  setContentSize({room.width, y});
  for (const Placed& piece : pieces) {
    const Size size = piece.label->contentSize();
    piece.label->setAnchor(0, 1);
    // With a height of 100, a piece 30 below the top has its upper edge at 70.
    piece.label->setPosition(piece.upperLeft.x, y - piece.upperLeft.y);
    addChild(piece.label);
    if (piece.linkId != 0) {
      // An area starts at its lower edge, so the height is taken off as well. A link that wraps
      // gets one area for each piece.
      links.push_back({{piece.upperLeft.x, y - piece.upperLeft.y - size.height, size.width, size.height},
                       piece.linkId,
                       piece.linkValue});
    }
  }
}

int HtmlLabel::linkAt(Point point) const {
  for (const Link& link : links) {
    if (link.area.contains(point)) return link.id;
  }
  return 0;
}

bool HtmlLabel::click(Point point) {
  for (const Link& link : links) {
    if (!link.area.contains(point)) continue;
    if (onClick) {
      // The handler may take the label away, and with it the links.
      const Link pressed = link;
      onClick(pressed.id, pressed.value);
    }
    // The links may be gone after the handler, so the loop must not go on. A link without a
    // handler counts as hit, too.
    return true;
  }
  return false;
}

}  // namespace engine
