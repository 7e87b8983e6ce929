#pragma once

#include <memory>
#include <optional>

#include "screens/crusade/chain.h"
#include "screens/frame/framework.h"
#include "screens/prepare/fight.h"
#include "ui/layout/panel.h"

namespace qv::ui::crusade {

// The crusade: 15 fights in a row on one map, in which heroes and enemies keep their wounds. Each victory
// gives a chest, and the next fight opens with it. The server keeps the chain of fights; the wounds of the
// player's heroes are known only while this screen is open.
class Crusade : public Framework {
 public:
  // From a `tbc_info`.
  explicit Crusade(const Message& info);
  void OnPopScene() override;

  // The same crusade as the server knows it now.
  void initPanel(const Message& info);

 private:
  PanelLogic logic();
  template <typename Kind>
  Named<Kind> part(const std::string& name, int number) const {
    return panel->get<Kind>(name + std::to_string(number));
  }
  void showLayer(const char* name, bool shown) { panel->layer(name).setVisible(shown); }
  void onEnterCrusade();
  void endFight(const Message& reply);

  // The map.
  void refreshBattleState();
  void refreshHintPos();
  void hideHint();
  void shakeChest();
  void showLeftTime();
  void moveMap(double x);
  bool dragLayerTouch(const Touch& touch);

  // What opens over it; in `windows.cpp`.
  void reqEnemyInfo(int fight);
  void showEnemies(int fight, const Message& reply);
  void start();
  void hintBoxDown(int fight);
  void hintBox(int fight);
  void showRewardResult(const Message& reply);
  void resetBattle();
  void reset();
  // Shows the crusade as the reply to that request tells of it.
  void askAnew(FieldName part);
  void fillRules();

  Chain chain;
  // Whom the player is about to fight, as the open panel shows them.
  Opponents opponents;

  struct Drag {
    double press = 0, origin = 0;
    int finger = 0;
    bool moved = false;
  };
  std::optional<Drag> drag;
  bool awaitsEnd = false;  // of a fight, from the server
  std::unique_ptr<Panel> panel;
};

// Books what a chest has brought, from a `tbc_draw_reward`, and writes it as markup.
void takeChest(Player& player, const Message& reply);
std::string chestMarkup(const Message& reply);

}  // namespace qv::ui::crusade
