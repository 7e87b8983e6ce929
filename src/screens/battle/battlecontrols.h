#pragma once

#include <memory>
#include <optional>

#include "core/lifetime.h"
#include "engine/menu.h"
#include "screens/battle/battlemode.h"
#include "screens/battle/clock.h"
#include "screens/battle/field.h"
#include "screens/battle/pausemenu.h"

namespace qv::ui {

class BattleScene;

// The buttons of a battle and its clock: pause, automatic combat, double speed, and the walk to the next
// wave.
class BattleControls {
 public:
  BattleControls(BattleScene& scene, const ScreenControls& offered);

  // A wave is won and another follows.
  void showNextButton();
  void goToNextWave();
  // Battle time; automatic combat presses the next-wave button after a second of it.
  void updateNextWave(double dt);
  void updateTimer();
  void updateSkipButton();
  void createPauseLayer();
  void setAutoCombat(bool on);

 private:
  using Button = std::shared_ptr<engine::MenuItem>;
  Button addButton(const std::string& picture, const std::string& pressed, Point place,
                   std::function<void()> action);
  void addNextButton();
  static void addLock(const Button& button);
  void addAutoButton(ScreenControls::Auto kind);
  void addSpeedButton();
  void addSkipButton(const EdgePlace& place);
  void addNamePlates(const BattleModeInfo::Replay& replay);
  void autoCombatHandler();
  void nextBtnTapHandler();

  BattleScene& scene;
  ScreenControls offered;
  std::shared_ptr<engine::Menu> menu;
  Button next_btn;
  std::shared_ptr<engine::MenuToggle> auto_btn;
  std::vector<NodePtr> skipButton;  // with its caption
  std::unique_ptr<BattleClock> timer;
  std::unique_ptr<PauseMenu> pauseMenu;
  ActionPtr nextwaveAction;
  std::optional<double> auto_next_timer;
  Lifetime lifetime;
};

}  // namespace qv::ui
