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

std::vector<int> heroIds() {
  std::vector<int> ids;
  for (const qv::DataRow* unit : qv::getDataTable("Unit")->rows()) {
    int id = unit->integer("ID");
    if (id > 0 && id < 100 && unit->flag("Enable")) ids.push_back(id);
  }
  return ids;
}

}  // namespace

Robot makeRobot(std::uint64_t seed, int level, int heroes) {
  std::mt19937_64 dice(seed * 2654435761u + 17);
  auto below = [&](size_t count) { return static_cast<size_t>(dice() % count); };
  Robot robot;
  robot.uid = 1000000 + static_cast<std::int64_t>(seed % 1000000);
  robot.name =
      std::string(firstNames[below(std::size(firstNames))]) + " " + lastNames[below(std::size(lastNames))];
  robot.level = std::max(level, 1);
  std::vector<int> ids = heroIds();
  while (static_cast<int>(robot.heroes.size()) < heroes && !ids.empty()) {
    size_t place = below(ids.size());
    qv::Message hero = qv::newHeroRecord(ids[place]);
    ids.erase(ids.begin() + static_cast<std::ptrdiff_t>(place));
    hero["_level"] = robot.level;
    hero["_rank"] = std::clamp((robot.level + 9) / 10, 1, 10);
    hero["_stars"] = std::clamp(1 + robot.level / 20 + static_cast<int>(below(2)), 1, 5);
    hero["_gs"] = powerOf(qv::Hero(hero));
    robot.heroes.push_back(hero);
  }
  if (!robot.heroes.empty()) robot.avatar = static_cast<int>(robot.heroes.front()["_tid"].integer());
  return robot;
}

int Robot::power() const {
  int sum = 0;
  for (const qv::Message& hero : heroes) sum += static_cast<int>(hero["_gs"].integer());
  return sum;
}

qv::Message Robot::summary() const {
  qv::Message card = qv::downmsg("user_summary");
  card["_name"] = name;
  card["_level"] = level;
  card["_avatar"] = avatar;
  card["_vip"] = 0;
  card["_guild_name"] = "";
  return card;
}

}  // namespace practice
