/*
 * Fetches one picture per update, stretches the bar to the share that is done, and leaves the
 * scene in the same update in which the last picture is fetched.
 */
#include "screens/login/loading.h"

namespace qv::ui {

Loading::Loading(std::vector<std::string> resources) : BaseScene("loading"), resources(std::move(resources)) {
  auto background = createSprite("UI/alpha/HVGA/bg.jpg");
  background->setPosition(400, 240);
  mainLayer->addChild(background);
  auto groove = createSprite("UI/alpha/HVGA/herodetail-xp-bg.png");
  groove->setScale(1.5, 0.5);
  groove->setPosition(400, 80);
  mainLayer->addChild(groove);
  bar = createSprite("UI/alpha/HVGA/herodetail-xp.png");
  bar->setTextureRect({19, 10, 200, 8});
  bar->setAnchor(0, 0);
  bar->setScale(0, 1);
  groove->addChild(bar);
  registerUpdateHandler("loading", [this](double) { load(); });
}

// One a frame keeps the bar moving.
void Loading::load() {
  if (loaded < resources.size()) getSpriteFrame(resources[loaded++]);
  // An empty list counts as finished, which avoids dividing 0 by 0. With four pictures the bar
  // goes through 0.25, 0.5, 0.75 and 1.
  const double progress = resources.empty() ? 1 : double(loaded) / double(resources.size());
  bar->setScale(progress, 1);
  if (loaded == resources.size()) leaveScene(*this);
}

}  // namespace qv::ui
