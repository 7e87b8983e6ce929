#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "battle/unit.h"
#include "battle/view.h"
#include "engine/menu.h"
#include "screens/battle/bars.h"
#include "screens/battle/field.h"

namespace qv::ui {

class BattleScene;

// When a portrait lights up, and when it casts by itself: the part of the panel that knows nothing of
// pictures.
class UltimateButton {
 public:
  enum class State { None, Cast, Switch, Trigger };
  static State stateOf(battle::Unit& unit);

  // One tick of the battle. True when automatic combat casts now.
  bool review(battle::Unit& unit, bool automatic);
  State state() const { return current; }
  bool changed() const { return change; }

 private:
  State current = State::None;
  bool change = false;
  double readyTime = 0;  // of automatic combat since it became ready
};

// The portrait of one hero under the field, with health and resource. It is the button of the hero's ultimate
// and glows when that is ready.
class HeroPanel : public battle::HeroPanelView, public BattleWidget {
 public:
  HeroPanel(battle::Unit& unit, BattleScene& scene);

  void update(double dt) override;
  // What a tap does: orders the ultimate, which comes with the next tick.
  void castHandler();
  // The middle of the portrait, on the screen.
  Point buttonPlace() const { return menu->convertToWorld({}); }

  void setPortrait(std::string_view image) override;
  void showCostMarker(bool visible) override { mp_bar.showCostMarker(visible); }
  void setBarFill(std::string_view image) override { mp_bar.setFill(image); }

  static constexpr double width = 120;

  const NodePtr node;

 private:
  void addPortrait();
  void addButton();
  void review();
  void showState();
  void showHealth();
  // A lasting one glows until it is removed.
  std::shared_ptr<AnimationPlayer> playOnButton(const std::string& effect, bool lasting = true);
  static void advance(std::shared_ptr<AnimationPlayer>& effect, double dt);
  static void remove(std::shared_ptr<AnimationPlayer>& effect);

  battle::Unit& unit;
  BattleScene& scene;
  UltimateButton ultimate;
  std::int64_t ticks = -1;
  std::shared_ptr<Sprite> portrait, redmask;
  std::shared_ptr<engine::Menu> menu;
  std::shared_ptr<engine::MenuItem> btn;
  std::shared_ptr<AnimationPlayer> skill_ready, skill_cast_anim;
  HpBar hp_bar, mp_bar;
};

}  // namespace qv::ui
