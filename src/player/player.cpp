/*
 * Books gains and losses straight into the server's record and keeps lookups beside it: item
 * counts, their order and hero objects. setup rebuilds the item lookups from a new record;
 * afterwards an item change goes to them first and then through writeItem into the record. Level
 * and vitality are read from the record itself, and checkLevelMax and refreshVitalityTime hold
 * them to their rules around a change. Events go out after the record has changed, and are skipped
 * where `announce` is empty.
 */
#include "player/player.h"

#include <algorithm>
#include <cmath>

#include "core/datatable.h"
#include "core/packing.h"
#include "core/time.h"
#include "event/event.h"
#include "host/log.h"
#include "player/playerlimit.h"
#include "player/stages.h"
#include "tables/items.h"
#include "tables/parameter.h"
#include "tables/vip.h"

namespace qv {

using namespace parameter;

Player::Player()
    : clock(getServerTime), announce([](std::string_view event, std::vector<Value> values) {
        FireEvent(event, std::move(values));
      }) {}

Message& Player::record() {
  // Made on first use, by reads too, since the const overload comes through here.
  if (!user) user = downmsg("user");
  return *user;
}

void Player::setup(Message newUser) {
  initialized = true;
  user = std::move(newUser);
  // A record with 1000 gold and 300 spent ahead leaves 700; without this the spent gold would come
  // back.
  if (spentAhead > 0) record()["_money"] = std::max<std::int64_t>(money() - spentAhead, 0);
  counts.clear();
  order.clear();
  for (std::int64_t word : record()["_items"].integers()) {
    ItemAmount item = analyzeItem(word);
    // Tested before the next line creates the key, or no id would enter `order`. A repeated id
    // keeps its first place and takes the last amount.
    if (!counts.contains(item.id)) order.push_back(item.id);
    counts[item.id] = item.amount;
  }
  for (const Message& hero : record()["_heroes"].records()) {
    HeroPtr& object = heroes[hero["_tid"].int32()];
    if (object) {
      object->setup(hero);
    } else {
      object = std::make_shared<Hero>(hero);
    }
  }
  // Own heroes that the record has no longer are gone; hired ones were never in it.
  std::erase_if(heroes,
                [this](const auto& entry) { return !entry.second->mercenaryData && !ownHero(entry.first); });
  loadStageStars(*this);
}

bool Player::dayTurned(std::int64_t since) const {
  return checkTwoDateod(since, now());
}

bool Player::dayTurnedMeanwhile(std::int64_t asked) const {
  constexpr std::int64_t clockLag = 2;  // by which the server's clock may be ahead of what the client knows of it
  // The second test looks ahead: one second before the turn, now and now + 2 lie on different
  // days.
  return dayTurned(asked) || dayTurned(now() + clockLag);
}

// Money

void Player::addMoney(std::int64_t n, bool silent) {
  record()["_money"] = std::max<std::int64_t>(money() + n, 0);
  // Set before the event, so that listeners already see it; the next call without `silent` clears
  // it.
  addMoneySilent = silent;
  if (announce) announce("PlayerMoneyChange", {money()});
}

std::int64_t Player::getPoint(std::string_view type) const {
  for (const Message& point : record()["_points"].records()) {
    if (point["_type"] == type) return point["_value"].integer();
  }
  return 0;
}

void Player::addPoint(std::string_view type, std::int64_t amount) {
  if (type == "gold") return addMoney(amount);
  if (type == "diamond") return addrmb(amount);
  if (type != "crusadepoint" && type != "arenapoint" && type != "guildpoint") {
    host::KorvaxLog("Invalid coin type : " + std::string(type));
  }
  for (Message point : record()["_points"].records()) {
    if (point["_type"] == type) point["_value"] = point["_value"].integer() + amount;
  }
}

// VIP

VipLevel Player::getvip() const {
  return getVipLevel(record()["_recharge_sum"].number());
}

void Player::setRechargeSum(std::int64_t sum) {
  // Read first, as the new sum changes what vipLevel() returns; the event carries this old level.
  int before = vipLevel();
  record()["_recharge_sum"] = sum;
  if (vipLevel() > before && announce) announce("vipLevelup", {before});
}

// Team level

bool Player::checkLevelMax() {
  if (record()["_level"].integer() < team_level_max) return false;
  // Level before experience: getMaxExp looks up the row of the level just set.
  record()["_level"] = team_level_max;
  record()["_exp"] = static_cast<int>(getMaxExp());
  return true;
}

int Player::getLevel() {
  checkLevelMax();
  return record()["_level"].int32();
}

int Player::getLevel() const {
  // Cannot correct the record as the other overload does, so it caps the result only.
  return static_cast<int>(std::min<std::int64_t>(record()["_level"].integer(), team_level_max));
}

int Player::getExp() {
  checkLevelMax();
  return record()["_exp"].int32();
}

double Player::getMaxExp() const {
  return std::floor(lookupDataTable("PlayerLevel", "Exp", record()["_level"].integer()).number());
}

void Player::addExp(int exp, std::string_view source) {
  if (checkLevelMax()) {
    teamAlreadyMaxLevel = true;
    return;
  }
  record()["_exp"] = record()["_exp"].integer() + exp;
  // With 90 held, 60 gained and 100 needed, 150 - 100 leaves 50 for the next level, whose own need
  // is then looked up. A need of 0 ends the loop, since subtracting it would not bring the
  // experience down.
  for (int needed = static_cast<int>(getMaxExp()); needed > 0 && record()["_exp"].integer() >= needed;
       needed = static_cast<int>(getMaxExp())) {
    record()["_exp"] = record()["_exp"].integer() - needed;
    levelup(source);
    // At the cap the remainder is gone: checkLevelMax has overwritten it.
    if (checkLevelMax()) return;
  }
}

void Player::levelup(std::string_view source) {
  if (checkLevelMax()) return;
  std::int64_t level = record()["_level"].integer();
  addVitality(lookupDataTable("PlayerLevel", "Vitality Reward", level).integer());
  record()["_level"] = level + 1;
  if (!announce) return;
  announce("happenPlayerLevelup", {});
  // After a battle the screen that follows the result tells of it.
  if (source != "battle") announce("playerLevelup", {});
}

// Vitality

bool Player::checkVitalityLimit() const {
  return getVitality() >= playerlimit::maxVitality(*this);
}

void Player::refreshVitalityTime(bool regen) {
  Field last = record()["_vitality"]["_lastchange"];
  // Moves on by exactly one gap instead of to now, so that a part of a gap already waited is kept.
  if (regen) last = last.integer() + sync_vitality_gap;
  // While the store is full the time is brought up to now, so that no points pile up for later.
  if (checkVitalityLimit()) last = now();
}

void Player::addVitality(int n, bool regen) {
  // Has to come before the change: spending from a full store must start its wait now, not at an
  // old time.
  refreshVitalityTime(false);
  int current = getVitality();
  if (!regen || !checkVitalityLimit()) current += n;
  if (current < 0) {
    host::KorvaxLog("vitality less than zero . it's a bug!");
    current = 0;
  }
  record()["_vitality"]["_current"] = current;
  refreshVitalityTime(regen);
}

void Player::refreshVitality() {
  Field last = record()["_vitality"]["_lastchange"];
  // With a gap of 360 and 800 seconds gone, two points are due; each moves the time by 360, and 80
  // seconds count toward the third.
  std::int64_t due = (now() - last.integer()) / sync_vitality_gap;
  // The clock was ahead, and is right again.
  if (due < 0) last = now();
  // A full store takes nothing more, however long it lay.
  for (; due > 0 && !checkVitalityLimit(); --due) {
    addVitality(1, true);
    markChanged();
  }
  if (checkVitalityLimit()) refreshVitalityTime(false);
}

std::int64_t Player::getVitalityNextUpdate() const {
  return sync_vitality_gap - (now() - record()["_vitality"]["_lastchange"].integer());
}

// Items

int Player::getEquipAmount(int id) const {
  auto found = counts.find(id);
  return found == counts.end() ? 0 : found->second;
}

// Brings the id's word in the record in step with its count: rewritten, put first, or taken out.
void Player::writeItem(int id) {
  std::vector<std::int64_t> words = record()["_items"].integers();
  auto word =
      std::find_if(words.begin(), words.end(), [&](std::int64_t word) { return analyzeItem(word).id == id; });
  int amount = getEquipAmount(id);
  if (amount == 0) {
    if (word != words.end()) words.erase(word);
  } else if (word != words.end()) {
    *word = packItem(id, amount);
  } else {
    words.insert(words.begin(), packItem(id, amount));
  }
  record()["_items"] = words;
}

void Player::addEquip(int id, int n) {
  if (n <= 0) return;
  int& count = counts[id];
  // With 95 held, 10 gained and a maximum of 99, 6 are lost and 4 are added.
  const int lost = std::max(count + n - max_item_amount, 0);
  count += n - lost;
  // Only a newly owned id goes to the front; more of a known one leaves its place, just as
  // writeItem rewrites its word where it stands.
  if (std::find(order.begin(), order.end(), id) == order.end()) order.insert(order.begin(), id);
  writeItem(id);
  if (!announce) return;
  auto item = itemProfile(id);
  host::KorvaxLog("Got equip: " + std::to_string(id) + " (" + (item ? item->name : "") + ")" +
                  (n > 1 ? " * " + std::to_string(n) : ""));
  if (lost > 0) announce("itemsLost", {id, lost});
}

bool Player::consumeEquip(int id, int n) {
  int count = getEquipAmount(id);
  // A request for 0 passes, even for an id that is not held.
  if (n < 0 || n > count) {
    host::KorvaxLog("Not Enough equip to consume! Input:" + std::to_string(id) + " " + std::to_string(n));
    return false;
  }
  if (count == n) {
    counts.erase(id);
    std::erase(order, id);
  } else {
    counts[id] = count - n;
  }
  writeItem(id);
  return true;
}

void Player::addGood(int id, int amount) {
  std::string_view kind = itemType(id);
  if (kind == "hero") addHero(id);
  if (kind == "equip") addEquip(id, amount);
}

void Player::addRewards(const std::vector<Message>& rewards) {
  for (const Message& reward : rewards) {
    const std::string& type = reward["_type"].text();
    const int id = reward["_id"].int32();
    const int amount = reward["_amount"].int32();
    if (type == "money") addMoney(amount);
    if (type == "rmb") addrmb(amount);
    if (type == "item") addEquip(id, amount);
    if (type == "hero") addHero(id);
  }
}

// Heroes

HeroPtr Player::getHero(int tid) const {
  auto found = heroes.find(tid);
  return found == heroes.end() ? nullptr : found->second;
}

std::vector<HeroPtr> Player::ownHeroes() const {
  std::vector<HeroPtr> own;
  std::set<int> listed;
  for (const Message& hero : record()["_heroes"].records()) listed.insert(hero["_tid"].int32());
  // The map may also hold heroes with mercenaryData, which setup keeps though the record lacks
  // them.
  for (const auto& [tid, hero] : heroes) {
    if (listed.contains(tid)) own.push_back(hero);
  }
  return own;
}

// The hero's record inside that of the player.
std::optional<Message> Player::ownHero(int tid) const {
  for (const Message& hero : record()["_heroes"].records()) {
    if (hero["_tid"].integer() == tid) return hero;
  }
  return std::nullopt;
}

void Player::addHero(int tid) {
  if (ownHero(tid)) {
    host::KorvaxLog("Got duplicated hero: " + getHero(tid)->getName());
    return;
  }
  resetHero(newHeroRecord(tid));
  if (announce) host::KorvaxLog("Got hero: " + getHero(tid)->getName());
}

void Player::resetHero(const Message& hero) {
  int tid = hero["_tid"].int32();
  if (tid == 0) return;
  std::optional<Message> own = ownHero(tid);
  if (!own) own = record()["_heroes"].add();
  own->assign(hero);
  // An object that exists is set up again instead of replaced, so pointers held elsewhere go on
  // showing the current hero.
  HeroPtr& object = heroes[tid];
  if (object) {
    object->setup(*own);
  } else {
    object = std::make_shared<Hero>(*own);
  }
}

}  // namespace qv
