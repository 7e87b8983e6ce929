/*
 * Keeps the client's list of treasures in step with the server's replies and estimates production
 * in between. Everything lives in one Mines object that the player remembers: the records, an
 * estimate for each, and the ids of the treasures found last and under attack. Replies pass
 * through refreshData, which rewrites a record for display and restarts its estimate; fights and
 * garrison changes then edit the listed records in place. Heroes' assignments and wounds are kept
 * elsewhere, so the methods that change a treasure must also free, send or heal the heroes.
 */
#include "player/excavation.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "core/datatable.h"
#include "player/battlerecords.h"
#include "player/excavationrules.h"
#include "player/herostates.h"
#include "player/mercenary.h"

namespace qv::excavation {

namespace {

// From when on the client counts by itself, and what it had counted before the garrison changed.
struct Estimate {
  // May lie in the future, while a treasure is still being prepared; production counts from there.
  std::int64_t timePoint = 0;
  double resGot = 0;
};

struct Mines {
  std::vector<Message> excavate_data;
  // Goes with excavate_data by treasure id: refreshData writes both, and forget erases both.
  std::map<std::int64_t, Estimate> extra_data;
  std::int64_t excavateSearchId = 0, excavateAttackId = 0;
  int excavateSearchTimes = 0;
  std::int64_t excavateLastSearchTime = 0;
  // Without a value an attack gets no end time, and checkTimeout stays false for it.
  std::optional<std::int64_t> attackTimeout;
  std::int64_t last_occupy_excavate = 0;
  std::optional<Message> battleReward;
  // Set by keepWounds when a fight is over, and cleared by the reply to it or by a new list.
  bool awaitsEnd = false;
  std::set<std::int64_t> revengeCheckTag;
};

Mines& mines(Player& player) {
  return player.remembered<Mines>();
}

// The same number serves as _team_id of the player's team in a treasure.
std::int64_t ownId(Player& player) {
  return player.record()["_userid"].integer();
}

auto withId(std::int64_t id) {
  return [id](const Message& treasure) { return treasure["_id"].integer() == id; };
}

bool isMine(const Message& treasure) {
  return treasure["_owner"] == "mine";
}

void forget(Player& player, std::int64_t id) {
  std::erase_if(mines(player).excavate_data, withId(id));
  mines(player).extra_data.erase(id);
}

size_t placeInList(Player& player, auto condition) {
  const std::vector<Message>& list = getData(player);
  const auto found = std::find_if(list.begin(), list.end(), condition);
  return found == list.end() ? 0 : found - list.begin();
}

// The player's own team there. The numbers of wild guards are no players.
std::optional<Message> ownTeam(Player& player, std::int64_t id) {
  // The number of a wild guard could equal the player's own id, so a treasure of monsters is ruled
  // out before teams are compared.
  const auto treasure = getData(player, id);
  if (!treasure || (*treasure)["_owner"] == "monster") return std::nullopt;
  return getTeamData(player, id, ownId(player));
}

// The server names wild guards by their number alone. Who they are stands on their stage.
void nameGuards(Message team) {
  const DataRow* guards = getDataTable("ExcavateWildEnemy")->row(team["_team_id"].integer());
  if (!guards || guards->integers("Stage ID").empty()) return;
  // Must be read before the clearing below, since the wounds that the server sent are passed in
  // here and come back joined to their heroes.
  const std::vector<Guard> heroes =
      getStageEnemyData("down", guards->integers("Stage ID").front(), team["_hero_dynas"].records());
  team.clear("_hero_bases");
  team.clear("_hero_dynas");
  for (const Guard& hero : heroes) {
    team["_hero_bases"].add(hero.base);
    team["_hero_dynas"].add(hero.dyna);
  }
}

// Own treasures are shown as held whatever happens there. One that others have just taken is safe from
// revenge for a while.
void rewriteState(Message treasure) {
  const bool preparing = treasure["_state"] == "prepare";
  if (isMine(treasure)) {
    if (preparing || treasure["_state"] == "battle") treasure["_state"] = "occupy";
  } else if (preparing) {
    treasure["_state"] = "revengeProtect";
  }
}

enum class Place { first, last };

// Puts a record in the place of the one that is known, or at that end of the list.
void refreshData(Player& player, const Message& received, Place place = Place::last) {
  Message treasure = received.copy();
  const std::int64_t id = treasure["_id"].integer();
  // Asked before rewriteState, which replaces "prepare" by the state to show.
  const bool preparing = treasure["_state"] == "prepare";
  // The estimate starts again from 0 with each record, as the record brings its own _res_got. A
  // treasure in preparation starts to produce when that state ends, the others now.
  mines(player).extra_data[id] = {preparing ? treasure["_state_end_ts"].integer() : player.now(), 0};
  rewriteState(treasure);
  if (treasure["_owner"] == "monster") {
    for (const Message& team : treasure["_team"].records()) nameGuards(team);
  }
  std::vector<Message>& list = mines(player).excavate_data;
  const auto known = std::find_if(list.begin(), list.end(), withId(id));
  // A known treasure keeps its place, so the pages of the map don't change order; place matters
  // just for a new one.
  if (known != list.end()) {
    *known = treasure;
  } else {
    list.insert(place == Place::first ? list.begin() : list.end(), treasure);
  }
}

// Called wherever the wounds of a fight stop counting: for a new list, a newly found treasure, a
// battle's end that brings a treasure, and a removed attack.
void healAll(Player& player) {
  clearAllExcavateData(player);
  initAllExcavateData(player);
}

// The player holds the treasure from now on, with the heroes whom the server names.
void occupyExcavate(Player& player, const Message& treasure) {
  const std::int64_t id = treasure["_id"].integer();
  if (mines(player).excavateSearchId == id) mines(player).excavateSearchId = 0;
  // Has to come before the forget below. If the attack id still named this treasure, the record
  // that is stored in the next step would be erased again.
  if (mines(player).excavateAttackId == id) mines(player).excavateAttackId = 0;
  refreshData(player, treasure);
  if (isMine(treasure)) {
    // Reads the team from the list, so refreshData must have stored the record by now.
    if (const auto team = ownTeam(player, id)) sendHeroesMining(player, heroesOf(*team));
    mines(player).last_occupy_excavate = id;
  }
  // Whatever else was under attack is given up.
  forget(player, mines(player).excavateAttackId);
  healAll(player);
}

}  // namespace

std::vector<int> heroesOf(const Message& team) {
  std::vector<int> heroes;
  for (const Message& hero : team["_hero_bases"].records()) heroes.push_back(hero["_tid"].int32());
  return heroes;
}

// The list

const std::vector<Message>& getData(Player& player) {
  return mines(player).excavate_data;
}

// The result still refers to the listed record: beginAttack, checkTimeout and changeGarrison
// change the list through it. Whoever wants a separate one must call copy().
std::optional<Message> getData(Player& player, std::int64_t id) {
  const auto found = std::find_if(getData(player).begin(), getData(player).end(), withId(id));
  if (found == getData(player).end()) return std::nullopt;
  return *found;
}

std::optional<Message> getTeamData(Player& player, std::int64_t id, std::int64_t team) {
  const auto treasure = getData(player, id);
  if (!treasure) return std::nullopt;
  for (const Message& one : (*treasure)["_team"].records()) {
    if (one["_team_id"].integer() == team) return one;
  }
  return std::nullopt;
}

std::shared_ptr<const TreasureProfile> getKind(Player& player, std::int64_t id) {
  const auto treasure = getData(player, id);
  return treasureProfile(treasure ? (*treasure)["_type_id"].int32() : 0);
}

Tag getTagType(Player& player, std::int64_t id) {
  const auto treasure = getData(player, id);
  if (!treasure) return Tag::none;
  // The order of the tests decides. Own treasures come first, whatever the ids say; a found
  // treasure that is being attacked has both ids and counts as attack; what remains was taken from
  // the player.
  if (isMine(*treasure)) return Tag::mine;
  if (id == mines(player).excavateAttackId) return Tag::attack;
  return id == mines(player).excavateSearchId ? Tag::search : Tag::revenge;
}

bool checkSearching(Player& player) {
  // The id alone isn't enough: forget leaves it standing when the record goes, and the record may
  // have become the player's.
  const auto found = getData(player, mines(player).excavateSearchId);
  return found && !isMine(*found);
}

bool checkAttacking(Player& player, std::int64_t id) {
  const std::int64_t attacked = mines(player).excavateAttackId;
  // An attack id whose record is gone blocks nothing, so it needn't be reset when an attack is
  // removed.
  return attacked == id || !getData(player, attacked);
}

bool checkSearchEndsAttack(Player& player) {
  return checkSearching(player) && mines(player).excavateSearchId == mines(player).excavateAttackId;
}

size_t getFightingID(Player& player) {
  return placeInList(player, [](const Message& treasure) { return !isMine(treasure); });
}
size_t getSearchedID(Player& player) {
  return placeInList(player, withId(mines(player).excavateSearchId));
}

// Production

double getProduceSpeed(Player& player, std::int64_t id, std::optional<std::int64_t> team) {
  const auto treasure = getData(player, id);
  if (!treasure) return 0;
  size_t heroes = 0;
  for (const Message& one : (*treasure)["_team"].records()) {
    // Each hero adds the same share. With teams of 5 and 3 heroes, the speed is 8 shares for the
    // whole treasure and 5 for the first team.
    if (!team || one["_team_id"].integer() == *team) heroes += one["_hero_bases"].size();
  }
  return (*treasure)["_produce_speed"].number() / speedParts * static_cast<double>(heroes);
}

double getProduced(Player& player, std::int64_t id, std::optional<std::int64_t> team) {
  const auto treasure = getData(player, id);
  if (!treasure || (team && !getTeamData(player, id, *team))) return 0;
  // Each listed treasure has an estimate from refreshData. For an id without one, the index would
  // create an estimate that starts at time 0, hence the return above.
  const Estimate& estimate = mines(player).extra_data[id];
  // Three parts make the sum: what was set aside when the garrison changed, what the present speed
  // yields since the time point, and what the server had counted in its record.
  double produced =
      estimate.resGot + producedIn(player.now() - estimate.timePoint, getProduceSpeed(player, id, team));
  for (const Message& one : (*treasure)["_team"].records()) {
    if (!team || one["_team_id"].integer() == *team) produced += one["_res_got"].number();
  }
  return std::max(produced, 0.0);
}

std::int64_t untilProduction(Player& player, std::int64_t id) {
  const auto treasure = getData(player, id);
  if (!treasure) return 0;
  return std::max<std::int64_t>(mines(player).extra_data[id].timePoint - player.now(), 0);
}

double getStorage(Player& player, std::int64_t id) {
  const auto treasure = getData(player, id);
  return treasure ? std::max((*treasure)["_storage"].number() - getProduced(player, id), 0.0) : 0;
}

// Searches and limits

int getExcavateSearchTimes(Player& player) {
  // Reading the count also renews it. On the first call after the day has turned it goes back to
  // 0, and the new time keeps later calls that day from clearing it again.
  if (player.dayTurned(mines(player).excavateLastSearchTime)) {
    mines(player).excavateSearchTimes = 0;
    mines(player).excavateLastSearchTime = player.now();
  }
  return mines(player).excavateSearchTimes;
}

int getExcavateSearchCost(Player& player) {
  return searchCost(getExcavateSearchTimes(player));
}

bool checkSearchTimeMax(Player& player) {
  return getExcavateSearchTimes(player) >= getMaxSearchTime();
}

int getMineExcavateAmount(Player& player) {
  return static_cast<int>(std::count_if(getData(player).begin(), getData(player).end(), isMine));
}

bool checkMineExcavateMax(Player& player) {
  return !mayHoldAnother(player, getMineExcavateAmount(player));
}

bool canMineExcavateBeMore(Player& player) {
  return getMineExcavateLimit(player.vipLevel()) != getMineExcavateMaxAmount();
}

// Notices

bool needRevengeCheck(Player& player, std::int64_t id) {
  // The tags outlive the list: initData rebuilds the records but leaves the tags, so a loss that
  // was shown isn't announced again.
  return getTagType(player, id) == Tag::revenge && !mines(player).revengeCheckTag.contains(id);
}
void revengeCheck(Player& player, std::int64_t id) {
  mines(player).revengeCheckTag.insert(id);
}

bool isLastOccupy(Player& player, std::int64_t id) {
  // Asking uses the notice up, so a second call for the same treasure gives false. The id 0 is
  // excluded because it stands for no notice.
  if (id == 0 || id != mines(player).last_occupy_excavate) return false;
  mines(player).last_occupy_excavate = 0;
  return true;
}

std::optional<Message> getBattleReward(Player& player) {
  return std::exchange(mines(player).battleReward, std::nullopt);
}

// Replies

void initData(Player& player, const Message& reply) {
  mines(player).awaitsEnd = false;
  const auto hired = reply.has("_hire") ? std::optional(reply["_hire"].record()) : std::nullopt;
  mercenary::setExcavateMercenary(player, hired);
  // Must precede the next step, or it would wipe the wounds that the reply brings.
  healAll(player);
  for (const Message& hero : reply["_bat_heroes"].records()) setHeroExcavateData(player, hero);
  // Once the list is empty, each record is new and goes to the front: A, B, C from the server
  // become C, B, A.
  mines(player).excavate_data.clear();
  mines(player).extra_data.clear();
  // The server names the oldest first.
  for (const Message& treasure : reply["_excavate"].records()) refreshData(player, treasure, Place::first);
  mines(player).excavateSearchTimes = reply["_search_times"].int32();
  mines(player).excavateLastSearchTime = reply["_last_search_ts"].integer();
  mines(player).excavateSearchId = reply["_searched_id"].integer();
  mines(player).excavateAttackId = reply["_attacking_id"].integer();
  const Field timeout = reply["_cfg"]["_attack_timeout"];
  // A reply without the setting leaves the earlier one in force.
  if (timeout.present()) mines(player).attackTimeout = timeout.integer();
}

void takeSearch(Player& player, const Message& reply) {
  if (reply["_result"] == "failed" || reply["_result"] == "lack_money") return;
  // Paid before the search is counted, since the price depends on the searches made so far: the
  // third of a day costs searchCost(2). Asking for it also resets the count of a past day, so the
  // increment starts from 0 then.
  player.addMoney(-getExcavateSearchCost(player));
  ++mines(player).excavateSearchTimes;
  mines(player).excavateLastSearchTime = player.now();
  // A search without a find has still been paid and counted; the treasure found earlier stays.
  if (!reply.has("_excavate")) return;
  // One that was found before and not won is lost.
  if (checkSearching(player)) forget(player, mines(player).excavateSearchId);
  healAll(player);
  const Message treasure = reply["_excavate"].record();
  mines(player).excavateSearchId = treasure["_id"].integer();
  refreshData(player, treasure);
}

void takeBattleEnd(Player& player, const Message& reply) {
  mines(player).awaitsEnd = false;
  // A reward that nobody fetched must not be shown for this battle.
  mines(player).battleReward.reset();
  if (reply.has("_reward")) {
    mines(player).battleReward = reply["_reward"].record().copy();
    takeReward(player, *mines(player).battleReward);
  }
  // Without a record nothing was won: the attack and the wounds stay as they are.
  if (!reply.has("_excavate")) return;
  occupyExcavate(player, reply["_excavate"].record());
  // The map tells of a treasure that was won without plunder, too.
  if (!mines(player).battleReward) mines(player).battleReward = downmsg("reward");
}

void takeInvitation(Player& player, const Message& treasure) {
  mines(player).excavate_data.clear();
  mines(player).extra_data.clear();
  Message defended = treasure.copy();
  // Set before refreshData, which goes by the owner: a treasure in battle is then shown as held,
  // and getTagType calls it mine.
  defended["_owner"] = "mine";
  refreshData(player, defended);
}

// Attacks

void beginAttack(Player& player, std::int64_t id) {
  mines(player).excavateAttackId = id;
  auto treasure = getData(player, id);
  // Beginning the same attack again doesn't extend its time.
  if (!treasure || (*treasure)["_state"] == "battle") return;
  (*treasure)["_state"] = "battle";
  // An end time left from the earlier state would otherwise be taken for the end of the attack
  // when no timeout is known.
  treasure->clear("_state_end_ts");
  if (mines(player).attackTimeout) (*treasure)["_state_end_ts"] = player.now() + *mines(player).attackTimeout;
}

void removeAttackData(Player& player) {
  if (!getData(player, mines(player).excavateAttackId)) return;
  forget(player, mines(player).excavateAttackId);
  healAll(player);
}

bool checkTimeout(Player& player, std::int64_t id) {
  auto treasure = getData(player, id);
  if (!treasure || (*treasure)["_state"] != "battle" || !treasure->has("_state_end_ts")) return false;
  // The last second still counts: with an end at 1000, the attack fails at 1001. The new state
  // then makes the next call return false.
  if (player.now() <= (*treasure)["_state_end_ts"].integer()) return false;
  (*treasure)["_state"] = "timeout";
  return true;
}

bool awaitsBattleEnd(Player& player) {
  return mines(player).awaitsEnd;
}

void keepWounds(Player& player, std::int64_t id, std::int64_t team, const battle::BattleExit& exit) {
  mines(player).awaitsEnd = true;
  for (size_t i = 0; i < exit.self_heroes.size(); ++i) {
    const battle::EndState& end = exit.self_heroes[i];
    // The list of hired flags may be shorter than that of the heroes; those beyond it count as the
    // player's own.
    const bool hired = i < exit.hired.size() && exit.hired[i];
    const HeroPtr hero = hired ? mercenary::getExcavateMercenary(player) : player.getHero(end.heroid);
    if (hero)
      hero->excavateData = battle::CarriedState{double(end.hp_perc), double(end.mp_perc), end.custom_data};
  }
  auto guards = getTeamData(player, id, team);
  if (!guards) return;
  // The server leaves out the wounds of the unhurt.
  while ((*guards)["_hero_dynas"].size() < (*guards)["_hero_bases"].size()) (*guards)["_hero_dynas"].add();
  std::vector<Message> states = (*guards)["_hero_dynas"].records();
  // States belong to guards by position, so both lists are walked together up to the end of the
  // shorter one.
  for (size_t i = 0; i < std::min(states.size(), exit.oppo_heroes.size()); ++i) {
    const battle::EndState& end = exit.oppo_heroes[i];
    states[i]["_hp_perc"] = end.hp_perc;
    states[i]["_mp_perc"] = end.mp_perc;
    // Cleared first, so that data from an earlier fight doesn't remain when this one ended without
    // any.
    states[i].clear("_custom_data");
    if (end.custom_data) states[i]["_custom_data"] = *end.custom_data;
  }
}

// Garrisons

void changeGarrison(Player& player, std::int64_t id, const std::vector<int>& heroes) {
  auto treasure = getData(player, id);
  if (!treasure) return;
  auto team = ownTeam(player, id);
  if (!team) {
    team = (*treasure)["_team"].add();
    (*team)["_team_id"] = ownId(player);
  }
  // What was dug up until now stays as it is.
  Estimate& estimate = mines(player).extra_data[id];
  // Reckoned while the old heroes still stand in the record, as the speed is counted from them. If
  // 3 heroes dug for 10 minutes and 5 take over, those minutes count with 3.
  estimate.resGot +=
      producedIn(player.now() - estimate.timePoint, getProduceSpeed(player, id, ownId(player)));
  // A time point in the future is kept, or a treasure in preparation would begin to produce at
  // once.
  estimate.timePoint = std::max(estimate.timePoint, player.now());
  // Freed before the new ones are sent: a hero who is in both garrisons would otherwise end up
  // free while he digs.
  qv::releaseHeroes(player, heroesOf(*team));
  sendHeroesMining(player, heroes);
  team->clear("_hero_bases");
  for (int tid : heroes) {
    if (const HeroPtr hero = player.getHero(tid)) (*team)["_hero_bases"].add(hero->data);
  }
}

void releaseHeroes(Player& player, const std::vector<int>& heroes) {
  // Frees the heroes themselves; the loop then takes them out of the records, where they would
  // still add to the speed.
  qv::releaseHeroes(player, heroes);
  for (const Message& treasure : getData(player)) {
    auto team = ownTeam(player, treasure["_id"].integer());
    if (!team) continue;
    // Wounds stand at the places of their heroes.
    const Message before = team->copy();
    const std::vector<Message> wounds = before["_hero_dynas"].records();
    team->clear("_hero_bases");
    team->clear("_hero_dynas");
    size_t place = 0;
    for (const Message& hero : before["_hero_bases"].records()) {
      // Counts the heroes who leave, too. When B goes from A, B, C with wounds a, b, c, C is still
      // at place 2 and keeps c.
      const size_t old = place++;
      if (std::count(heroes.begin(), heroes.end(), hero["_tid"].integer())) continue;
      (*team)["_hero_bases"].add(hero);
      if (old < wounds.size()) (*team)["_hero_dynas"].add(wounds[old]);
    }
  }
}

void removeExcavate(Player& player, std::int64_t id) {
  // The team is read from the record, so this must happen before the record is forgotten.
  if (const auto team = ownTeam(player, id)) qv::releaseHeroes(player, heroesOf(*team));
  // For the treasure under attack the wounds have to be healed as well, which forget alone doesn't
  // do.
  if (id != 0 && id == mines(player).excavateAttackId) return removeAttackData(player);
  forget(player, id);
}

}  // namespace qv::excavation
