/*
 * Reads and changes the record of a hero: items by slot, experience and levels, rank, and the
 * power score drawn from them. The methods of Hero write straight into the shared message, so a
 * change shows wherever that record is held. Growth runs through addExp for levels and upgrade for
 * ranks, both guided by data tables. The free functions make new records, cap those in a message,
 * score a hero from scratch, and translate records into what a battle takes.
 */
#include "player/hero.h"

#include <algorithm>

#include "core/datatable.h"
#include "host/protect.h"
#include "player/gamerules.h"
#include "player/player.h"
#include "player/playerlimit.h"
#include "tables/items.h"
#include "tables/parameter.h"
#include "tables/skillgroups.h"

namespace qv {

namespace {

constexpr int highestRank = 12, trainedSkills = 4;

// What the slot holds right after an advance to that rank.
int initialItem(int tid, int rank, int slot) {
  return lookupDataTable("hero_equip", "Init" + std::to_string(slot) + " ID", tid, rank).integer();
}

// The experience that completes the level; 0 when nothing follows.
double levelExp(int level) {
  return lookupDataTable("Levels", "Exp", level).number();
}

// Some know more skills than the four that they can train. These keep step with the least trained one, the
// ultimate left aside, but the last, which waits for an awakening.
void addUntrained(int tid, std::vector<int>& levels) {
  if (levels.size() != trainedSkills) return;
  // Starts at the second entry to leave the ultimate out: levels 50, 20, 30 and 25 give 20 to each
  // added skill.
  const int level = *std::min_element(levels.begin() + 1, levels.end());
  for (int slot = trainedSkills + 1; skillSlot(tid, slot); ++slot) {
    if (lookupDataTable("SkillGroup", "Awake", tid, slot).flag()) return;
    levels.push_back(level);
  }
}

Message emptyHeroEquip(int slot) {
  Message item = downmsg("hero_equip");
  item["_index"] = slot;
  item["_item_id"] = 0;
  item["_exp"] = 0;
  return item;
}

std::optional<Message> itemRecord(const Message& hero, int slot) {
  std::vector<Message> items = hero["_items"].records();
  // Slots count from 1 and the list from 0. A record may hold fewer items than there are slots,
  // and then the caller gets nothing instead of a read past the end.
  if (slot < 1 || slot > static_cast<int>(items.size())) return std::nullopt;
  return items[slot - 1];
}

}  // namespace

std::string Hero::getName() const {
  return lookupDataTable("Unit", "Name", tid()).text();
}

void Hero::strenHeroSkill(int slot, int n) {
  std::vector<std::int64_t> levels = skillLevels();
  if (slot < 1 || slot > static_cast<int>(levels.size())) return;
  levels[slot - 1] += n;
  data["_skill_levels"] = levels;
}

int Hero::getEquipid(int slot) const {
  std::optional<Message> item = itemRecord(data, slot);
  return item ? (*item)["_item_id"].int32() : 0;
}

int Hero::getEquipExp(int slot) const {
  std::optional<Message> item = itemRecord(data, slot);
  return item ? (*item)["_exp"].int32() : 0;
}

void Hero::setItem(int slot, int id, int exp) {
  // Fills the list up to the slot with empty items, so that each one sits at the place of its
  // number. The slot has to be 1 or more.
  while (static_cast<int>(data["_items"].size()) < slot) {
    data["_items"].add(emptyHeroEquip(static_cast<int>(data["_items"].size()) + 1));
  }
  Message item = *itemRecord(data, slot);
  // This writes through `item` into the hero's own record, so nothing has to be put back.
  item["_item_id"] = id;
  item["_exp"] = exp;
}

int Hero::plannedItem(int slot) const {
  auto plan = rankPlan(tid(), rank());
  return plan && slot >= 1 && slot <= equipSlots ? plan->items[slot - 1] : 0;
}

bool Hero::hasPlaceFor(int item) const {
  for (int slot = 1; slot <= equipSlots; ++slot) {
    // plannedItem gives 0 for a slot without a plan, so without the first test an item of 0 would
    // match there.
    if (item > 0 && plannedItem(slot) == item && !hasEquipment(slot)) return true;
  }
  return false;
}

void Hero::equip(int slot) {
  setItem(slot, plannedItem(slot), getEquipExp(slot));
}

void Hero::addExp(Player& player, int exp) {
  HeroExpNote& note = player.heroCache[tid()];
  note = {this->exp(), level(), exp};
  int total = this->exp() + exp;
  int limit = playerlimit::heroLevelLimit(player);
  // `total` is the experience within the present level, not over a lifetime. With 90 held, 30
  // gained and 100 needed, the hero goes up and keeps 20. A need of 0 means that no level follows,
  // and ends the loop.
  for (double needed = levelExp(level()); needed > 0 && needed <= total; needed = levelExp(level())) {
    if (level() >= limit) {
      // At the limit the surplus is lost and the level stays filled: 90 + 30 against a need of 100
      // leaves 100, and the gain in the note falls from 30 to 10.
      note.expIncrement -= total - static_cast<int>(needed);
      total = static_cast<int>(needed);
      break;
    }
    total -= static_cast<int>(needed);
    data["_level"] = level() + 1;
    // Raises the score by the same amount that powerOf counts for a level, 12 for a hero with 3
    // stars.
    resetgs(gs() + powerOfLevel());
    if (player.announce) player.announce("heroLevelup", {tid()});
  }
  data["_exp"] = total;
}

Hero::LevelExp Hero::getLevelExp(const Player& player, int exp) const {
  int limit = playerlimit::heroLevelLimit(player);
  LevelExp reached{level(), this->exp() + exp};
  // Goes through the same steps as addExp without writing anything. From level 10 with 290 in all
  // and needs of 100, 150 and 200, it arrives at level 12 with 40, if the limit lets it.
  while (true) {
    if (!getDataTable("Levels")->row(reached.level)) return {level(), this->exp()};
    int needed = static_cast<int>(levelExp(reached.level));
    if (needed == 0 || reached.exp < needed) return reached;
    if (reached.level >= limit) return {reached.level, needed};
    reached.exp -= needed;
    ++reached.level;
  }
}

bool Hero::canUpgrade() const {
  if (rank() >= highestRank) return false;
  for (int slot = 1; slot <= equipSlots; ++slot) {
    if (!hasEquipment(slot)) return false;
  }
  return true;
}

void Hero::upgrade() {
  if (!canUpgrade()) host::reportFailure("YOU SHALL NOT UPGRADE.");
  data["_rank"] = rank() + 1;
  // The rank has been raised by now, so initialItem reads the row of the new rank. Enchantments
  // start over at 0.
  for (int slot = 1; slot <= equipSlots; ++slot) setItem(slot, initialItem(tid(), rank(), slot), 0);
}

std::optional<double> Hero::hp_perc(CarryMode mode) const {
  const std::optional<battle::CarriedState>& state = carried(mode);
  if (!state) return std::nullopt;
  return state->hp_perc.value_or(battle::wholeShare);
}

double Hero::getAutoAttackRange() const {
  int skill = lookupDataTable("Unit", "Basic Skill", tid()).integer();
  return lookupDataTable("Skill", "Max Range", skill, 0).number();
}

// Ranks

std::string Hero::getIconFrameByRank(int rank) {
  if (rank < 1 || rank > highestRank) return "";
  return "UI/alpha/HVGA/hero_icon_frame_" + std::to_string(rank) + ".png";
}

std::string Hero::getIconNameFrameByRank(int rank) {
  if (rank < 1 || rank > highestRank) return "";
  return "UI/alpha/HVGA/herodetail_name_frame_" + std::to_string(rank) + ".png";
}

std::optional<RankStep> Hero::getHeroStarByRank(int rank) {
  // One entry for each rank, starting with rank 1. Rank 5 is {1, 2}: one step up in a colour whose
  // highest step is 2.
  static constexpr std::array<RankStep, highestRank> steps = {
      {{0, 0}, {0, 1}, {1, 1}, {0, 2}, {1, 2}, {2, 2}, {0, 4}, {1, 4}, {2, 4}, {3, 4}, {4, 4}, {0, 0}}};
  if (rank < 1 || rank > highestRank) return std::nullopt;
  return steps[rank - 1];
}

RankColor Hero::getHeroNameColorByRank(int rank) {
  if (rank < 1 || rank > highestRank) return {};
  if (rank == 1) return {254, 251, 241};
  if (rank <= 3) return {248, 255, 62};
  if (rank <= 6) return {96, 172, 243};
  if (rank <= 11) return {255, 128, 255};
  return {255, 152, 72};
}

RankName Hero::getRankName(int rank) {
  const int step = getHeroStarByRank(rank).value_or(RankStep()).step;
  // Rank 5 gives the blue key and "+1", rank 4 the blue key alone. Rank 12 shares the purple key,
  // though its name colour is its own.
  return {rank <= 1   ? "RANKPANEL.WHITE"
          : rank <= 3 ? "RANKPANEL.GREEN"
          : rank <= 6 ? "RANKPANEL.BLUE"
                      : "RANKPANEL.PURPLE",
          step > 0 ? "+" + std::to_string(step) : ""};
}

// Records

Message newHeroRecord(int tid) {
  Message hero = downmsg("hero");
  hero["_tid"] = tid;
  hero["_level"] = 1;
  hero["_exp"] = 0;
  hero["_rank"] = lookupDataTable("Unit", "Initial Rank", tid).integer(1);
  hero["_stars"] = lookupDataTable("Unit", "Initial Stars", tid).integer(1);
  hero["_gs"] = 5;
  for (int slot = 1; slot <= trainedSkills; ++slot) {
    hero["_skill_levels"].add(lookupDataTable("SkillGroup", "Init Level", tid, slot).integer());
  }
  for (int slot = 1; slot <= equipSlots; ++slot) hero["_items"].add(emptyHeroEquip(slot));
  hero["_state"] = "idle";
  return hero;
}

void holdHeroesToLimits(Message message) {
  message.eachRecord([](Message& record) {
    // Some monsters, and developers' heroes, are further than a player can come.
    constexpr int highestLevel = 1000;
    if (record.type() != "hero" && record.type() != "hero_summary") return;
    const auto hold = [&](FieldName field, int most) {
      // An absent field stays absent instead of being written as 0, and a negative number becomes
      // 0.
      if (record.has(field)) record[field] = std::clamp(record[field].int32(), 0, most);
    };
    hold("_level", highestLevel);
    hold("_rank", highestRank);
    hold("_stars", parameter::hero_max_star);
  });
}

int powerOf(const Hero& hero) {
  // Level 10, 2 stars and rank 3 give 5 + 9 * 10 + 2 * 20 = 135 before items and skills.
  double power = 5 + (hero.level() - 1) * hero.powerOfLevel() + (hero.rank() - 1) * 20;
  // A rank keeps what the items gave that were used up for it.
  for (int rank = 1; rank < hero.rank(); ++rank) {
    auto plan = rankPlan(hero.tid(), rank);
    for (int slot = 0; plan && slot < equipSlots; ++slot) {
      if (auto item = itemProfile(plan->items[slot])) power += item->score;
    }
  }
  const std::vector<std::int64_t> skills = hero.skillLevels();
  for (size_t slot = 1; slot <= skills.size(); ++slot) {
    auto skill = skillSlot(hero.tid(), static_cast<int>(slot));
    const std::int64_t first = skill ? skill->initLevel : 1;
    power += 4 * static_cast<double>(std::max<std::int64_t>(skills[slot - 1] - first, 0));
  }
  for (int slot = 1; slot <= equipSlots; ++slot) {
    auto item = itemProfile(hero.getEquipid(slot));
    if (item) power += item->score + item->gainedScore * equipLvFromExp(item->id, hero.getEquipExp(slot));
  }
  return static_cast<int>(power);
}

battle::HeroRecord battleHero(const Message& hero) {
  battle::HeroRecord record;
  record.tid = hero["_tid"].int32();
  record.level = hero["_level"].number(1);
  record.stars = hero["_stars"].int32(1);
  record.rank = hero["_rank"].number(1);
  for (const Message& item : hero["_items"].records()) {
    record.items.push_back({item["_item_id"].int32(), item["_exp"].number()});
  }
  if (hero.has("_skill_levels")) {
    std::vector<std::int64_t> levels = hero["_skill_levels"].integers();
    // emplace returns the new list, which addUntrained then extends in place. Without the field in
    // the record the list stays unset.
    addUntrained(record.tid, record.skill_levels.emplace(levels.begin(), levels.end()));
  }
  return record;
}

battle::HeroRecord battleHero(const Hero& hero) {
  battle::HeroRecord record = battleHero(hero.data);
  record.hired = hero.mercenaryData.has_value();
  return record;
}

battle::CarriedState carriedState(const Message& dyna) {
  // Missing fields stay unset, so that a share nobody sent can be told from a share of 0.
  battle::CarriedState state;
  if (dyna.has("_hp_perc")) state.hp_perc = dyna["_hp_perc"].number();
  if (dyna.has("_mp_perc")) state.mp_perc = dyna["_mp_perc"].number();
  if (dyna.has("_custom_data")) state.custom_data = dyna["_custom_data"].int32();
  return state;
}

}  // namespace qv
