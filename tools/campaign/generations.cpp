/*
 * Searches for strong arena teams by breeding: every team gets a changed copy, all meet each other
 * once, and the best by fights won go on to the next generation. The constructor fills the first
 * generation by lot and from a table. Positions are those of the last settled ranking, so movement
 * has to be asked after a generation and before settling it. Random choices come from one
 * generator, while the fights take their seeds from a running count.
 */
#include "tools/campaign/generations.h"

#include <algorithm>
#include <cstdio>
#include <numeric>
#include <set>

#include "core/datatable.h"
#include "player/readhero.h"
#include "tools/campaign/cores.h"
#include "tools/campaign/fight.h"

namespace campaign {

namespace {

constexpr int poolEnd = 52;
constexpr int stars = 5;
constexpr size_t teamsKept = 30;
constexpr double mutationChance = 0.6;

// What tells teams apart. Two that differ may have the same; the later one is then given up, too.
int markOf(const ArenaTeam& team) {
  // The sum of the squared ids, which does not depend on the order: 1, 2, 3, 4 and 5 give 55
  // however they stand.
  return std::inner_product(team.heroes.begin(), team.heroes.end(), team.heroes.begin(), 0);
}

}  // namespace

Generations::Generations(int level, unsigned dice) : level(level), dice(dice) {
  for (const qv::DataRow* unit : qv::getDataTable("Unit")->rows()) {
    if (const int id = unit->integer("ID"); id < poolEnd) pool.push_back(id);
  }
  // The first five of a shuffled lot are five different heroes.
  std::vector<int> lot = pool;
  while (all.size() < teamsKept) {
    // The parameter of the same name hides the member, which must be the one that moves on.
    std::shuffle(lot.begin(), lot.end(), this->dice);
    ArenaTeam team;
    std::copy_n(lot.begin(), team.heroes.size(), team.heroes.begin());
    team.position = static_cast<int>(all.size()) + 1;
    all.push_back(team);
  }
  for (const qv::DataRow* row : qv::getDataTable("PVPTeams")->rows()) {
    ArenaTeam team;
    for (size_t place = 0; place < team.heroes.size(); ++place)
      team.heroes[place] = row->integer("Hero ID " + std::to_string(place + 1));
    // Table teams rank behind the drawn ones: the id 1 becomes position 31.
    team.position = static_cast<int>(teamsKept) + row->integer("ID");
    all.push_back(team);
  }
  for (ArenaTeam& team : all) sort(team);
}

void Generations::sort(ArenaTeam& team) const {
  // Stable, so heroes of equal range keep the order in which they came.
  std::stable_sort(team.heroes.begin(), team.heroes.end(), [](int first, int second) {
    return qv::readhero::getHeroMaxRange(first) < qv::readhero::getHeroMaxRange(second);
  });
}

bool Generations::isKnown(const ArenaTeam& team) const {
  return std::any_of(all.begin(), all.end(),
                     [mark = markOf(team)](const ArenaTeam& other) { return markOf(other) == mark; });
}

void Generations::breedAndFight() {
  // Sons are appended to the same list, so the count is fixed first; otherwise they would breed as
  // well.
  const size_t parents = all.size();
  for (size_t place = 0; place < parents; ++place) {
    all[place].score = 0;
    ArenaTeam son{.heroes = all[place].heroes};
    for (int& hero : son.heroes) {
      // Each place is redrawn on its own with a chance of 0.6. About one son in a hundred (0.4 to
      // the fifth power) has no place redrawn, and is then dropped as known.
      if (std::uniform_real_distribution<>(0, 1)(dice) < mutationChance)
        hero = pool[std::uniform_int_distribution<size_t>(0, pool.size() - 1)(dice)];
    }
    sort(son);
    // Places are drawn independently, so a hero may turn up twice; such a son is given up, and his
    // parent has none this time.
    if (std::set<int>(son.heroes.begin(), son.heroes.end()).size() < son.heroes.size()) continue;
    if (isKnown(son)) {
      std::puts("remove same team");
    } else {
      all.push_back(son);
    }
  }

  // Every two teams meet once: 60 teams make 60 * 59 / 2 = 1770 fights.
  std::vector<std::pair<size_t, size_t>> pairs;
  for (size_t later = 1; later < all.size(); ++later) {
    for (size_t earlier = 0; earlier < later; ++earlier) pairs.emplace_back(earlier, later);
  }
  // Threads write neighbouring elements at the same time. That works with a char for each, but not
  // with the packed bits of a vector of bool.
  std::vector<char> won(pairs.size());  // by the later team; a draw is a defeat
  onAllCores(pairs.size(), [&](qv::battle::BattleEngine& engine, size_t place) {
    qv::battle::BattleSetup setup;
    setup.mode = qv::battle::BattleMode::Arena;
    // Goes on where the generation before stopped, so each fight has a seed of its own, whichever
    // thread takes it.
    setup.seed = fights + static_cast<long>(place) + 1;
    setup.hero_is_bot = setup.enemy_is_bot = setup.enableMaxAttStrategy = true;
    const auto [earlier, later] = pairs[place];
    for (int id : all[later].heroes)
      setup.heroes.push_back({.tid = id, .level = double(level), .stars = stars});
    for (int id : all[earlier].heroes)
      setup.enemies.push_back({.tid = id, .level = double(level), .stars = stars});
    won[place] = fight(engine, setup).won > 0;
  });
  // Only after the threads are done, as they read it for their seeds.
  fights += static_cast<long>(pairs.size());
  for (size_t place = 0; place < pairs.size(); ++place)
    ++all[won[place] ? pairs[place].second : pairs[place].first].score;

  // Stable, so among equal scores a team that was there before stays ahead of a new son.
  std::stable_sort(all.begin(), all.end(), [](const ArenaTeam& first, const ArenaTeam& second) {
    return first.score > second.score;
  });
  all.resize(std::min(all.size(), teamsKept));
}

std::string Generations::movement(int rank) const {
  const std::optional<int> before = all[static_cast<size_t>(rank) - 1].position;
  if (!before) return "new";
  // A smaller rank is better: from 5 to 2 gives "+3".
  if (*before == rank) return "=";
  char text[16];
  std::snprintf(text, sizeof text, "%+i", *before - rank);
  return text;
}

void Generations::settle() {
  for (size_t place = 0; place < all.size(); ++place) all[place].position = static_cast<int>(place) + 1;
}

}  // namespace campaign
