#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "battle/npc.h"
#include "battle/projectile.h"
#include "screens/battle/field.h"

namespace qv::ui {

// A missile on the screen: a picture or an animation that points where it flies.
class MissileFigure : public battle::EntityActor, public FieldFigure {
 public:
  explicit MissileFigure(battle::Projectile& missile);
  const battle::Entity& model() const override { return missile; }
  void update(double dt) override;
  void tint(double r, double g, double b) override;

 private:
  battle::Projectile& missile;
  std::shared_ptr<Sprite> picture;
  std::vector<std::shared_ptr<Sprite>> trail;  // copies that fade behind the picture
  std::shared_ptr<AnimationPlayer> animation;
  std::int64_t tick = -1;
  battle::Point position, velocity;
  double height = 0;
  double zSpeed = 0;
};

// A part of a boss that is drawn apart from it.
class PartFigure : public battle::NpcActor, public FieldFigure {
 public:
  explicit PartFigure(battle::Npc& part);
  const battle::Entity& model() const override { return part; }
  void update(double dt) override;
  void onStartNewAction() override;
  void onNpcDeath() override;
  void tint(double r, double g, double b) override;

 private:
  battle::Npc& part;
  std::shared_ptr<AnimationPlayer> puppet;
};

}  // namespace qv::ui
