/*
 * Blocks and unblocks players through chat requests, and lists the blocked ones in a scroll
 * dialog. The player's own blacklist changes once the server has answered with success, not at the
 * tap. The window keeps its records, its buttons and the drawn rows in the same order, so a
 * button's position leads to the record of the player behind it. After an unblocking the record is
 * dropped and the list is drawn again from the start, which brings the three back in step.
 */
#include "screens/chat/blacklist.h"

#include <algorithm>
#include <vector>

#include "core/localstring.h"
#include "core/text.h"
#include "net/request.h"
#include "player/account.h"
#include "player/blacklist.h"
#include "screens/chat/chatrow.h"
#include "ui/confirmdialog.h"
#include "ui/draglist.h"
#include "ui/layout/readnode.h"
#include "ui/toast.h"
#include "view/app.h"
#include "view/placement.h"

namespace qv::ui::chat {

namespace {

constexpr double explanationHeight = 56, blockedRowHeight = 70, blockedHeadScale = 0.8,
                 blockedLongestName = 220;

Message requestOf(FieldName part, std::int64_t uid) {
  Message message = upmsg("chat");
  message[part]["_uid"] = uid;
  return message;
}

// The rows of the window, and who stands in them.
class Blacklist : public std::enable_shared_from_this<Blacklist> {
 public:
  Blacklist(const std::shared_ptr<DragList>& list, std::vector<Message> users)
      : list(list), users(std::move(users)) {}

  void show() {
    const auto shown = list.lock();
    if (!shown) return;
    shown->clearList();
    buttons.clear();
    // The total has to follow the same sum as the places of the rows: three players need 56 + 3 *
    // 70 = 266, and the third row ends exactly there.
    shown->initListHeight(heightOf(users.size()));
    if (users.empty()) return shown->sayWhenEmpty(T(LSTR("CHAT.NOBODY_BLOCKED")));
    auto explanation = make<Node>();
    NodeReader(explanation, nullptr).addNode(nodeList("chat", "blockedexplanation"));
    place(*shown, explanation, explanationHeight);
    for (const Message& user : users) addRow(*shown, user);
  }
  // Places count from 1, since 0 means that no button was hit. cancelShielding expects the same
  // count and subtracts the 1 again.
  int buttonAt(Point point) const {
    const auto hit = std::find_if(buttons.begin(), buttons.end(),
                                  [&](const NodePtr& each) { return containsPoint(each, point); });
    return hit == buttons.end() ? 0 : static_cast<int>(hit - buttons.begin()) + 1;
  }
  void cancelShielding(int place) {
    if (place < 1 || place > static_cast<int>(users.size())) return;
    const std::int64_t uid = users[static_cast<size_t>(place) - 1]["_userid"].integer();
    // The reply keeps the uid rather than the place, because places shift when another row is
    // removed first. It holds the window weakly: if that is gone, the blacklist is still updated
    // and just the redrawing is skipped.
    send(requestOf("_chat_del_bl", uid), "chat",
         {.apply = [self = weak_from_this(), uid](const Reply& reply) {
           if (reply.record["_ret"] != "success") return;
           deleteBlacklist(player, uid);
           showToast(T(LSTR("blacklist.1.10.1.002")));
           if (const auto window = self.lock()) window->remove(uid);
         }});
  }

 private:
  // Of the explanation and so many rows.
  static double heightOf(size_t rows) {
    return explanationHeight + blockedRowHeight * static_cast<double>(rows);
  }
  static void place(DragList& shown, const NodePtr& node, double bottom) {
    const Rect& view = shown.cliprect;
    // Here bottom is a distance down from the upper edge of the view, while y grows upwards.
    shown.addItem(node, Point{view.x, view.y + view.height - bottom});
  }
  void remove(std::int64_t uid) {
    std::erase_if(users, [uid](const Message& user) { return user["_userid"].integer() == uid; });
    show();
  }
  void addRow(DragList& shown, const Message& user) {
    const Message summary = user["_user_summary"].record();
    auto row = make<Node>();
    row->setName("blocked" + std::to_string(user["_userid"].integer()));
    NodeTable names;
    NodeReader(row, &names).addNode(nodeList("chat", "blocked"));
    if (const NodePtr head = headOf(summary, blockedHeadScale)) names["head"]->addChild(head);
    setString(names.get<Label>("name"), nameOfPlayer(summary["_name"].text()));
    shrinkNodeToWidth(names["name"], blockedLongestName);
    // The button goes in before the row is placed, because heightOf counts this row too: the first
    // one ends at 56 + 70 = 126.
    buttons.push_back(names["cancelshielding"]);
    place(shown, row, heightOf(buttons.size()));
  }

  std::weak_ptr<DragList> list;
  std::vector<Message> users;
  std::vector<NodePtr> buttons;
};

void create(const std::vector<Message>& users) {
  const auto window = popScrollDialog(T(LSTR("blacklistConfig.1.10.1.001")));
  const auto blacklist = std::make_shared<Blacklist>(window->draglist, users);
  blacklist->show();
  // The hooks own the Blacklist, which lives as long as they do. It refers back to the list by a
  // weak pointer, so the two don't keep each other alive.
  window->draglist->hooks.doPressIn = [blacklist](Point point) { return blacklist->buttonAt(point); };
  window->draglist->hooks.doClickIn = [blacklist](Point, int place) { blacklist->cancelShielding(place); };
}

}  // namespace

void blockPlayer(std::int64_t uid) {
  send(requestOf("_chat_add_bl", uid), "chat", {.apply = [uid](const Reply& reply) {
         if (reply.record["_ret"] != "success") return;
         addBlacklist(player, uid);
         showToast(T(LSTR("blacklist.1.10.1.001")));
       }});
}

void getBlacklist() {
  Message message = upmsg("chat");
  message["_chat_fetch_bl"].makeRecord();
  send(std::move(message), "chat", Owner(), whileHere([](const Reply& reply) {
         // Two quick requests bring two replies; the second finds the dialog open and adds no
         // other.
         if (!getPopWindow("scrolldialog")) create(reply.record["_chat_blacklist_user"].records());
       }));
}

}  // namespace qv::ui::chat
