#pragma once

#include <string>
#include <string_view>

#include "battle/unit.h"
#include "core/lifetime.h"
#include "screens/battle/field.h"

namespace qv::ui {

class BattleScene;

// An energy ball that a unit dropped for the collector of its side. It flies to its place, waits to be tapped
// and fades. A tap is an order to the battle; once the battle has followed it, the ball flies to the
// collector.
class Ball : public BattleWidget {
 public:
  struct Drop {
    std::string_view kind;  // "ice", "fire" or "lightning"
    int index = 0;
    int place = 0;  // one of the engine's places, 1 to 20
    double lifetime = 6;
    battle::Point from;
    double height = 0;
  };
  Ball(battle::Unit& deliverer, const Drop& drop, BattleScene& scene);

  void update(double dt) override;
  void onTapped();
  // The battle puts it into the holding slot of that number, 1 to 3.
  void onTapped2(int slot);

  bool collected() const { return status == Status::Flying || status == Status::Collected; }
  const std::string& kind() const { return ballType; }

  const NodePtr node;

 private:
  enum class Status { Dropping, Staying, Fading, Flying, Collected };
  void play(const char* action, bool loop);
  // Turns it there and answers how long the flight takes.
  double aimAt(Point target, double longest);

  battle::Unit& deliverer;
  BattleScene& scene;
  std::string ballType;
  int index;
  Status status = Status::Dropping;
  bool tapped = false;
  std::shared_ptr<AnimationPlayer> orb;
  Lifetime lifetime;
};

}  // namespace qv::ui
