#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "battle/ai.h"
#include "battle/energyball.h"
#include "battle/entity.h"
#include "battle/operations.h"
#include "battle/setup.h"
#include "battle/skill.h"
#include "battle/view.h"
#include "tables/battletables.h"

namespace qv::battle {

class Buff;
class Unit;

enum UnitState {
  emUnitStateBase = -1,  // under construction
  emUnitState_Idle = 0,
  emUnitState_Walk = 1,
  emUnitState_Attack = 2,
  emUnitState_Hurt = 3,
  emUnitState_Dead = 4,
  emUnitState_Birth = 5,
  emUnitState_Dying = 6,
  emUnitStateCount = 7,
  emUnitState_ActionTransition = 8  // a boss enters a stage of its fight
};

// What makes one unit differ from others of its row. The engine fills it for waves, scripts for their
// summons; scripts may change it later, `dps_mod` from the next `rebuild` on.
struct UnitConfig {
  bool is_monster = false;
  bool is_boss = false;
  double hp_mod = 1;
  double dps_mod = 1;
  double size_mod = 1;
  double money = 0;
  bool estimate_rank = false;      // the rank follows from the level, and no items are worn
  bool estimate_skill = false;     // skill levels are the unit's level
  bool estimate_max_rank = false;  // the highest rank that the level allows
  bool is_summoned = false;
  Unit* summoner = nullptr;
};

// What scripts may replace on one unit.
struct UnitOperations {
  explicit UnitOperations(Unit& unit);
  Hook<void(double)> update;  // one tick, in seconds
  Hook<void()> onActionFinished;
  Hook<void(Skill&, Unit*)> castSkill;
  Hook<void()> castManualSkill;
  Hook<void()> reset;  // at the start of every wave
  Hook<double(Damage)> takeDamage;
  Hook<double(double, double)> getLostHPAfterImmunity;  // damage, immunity in percent
  Hook<void(Unit*)> die;                                // the killer, or none
  Hook<void(Unit&, Unit*)> handleUnitDieEvent;          // another unit died: it, and its killer or none

  // Empty unless a script sets them.
  Hook<void(Skill&)> onHitMiss;             // somebody dodged a blow of that skill
  Hook<bool()> SpecialCheckEnableAi;        // the AI runs outside idling and walking, too
  Hook<void(Unit&, Skill&, int)> showBall;  // the energy-ball hero: who drops a ball, by which attack frame
  Hook<void(int, int)> tapBall;             // the energy-ball hero: ball, holding slot
  Hook<void()> autoTapBall;                 // the energy-ball hero: picks balls without a player
};

// One fighter: a hero of either side, a wave monster, a boss or a summoned unit.
class Unit : public Entity {
 public:
  Unit(BattleEngine& engine, const HeroRecord& proto, int camp, const UnitConfig& config,
       const CarriedState* dyna);
  ~Unit() override;

  // --- replaceable operations, see UnitOperations ---
  void update(double dt) override { replaced ? replaced->update(dt) : baseUpdate(dt); }
  void onActionFinished() { replaced ? replaced->onActionFinished() : baseOnActionFinished(); }
  void castSkill(Skill& skill, Unit* target) {
    replaced ? replaced->castSkill(skill, target) : baseCastSkill(skill, target);
  }
  void castManualSkill() { replaced ? replaced->castManualSkill() : baseCastManualSkill(); }
  void reset() { replaced ? replaced->reset() : baseReset(); }
  // The health or mana lost; 0 when nothing got through.
  double takeDamage(const Damage& damage) {
    return replaced ? replaced->takeDamage(damage) : baseTakeDamage(damage);
  }
  double getLostHPAfterImmunity(double damage, double immunity) {
    return replaced ? replaced->getLostHPAfterImmunity(damage, immunity)
                    : baseGetLostHPAfterImmunity(damage, immunity);
  }
  void die(Unit* killer = nullptr) { replaced ? replaced->die(killer) : baseDie(killer); }
  void handleUnitDieEvent(Unit& unit, Unit* killer) {
    if (replaced) replaced->handleUnitDieEvent(unit, killer);
  }
  UnitOperations& operations();
  const UnitOperations* operationsIfAny() const { return replaced.get(); }

  // --- who it is ---
  bool isAlive() const { return state != emUnitState_Dying && state != emUnitState_Dead; }
  bool isHero() const { return info.hero && !config.is_monster; }
  bool isMercenary() const { return proto.hired; }
  std::string_view getSide() const { return camp == emCampPlayer ? "left" : "right"; }
  int getInitDir() const { return camp == emCampPlayer ? 1 : -1; }
  std::string display() const;  // "[+]Vare", for logs
  std::string text() const;     // one line of the battle log
  bool has(ControlEffect effect) const { return buff_effects.has(effect); }

  // --- skills ---
  // An active skill by its name ("Axe_ult") or group id, or none when the unit lacks it.
  Skill* skill(std::string_view name) const;
  Skill* skill(int groupId) const;

  // --- attributes ---
  // Computes the attributes and control effects anew from tables, items, auras and buffs.
  void rebuild();
  double getUnitScale() const;
  // How it is drawn now, x signed by its facing: grown while it casts by hand, or by a scaling action.
  Point getRuntimeScale() const;
  void startScalingAction(double target, double duration);
  void endScalingAction() { scaling = {}; }

  // Takes its auras away for good. Others lose them with their next `rebuild`.
  void endAuras() {
    aura_skill_list.clear();
    effect_enemy_aura_skill_list.clear();
  }

  // --- health, mana, buffs ---
  void setHP(double value);
  void setMP(double value);
  void takeHeal(double amount, DamageField field = DamageField::hp, Unit* source = nullptr);
  void hurt();
  void knockup(double time, Point distance);
  void battleSupply(double coefficient);
  // The buff, or none when the unit refused it. Scripts put hooks on a buff only after this test.
  Buff* addBuff(const BuffInfo& info, Unit& caster);
  Buff* addBuff(Buff& buff);
  void removeBuff(Buff& buff);
  void removeAllBuffs();
  // The first buff of that id, or none.
  Buff* buff(int id) const;
  void setDeathWithEffectOrNot(bool flag) { isDeathWithEffect = flag; }
  void setDisapearWhenDie(bool flag) { isDisapearWhenDie = flag; }

  // --- actions ---
  void setAction(std::string_view name, bool loop = false, bool interrupt = false);
  void idle();
  void walkTowards(Point point);
  void summon(std::string_view bornActionName = "Birth");

  // --- stages of a boss's fight ---
  void enterActionStageFromOneStage(int stage);
  void enterActionStage(int stage);
  void setActionStageChangeByManual(bool flag) { isActionStageChangeByManual = flag; }

  // --- look ---
  const PuppetInfo* puppet() const { return puppet_stack.back(); }
  int pushPuppet(const PuppetInfo* puppet);
  void removePuppet(int index);

  // Words over its head: good news for the player's side are blue, bad news red.
  void popupWord(std::string_view word, bool good) const;

  // --- fields that scripts and the screen read and write freely ---
  double hp = 0, mp = 0;
  UnitState state = emUnitStateBase;
  ControlEffects buff_effects;
  AttributeValues attribs;       // in force
  AttributeValues orig_attribs;  // without items, skills, auras and buffs

  int foecamp;   // the side it attacks: its own while it is enchanted
  Point walk_v;  // walking velocity; what a script sets here makes it charge
  Point knockup_v;
  double knockup_time = -1;
  Point previous_position;
  double walk_speed_multiplier = 2;
  bool push = false;  // moved aside by its own side

  std::string_view action_name;  // empty: none
  bool action_loop = false;
  double action_duration = 0;
  double action_elapsed = 0;
  double speeder = 1;
  double dt_action = 0;

  double global_cd = 0;
  std::vector<Skill*> skill_list;  // highest priority first
  Skill* manual_skill = nullptr;
  Skill* basic_skill = nullptr;
  Skill* current_skill = nullptr;
  double attack_range = 0;
  bool manually_casting = false;
  bool can_cast_manual = false;
  Ai ai;

  std::vector<Buff*> buff_list;
  Buff* buffImpactEffect = nullptr;  // the latest buff with an impact effect

  UnitConfig config;
  HeroRecord proto;
  const UnitInfo& info;
  std::string_view name;
  int tid;
  double level;
  int stars;
  int rank = 1;
  double rank_ratio = 0;
  double money;
  std::optional<int> custom_data;  // what the script of a hero keeps from battle to battle

  double dmg_statistics = 0;
  bool hp_low = false;
  bool hasCorpse = false;
  bool isDeathWithEffect = false;
  bool isDisapearWhenDie = true;
  bool isBossCreateWithEffect = true;
  double maxShield = 0;  // full value of the boss shield bar; 0: the maximum health

  int index_in_engine = 0;  // place in unit_list, from 1; operations name units by it
  int index_in_team = 0;    // excavation and replays: place in the records given, from 1
  int monster_idx = 0;      // wave monsters: slot 1 to 5
  int currentActionStage = 0;

  std::unique_ptr<EnergyBallManager> energy_ball_manager;  // of the energy-ball hero
  std::shared_ptr<UnitActor> actor;
  std::shared_ptr<HeroPanelView> heroPanel;
  std::shared_ptr<BallBarView> ballBar;

 protected:
  EntityActor* shownBy() const override { return actor.get(); }

 private:
  friend struct UnitOperations;

  struct AuraSkill {
    Attribute attribute;
    double amount;
  };

  // creation
  void setRank();
  int getMaxRankLevel() const;
  AttributeValues wornAttributes() const;
  void initSkill();
  double skillLevel(const SkillEntry& entry) const;
  void computeOwnAttributes();
  void initHpMpInfo(bool final);

  // behaviour that scripts may replace
  void baseUpdate(double dt);
  void baseOnActionFinished();
  void baseCastSkill(Skill& skill, Unit* target);
  void baseCastManualSkill();
  void baseReset();
  double baseTakeDamage(Damage damage);
  double baseGetLostHPAfterImmunity(double damage, double immunity);
  void baseDie(Unit* killer);

  // parts of the update
  void move(double dt, bool canMove);
  void pushAside(double dt);
  void regenerate(double dt);
  void updateActionStage();
  void resetSkillList(const PeriodInfo& period);

  void addAuras();
  void reactToEffects();
  void dropBuffs(bool (*which)(const Buff&));
  void forgetImpactEffect(const Buff& buff);
  void loseHealth(double lost, Unit* source);
  void showDamage(double lost, DamageField field, bool critical, double hpBefore);
  void usePuppet();

  std::unique_ptr<UnitOperations> replaced;
  AttributeValues own_attribs;  // tables, rank, items and passive skills: all that no battle changes
  std::vector<AuraSkill> aura_skill_list, effect_enemy_aura_skill_list;
  double skillBonus = 0;  // levels that rank and items add to every skill
  std::vector<const PuppetInfo*> puppet_stack;
  bool isActionStageChangeByManual = false;
  bool initialised = false;
  std::optional<CarriedState> dynaData;

  struct {
    bool running = false;
    double elapsed = 0, duration = 0, target = 0;
  } scaling;
};

}  // namespace qv::battle
