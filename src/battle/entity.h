#pragma once

#include "battle/qvp.h"

namespace qv::battle {

class BattleEngine;
class EntityActor;

enum Camp { emCampEnemy = -1, emCampBoth = 0, emCampPlayer = 1 };

// Everything that stands on the battlefield: units, missiles, chain lightnings and scripted boss parts. It
// has a place, a side, a facing, and the flags with which the engine freezes the field and drops what has
// ended.
class Entity {
 public:
  explicit Entity(BattleEngine& engine) : engine(engine) {}
  Entity(const Entity&) = delete;
  Entity& operator=(const Entity&) = delete;
  virtual ~Entity() = default;

  // Lives through one tick of dt seconds.
  virtual void update(double dt) = 0;
  virtual void terminate() { terminated = true; }

  bool isOutOfStage() const;
  // Whether the circles of the two overlap; touching is not enough.
  bool collideWith(const Entity& other) const {
    double reach = radius + other.radius;
    return qvpDistanceSQ(position, other.position) < reach * reach;
  }
  // Moves it to a point, kept inside the field.
  void setPosition(Point point);

  void freeze();
  void unfreeze();
  // Shows it in full colour although it still stands still.
  void unfreezeActor();

  BattleEngine& engine;
  int camp = emCampBoth;
  int direction = 1;  // facing: 1 towards larger x, -1 towards smaller x
  double radius = 0;
  Point position;
  Point velocity;     // units per second
  double height = 0;  // above the ground
  bool frozen_model = false;
  bool frozen_actor = false;
  bool terminated = false;

 protected:
  // Moves it by its velocity; it faces the way it moves along x.
  void move(double dt);
  // Its picture, or none.
  virtual EntityActor* shownBy() const { return nullptr; }

 private:
  void tint(double factor);
};

}  // namespace qv::battle
