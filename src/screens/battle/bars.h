#pragma once

#include <memory>
#include <string>
#include <vector>

#include "battle/unit.h"
#include "engine/clip.h"
#include "screens/battle/barmotion.h"
#include "screens/battle/field.h"

// The bars of a battle. They read their unit every frame.
namespace qv::ui {

// Health or resource under a hero's portrait.
class HpBar {
 public:
  enum class Kind { Health, Mana, Rage };
  HpBar(const battle::Unit& unit, Kind kind, const std::string& colour = "green");

  void update(double dt);
  void setFill(std::string_view picture);
  // The light that rides on the end of a rage bar while an ultimate burns it down.
  void showCostMarker(bool visible);

  const std::shared_ptr<Sprite> node;

 private:
  double share() const;
  bool low() const;

  const battle::Unit& unit;
  Kind kind;
  BarMotion motion;
  std::shared_ptr<Sprite> mask, trail, fill;
  std::shared_ptr<AnimationPlayer> marker;
};

// A small bar over a unit, or the shield bar of a boss.
class FloatingBar {
 public:
  enum class Kind { Health, Shield, BossShield };
  FloatingBar(const battle::Unit& unit, Kind kind);

  // Answers for how long it wants to be seen.
  double update(double dt);
  bool empty() const { return target == 0; }
  bool hidesItself() const { return kind != Kind::BossShield; }

  const std::shared_ptr<Sprite> node;

 private:
  double share();

  const battle::Unit& unit;
  Kind kind;
  ShieldMaximum shieldMaximum;
  BarMotion motion;
  double target = 0;
  std::shared_ptr<Sprite> trail, fill;
};

// The bars over one unit, which come and go together.
class FloatingBarGroup {
 public:
  void AddBar(std::shared_ptr<FloatingBar> bar) { bars.push_back(std::move(bar)); }
  void update(double dt);

 private:
  std::vector<std::shared_ptr<FloatingBar>> bars;
};

// The bar of a boss at the top of the screen, in several colours over each other, with its portrait. It goes
// away with the boss's last health.
class BigHpBar : public BattleWidget {
 public:
  // The length is the room for the bar and the portrait.
  BigHpBar(const battle::Unit& unit, double length);
  void update(double dt) override;

  const NodePtr node;

 private:
  double health() const;
  void showColors();
  void setBarPercent(engine::ClipLayer& clip, const Sprite& picture, double percent) const;

  const battle::Unit& unit;
  BossLayers layers;
  double barScale = 1;
  std::shared_ptr<Sprite> next, trail, fill;
  std::shared_ptr<engine::ClipLayer> trailClip, fillClip;
  int shownLayer = 0;
};

}  // namespace qv::ui
