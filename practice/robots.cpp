/*
 * Makes up players from a seed and a level, with a name, a team and an avatar. makeRobot() draws
 * everything from one random engine in a fixed order, so one draw more or less would change the
 * robots that players already know. trainedHero() uses no chance at all and builds a hero from the
 * rank plans; train() puts such heroes in place of those that a robot has.
 */
#include "practice/robots.h"

#include <algorithm>
#include <random>

#include "core/datatable.h"
#include "core/message.h"
#include "player/hero.h"
#include "practice/visit.h"

namespace practice {

namespace {

constexpr const char* firstNames[] = {"Marten", "Birch",  "Tamsin", "Oswin",  "Hale",   "Brannoc",
                                      "Ysolde", "Corwen", "Petra",  "Lorn",   "Maeve",  "Dunstan",
                                      "Sable",  "Rook",   "Wren",   "Alder",  "Imka",   "Jorun",
                                      "Tobin",  "Edda",   "Fenn",   "Gerrit", "Hesper", "Ivo"};
constexpr const char* lastNames[] = {"Ashdown",   "of the Mill", "Quickstep", "Threefingers",
                                     "Greycloak", "the Late",    "Underhill", "Longshanks",
                                     "Saltbeard", "the Quiet",   "Emberly",   "Far-Rider"};

// Neighbours, as in a guild or a ranking, have different names.
std::string nameOf(std::uint64_t seed) {
  // 24 first and 12 last names make 288. Seed 1 gives number 125, which is first name 125 / 12 =
  // 10 and last name 125 % 12 = 5, both counted from 0. Names repeat after 288 seeds.
  constexpr size_t lasts = std::size(lastNames), all = std::size(firstNames) * lasts;
  constexpr size_t step = 125;  // shares no factor with the number of names
  const size_t number = seed % all * step % all;
  return std::string(firstNames[number / lasts]) + " " + lastNames[number % lasts];
}

// A team that somebody would send out.
std::vector<int> teamOf(qv::TableName table, std::uint64_t number) {
  const auto& teams = qv::getDataTable(table)->rows();
  // Any number finds a row, as long as the table has one.
  const qv::DataRow& row = *teams[number % teams.size()];
  std::vector<int> ids;
  for (int place = 1; place <= 5; ++place) ids.push_back(row.integer("Hero ID " + std::to_string(place)));
  return ids;
}

}  // namespace

Robot makeRobot(std::uint64_t seed, int level, int heroes, qv::TableName teams) {
  std::mt19937_64 dice(seed * 2654435761u + 17);
  // A plain remainder instead of a distribution of the standard library, whose results may differ
  // between implementations; those of the engine do not.
  auto below = [&](size_t count) { return static_cast<size_t>(dice() % count); };
  Robot robot;
  // Stays within the range that isRobot() knows. Seeds that are a million apart share an id.
  robot.uid = firstRobot + static_cast<std::int64_t>(seed % 1000000);
  robot.name = nameOf(seed);
  dice.discard(2);  // which once chose the name: everybody keeps his team
  robot.level = std::max(level, 1);
  for (int tid : teamOf(teams, dice())) {
    if (static_cast<int>(robot.heroes.size()) == heroes) break;
    qv::Message hero = qv::newHeroRecord(tid);
    hero["_level"] = robot.level;
    // Levels 1 to 10 give rank 1, level 11 gives 2, and from 91 on it is 10.
    hero["_rank"] = std::clamp((robot.level + 9) / 10, 1, 10);
    // Level 45 gives 1 + 2 and perhaps one more, so 3 or 4 stars.
    hero["_stars"] = std::clamp(1 + robot.level / 20 + static_cast<int>(below(2)), 1, 5);
    // Reckoned last, because level, rank and stars have to be in the record by then.
    hero["_gs"] = powerOf(qv::Hero(hero));
    robot.heroes.push_back(hero);
  }
  if (!robot.heroes.empty()) robot.avatar = robot.heroes.front()["_tid"].int32();
  return robot;
}

qv::Message trainedHero(int tid, int level) {
  constexpr int highestRank = 12, untrained = 3;
  qv::Message hero = qv::newHeroRecord(tid);
  int rank = 1;
  for (int next = 2; next <= highestRank; ++next) {
    const auto plan = qv::rankPlan(tid, next);
    // Goes on to the end instead of stopping at the first rank out of reach, so the highest one
    // that fits the level stays.
    if (plan && plan->levelRequirement <= level) rank = next;
  }
  hero["_level"] = level;
  hero["_rank"] = rank;
  hero["_stars"] = level < 20 ? 1 : level < 50 ? 2 : 3;
  const auto plan = qv::rankPlan(tid, rank);
  std::vector<qv::Message> slots = hero["_items"].records();
  // Every second slot from 1 on is filled, and only with an item that the level allows.
  for (size_t slot = 1; plan && slot < slots.size(); slot += 2) {
    const auto item = qv::itemProfile(plan->items[slot]);
    if (item && item->levelRequirement <= level) slots[slot]["_item_id"] = item->id;
  }
  std::vector<std::int64_t> skills = hero["_skill_levels"].integers();
  // Three below the level of the hero, but not lower than a new hero has it: level 40 gives 37,
  // while at level 2 the -1 loses against the old value.
  for (std::int64_t& skill : skills) skill = std::max<std::int64_t>(skill, level - untrained);
  hero["_skill_levels"] = skills;
  hero["_gs"] = powerOf(qv::Hero(hero));
  return hero;
}

void train(Robot& robot) {
  // Only the id and the level of a hero are carried over; his rank and stars are worked out anew.
  for (qv::Message& hero : robot.heroes) hero = trainedHero(hero["_tid"].int32(), hero["_level"].int32());
}

int Robot::power() const {
  int sum = 0;
  for (const qv::Message& hero : heroes) sum += hero["_gs"].int32();
  return sum;
}

qv::Message Robot::summary() const {
  qv::Message card = qv::downmsg("user_summary");
  card["_name"] = name;
  card["_level"] = level;
  card["_avatar"] = avatar;
  card["_vip"] = 0;
  card["_guild_name"] = guild;
  return card;
}

}  // namespace practice
