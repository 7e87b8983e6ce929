/*
 * Gathers skill upgrades in `open`, moves them to `sent` when they are requested, and settles each
 * order when its request ends. The caller takes the gold from the player at the tap; `spentAhead`
 * counts it until the order is booked or given back. Levels and points are read as the player's
 * stored values corrected by all orders in both places.
 */
#include "screens/heroes/skillbatch.h"

#include "core/packing.h"
#include "host/log.h"
#include "net/request.h"
#include "player/dailycounts.h"
#include "player/record.h"
#include "tables/skillgroups.h"

namespace qv::ui {

SkillBatch& skillBatch() {
  return player.remembered<SkillBatch>();
}

bool SkillBatch::doSkillLvup(int hero, int slot, int gold) {
  // The gold of this tap is in no order yet, so it is returned by itself before the gathered gold.
  // With 300 gathered and a tap of 100, the player gets back 400.
  if (open.points > 0 && open.hero != hero) {
    host::KorvaxLog("!-- Skill Lv UP : change hero but not init the order .");
    player.addMoney(gold);
    initSkilllvupData();
    return false;
  }
  open.hero = hero;
  ++open.upgrades[slot];
  ++open.points;
  open.gold += gold;
  player.spentAhead += gold;
  return true;
}

bool SkillBatch::sendSkillLvup(std::function<void(bool success)> callback) {
  if (open.points == 0) return false;
  Message message = upmsg("skill_levelup");
  message["_heroid"] = open.hero;
  // Taps on one skill travel as one number: three on slot 2 make a single entry with count 3.
  for (auto [slot, count] : open.upgrades) message["_order"].add(makebits(11, count, 4, slot));
  // The message must be complete by now, since this empties `open` for the next taps. The list
  // keeps the iterator valid while other orders come and go.
  auto order = sent.insert(sent.end(), std::exchange(open, {}));
  // Each of the two ends below is the only one to come. The first comes to nobody when somebody else has
  // signed in meanwhile.
  send(std::move(message), "skill_levelup",
       {.owner = lifetime,
        .apply = lifetime.guard([this, order, callback](const Reply& reply) {
          // Copied because both `book` and `takeBack` erase the order.
          const int points = order->points;
          if (reply.success) {
            book(order, reply.record["_gs"].int32());
          } else {
            takeBack(order);
          }
          if (callback) callback(reply.success);
          if (reply.success) record.refreshCommonRecord("skillUpgradeSuccess", points);
        }),
        .ended = [this, order, callback](bool answered) {
          if (answered) return;
          takeBack(order);
          if (callback) callback(false);
        }});
  return true;
}

void SkillBatch::book(Orders::iterator order, int gs) {
  // The gold stays spent; it merely stops counting as spent ahead.
  player.spentAhead -= order->gold;
  addSkillPoint(player, -order->points);
  if (HeroPtr hero = player.getHero(order->hero)) {
    for (auto [slot, count] : order->upgrades) hero->strenHeroSkill(slot, count);
    hero->resetgs(gs);
  }
  // Erased last, as the order is read until here. From now on the hero's stored levels carry the
  // upgrades that the order added.
  sent.erase(order);
}

void SkillBatch::takeBack(Orders::iterator order) {
  giveBack(order->gold);
  sent.erase(order);
}

void SkillBatch::giveBack(int gold) {
  player.spentAhead -= gold;
  if (gold > 0) player.addMoney(gold);
}

void SkillBatch::initSkilllvupData() {
  giveBack(open.gold);
  open = {};
}

// With 10 points stored, 2 gathered and 3 sent, 5 are left.
int SkillBatch::getCacheSkillPoint() const {
  int points = getSkillLvupChance(player).points - open.points;
  for (const Order& order : sent) points -= order.points;
  return points;
}

int SkillBatch::getCacheSkillLevel(const Hero& hero, int slot) const {
  const std::vector<std::int64_t> levels = hero.skillLevels();
  // Slots count from 1; one that the hero does not have starts from level 0.
  int level = slot >= 1 && slot <= static_cast<int>(levels.size()) ? static_cast<int>(levels[slot - 1]) : 0;
  const auto add = [&](const Order& order) {
    // Another player's hero may be of the same kind.
    if (order.hero != hero.tid() || player.getHero(order.hero).get() != &hero) return;
    if (auto found = order.upgrades.find(slot); found != order.upgrades.end()) level += found->second;
  };
  add(open);
  for (const Order& order : sent) add(order);
  return level;
}

int SkillBatch::getCacheSkillLevelDisplay(const Hero& hero, int slot) const {
  auto skill = skillSlot(hero.tid(), slot);
  // The starting level reads as 1: a skill that begins at 21 and stands at 25 is shown as 5.
  // Without a skill entry the level is shown unchanged.
  return getCacheSkillLevel(hero, slot) - (skill ? skill->initLevel : 1) + 1;
}

}  // namespace qv::ui
