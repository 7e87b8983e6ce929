#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "battle/engine.h"
#include "core/lifetime.h"
#include "screens/battle/battlemode.h"
#include "screens/battle/field.h"
#include "view/app.h"

namespace qv::ui {

class Ball;
class BattleControls;
class BattleMarkers;
class FloatingTexts;
class HeroPanel;
class KillingBoard;

// The battle on the screen. Once a frame it drives the engine by at most one tick and draws what the engine
// has decided; it decides nothing itself. What the player does goes to the engine as orders.
//
// It lives for one battle and builds its screen anew for every wave.
class BattleScene : public SceneObject,
                    public battle::BattleView,
                    public std::enable_shared_from_this<BattleScene> {
 public:
  BattleScene(std::shared_ptr<battle::BattleEngine> engine, BattleModeInfo mode);
  ~BattleScene() override;

  // Builds the screen for the wave that stands in the engine.
  void reset();
  std::shared_ptr<engine::Scene> ccScene() const override { return node; }
  void update(double dt) override;
  void OnPopScene() override;

  battle::BattleEngine& simulation() const { return fight; }
  const BattleModeInfo& modeInfo() const { return mode; }
  const int levelBefore;  // of the team, as the fight began
  const std::shared_ptr<Layer>& uiLayer() const { return ui_layer; }
  // The function for as long as this battle is on the screen.
  template <typename Function>
  auto guard(Function function) const {
    return lifetime.guard(std::move(function));
  }

  // The battle stands still while anybody holds it.
  void pauseBattle(const std::string& reason);
  void resumeBattle(const std::string& reason) { pause_locks.erase(reason); }
  bool paused() const { return !pause_locks.empty(); }

  bool autoCombat() const { return auto_combat; }
  void setAutoCombat(bool on) { auto_combat = on; }
  bool doubleSpeed() const { return speed == Speed::Double; }
  void setDoubleSpeed(bool on) { speed = on ? Speed::Double : Speed::Common; }

  // Leaves the battle, which counts as given up unless it is over.
  void exit();
  // The heroes set off to the right; answers when the last one has left the field.
  double walkToNextBattle();
  void nextBattle();

  void addEffect(const std::shared_ptr<AnimationPlayer>& effect, double layer);
  void addGold(int amount);
  void addLootMarker(int amount);
  // The chests that still lie there, one after the other.
  void autoCollectLoots(double delay = 0);
  void showKillingInfo(const battle::Unit& killer, const battle::Unit& victim);

  // What the engine tells.
  void onEnterStage(int stageId, int waveId) override;
  void onUnitDie(battle::Unit& unit, battle::Unit* killer) override;
  void onManualSkill() override;
  void showNextButton() override;
  void onExit(const battle::BattleExit& exit, bool playerLeft) override;
  void addTimeOutUI() override;
  void onSceneFreezeBegin() override;
  void onSceneFreezeEnd() override;
  void addProjectile(battle::Projectile& projectile) override;
  void addChainLink(const battle::ChainLink& link, battle::EffectLayer layer) override;
  void playEffectOnScene(std::string_view name, battle::Point position, battle::Point scale = {1, 1},
                         double height = 0, double layer = battle::layerMain) override;
  void startCameraShakeAnimationY(double maxHeight, double time, int count) override;
  void showMonsterLoots(int wave, battle::Unit& monster, double lost, double lostBefore) override;
  void showMonsterLoots(int wave, battle::Unit& monster) override;
  void PopupCreate(battle::Unit& over, std::string_view text, std::string_view colour, bool critical = false,
                   std::string_view style = "damage") override;
  void BallCreate(battle::Unit& deliverer, std::string_view kind, int ball, int place, double lifetime,
                  battle::Skill* skill, bool fromLaunchPoint) override;
  void tapBall(int ball, int slot) override;
  void removeBall(int ball) override;
  void removeAllBall() override;
  void PreloadPuppetRcs(std::string_view resource) override;
  void PreloadPuppetRcsByUnitId(int unitId) override;
  void preloadEffect(std::string_view name) override;

 private:
  enum class Speed { Common, Double };
  struct Effect {
    std::shared_ptr<AnimationPlayer> player;
    NodePtr root;                  // what leaves the screen with it
    std::function<void()> follow;  // places it anew every frame
    bool frozen = false;           // with the field, and as dark
  };

  const std::shared_ptr<Layer>& layerOf(double layer) const;
  void addBackground();
  void addHeroPanels();
  void addBossBars();
  void addFigure(const std::shared_ptr<FieldFigure>& figure);
  void syncActors();
  void spreadFigures(int camp);
  void updateFigures(double dt);
  void updateEffects(double dt);
  void updateWidgets(double dt);
  void startMusic();
  void dropLoots(const std::vector<int>& items, const battle::Unit& monster);
  void letGo();

  const std::shared_ptr<battle::BattleEngine> ownEngine;
  battle::BattleEngine& fight;
  const BattleModeInfo mode;
  Speed speed = Speed::Common;
  bool auto_combat = false;
  std::set<std::string> pause_locks;
  bool changingWave = false;
  bool musicStarted = false;

  // Of the present wave.
  std::shared_ptr<engine::Scene> node;
  std::shared_ptr<Sprite> background;
  std::shared_ptr<Layer> background_layer, main_layer, top_layer, ui_layer;
  std::vector<std::shared_ptr<FieldFigure>> actor_list;
  std::vector<Effect> effect_list;
  std::vector<std::shared_ptr<BattleWidget>> ui_list;
  std::map<int, std::shared_ptr<Ball>> ballSlots;
  std::unique_ptr<BattleControls> controls;
  std::unique_ptr<BattleMarkers> markers;
  std::unique_ptr<KillingBoard> killing_board;
  std::unique_ptr<FloatingTexts> texts;
  std::int64_t lastSync = -1;
  Lifetime lifetime;
};

// The battle that this client fights. It stays readable after its screen has gone, until the next one begins.
const std::shared_ptr<battle::BattleEngine>& clientEngine();

// Sets a battle up and puts its screen in the place of the current one, or on top of it. Throws what the
// engine throws when the set-up is at fault; the current screen then stays.
std::shared_ptr<BattleScene> startBattle(const battle::BattleSetup& setup, BattleModeInfo mode = {},
                                         bool onTop = false);

}  // namespace qv::ui
