#pragma once

#include <string_view>

#include "battle/qvp.h"

// How a battle is seen. The simulation speaks to the screen through these classes alone, and goes on without
// them: headless there is no view and no actor. Nothing behind them may change the battle or draw from its
// random source, so everything here is told and nothing is asked. Every operation does nothing by default; a
// screen implements those that it shows.
namespace qv::battle {

class Buff;
class Npc;
class Projectile;
class Skill;
class Unit;
struct BattleExit;

// The picture of a missile. Missiles move on by themselves between ticks; the actor reads `Projectile`.
class EntityActor {
 public:
  virtual ~EntityActor() = default;
  // Multiplies its colours: 0.4 when the field freezes, 2.5 to undo it.
  virtual void tint(double /*r*/, double /*g*/, double /*b*/) {}
};

// The figure of one unit. The screen makes it for every living unit without one and puts it into
// `Unit::actor`; it reads the unit once a tick.
class UnitActor : public EntityActor {
 public:
  virtual void update(double /*dt*/) {}

  virtual void onStartNewAction() {}  // the unit's action_name has changed
  virtual void usePuppet() {}         // its puppet has changed; call `Buff::onAddedClient` of its buffs again
  virtual void onUnitDeath() {}
  virtual void waitAfterBattle() {}
  virtual void cheer() {}
  virtual void launch(double /*time*/) {}  // throws it up so that it lands after so many seconds

  // An animation or a shader on the figure, and the id that takes it off again; 0 is none.
  virtual int addEffect(std::string_view /*name*/, double /*zorder*/ = 1) { return 0; }
  virtual void removeEffectWithID(int /*id*/) {}
  virtual int pushShader(std::string_view /*name*/) { return 0; }
  virtual void removeShader(int /*id*/) {}

  virtual void setActionElapsed(double /*seconds*/) {}
  virtual void interruptSound() {}
  virtual void setVisible(bool /*visible*/) {}
  virtual void setZSpeed(double /*speed*/) {}  // floats the figure; the unit itself stays where it is
};

// The picture of a scripted boss part.
class NpcActor : public EntityActor {
 public:
  virtual void onStartNewAction() {}
  virtual void onNpcDeath() {}
};

// The portrait of a hero with its ultimate button, kept in `Unit::heroPanel`.
class HeroPanelView {
 public:
  virtual ~HeroPanelView() = default;
  virtual void setPortrait(std::string_view /*image*/) {}
  // The resource bar: its cost marker, and the picture that fills it.
  virtual void showCostMarker(bool /*visible*/) {}
  virtual void setBarFill(std::string_view /*image*/) {}
};

// The energy balls that a hero holds, kept in `Unit::ballBar`.
class BallBarView {
 public:
  virtual ~BallBarView() = default;
  virtual void addBall(std::string_view /*kind*/, int /*slot*/) {}
  virtual void playCompose() {}  // all are used up
};

// One leap of a chain lightning, drawn from a point to the unit that it strikes.
struct ChainLink {
  std::string_view effect;
  Point start;
  double startHeight = 0;
  Unit* target = nullptr;
};

// Layers of the battle screen for effects.
enum EffectLayer { layerBackground = -1, layerMain = 0, layerTop = 1, layerInterface = 2 };

// The battle screen. Times in comments are for the screen to keep: the battle itself never waits.
class BattleView {
 public:
  virtual ~BattleView() = default;

  // --- moments of the battle ---
  // A wave stands. Fires the event "EnterBattleStage" 2.5 s later.
  virtual void onEnterStage(int /*stageId*/, int /*waveId*/) {}
  // A unit died. Fires the events "UnitDie" now and "UnitDieDelay" 1 s later.
  virtual void onUnitDie(Unit& /*unit*/, Unit* /*killer*/) {}
  // The player ordered an ultimate: the tutorial step "useSkill" has been followed.
  virtual void onManualSkill() {}
  // A wave is won and another follows: shows the button that leads there. The screen then calls
  // `battleSupply`, lets the heroes walk off and calls `BattleEngine::nextBattle`.
  virtual void showNextButton() {}
  // The battle is over. The exit message goes out unless it was a replay or a developer's battle.
  virtual void onExit(const BattleExit& /*exit*/, bool /*playerLeft*/) {}
  // A guild raid ran out of time.
  virtual void addTimeOutUI() {}

  // --- the field ---
  virtual void onSceneFreezeBegin() {}
  virtual void onSceneFreezeEnd() {}
  // A missile was fired: makes its picture and puts it into `Projectile::actor`.
  virtual void addProjectile(Projectile& /*projectile*/) {}
  virtual void addChainLink(const ChainLink& /*link*/, EffectLayer /*layer*/) {}
  // Plays an animation once at a point of the field; a negative x of the scale mirrors it.
  virtual void playEffectOnScene(std::string_view /*name*/, Point /*position*/, Point /*scale*/ = {1, 1},
                                 double /*height*/ = 0, double /*layer*/ = layerMain) {}
  virtual void startCameraShakeAnimationY(double /*maxHeight*/, double /*time*/, int /*count*/) {}
  // A wave monster lost health, as shares of its maximum after and before the hit, or died.
  virtual void showMonsterLoots(int /*wave*/, Unit& /*monster*/, double /*lost*/, double /*lostBefore*/) {}
  virtual void showMonsterLoots(int /*wave*/, Unit& /*monster*/) {}

  // --- words and numbers over a unit ---
  // Styles: "damage", "heal", "gold", or "text" for a word of the battletext pictures.
  virtual void PopupCreate(Unit& /*over*/, std::string_view /*text*/, std::string_view /*colour*/,
                           bool /*critical*/ = false, std::string_view /*style*/ = "damage") {}

  // --- energy balls on the field ---
  virtual void BallCreate(Unit& /*deliverer*/, std::string_view /*kind*/, int /*ball*/, int /*place*/,
                          double /*lifetime*/, Skill* /*skill*/, bool /*fromLaunchPoint*/) {}
  virtual void tapBall(int /*ball*/, int /*slot*/) {}
  virtual void removeBall(int /*ball*/) {}
  virtual void removeAllBall() {}

  // --- loading ahead ---
  virtual void PreloadPuppetRcs(std::string_view /*resource*/) {}
  virtual void PreloadPuppetRcsByUnitId(int /*unitId*/) {}
  virtual void preloadEffect(std::string_view /*name*/) {}
};

}  // namespace qv::battle
