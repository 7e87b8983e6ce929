/*
 * Moves entities, holds them to the field, and freezes them in two halves, model and actor, of
 * which the actor can thaw first.
 */
#include "battle/entity.h"

#include <algorithm>

#include "battle/engine.h"

namespace qv::battle {

bool Entity::isOutOfStage() const {
  const auto& field = engine.stage_rect;
  return position.x < field.minX || position.x > field.maxX || position.y < field.minY ||
         position.y > field.maxY;
}

void Entity::setPosition(Point point) {
  const auto& field = engine.stage_rect;
  position = {std::min(std::max(point.x, field.minX), field.maxX),
              std::min(std::max(point.y, field.minY), field.maxY)};
}

void Entity::move(double dt) {
  position = qvpAdd(position, qvpMult(velocity, dt));
  // Negative only when it moves against its facing; with no speed along x the facing stays.
  if (velocity.x * direction < 0) direction = -direction;
}

void Entity::freeze() {
  frozen_model = true;
  if (frozen_actor) return;
  frozen_actor = true;
  tint(0.4);
}

void Entity::unfreeze() {
  frozen_model = false;
  unfreezeActor();
}

void Entity::unfreezeActor() {
  if (!frozen_actor) return;
  frozen_actor = false;
  // Undoes the 0.4 of freeze(), as 0.4 * 2.5 = 1; the flag keeps the two in turn.
  tint(2.5);
}

void Entity::tint(double factor) {
  if (EntityActor* actor = shownBy()) actor->tint(factor, factor, factor);
}

}  // namespace qv::battle
