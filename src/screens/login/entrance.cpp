#include "screens/login/entrance.h"

#include "core/localstring.h"
#include "core/text.h"
#include "host/signin.h"
#include "view/geometry.h"

namespace qv::ui {

Entrance::Entrance(BaseScene& scene) {
  const Size window = visibleSize();
  auto background = createSprite("installer/splash.jpg");
  const Size picture = background->contentSize();
  background->setPosition(window.width / 2, 240);
  if (window.height / picture.height < window.width / picture.width)
    background->setScale(window.width / picture.width);
  scene.mainLayer->addChild(background, -2);

  logo = createSprite("installer/logo.png");
  logo->setScale(0.85);
  logo->setPosition(window.width / 2, 400);
  scene.mainLayer->addChild(logo, -1);

  version = createttf(T(LSTR("SERVERLOGIN.VERSION_")) + host::SeverConsts::getBaseVersion(), 15);
  version->setAnchor(1, 0);
  version->setPosition(window.width - 10, 6);
  setLabelShadow(version, {0, 0, 0}, {0, 1});
  scene.mainLayer->addChild(version);
}

std::shared_ptr<Layer> centredLayer() {
  auto layer = make<Layer>();
  layer->setPosition(visibleSize().width / 2 - 400, 0);
  return layer;
}

}  // namespace qv::ui
