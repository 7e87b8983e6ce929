#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

// What a battle is made from, and what it gives back: plain records, so that the simulation knows no message.
// The connection and the verification worker turn messages into them and back.
namespace qv::battle {

// An item that a hero wears, with the enhancement experience it holds. Item 0 is an empty slot.
struct WornItem {
  int item_id = 0;
  double exp = 0;
};

// A hero as the server keeps it. Monsters and summoned units are made from one as well.
struct HeroRecord {
  int tid = 0;  // row of the table Unit
  double level = 1;
  int stars = 1;
  double rank = 1;
  std::vector<WornItem> items = {};
  // The level of the skill in each slot, slot 1 first. Without a list the skills have no levels of their own.
  std::optional<std::vector<int>> skill_levels = {};
  bool hired = false;     // lent by another player
  bool awakened = false;  // nothing awakens heroes so far
};

// Health and mana travel in ten-thousandths of their maximum.
constexpr double wholeShare = 10000;

// How a hero enters a fight that it carries its wounds into.
struct CarriedState {
  std::optional<double> hp_perc = {};  // none: full
  std::optional<double> mp_perc = {};  // none: 0
  std::optional<int> custom_data = {};
};

// How a hero leaves a fight.
struct EndState {
  int heroid = 0;
  int hp_perc = 0;
  int mp_perc = 0;
  std::optional<int> custom_data = {};
  bool operator==(const EndState&) const = default;
};

enum class BattleMode { Stage, GuildRaid, Arena, Crusade, Excavation, Replay };

// Whether the wounds of such a fight go on into the next one.
constexpr bool carriesWounds(BattleMode mode) {
  return mode == BattleMode::Crusade || mode == BattleMode::Excavation;
}

// One battle, ready to be fought: `BattleEngine::enter` does the rest. A field that a mode does not name is
// not read in it.
struct BattleSetup {
  BattleMode mode = BattleMode::Stage;
  std::int64_t seed = 1;
  int stage_id = 0;  // the arena always fights on stage -1

  std::vector<HeroRecord> heroes = {};  // five at most
  bool hero_is_bot = false;  // rank and skills follow from the level; a bot casts its ultimates itself
  std::vector<HeroRecord> enemies = {};  // all but Stage and GuildRaid
  bool enemy_is_bot = false;

  // Crusade, Excavation, Replay: carried states, at the places of the records above.
  std::vector<CarriedState> hero_states = {};
  std::vector<CarriedState> enemy_states = {};

  int wave = 1;     // Stage, GuildRaid: the wave to begin with
  int raid_id = 0;  // GuildRaid
  // GuildRaid: the health of the five monster slots in ten-thousandths.
  std::optional<std::vector<double>> hp_info = {};
  int excavate_type_id = 0;   // Excavation
  bool arena_replay = false;  // Replay of an arena fight

  // What the player did, packed as in the exit messages. A replay with a list, be it empty, leaves the
  // ultimates of the own side to it; one without lets the heroes cast by themselves.
  std::optional<std::vector<std::int64_t>> operations = {};

  // Development: heroes fight at the highest rank that their level allows.
  bool enableMaxAttStrategy = false;
};

enum BattleResult { resultVictory = 0, resultDefeat = 1, resultQuit = 2, resultTimeOut = 3 };

// All that the exit message of any mode needs.
struct BattleExit {
  BattleMode mode = BattleMode::Stage;
  int stage_id = 0;
  int result = resultDefeat;
  int stars = 0;                 // of a won battle, hired heroes not yet taken off
  std::vector<int> heroes = {};  // unit ids of the player's team in team order
  int hired_heroes = 0;
  std::vector<std::int64_t> operations = {};

  std::vector<EndState> self_heroes = {}, oppo_heroes = {};
  std::vector<bool> hired = {};  // which of self_heroes are hired
  int type_id = 0;               // Excavation

  int wave = 0;  // GuildRaid, to the end
  std::array<int, 5> hp_info{};
  std::int64_t damage = 0;
  int stage_progress = 0, progress = 0;  // ten-thousandths
};

}  // namespace qv::battle
