/*
 * Plays a list of logo pictures one after another, where the end of each fade starts the next, and
 * then replaces the scene with the sign-in screen.
 */
#include "screens/login/platformlogo.h"

#include "host/device.h"
#include "host/protect.h"
#include "screens/login/serverlogin.h"

namespace qv::ui {

PlatformLogo::PlatformLogo() : BaseScene("platformlogo"), logos(logosFor(host::device().KorvaxSDKType)) {
  showNext();
}

std::vector<std::string> PlatformLogo::logosFor(int sdkType) {
  const std::string house = "installer/team_logo.png";
  const std::string platform = "installer/platform_logo.png";
  if (sdkType == 105) return {house, platform};
  if (sdkType == 106) return {platform, house};
  return {house};
}

// The index moves on before the fade runs, so the call at its end finds the next picture. With two
// logos the third call sees next == 2 and leaves.
void PlatformLogo::showNext() {
  if (next == logos.size()) {
    replaceScene(std::make_shared<ServerLogin>());
    return;
  }
  auto picture = createSprite(logos[next++]);
  picture->setPosition(400, 240);
  picture->setOpacity(0);
  mainLayer->addChild(picture);
  picture->run(
      engine::sequence({engine::fadeIn(0.5), engine::delay(1), engine::fadeOut(0.5),
                        engine::call(lifetime.guard([this] { host::protect([this] { showNext(); }); }))}));
}

}  // namespace qv::ui
