/*
 * Checks the names of the wanted screens, then leaves the rest to a handler that runs with every
 * game update. The handler enters the game once the sign-in scene is there, waits until the main
 * scene has replaced it, removes itself and opens the screens in the order given.
 */
#include "screens/tools/developerstart.h"

#include <stdexcept>

#include "core/text.h"
#include "host/development.h"
#include "screens/login/serverlogin.h"
#include "screens/story/storylayer.h"
#include "screens/tools/gmcommands.h"
#include "ui/guide.h"
#include "ui/openscreen.h"

namespace qv::ui {

namespace {

// "shop:id=3,replace=1" opens the shop with these arguments.
void openByText(const std::string& text) {
  // Without a colon the whole text is the name, because substr up to npos takes everything.
  const size_t colon = text.find(':');
  Value arguments;
  if (colon != std::string::npos) {
    for (const std::string& pair : SplitEx(text.substr(colon + 1), ",")) {
      const size_t equal = pair.find('=');
      // An argument without an equal sign counts as 1, so "shop:replace" means the same as
      // "shop:replace=1".
      const std::string value = equal == std::string::npos ? "1" : pair.substr(equal + 1);
      const auto number = gm::numberIn(value);
      arguments.set(pair.substr(0, equal), number ? Value(*number) : Value(value));
    }
  }
  openScreen(text.substr(0, colon), arguments);
}

}  // namespace

void openAfterSignIn(const std::vector<std::string>& screens) {
  static const std::string key = "openAfterSignIn";
  for (const std::string& text : screens) {
    const std::string name = text.substr(0, text.find(':'));
    // All names are checked before anything is changed, so a wrong one throws and leaves no
    // handler behind. The name main stands for the hub itself and opens nothing.
    if (name == "main" || hasScreen(name)) continue;
    std::string others;
    for (const std::string& other : screenNames()) others += " " + other;
    const char* hint = host::isDevelopment() ? "" : "; those of developers need QV_DEVELOPMENT=1";
    throw std::invalid_argument("there is no screen " + name + ", but" + others + hint);
  }
  // What a new player is shown and taught would stand in front; it waits for the next start.
  storiesAreTold() = false;
  guideHooks() = {.finishAll = guideHooks().finishAll};
  registerGameUpdateHandler(key, [screens, entered = false](double) mutable {
    const SceneObjectPtr scene = getCurrentScene();
    if (!scene) return;
    if (const auto login = std::dynamic_pointer_cast<ServerLogin>(scene); login && !entered) {
      // The handler runs again while the sign-in is still showing; this flag keeps it from
      // entering twice.
      entered = true;
      login->enterGame();
    }
    if (scene->identity != "main") return;
    // Removing the handler may destroy the closure and its captured list, so the loop works on a
    // copy.
    const std::vector<std::string> names = screens;
    removeGameUpdateHandler(key);
    for (const std::string& name : names) {
      if (name != "main") openByText(name);
    }
  });
}

}  // namespace qv::ui
