// How a unit is made from its record, and what its attributes come to.
#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "battle/engine.h"
#include "tables/parameter.h"

namespace qv::battle {

namespace {

// The cap that setRank puts on a unit's rank, however high its level or record would take it.
constexpr int highestTableRank = 12;

// Runs in the constructor's initializer list to bind the `info` reference, so a record with an
// unknown tid throws before any later member reads the table row.
const UnitInfo& requireUnit(const BattleEngine& engine, int id) {
  const UnitInfo* info = engine.tables->unit(id);
  if (!info) throw std::runtime_error("no unit " + std::to_string(id));
  return *info;
}

// What the three main attributes give to the others.
void convert(AttributeValues& values) {
  using enum Attribute;
  // The lines only read STR, INT and AGI and only add to the others, so their order is free, but a
  // second run on the same values would count everything twice. 100 STR give 1800 HP and 15 ARM.
  // That is why rebuild starts from own_attribs, which stay unconverted.
  values[HP] += 18 * values[STR];
  values[ARM] += 0.15 * values[STR];
  values[AP] += 2.4 * values[INT];
  values[MR] += 0.1 * values[INT];
  values[AD] += 0.4 * values[AGI];
  values[CRIT] += 0.4 * values[AGI];
  values[ARM] += 0.08 * values[AGI];
}

}  // namespace

// Starts every operation at the unit's own base method, except handleUnitDieEvent, which does
// nothing until it is replaced. castSkill keeps a reference to the unit, so the operations must
// not outlive it.
UnitOperations::UnitOperations(Unit& unit)
    : update(own<&Unit::baseUpdate>(unit)),
      onActionFinished(own<&Unit::baseOnActionFinished>(unit)),
      castSkill([&unit](Skill& skill, Unit* target) { unit.baseCastSkill(skill, target); }),
      castManualSkill(own<&Unit::baseCastManualSkill>(unit)),
      reset(own<&Unit::baseReset>(unit)),
      takeDamage(own<&Unit::baseTakeDamage>(unit)),
      getLostHPAfterImmunity(own<&Unit::baseGetLostHPAfterImmunity>(unit)),
      die(own<&Unit::baseDie>(unit)),
      handleUnitDieEvent([](Unit&, Unit*) {}) {}

UnitOperations& Unit::operations() {
  if (!replaced) replaced = std::make_unique<UnitOperations>(*this);
  return *replaced;
}

// The order of the calls in the body matters. setRank comes first because the attributes and the
// skill unlocks read the rank. initSkill adds passive bonuses to own_attribs, so it follows
// computeOwnAttributes and precedes rebuild, which turns them into attribs. Only then is there a
// maximum from which initHpMpInfo can take its shares.
Unit::Unit(BattleEngine& engine, const HeroRecord& proto, int camp, const UnitConfig& config,
           const CarriedState* dyna)
    : Entity(engine),
      foecamp(-camp),
      ai(*this),
      config(config),
      proto(proto),
      info(requireUnit(engine, proto.tid)),
      name(info.name),
      tid(proto.tid),
      level(proto.level),
      stars(proto.stars),
      money(config.money) {
  this->camp = camp;
  radius = info.collideRadius * config.size_mod;
  puppet_stack.push_back(info.puppet);
  if (dyna) {
    dynaData = *dyna;
    custom_data = dyna->custom_data;
  }
  setRank();
  computeOwnAttributes();
  initSkill();
  rebuild();
  // With false the values stay provisional: a later call may set them again, until one passes
  // true.
  initHpMpInfo(false);
}

Unit::~Unit() = default;

void Unit::setRank() {
  if (config.estimate_rank) {
    // Ten levels make one estimated rank, and rank_ratio is how far the unit has come towards the
    // next. Level 25 gives rank 3 and a ratio of 0.4.
    rank = static_cast<int>(std::floor((level + 9) / 10));
    rank_ratio = std::fmod(level - 1, 10) / 10;
  } else {
    rank = config.estimate_max_rank ? getMaxRankLevel() : static_cast<int>(std::floor(proto.rank));
  }
  if (rank > highestTableRank) {
    rank = highestTableRank;
    // Without this a capped unit would still be blended towards the bonus of rank 13.
    rank_ratio = 0;
  }
}

// Meeting the level requirement of a rank's plan opens the rank after it, up to unit_max_rank. If
// the plans of ranks 1 to 3 are met and no later one is, the result is 4; with none met it is 1.
// The loop goes through all ranks, so a missing plan does not end the search.
int Unit::getMaxRankLevel() const {
  int highest = 1;
  for (int reached = 1; reached <= parameter::unit_max_rank; ++reached) {
    const RankPlan* plan = engine.tables->rankPlan(tid, reached);
    if (plan && plan->levelRequirement <= level) highest = std::min(reached + 1, parameter::unit_max_rank);
  }
  return highest;
}

// Sums the equipment from one of two sources: the plan of the present rank when the highest rank
// is estimated, otherwise the items of the record. With estimate_rank alone nothing is worn, since
// the estimated rank bonus is used instead.
AttributeValues Unit::wornAttributes() const {
  AttributeValues worn;
  auto wear = [&](int id, double exp, bool anyLevel) {
    const ItemInfo* item = id > 0 ? engine.tables->item(id) : nullptr;
    // Planned items count only from their required level on; items of the record count at any
    // level.
    if (!item || (!anyLevel && item->levelRequirement > level)) return;
    int enhancement = engine.tables->equipLvFromExp(*item, exp);
    for (size_t i = 0; i < attributeCount; ++i) {
      worn.values[i] += item->attributes.values[i] + item->growth.values[i] * enhancement;
    }
  };
  if (config.estimate_max_rank) {
    constexpr double plentyOfExperience = 2000;
    if (const RankPlan* plan = engine.tables->rankPlan(tid, rank)) {
      for (int id : plan->items) wear(id, plentyOfExperience, false);
    }
  } else if (!config.estimate_rank) {
    for (const WornItem& item : proto.items) wear(item.item_id, item.exp, true);
  }
  return worn;
}

void Unit::computeOwnAttributes() {
  auto bonusOf = [&](const RankInfo& info) -> const AttributeValues& {
    return config.estimate_rank ? info.estimated : info.bonus;
  };
  // Stands in for a rank without an entry. It is static because `bonus` keeps a reference into it
  // beyond this statement.
  static const RankInfo none;
  const RankInfo* now = info.rank(rank);
  const AttributeValues& bonus = bonusOf(now ? *now : none);
  const RankInfo* next = info.rank(rank + 1);
  // At the last rank the bonus is blended with itself, which leaves it unchanged whatever the
  // ratio.
  const AttributeValues& nextBonus = next ? bonusOf(*next) : bonus;

  AttributeValues values = info.attributes;
  for (size_t i = 0; i < attributeCount; ++i) {
    if (i < info.growth.size() && stars >= 1 && stars <= 5) values.values[i] += info.growth[i][stars] * level;
    // A bonus of 100 now and 200 at the next rank, with a ratio of 0.4, gives 60 + 80 = 140.
    values.values[i] += bonus.values[i] * (1 - rank_ratio) + nextBonus.values[i] * rank_ratio;
  }
  using enum Attribute;
  values[PDM] = 1;
  values[TDM] = 1;
  if (!info.hero && stars > 1) {
    // Each star above the first adds an eighth to these attributes of a unit that is no hero:
    // three stars multiply by 1.25.
    for (Attribute attribute : {HP, AD, AP, ARM, MR, CRIT, MCRIT}) values[attribute] *= 0.875 + 0.125 * stars;
  }

  AttributeValues worn = wornAttributes();
  skillBonus = bonus[SKL] + worn[SKL];
  // Stored before convert, so that STR, INT and AGI from passives, auras and buffs can join in
  // before rebuild converts the sum. orig_attribs below are converted but leave the equipment out.
  own_attribs = values;
  own_attribs.add(worn);

  convert(values);
  if (info.mainAttrib) values[AD] += values[*info.mainAttrib];
  orig_attribs = values;
}

// The basic skill is level 1 and estimated units use their own level. Otherwise slot 1 reads the
// first recorded level, and a slot past the end counts as 0 before skillBonus is added. A record
// without levels gives 0, which makes initSkill leave the skill out.
double Unit::skillLevel(const SkillEntry& entry) const {
  if (entry.groupId() == info.basicSkill) return 1;
  if (config.estimate_max_rank || config.estimate_skill) return std::floor(level);
  if (!proto.skill_levels) return 0;
  size_t place = static_cast<size_t>(entry.slot() - 1);
  return (place < proto.skill_levels->size() ? (*proto.skill_levels)[place] : 0) + skillBonus;
}

// Active skills become Skill objects, while the other kinds shrink to one attribute and an amount.
// It must run only once for each unit, because passive amounts are added to own_attribs for good
// and the lists only grow.
void Unit::initSkill() {
  SkillInfo skillInfo;
  BuffInfo buffInfo;
  for (const SkillEntry& entry : info.skills) {
    if ((config.is_monster ? entry.unlockForMonster : entry.unlock) > rank) continue;
    double skillLevelNow = skillLevel(entry);
    if (skillLevelNow <= 0) continue;
    if (entry.activeType() == ActiveType::Active) {
      Skill& skill = engine.SkillCreate(entry, *this, skillLevelNow);
      skill_list.push_back(&skill);
      if (skill.info->manual) manual_skill = &skill;
      continue;
    }
    entry.getSkillInfo(skillLevelNow, skillInfo, buffInfo);
    if (!skillInfo.passiveAttr) continue;
    AuraSkill bonus{*skillInfo.passiveAttr, skillInfo.basicNum};
    if (entry.activeType() == ActiveType::Passive) own_attribs[bonus.attribute] += bonus.amount;
    if (entry.activeType() == ActiveType::Aura) aura_skill_list.push_back(bonus);
    if (entry.activeType() == ActiveType::NegativeAura) effect_enemy_aura_skill_list.push_back(bonus);
  }
  basic_skill = skill(info.basicSkill);
  // The unit's reach stays 5 short of the skill's maximum range; without a basic skill it is 0.
  attack_range = basic_skill ? basic_skill->info->maxRange - 5 : 0;
  // Highest priority first. The sort is stable, so skills of equal priority keep the order of the
  // unit's table.
  std::stable_sort(skill_list.begin(), skill_list.end(),
                   [](const Skill* a, const Skill* b) { return a->info->priority > b->info->priority; });
  // After sorting, equal priorities stand side by side, so comparing neighbours finds them. They
  // are reported, but the skills stay in use.
  for (size_t i = 1; i < skill_list.size(); ++i) {
    const SkillInfo& one = *skill_list[i - 1]->info;
    const SkillInfo& other = *skill_list[i]->info;
    if (one.priority != other.priority) continue;
    engine.report(std::string(name) + ":" + std::to_string(one.slot) + " " + std::to_string(other.slot) +
                  " has the same priority");
  }
}

Skill* Unit::skill(std::string_view skillName) const {
  for (Skill* skill : skill_list) {
    if (skill->info->skillName == skillName) return skill;
  }
  return nullptr;
}

Skill* Unit::skill(int groupId) const {
  for (Skill* skill : skill_list) {
    if (skill->info->groupId == groupId) return skill;
  }
  return nullptr;
}

void Unit::initHpMpInfo(bool final) {
  if (initialised) return;
  initialised = final;
  // A unit that carries nothing over starts with full health and no mana, and the same holds for a
  // single share that is missing from the carried state.
  double hpShare = dynaData ? dynaData->hp_perc.value_or(wholeShare) / wholeShare : 1;
  double mpShare = dynaData ? dynaData->mp_perc.value_or(0) / wholeShare : 0;
  hp = attribs[Attribute::HP] * hpShare;
  // The mana of a wave monster stands in its wave's row.
  if (monster_idx == 0) mp = attribs[Attribute::MP] * mpShare;
}

// Works out attribs afresh from own_attribs, so the effect of a buff or aura that has gone needs
// no undoing. Auras and buffs come before convert, which lets added STR raise HP as well, and
// hp_mod then scales the whole.
void Unit::rebuild() {
  using enum Attribute;
  attribs = own_attribs;
  if (engine.enabled) addAuras();
  buff_effects.clear();
  for (Buff* buff : buff_list) buff->apply();
  foecamp = has(ControlEffect::enchanted) ? camp : -camp;
  convert(attribs);
  attribs[HP] *= config.hp_mod;
  attribs[PDM] = config.dps_mod;
  if (info.mainAttrib) attribs[AD] += attribs[*info.mainAttrib];
  // Current values are only ever lowered here. A unit at 900 whose maximum drops to 800 falls to
  // 800, and stays there when the maximum rises again.
  hp = std::min(hp, attribs[HP]);
  mp = std::min(mp, attribs[MP]);
  // Last, since an interrupted skill may strike with these attributes or change the buffs again.
  reactToEffects();
}

void Unit::addAuras() {
  for (const Unit* ally : engine.alive(camp)) {
    for (const AuraSkill& aura : ally->aura_skill_list) attribs[aura.attribute] += aura.amount;
  }
  for (const Unit* foe : engine.alive(-camp)) {
    for (const AuraSkill& aura : foe->effect_enemy_aura_skill_list) attribs[aura.attribute] += aura.amount;
  }
}

void Unit::reactToEffects() {
  if (has(ControlEffect::immoblilize) && action_name == "Move") idle();
  // Stun is looked at first because hurt already interrupts the current skill. Otherwise disarm
  // stops a skill of damage type AD and silence stops one of any other type.
  if (has(ControlEffect::stun)) {
    hurt();
  } else if (current_skill) {
    bool physical = current_skill->info->damageType == DamageType::AD;
    if (has(physical ? ControlEffect::disarm : ControlEffect::silence)) current_skill->interrupt();
  }
}

std::string Unit::display() const {
  std::string side = camp == emCampPlayer ? "+" : camp == emCampEnemy ? "-" : "0";
  return "[" + side + (isAlive() ? "]" : "D]") + std::string(name);
}

std::string Unit::text() const {
  // Shifted by one, so that state -1 reads "nil" and state 0 reads "Idle".
  static constexpr const char* stateNames[] = {"nil",  "Idle", "Walk",  "Attack",
                                               "Hurt", "Dead", "Birth", "Dying"};
  char number[32];
  std::snprintf(number, sizeof number, "%.1f", global_cd);
  std::string cooldowns = number;
  for (const Skill* skill : skill_list) {
    std::snprintf(number, sizeof number, "|%.1f", skill->cd_remaining);
    cooldowns += number;
  }
  std::string flags;
  using enum ControlEffect;
  for (auto [effect, letter] : {std::pair(silence, "S"), std::pair(disarm, "D"), std::pair(immoblilize, "I"),
                                std::pair(building, "B"), std::pair(stable, "ST"), std::pair(fix, "F")}) {
    if (has(effect)) flags += letter;
  }
  char line[512];
  // snprintf cuts the line at 511 characters, and the closing line break is lost with the rest.
  std::snprintf(line, sizeof line, "%s*%dL%d\tHP:%d/%d\tMP:%d\t(%d, %d)\t%s\t@%s:%.1f [%s] %s\n",
                display().c_str(), stars, static_cast<int>(level), static_cast<int>(hp),
                static_cast<int>(attribs[Attribute::HP]), static_cast<int>(mp), static_cast<int>(position.x),
                static_cast<int>(position.y), state < emUnitStateCount ? stateNames[state + 1] : "nil",
                action_name.empty() ? "nil" : std::string(action_name).c_str(), action_elapsed,
                cooldowns.c_str(), flags.c_str());
  return line;
}

}  // namespace qv::battle
