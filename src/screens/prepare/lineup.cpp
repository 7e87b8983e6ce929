#include "screens/prepare/lineup.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "player/account.h"
#include "player/stages.h"
#include "tables/parameter.h"
#include "tables/stages.h"

namespace qv::ui {

namespace {

constexpr int crusadeLevel = 20;

std::string stageName(int stage) {
  return stageProfile(stage)->name;
}

}  // namespace

Lineup::Refusal Lineup::check(const HeroPtr& hero) const {
  if (team.size() >= most) return Refusal::full;
  if (placeOf(hero->tid())) return Refusal::sameName;
  if (hero->mercenaryData && hired()) return Refusal::onlyOneHired;
  return Refusal::none;
}

size_t Lineup::placeFor(double range) const {
  if (team.empty() || range > team.back().maxRange) return team.size();
  if (range <= team.front().maxRange) return 0;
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

std::optional<CarryMode> carryMode(PrepareMode mode) {
  if (mode == PrepareMode::crusade) return CarryMode::crusade;
  if (mode == PrepareMode::excavateAttack) return CarryMode::excavate;
  return std::nullopt;
}

std::optional<battle::CarriedState> woundsOf(const Hero& hero, PrepareMode mode) {
  const auto carry = carryMode(mode);
  return carry ? hero.carried(*carry) : std::nullopt;
}

bool isDead(const PrepareInfo& info, const Hero& hero) {
  const auto wounds = woundsOf(hero, info.mode);
  return wounds && wounds->hp_perc && *wounds->hp_perc <= 0;
}

PickAnswer checkCondition(const PrepareInfo& info, const Hero& hero) {
  const auto refuse = [](const char* key, auto... values) {
    return PickAnswer{PickAnswer::Kind::refuse, T(LSTR(key), values...)};
  };
  if (info.mode == PrepareMode::arenaDefend) return {};
  if (isDead(info, hero)) return refuse("BATTLEPREPARE.THIS_HERO_HAS_BEEN_KILLED_CAN_NOT_PARTICIPATE");
  if (hero.mercenaryData) {
    if (hero.mercenaryData->sort == "bHired") {
      return refuse("BATTLEPREPARE.THIS_HERO_HAS_BEEN_KILLED_CAN_NOT_PARTICIPATE");
    }
    if (hero.mercenaryData->sort == "bLevel") return refuse("BATTLEPREPARE.PLEASE_SELECT_BATTLE_HERO");
    return {};
  }
  if (info.mode == PrepareMode::crusade && hero.hp_perc() && hero.level() < crusadeLevel) {
    return refuse("BATTLEPREPARE.LESS_THAN__D_LEVEL_HERO_CAN_NOT_PARTICIPATE", crusadeLevel);
  }
  const bool garrison = info.mode == PrepareMode::excavateChange;
  if (garrison && hero.state() == "hire") {
    return refuse("BATTLEPREPARE.THE_HERO_IS_IN_GARRISON_CAMP_CAN_NOT_PARTICIPATE");
  }
  const auto& holders = info.excavateTeam;
  if (garrison && hero.state() == "mining" &&
      std::find(holders.begin(), holders.end(), hero.tid()) == holders.end()) {
    return {PickAnswer::Kind::askToRecall};
  }
  const int least = parameter::join_excavate_hero_level_limit;
  if ((garrison || info.mode == PrepareMode::excavateAttack) && hero.level() < least) {
    return refuse("BATTLEPREPARE.HERO_LEVEL_IS_INSUFFICIENT_TO_PLAY_", least);
  }
  return {};
}

std::array<std::vector<HeroPtr>, heroLists> heroListsOf(const Player& player, const PrepareInfo& info) {
  const auto heroesOf = [](const readhero::HeroList& list) {
    std::vector<HeroPtr> heroes;
    for (const readhero::HeroEntry& entry : list) heroes.push_back(entry.hero);
    return heroes;
  };
  const readhero::HeroList all = readhero::getAllListWithLimit(player, info.heroLimit);
  const readhero::HeroGroups rows = readhero::classifyByPos(all);
  std::vector<HeroPtr> hired;
  if (info.hireMercenary) hired.push_back(info.hireMercenary);
  return {heroesOf(all), heroesOf(rows[0]), heroesOf(rows[1]), heroesOf(rows[2]), hired};
}

std::vector<HeroPtr> mercenaryList(const std::vector<HeroPtr>& offers, const PrepareInfo& info) {
  std::vector<HeroPtr> heroes;
  for (const HeroPtr& hero : offers) {
    if (readhero::meetsLimit(*hero, info.heroLimit)) heroes.push_back(hero);
  }
  const auto free = [](const HeroPtr& hero) { return hero->mercenaryData->sort == "cHired"; };
  std::stable_sort(heroes.begin(), heroes.end(), [free](const HeroPtr& first, const HeroPtr& second) {
    return free(first) != free(second) ? free(first) : first->level() > second->level();
  });
  return heroes;
}

bool hasMercenaryTab(const Player& player, const PrepareInfo& info) {
  const bool allowed = info.mode != PrepareMode::arenaAttack && info.mode != PrepareMode::arenaDefend &&
                       info.mode != PrepareMode::excavateChange;
  return allowed && getGuildId(player) != 0;
}

std::string listTitle(const PrepareInfo& info, HeroList list, int secondsLeft) {
  switch (info.mode) {
    case PrepareMode::crusade:
      return T(LSTR(list == HeroList::mercenary
                        ? "BATTLEPREPARE.YOU_CAN_CHOOSE_TO_HIRE_A_HERO_DURING_EVERY_EXPEDITION"
                        : "BATTLEPREPARE.LEVEL_20+_HEROES_CAN_PARTICIPATE_IN_THE_EXPEDITION"));
    case PrepareMode::excavateAttack:
      return T(LSTR("BATTLEPREPARE.MORE_THAN_LEVEL_35_HEROES_CAN_PARTICIPATE_IN_THE_TREASURE_CRYPT_BATTLE_"));
    case PrepareMode::excavateChange:
      return T(
          LSTR("BATTLEPREPARE.MORE_THAN_LEVEL_35_HEROES_CAN_MINING_TREASURES_GARRISON_MORE_HEROES_TO_"
               "MINE_MORE_QUICKLY_"));
    case PrepareMode::guildInstance:
      return T(LSTR("battleprepare.1.10.1.003"), secondsLeft);
    default:
      break;
  }
  if (stageType(info.stage_id) != "act") return "";
  const std::string name = stageName(info.stage_id);
  if (name == "ACTSTAGEGROUP.CRASHED_HILL") {
    return T(LSTR("ACTSTAGEGROUP.RECOMMENDED_TO_CHOOSE_A_MAGIC_DAMAGE_HERO"));
  }
  if (name == "ACTSTAGEGROUP.CURSED_CITY") {
    return T(LSTR("ACTSTAGEGROUP.RECOMMENDED_TO_CHOOSE_A_PHYSICAL_DAMAGE_HERO"));
  }
  return name == "BATTLE.VALKYRIE_SHOWDOWN" ? T(LSTR("ACTSTAGEGROUP.MUST_CHOOSE_A_FEMALE_HERO")) : "";
}

}  // namespace qv::ui
