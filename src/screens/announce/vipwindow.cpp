/*
 * Shows the gains of a VIP level as striped lines in a scrolling list. create picks the two levels
 * to compare and may decline; the constructor then builds the lines, and only when their height is
 * known does it fit the frame to them.
 */
#include "screens/announce/vipwindow.h"

#include <algorithm>

#include "ui/draglist.h"
#include "ui/layout/readnode.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr double fullListHeight = 292;
constexpr double rightEdge = 490;  // of the longest line
constexpr double usualLeft = 47;
constexpr double leastLeft = 22;
constexpr double vipBoardWidth = 513;
constexpr double stripeWidth = 480;

NodePtr makeLine(const VipRow& row) {
  // At most 490 - 22 = 468 wide, which is the room of a line that begins as far left as makeList
  // allows.
  return sentenceRow(
      row, {.size = 20, .words = {239, 197, 121}, .values = {255, 241, 215}, .room = rightEdge - leastLeft});
}

}  // namespace

std::shared_ptr<VipWindow> VipWindow::create(const announcement::VipPrivilege& param,
                                             const AnnounceOptions& options) {
  const int level = player.vipLevel();
  // Without a given level it is the one before, so level 0 leads to -1 and no window.
  const int previous = param.previp.value_or(level - 1);
  return previous < 0 ? nullptr : makeWindow<VipWindow>(vipRows(previous, level), options);
}

VipWindow::VipWindow(const std::vector<VipRow>& rows, const AnnounceOptions& options)
    : AnnounceWindow(options) {
  editorui(nodeList("announce", "vipprivilege"), ui, container);
  const auto board = ui["window_container"];
  DragListInfo info{.cliprect = BZRectMake(10, -440, 627, 375)};
  info.noshade = true;
  auto list = DragList::create(info, board, 10);
  NodePtr lines = makeList(rows);
  const double height = lines->contentSize().height;
  list->addItem(lines, Point{0, -56});
  list->initListHeight(height);
  // Three lines are 150 high, so the frame loses 142 and the board sinks by 71. Six lines are 300
  // high and change nothing.
  if (height < fullListHeight) {
    // The shorter board stays in the middle.
    const double less = fullListHeight - height;
    const Size size = ui["frame"]->contentSize();
    ui["frame"]->setContentSize({size.width, size.height - less});
    board->setPosition(board->position() - Point{0, less / 2});
  }
  leaveBy("close", [this] { dismiss(); });
  openedHandler = [this] { enterTitle(ui["title_label"], ui["title_light"], 2); };
}

NodePtr VipWindow::makeList(const std::vector<VipRow>& rows) {
  std::vector<NodePtr> lines;
  double widest = 0;
  for (const VipRow& row : rows) {
    lines.push_back(makeLine(row));
    widest = std::max(widest, lines.back()->contentSize().width);
  }
  const Size strip = BZSizeMake(542, 50);
  // All lines share one left edge, which gives way to the longest: 400 wide starts at 47, 460 at
  // 30.
  const double left = std::min(usualLeft, rightEdge - widest);
  auto list = make<Node>();
  list->setAnchor(0, 1);
  list->setContentSize({strip.width, strip.height * double(rows.size())});
  double y = list->contentSize().height - strip.height / 2;
  for (size_t i = 0; i < lines.size(); ++i, y -= strip.height) {
    // Stripes lie under the first line, the third and so on, below the text because of its higher
    // order.
    if (i % 2 == 0) {
      auto stripe = createSprite("UI/alpha/HVGA/announce_text_bg_purple.png");
      fixNodeSize(stripe, {stripeWidth, strip.height});
      stripe->setPosition(vipBoardWidth / 2, y);
      list->addChild(stripe);
    }
    lines[i]->setAnchor(0, 0.5);
    lines[i]->setPosition(left, y);
    list->addChild(lines[i], 1);
  }
  return list;
}

}  // namespace qv::ui
