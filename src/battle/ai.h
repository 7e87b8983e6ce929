#pragma once

#include <memory>

#include "battle/operations.h"
#include "battle/qvp.h"

namespace qv::battle {

class Ai;
class Skill;
class Unit;

// Where somebody walks to: a unit, or a point of the field.
struct Destination {
  Destination(Unit& unit);
  Destination(Point point) : position(point) {}
  Unit* unit = nullptr;
  Point position;
};

// What scripts may replace on the AI of one unit.
struct AiOperations {
  explicit AiOperations(Ai& ai);
  Hook<Skill*()> findSkillToCast;
  Hook<void(Destination)> walkTo;
};

// How a unit fights by itself: every tick it looks for the nearest foe, casts the first skill that may be
// cast at it, or walks into range.
class Ai {
 public:
  explicit Ai(Unit& owner) : owner(owner) {}

  void update();
  // The nearest foe, or none. Of two at one distance the one added to the battle later.
  Unit* searchTarget() const;
  Skill* findSkillToCast() { return replaced ? replaced->findSkillToCast() : baseFindSkillToCast(); }
  void walkTo(Destination destination) { replaced ? replaced->walkTo(destination) : baseWalkTo(destination); }
  AiOperations& operations();

  Unit& owner;
  Unit* target = nullptr;              // the foe it chose last
  bool will_cast_manual_skill = true;  // false: the ultimate waits for the player

 private:
  friend struct AiOperations;
  Skill* baseFindSkillToCast();
  void baseWalkTo(Destination destination);

  std::unique_ptr<AiOperations> replaced;
};

}  // namespace qv::battle
