#pragma once

#include <optional>
#include <string>
#include <vector>

#include "battle/setup.h"
#include "core/message.h"

namespace qv {

class Player;

// The modes in which heroes carry their wounds from fight to fight.
enum class CarryMode { crusade, excavate };

// What makes a hero a hired one.
struct MercenaryData {
  std::int64_t uid = 0;  // the owner
  std::string name;      // of the owner
  int cost = 0;          // gold to hire; 0 once paid
  std::string sort;  // "cHired" for hire, "bHired" its owner has lent one already, "bLevel" above the team
};

struct RankStep {
  int step = 0;
  int top = 0;
};

// What players call a rank, such as "Green+1".
struct RankName {
  const char* color;  // the key of its text
  std::string step;
};

struct RankColor {
  int red = 255, green = 255, blue = 255;
};

// A hero: the server's record, and what fights and hire add to it. Other players' heroes are Heroes, too.
//
// The record is shared: for an own hero it is the one in the player's record.
class Hero {
 public:
  explicit Hero(Message data) : data(std::move(data)) {}

  // Takes another record.
  void setup(Message record) { data = std::move(record); }

  Message data;

  int tid() const { return data["_tid"].int32(); }
  int level() const { return data["_level"].int32(); }
  int exp() const { return data["_exp"].int32(); }
  int rank() const { return data["_rank"].int32(); }
  int stars() const { return data["_stars"].int32(); }
  int gs() const { return data["_gs"].int32(); }
  // "idle", "hire" or "mining".
  std::string state() const { return data["_state"].text(); }
  void setState(std::string_view state) { data["_state"] = state; }
  // Levels by skill slot, slot 1 first.
  std::vector<std::int64_t> skillLevels() const { return data["_skill_levels"].integers(); }
  void strenHeroSkill(int slot, int n = 1);
  // The name of its kind, as tables and scripts know it.
  std::string getName() const;

  // Equipment; slots count from 1 to 6.

  // The worn item, or 0.
  int getEquipid(int slot) const;
  bool hasEquipment(int slot) const { return getEquipid(slot) > 0; }
  // The enchantment that the worn item holds.
  int getEquipExp(int slot) const;
  void setItem(int slot, int id, int exp);
  // The item that the rank plan names for the slot, or 0.
  int plannedItem(int slot) const;
  // An empty slot waits for the item.
  bool hasPlaceFor(int item) const;
  // Puts on the item that the rank plan names for the slot.
  void equip(int slot);
  void resetgs(int score) { data["_gs"] = score; }
  // What each level adds to the power of a hero with these stars.
  int powerOfLevel() const { return 6 + 2 * stars(); }

  // Growth.

  // Adds experience, levels included, up to the limit that the player's team level sets. `player.heroCache`
  // keeps what it was before.
  void addExp(Player& player, int exp);
  struct LevelExp {
    int level = 0;
    int exp = 0;

    bool operator==(const LevelExp&) const = default;
  };
  // Where that much experience would lead.
  LevelExp getLevelExp(const Player& player, int exp) const;
  void evolve() { data["_stars"] = stars() + 1; }
  // Every slot holds an item, and there is a higher rank. Who put it on before the rank plan changed has done
  // his part.
  bool canUpgrade() const;
  // One rank up: the six items are used up, and the next rank's first items come.
  void upgrade();

  // Wounds carried from fight to fight; none when the hero has not fought in that mode.
  std::optional<battle::CarriedState> crusadeData, excavateData;
  void initExcavate() { excavateData = battle::CarriedState{battle::wholeShare, 0, {}}; }
  const std::optional<battle::CarriedState>& carried(CarryMode mode) const {
    return mode == CarryMode::crusade ? crusadeData : excavateData;
  }
  std::optional<double> hp_perc(CarryMode mode = CarryMode::crusade) const;

  std::optional<MercenaryData> mercenaryData;

  double getAutoAttackRange() const;  // dormant

  // How a rank is shown: frames, the step within its colour, the colour of the name. Ranks outside 1 to 12
  // have no frames and no steps.
  std::string getIconNameFrame() const { return getIconNameFrameByRank(rank()); }
  std::string getIconFrame() const { return getIconFrameByRank(rank()); }            // dormant
  std::optional<RankStep> getHeroStar() const { return getHeroStarByRank(rank()); }  // dormant
  RankColor getHeroNameColor() const { return getHeroNameColorByRank(rank()); }      // dormant
  static std::string getIconFrameByRank(int rank);
  static std::string getIconNameFrameByRank(int rank);
  static std::optional<RankStep> getHeroStarByRank(int rank);
  static RankColor getHeroNameColorByRank(int rank);
  static RankName getRankName(int rank);
};

// A record of a hero that has just joined: level 1, empty slots, rank and stars of its kind.
Message newHeroRecord(int tid);

// Brings the levels, ranks and stars of heroes in a message down to what there can be.
void holdHeroesToLimits(Message message);

// What a hero is worth, by its level, stars, rank, skills and items. The server keeps it in the record.
int powerOf(const Hero& hero);

// What a battle reads of these records.
battle::HeroRecord battleHero(const Hero& hero);
battle::HeroRecord battleHero(const Message& hero);
battle::CarriedState carriedState(const Message& dyna);

}  // namespace qv
