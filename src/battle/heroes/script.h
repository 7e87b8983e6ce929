#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string_view>

#include "battle/engine.h"

// Battle scripts: what single heroes and bosses do beyond their rows in the tables.
//
// A script is one file here, named as the "Script" column of the table Unit ends: "battle/heroes/Axe" is
// Axe.cpp. It holds one function of that name, which is called with every new unit of such a row, in every
// mode, for both sides, for summons and copies, and also when a screen builds a hero only to show its
// figures:
//
//   #include "battle/heroes/script.h"
//
//   namespace qv::battle::heroes {
//
//   // Makes its third skill burn mana.
//   void Sil(Unit& unit) {
//     Skill* burn = unit.skill("Sil_atk3");
//     if (!burn) return;
//     burn->operations().takeEffectOn.replace([&unit, burn](const auto& base, Unit& target, Entity* source) {
//       HitResult result = base(target, source);
//       if (result) {
//         target.takeDamage({.amount = burn->info->scriptArg[1], .damage_type = DamageType::Holy,
//                            .field = DamageField::mp, .source = &unit});
//       }
//       return result;
//     });
//   }
//
//   }  // namespace qv::battle::heroes
//
// What units and skills can do stands in `battle/unit.h` and `battle/skill.h`; `scriptArg` holds the numbers
// that the skill's entry in tools/battletables gives as `args(...)`. The build finds the file by itself,
// there is no list to edit. Twelve scripts are dormant: no row names them yet.
// tests/battle/allscripts_test.cpp lets every script fight; exact cases go to the tests beside it, with a foe
// from duel.h. What a script takes for granted of its skills' rows, it tells tools/tablecheck/battle.cpp,
// which holds the tables to that.
//
// Rules that keep client, replay and verification worker in step
// - Replace operations of this unit, its skills, its AI, and the buffs, missiles and chains that they make:
//   see UnitOperations, SkillOperations, AiOperations, BuffOperations, ProjectileOperations and
//   ChainOperations. A replacement gets the replaced operation first. It may call it before or after its own
//   work, more than once, with other arguments, or not at all, and returns what the operation returns.
// - A unit lacks the skills that its rank has not opened: test `unit.skill(...)` before using it.
// - Everything that the battle made lives until the next battle, so lambdas may hold pointers and references
//   to units, skills, buffs and missiles. Never hold one to a local variable.
// - Chance comes from `unit.engine.rand()` alone, in a fixed order and number. No static variables, no clock,
//   no walk over a hash table.
// - What only shows something asks for a view first: `if (auto* view = unit.engine.view) view->...`, or
//   `if (target.actor) target.actor->...`. It changes nothing of the battle and draws no number.
//
// Striking when nobody casts, such as in death
//   skill->target = unit.ai.searchTarget();                           // the nearest foe, or none
//   if (skill->target) skill->takeEffectAt(skill->target->position);  // does and shows what the row says
// The row of such a skill has {"Init CD": 999}, so that it is never cast.
//
// Where a script keeps its state
//   struct RebirthState { double timer = 0; };  // says whose it is: scripts are compiled together
//   RebirthState& state = unit.engine.keep(RebirthState{});
// It lives as long as the battle; capture it by reference.
// A buff has `count`, and a missile `factor` and `mytarget`, for marks that another hook reads. Only
// `unit.custom_data` is carried from battle to battle.
//
// Changing a skill's columns
//   InfoChange change(*skill); change->shapeArg1 = 231; base();                // until the end of the block
//   changeWhile(*buff, *skill, [](SkillInfo& info) { info.maxRange -= 150; });  // until the buff goes
//   skill->change([](SkillInfo& info) { info.cd = 2; });                        // for the rest of the battle
// The last two recompute the range, and changes of several scripts on one skill do not disturb each other.
//
// Counting attack frames: a replacement of `onAttackFrame` sees `attack_counter` before the frame is counted
// (0 at the first of a cast), `takeEffectAt` and `takeEffectOn` see it after (1 at the first).
namespace qv::battle::heroes {

using Script = void (*)(Unit& unit);
struct NamedScript {
  std::string_view name;
  Script script;
};

// Every script in the order of the names.
std::span<const NamedScript> allScripts();

// The script that a "Script" cell names, or none.
Script findScript(std::string_view path);

// Whether a hero is awakened. No hero is, so far.
inline bool protoAwake(const HeroRecord& proto) {
  return proto.awakened;
}

// Rows of the table Buff that several scripts lay.
constexpr int lifeDrain = 17;  // heals by all the damage that its bearer does
constexpr int landing = 98;
constexpr int unshakable = 152;  // nobody controls its bearer

// Lays the buff of that row on a unit, past the tests that a skill's buff must pass. None when it was
// refused:
//   if (Buff* buff = addBuffRow(unit, 129, unit)) buff->operations().onRemoved.replace(...);
Buff* addBuffRow(Unit& owner, int buffId, Unit& caster);

// A copy of a buff's row, to be changed before it is laid: info.attributes[Attribute::AD] = 12.
BuffInfo buffRow(const Unit& unit, int buffId);

// Lets `prepare` change every buff that a skill makes, before it is laid:
//   prepareBuffs(*skill, [](Buff& buff) { buff.count = 3; });
template <typename Prepare>
void prepareBuffs(Skill& skill, Prepare prepare) {
  skill.operations().createBuff.replace([prepare](const auto& base, Unit& target) {
    Buff* buff = base(target);
    if (buff) prepare(*buff);
    return buff;
  });
}

// Takes a buff off its owner, unless it is gone already.
void takeOff(Buff& buff);
// Takes every buff of that row off a unit.
void removeBuffs(Unit& unit, int buffId);

// Lays the buff of that row on a unit until the end of the block.
class PassingBuff {
 public:
  PassingBuff(Unit& unit, int buffId) : buff(addBuffRow(unit, buffId, unit)) {}
  PassingBuff(const PassingBuff&) = delete;
  ~PassingBuff() {
    if (buff) takeOff(*buff);
  }

 private:
  Buff* buff;
};

// Lets a shield that the skill has laid burst: magic damage to the foes in that shape around its bearer.
void burst(const Buff& shield, Skill& skill, AreaShape shape);

// Changes columns of a skill from now on until the buff goes.
void changeWhile(Buff& buff, Skill& skill, Skill::ColumnChange columns);

// Refuses a cast that were possible otherwise, and says why, unless `allowed` holds.
void castOnlyIf(Skill& skill, const char* reason, std::function<bool()> allowed);

// Lets a cast play one phase alone, which `choose` names once the skill has its target.
void playOnePhase(Skill& skill, std::function<int()> choose);

// Makes every hit of a skill burn mana, too: as much as its first script argument says.
void burnMana(Skill& skill);

// --- images: short-lived copies that fight for their summoner ---

// A timed image of unit row `tid` at that level, with the summoner's stars, rank and facing and with the
// image buff, ready for `summonUnit`. It vanishes after `life` seconds. Its health and damage are scaled like
// the summoner's unless other factors are given.
Unit& makeImage(Unit& summoner, int tid, double level, double life, std::optional<double> hp_mod = {},
                std::optional<double> dps_mod = {});
// The same from a record and factors of its own, without the image buff.
Unit& makeTimedUnit(Unit& summoner, const HeroRecord& proto, const UnitConfig& config, double life);

// --- missiles ---

// Lets `prepare` change every missile that a skill makes, before it flies.
template <typename Prepare>
void prepareMissiles(Skill& skill, Prepare prepare) {
  skill.operations().createProjectile.replace([prepare](const auto& base) {
    Projectile* missile = base();
    if (missile) prepare(*missile);
    return missile;
  });
}

// Throws a missile in an arc that comes down on that point, by its height, vertical speed and the gravity of
// its skill, which must pull down. The skill needs an area to strike who stands there.
void lob(Projectile& missile, Point aim);
// Adds speed along the line from the missile down to a point of the ground.
void dive(Projectile& missile, Point aim, double speed);
// Lets the missiles of a skill come down in an arc where its target stands, or so far before it.
void lobAtTarget(Skill& skill, double shortOfTarget = 0);
// Lets the missiles of a skill hit nobody but its target.
void followTarget(Skill& skill);
// Lets the missiles of a skill leap on from its target, up to so many hits in all.
void bounce(Skill& skill, int hits);
// Lets the missiles of a skill follow its target and dive at its feet with so much more speed.
void diveAtTarget(Skill& skill, double speed);
// Lets everything that a skill launches come from far behind the caster, but from inside the field.
void launchFromBehind(Skill& skill);
// Makes a missile brake its rise and then steer to the feet of whoever `aim` names at that moment.
void steer(Projectile& missile, std::function<Unit*()> aim);

// --- bosses ---

// The skill in which a boss changes for good: it chooses its target anew, nothing stops the boss meanwhile,
// and `change` runs at its end, even if it was broken off.
void enrage(Skill& skill, std::function<void()> change);
// Lets the boss grow at each blow of that skill, within so many seconds or, with 0, until the action ends.
void growWhileEnraged(Skill& skill, double seconds = 0);

// --- movement ---

// The place so far behind a unit, for somebody who looks in that direction.
Point behind(const Unit& unit, int direction, double way = 70);
// Puts a unit before its own end of the field and lets it ride in at that speed.
void rideIn(Unit& unit, double speed);

// At the first attack frame of a cast the caster leaps at its target and hits nobody; it stands 30 short of
// it a quarter of a second later. From the next frame on it stops, `land` runs, and the skill strikes as
// usual. Both happen for every unit that the skill reaches.
void leapAndStrike(Skill& skill, std::function<void()> land);

// --- channels ---

// The first attack frame of the skill opens a channel and strikes nobody. The second releases it, and so do a
// second tap and whatever breaks the channel off. `strength` gives the factor of the power by the charge,
// which grows from 0 to 1 in 5 s.
void channel(Skill& skill, double (*strength)(double charge));

// --- death ---

// Runs `action` once when the unit has been dying for so many seconds. One that is dead by then does nothing.
void whileDying(Unit& unit, double seconds, std::function<void()> action);

// --- what only shows something ---

// Plays an animation on the field, facing as the unit does. Without a screen it does nothing.
void playFacing(const Unit& unit, std::string_view effect, Point place, double zorder = layerMain);
// Joins two units for a moment, with something that runs from the first to the second.
void showThread(const Unit& from, Unit& to, std::string_view effect);
// Shows night and a moon over the field whenever the skill is cast.
void darkenSky(Skill& skill, std::string_view moon, std::string_view night);

}  // namespace qv::battle::heroes
