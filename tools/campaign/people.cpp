#include "tools/campaign/people.h"

#include <algorithm>
#include <cstdio>

#include "core/datatable.h"
#include "core/packing.h"
#include "net/battleexit.h"
#include "player/account.h"
#include "player/dailycounts.h"
#include "player/dailyjobs.h"
#include "player/readhero.h"
#include "player/stages.h"
#include "player/tasks.h"
#include "player/tavern.h"
#include "tables/parameter.h"
#include "tools/campaign/care.h"

namespace campaign {

using qv::HeroPtr;
using qv::Message;
using qv::upmsg;

const std::array<Habit, 3> habits = {{
    {.name = "hasty", .hand = {0.5, 1}, .hours = {13, 21}, .minutes = 25, .patience = 3, .diligence = 60},
    {.name = "steady",
     .hand = {1, 2},
     .hours = {12, 19},
     .minutes = 35,
     .patience = 1,
     .diligence = 100,
     .searches = true},
    {.name = "careless", .hand = {2, 3}, .hours = {9, 22}, .minutes = 25, .patience = 2, .diligence = 30},
}};

namespace {

constexpr double secondsAroundAFight = 20;  // the map, the team, the result
constexpr double lessons = 600;             // the opening battle and the first steps

class Person {
 public:
  Person(const Habit& habit, std::int64_t seed) : habit(habit), visitor(seed), player(visitor.player()) {}

  Diary live(int days) {
    for (int number = 0; number < days; ++number) {
      day = {};
      for (int hour : habit.hours) {
        visitor.passUntil(number, hour);
        visit();
      }
      const std::vector<HeroPtr> team = bestTeam(player);
      day.level = player.getLevel();
      day.power = powerOf(team);
      day.idle = idleThings();
      diary.days.push_back(day);
    }
    return std::move(diary);
  }

 private:
  // One sitting: on through the campaign, as far as time, vitality and strength reach.
  void visit() {
    const double end = visitor.now() + habit.minutes * 60;
    if (diary.arrivals.empty()) visitor.pass(lessons);
    signIn();
    int defeats = 0;
    bool lostElite = false;
    while (visitor.now() < end) {
      takeGifts();
      const bool looks = habit.patience == 1 || defeats >= habit.patience;
      if (looks && lookAfterHeroes()) defeats = 0;
      const int next = qv::getStageProgress(player);
      const bool beaten = defeats >= habit.patience;
      if (!beaten && mayEnter(player, next)) {
        defeats = fightOn(next) ? 0 : defeats + 1;
        continue;
      }
      if (player.getVitality() < qv::lookupDataTable("Stage", "Vitality Cost", next).integer()) {
        day.waits = "vitality";
        return;
      }
      day.waits = beaten ? "strength for stage " + std::to_string(next)
                         : "team level " + qv::lookupDataTable("Stage", "Unlock Level", next).text();
      if (!habit.searches) return;
      const int elite = lostElite ? 0 : nextElite();
      if (elite > 0) {
        lostElite = !fightOn(elite);
      } else if (const std::optional<int> stage = whereToSearch(player, bestTeam(player))) {
        repeat(*stage);
      } else {
        day.helpless += beaten;
        return;
      }
    }
    day.waits = "the next visit";
  }

  void signIn() {
    visitor.ask(upmsg("login"));
    visitor.ask(upmsg("reset_elite"));
    if (qv::getLoginRewardStatus(player) == "common") {
      Message claim = upmsg("ask_daily_login");
      claim["_status"] = 2;
      visitor.ask(claim);
    }
    const std::optional<Message> letters = visitor.ask(upmsg("get_maillist"));
    for (const Message& letter : (*letters)["_get_maillist_reply"]["_sys_mail_list"].records()) {
      Message read = upmsg("read_mail");
      read["_id"] = letter["_id"].integer();
      if (letter["_status"] == "unread") visitor.ask(read);
    }
  }

  // What is free: draws, and the rewards of jobs and tasks.
  void takeGifts() {
    for (const char* box : {"bronze", "silver", "gold"}) {
      if (!qv::isTavernFree(player, box)) continue;
      Message draw = upmsg("tavern_draw");
      draw["_box_type"] = qv::tavernBoxType(box);
      draw["_free"] = 1;
      visitor.ask(draw);
    }
    for (const Message& job : player.record()["_dailyjob"].records()) {
      const int id = static_cast<int>(job["_id"].integer());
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
    beginTasks();
  }

  void beginTasks() {
    std::map<int, int> nextOf;
    for (const qv::DataRow* row : qv::getDataTable("Task")->rows()) nextOf[row->integer("Task Line")] = 1;
    for (const qv::TaskStep& task : qv::getTaskList(player))
      nextOf[task.line] = task.working ? 0 : task.id + 1;
    Message trigger = upmsg("trigger_task");
    for (auto [line, id] : nextOf) {
      if (id > 0 && qv::taskMayBegin(player, line, id)) trigger["_task"].add(qv::makebits(16, line, 16, id));
    }
    if (trigger.has("_task")) visitor.ask(trigger);
  }

  // Takes care of everybody in turn, so that nobody is left behind, and tells whether it made a difference.
  bool lookAfterHeroes() {
    bool stronger = summonHeroes(visitor);
    std::vector<HeroPtr> team = bestTeam(player);
    std::erase_if(team, [this](const HeroPtr&) { return !visitor.chance(habit.diligence); });
    while (!team.empty()) {
      std::erase_if(team, [this](const HeroPtr& hero) { return !improve(visitor, hero); });
      stronger = stronger || !team.empty();
    }
    return stronger;
  }

  int nextElite() {
    int stage = 10001;
    while (qv::getStageStar(player, stage) > 0) ++stage;
    return qv::getDataTable("Stage")->row(stage) && mayEnter(player, stage) ? stage : 0;
  }

  // A stage that he has not won before.
  bool fightOn(int stage) {
    ++day.tries[stage];
    const bool won = fightStage(stage);
    if (won) day.won.push_back(stage);
    return won;
  }

  bool fightStage(int stage) {
    Message enter = upmsg("enter_stage");
    enter["_stage_id"] = stage;
    const std::optional<Message> begun = visitor.ask(enter);
    if (!begun) throw std::runtime_error("stage " + std::to_string(stage) + " may not be entered");
    qv::battle::BattleSetup setup;
    setup.stage_id = stage;
    setup.seed = (*begun)["_enter_stage_reply"]["_rseed"].integer();
    for (const HeroPtr& hero : bestTeam(player)) setup.heroes.push_back(qv::battleHero(*hero));
    diary.arrivals.try_emplace(stage, setup);
    const Tally result = fight(engine, setup, habit.hand);
    visitor.pass(result.seconds + secondsAroundAFight);
    if (!visitor.does(qv::battleExitMessage(engine.exitReport(engine.result()))))
      throw std::runtime_error("the server saw another end of stage " + std::to_string(stage));
    return result.won > 0;
  }

  void repeat(int stage) {
    if (qv::getStageStar(player, stage) < 3 || qv::getSweepTimes(player) == 0) {
      fightStage(stage);
      return;
    }
    Message sweep = upmsg("sweep_stage");
    sweep["_type"] = "sweep_with_ticket";
    sweep["_stageid"] = stage;
    sweep["_times"] = 1;
    visitor.ask(sweep);
  }

  std::string idleThings() {
    std::string things;
    const std::pair<const char*, std::int64_t> held[] = {
        {"vitality", player.getVitality()},
        {"gold", player.money()},
        {"diamonds", player.rmb()},
        {"skill points", qv::getSkillLvupChance(player).points},
        {"potion experience", potionExperience(player)},
        {"sweep coins", qv::getSweepTimes(player)}};
    for (const auto& [name, amount] : held) {
      if (amount > 0) things += std::to_string(amount) + " " + name + ", ";
    }
    const std::vector<HeroPtr> team = bestTeam(player);
    if (qv::readhero::canHeroWearEquip(player, team)) things += "gear to put on, ";
    if (qv::readhero::canUpgradeHero(player)) things += "a rank to take, ";
    return things.empty() ? "nothing" : things.substr(0, things.size() - 2);
  }

  const Habit& habit;
  Visitor visitor;
  qv::Player& player;
  qv::battle::BattleEngine engine;
  Diary diary;
  Day day;
};

}  // namespace

Diary live(const Habit& habit, int days, std::int64_t seed) {
  return Person(habit, seed).live(days);
}

int Diary::triesFor(int stage) const {
  int tries = 0;
  for (const Day& day : days) {
    if (auto found = day.tries.find(stage); found != day.tries.end()) tries += found->second;
    if (std::count(day.won.begin(), day.won.end(), stage) > 0) return tries;
  }
  return 0;
}

int Diary::dayOf(int stage) const {
  const auto won = std::find_if(days.begin(), days.end(), [stage](const Day& day) {
    return std::count(day.won.begin(), day.won.end(), stage) > 0;
  });
  return won == days.end() ? 0 : static_cast<int>(won - days.begin()) + 1;
}

void Diary::print(const std::string& name) const {
  std::printf("%s\n", name.c_str());
  for (size_t i = 0; i < days.size(); ++i) {
    const Day& day = days[i];
    std::printf("  day %2zu  team level %2d  power %5d  won", i + 1, day.level, day.power);
    for (auto [stage, tries] : day.tries) {
      const bool won = std::count(day.won.begin(), day.won.end(), stage) > 0;
      std::printf(won ? " %d" : " (%d)", stage);
      if (tries > 1) std::printf("x%d", tries);
    }
    std::printf("\n          idle: %s\n          waits for %s", day.idle.c_str(), day.waits.c_str());
    if (day.helpless > 0) std::printf(", %d times with nothing in reach that would help", day.helpless);
    std::printf("\n");
  }
}

}  // namespace campaign
