#pragma once

#include <memory>

#include "battle/operations.h"
#include "tables/battletables.h"

namespace qv::battle {

class Buff;
class Unit;

// What scripts may replace on one buff.
struct BuffOperations {
  explicit BuffOperations(Buff& buff);
  Hook<void(double)> update;  // seconds
  Hook<void()> onRemoved;
  Hook<double(double, DamageType)> onDamaged;  // the damage, and what of it passes on
};

// A timed or lasting effect on one unit: attributes, control effects, a shield, a look. The unit keeps it in
// its `buff_list`, applies it whenever it computes its attributes, and asks it at every hit.
class Buff {
 public:
  // What is laid is a copy of the info, so changing one buff never changes another. It has no effect before
  // `Unit::addBuff` takes it.
  Buff(const BuffInfo& info, Unit& owner, Unit& caster);

  void update(double dt) { replaced ? replaced->update(dt) : baseUpdate(dt); }
  void onRemoved() { replaced ? replaced->onRemoved() : baseOnRemoved(); }
  double onDamaged(double damage, DamageType type) {
    return replaced ? replaced->onDamaged(damage, type) : baseOnDamaged(damage, type);
  }
  BuffOperations& operations();

  // Adds its attributes and control effects to the owner, as part of `Unit::rebuild`.
  void apply();
  void onAddedServer();
  void onAddedClient();
  void removeEffectAndShader();
  bool isCrlEftConflictWithUncontrollable() const;
  bool isHasUnControllableEffect() const { return info.lists(ControlEffect::uncontrollable); }

  // Whether its shield takes up that kind of damage.
  bool absorbs(DamageType type) const;
  // Tells the player that the shield has taken up a whole blow.
  void showBlock() const;

  // Whether something that strong enemies shake off takes hold of one, given the level of the skill behind
  // it.
  static bool passesLevelCheck(double dice, double skillLevel, const Unit& target);
  // Whether a buff that a skill lays takes hold.
  enum class Verdict { Taken, Missed, Resisted };
  static Verdict checkAddBuff(const BuffInfo& info, double skillLevel, const Unit& target);

  BuffInfo info;  // scripts change it before the buff is added
  Unit& owner;
  Unit& caster;
  std::optional<double> timer;   // seconds left; none for a lasting buff
  std::optional<double> shield;  // points left
  double count = 0;              // for the script that made the buff: charges, stacks, marks

 private:
  friend struct BuffOperations;
  void baseUpdate(double dt);
  void baseOnRemoved();
  double baseOnDamaged(double damage, DamageType type);

  std::unique_ptr<BuffOperations> replaced;
  // What the shares of the caster's attributes come to, fixed when the buff is made.
  std::vector<std::pair<Attribute, double>> casterParts;
  int puppet_id = 0;
  int effect_id = 0;
  int shader_id = 0;
};

}  // namespace qv::battle
