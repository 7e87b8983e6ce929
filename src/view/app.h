#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene.h"

// The app shell: the stack of screens, the frame step, and what happens when the game starts, goes to the
// background and comes back.
namespace qv {

// Where a screen stands: anywhere, as one that the game begins with, or as the hub, which never leaves the
// stack while somebody plays.
enum class StackPlace { usual, first, hub };

// What the stack needs of a screen; the scene base of the UI framework derives from it.
class SceneObject {
 public:
  explicit SceneObject(std::string identity, StackPlace place = StackPlace::usual)
      : identity(std::move(identity)), place(place) {}
  virtual ~SceneObject() = default;

  // The engine scene that the screen fills.
  virtual std::shared_ptr<engine::Scene> ccScene() const = 0;
  // The screen's last call from the stack.
  virtual void OnPopScene() {}
  virtual void update(double /*dt*/) {}

  const std::string identity;  // such as "main" for the hub
  const StackPlace place;
};
using SceneObjectPtr = std::shared_ptr<SceneObject>;

// A screen that left the stack lives on until the engine has taken its scene off the screen, so it may take
// itself away.
void pushScene(SceneObjectPtr scene);
// Does nothing on the hub, nor on the last screen.
void popScene();
// The same, and nothing on the server login and the logo either. Dormant.
void popScene2();
// What ends with an answer or a notice leaves its own screen, and none to which the player has gone on.
void leaveScene(const SceneObject& scene);
// Leaves all that lies above that screen. False when it is not on the stack.
bool returnToScene(const SceneObject& scene);
// On the hub: pushes.
void replaceScene(SceneObjectPtr scene);
// Leaves every screen for this one, the hub too: the player goes back to the beginning.
void replaceAllScenes(SceneObjectPtr scene);
// 0 on the hub, the server login and the logo, else the number of screens.
int getSceneCount();
// True when the hub is somewhere on the stack, so that going back ends there.
bool hubBelow();
SceneObjectPtr getCurrentScene();
// The topmost one of that identity, or nullptr.
SceneObjectPtr findScene(std::string_view identity);
// Of every screen on the stack, the lowest first; "" for one without.
std::vector<std::string> sceneIdentities();

// What a reply opens belongs on the screen that asked, and nowhere once the player has gone on.
template <typename Handler>
auto whileHere(Handler handler) {
  return [handler = std::move(handler), from = std::weak_ptr(getCurrentScene())](const auto& reply) {
    if (getCurrentScene() == from.lock()) handler(reply);
  };
}

// Called once a frame with the bounded time; one handler a key.
void registerGameUpdateHandler(const std::string& key, std::function<void(double dt)> handler);
void removeGameUpdateHandler(const std::string& key);
// The frame step. The engine calls it every frame.
void gameUpdate();

void applicationDidEnterBackground();
void applicationWillEnterForeground();
// Reminders are for players who do not look at the game, so they show only from here.
void applicationInBackground();

// The functions that make the rooms ready, in order: whatever one calls stands before it. The program fills
// the list, `start` runs it.
using LoadFunction = void (*)();
std::vector<LoadFunction>& needLoadFiles();
void loadAllFiles();

// Makes the screens that the game may begin with: the logo after a restart on a phone, else the server login.
struct FirstScenes {
  std::function<SceneObjectPtr()> serverlogin;
  std::function<SceneObjectPtr()> platformlogo;
};
// Starts the game: language, modules, fonts, caches, then the first screen and the frame step. One that runs
// ends first.
void start(FirstScenes scenes);
// Ends the game with all that it has: screens, listeners, the player's session, and what modules keep for it
// (see `core/memory.h`).
void endGame();
// Makes the screen that the game began with anew, in the place of all others.
void openFirstScene();
// The handler of the event "RestartGame": it puts the logo in the place of the current screen.
std::function<void()> OnRestartGame();

// True on developers' builds.
extern bool debug_mode;

namespace exitgame {
// Frees animations and resources when the game ends.
void load();
}  // namespace exitgame

}  // namespace qv
