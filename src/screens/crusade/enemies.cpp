/*
 * Reads the enemies of a fight from a server reply, or from this device's preferences when the
 * reply names none. rememberEnemies files them under numbered keys whenever a query brings them,
 * and enemiesOf reads the same keys back once the fight is won. Both sides therefore depend on the
 * same key names and the same five slots to a fight.
 */
#include "screens/crusade/enemies.h"

#include "host/preferences.h"

namespace qv::ui::crusade {

namespace {

constexpr int slots = 5;

std::string keyOf(const char* name, int fight, int slot) {
  // Each fight has five numbers of its own: fight 3, slot 2 gives 2 * 5 + 2 = 12, so the id is
  // under "tbcHero12".
  return name + std::to_string((fight - 1) * slots + slot);
}

int numberOf(const std::string& key) {
  return static_cast<int>(host::preferences().number(key));
}

std::vector<Enemy> fallenEnemies(int fight) {
  std::vector<Enemy> enemies;
  for (int slot = 1; slot <= slots; ++slot) {
    const auto stored = [&](const char* name) { return numberOf(keyOf(name, fight, slot)); };
    // An id of 0 counts as an empty slot and yields no enemy.
    if (const int id = stored("tbcHero")) {
      enemies.push_back({.id = id,
                         .level = stored("tbcHeroLevel"),
                         .stars = stored("tbcHeroStar"),
                         .rank = stored("tbcHeroRank"),
                         .dyna = {.hp_perc = 0}});
    }
  }
  return enemies;
}

}  // namespace

std::vector<Enemy> enemiesOf(int fight, const Message& reply) {
  // A reply without `_oppos` is taken for a beaten fight, whose enemies come back from memory with
  // no health left.
  if (!reply.has("_oppos")) return fallenEnemies(fight);
  std::vector<Enemy> enemies;
  for (const Message& oppo : reply["_oppos"].records()) {
    const auto number = [base = oppo["_base"].record()](FieldName field) { return base[field].int32(); };
    enemies.push_back({.id = number("_tid"),
                       .level = number("_level"),
                       .stars = number("_stars"),
                       .rank = number("_rank"),
                       .dyna = carriedState(oppo["_dyna"].record())});
  }
  return enemies;
}

Opponents opponentsOf(const Message& reply) {
  Opponents opponents{.name = reply["_summary"]["_name"].text(), .isBot = reply["_is_robot"].integer() > 0};
  for (const Message& oppo : reply["_oppos"].records()) {
    // A missing share counts as whole, so an unhurt enemy stays in; one at 0 or below is left out
    // of the battle.
    if (oppo["_dyna"]["_hp_perc"].number(battle::wholeShare) <= 0) continue;
    opponents.heroes.push_back(battleHero(oppo["_base"].record()));
    // Filled in step with `heroes`, so that the same index means the same enemy in both lists.
    opponents.states.push_back(carriedState(oppo["_dyna"].record()));
  }
  return opponents;
}

void rememberEnemies(int fight, const Message& reply) {
  int slot = 0;
  for (const Message& oppo : reply["_oppos"].records()) {
    // Slots count from 1, as in fallenEnemies. A sixth enemy would run into the next fight's keys:
    // slot 6 of fight 1 and slot 1 of fight 2 both give 6.
    if (++slot > slots) return;
    const Message base = oppo["_base"].record();
    if (numberOf(keyOf("tbcHero", fight, slot)) == base["_tid"].integer()) continue;
    const auto remember = [&](const char* name, FieldName field) {
      host::preferences().setNumber(keyOf(name, fight, slot), base[field].integer());
    };
    remember("tbcHero", "_tid");
    remember("tbcHeroLevel", "_level");
    remember("tbcHeroStar", "_stars");
    remember("tbcHeroRank", "_rank");
  }
}

}  // namespace qv::ui::crusade
