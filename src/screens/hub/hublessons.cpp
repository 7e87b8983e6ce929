#include "player/readhero.h"
#include "screens/announce/announce.h"
#include "screens/hub/mainscene.h"
#include "ui/guide.h"

namespace qv::ui {

namespace {

constexpr double tavernOffset = -600;
constexpr double tavernEnchOffset = -130;
constexpr int guidedHero = 45;  // whose last soul stone comes from the tavern

}  // namespace

bool MainScene::teachAt(const char* step, const char* building) {
  const mainres::Place& place = *mainres::building(building);
  return teach(step, {.position = place.pos + place.touchCenter,
                      .radius = place.touchRadius,
                      .container = map.layer(place.layer),
                      .parent = map.layer(mainres::MapLayer::top),
                      .dialogContainer = mainLayer});
}

void MainScene::teachCampaign() {
  if (teachAt("gotoSelectStage", "pve")) map.reset();
}

void MainScene::createTavernTeach() {
  if (std::exchange(isTavernTeaching, true)) return;
  auto begin = lifetime.guard([this] {
    if (!teachAt("FTintoMain", "tavern")) return;
    map.setbgOffset(tavernOffset);
    // Only the tavern takes taps until the player has been there.
    constexpr int priority = -200;
    teachLayer = make<Layer>();
    teachTouches.btRegisterClick({.key = "tavern"}, buildings.getMainButtonTouchConfig("tavern"));
    teachLayer->setTouchHandler(teachTouches.btGetMainTouchHandler(), priority, true);
    mainLayer->addChild(teachLayer);
  });
  if (!from5v5) return begin();
  announce(announcement::PopHeroCard{.id = 1, .callback = begin});
}

void MainScene::endTavernTeach() {
  if (!checkTeachDone("FTGoldOne")) return;
  for (const char* step : {"FTintoMain", "FTGoldClose", "FTbackToMain"}) endTeach(step);
  if (teachLayer) teachLayer->removeFromParent();
  teachLayer = nullptr;
}

void MainScene::doTeachTavernEnch() {
  if (player.getHero(guidedHero) || readhero::getStoneLack(player, guidedHero) != 1) return;
  if (checkTeachDone("gotoTavernEnch")) return;
  map.setbgOffset(tavernEnchOffset);
  teachAt("gotoTavernEnch", "tavern");
}

}  // namespace qv::ui
