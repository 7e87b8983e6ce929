/*
 * Shows an offer with thresholds as a list, one row for each tier, and lets the player claim by a
 * tap. create() builds the panel and adds the rows, each carrying its tier number, which later
 * taps read back. A press shows the card of the reward below it and bars the click that follows
 * from claiming. After a successful claim, claimed() removes the row and adds it again at the end.
 */
#include "screens/offers/rebateactivities.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "screens/offers/offerrules.h"
#include "ui/toast.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

// The row has this many places; further rewards of a tier are not drawn.
constexpr int shownRewards = 3;

std::string slotName(int slot) {
  return "icon" + std::to_string(slot + 1);
}

NodePtr makeReward(const Message& reward) {
  // The picture's centre is at 80 - 26 - 2 = 52; the name gets a height of 24 below it, centred at
  // 13.
  constexpr double slot = 80, icon = 52;
  auto cell = make<Node>();
  auto picture = offerIcon(reward, icon);
  picture->setPosition(slot / 2, slot - icon / 2 - 2);
  cell->addChild(picture);
  auto name = createLabelWithFontInfo(offerName(reward), "op_act_item_name", 13);
  name->setDimensions({slot - 4, 0});
  name->setRoom({slot - 4, slot - icon - 4});
  name->setPosition(slot / 2, (slot - icon - 2) / 2);
  cell->addChild(name);
  return cell;
}

NodePtr makeClaimMark() {
  auto mark = createSprite(art + "task_get_reward_button.png");
  auto words = createLabelTTF(LSTR("TASK.CLAIM"), 18);
  words->setPosition(getCenterPos(mark));
  mark->addChild(words);
  // Fitted at full size; scaling the mark afterwards takes the words with it.
  shrinkNodeToWidth(words, mark->contentSize().width - 16);
  scaleNodeByWidth(mark, 70);
  return mark;
}

}  // namespace

RebateActivities::RebateActivities(const Value& activity) : OfferPanel(activity) {
  logic.on("showRoles", [this](int) { showRoles(); });
  logic.on("addRecharge", [this](int) { leaveFor("recharge"); });
  logic.onRow("listDownClick", [this](ListRow& row, Point point, int) { listDownClick(row, point); });
  logic.onRow("listMoveClick", [this](ListRow&, Point, int) { hideCard(); });
  logic.onRow("listUpClick", [this](ListRow&, Point, int) { hideCard(); });
  logic.onRow("onListClick", [this](ListRow& row, Point point, int) {
    // A press that showed a card has set `hasTold`; its click must not claim as well.
    if (!hasTold && containsPoint(row.controllers["frame4"], point)) onListClick(row.extraData.integer());
  });
}

void RebateActivities::create() {
  open("offers", "rebateActivities");
  if (!panel) return;
  showTitle();
  setString(panel->get<Label>("ptime"), period());
  auto description = panel->get<Label>("pdesc");
  setString(description, offers::descriptionOf(offer));
  description->setRoom({416, 46});
  showProgress();
  for (int tier = 0; tier < static_cast<int>(offer["_rewards"].records().size()); ++tier) addTier(tier);
}

void RebateActivities::showProgress() {
  constexpr double room = 330;
  const char* sentence = ofPurchases() ? "REBATEACTIVITIES.HAS_ACCUMULATED"
                                       : "REBATEACTIVITIES.ALREADY_ACCUMULATIVE_TOTAL_CONSUMPTION_";
  const NodePtr unit = ofPurchases() ? nullptr : NodePtr(createSprite(art + "task_rmb_icon_2.png"));
  // The first tier's count stands for the whole offer, as participations() reads no other.
  panel->node("hasdone")->addChild(makeCountLine({.sentence = sentence,
                                                  .style = "op_act_white",
                                                  .number = offers::participations(offer),
                                                  .numberStyle = "op_act_light_blue",
                                                  .unit = unit,
                                                  .width = room}));
  panel->node("goto")->setVisible(ofPurchases());
}

void RebateActivities::addTier(int number) {
  const Message tier = tierOf(number);
  const std::vector<Message> rewards = tier["_rewards"].records();
  const offers::TierState state = offers::stateOf(tier);
  const bool claimable = state == offers::TierState::claimable, claimed = state == offers::TierState::claimed;
  // The values follow the places of the row: background, target, rewards, mask, mark.
  std::vector<ListValue> values = {art + "activity/activity_list_bg_" + (claimable ? "2" : "1") + ".png",
                                   makeTarget(tier)};
  // Three values in every case, empty ones included, so the mask and the mark stay sixth and
  // seventh.
  for (int slot = 0; slot < shownRewards; ++slot)
    values.push_back(slot < static_cast<int>(rewards.size()) ? makeReward(rewards[slot]) : ListValue());
  values.push_back(claimed ? art + "activity/activity_list_mask_received.png" : ListValue());
  values.push_back(claimable ? makeClaimMark()
                   : claimed ? createSprite(art + "dailylogin/dailylogin_checked_green.png")
                             : ListValue());
  panel->control<ListView>("prizeListView")->addItem(values, number);
}

NodePtr RebateActivities::makeTarget(const Message& tier) const {
  constexpr double room = 176;
  const char* sentence =
      ofPurchases() ? "REBATEACTIVITIES.PAY_IN_ALL" : "REBATEACTIVITIES.THE_CUMULATIVE_CONSUMPTION_";
  return makeCountLine({.sentence = sentence,
                        .style = "op_act_grey",
                        .number = tier["_amount"].integer(),
                        .numberStyle = "op_act_dark_blue",
                        .width = room});
}

void RebateActivities::showRoles() {
  auto rules = make<OpenPanel>();
  // A plain pointer, since a shared one held by the panel's own `logic` would keep the panel alive
  // for good.
  rules->logic.leaveBy("roleExit", [panel = rules.get()] { panel->close(); });
  rules->open("offers", "rebateRules");
  if (rules->panel) rules->panel->control<ListView>("roleListView")->addItem({offers::rulesOf(offer)});
}

void RebateActivities::listDownClick(const ListRow& row, Point point) {
  const std::vector<Message> rewards = tierOf(row.extraData.integer())["_rewards"].records();
  // Reset at every press, or an earlier card would still bar this tap.
  hasTold = false;
  for (int slot = 0; slot < shownRewards && slot < static_cast<int>(rewards.size()); ++slot) {
    const auto icon = row.controllers[slotName(slot)];
    if (!containsPoint(icon, point)) continue;
    showCard(rewards[slot], icon);
    hasTold = true;
    return;
  }
}

void RebateActivities::onListClick(int tier) {
  const offers::TierState state = offers::stateOf(tierOf(tier));
  // Once the day for claims has passed, this answer comes first, even for a claimed tier. Before
  // that, a tap on a tier below its threshold does nothing.
  if (offers::isClaimTimeOver(offer, getSystemTime()))
    return showToast(T(LSTR("REBATEACTIVITIES.YOU_HAVE_BEEN_ON_THE_PODIUM_TIME_")));
  if (state == offers::TierState::claimed)
    return showToast(T(LSTR("REBATEACTIVITIES.YOU_HAVE_CLAIMED_THE_REWARDS")));
  if (state == offers::TierState::claimable) claim(tier);
}

// What is done makes room for what is left to do.
void RebateActivities::claimed(int tier) {
  Message job = tierOf(tier)["_dailyjob"].record();
  job["_last_rewards_time"] = getSystemTime();
  auto list = panel->control<ListView>("prizeListView");
  // Places count from 1 and tiers from 0, and after a move they differ further, so the row is
  // found by its tier number.
  for (int place = 1; place <= list->getListDataNum(); ++place) {
    if (list->getListData(place)->extraData.integer() != tier) continue;
    list->removeItem(place);
    // Leaves the loop at once, since the removal has shifted the places behind it.
    return addTier(tier);
  }
}

}  // namespace qv::ui
