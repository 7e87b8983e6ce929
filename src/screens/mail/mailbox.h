#pragma once

#include <memory>
#include <vector>

#include "screens/mail/letters.h"
#include "ui/draglist.h"
#include "ui/popwindow.h"

namespace qv::ui::mail {

// The player's letters, a row each. A tap opens one. The list is fetched when there is none yet or when new
// mail was announced, also while the window is open; it fires "mailboxClosed" when it closes.
class Mailbox : public PopWindow {
 public:
  Mailbox();

 private:
  // Its board comes in one of the next frames. Both outlast a new list, as the letter does.
  struct Row {
    Letter letter;
    NodePtr board;
  };
  using RowPtr = std::shared_ptr<Row>;

  void update();
  void fetchMail();
  void showMail();
  void refreshMail(std::int64_t id);
  void addBoard(Row& row);
  void placeRows();
  RowPtr rowAt(Point point) const;
  void doReadMail(const Letter& letter);
  void close();

  // Marks a letter as read and takes what came with it.
  static void sendRead(std::int64_t id);

  std::vector<RowPtr> mails;  // as they stand below each other
  RowPtr pressed;
  std::shared_ptr<DragList> list;
  bool asked = false;  // and not answered
};

}  // namespace qv::ui::mail
