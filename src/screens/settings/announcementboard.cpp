/*
 * Builds a scrolling list of news boards from a document that is handed in ready. The constructor
 * sets up the window and the list, calls addBoard once per entry with a running place, and then
 * tells the list how tall its content is. Title and text are shortened before they are drawn, so a
 * long entry cannot spill into the next board.
 */
#include "screens/settings/announcementboard.h"

#include "core/stringutil.h"
#include "engine/clip.h"
#include "host/log.h"
#include "ui/draglist.h"
#include "ui/layout/readnode.h"

namespace qv::ui {

namespace {

// Distance from board to board. A board is 180 high, which leaves a gap of 20; change the two
// together.
constexpr double boardStep = 200;
constexpr int longestTitle = 60, longestText = 500, mostLines = 10;
constexpr Size boardSize = {340, 180};
constexpr Color3 ink = {82, 48, 28};
const std::string mailboxArt = "UI/alpha/HVGA/mailbox/";

}  // namespace

AnnouncementBoard::AnnouncementBoard(const Value& document) : PopWindow("announcement", {.zooms = false}) {
  if (document.isNil()) host::KorvaxLog("jsonData is null--------------error");
  editorui(nodeList("settings", "announcement"), ui, container);
  DragListInfo info{.cliprect = {20, 20, 360, 370}, .rect = Rect{30, 20, 340, 370}};
  info.upShade = mailboxArt + "mailbox_mask_up.png";
  info.downShade = mailboxArt + "mailbox_mask_up.png";
  info.bar = ScrollBarInfo{.bglen = 345, .bgpos = {16, 205}};
  draglist = DragList::create(info, ui["frame"], 2);
  int count = 0;
  for (const Value::Entry& entry : document["announcementConfig"].entries()) addBoard(entry.value, count++);
  // Needs the final count, so it follows the loop: three entries make a height of 600.
  draglist->initListHeight(count * boardStep);
  leaveBy("close", [this] { destroy({}, true); });
  leaveBeside(ui["frame"], [this] { destroy({}, true); });
}

void AnnouncementBoard::addBoard(const Value& entry, int place) {
  auto board = createScale9Sprite(mailboxArt + "mailbox_maillist_unread_bg.png", Rect{15, 20, 45, 15});
  board->setContentSize(boardSize);
  // Places count downwards from 0: the first board stands at y 290, the second at 90, the third at
  // -110.
  draglist->addItem(board, Point{200, 290 - boardStep * place});

  // What is too long is cut at the edge of the board.
  auto area = make<engine::ClipLayer>();
  area->setClipRect({0, 0, boardSize.width - 10, boardSize.height});
  board->addChild(area);
  auto title = createttf(stringutil::oneLine(entry["Title"].text(), longestTitle), 20);
  setLabelColor(title, ink);
  title->setPosition(boardSize.width / 2, boardSize.height - 20);
  area->addChild(title);
  auto text = createttf(stringutil::severalLines(entry["Msg"].text(), longestText, mostLines), 18);
  setLabelColor(text, ink);
  // The width is fixed so that lines wrap, and a height of 0 lets the label grow with its text.
  text->setDimensions({320, 0});
  text->setAlignment(HorizontalAlignment::Left);
  // Anchored at its upper left corner, the text keeps its first line at y 142, below the title,
  // and grows downwards however many lines it has.
  text->setAnchor(0, 1);
  text->setPosition(10, boardSize.height - 38);
  area->addChild(text);
}

}  // namespace qv::ui
