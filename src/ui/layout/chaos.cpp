#include "ui/layout/chaos.h"

#include <algorithm>
#include <optional>

#include "core/localstring.h"
#include "core/stringutil.h"
#include "core/text.h"
#include "ui/layout/readnode.h"

namespace qv::ui {

namespace {

bool isMultiLine(const Element& label) {
  return label.config.has("dimension") || label.config.has("dimensions");
}

// Everything but labels is built now, since its real width decides.
Element measured(const Element& member) {
  if (member.t == "Label" || member.t == "CCNode") return member;
  Element built;
  built.t = "CCNode";
  built.base = member.base;
  built.node = NodeReader::build(member);
  return built;
}

// The pieces of a label that was cut are named after it: title, title_2, title_3.
void nameNextPiece(Element& piece) {
  if (!piece.base.has("name")) return;
  if (!piece.base.has("wholeName")) piece.base.set("wholeName", piece.base["name"]);
  int number = piece.base["piece"].integer(1) + 1;
  piece.base.set("piece", number);
  piece.base.set("name", piece.base["wholeName"].text() + "_" + std::to_string(number));
}

std::string shownText(const Element& label) {
  return T(LSTR(textOf(label.base["text"])));
}
double fontSizeOf(const Element& label) {
  return label.base["size"].number(30);
}
double gapBehind(const Element& member) {
  return member.base["offset"].number();
}
double builtWidth(const Element& member) {
  return member.node ? member.node->contentSize().width * member.node->scaleX() : 0;
}

// Whether the whole member has room. What is no label needs it for the gap, too, unless it begins the row.
bool fits(const Element& member, double room, bool isFirst) {
  if (member.t == "Label")
    return isMultiLine(member) || stringutil::getTextureLen(shownText(member), fontSizeOf(member)) <= room;
  return builtWidth(member) + (isFirst ? 0 : std::max(gapBehind(member), 0.0)) <= room;
}

// How much of the row it takes.
double lengthOf(const Element& member) {
  const double width =
      member.t == "Label" ? fontSizeOf(member) * stringutil::len(shownText(member)) : builtWidth(member);
  return width + gapBehind(member);
}

// Cuts off the part of the first label for which there is room; nothing when there is none for any.
std::optional<Element> cutPiece(std::vector<Element>& rest, double room) {
  Element& label = rest.front();
  if (label.t != "Label") return std::nullopt;
  const std::string text = shownText(label);
  const int cut = stringutil::getSplitPoint(text, fontSizeOf(label), room);
  if (cut == 0) return std::nullopt;
  const auto [first, second] = stringutil::splitString(text, cut);
  Element piece = label;
  piece.base.set("text", first);
  nameNextPiece(label);
  label.base.set("text", second);
  if (second.empty()) rest.erase(rest.begin());
  return piece;
}

// Takes members of one line until the row is full; what does not fit any more is left in `rest`.
std::vector<Element> fillRow(std::vector<Element>& rest, double limit) {
  std::vector<Element> row;
  double room = limit;
  const auto take = [&] {
    row.push_back(std::move(rest.front()));
    rest.erase(rest.begin());
  };
  while (!rest.empty() && fits(rest.front(), room, row.empty())) {
    room -= lengthOf(rest.front());
    take();
  }
  if (rest.empty()) return row;
  if (std::optional<Element> piece = cutPiece(rest, room)) {
    row.push_back(std::move(*piece));
  } else if (row.empty()) {
    take();  // no row is wide enough for it
  }
  return row;
}

}  // namespace

std::vector<Element> wrapLines(const Element& element) {
  double limit = element.base["width"].number(800);
  std::vector<Element> rows;
  for (const Element& line : element.ui) {
    std::vector<Element> rest;
    for (const Element& member : line.ui) rest.push_back(measured(member));
    while (!rest.empty()) {
      Element row;
      row.t = "HorizontalNode";
      row.base = line.base;
      if (!row.base.has("offset")) row.base.set("offset", element.base["offset"]);
      row.ui = fillRow(rest, limit);
      rows.push_back(std::move(row));
    }
  }
  return rows;
}

}  // namespace qv::ui
