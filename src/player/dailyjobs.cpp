#include "player/dailyjobs.h"

#include <algorithm>

#include "core/datatable.h"
#include "core/time.h"

namespace qv {

namespace {

constexpr int renewableTimes = 3;

const DataRow* jobRow(int job) {
  return getDataTable("Todolist")->row(job);
}
int idOf(const Message& record) {
  return record["_id"].int32();
}

// Callers write through the record they get, which relies on a copied `Message` still referring to
// the stored one.
std::optional<Message> findRecord(const Field& list, int id) {
  for (const Message& record : list.records()) {
    if (idOf(record) == id) return record;
  }
  return std::nullopt;
}

bool claimedToday(const Player& player, const Message& job) {
  return !player.dayTurned(job["_last_rewards_time"].integer());
}

// The job that pays the card.
int jobOfCard(int card) {
  for (const DataRow* row : getDataTable("Todolist")->rows()) {
    if (row->text("Task Progress Type") == "MonthlyCardPeriod" && row->integer("Task Progress ID") == card) {
      return row->integer("Task ID");
    }
  }
  // 0 means that no job pays this card; callers treat it as no job.
  return 0;
}

bool triggerHolds(const Player& player, const DataRow& trigger) {
  int value = trigger.integer("Trigger Condition");
  const std::string& type = trigger.text("Trigger Type");
  if (type == "VIPLevel") return player.vipLevel() >= value;
  if (type == "VIPLevelLessThan") return player.vipLevel() < value;
  if (type == "VIPLevelEqual") return player.vipLevel() == value;
  if (type == "PlayerLevel") return player.getLevel() >= value;
  if (type == "DailyTimeAfter") return isTimeAfter(value);
  if (type == "DailyTimeBefore") return isTimeBefore(value);
  // A trigger of a type not listed here does not hold the job back.
  return true;
}

}  // namespace

void odRefreshDailyjob(Player& player) {
  // The first call has no clock yet and starts from the last login, so a day that turned since
  // then still resets the counts.
  if (!player.dailyJobClock) player.dailyJobClock = player.record()["_last_login"].integer();
  if (!player.dayTurned(*player.dailyJobClock)) return;
  player.dailyJobClock = player.now();
  for (Message job : player.record()["_dailyjob"].records()) {
    const DataRow* row = jobRow(idOf(job));
    if (!row) continue;
    // Login jobs start the day complete, since being here is all they ask.
    job["_task_target"] = row->text("Task Progress Type") == "Login" ? row->integer("Task Target") : 0;
  }
}

bool checkDailyjobTrigger(const Player& player, int job) {
  const DataRow* row = jobRow(job);
  if (!row) return false;
  std::vector<int> triggers = row->integers("Trigger ID");
  // A job without triggers is open to all, but a trigger id that has no row closes it.
  return std::all_of(triggers.begin(), triggers.end(), [&](int id) {
    const DataRow* trigger = getDataTable("TodoTriggers")->row(id);
    return trigger && triggerHolds(player, *trigger);
  });
}

bool checkDailyjobDisplay(int job) {
  const DataRow* row = jobRow(job);
  return row && checkTimeBetween(Value::record({{"rangeString", (*row)["Display Time"]}}));
}

std::optional<Message> getDailyjobData(const Player& player, int job) {
  return findRecord(player.record()["_dailyjob"], job);
}

int getDailyjobCount(Player& player, int job) {
  odRefreshDailyjob(player);
  std::optional<Message> record = getDailyjobData(player, job);
  if (!record) return 0;
  std::int64_t count = (*record)["_task_target"].integer();
  if (const DataRow* row = jobRow(job)) {
    const std::string& type = row->text("Task Progress Type");
    bool claimed = claimedToday(player, *record);
    // The stored count is passed over until the claim: the job is complete exactly while its
    // triggers hold.
    if (type == "Login" && !claimed) {
      count = checkDailyjobTrigger(player, job) ? row->integer("Task Target") : 0;
    }
    if (type == "MonthlyCardPeriod") {
      // A claimed card job shows 0 for the rest of the day, though the card itself is still valid.
      if (claimed) return 0;
      if (isMonthCardValid(player, row->integer("Task Progress ID"))) count = row->integer("Task Target");
    }
  }
  return static_cast<int>(count);
}

// The count alone is not enough: a job can fill up again after its claim, and the time of the last
// reward then keeps it shut until the day turns.
bool canClaimDailyjob(Player& player, int job) {
  const DataRow* row = jobRow(job);
  std::optional<Message> record = getDailyjobData(player, job);
  return row && record && getDailyjobCount(player, job) >= row->integer("Task Target") &&
         checkDailyjobTrigger(player, job) && !claimedToday(player, *record);
}

bool checkDailyjobCount(Player& player) {
  std::vector<Message> jobs = player.record()["_dailyjob"].records();
  return std::any_of(jobs.begin(), jobs.end(),
                     [&](const Message& job) { return canClaimDailyjob(player, idOf(job)); });
}

void increaseDailyjobCount(Player& player, std::string_view type, int add, std::optional<int> pid) {
  odRefreshDailyjob(player);
  for (Message job : player.record()["_dailyjob"].records()) {
    const DataRow* row = jobRow(idOf(job));
    if (!row || row->text("Task Progress Type") != type || !checkDailyjobTrigger(player, idOf(job))) continue;
    // Without a `pid` the jobs of all chapters count.
    if (pid && *pid != row->integer("Task Progress ID")) continue;
    // Stops at the target: with a target of 3, a count of 2 and 5 more, it becomes 3.
    job["_task_target"] =
        std::min<std::int64_t>(job["_task_target"].integer() + add, row->integer("Task Target"));
  }
  // Sent once after the loop, so listeners see all counts updated, and sent even if no job
  // matched.
  if (player.announce) player.announce("increaseDailyjobCount", {});
}

void resetDailyjobTime(Player& player, int job) {
  std::optional<Message> record = getDailyjobData(player, job);
  if (!record) return;
  (*record)["_last_rewards_time"] = player.now();
  (*record)["_task_target"] = 0;
}

// Month cards

std::optional<Message> getMonthCardData(const Player& player, int card) {
  return findRecord(player.record()["_month_card"], card);
}

bool isMonthCardValid(const Player& player, int card) {
  std::optional<Message> record = getMonthCardData(player, card);
  return record && player.now() < (*record)["_expire_time"].integer();
}

// Counts whole days from the last claim to the expiry. A card with 2.5 days to run, last claimed a
// day ago, has 3 rewards left; claiming now leaves 2.
int getMonthCardLeftTimes(Player& player, int card) {
  if (!isMonthCardValid(player, card)) return 0;
  std::int64_t expires = (*getMonthCardData(player, card))["_expire_time"].integer();
  // Taken as the last claim when there is none, so today's reward is counted too.
  std::int64_t claimed = player.now() - oneDay;
  if (std::optional<Message> job = getDailyjobData(player, jobOfCard(card))) {
    Field last = (*job)["_last_rewards_time"];
    // This is stored, although the method only seems to read: later calls then measure from a
    // fixed time, not from one that moves with the clock.
    if (last.integer() == 0) last = claimed;
    claimed = last.integer();
  }
  return static_cast<int>((expires - claimed) / oneDay);
}

bool canMonthCardRenew(Player& player, int card) {
  // Also true for a card that has run out or was never bought, as it has 0 left.
  return getMonthCardLeftTimes(player, card) <= renewableTimes;
}

void refreshMonthCardData(Player& player, const Message& card) {
  std::optional<Message> known = getMonthCardData(player, idOf(card));
  // Must be asked before the new data is assigned, which replaces the old expiry.
  const bool wasValid = isMonthCardValid(player, idOf(card));
  if (!known) known = player.record()["_month_card"].add();
  known->assign(card);
  int job = jobOfCard(idOf(card));
  if (job == 0) return;
  if (std::optional<Message> paid = getDailyjobData(player, job)) {
    // A card that had run out owes nothing for the days without it.
    Field last = (*paid)["_last_rewards_time"];
    // A last claim ten days back moves up to one day back, so the idle days are not counted as
    // rewards. A time of 0 stays, and getMonthCardLeftTimes fills it in.
    if (!wasValid && last.integer() > 0) last = std::max(last.integer(), player.now() - oneDay);
    return;
  }
  // A first purchase may find no job record, and without one the card's reward could not be
  // claimed.
  Message record = player.record()["_dailyjob"].add();
  record["_id"] = job;
  record["_last_rewards_time"] = 0;
}

}  // namespace qv
