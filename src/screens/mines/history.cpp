/*
 * Shows the attacks on the player's treasures, latest first, and lets him claim the reward of
 * those he beat off. Opening queries the records and hands them to the window, which sorts them
 * and fills one row for each. A row's buttons either query the battles of that attack for a report
 * or ask for the reward, whose answer hides the button and announces the gain. Claim buttons are
 * known by a name made from the row number, which must be the same when the button is registered
 * and when it is removed.
 */
#include "screens/mines/history.h"

#include <algorithm>
#include <utility>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/stringutil.h"
#include "core/text.h"
#include "core/time.h"
#include "player/account.h"
#include "player/herostates.h"
#include "player/player.h"
#include "screens/announce/announce.h"
#include "screens/arena/ladder.h"
#include "screens/mines/minerequests.h"
#include "screens/mines/report.h"
#include "tables/treasures.h"
#include "ui/followplayer.h"
#include "ui/layout/readnode.h"
#include "ui/ontop.h"
#include "ui/toast.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr double besideGap = 10;

std::vector<Message> latestFirst(std::vector<Message> records) {
  // Stable, so attacks of the same second keep the order in which they came.
  std::stable_sort(records.begin(), records.end(), [](const Message& one, const Message& other) {
    return one["_time"].integer() > other["_time"].integer();
  });
  return records;
}

// Puts a small text to the right of a label and shrinks it to end before the given x. If the label
// with its gap reaches 260 and the end is 400, 140 remain. It is placed again after shrinking
// because its width has changed. The label is returned so that the caller can move it later.
std::shared_ptr<Label> addBeside(const Named<Node>& label, const std::string& text, double end) {
  constexpr double size = 16;
  auto added = createLabelTTF(text, size);
  setLabelColor(added, {65, 57, 54});
  label->parent()->addChild(added, 1);
  right2(added, label, besideGap);
  shrinkNodeToWidth(added, end - getRightSidePos(label, besideGap).x);
  right2(added, label, besideGap);
  return added;
}

}  // namespace

std::string ageOfAttack(std::int64_t seconds) {
  // Whole days only, as the division drops the rest: three and a half days read as 3. Anything
  // shorter than a day is worded by the ladder.
  return seconds >= oneDay ? T(LSTR("EXCAVATEHISTORY._D_DAYS_AGO"), seconds / oneDay)
                           : ladder::ageOf(seconds);
}

ExcavateHistory::ExcavateHistory(std::vector<Message> records)
    : RowBoard("excavatehistory",
               {.area = BZRectMake(165, 35, 690, 485),
                .shades = BZRectMake(175, 35, 660, 485),
                .first = {135, 320},
                .height = 82,
                .margin = 10,
                .barShift = 0},
               latestFirst(std::move(records))) {
  // The parameter of the same name has been moved from by now, so the member must be named through
  // this.
  if (this->records.empty()) draglist->sayWhenEmpty(T(LSTR("EXCAVATEHISTORY.NO_ATTACKS_YET")));
}

void ExcavateHistory::createRow(const Message& record, size_t number, const NodePtr& row) {
  constexpr double namesEnd = 400;
  NodeTable names;
  NodeReader(row, &names).addNode(nodeList("mines", "historyrow"));
  const bool held = record["_result"] == "win";
  // Any result other than a win counts as lost, so exactly one of the tags shows.
  names["tag_win"]->setVisible(held);
  names["tag_lose"]->setVisible(!held);
  const auto enemy = names.get<Label>("enemy_name_label");
  setString(enemy, nameOfPlayer(record["_enemy_name"].text()));
  setLabelStroke(enemy, {0, 0, 0}, 1);
  addBeside(names["enemy_name_bg"],
            T(LSTR("excavatehistory.1.10.1.001"), record["_enemy_svrid"].integer(),
              stringutil::foreignName(record["_enemy_svrname"].text())),
            namesEnd);
  const auto age = names.get<Label>("time_label");
  const auto writeAge = [age, time = record["_time"].integer()] {
    setString(age, ageOfAttack(player.now() - time));
  };
  // The age must be written before the treasure is put beside it, since that place is measured
  // from the label's right side.
  writeAge();
  const auto treasure = addBeside(
      names["time_label"],
      T(LSTR("EXCAVATEHISTORY.ATTACK_YOUR__S"), LSTR(treasureProfile(record["_excavate_id"].int32())->name)),
      namesEnd);
  // A new age can be wider or narrower than the old one, so the treasure's name moves along with
  // it.
  followPlayer(row, [writeAge, age, treasure] {
    writeAge();
    right2(treasure, age, besideGap);
  });

  const std::int64_t id = record["_id"].integer();
  registerRowButton("check" + std::to_string(number), names, "check_button", [this, id] { showReport(id); });
  const bool rewarded = record["_vatility"].integer() > 0;
  names["vit_button"]->setVisible(rewarded);
  // The reward tag follows the record each time a row is built: dropped when there is no vitality
  // to claim, set when there is.
  if (!rewarded) return removeExcavateHistoryRewardTag(player, std::to_string(id));
  setExcavateHistoryRewardTag(player, std::to_string(id));
  const std::string button = "vit" + std::to_string(number);
  // The record and the node are captured by value, because the table of names ends with this
  // method while the tap comes later.
  registerRowButton(button, names, "vit_button", [this, record, button, node = NodePtr(names["vit_button"])] {
    claim(record, button, node);
  });
}

void ExcavateHistory::showReport(std::int64_t id) {
  queryBattles(lifetime, id, [](const std::vector<Message>& battles) {
    if (battles.empty())
      return showToast(T(LSTR("EXCAVATEBATTLEREPORT.NO_QUERY_TO_THE_RELEVANT_INFORMATION")));
    openWindow<ExcavateBattleReport>(battles);
  });
}

void ExcavateHistory::claim(const Message& record, const std::string& button, const NodePtr& node) {
  // The button goes away only on success; after a failure it stays, and the player can try again.
  const auto receive = [this, record, button, node](bool success, int vitality) {
    if (!success) return showToast(T(LSTR("EXCAVATEHISTORY.FAILURE_TO_RECEIVE_AWARDS")));
    node->setVisible(false);
    btRemoveMainTouchHandler(button);
    announcement::Reward reason, reward{.type = "Vitality", .amount = vitality};
    // The wave in the text is half the record's figure, rounded down: 12 and 13 both give 6. The
    // amount announced comes from the server's answer instead.
    reason.explain = T(LSTR("EXCAVATEHISTORY.YOUR_HERO_TO_RESIST_THE_ENEMY__DWAVE_ATTACK_AS_YOU_WIN_THE_"
                            "PHYSICAL_REWARDS"),
                       record["_vatility"].integer() / 2);
    reason.bottomy = -5;
    reward.alignment = announcement::RowAlignment::leftSide;
    announce(announcement::GetProp{.items = {reason, reward}, .title = T(LSTR("DAILYLOGIN.REWARDED"))});
  };
  drawDefReward(lifetime, record["_id"].integer(), receive);
}

void openHistory() {
  queryHistory({}, [](const std::vector<Message>& records) {
    // Who tapped twice wants one window.
    if (const auto open = getPopWindow("excavatehistory"); open && isOnTop(open)) return;
    openWindow<ExcavateHistory>(records);
    readExcavateHistory(player);
  });
}

}  // namespace qv::ui
