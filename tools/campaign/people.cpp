/*
 * Plays the game as a newcomer with a given habit would, against a server that answers his
 * requests, and keeps a diary of it. A day consists of visits at fixed hours; in each he collects
 * what is ready, strengthens his heroes and fights until the time or the vitality is used up. Time
 * passes only as the visitor is told to let it pass, so fights and lessons have to be added to it.
 * Counting tries repeats such lives for many seeds and sums up how long each stage took.
 */
#include "tools/campaign/people.h"

#include <algorithm>
#include <cstdio>

#include "net/battleexit.h"
#include "player/dailycounts.h"
#include "player/heroslots.h"
#include "player/readhero.h"
#include "player/stages.h"
#include "tables/parameter.h"
#include "tables/stages.h"
#include "tools/campaign/care.h"
#include "tools/campaign/errands.h"
#include "tools/campaign/processes.h"

namespace campaign {

using qv::HeroPtr;
using qv::Message;
using qv::upmsg;

// Patience is how many defeats in a row he takes before he turns elsewhere, diligence the chance
// that he looks after a hero at all. Only the steady one searches for what his heroes need.
const std::array<Habit, 3> habits = {{
    {.name = "hasty", .hand = {0.5, 1}, .hours = {13, 21}, .patience = 3, .diligence = 60},
    {.name = "steady", .hand = {1, 2}, .hours = {12, 19}, .patience = 2, .diligence = 100, .searches = true},
    {.name = "careless", .hand = {2, 3}, .hours = {9, 22}, .patience = 2, .diligence = 30},
}};

namespace {

// In seconds.
constexpr double sitting = 25 * 60;
constexpr double lessons = 10 * 60;  // the opening battle and the first steps
constexpr double aroundAFight = 50;  // the map, the team, the story, the result

constexpr int firstStage = 1;
// Set as what a day waits for, and compared with again at the end of a visit.
const std::string anotherVisit = "the next visit";
// How much stronger a beaten team must be to be worth another try.
constexpr double hope = 1.08;

class Person {
 public:
  // The player belongs to the visitor, so the visitor must stay declared before the reference to
  // him. The habit is only referred to as well and has to outlive the person.
  Person(const Habit& habit, std::int64_t seed) : habit(habit), visitor(seed), player(visitor.player()) {}

  Diary live(int days, int enough) {
    // Power is checked between days only, so a day once begun is lived to its end.
    for (int number = 0; number < days && powerOf(bestTeam(player)) < enough; ++number) {
      day = {};
      // What was too hard yesterday may be tried again today.
      trialsLost.clear();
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
    // Gives the diary away, so a person can live only once.
    return std::move(diary);
  }

 private:
  void visit() {
    const double end = visitor.now() + sitting;
    visitor.ask(upmsg("login"));
    // No arrival yet means the very first visit. The first stage is then fought until it is won,
    // without regard to the time.
    if (diary.arrivals.empty()) {
      visitor.pass(lessons);
      drawForFree(visitor);
      while (!fightOn(firstStage)) continue;
    }
    signIn(visitor);
    // Each visit begins with new courage, however the last one ended.
    defeats = lostWith = 0;
    lostElite = false;
    while (visitor.now() < end && goOn()) continue;
    if (!habit.searches) return;
    lookAfterHeroes();
    // He could have gone on and only the time was up, so the vitality is kept for the next visit.
    if (day.waits == anotherVisit) return;
    sweepTheRest();
    // Once more, since the sweeps may have brought something to put on or to learn.
    lookAfterHeroes();
  }

  // The next fight on his way through the campaign, or one that makes him fit for it. False without vitality.
  bool goOn() {
    drawForFree(visitor);
    collectRewards(visitor);
    if (habit.searches) useGoldenHand(visitor);
    // Those who don't search care for their heroes only after defeats have used up their patience.
    if (habit.searches || defeats >= habit.patience) lookAfterHeroes();
    const int power = powerOf(bestTeam(player));
    // Keeps the first team that reached this power, and leaves it alone when the same power comes
    // again.
    diary.teams.try_emplace(power, fighters());
    // After a defeat with a power of 1000 he needs 1080 before the count starts anew.
    if (power >= hope * lostWith) defeats = 0;

    const int next = qv::getStageProgress(player);
    const auto stage = qv::stageProfile(next);
    const bool beaten = defeats >= habit.patience;
    // Vitality is asked first because nothing can be fought without it, whatever else is missing.
    // The team level remains as the reason when neither strength nor vitality is short.
    day.waits = player.getVitality() < stage->vitalityCost ? "vitality"
                : beaten                                   ? "strength for stage " + std::to_string(next)
                : mayEnter(player, next)                   ? anotherVisit
                                         : "team level " + std::to_string(stage->unlockLevel);
    if (day.waits == "vitality") return false;
    if (!beaten && mayEnter(player, next)) {
      // Noted before the fight, as the power with which a defeat would have to be compared.
      lostWith = power;
      defeats = fightOn(next) ? 0 : defeats + 1;
    } else if (habit.searches) {
      search(beaten);
    } else {
      // Without searching he falls back on the stage just before the one that stops him.
      repeat(next - 1);
    }
    return true;
  }

  void search(bool beaten) {
    // Trials come first, then elite stages until one is lost on this visit, and only then a stage
    // won before.
    if (fightTrial()) return;
    if (const int elite = lostElite ? 0 : nextElite()) {
      lostElite = !fightOn(elite);
      return;
    }
    const Search found = whereToSearch(player, bestTeam(player));
    // Counted only when he is stuck and no stage would help, not when he merely waits for a team
    // level.
    day.helpless += beaten && !found.helps;
    repeat(found.stage);
  }

  // Takes care of everybody in turn, so that nobody is left behind.
  void lookAfterHeroes() {
    summonHeroes(visitor);
    std::vector<HeroPtr> team = bestTeam(player);
    // Drawn once for each hero in a call, not at every step: whoever drops out here is left alone
    // until the next call.
    std::erase_if(team, [this](const HeroPtr&) { return !visitor.chance(habit.diligence); });
    while (!team.empty()) {
      // One step for each in every round, and whoever has none left drops out. It ends because
      // improving tells when nothing was done.
      std::erase_if(team, [this](const HeroPtr& hero) { return !improve(visitor, hero); });
    }
  }

  std::vector<qv::battle::HeroRecord> fighters() const {
    std::vector<qv::battle::HeroRecord> heroes;
    for (const HeroPtr& hero : bestTeam(player)) heroes.push_back(qv::battleHero(*hero));
    return heroes;
  }

  int nextElite() {
    // Elite stages are numbered in a row from here, and the first without a star is next.
    int stage = 10001;
    while (qv::getStageStar(player, stage) > 0) ++stage;
    // Behind the last stage the profile has the id 0, and then there is no next one.
    return qv::stageProfile(stage)->id != 0 && mayEnter(player, stage) ? stage : 0;
  }

  // The trials that pay with potions and with gold, at the highest difficulty that he can win. False when
  // there is none left today.
  bool fightTrial() {
    for (int group : {20001, 20002}) {
      if (!qv::mayEnterAct(player, group)) continue;
      // Starts as 0 for a group not lost today, and being a reference it writes a defeat back into
      // the map.
      int& beatenAt = trialsLost[group];
      // Difficulties lie 1000 apart, hardest first: 23001, 22001, 21001, 20001. After a defeat at
      // 22001 the next try today is 21001; after one at 20001 the group is closed for the day.
      for (int stage = group + 3000; stage >= group; stage -= 1000) {
        if ((beatenAt != 0 && stage >= beatenAt) || !mayEnter(player, stage)) continue;
        if (!fightStage(stage)) beatenAt = stage;
        // A lost trial counts as well, since the answer tells that there was a fight and not how
        // it ended.
        return true;
      }
    }
    return false;
  }

  // A stage that he has not won before.
  bool fightOn(int stage) {
    ++day.tries[stage];
    const bool won = fightStage(stage);
    if (won) day.won.push_back(stage);
    return won;
  }

  bool fightStage(int stage) {
    const bool isTrial = qv::stageType(stage) == "act";
    Message enter = upmsg(isTrial ? "enter_act_stage" : "enter_stage");
    enter[isTrial ? qv::FieldName("_stage") : "_stage_id"] = stage;
    const std::optional<Message> begun = visitor.ask(enter);
    // The callers have checked that he may enter, so a refusal means that their rules and the
    // server's differ, and the run ends.
    if (!begun) throw std::runtime_error("stage " + std::to_string(stage) + " may not be entered");
    qv::battle::BattleSetup setup;
    setup.stage_id = stage;
    // The server gives the seed, so that it can follow the same fight and compare the end.
    setup.seed = (*begun)["_enter_stage_reply"]["_rseed"].integer();
    setup.heroes = fighters();
    // Only the team of the first arrival is kept, not those of later tries.
    diary.arrivals.try_emplace(stage, setup.heroes);
    const Tally result = fight(engine, setup, habit.hand);
    // The clock moves on by the length of the fight and the time around it, whether it was won or
    // lost.
    visitor.pass(result.seconds + aroundAFight);
    if (!visitor.does(qv::battleExitMessage(engine.exitReport(engine.result()))))
      throw std::runtime_error("the server saw another end of stage " + std::to_string(stage));
    return result.won > 0;
  }

  void repeat(int stage) {
    // Sweeping takes three stars and a coin for it; without either he has to fight the stage
    // again.
    if (qv::getStageStar(player, stage) < 3 || qv::getSweepTimes(player) == 0) {
      fightStage(stage);
    } else {
      sweep(stage, "sweep_with_ticket");
    }
  }

  bool sweep(int stage, const char* payment) {
    Message sweep = upmsg("sweep_stage");
    sweep["_type"] = payment;
    sweep["_stageid"] = stage;
    sweep["_times"] = 1;
    return visitor.does(sweep);
  }

  // Whoever can't go on gathers what makes him stronger, for diamonds if need be.
  void sweepTheRest() {
    // Goes on only while he holds the diamonds for a sweep, though coins are spent before them.
    while (player.rmb() >= qv::parameter::pay_sweep_unit_price) {
      // Chosen anew each time, as the last sweep may have brought what was missing.
      const int stage = whereToSearch(player, bestTeam(player)).stage;
      if (qv::getStageStar(player, stage) < 3 || !mayEnter(player, stage)) return;
      // Ends at the first refusal, which would otherwise come again and again.
      if (!sweep(stage, qv::getSweepTimes(player) > 0 ? "sweep_with_ticket" : "sweep_with_rmb")) return;
    }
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
    const std::vector<HeroPtr> heroes = player.ownHeroes();
    if (std::ranges::any_of(heroes, [](const HeroPtr& hero) { return qv::canAdvance(*hero); }))
      things += "a rank to take, ";
    // Cuts off the comma and the space that follow the last entry.
    return things.empty() ? "nothing" : things.substr(0, things.size() - 2);
  }

  const Habit& habit;
  Visitor visitor;
  qv::Player& player;
  qv::battle::BattleEngine engine;
  int defeats = 0, lostWith = 0;  // in a row, and his power at the last one
  bool lostElite = false;         // on this visit
  std::map<int, int> trialsLost;  // group: the stage that was too hard today
  Diary diary;
  Day day;
};

}  // namespace

Diary live(const Habit& habit, int days, std::int64_t seed, int enough) {
  return Person(habit, seed).live(days, enough);
}

// Adds up the tries until the day of the victory: two on the first day and three on the second,
// when it is won, give 5. A stage that was never won gives 0, even if it was tried.
int Diary::triesFor(int stage) const {
  int tries = 0;
  for (const Day& day : days) {
    if (auto found = day.tries.find(stage); found != day.tries.end()) tries += found->second;
    if (std::count(day.won.begin(), day.won.end(), stage) > 0) return tries;
  }
  return 0;
}

// Days count from 1, so that 0 can mean never.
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
      // Stages won that day stand plain, those only tried in brackets, and a number behind an x
      // tells of more than one try.
      std::printf(won ? " %d" : " (%d)", stage);
      if (tries > 1) std::printf("x%d", tries);
    }
    std::printf("\n          idle: %s\n          waits for %s", day.idle.c_str(), day.waits.c_str());
    if (day.helpless > 0) std::printf(", %d times with nothing in reach that would help", day.helpless);
    std::printf("\n");
  }
}

void countTries(int days, int newcomers) {
  struct Tries {
    int stage, habit, tries, day;
  };
  struct Sum {
    int newcomers = 0, tries = 0, most = 0, days = 0;
  };
  std::map<int, std::array<Sum, habits.size()>> stages;
  // Each seed returns a list of its own, and the lists are summed up here in one place, so the
  // lives share nothing.
  for (const std::vector<Tries>& found : forEachSeed(newcomers, [days](int seed) {
         std::vector<Tries> all;
         for (size_t habit = 0; habit < habits.size(); ++habit) {
           const Diary diary = live(habits[habit], days, seed);
           for (const auto& [stage, team] : diary.arrivals) {
             // Arrivals hold elite stages and trials too, which are left out of this count.
             if (qv::stageType(stage) == "normal")
               all.push_back({stage, static_cast<int>(habit), diary.triesFor(stage), diary.dayOf(stage)});
           }
         }
         return all;
       })) {
    for (const Tries& one : found) {
      // Whoever never won the stage would lower the averages with zeros, so he is not counted.
      if (one.day == 0) continue;
      Sum& sum = stages[one.stage][one.habit];
      ++sum.newcomers;
      sum.tries += one.tries;
      sum.most = std::max(sum.most, one.tries);
      sum.days += one.day;
    }
  }
  for (const auto& [stage, sums] : stages) {
    std::printf("stage %3d%c", stage, qv::stageProfile(stage)->keyStage ? '*' : ' ');
    for (size_t habit = 0; habit < habits.size(); ++habit) {
      const Sum& sum = sums[habit];
      if (sum.newcomers == 0) continue;
      // Average tries, the most that anybody needed, and the average day. A plus tells that not
      // all newcomers won the stage, so the averages cover only those who did.
      std::printf("  %8s %4.1f (%2d) day %4.1f%c", habits[habit].name, 1.0 * sum.tries / sum.newcomers,
                  sum.most, 1.0 * sum.days / sum.newcomers, sum.newcomers < newcomers ? '+' : ' ');
    }
    std::printf("\n");
  }
}

}  // namespace campaign
