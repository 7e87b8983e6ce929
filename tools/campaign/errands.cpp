/*
 * Finds out from the player's state what he can take beside the fights, and sends the requests for
 * it through the visitor. Claims come before new tasks, since a finished task makes room for the
 * next of its line. Apart from the daily reset and the letters, nothing is asked for before a
 * check that it is due.
 */
#include "tools/campaign/errands.h"

#include <map>

#include "core/datatable.h"
#include "core/packing.h"
#include "player/account.h"
#include "player/dailycounts.h"
#include "player/dailyjobs.h"
#include "player/playerlimit.h"
#include "player/tasks.h"
#include "player/tavern.h"

namespace campaign {

using qv::Message;
using qv::upmsg;

void signIn(Visitor& visitor) {
  visitor.ask(upmsg("reset_elite"));
  if (qv::getLoginRewardStatus(visitor.player()) == "common") {
    Message claim = upmsg("ask_daily_login");
    claim["_status"] = 2;
    visitor.ask(claim);
  }
  const std::optional<Message> letters = visitor.ask(upmsg("get_maillist"));
  // Without the list there is nothing to read, and the visit goes on.
  if (!letters) return;
  for (const Message& letter : (*letters)["_get_maillist_reply"]["_sys_mail_list"].records()) {
    if (!(letter["_status"] == "unread")) continue;
    Message read = upmsg("read_mail");
    read["_id"] = letter["_id"].integer();
    visitor.ask(read);
  }
}

void drawForFree(Visitor& visitor) {
  for (const char* box : {"bronze", "silver", "gold"}) {
    if (!qv::isTavernFree(visitor.player(), box)) continue;
    Message draw = upmsg("tavern_draw");
    draw["_box_type"] = qv::tavernBoxType(box);
    draw["_free"] = 1;
    visitor.ask(draw);
  }
}

namespace {

void beginTasks(Visitor& visitor) {
  // Each line of tasks with the id to begin next. A line starts at 1; one with a task in hand gets
  // 0, which means none; after a finished task 3 it gets 4.
  std::map<int, int> nextOf;
  for (const qv::DataRow* row : qv::getDataTable("Task")->rows()) nextOf[row->integer("Task Line")] = 1;
  for (const qv::TaskStep& task : qv::getTaskList(visitor.player()))
    nextOf[task.line] = task.working ? 0 : task.id + 1;
  Message trigger = upmsg("trigger_task");
  for (auto [line, id] : nextOf) {
    // One request carries all new tasks, line and id packed into 16 bits each.
    if (id > 0 && qv::taskMayBegin(visitor.player(), line, id))
      trigger["_task"].add(qv::makebits(16, line, 16, id));
  }
  // Nothing is sent when no task may begin.
  if (trigger.has("_task")) visitor.ask(trigger);
}

}  // namespace

void collectRewards(Visitor& visitor) {
  qv::Player& player = visitor.player();
  for (const Message& job : player.record()["_dailyjob"].records()) {
    const int id = job["_id"].int32();
    if (!qv::canClaimDailyjob(player, id)) continue;
    Message claim = upmsg("job_rewards");
    claim["_job"] = id;
    visitor.ask(claim);
  }
  for (const qv::TaskStep& task : qv::getTaskList(player)) {
    if (!qv::isTaskCompleted(player, task)) continue;
    Message claim = upmsg("require_rewards");
    claim["_line"] = task.line;
    claim["_id"] = task.id;
    visitor.ask(claim);
  }
  // Comes last, so that it reads the task list as the claims have left it.
  beginTasks(visitor);
}

void useGoldenHand(Visitor& visitor) {
  const qv::Player& player = visitor.player();
  if (!qv::playerlimit::checkAreaUnlock(player, "Midas")) return;
  // The price rises with the times used, so it is looked up for the coming one: after two uses,
  // that of the third.
  while (qv::getMidasTimes(player) < qv::getMidasMaxTimes(player) &&
         player.rmb() >= qv::gradientPrice("Midas", qv::getMidasTimes(player) + 1)) {
    Message rub = upmsg("midas");
    rub["_times"] = 1;
    // A refusal leaves the count as it was, and the loop would ask for the same thing again
    // without end.
    if (!visitor.does(rub)) return;
  }
}

}  // namespace campaign
