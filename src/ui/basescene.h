#pragma once

#include "event/event.h"
#include "ui/handlerlist.h"
#include "ui/surface.h"
#include "ui/updates.h"
#include "view/app.h"

namespace qv::ui {

// What a screen does otherwise than most.
struct ScreenOptions {
  StackPlace place = StackPlace::usual;
  // Of its main layer: how high it lies, and when it is asked for a touch.
  double z = 0;
  int touchPriority = 0;
};

// The base of every full screen: an engine scene with a main layer that takes touches, lists of functions for
// what happens to the screen, and the figures and effects that it moves.
//
//     Well::Well() : BaseScene("well") {
//       editorui(nodeList("well", "page"), ui, mainLayer);
//       leaveBy("back", [] { popScene(); });
//       onTap("throw", [this] { throwCoin(); });
//       followPlayer(mainLayer, [this] { setString(ui.get<Label>("gold"), std::to_string(player.money())); });
//     }
//
// A screen derives from it, builds its nodes in the constructor and keeps the ones it needs by name in `ui`.
// Functions that it registers may capture `this`: they end with the screen. What it shows of the player
// follows him, see `ui/followplayer.h`.
class BaseScene : public SceneObject, public Surface, public Updates {
 public:
  explicit BaseScene(const std::string& identity, const ScreenOptions& options = {});
  ~BaseScene() override;

  std::shared_ptr<engine::Scene> ccScene() const override { return scene; }
  bool checkRunning() const;
  // Leaves all that lies above it, screens and windows. False when it is not open.
  virtual bool comeBack();

  void registerOnEnterHandler(const std::string& key, std::function<void()> handler);
  void registerOnExitHandler(const std::string& key, std::function<void()> handler);
  void registerOnPopSceneHandler(const std::string& key, std::function<void()> handler);
  void OnPopScene() override;
  // Dormant: handlers end with their screen.
  void removeOnEnterHandler(const std::string& key) { onEnterHandlerList.remove(key); }
  void removeOnExitHandler(const std::string& key) { onExitHandlerList.remove(key); }

  void update(double dt) override;

  const std::shared_ptr<engine::Scene> scene;
  std::shared_ptr<Layer> mainLayer;
  // Events listened to in this scope end with the screen.
  EventScope visibleEventScope;

 private:
  HandlerList<> onEnterHandlerList, onExitHandlerList, onPopSceneHandlerList;
  double vitalityTime = 0;
};

// The screen on top, when it is one of these.
std::shared_ptr<BaseScene> currentBaseScene();

// One screen of a kind is enough: the player goes back to the one that is open already, and finds nothing
// over it. Nullptr when there is none.
template <typename Screen = BaseScene>
std::shared_ptr<Screen> comeBackTo(std::string_view identity) {
  const auto open = std::dynamic_pointer_cast<Screen>(findScene(identity));
  return open && open->comeBack() ? open : nullptr;
}

// What the framework needs of the player's record, which lies a room below: filled in once by the start-up.
struct PlayerServices {
  std::function<void()> everySecond;  // vitality and skill points grow over time
  std::function<void()> beforeExit;   // registers the reminders anew
};
PlayerServices& playerServices();

}  // namespace qv::ui
