/*
 * Shows the running events as a column of group headings and activities beside the page of the
 * chosen one. showActivity asks the server, activityGroups sorts and filters the answer, and the
 * window makes all its buttons once in `activityBtnTree`. Opening a group lays the column out
 * again; opening an activity marks its button and puts a new page behind the old one in the list
 * of children. The old page leaves when the new one shows its layout.
 */
#include "screens/events/activitywindow.h"

#include <algorithm>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "core/writing.h"
#include "net/request.h"
#include "player/account.h"
#include "screens/events/bigpackage.h"
#include "screens/events/cardexchange.h"
#include "screens/events/dailyrecharge.h"
#include "screens/events/lotto.h"
#include "screens/events/rechargerebate.h"
#include "ui/followplayer.h"
#include "ui/layout/readnode.h"
#include "ui/ontop.h"
#include "ui/toast.h"
#include "view/app.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::activitys {

using namespace ui;

namespace {

// The upper edge of the button column; y grows upwards, so buttons are stacked down from here.
constexpr double columnTop = 330;
const char* const groupOrder[] = {"NearActivity", "OpenServerActivity", "ChristmasActivity"};

const DataRow* configOf(const std::string& group, int activity) {
  return getDataTable("activity/ActivityConfig")->row(group, activity);
}

}  // namespace

// The order comes from `groupOrder`, not from the reply, and groups of other names are left out.
// Activities without a row in the table are dropped too, which is why later code may use configOf
// without a check. A group can end up with no activities and still be listed.
std::vector<ActivityGroup> activityGroups(const Message& reply) {
  std::vector<ActivityGroup> groups;
  for (const char* name : groupOrder) {
    for (const Message& listed : reply["_last_activity_info"].records()) {
      if (listed["_group_id"].text() != name) continue;
      ActivityGroup group{name, {}};
      for (std::int64_t id : listed["_activity_ids"].integers()) {
        if (configOf(name, static_cast<int>(id))) group.activities.push_back(static_cast<int>(id));
      }
      groups.push_back(std::move(group));
    }
  }
  return groups;
}

ActivityWindow::ActivityWindow(const std::vector<ActivityGroup>& groups)
    : PopWindow("activitywindow", {.z = 200, .zooms = false}) {
  editorui(nodeList("events", "ActivePage"), ui, container);
  followPlayer(container, [this] { showDate(); });
  for (const ActivityGroup& group : groups) {
    // Activity 0 stands for the group's heading. Each heading is followed by its own activities,
    // and layOutTree keeps this order on the screen.
    addButton(group.name, 0);
    for (int activity : group.activities) addButton(group.name, activity);
  }
  layOutTree([](const TreeButton&) { return true; });
  leaveBy("close", [this] { destroy({}, true); });

  // Groups may be empty after the filtering, so the first page comes from the first group that has
  // an activity. If none has one, the window opens without a page.
  auto first = std::find_if(groups.begin(), groups.end(),
                            [](const ActivityGroup& group) { return !group.activities.empty(); });
  if (first != groups.end()) openPage(first->name, first->activities.front());
}

void ActivityWindow::showDate() {
  const CalendarTime today = serverDate();
  setString(ui.get<Label>("mToday"), T(LSTR("ACTIVITY.TODAY"), monthName(today.month), today.day));
  setString(ui.get<Label>("mWeekday"), T(LSTR(pictureTextKey(getWeekdayName()))));
}

void ActivityWindow::addButton(const std::string& group, int activity) {
  // The same layout for every button; its names count only until the next one.
  NodeTable nodes;
  NodeReader(ui["mBtnNode"], &nodes)
      .addNode(nodeList("events", activity == 0 ? "ActiveBtnContent" : "ActiveBtnContent2"));
  const std::string caption =
      activity == 0 ? "ACTIVITY.GROUPNAME." + group : configOf(group, activity)->text("show_name");
  auto label = nodes.get<Label>("caption");
  setString(label, T(LSTR(caption)));
  fitCaption(label, nodes["button"]->contentSize().width);
  // The layout gives all buttons the same names, so each gets a unique one for its tap handler:
  // "NearActivity0" for the heading, "NearActivity12" for activity 12.
  const std::string key = group + std::to_string(activity);
  nodes["button"]->setName(key);
  onTap(key, [this, group, activity] { activity == 0 ? openGroup(group) : openPage(group, activity); },
        {.button = nodes["button"], .press = nodes["button_press"], .clickInterval = std::nullopt});
  // `nodes` ends with this call, so the entry keeps the nodes that are needed later for layout and
  // marking.
  activityBtnTree.push_back({group, activity, nodes["button"], label, nodes["open"]});
}

// Hidden buttons take no room, so the shown ones close up. With buttons 40 high, they would stand
// at 330, 290 and 250.
void ActivityWindow::layOutTree(const std::function<bool(const TreeButton&)>& isShown) {
  Point top = {ui["mBtnNode"]->contentSize().width / 2, columnTop};
  for (const TreeButton& entry : activityBtnTree) {
    entry.button->setVisible(isShown(entry));
    if (!entry.button->visible()) continue;
    entry.button->setPosition(top);
    top.y -= entry.button->contentSize().height;
  }
}

// All headings stay, and the activities of every other group fold away. The page in sight does not
// change.
void ActivityWindow::openGroup(const std::string& group) {
  layOutTree([&](const TreeButton& entry) { return entry.activity == 0 || entry.group == group; });
}

void ActivityWindow::openPage(const std::string& group, int activity) {
  for (const TreeButton& entry : activityBtnTree) {
    // Entries without an "open" mark keep their look.
    if (!entry.open) continue;
    const bool isOpen = entry.group == group && entry.activity == activity;
    entry.open->setVisible(isOpen);
    setLabelFontInfo(entry.caption, isOpen ? "dark_white" : "small_normal_button");
  }
  const auto detail = ui["mActiveDetailPageNode"];
  // What still waits for its answer is not wanted any more. The page in sight stays until the next one has
  // its own, but does nothing that the next one would not know of.
  const auto pages = detail->children();
  for (const NodePtr& page : pages) {
    // The cast is unchecked, so nothing but layers may be put into this node.
    std::static_pointer_cast<Layer>(page)->setTouchEnabled(false);
    // A page without children has not shown a layout yet, so it is still waiting for its answer.
    if (page->children().empty()) page->removeFromParent();
  }
  // Added last, after the page in sight: showLayout removes the pages that stand before its own in
  // the parent.
  if (auto page = makePage(configOf(group, activity)->text("page"))) detail->addChild(page);
}

void showActivity() {
  auto message = upmsg("activity_info");
  message["_version"] = 1;
  message["_player_name"] = getName(player);
  send(std::move(message), "activity_info", Owner(), whileHere([](const Reply& reply) {
         // Who tapped twice wants one window.
         if (auto open = getPopWindow("activitywindow"); open && isOnTop(open)) return;
         const std::vector<ActivityGroup> groups = activityGroups(reply.record);
         if (groups.empty()) return showToast(T(LSTR("ACTIVITY.EMPTY")));
         openWindow<ActivityWindow>(groups);
       }));
}

}  // namespace qv::activitys
