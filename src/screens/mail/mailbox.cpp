/*
 * Shows the player's letters as a scrolling list and opens one when it is tapped. `mails` holds
 * the rows in the order shown; a row may exist before its board does, and the update handler makes
 * the missing boards one per frame, so a long list does not hold up a single frame. The same
 * handler asks the server for mail when that is due. A reply rebuilds the rows but keeps the
 * boards of unchanged letters, and reading a letter removes or repaints its row. Whatever changes
 * the number or order of rows has to place them again afterwards.
 */
#include "screens/mail/mailbox.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "event/event.h"
#include "net/request.h"
#include "net/requestdata.h"
#include "player/account.h"
#include "player/player.h"
#include "screens/mail/mailcontent.h"
#include "ui/layout/readnode.h"
#include "ui/ontop.h"
#include "ui/widget/itemicon.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui::mail {

namespace {

constexpr double rowStep = 100, contentZ = 100;
constexpr Size rowSize{340, 90};
constexpr Color3 boxInk{82, 48, 28};

Point placeOf(size_t row) {
  // The first row is centred at 335, the next at 235, then 135: places go down without end and the
  // list scrolls over them.
  return {210, 335 - rowStep * static_cast<double>(row)};
}

void addIcon(const NodePtr& board, const Letter& letter) {
  constexpr Point place{48, 46};
  constexpr double width = 60;
  const int item = letter.iconItem();
  addPicture(board, item ? readequip::getShapeFrameRes(item) : art + "task_icon_bg.png", place);
  if (item) {
    const auto icon = readequip::createIcon(item, width);
    icon->setPosition(place);
    board->addChild(icon, 1);
  } else {
    const std::string state = letter.unread ? "letter_icon.png" : "letter_open_icon.png";
    addPicture(board, art + "gocha.png", place, 1);
    addPicture(board, art + "mailbox/mailbox_maillist_" + state, place, 2);
  }
}

NodePtr createMail(const Letter& letter) {
  constexpr double left = 92, titleRoom = 200, senderRoom = 180;
  auto board = make<Node>();
  board->setContentSize(rowSize);
  board->setAnchor(0.5, 0.5);
  const std::string state = letter.unread ? "unread_bg.png" : "read_bg.png";
  const auto background = createScale9Sprite(art + "mailbox/mailbox_maillist_" + state, Rect{15, 20, 45, 15});
  background->setContentSize(rowSize);
  background->setPosition(rowSize.width / 2, rowSize.height / 2);
  board->addChild(background, -1);
  addIcon(board, letter);
  const auto write = [&](const std::string& text, Point place, double size) {
    return addText(board, text, place, {.size = size, .color = boxInk, .z = 1});
  };
  shrinkNodeToWidth(write(letter.title, {left, 68}, 20), titleRoom);
  const auto caption = write(T(LSTR("MAILBOX.FROM_")) + " ", {left, 42}, 18);
  const double end = left + caption->contentSize().width;
  // The sender starts where the caption ends, so his room depends on the translation. A caption 60
  // wide ends at 152 and leaves min(180, 340 - 12 - 152) = 176, which keeps a margin of 12 at the
  // right edge.
  shrinkNodeToWidth(write(letter.from, {end, 42}, 18), std::min(senderRoom, rowSize.width - 12 - end));
  write(letter.date, {left, 18}, 18);
  return board;
}

}  // namespace

Mailbox::Mailbox() : PopWindow("mailbox") {
  editorui(nodeList("mail", "mailbox"), ui, container);
  DragListInfo info{.cliprect = {30, 20, 360, 370}, .rect = Rect{40, 20, 340, 370}};
  info.upShade = info.downShade = art + "mailbox/mailbox_mask_up.png";
  info.bar = ScrollBarInfo{.bglen = 345, .bgpos = {16, 205}};
  info.hooks.doPressIn = [this](Point point) {
    // The row itself is remembered, not its place, since the list may be rebuilt or sorted while
    // the finger is down. The shared pointer also keeps a row alive that has meanwhile left
    // `mails`.
    pressed = rowAt(point);
    if (pressed) pressed->board->setScale(pressedScale);
    return pressed ? 1 : 0;
  };
  // Both hooks use `pressed` without a test, so they rely on a press that found a row, for which
  // the hook above returns 1.
  info.hooks.cancelPressIn = info.hooks.cancelClickIn = [this](Point, int) { pressed->board->setScale(1); };
  info.hooks.doClickIn = [this](Point point, int) {
    // The finger has to be lifted over the row on which it came down; anywhere else nothing opens.
    if (rowAt(point) == pressed) doReadMail(pressed->letter);
  };
  list = DragList::create(info, ui["frame"], 2);
  leaveBy("close", [this] { close(); });
  leaveBeside(ui["frame"], [this] { close(); });
  if (player.mail_list) showMail();
  registerUpdateHandler("asyncLoadMail", [this](double) { update(); });
}

void Mailbox::close() {
  destroy([] { FireEvent("mailboxClosed"); }, true);
}

// The list

void Mailbox::update() {
  // A question in between would take the place of the player's own request when he tries that again.
  if (!asked && checkSyncMailData(player) && openRequests() == 0) fetchMail();
  // The first row without a board is the topmost one missing, so the list fills from above.
  const auto next = std::find_if(mails.begin(), mails.end(), [](const RowPtr& row) { return !row->board; });
  if (next == mails.end()) return;
  addBoard(**next);
  (*next)->board->setPosition(placeOf(next - mails.begin()));
}

void Mailbox::addBoard(Row& row) {
  // A row that is already shown gets a new board in place of the old one, because the look depends
  // on whether the letter is unread. The new board has no position yet; the caller has to give it
  // one.
  if (row.board) row.board->removeFromParent();
  row.board = createMail(row.letter);
  list->addItem(row.board);
}

void Mailbox::fetchMail() {
  // Set before sending and cleared by the reply, this keeps the frames in between from asking
  // again.
  asked = true;
  send(upmsg("get_maillist"), "get_maillist", {.owner = weak_from_this(), .handler = [this](const Reply&) {
                                                 asked = false;
                                                 showMail();
                                               }});
}

void Mailbox::showMail() {
  // The old rows are set aside and `mails` starts empty. A row is taken over only if both id and
  // unread state agree, as its board would otherwise show the wrong look.
  std::vector<RowPtr> before = std::exchange(mails, {});
  for (Letter& letter : orderMailData(player, *player.mail_list)) {
    const auto known = std::find_if(before.begin(), before.end(), [&](const RowPtr& row) {
      return row && row->letter.id == letter.id && row->letter.unread == letter.unread;
    });
    // Taking a row over leaves a null in `before`. The rows still there after the loop are those
    // of letters that have gone or changed, and only their boards are removed. A new row starts
    // without a board and gets it from a later update.
    mails.push_back(known == before.end() ? std::make_shared<Row>(Row{std::move(letter), nullptr})
                                          : std::exchange(*known, nullptr));
  }
  for (const RowPtr& gone : before) {
    if (gone && gone->board) gone->board->removeFromParent();
  }
  placeRows();
}

void Mailbox::placeRows() {
  for (size_t i = 0; i < mails.size(); ++i) {
    if (mails[i]->board) mails[i]->board->setPosition(placeOf(i));
  }
  list->initListHeight(rowStep * static_cast<double>(mails.size()), false);
  if (mails.empty()) list->sayWhenEmpty(T(LSTR("MAILBOX.NO_LETTERS")));
}

Mailbox::RowPtr Mailbox::rowAt(Point point) const {
  const auto hit = std::find_if(mails.begin(), mails.end(), [&](const RowPtr& row) {
    // A row whose board is still to be made cannot be hit.
    return row->board && containsPoint(row->board, point);
  });
  return hit == mails.end() ? nullptr : *hit;
}

// Reading

void Mailbox::doReadMail(const Letter& letter) {
  // The id is copied into the callback, because the row with the letter may be gone by the time it
  // is called.
  const auto window = makeWindow<MailContent>(letter, sendRead, [this, id = letter.id] { refreshMail(id); });
  openOnTop(window, contentZ, shared_from_this());
  window->show();
}

void Mailbox::sendRead(std::int64_t id) {
  Message message = upmsg("read_mail");
  message["_id"] = id;
  // The handler holds only the id and looks both windows up by name, since either may have closed
  // before the reply. The id is compared because another letter may be open by then.
  const auto show = [id](const Reply& reply) {
    if (!reply.success) return;
    const auto content = std::dynamic_pointer_cast<MailContent>(getPopWindow("mailcontent"));
    if (content && content->id == id) content->destroy({}, true);
    const auto mailbox = std::dynamic_pointer_cast<Mailbox>(getPopWindow("mailbox"));
    if (mailbox) mailbox->refreshMail(id);
  };
  // Once, however often it is tapped, and in however many windows.
  send(std::move(message), "read_mail",
       {.data = ReadMail{id}, .handler = show, .purpose = "mail" + std::to_string(id)});
}

// The letter was read: its row goes with what it brought, or stays among the others that were read.
void Mailbox::refreshMail(std::int64_t id) {
  // Both the reply and the letter's window can report the same letter. A second call finds either
  // no row, or one already marked as read, whose board is then left alone.
  const auto place =
      std::find_if(mails.begin(), mails.end(), [id](const RowPtr& row) { return row->letter.id == id; });
  if (place == mails.end()) return;
  // This copy keeps the row alive beyond the erase below, which also makes `place` invalid.
  const RowPtr row = *place;
  if (row->letter.attached()) {
    mails.erase(place);
    if (row->board) row->board->removeFromParent();
  } else if (std::exchange(row->letter.unread, false)) {
    addBoard(*row);
  }
  // A letter just read sinks below the unread ones and, among the read, to its day. The sort has
  // to be stable, since letters of one day compare as equal and would otherwise change places.
  std::stable_sort(mails.begin(), mails.end(), [](const RowPtr& one, const RowPtr& other) {
    return standsAbove(one->letter, other->letter);
  });
  placeRows();
  list->reset();
}

}  // namespace qv::ui::mail
