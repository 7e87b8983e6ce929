/*
 * Clears the cached data and, if asked, the pictures, then replaces the scenes with the hub or the
 * first scene and opens the others above it by their identities.
 */
#include "screens/tools/reload.h"

#include "core/datatable.h"
#include "core/gametable.h"
#include "engine/moving.h"
#include "engine/texture.h"
#include "host/fromfiles.h"
#include "host/log.h"
#include "host/protect.h"
#include "net/request.h"
#include "screens/hub/mainscene.h"
#include "ui/openscreen.h"
#include "view/app.h"

namespace qv::ui {

void forgetData() {
  clearDataTable();
  host::readFilesAgain();
  registerFonts();
}

void reload(bool bClearTexture) {
  if (bClearTexture) {
    engine::textureCache().removeAll();
    engine::spriteFrameCache().removeAll();
    engine::forgetMovingPictures();
  }
  // Taken down before the scenes are replaced, since the old ones cannot be listed afterwards.
  const std::vector<std::string> identities = sceneIdentities();
  forgetData();
  hubBelow() ? openHubAnew() : openFirstScene();
  for (const std::string& identity : identities) {
    // The bottom scene has just been built, and an identity without a registered screen cannot be
    // opened by name.
    if (identity == "main" || !hasScreen(identity)) continue;
    host::KorvaxLog("pushScene: " + identity);
    // A screen that cannot open without arguments must not keep the others away.
    host::protect([&] { openScreen(identity); });
  }
  loadEnd();
}

void openHubAnew() {
  host::KorvaxLog("replaceScene: main");
  replaceAllScenes(createMainScene());
}

}  // namespace qv::ui
