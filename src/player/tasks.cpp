/*
 * Moves a player's task lines forward in the `_task` records and measures how far each task is.
 * addTask puts a line at a task, increaseTaskCount adds to its stored count while it is working,
 * isTaskCompleted compares progress with the target, and finishTask closes it. Some kinds of task
 * ignore the stored count: taskProgress reads levels, ranks, stars or items from the player's
 * present state instead.
 */
#include "player/tasks.h"

#include <algorithm>

#include "player/stages.h"

namespace qv {

namespace {

const DataRow* taskRow(int line, int id) {
  return getDataTable("Task")->row(line, id);
}

// Records may hold either spelling; addTask writes "working".
bool isWorking(const Message& task) {
  return task["_status"] == "working" || task["_status"] == "1";
}

}  // namespace

// The steps are plain values, so changing one leaves the record as it is.
std::vector<TaskStep> getTaskList(const Player& player) {
  std::vector<TaskStep> steps;
  for (const Message& task : player.record()["_task"].records()) {
    steps.push_back(
        {task["_line"].int32(), task["_id"].int32(), isWorking(task), task["_task_target"].int32()});
  }
  return steps;
}

std::vector<int> getFinishedTask(const Player& player) {
  std::vector<std::int64_t> lines = player.record()["_task_finished"].integers();
  return {lines.begin(), lines.end()};
}

// Gives 0 when the line stands at another task, as the id must match too.
int getTaskCount(const Player& player, int line, int id) {
  for (const TaskStep& step : getTaskList(player)) {
    if (step.line == line && step.id == id) return step.count;
  }
  return 0;
}

// A line reuses its record, so the former task and its count are overwritten and the new one
// starts from 0.
void addTask(Player& player, int line, int id) {
  std::optional<Message> task;
  for (const Message& known : player.record()["_task"].records()) {
    if (known["_line"].integer() == line) task = known;
  }
  if (!task) task = player.record()["_task"].add();
  (*task)["_line"] = line;
  (*task)["_id"] = id;
  (*task)["_status"] = "working";
  (*task)["_task_target"] = 0;
}

// Only the status changes. The record stays and still tells at which task the line stands;
// `_task_finished` is not touched here.
void finishTask(Player& player, int line) {
  for (Message task : player.record()["_task"].records()) {
    if (task["_line"].integer() == line) task["_status"] = "finished";
  }
}

void increaseTaskCount(Player& player, std::string_view type, int id, int add) {
  for (Message task : player.record()["_task"].records()) {
    if (!isWorking(task)) continue;
    const DataRow* row = taskRow(task["_line"].int32(), task["_id"].int32());
    if (!row || row->text("Task Progress Type") != type) continue;
    std::vector<int> ids = row->integers("Task Progress ID");
    // An id listed twice in the row counts double: `add` of 2 then gives 4. An id that is not
    // listed adds nothing.
    std::int64_t count = task["_task_target"].integer() + add * std::count(ids.begin(), ids.end(), id);
    // The count stops at the target: 9 and 2 more with a target of 10 store 10.
    task["_task_target"] = std::min<std::int64_t>(count, row->integer("Task Target"));
  }
}

int taskProgress(const Player& player, int line, int id) {
  const DataRow* row = taskRow(line, id);
  int counted = getTaskCount(player, line, id);
  if (!row) return counted;
  const std::string& type = row->text("Task Progress Type");
  // Comes before the test for empty ids because this kind needs none.
  if (type == "PlayerLevel") return player.getLevel();
  std::vector<int> ids = row->integers("Task Progress ID");
  if (ids.empty()) return counted;
  int first = ids.front();
  // `first` is a hero only for some kinds; for others it is an item, a stage or a threshold. The
  // result is therefore used only for "HeroLevel" and "HeroRank", where a missing hero counts as
  // 0.
  HeroPtr hero = player.getHero(first);
  auto heroesWith = [&](auto condition) {
    std::vector<HeroPtr> own = player.ownHeroes();
    return static_cast<int>(std::count_if(own.begin(), own.end(), condition));
  };
  if (type == "CompleteStage") {
    bool done =
        std::any_of(ids.begin(), ids.end(), [&](int stage) { return getStageStar(player, stage) > 0; });
    // One starred stage of the list is enough, and it yields the whole target so that the
    // comparison in isTaskCompleted succeeds.
    return done ? row->integer("Task Target") : counted;
  }
  if (type == "ItemQuantity") return player.getEquipAmount(first);
  if (type == "HeroLevel") return hero ? hero->level() : 0;
  if (type == "HeroRank") return hero ? hero->rank() : 0;
  // Here `first` is a bound and the result a number of heroes. With 3, heroes of rank 3 and up
  // count; for levels below, 20 counts heroes from level 21.
  if (type == "MultiHeroRank") return heroesWith([&](const HeroPtr& own) { return own->rank() >= first; });
  if (type == "MultiHeroLevel") return heroesWith([&](const HeroPtr& own) { return own->level() > first; });
  return counted;
}

bool isTaskCompleted(const Player& player, const TaskStep& task) {
  const DataRow* row = taskRow(task.line, task.id);
  // The working test stops a task that finishTask has closed from counting as completed again.
  return row && task.working && taskProgress(player, task.line, task.id) >= row->integer("Task Target");
}

bool taskMayBegin(const Player& player, int line, int id) {
  const DataRow* row = taskRow(line, id);
  if (!row) return false;
  for (int trigger : row->integers("Trigger ID")) {
    const DataRow* condition = getDataTable("Triggers")->row(trigger);
    // A trigger without a row does not hold the task back, and neither does a type other than the
    // two below. A task with no triggers may begin at once.
    if (!condition) continue;
    int value = condition->integer("Trigger Condition");
    const std::string& type = condition->text("Trigger Type");
    if (type == "CompleteStage" && getStageStar(player, value) == 0) return false;
    if (type == "PlayerLevel" && player.getLevel() < value) return false;
  }
  return true;
}

// `id` matters only for "Item". An unknown type gives nothing and reports nothing.
void takeReward(Player& player, std::string_view type, int id, int amount) {
  if (type == "Coin") player.addMoney(amount);
  if (type == "Diamond") player.addrmb(amount);
  if (type == "Vitality") player.addVitality(amount);
  if (type == "PlayerEXP") player.addExp(amount, "task");
  if (type == "GuildCoin") player.addPoint("guildpoint", amount);
  if (type == "Item") player.addEquip(id, amount);
}

}  // namespace qv
