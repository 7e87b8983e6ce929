/*
 * Keeps the chosen team as a vector whose order is the order of standing, and answers questions
 * about it by walking through it. check tells whether a hero may join, but insert and append do
 * not ask it, so callers must do so first. insert sorts by reach, while append keeps the order in
 * which it is called. The two free functions at the end read the wounds that a hero brings along.
 */
#include "screens/prepare/lineup.h"

namespace qv::ui {

// The first reason that applies wins: a hero who is already in a team of five is refused as full,
// not as sameName.
Lineup::Refusal Lineup::check(const HeroPtr& hero) const {
  if (team.size() >= most) return Refusal::full;
  if (placeOf(hero->tid())) return Refusal::sameName;
  if (hero->mercenaryData && hired()) return Refusal::onlyOneHired;
  return Refusal::none;
}

size_t Lineup::placeFor(double range) const {
  if (team.empty() || range > team.back().maxRange) return team.size();
  if (range <= team.front().maxRange) return 0;
  // The front is below the range here and the back is not, so some pair of neighbours encloses it,
  // even if append left the team unsorted. Searching from the back puts a hero behind an equal in
  // the middle: 200 into 100, 200, 300 gets place 2. An equal of the front or of the back goes
  // before it.
  for (size_t place = team.size() - 1; place > 0; --place) {
    if (team[place - 1].maxRange <= range && range <= team[place].maxRange) return place;
  }
  return 0;
}

size_t Lineup::insert(const HeroPtr& hero) {
  const double range = readhero::getHeroMaxRange(hero->tid());
  const size_t place = placeFor(range);
  team.insert(team.begin() + static_cast<std::ptrdiff_t>(place), {hero, range});
  return place;
}

void Lineup::append(const HeroPtr& hero) {
  team.push_back({hero, readhero::getHeroMaxRange(hero->tid())});
}

std::optional<size_t> Lineup::remove(int tid) {
  const std::optional<size_t> place = placeOf(tid);
  if (place) team.erase(team.begin() + static_cast<std::ptrdiff_t>(*place));
  return place;
}

std::optional<size_t> Lineup::placeOf(int tid) const {
  for (size_t place = 0; place < team.size(); ++place) {
    if (team[place].tid() == tid) return place;
  }
  return std::nullopt;
}

std::vector<int> Lineup::tids() const {
  std::vector<int> tids;
  for (const Member& member : team) tids.push_back(member.tid());
  return tids;
}

std::vector<int> Lineup::ownTids() const {
  std::vector<int> tids;
  for (const Member& member : team) {
    if (!member.isHired()) tids.push_back(member.tid());
  }
  return tids;
}

std::vector<std::int64_t> Lineup::ids() const {
  const std::vector<int> heroes = tids();
  return {heroes.begin(), heroes.end()};
}

// The pointer leads into the team's vector, so it must not be kept across an insert, append or
// remove.
const Lineup::Member* Lineup::hired() const {
  for (const Member& member : team) {
    if (member.isHired()) return &member;
  }
  return nullptr;
}

int Lineup::gs() const {
  int sum = 0;
  for (const Member& member : team) sum += member.hero->gs();
  return sum;
}

std::optional<battle::CarriedState> woundsOf(const Hero& hero, std::optional<CarryMode> wounds) {
  return wounds ? hero.carried(*wounds) : std::nullopt;
}

// A hero without carried wounds, or whose wounds name no hp_perc, counts as alive.
bool isDead(const Hero& hero, std::optional<CarryMode> wounds) {
  const auto carried = woundsOf(hero, wounds);
  return carried && carried->hp_perc && *carried->hp_perc <= 0;
}

}  // namespace qv::ui
