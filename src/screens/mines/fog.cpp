// The search on the map: a fog lies over everything until it is over.

#include "core/localstring.h"
#include "core/text.h"
#include "player/excavation.h"
#include "screens/mines/map.h"
#include "ui/handydialog.h"
#include "ui/toast.h"

namespace qv::ui {

namespace {

constexpr double fadeTime = 1;
constexpr int fogPriority = -100;

}  // namespace

// A player at the limit is stopped before anything is paid, with a hint at a higher VIP level only
// where that would help.
void ExcavateMap::clickSearch() {
  if (!checkSearchesLeft()) return;
  if (excavation::checkMineExcavateMax(player)) {
    if (!excavation::canMineExcavateBeMore(player))
      return showToast(T(LSTR("MAP.THE_TREASURE_HAS_REACHED_THE_MAXIMUM_NUMBER_")));
    return showHandyDialog(
        HandyDialog::needHighervip,
        {.wholeText =
             T(LSTR("MAP.THE_TREASURE_HAS_REACHED_THE_MAXIMUM_NUMBER_PLEASE_UPGRADE_YOUR_VIP_LEVEL"))});
  }
  // The question with the price is put only when the search would end an attack.
  const auto question = [](int price) {
    constexpr const char* text =
        "MAP.RE_LOOKING_TO_GIVE_UP_PREVIOUSLY_TO_EXPLORE_THE_TREASURES_AND_SPEND__D_GOLD_CONTINUE";
    return excavation::checkSearchEndsAttack(player) ? T(LSTR(text), price) : "";
  };
  paySearch(question, [this] {
    // fogLayer holds a single layer, so a second one must not be laid while the first is there.
    if (!fogLayer) showFog();
  });
}

void ExcavateMap::showFog() {
  const auto shield = make<Layer>();
  shield->setTouchHandler([](const Touch&) { return true; }, fogPriority, true);
  mainLayer->addChild(shield, 50);
  // Set before the arrow and the information are refreshed, just as destroyFog clears it before
  // refreshing them again.
  fogLayer = shield;
  refreshPageTitle("UI/alpha/HVGA/excavate/excavate_main_title.png");
  showArrow();
  showInformation();
  // The steps follow one another: the fog fades in, the icon appears, lookAround runs, and only
  // its callback asks for the treasure. That answer leads to destroyFog.
  ui["search_fog"]->run(engine::sequence({engine::fadeIn(fadeTime), engine::call(lifetime.guard([this] {
                                            ui["search_icon"]->setVisible(true);
                                            lookAround([this] {
                                              ui["search_icon"]->setVisible(false);
                                              askForTreasure(
                                                  [this](const SearchResult& found) { destroyFog(found); });
                                            });
                                          }))}));
}

void ExcavateMap::destroyFog(const SearchResult& found) {
  // A type id of 0 leaves the map on its page.
  if (found.searchTypeid != 0) showPage(excavation::getSearchedID(player) + 1, false);
  refreshMap();
  // The result is copied, because the reference may be gone when the fade ends a second later.
  // Until then the layer stays and keeps answering touches.
  ui["search_fog"]->run(
      engine::sequence({engine::fadeOut(fadeTime), engine::call(lifetime.guard([this, found] {
                          showSearchText(found.searchOwner, found.searchTypeid);
                          std::exchange(fogLayer, nullptr)->removeFromParent();
                          showArrow();
                          showInformation();
                        }))}));
}

}  // namespace qv::ui
