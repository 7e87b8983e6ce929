#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "battle/unit.h"
#include "battle/view.h"
#include "core/datatable.h"
#include "core/lifetime.h"
#include "screens/battle/bars.h"
#include "screens/battle/field.h"

namespace qv::ui {

class BattleScene;

// The body of one unit on the screen. It takes over where the unit stands and what it does once a tick and
// moves on by itself in between. From its death, or from the end of a wave, it no longer follows the unit.
class UnitFigure : public battle::UnitActor, public FieldFigure {
 public:
  UnitFigure(battle::Unit& unit, BattleScene& scene);

  const battle::Entity& model() const override { return unit; }
  void update(double dt) override;

  void onStartNewAction() override;
  // Shows the unit's present look, in the middle of its action when need be.
  void usePuppet() override;
  void onUnitDeath() override;
  void launch(double time) override;

  // What heroes do after a wave: walk on to the next one, wait for the player, or celebrate the last.
  void gotoNextBattle();
  void waitAfterBattle() override;
  void cheer() override;

  int addEffect(std::string_view name, double zorder = 1) override;
  void removeEffectWithID(int id) override;
  int pushShader(std::string_view name) override;
  void removeShader(int id) override;
  void tint(double r, double g, double b) override;
  void setActionElapsed(double seconds) override;
  void interruptSound() override;
  void setVisible(bool visible) override { node->setVisible(visible); }
  void setZSpeed(double speed) override { zSpeed = speed; }

  // Where the body is drawn, which is not quite where it fights when others stand in the way.
  battle::Point shownPosition() const;
  double shownHeight() const { return height; }
  // What its health bar covers of the screen, shown or not; nothing for whoever has none there.
  std::optional<Rect> barBox() const;
  // It goes there step by step.
  void setStepBack(double distance) { stepBack = distance; }
  bool followsUnit() const { return !offline; }

  // How much faster than in a fight heroes walk to the next wave.
  static constexpr double next_battle_walk_speeder = 3;
  // What a blow did to its looks ends at once, so that nobody stays red while the fight rests.
  void endRecoil() {
    recoil = 0;
    showRecoil();
  }

 private:
  void addBars();
  void followUnit();
  void setSize(Point scale);
  void stepAside(double dt);
  void fall(double dt);
  // What gathers around it ends when the skill strikes.
  double secondsToStrike(std::string_view launchEffect) const;
  // Whoever is struck starts back and reddens for a moment. The unit itself stays where it is.
  void flinch(double distance);
  void showRecoil();
  void playGoldDropEffect();
  void pose(std::string_view action, Point scale);
  // Some looks play another action in the place of one.
  std::string getActionName(std::string_view action) const;

  battle::Unit& unit;
  BattleScene& scene;
  std::shared_ptr<AnimationPlayer> puppet;
  std::shared_ptr<const DataTable> puppets;
  const DataRow* puppetInfo = nullptr;
  FloatingBarGroup bars;
  std::int64_t tick = 0;
  battle::Point position, velocity;
  double aside = 0, stepBack = 0;  // away from the enemy, now and soon
  double height = 0;
  double zSpeed = 0;  // 0 on the ground
  double recoil = 0, recoilWay = 0;  // the seconds left of it, and how far it went
  int bossRing = 0;  // the id of the effect at a boss's feet
  bool offline = false;
  bool goldDropped = false;
  std::map<std::string, int> impacts;  // what strikes it, with the ids of the effects
  std::vector<std::string> shaders;  // "" where one was taken off below others
  Lifetime lifetime;
};

}  // namespace qv::ui
