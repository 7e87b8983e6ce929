/*
 * Lists the days of a recharge event, each as a row with its reward icons and a word on its state.
 * The page asks when it is made and again after a payment result, and each reply builds the
 * layout, the drag list and the rewards anew. The states come from the server in the order of the
 * days, while texts and rewards come from the config table. Taps reach the list rather than the
 * icons, so rewards keeps icon and id together to find out what was touched.
 */
#include "screens/events/dailyrecharge.h"

#include <algorithm>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "net/request.h"
#include "ui/draglist.h"
#include "ui/openscreen.h"
#include "ui/widget/itemicon.h"
#include "ui/widget/rewardcard.h"
#include "view/geometry.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::activitys {

namespace {

constexpr Rect listArea{6, 74, 528, 250};
constexpr double rowHeight = 76;
constexpr Color3 quiet{200, 190, 170};

// These are the numbers in the reply's _status list, so they must stay as the server sends them.
enum State { received = 1, expired = 2, expecting = 3, inProgress = 4 };

// What a day's row says about it; nothing about today's.
struct Mark {
  const char* name = "";
  const char* text = "";
};
Mark markOf(int state) {
  if (state == received) return {"mReceivedPic", "CONTINUECHARGE_RECEIVED"};
  if (state == expired) return {"mExpiredPic", "CONTINUECHARGE_EXPIRED"};
  if (state == expecting) return {"mExpectingPic", "CONTINUECHARGE_EXPECTING"};
  // Today's row and an unknown state get the empty mark, at which addRow() stops before the label.
  return {};
}

}  // namespace

ContinueCharge::ContinueCharge() {
  ListenEvent(
      "91PayResult", [this] { ask(); }, scope);
  ask();
}

void ContinueCharge::ask() {
  Message message = upmsg("continue_pay");
  message["_continue_pay"] = 1;
  send(std::move(message), "continue_pay", lifetime, [this](const Reply& reply) { create(reply.record); });
}

void ContinueCharge::create(const Message& reply) {
  showLayout("ActiveDailyRecharge");
  countDown("mCD", reply["_time"].integer());
  onTap("mExplainBtn", [] { explain(T(LSTR("CONTINUECHARGE_TITLE")), T(LSTR("CONTINUECHARGE_CONTENT"))); });
  onTap("mRechargeBtn", [] { ui::openScreen("recharge"); });

  // Icons of an earlier reply must go, or the press hook would search nodes that are no longer on
  // the page.
  rewards.clear();
  ui::DragListInfo info{.cliprect = listArea};
  info.noshade = true;
  // Counts from 1, because 0 says that no icon was hit: the third icon gives 3, and the click hook
  // turns it back into index 2.
  info.hooks.doPressIn = [this](Point point) {
    const auto pressed = std::find_if(rewards.begin(), rewards.end(), [&](const Reward& reward) {
      return containsPoint(reward.icon, point);
    });
    return pressed == rewards.end() ? 0 : static_cast<int>(pressed - rewards.begin()) + 1;
  };
  info.hooks.doClickIn = [this](Point, int reward) { dealClick(rewards[reward - 1]); };
  list = ui::DragList::create(info, shared_from_this(), 1);

  const auto table = getDataTable("activity/ContinueChargeConfig");
  double height = 0, today = 0;
  int number = 0;
  for (std::int64_t state : reply["_status"].integers()) {
    const DataRow* day = table->row(++number);
    // The table's rows are numbered from 1; states beyond its last row are ignored.
    if (!day) break;
    // The height of the rows above today's: on the third day 2 * 76 = 152.
    if (state == inProgress) today = height;
    // Rows are laid downwards from the upper edge of the list: the first top is at 74 + 250 = 324,
    // the second at 248.
    addRow(*day, static_cast<int>(state), listArea.y + listArea.height - height);
    height += rowHeight;
  }
  list->initListHeight(height);
  // Brings today's row to the top, but goes no farther than the end of the list on the last days.
  list->setListPos({0, std::min(today, list->endPosition().y)});
}

void ContinueCharge::addRow(const DataRow& day, int state, double top) {
  constexpr double iconLength = 54, firstIcon = 196, iconGap = 62, wordsRoom = 150;
  auto row = createScale9Sprite("UI/alpha/HVGA/main_vit_tips.png", Rect{17, 17, 46, 15});
  row->setContentSize({listArea.width - 4, rowHeight - 4});
  list->addItem(row, Point{listArea.x + listArea.width / 2, top - rowHeight / 2});
  addPicture(row, day.text("indexicon"), {84, 48}, 1);
  auto words =
      addText(row, T(LSTR(day.text("description")), decimalText(day.text("price"))), {84, 20},
              {.size = 14, .color = state == inProgress ? gold : quiet, .anchor = middleAnchor, .z = 1});
  shrinkNodeToWidth(words, wordsRoom);
  for (int reward = 1; reward <= day.integer("rewardcount"); ++reward) {
    const std::string place = std::to_string(reward);
    const std::string& type = day.text("type" + place);
    // Items and heroes are told apart by number; for other types the type name itself is the id.
    const Value id = type == "Item" || type == "Hero" ? Value(day.integer("id" + place)) : Value(type);
    auto icon = readequip::createIconWithAmount(id, iconLength, day.integer("count" + place));
    // The third icon stands at 196 + 62 * 2 = 320.
    icon->setPosition(firstIcon + iconGap * (reward - 1), row->contentSize().height / 2);
    row->addChild(icon, 1);
    rewards.push_back({icon, id});
  }
  const Mark mark = markOf(state);
  if (!*mark.text) return;
  auto label =
      addText(row, T(LSTR(mark.text)), {472, row->contentSize().height / 2},
              {.size = 15, .color = state == received ? gold : quiet, .anchor = middleAnchor, .z = 1});
  // The day makes the name differ from row to row, as in mReceivedPic3.
  label->setName(mark.name + std::to_string(day.integer("day")));
  shrinkNodeToWidth(label, 90);
}

void ContinueCharge::dealClick(const Reward& reward) const {
  readequip::popCard(readequip::getDetailCard(reward.id, {}, {.anchor = {0.5, 0.5}}), list);
}

}  // namespace qv::activitys
