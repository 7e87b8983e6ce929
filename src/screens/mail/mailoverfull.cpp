/*
 * Stacks two paragraphs, the icons of the items in rows of four and a closing paragraph into one
 * column, and hangs it in a scrolling list. The left button runs the callback and then closes the
 * window; the right one only closes it.
 */
#include "screens/mail/mailoverfull.h"

#include "core/localstring.h"
#include "core/text.h"
#include "ui/draglist.h"
#include "ui/layout/readnode.h"
#include "ui/widget/itemicon.h"
#include "view/placement.h"

namespace qv::ui::mail {

namespace {

constexpr double iconWidth = 60, gap = 3, overfullTextWidth = 400 * gridUnit;
constexpr size_t overfullColumns = 4;

}  // namespace

MailOverfull::MailOverfull(const std::vector<ItemAmount>& items, const std::function<void()>& leftCallback)
    : PopWindow("mailoverfull", {.zooms = false}) {
  editorui(nodeList("mail", "mailoverfull"), ui, container);
  std::vector<Placed> column;
  const auto addWords = [&](const char* key) {
    const auto words = createttf(T(LSTR(key)), 18);
    words->setDimensions({overfullTextWidth, 0});
    words->setAlignment(HorizontalAlignment::Left);
    column.push_back({words, gap});
  };
  addWords("overfull.1.10.1.001");
  addWords("overfull.1.10.1.002");
  // Six items make a row of four and a row of two; std::min ends the last row where the items end.
  for (size_t first = 0; first < items.size(); first += overfullColumns) {
    std::vector<Placed> row;
    for (size_t i = first; i < std::min(items.size(), first + overfullColumns); ++i) {
      row.push_back({readequip::createIconWithAmount(items[i].id, iconWidth, items[i].amount), gap});
    }
    column.push_back({horizontalArrange(row), gap});
  }
  addWords("overfull.1.10.1.003");

  const auto content = verticalArrange(column);
  const Rect area{40, 78, 383, 220};
  const auto list = DragList::create({.cliprect = area, .noshade = true}, ui["frame"], 1);
  // Anchored at the middle of its upper edge, the column starts at the top of the area, at (231.5,
  // 298), and grows downwards.
  content->setAnchor(0.5, 1);
  list->addItem(content, Point{area.x + area.width / 2, area.y + area.height});
  list->initListHeight(content->contentSize().height);

  // The callback is copied, as the constructor's reference may no longer be valid when the button
  // is tapped.
  const auto agree = [this, leftCallback] {
    leftCallback();
    destroy({}, true);
  };
  onTap("left_button", agree, {.isFinal = true});
  leaveBy("right_button", [this] { destroy({}, true); });
}

}  // namespace qv::ui::mail
