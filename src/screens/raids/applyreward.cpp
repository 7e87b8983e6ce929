/*
 * Lets a guild member apply for an item from a raid at one of several priorities, change that
 * application or take it back. A tap on a board sets the choice, and apply decides from it and
 * from the present application whether to close, refuse, ask first or send. Both questions lead to
 * sendApply, whose reply books the points, informs the opener through the callback and closes the
 * window. The queue can be looked at separately, and its latest state is kept for working out the
 * player's rank.
 */
#include "screens/raids/applyreward.h"

#include <cstdlib>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "player/guilds.h"
#include "player/raids.h"
#include "screens/guild/guildlooks.h"
#include "screens/guild/guildtheme.h"
#include "screens/raids/rewardpool.h"
#include "ui/confirmdialog.h"
#include "ui/draglist.h"
#include "ui/layout/readnode.h"
#include "ui/toast.h"
#include "ui/widget/priceline.h"
#include "view/placement.h"

namespace qv::ui::raidwindows {

namespace {

constexpr double textWidth = 400;

std::string markOf(int priority) {
  return "mark" + std::to_string(priority);
}

NodePtr paragraph(const std::string& text) {
  auto label = createLabelWithFontInfo(text, "dark_white");
  // Only a text that is too wide is given a fixed width; a short one keeps its own.
  if (label->contentSize().width > textWidth) label->setDimensions({textWidth, 0});
  label->setAlignment(HorizontalAlignment::Left);
  return label;
}

// "To pay: (coin) 150"
NodePtr costLine(const char* words, int cost) {
  auto line = make<Sprite>();
  constexpr double height = 28;
  line->setContentSize({textWidth, height});
  addPriceLine(line, T(LSTR(words)), cost, {0, height / 2}, "guildpoint");
  return line;
}

// Only the right button is given something to do, so nothing is sent when the player cancels.
void ask(const std::vector<Placed>& lines, const std::string& yes, std::function<void()> agreed) {
  popConfirmDialog({.node = verticalArrange(lines),
                    .leftText = T(LSTR("CHATCONFIG.CANCEL")),
                    .rightText = yes,
                    .rightHandler = std::move(agreed)});
}

}  // namespace

// Works out the place that the player would get: behind everybody of the same or a higher
// priority. With three applicants at 3, four at 2 and one at 1, a newcomer at 2 gets place 8. Had
// he been one of the four himself, it would be 7.
int placeWith(const Message& queue, int priority, int present) {
  int before = 0;
  for (const Message& one : queue["_queue_detail"].records()) {
    if (raids::priorityOf(one["queue_type"].text()) >= priority)
      before += static_cast<int>(one["_summary"].size());
  }
  // The player himself does not stand before his new place.
  if (present >= priority && present > 0) --before;
  return before + 1;
}

ApplyReward::ApplyReward(ApplyRewardInfo wish) : PopWindow("guildapplyreward"), info(std::move(wish)) {
  constexpr double titleRoom = 290;
  editorui(nodeList("raids", "applyguildreward"), ui, container);
  setString(ui.get<Label>("title"), T(LSTR("applydetail.1.10.002")) + " " + itemName(info.itemId));
  shrinkNodeToWidth(ui["title"], titleRoom);
  for (int priority = 1; priority <= raids::priorities; ++priority) {
    const std::string board = "board" + std::to_string(priority);
    setString(ui.get<Label>("cost" + std::to_string(priority)),
              formatNumWithComma(raids::applyCost(priority)));
    // A tap on the chosen board takes the choice back to 0, which is how an application is
    // withdrawn.
    onTap(board, [this, priority] { choose(priority == chosen ? 0 : priority); }, {.pressScale = 0.95});
  }
  onTap("detail_button", [this] { showDetail(); });
  onTap("apply_button", [this] { apply(); });
  leaveBy("close_button");
  leaveBeside(ui["frame"]);
  // Whoever is already in the queue for this item starts with his present priority marked, so that
  // pressing apply at once keeps it.
  choose(isQueued() ? info.priority : 0);
}

// Priority 0 stands for no choice: it matches no mark, so all are hidden, and the button gets its
// other words.
void ApplyReward::choose(int priority) {
  chosen = priority;
  for (int each = 1; each <= raids::priorities; ++each) ui[markOf(each)]->setVisible(each == chosen);
  setString(ui.get<Label>("apply_label"), T(LSTR(chosen ? "applyreward.1.10.016" : "applyreward.1.10.017")));
}

void ApplyReward::showDetail() {
  guild::askGuild("_guild_app_queue", Value::record({{"_item_id", info.itemId}}),
                  {.owner = shared_from_this(), .handler = [this](const Reply& reply) {
                     if (!reply.record.has("_queue_detail"))
                       return showToast(T(LSTR("applyreward.1.10.010")));
                     // Kept beyond the reply, because askForRank counts the places in it.
                     info.detail = reply.record.copy();
                     showApplyDetail(reply.record);
                   }});
}

// The order of the checks matters. Without a choice, a queued player withdraws and anybody else
// just closes the window. After the points are checked, an application for another item leads to
// askForChange, and a new cost for the same item to askForRank. What is left, a first application
// or an unchanged cost, goes out without a question.
void ApplyReward::apply() {
  if (chosen == 0) return isQueued() ? sendApply() : destroy();
  if (player.getPoint("guildpoint") < raids::applyCost(chosen))
    return showToast(T(LSTR("applyreward.1.10.015")));
  if (info.applyItemid != 0 && !isQueued()) return askForChange();
  const bool sameCost = raids::applyCost(chosen) == raids::applyCost(info.priority);
  if (isQueued() && !sameCost) return askForRank();
  sendApply();
}

void ApplyReward::askForChange() {
  const int former = raids::applyCost(info.priority), cost = raids::applyCost(chosen);
  std::vector<Placed> lines = {{paragraph(
      T(LSTR("applyreward.1.10.008"), former, itemName(info.applyItemid), cost, itemName(info.itemId)))}};
  // The line shows the difference alone: from 100 to 150 and from 150 to 100 both give 50, under
  // different words. With equal costs there is no line.
  if (cost != former)
    lines.push_back(
        {costLine(cost > former ? "applyreward.1.10.001" : "applyreward.1.10.002", std::abs(cost - former))});
  lines.push_back({paragraph(T(LSTR("applyreward.1.10.009")))});
  ask(lines, T(LSTR("CHATCONFIG.CONFIRM")), lifetime.guard([this] { sendApply(); }));
}

// apply comes here only when the costs differ, so there is an amount to show in either direction.
void ApplyReward::askForRank() {
  const int more = raids::applyCost(chosen) - raids::applyCost(info.priority);
  const int place = placeWith(info.detail, chosen, info.priority);
  ask({{paragraph(T(LSTR("applyreward.1.10.003"), itemName(info.itemId), place))},
       {costLine(more > 0 ? "applyreward.1.10.001" : "applyreward.1.10.002", std::abs(more))},
       {paragraph(T(LSTR("applyreward.1.10.004")))}},
      T(LSTR("guildinstancereward.1.10.009")), lifetime.guard([this] { sendApply(); }));
}

void ApplyReward::sendApply() {
  // Copied, because the player can tap another board before the reply comes, and the reply must be
  // judged by what was sent.
  const int priority = chosen;
  const std::string type = priority ? raids::queueName(priority) : "cancel";
  // Negative when the new priority is cheaper: going from 150 to 100 gives -50, and the booking
  // below then adds 50 points.
  const int more = raids::applyCost(priority) - raids::applyCost(info.priority);
  guild::askGuild("_instance_apply", Value::record({{"_type", type}, {"_item_id", info.itemId}}),
                  {.owner = shared_from_this(),
                   .apply =
                       [more](const Reply& reply) {
                         // Uses the captured difference and nothing of the window, and books only
                         // when the server has agreed.
                         if (reply.success) player.addPoint("guildpoint", -more);
                       },
                   .handler = [this, priority](const Reply& reply) { applied(reply, priority); },
                   .pays = true});
}

// A failure leaves the window open, so the player can choose again.
void ApplyReward::applied(const Reply& reply, int priority) {
  if (!reply.success) return showToast(T(LSTR(priority ? "applyreward.1.10.013" : "applyreward.1.10.014")));
  showToast(T(LSTR(priority ? "applyreward.1.10.011" : "applyreward.1.10.012")));
  const int rank = reply.record["_rank"].int32();
  // After a withdrawal the opener gets zeros for rank, priority and item, whatever rank the reply
  // holds.
  if (info.callback) info.callback(priority ? rank : 0, priority, priority ? info.itemId : 0);
  destroy();
}

void showApplyDetail(const Message& queue) {
  constexpr double headerHeight = 34, rowHeight = 60, lineHeight = 14, left = 50;
  const auto list = popScrollDialog(T(LSTR("applyguildreward.1.10.1.001")))->draglist;
  const Rect& view = list->cliprect;
  double height = 0;
  // Stacks items downwards by their centres, with height as the room used so far. A header of 34
  // has its centre 17 below the top, and the row of 60 after it has its centre at 34 + 30 = 64.
  const auto add = [&](const NodePtr& node, double x, double size) {
    list->addItem(node, Point{view.x + x, view.y + view.height - height - size / 2});
    height += size;
  };
  for (const Message& one : queue["_queue_detail"].records()) {
    // Empty queues are skipped before the delimiter is drawn, so it appears only between groups
    // that have somebody in them.
    if (one["_summary"].size() == 0) continue;
    if (height > 0) add(createSprite("UI/alpha/HVGA/pvp/pvp_tip_delimiter.png"), view.width / 2, lineHeight);
    auto header = make<Node>();
    addPriceLine(header, T(LSTR("applydetail.1.10.001"), one["_summary"].size()),
                 raids::applyCost(raids::priorityOf(one["queue_type"].text())), {0, 0}, "guildpoint");
    add(header, 10, headerHeight);
    for (const Message& summary : one["_summary"].records())
      add(guild::memberHead(guilds::readSummary(summary)), left, rowHeight);
  }
  // The total is known only after the last item: one group with two applicants needs 34 + 60 + 60
  // = 154.
  list->initListHeight(height);
}

}  // namespace qv::ui::raidwindows
