/*
 * Shows the privilege texts as pages in one long row behind a clipping window. show writes a
 * missing page, then moves the row so that the wanted page lies in the window, either at once or
 * by sliding. Pages stay in the map once written, each at a fixed place given by its level, so
 * they may be written in any order.
 */
#include "screens/recharge/privilegepages.h"

#include "engine/htmllabel.h"
#include "screens/recharge/privileges.h"

namespace qv::ui::recharge {

namespace {

constexpr double turnTime = 0.2;

std::string pageText(int vip) {
  std::string html = "<p margin=\"20\">";
  for (const PrivilegeLine& line : getDetail(vip)) {
    for (const SentencePart& part : line)
      html += std::string("<font color=\"") + (part.isValue ? "#FFFFFF" : "#EFC579") + "\">" + part.text +
              "</font>";
    html += "<br>";
  }
  return html + "</p>";
}

}  // namespace

PrivilegePages::PrivilegePages(const NodePtr& parent, Rect area)
    : size{area.width, area.height}, row(make<Node>()) {
  auto window = make<engine::ClipLayer>();
  window->setClipRect({0, 0, size.width, size.height});
  window->setPosition(area.origin());
  window->addChild(row);
  parent->addChild(window, 2);
}

void PrivilegePages::show(int vip, bool isAction) {
  if (!pages.contains(vip)) write(vip);
  // Page n stands at (n - 1) widths and the row moves by the same amount to the left, so the two
  // cancel out: at width 440, page 3 stands at 880 and the row goes to -880.
  const Point place{size.width * (1 - vip), 0};
  // A slide still under way is dropped along with its closing call. Pages it left visible are
  // hidden by the call of the new move, which spares only the page now wanted.
  row->stopAllActions();
  // Pages that nobody sees cost nothing.
  const auto leave = [this, vip] {
    for (const auto& [level, page] : pages) page->setVisible(level == vip);
  };
  // The new page has to be visible before the slide starts, while the old one stays so until the
  // end; otherwise one of them would be missing from the movement.
  pages[vip]->setVisible(true);
  if (isAction) {
    row->run(engine::sequence({engine::moveTo(turnTime, place), engine::call(leave)}));
  } else {
    row->setPosition(place);
    leave();
  }
}

void PrivilegePages::write(int vip) {
  DragListInfo info{.cliprect = {0, 0, size.width, size.height}};
  info.noshade = true;
  auto page = DragList::create(info, row);
  page->setPosition(size.width * (vip - 1), 0);
  auto label = make<engine::HtmlLabel>(pageText(vip), size);
  label->setName("vipPrivilege");
  // The text hangs from the top edge of the page, and the list takes its height from the laid out
  // label, so a long text can be dragged.
  label->setAnchor(0, 1);
  page->addItem(label, Point{0, size.height});
  page->initListHeight(label->contentSize().height);
  pages[vip] = page;
}

}  // namespace qv::ui::recharge
