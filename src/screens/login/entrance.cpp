/*
 * Puts the splash picture at depth -2 and the logo at -1 in the scene's mainLayer, so that both
 * stay below whatever is added at the default depth.
 */
#include "screens/login/entrance.h"

#include "core/localstring.h"
#include "core/text.h"
#include "host/signin.h"
#include "view/geometry.h"
#include "view/placement.h"

namespace qv::ui {

Entrance::Entrance(BaseScene& scene) {
  auto background = createSprite("installer/splash.jpg");
  background->setPosition(400, 240);
  scene.mainLayer->addChild(background, -2);

  logo = createSprite("installer/logo.png");
  logo->setScale(0.85);
  logo->setPosition(400, 400);
  scene.mainLayer->addChild(logo, -1);
  keepInWindow(logo);

  version = createttf(T(LSTR("SERVERLOGIN.VERSION_")) + host::SeverConsts::getBaseVersion(), 15);
  // Anchored at its lower right corner, the label grows to the left: a longer version text still
  // ends 10 from the right edge.
  version->setAnchor(1, 0);
  keepAtEdges(version, [](const DisplayVertex& edges) { return Point{edges.right - 10, edges.bottom + 6}; });
  setLabelShadow(version, {0, 0, 0}, {0, 1});
  scene.mainLayer->addChild(version);
}

}  // namespace qv::ui
