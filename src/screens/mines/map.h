#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>

#include "core/value.h"
#include "screens/mines/infobox.h"
#include "screens/mines/minerequests.h"
#include "screens/mines/minescene.h"
#include "screens/mines/pagestrip.h"
#include "screens/mines/treasurepage.h"

namespace qv::ui {

// How the map opens.
struct ExcavateMapInfo {
  static ExcavateMapInfo of(const Value& arguments);

  // Somebody has asked the player to defend the treasure; there is nothing to search here.
  bool defend = false;
  // A link of the chat has led here. Without a treasure the player goes back to the chat.
  bool fromChat = false;
  std::int64_t initId = 0;  // the treasure to begin with
  // What a search has just found.
  std::string searchOwner = "";
  int searchTypeid = 0;
};

// The treasures that the player knows, one on each page: what stands there to be won or is dug up, who
// defends it, and for how long. The player turns the pages, searches for more treasures, and goes from here
// to every point that he attacks or defends.
class ExcavateMap : public mines::MineScene {
 public:
  explicit ExcavateMap(ExcavateMapInfo info = {});

  // Builds the pages anew and shows this one, counted from 1. Without any treasure the player leaves the map.
  void initMap(size_t index = 1);

 private:
  void onEnterMap();
  void showTreasures() override;
  void showLastPage(bool noticed);
  // False when there is nothing to show any more; the player is on his way out then.
  bool checkWork();
  // Everything around the page.
  void refreshMap();
  void refreshPageTitle(const std::string& art);

  // The page of the current treasure, with its taps. Right after the notice that it was won, the notice says
  // it all.
  std::unique_ptr<mines::TreasurePage> createPage(bool noticed = false);
  void showPage(size_t index, bool noticed);
  void clickPoint(const mines::DefencePoint& point, const Message& treasure);
  void openTeam(const Message& treasure, std::int64_t team, bool skipWindow);
  void doInvite();
  void createRevengeShade();
  void clearRevengeShade();
  // The box and the buttons, unless something lies over them.
  void showInformation();

  // What has happened; in `mapnotices.cpp`.
  void showSearchText(const std::string& owner, int kind);
  bool showBattleReward();
  void tellTimeout();

  // Keeps the box up to date, and ends an attack that takes too long.
  void watchTreasure(double dt);

  // Turning pages; in `paging.cpp`.
  enum class Turn { previous, next };
  void registerPaging();
  void startTurn();
  void turnPage(Turn turn);
  void endTurn();
  void showArrow();

  // The search; in `fog.cpp`.
  void clickSearch();
  void showFog();
  void destroyFog(const SearchResult& found);

  ExcavateMapInfo info;
  std::int64_t currentid = 0;
  size_t currentIndex = 1;
  mines::InfoBox infoBox;
  mines::PageStrip pageStrip;

  NodePtr animLayer;  // slides when a page turns
  std::unique_ptr<mines::TreasurePage> page, nextPage;
  std::deque<Turn> turnPageQueue;
  bool lockTurnPage = false;

  NodePtr revenge_shade_layer;
  NodePtr fogLayer;  // takes every touch during a search
  double sinceSecond = 0, sinceMinute = 0;
};

}  // namespace qv::ui
