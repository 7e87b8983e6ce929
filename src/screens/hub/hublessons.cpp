#include "player/playerlimit.h"
#include "player/readhero.h"
#include "player/shops.h"
#include "player/tavern.h"
#include "screens/announce/announce.h"
#include "screens/hub/hubrules.h"
#include "screens/hub/mainscene.h"
#include "ui/guide.h"

namespace qv::ui {

namespace {

constexpr double tavernOffset = -600;

// What is told of a building that has opened, until the player has been on its screen, which ends it. The one
// that opens last comes first.
constexpr std::pair<const char*, const char*> openings[] = {{"exercise", "openExercise"},
                                                            {"estren", "openEnhance"},
                                                            {"defence", "opencot"},
                                                            {"pvp", "openpvp"},
                                                            {"shop", "openShop"}};

bool isOpen(const std::string& building) {
  return playerlimit::checkAreaUnlock(player, areaOf(building));
}

// A merchant who came by himself and leaves again.
bool isPassingBy(int shop) {
  return getShopExpireTime(player, shop).value_or(0) > 0;
}

}  // namespace

bool MainScene::teachAt(const char* step, const char* building) {
  const mainres::Place& place = *mainres::building(building);
  return teach(step, {.position = place.pos + place.touchCenter,
                      .radius = place.touchRadius,
                      .caption = buildings.nameOf(building),
                      .container = map.layer(place.layer),
                      .parent = map.layer(mainres::MapLayer::top),
                      .dialogContainer = mainLayer});
}

void MainScene::teachCampaign() {
  if (teachAt("gotoSelectStage", "pve")) map.reset();
}

// Also brings the building into the middle of the screen.
bool MainScene::pointAt(const char* step, const char* building) {
  constexpr double middle = 400;
  if (!teachAt(step, building)) return false;
  bgHorizontalScroll(middle - mainres::building(building)->pos.x);
  return true;
}

void MainScene::teachOpenModule() {
  // Before that the tavern takes every tap, and must stay in sight.
  if (!checkTeachDone("FTGoldOne")) return;
  // One at a time, since what is said of neighbours would cover each other: first merchants, who leave again,
  // then the building that opened last.
  bool isPointing = false;
  const auto point = [&](const char* step, const char* building, bool isThere) {
    if (isPointing) breakTeach(step);
    isPointing = isPointing || (isThere && pointAt(step, building));
  };
  point("openStarshop", "starshop", isPassingBy(starShop) && isStarshopOpen(player));
  point("openSoSpecialShop", "ssshop", isPassingBy(soSpecialShop));
  point("openSpecialShop", "sshop", isPassingBy(specialShop));
  for (const auto& [building, step] : openings) point(step, building, isOpen(building));
}

void MainScene::createTavernTeach() {
  if (std::exchange(isTavernTeaching, true)) return;
  auto begin = lifetime.guard([this] {
    if (!teachAt("FTintoMain", "tavern")) return;
    // A flat window lifts the chat button, which would hide the name of the campaign.
    map.setbgOffset(tavernOffset + getDisplayVertex().bottom);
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
  if (player.getHero(awaitedHero) || readhero::getStoneLack(player, awaitedHero) != 1) return;
  pointAt("gotoTavernEnch", "tavern");
}

}  // namespace qv::ui
