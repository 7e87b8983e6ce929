/*
 * Lists the planned equipment of a hero, one board for each rank from his present one up to the
 * highest. The constructor sets up the drag list and follows the hero's rank; `showRanks` then
 * empties the list and builds it again through `addRank`. The icons are remembered in `items` as
 * they are made, and the list's hooks find the tapped one there.
 */
#include "screens/heroes/rankpanel.h"

#include "core/localstring.h"
#include "core/text.h"
#include "host/device.h"
#include "screens/items/craftpanel.h"
#include "tables/items.h"
#include "tables/parameter.h"
#include "ui/draglist.h"
#include "ui/followplayer.h"
#include "ui/widget/itemicon.h"

namespace qv::ui {

namespace {

// The boards are 200 high and stand 208 apart, which leaves a gap of 8 between them.
constexpr Rect rankListArea{270, 40, 260, 364};
constexpr Size boardSize{254, 200};
constexpr double boardStep = 208, itemStep = 80, itemLength = 64;
constexpr double tapInterval = 0.3;

// Indexed by rank less one; the assertion makes a change of the highest rank fail to build until
// the styles match it.
constexpr const char* rankStyles[] = {"equip_white",  "equip_green",  "equip_green",  "equip_blue",
                                      "equip_blue",   "equip_blue",   "equip_purple", "equip_purple",
                                      "equip_purple", "equip_purple"};
static_assert(std::size(rankStyles) == parameter::unit_max_rank);

}  // namespace

RankPanel::RankPanel(const HeroPtr& hero) : SidePanel("evolveequip") {
  addPicture(container, "UI/alpha/HVGA/equip_detail_title_bg.png", {400, 422});
  title = addText(container, "", {400, 422},
                  {.size = 20, .color = {251, 206, 16}, .anchor = middleAnchor, .z = 1});

  DragListInfo info{.cliprect = rankListArea};
  info.noshade = true;
  info.hooks.doPressIn = [this](Point point) {
    for (size_t i = 0; i < items.size(); ++i) {
      // Places count from 1, because 0 means that no icon was hit. The click hook takes the 1 off
      // again.
      if (containsPoint(items[i].icon, point)) return static_cast<int>(i) + 1;
    }
    return 0;
  };
  info.hooks.doClickIn = [this, lastTap = -1.0](Point, int place) mutable {
    const double now = host::KorvaxTime().million;
    // Only accepted taps set the time, so a tap refused for coming too soon does not prolong the
    // wait.
    if (place == 0 || now - lastTap < tapInterval) return;
    lastTap = now;
    openCraftPanel({.item = items[place - 1].id});
  };
  list = DragList::create(info, container, 1);
  followPlayer(
      container, [hero] { return hero->rank(); }, [this, hero](int rank) { showRanks(hero->tid(), rank); });
}

void RankPanel::showRanks(int hero, int from) {
  // The list and `items` must be emptied together, or taps would be tested against icons of boards
  // that are gone.
  list->clearList();
  items.clear();
  setString(title, T(LSTR(from < parameter::unit_max_rank ? "EQUIP.EVOLUTION" : "RANKPANEL.HIGHEST")));
  const double top = rankListArea.y + rankListArea.height;
  int boards = 0;
  // At the highest rank one board still remains, his present one. From rank 8 of 10 there are
  // three, and the list is 624 high.
  for (int rank = from; rank <= parameter::unit_max_rank; ++rank, ++boards) {
    addRank(hero, rank, top - boardStep * boards);
  }
  list->initListHeight(boardStep * boards);
}

void RankPanel::addRank(int hero, int rank, double top) {
  auto board = createScale9Sprite("UI/alpha/HVGA/tip_detail_bg.png", Rect{10, 10, 40, 40});
  board->setContentSize(boardSize);
  list->addItem(board, Point{400, top - boardSize.height / 2});
  const RankName name = Hero::getRankName(rank);
  auto title = createLabelWithFontInfo(LSTR(name.color) + name.step, rankStyles[rank - 1]);
  title->setPosition(boardSize.width / 2, boardSize.height - 18);
  board->addChild(title, 1);
  auto plan = rankPlan(hero, rank);
  for (int slot = 0; slot < 6; ++slot) {
    const int item = plan ? plan->items[slot] : 0;
    auto icon =
        item == 0 ? readequip::getUnknownIcon(1, itemLength) : readequip::createIcon(item, itemLength);
    // Two rows of three: slots 0 to 2 stand at x 47, 127 and 207 in the upper row, slots 3 to 5
    // below them.
    icon->setPosition(boardSize.width / 2 + itemStep * (slot % 3 - 1), slot < 3 ? 128 : 48);
    board->addChild(icon, 1);
    // Unknown icons are not remembered, so a tap on them does nothing.
    if (item != 0) items.push_back({item, icon});
  }
}

}  // namespace qv::ui
