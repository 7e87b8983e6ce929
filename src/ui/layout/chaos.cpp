#include "ui/layout/chaos.h"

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

// Takes members of one line until the row is full; what does not fit any more is left in `rest`.
std::vector<Element> fillRow(std::vector<Element>& rest, double limit) {
  std::vector<Element> row;
  double used = 0;
  while (!rest.empty()) {
    Element member = std::move(rest.front());
    rest.erase(rest.begin());
    double gap = member.base["offset"].number();
    if (member.t != "Label") {
      double width = member.node ? member.node->contentSize().width * member.node->scaleX() : 0;
      bool fits = used + width <= limit && (row.empty() || used + width + gap <= limit);
      if (!fits && !row.empty()) {
        rest.insert(rest.begin(), std::move(member));
        return row;
      }
      row.push_back(std::move(member));
      if (!fits) return row;
      used += width + gap;
      continue;
    }
    std::string text = T(LSTR(textOf(member.base["text"])));
    double size = member.base["size"].number(30);
    if (isMultiLine(member) || used + stringutil::getTextureLen(text, size) <= limit) {
      used += size * stringutil::len(text) + gap;
      row.push_back(std::move(member));
      continue;
    }
    int cut = stringutil::getSplitPoint(text, size, limit - used);
    if (cut == 0 && !row.empty()) {
      rest.insert(rest.begin(), std::move(member));
      return row;
    }
    if (cut == 0) {
      row.push_back(std::move(member));
      return row;
    }
    auto [first, second] = stringutil::splitString(text, cut);
    Element next = member;
    nameNextPiece(next);
    member.base.set("text", first);
    next.base.set("text", second);
    row.push_back(std::move(member));
    if (!second.empty()) rest.insert(rest.begin(), std::move(next));
    return row;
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
