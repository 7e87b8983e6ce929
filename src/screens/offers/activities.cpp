/*
 * Keeps the latest list of offers from the server and shows it, from the button on the hub through
 * the list to the screen of one offer. The server's notice sets a flag; refesh() turns that flag
 * into a button and a request for the list. The "getActivities" handler stores what arrives, and
 * the callbacks of the requests read that stored list, not their reply. What the player has looked
 * at is written to the preferences when the open list closes, and the mark on the button compares
 * against it.
 */
#include "screens/offers/activities.h"

#include <algorithm>
#include <memory>

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "event/event.h"
#include "host/preferences.h"
#include "net/request.h"
#include "player/session.h"
#include "screens/offers/offerrules.h"
#include "screens/offers/rebateactivities.h"
#include "screens/offers/tenpumping.h"
#include "ui/openpanel.h"
#include "ui/openscreen.h"
#include "view/app.h"
#include "view/placement.h"

namespace qv::ui::activities {

namespace {

constexpr double longestTitle = 420;
constexpr double rowText = 450;  // title and description together
constexpr double rowHeight = 44;

// What lasts beyond a screen: the list that came last, and whether the server has announced news since.
struct State {
  std::vector<Message> last;
  bool isNoticed = false;
  // Expires with the panel, so a failed lock() means that no list is open.
  std::weak_ptr<OpenPanel> activitiesPanel;
  std::unique_ptr<Panel> button;
  std::weak_ptr<Node> buttonParent;
};
State& state() {
  return player.remembered<State>();
}

void showDot(bool shown) {
  if (!state().button) return;
  if (NodePtr dot = state().button->node("ui21")) dot->setVisible(shown);
}

// Title and description share a row; what is too long becomes smaller.
void fitRow(ListRow& row) {
  auto title = row.controllers.get<Label>("name1");
  auto info = row.controllers.get<Label>("info1");
  shrinkNodeToWidth(title, longestTitle);
  // A title 200 wide puts the description at 230 with 250 left for it. A width of 420 would leave
  // 30, so the floor of 40 applies.
  const double width = title->contentSize().width;
  info->setPosition(width + 30, info->position().y);
  info->setDimensions({std::max(rowText - width, 40.0), 0});
  info->setRoom({0, rowHeight});
}

void addRows(ListView& list, const char* headline, const std::vector<const Message*>& activities) {
  list.changeItemConfig(2);
  list.addItem({T(LSTR(headline))});
  list.changeItemConfig(0);
  for (const Message* activity : activities) {
    ListRow& row =
        list.addItem({offers::titleOf(*activity) + ":", offers::descriptionOf(*activity)}, activity->value());
    fitRow(row);
  }
}

void fillRows(const OpenPanel& panel) {
  auto list = panel.panel->control<ListView>("findListView");
  list->clear();
  // Pointers into the stored list; they hold as long as nothing replaces that list, so they must
  // not outlive this call.
  std::vector<const Message*> running, ended;
  for (const Message& activity : state().last)
    (offers::isOver(activity, getSystemTime()) ? ended : running).push_back(&activity);
  addRows(*list, "ACTIVITIESLIST.IN_PROGRESS", running);
  if (!ended.empty()) addRows(*list, "ACTIVITIESLIST.ENDED", ended);
}

// The offers that this player has looked at, each with its beginning. Servers number their players alike.
std::string seenKey() {
  return "seen_offers_" + session().server + "_" + std::to_string(getUserid());
}
// Id 7 beginning at 1000 gives "7@1000;". The same offer begun again at a later time gives another
// text and counts as news.
std::string roundOf(const Message& activity) {
  return std::to_string(activity["_id"].integer()) + "@" + std::to_string(activity["_start_time"].integer()) +
         ";";
}
// Replaces the saved text, so offers that the server has dropped vanish from it and it does not
// keep growing.
void rememberSeen() {
  std::string seen;
  for (const Message& activity : state().last) seen += roundOf(activity);
  host::preferences().setText(seenKey(), seen);
}

bool hasClaimable() {
  return std::any_of(state().last.begin(), state().last.end(), hasClaimableTier);
}
bool hasNews() {
  const std::string seen = host::preferences().text(seenKey());
  return hasClaimable() ||
         std::any_of(state().last.begin(), state().last.end(), [&](const Message& activity) {
           return seen.find(roundOf(activity)) == std::string::npos;
         });
}

void exit() {
  // Leaving the list makes its offers seen, so a reward to claim is the one reason left for the
  // mark.
  showDot(hasClaimable());
  close();
}

template <typename Offer>
void openOffer(const Value& activity) {
  make<Offer>(activity)->create();
}

// An open list has been filled already.
void showList() {
  if (state().activitiesPanel.lock()) return;
  auto list = make<OpenPanel>();
  list->logic.leaveBy("exit", [] { exit(); });
  list->logic.onRow("ListClick", [](ListRow& row, Point, int) {
    const Value activity = row.extraData;
    if (const char* screen = screenOf(activity["_type"].text())) openScreen(screen, activity);
  });
  list->open("offers", "list");
  if (!list->panel) return;
  state().activitiesPanel = list;
  fillRows(*list);
}

void createButton(const NodePtr& parent) {
  PanelLogic logic;
  logic.on("createlist", [](int) { createlist(); });
  auto root = make<Node>();
  parent->addChild(root, 10);
  state().button = std::make_unique<Panel>(root, layerList("offers", "button"), logic);
  state().buttonParent = parent;
}

}  // namespace

// The names returned are those that load() registers; callers must expect null for a kind without
// a screen.
const char* screenOf(const std::string& type) {
  for (const char* draws :
       {"single_br_tavern", "combo_br_tavern", "single_gd_tavern", "combo_gd_tavern", "magic_soul_tavern"}) {
    if (type == draws) return "tenPumping";
  }
  return type == "rmb_recharge" || type == "diamond_consume" ? "rebateActivities" : nullptr;
}

bool hasClaimableTier(const Message& activity) {
  const char* screen = screenOf(activity["_type"].text());
  if (!screen) return false;
  const bool ofDraws = std::string_view(screen) == "tenPumping";
  const std::vector<Message> tiers = activity["_rewards"].records();
  return std::any_of(tiers.begin(), tiers.end(), [&](const Message& tier) {
    // For draws both fields are counts: 10 draws with 7 rewarded leave some to claim. For the
    // other kinds `_last_rewards_time` is zero until the tier has been claimed.
    const std::int64_t reached = tier["_dailyjob"]["_task_target"].integer();
    const std::int64_t taken = tier["_dailyjob"]["_last_rewards_time"].integer();
    return ofDraws ? reached > taken : taken == 0 && tier["_amount"].integer() < reached;
  });
}

void createlist() {
  send(upmsg("ask_activity_info"), "ask_activity_info", Owner(), whileHere([](const Reply&) { showList(); }));
}

void close() {
  if (auto list = state().activitiesPanel.lock()) {
    rememberSeen();
    list->close();
  }
  // A closing panel may still exist for a moment; without the reset showList() would take it for
  // an open one.
  state().activitiesPanel.reset();
}

void refill() {
  if (state().activitiesPanel.lock()) send(upmsg("ask_activity_info"), "ask_activity_info");
}

void refesh(const NodePtr& parent) {
  State& current = state();
  // The button's node hangs below the old parent, so with that gone the next parent needs a new
  // button.
  if (current.buttonParent.expired()) current.button = nullptr;
  if (!current.button && parent && current.isNoticed) createButton(parent);
  // The flag is cleared once a button exists. A notice that comes before the hub does therefore
  // waits, and several of them lead to a single request.
  if (!current.button || !std::exchange(current.isNoticed, false)) return;
  // The server tells of its offers at every start, whether anything has changed or not.
  send(upmsg("ask_activity_info"), "ask_activity_info", Owner(), [](const Reply&) { showDot(hasNews()); });
}

void load() {
  ListenEvent("activityNotify", [](const EventArguments&) { state().isNoticed = true; });
  ListenEvent("getActivities", [](const EventArguments& arguments) {
    // Cleared first, so that an answer without a record leaves an empty list.
    state().last.clear();
    if (const Message* reply = arguments.object.as<Message>())
      state().last = (*reply)["_activity_info"].records();
    if (auto list = state().activitiesPanel.lock()) fillRows(*list);
  });
  registerScreen("rebateActivities", openOffer<RebateActivities>);
  registerScreen("tenPumping", openOffer<TenPumping>);
}

}  // namespace qv::ui::activities
