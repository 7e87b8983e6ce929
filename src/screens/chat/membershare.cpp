/*
 * Lets the player choose guild members as the target of an invitation and keeps that choice for
 * sending. shareToMembers asks the server for the members and opens the picker with the last
 * choice; the picker's confirm button hands back a map, which is stored and drawn by describe for
 * the caller. An empty map has two readings: inside the picker nobody is ticked, while outside it
 * stands for the whole guild. shareToPrivate later sends to the stored choice and needs at least
 * one name in it.
 */
#include "screens/chat/membershare.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "net/request.h"
#include "player/account.h"
#include "screens/chat/chatpanel.h"
#include "ui/draglist.h"
#include "ui/layout/readnode.h"
#include "ui/popwindow.h"
#include "ui/toast.h"
#include "view/app.h"
#include "view/headicon.h"
#include "view/placement.h"

namespace qv::ui::chat {

namespace {

using Members = std::map<std::int64_t, std::string>;

constexpr Rect listArea{170, 122, 460, 234};
constexpr double memberRowHeight = 58, memberHeadScale = 0.5, nameRoom = 250, targetRoom = 180,
                 lineHeight = 22;

// One or two names, and how many there are in all.
NodePtr describe(const Members& chosen) {
  auto target = make<Node>();
  // The origin is the middle line at the left. A single name stands at y 0. With five chosen,
  // names stand at 22 and 0, the loop ends as y falls to -22, and that last line takes the count
  // of 5.
  const double top = chosen.size() == 1 ? 0 : lineHeight;
  const auto caption = createLabelWithFontInfo(T(LSTR("membershare.1.10.002")), "dark_yellow");
  const double indent = caption->contentSize().width + 8;
  const auto add = [&](const std::shared_ptr<Label>& label, double x, double y) {
    label->setAnchor(0, 0.5);
    label->setPosition(x, y);
    // The offset x counts against the 180 too, so a name beside the caption shrinks to what is
    // left of the line.
    shrinkNodeToWidth(label, targetRoom - x);
    target->addChild(label);
  };
  add(caption, 0, top);
  double y = top;
  for (auto member = chosen.begin(); member != chosen.end() && y >= 0; ++member, y -= lineHeight) {
    add(createLabelWithFontInfo(member->second, "normal_button"), indent, y);
  }
  if (chosen.size() > 1) {
    const std::string count = T(LSTR("membershare.1.10.003"), static_cast<int>(chosen.size()));
    add(createLabelWithFontInfo(count, "normal_button"), 0, -lineHeight);
  }
  return target;
}

// The other members of the guild with a tick for each who is chosen. Nobody chosen before means everybody.
class MemberPicker : public PopWindow {
 public:
  MemberPicker(const std::vector<Message>& members, Members before,
               const std::function<void(const Members&)>& choicePrivate)
      : PopWindow("membershare"), chosen(std::move(before)) {
    editorui(nodeList("chat", "membershare"), ui, container);
    DragListInfo info{.cliprect = listArea, .noshade = true};
    info.bar = ScrollBarInfo{.bglen = listArea.height, .bgpos = {listArea.x - 12, 239}};
    info.hooks.doPressIn = [this](Point point) { return rowAt(point); };
    info.hooks.doClickIn = [this](Point, int row) { onListClick(row); };
    list = DragList::create(info, container, 2);
    for (const Message& member : members) {
      if (member["_uid"].integer() != getUserid()) addRow(member);
    }
    // Has to come after the loop, since the height follows from the number of rows, and the player
    // himself has none.
    list->initListHeight(memberRowHeight * static_cast<double>(rows.size()));
    if (chosen.empty()) {
      choiceUnit();
    } else {
      refresh();
    }
    onTap("choiceUnit", [this] { choiceUnit(); });
    onTap("clearAll", [this] {
      chosen.clear();
      refresh();
    });
    onTap("choicePrivate", [this, choicePrivate] {
      // With nothing ticked the window stays open, because an empty map would reach the caller as
      // the whole guild.
      if (chosen.empty()) return showToast(T(LSTR("membershare.1.10.001")));
      choicePrivate(chosen.size() == rows.size() ? Members{} : chosen);
      destroy();
    });
    leaveBy("cExit");
  }

 private:
  // One line of the list. Rows are kept in the order of display, so an index plus one serves as
  // the list's item number. refresh shows or hides tick, and rowAt tests hitHead.
  struct Row {
    std::int64_t uid;
    std::string name;
    NodePtr tick, hitHead;
  };

  void addRow(const Message& member) {
    const Message summary = member["_summary"].record();
    const std::string name = nameOfPlayer(summary["_name"].text());
    auto row = make<Node>();
    NodeTable names;
    NodeReader(row, &names).addNode(nodeList("chat", "sharemember"));
    const int avatar = std::max(summary["_avatar"].int32(), 1);
    const bool isVip = summary["_vip"].integer() > 0;
    if (const FramedHead head = getHeroIconByID({.id = avatar, .vip = isVip}); head.node) {
      head.node->setScale(memberHeadScale);
      names["heroinfo"]->addChild(head.node);
    }
    // Limited before the cast, so that a huge number cannot wrap in an int.
    const int level = static_cast<int>(std::clamp<std::int64_t>(summary["_level"].integer(), 0, 999));
    names["level"]->addChild(getLevelIcon(level, isVip).node);
    setString(names.get<Label>("name"), name);
    shrinkNodeToWidth(names["name"], nameRoom);
    rows.push_back({member["_uid"].integer(), name, names["select_frame"], names["hitHead"]});
    const double top = listArea.y + listArea.height;
    // The row is already in rows here, so the first one counts as 1: it stands at 356 - 58 = 298,
    // the second at 240.
    list->addItem(row, Point{listArea.x, top - memberRowHeight * static_cast<double>(rows.size())});
  }

  // Counts from 1, as 0 says that no row was hit; onListClick takes the 1 off again.
  int rowAt(Point point) const {
    const auto hit = std::find_if(rows.begin(), rows.end(),
                                  [&](const Row& row) { return containsPoint(row.hitHead, point); });
    return hit == rows.end() ? 0 : static_cast<int>(hit - rows.begin()) + 1;
  }
  void onListClick(int place) {
    if (place == 0) return;
    const Row& row = rows[static_cast<size_t>(place) - 1];
    // erase returns 0 when the uid was not ticked, so this one line switches the tick either way.
    if (chosen.erase(row.uid) == 0) chosen.emplace(row.uid, row.name);
    refresh();
  }
  void choiceUnit() {
    chosen.clear();
    for (const Row& row : rows) chosen.emplace(row.uid, row.name);
    refresh();
  }
  void refresh() {
    for (const Row& row : rows) row.tick->setVisible(chosen.contains(row.uid));
    setString(ui.get<Label>("num"), std::to_string(chosen.size()));
  }

  // A copy of its own: leaving by cExit drops it, and the choice in MemberShare stays as it was.
  Members chosen;
  std::shared_ptr<DragList> list;
  std::vector<Row> rows;
};

}  // namespace

void MemberShare::shareToMembers(std::function<void(const NodePtr& target)> setShareTarget) {
  // Runs from the picker, long after this function has returned, so it holds a copy of
  // setShareTarget and is tied to the lifetime of this object.
  const auto confirm = lifetime.guard([this, setShareTarget](const Members& members) {
    chosen = members;
    setShareTarget(chosen.empty() ? nullptr : describe(chosen));
  });
  sendPart("guild", "_guild_query_member", Value::table(),
           {.owner = lifetime,
            .handler = whileHere([this, confirm](const Reply& reply) {
              openWindow<MemberPicker>(reply.record["_guild_member"].records(), chosen, confirm);
            }),
            .purpose = "members"});
}

std::vector<std::int64_t> MemberShare::getTargetMember() const {
  std::vector<std::int64_t> targets;
  for (const auto& [uid, name] : chosen) targets.push_back(uid);
  return targets;
}

// Refuses an empty choice, since an invitation without targets is addressed to the whole guild.
// tell captures nothing, so it can still report when this object is gone.
void MemberShare::shareToPrivate(const std::string& content, std::int64_t excavateId) const {
  if (chosen.empty()) return showToast(T(LSTR("membershare.1.10.001")));
  const auto tell = [](bool isSuccess) {
    showToast(T(LSTR(isSuccess ? "membershare.1.10.004" : "EXCAVATEINVITE.FAILED_TO_SEND_LINKS")));
  };
  getChatPanel().sendExcavateDefendLink({content, excavateId, getTargetMember(), tell});
}

}  // namespace qv::ui::chat
