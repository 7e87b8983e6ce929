#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "screens/mail/letters.h"
#include "screens/mail/mailutil.h"
#include "ui/draglist.h"
#include "ui/popwindow.h"

namespace qv::ui::mail {

// An opened letter. Its button takes what is attached. The window that it came from hears when the letter is
// to be read on the server, after which it closes this one, and when one that was read before is closed by
// its button.
class MailContent : public PopWindow {
 public:
  MailContent(const Letter& letter, std::function<void(std::int64_t id)> read, std::function<void()> closed);

  const std::int64_t id;

 private:
  // What reacts to a finger in the letter: an item shows its card, the button leads to the mines' history.
  struct Spot {
    NodePtr node, pressed;
    int item = 0;
    double scale = 1;
  };

  double addTitle(double y);
  double addBody(double y);
  double addSender(double y);
  double addAttachments(double y);
  double addItems(double y);
  int press(Point point);
  void release(const Spot& spot);
  void doClickRead();
  void doReadMail();

  const Letter letter;
  const std::function<void(std::int64_t id)> read;
  const std::function<void()> closed;
  std::shared_ptr<DragList> list;
  std::vector<Spot> spots;
  NodePtr card;
};

}  // namespace qv::ui::mail
