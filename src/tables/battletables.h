#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "core/datatable.h"
#include "tables/attributes.h"

// What a battle reads of the data tables, turned into plain structs once. A battle looks rows up while it is
// set up and follows pointers afterwards, so no tick searches by text. All texts and lists here lie in the
// tables; the structs that a battle copies and changes (SkillInfo, BuffInfo) only point at them.
namespace qv {

// One number for each attribute.
struct AttributeValues {
  std::array<double, attributeCount> values{};

  double& operator[](Attribute attribute) { return values[static_cast<size_t>(attribute)]; }
  double operator[](Attribute attribute) const { return values[static_cast<size_t>(attribute)]; }
  void add(const AttributeValues& other) {
    for (size_t i = 0; i < attributeCount; ++i) values[i] += other.values[i];
  }
};

// The attributes in a row, each in the column of its name behind the prefix. A table has columns for those
// that its rows can have; the others are 0, like an empty cell.
AttributeValues attributesOf(const DataRow& row, std::string_view prefix = "");

// What a level adds to STR, INT and AGI, by stars 1 to 5.
using StarGrowth = std::array<std::array<double, 6>, 3>;
StarGrowth growthOf(const DataRow& row);

// --- animation timing ---

// A moment of an action at which a skill strikes or fires. The point is the emission point in animation
// units, seen from the unit's feet, X forward.
struct AttackFrame {
  double X = 0;
  double Y = 0;
  double Time = 0;
};

// One action of a figure. A skill plays those that have attack frames, one after the other, as its phases.
struct Phase {
  std::string action_name;
  double duration = 0;
  std::vector<AttackFrame> event_list;  // earliest first
};

// A figure: its animation file, how large it is drawn, and its actions.
struct PuppetInfo {
  std::string name;
  std::string resource;
  double scale = 1;
  bool scaleXInverse = false;
  std::vector<Phase> actions;

  const Phase* action(std::string_view name) const;
};

// --- buffs ---

// What a buff does to the control of its owner. Some bring others with them, see `battle/buff.h`.
enum class ControlEffect : std::uint8_t {
  frozen,
  stun,
  immoblilize,
  silence,
  disarm,
  disableAI,
  imprisonment,
  untargetable,
  invulnerable,
  uncontrollable,
  enchanted,
  building,
  stable,
  fix,
  unheal,
  noHPR
};

// A set of control effects.
class ControlEffects {
 public:
  constexpr ControlEffects() = default;
  constexpr ControlEffects(std::initializer_list<ControlEffect> effects) {
    for (ControlEffect effect : effects) set(effect);
  }
  constexpr bool has(ControlEffect effect) const { return bits & bit(effect); }
  constexpr void set(ControlEffect effect) { bits |= bit(effect); }
  constexpr void clear(ControlEffects others) { bits &= ~others.bits; }
  constexpr void clear() { bits = 0; }

 private:
  static constexpr std::uint32_t bit(ControlEffect effect) { return 1u << static_cast<unsigned>(effect); }
  std::uint32_t bits = 0;
};

// A part of a buff that grows with an attribute of the unit that lays it.
struct CasterShare {
  Attribute changed;
  Attribute source;
  double factor = 0;
};

enum class ShieldType : std::uint8_t { AD, AP, All };

// A buff as its row describes it. Copies are cheap: a skill or a script that wants another buff changes its
// copy.
struct BuffInfo {
  int id = 0;
  std::string_view name;
  double time = 0;  // seconds; 0 or less lasts until the buff is removed
  AttributeValues attributes;
  std::span<const CasterShare> casterShares;
  std::span<const ControlEffect> controlEffects;  // in the order of the row
  double shieldValue = 0;                         // above 0: the buff is a shield
  ShieldType shieldType = ShieldType::All;
  bool clearOnDeath = false;
  std::optional<Attribute> resistAttribute;
  double levelCheckDice = 0;
  const PuppetInfo* puppet = nullptr;
  std::string_view effect, impactEffect, shader, popupText;
  double effectZorder = 0, impactEffectZorder = 0;

  bool lists(ControlEffect effect) const;
};

// --- skills ---

constexpr int skillGrowths = 4;  // so many numbers of a skill can grow with its level

enum class ActiveType : std::uint8_t { None, Active, Passive, Aura, NegativeAura };
enum class DamageType : std::uint8_t { None, AD, AP, Holy, Heal, Unknown };
enum class TrackType : std::uint8_t { None, Projectile, Chain, Unknown };
enum class AreaOrigin : std::uint8_t { None, Self, Target };
enum class AreaShape : std::uint8_t { Unknown, Rectangle, Circle, HalfCircle, QuarterCircle };
// Who is aimed at. From Random on, the skill picks the best of all candidates.
enum class TargetType : std::uint8_t {
  Unknown,
  Self,
  Target,
  Random,
  Weakest,
  Strongest,
  Nearest,
  Farthest,
  Maxmp,
  Minmp,
  Maxint,
  Minhp
};

// A skill at one level. Every skill of a unit has a copy of its own, which scripts may write; the battle
// reads it through `Skill::info`. Sides are 1 the caster's own, -1 its foes, 0 both.
struct SkillInfo {
  int groupId = 0;
  int slot = 0;
  std::string_view skillName;    // "Axe_ult"
  std::string_view displayName;  // text key
  double priority = 0;
  double cd = 0;
  bool interruptable = false;
  std::span<const std::string> skillTags;

  ActiveType activeType = ActiveType::None;
  bool manual = false;
  std::optional<Attribute> passiveAttr;
  std::span<const std::string> actions;
  double initCd = 0, globalCd = 0, costMp = 0, gainMp = 0;
  double maxRange = 0;  // 0: unlimited
  double minRange = 0;
  TargetType targetType = TargetType::Unknown;
  int targetCamp = 0, affectedCamp = 0;
  bool outsideScreen = false, noSpeeder = false;

  DamageType damageType = DamageType::None;
  std::optional<Attribute> plusAttr;
  double plusRatio = 0, basicNum = 0;
  bool affectMp = false, noDodge = false;
  double critPercent = 0, lfsPercent = 0;
  double knockUp = 0, knockBack = 0, moveForward = 0;
  int buffId = 0;                 // 0: lays no buff
  BuffInfo* buff_info = nullptr;  // the buff with the growth of this skill; none without one

  TrackType trackType = TrackType::None;
  AreaOrigin aoeOrigin = AreaOrigin::None;
  AreaShape aoeShape = AreaShape::Unknown;
  double shapeArg1 = 0, shapeArg2 = 0, xShift = 0;
  double tileDistance = 0, tileXYSpeed = 0, tileZSpeed = 0, tileGravity = 0, tileOTTHeight = 0;
  bool tilePiercing = false, aimTarget = false;
  double chainJumps = 0, chainGap = 0;

  std::string_view launchEffect, pointEffect, impactEffect, chainEffect, tileArt;
  double pointZorder = 0, impactZorder = 0;

  std::array<double, 7> scriptArg{};  // scriptArg[1] to scriptArg[6]
};

// One slot of a unit's skills: when it opens, and what the skill is at any level.
class SkillEntry {
 public:
  int unlock = 0;
  int unlockForMonster = 0;
  ActiveType activeType() const { return base.activeType; }
  int groupId() const { return base.groupId; }
  int slot() const { return base.slot; }

  // Fills in the skill at that level, and its buff when it lays one.
  void getSkillInfo(double level, SkillInfo& info, BuffInfo& buff) const;

 private:
  friend class BattleTables;
  // One growing number: where it stands, what it is at level 1, and what each further level adds.
  struct Growth {
    double& (*skillField)(SkillInfo&) = nullptr;
    double& (*buffField)(BuffInfo&) = nullptr;
    std::optional<Attribute> buffAttribute;
    double first = 0;
    double more = 0;
  };
  SkillInfo base;
  std::optional<BuffInfo> buff;
  std::vector<Growth> growths;
};

// --- units ---

// A stage in the fight of a boss, with a look and skills of its own.
struct PeriodInfo {
  bool endsByHealth = false;
  double hpRatio = 0;  // percent of the maximum at which the next stage begins
  const PuppetInfo* puppet = nullptr;
  int basicSkill = 0;
  std::vector<int> skillList;
  std::string enterAction;
};

// What a rank adds to a unit: for a hero with a record, and for one whose rank is only estimated.
struct RankInfo {
  AttributeValues bonus, estimated;
};

struct UnitInfo {
  int id = 0;
  std::string name;
  bool hero = false;
  const PuppetInfo* puppet = nullptr;
  double collideRadius = 0, walkSpeed = 0, interruptHpRatio = 0, mpGainRate = 0, dpsStatisticsRatio = 1;
  int hpLayers = 0;
  std::string bossPortrait;
  std::string gender, positionType;  // text keys
  bool rage = false, canFly = false;
  std::string script;
  std::optional<Attribute> mainAttrib;
  AttributeValues attributes;
  StarGrowth growth{};
  std::vector<RankInfo> ranks;  // from rank 1
  int basicSkill = 0;
  double basicRange = 0;  // "Max Range" of the basic skill; teams stand in its order
  std::vector<SkillEntry> skills;
  std::vector<PeriodInfo> periods;

  const RankInfo* rank(int rank) const {
    return rank >= 1 && rank <= static_cast<int>(ranks.size()) ? &ranks[rank - 1] : nullptr;
  }
};

// --- stages ---

struct StageInfo {
  int id = 0;
  int waves = 0;
  double mpBonus = 0, mpsRestraint = 0;
};

struct WaveInfo {
  struct Monster {
    int id = 0;  // 0: the slot is empty
    double level = 0;
    int stars = 0;
    double mp = 0, money = 0;
  };
  int wave_id = 0;
  std::array<Monster, 5> monsters;
  int bossPosition = 0;
  double monsterHp = 100, monsterDps = 100, bossHp = 100, bossDps = 100, bossSize = 120;  // percent
  double raidWaveWeight = 0;
};

struct RaidInfo {
  int beginStageId = 0;
  int stagesCount = 0;
};

// A scripted thing on the field, such as a part of a boss.
struct NpcInfo {
  int id = 0;
  const PuppetInfo* puppet = nullptr;
  double x = 0, y = 0;
};

// --- items ---

struct ItemInfo {
  AttributeValues attributes, growth;  // the growth is that of one enhancement level
  double levelRequirement = 0;
  int quality = 0;
};

// How many enhancement levels so much experience pays for, given the price of each; one of 0 is not for sale.
int enhancementLevel(const std::array<double, 5>& prices, double exp);

constexpr int equipSlots = 6;  // of a hero

struct RankPlan {
  RankPlan() = default;
  explicit RankPlan(const DataRow& row);
  std::array<int, equipSlots> items{};
  double levelRequirement = 0;
};

// All of the above, read from the data tables in one go and never changed. Battles share it, on any thread.
class BattleTables {
 public:
  // Reads the present data tables. Throws when one is missing.
  static std::shared_ptr<const BattleTables> read();

  // Each answers nullptr when there is no such row.
  const UnitInfo* unit(int id) const;
  const BuffInfo* buff(int id) const;
  const BuffInfo* buff(std::string_view name) const;
  const StageInfo* stage(int id) const;
  const WaveInfo* wave(int stage, int wave) const;
  const RaidInfo* raid(int id) const;
  const NpcInfo* npc(int id) const;
  const ItemInfo* item(int id) const;
  const RankPlan* rankPlan(int hero, int rank) const;

  // The health factor of heroes in fights between players.
  double arenaHpMult(double level) const;
  // The enhancement level from 0 to 5 that so much enhancement experience gives the item.
  int equipLvFromExp(const ItemInfo& item, double exp) const;
  // The weights of all waves of a guild-raid stage together.
  double getStageTotalPercent(int stage) const;

  // The data tables that all of this was read from; some stand there twice.
  const std::vector<std::shared_ptr<const DataTable>>& dataTables() const { return sources; }

 private:
  struct Reader;

  std::vector<std::shared_ptr<const DataTable>> sources;  // keep the texts alive
  std::map<std::string, PuppetInfo, std::less<>> puppets;
  std::unordered_map<int, UnitInfo> units;
  std::unordered_map<int, BuffInfo> buffs;
  std::unordered_map<std::string_view, int> buffNames;
  std::unordered_map<int, std::vector<CasterShare>> casterShares;
  std::unordered_map<int, std::vector<ControlEffect>> controlEffects;
  std::unordered_map<const DataRow*, std::vector<std::string>> lists;
  std::unordered_map<int, StageInfo> stages;
  std::map<std::pair<int, int>, WaveInfo> waves;
  std::unordered_map<int, RaidInfo> raids;
  std::unordered_map<int, NpcInfo> npcs;
  std::unordered_map<int, ItemInfo> items;
  std::map<std::pair<int, int>, RankPlan> rankPlans;
  std::unordered_map<int, std::array<double, 5>> enhancementPrices;
  std::unordered_map<int, double> arenaHpMults;  // by level
};

// The tables of the package, read at the first use and shared by every battle of the process.
const std::shared_ptr<const BattleTables>& battleTables();

}  // namespace qv
