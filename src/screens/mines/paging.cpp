// How the map turns its pages: by the arrows and by strokes, one after the other.

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/director.h"
#include "player/excavation.h"
#include "screens/mines/map.h"
#include "view/look.h"

namespace qv::ui {

namespace {

// How far the layer slides for one turn. The new page is laid exactly this far off, so that it
// ends where the old one stood.
constexpr double pageWidth = 700;
// A stroke must be longer than this to count; one of exactly 100 does nothing.
constexpr double stroke = 100;

}  // namespace

void ExcavateMap::registerPaging() {
  const auto arrow = [this](const char* name, Turn turn) {
    const auto ask = [this, turn] {
      // A tap only joins the queue, so taps made while a page still slides are carried out
      // afterwards, in order.
      turnPageQueue.push_back(turn);
      engine::director().touches().forget();
    };
    // Points for defenders pass below it.
    onTap({name, -1}, ask, {.clickInterval = std::nullopt});
  };
  arrow("left_button", Turn::previous);
  arrow("right_button", Turn::next);
  registerUpdateHandler("update_map", [this](double) { startTurn(); });
  // It claims no touch, so a stroke may begin on anything.
  btRegisterHandler({.key = "drag_map"},
                    [this, began = std::map<int, Point>()](const Touch& touch, bool) mutable {
                      if (touch.wheel) return false;
                      // Kept by finger, so two fingers down at once don't mix up their starting
                      // points.
                      if (touch.phase == TouchPhase::Began) began[touch.finger] = touch.point;
                      if (touch.phase != TouchPhase::Ended) return false;
                      const auto start = began.find(touch.finger);
                      if (start == began.end()) return false;
                      // From x 400 to x 250 the way is -150, which asks for the next page.
                      const double way = touch.point.x - start->second.x;
                      began.erase(start);
                      if (std::abs(way) > stroke)
                        turnPageQueue.push_back(way < 0 ? Turn::next : Turn::previous);
                      return false;
                    });
}

void ExcavateMap::startTurn() {
  if (lockTurnPage || turnPageQueue.empty()) return;
  const Turn turn = turnPageQueue.front();
  turnPageQueue.pop_front();
  // Treasures may have left the list since the page was made.
  const size_t pages = excavation::getData(player).size();
  // Pages count from 1. On page 5 with 3 left this gives 3; with none left it gives 0, and both
  // turns are dropped below.
  currentIndex = std::min(currentIndex, pages);
  const bool last = turn == Turn::next ? currentIndex >= pages : currentIndex <= 1;
  if (!last) turnPage(turn);
}

void ExcavateMap::turnPage(Turn turn) {
  // Holds back the queue until endTurn, since there is room for only one nextPage.
  lockTurnPage = true;
  const size_t before = currentIndex;
  const double way = turn == Turn::next ? pageWidth : -pageWidth;
  currentIndex += turn == Turn::next ? 1 : -1;
  showArrow();
  pageStrip.slide(before, currentIndex);
  nextPage = createPage();
  nextPage->container->setPosition(way, 0);
  animLayer->addChild(nextPage->container);
  animLayer->run(engine::sequence({engine::easeSineOut(engine::moveBy(slideTime, {-way, 0})),
                                   engine::call(lifetime.guard([this] { endTurn(); }))}));
}

void ExcavateMap::endTurn() {
  page->container->removeFromParent();
  page = std::move(nextPage);
  // Page and layer go back to 0 in the same step, so what the player sees doesn't jump.
  page->container->setPosition(0, 0);
  animLayer->setPosition(0, 0);
  lockTurnPage = false;
  refreshMap();
}

void ExcavateMap::showArrow() {
  ui["left_button"]->setVisible(!fogLayer && currentIndex > 1);
  ui["right_button"]->setVisible(!fogLayer && currentIndex < excavation::getData(player).size());
}

}  // namespace qv::ui
