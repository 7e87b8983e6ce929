/*
 * Runs a search in steps: payment, a look around, then the question to the server, whose answer
 * may replace this scene with the map. The flag for a running search is set once payment is
 * through and cleared by the answer.
 */
#include "screens/mines/search.h"

#include "player/account.h"
#include "player/excavation.h"
#include "screens/mines/map.h"
#include "screens/settings/bename.h"

namespace qv::ui::mines {

ExcavateSearch::ExcavateSearch() : MineScene("excavatesearch") {
  searchButton("search_button", [this] { search(); });
  // Others read the name of whoever holds a treasure.
  registerOnEnterHandler("askForName", [this] {
    if (!getName(player).empty()) return;
    openNaming({.destroyHandler = lifetime.guard([this] { leaveScene(*this); })});
  });
}

void ExcavateSearch::search() {
  if (searching) return;
  paySearch({}, [this] {
    searching = true;
    lookAround([this] {
      askForTreasure([this](const SearchResult& found) {
        // Cleared before the test, so that after a search in vain the player can start another.
        searching = false;
        // Type 0 means that nothing was found.
        if (found.searchTypeid == 0 || getCurrentScene().get() != this) return;
        replaceScene(std::make_shared<ExcavateMap>(
            ExcavateMapInfo{.searchOwner = found.searchOwner, .searchTypeid = found.searchTypeid}));
      });
    });
  });
}

void ExcavateSearch::showTreasures() {
  if (!excavation::getData(player).empty()) replaceScene(std::make_shared<ExcavateMap>());
}

}  // namespace qv::ui::mines
