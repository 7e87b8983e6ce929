/*
 * Lists the stages where a hero's soul stones drop and keeps the count of held and needed stones
 * current. createList fills ways once, and the list hooks and refreshCounts then work on that
 * vector, so it must be complete before the player's data is followed. The rows stay as they are
 * for the life of the window, while their limits and the amount are refreshed.
 */
#include "screens/heroes/stonedetail.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "player/itemsources.h"
#include "player/readhero.h"
#include "tables/items.h"
#include "tables/units.h"
#include "ui/draglist.h"
#include "ui/followplayer.h"
#include "ui/layout/readnode.h"
#include "ui/widget/itemicon.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

// The list area is 190 high, so a fourth row is already partly cut off.
constexpr double stoneRowGap = 50;
constexpr Rect stoneListArea{264, 112, 272, 190};
constexpr Point amountPlace{352, 326};
constexpr Color3 tooFew{255, 80, 60};

}  // namespace

StoneDetail::StoneDetail(int hero) : PopWindow("stonedetail"), hero(hero) {
  editorui(nodeList("herodetail", "stones"), ui, container);
  setString(ui.get<Label>("name"), unitName(hero));
  shrinkNodeToWidth(ui["name"], 200);
  auto icon = readequip::createIcon(readhero::getStoneid(hero), 56);
  icon->setPosition(306, 340);
  container->addChild(icon, 2);
  createList();
  leaveBy("close");
  onTap("return", [this] { destroy(); });
  leaveBeside(ui["frame"], {}, 10);
  followPlayer(container, [this] { refreshCounts(); });
}

void openStoneDetail(int hero) {
  openWindow<StoneDetail>(hero);
}

void StoneDetail::createList() {
  const int stone = readhero::getStoneid(hero);
  DragListInfo info{.cliprect = stoneListArea, .noshade = true};
  // Rows are numbered from 1 here and in the hooks, with 0 for a press beside all of them. The
  // factor multiplies the present scale, so a press with 0.95 has to be followed by one release
  // with 1 / 0.95 to bring the icon back to its size.
  const auto scale = [this](int row, double factor) {
    if (row > 0) ways[row - 1].icon->setScale(ways[row - 1].icon->scale() * factor);
  };
  info.hooks.doPressIn = [this, scale](Point point) {
    for (size_t i = 0; i < ways.size(); ++i) {
      if (!containsPoint(ways[i].node, point)) continue;
      scale(static_cast<int>(i) + 1, 0.95);
      return static_cast<int>(i) + 1;
    }
    return 0;
  };
  info.hooks.cancelPressIn = [scale](Point, int row) { scale(row, 1 / 0.95); };
  info.hooks.doClickIn = [this](Point point, int row) {
    // The finger must still be on the row where it went down; sliding off before release opens
    // nothing.
    if (row > 0 && containsPoint(ways[row - 1].node, point)) openSource(ways[row - 1].stage);
  };
  list = DragList::create(info, container, 3);
  for (int stage : getItemSources(stone)) {
    SourceBoard way = createSourceBoard(stage);
    // ways.size() is the index of the row being added, as the row is stored only afterwards. The
    // half step centres it: the first is at 112 + 190 - 25 = 277, the second at 227.
    list->addItem(way.node,
                  Point{400, stoneListArea.y + stoneListArea.height - stoneRowGap * (ways.size() + 0.5)});
    ways.push_back(std::move(way));
  }
  list->initListHeight(stoneRowGap * ways.size());
  // From here on only the case without a single stage is handled: a text takes the place of the
  // rows, from the item's own entry if it has one.
  if (!ways.empty()) return;
  auto item = itemProfile(stone);
  const std::string howToGet =
      item && !item->howToGet.empty()
          ? item->howToGet
          : "STONEDETAIL.THE_HERO_DEBRIS_WILL_NOT_BE_GAINED_FROM_THIS_CROSS_TEMPORARILY";
  auto explanation = createLabelTTF(T(LSTR(howToGet)), 18);
  setLabelColor(explanation, cream);
  explanation->setDimensions({240, 0});
  explanation->setPosition(400, 230);
  container->addChild(explanation, 3);
}

void StoneDetail::refreshCounts() {
  for (SourceBoard& way : ways) way.refreshLimit();
  if (amount) amount->removeFromParent();
  amount = nullptr;
  // No need means that there is nothing to count towards, and the old amount has already been
  // removed by then.
  const std::optional<int> need = readhero::getStoneNeed(player, hero);
  if (!need) return;
  amount = make<Node>();
  amount->setPosition(amountPlace);
  container->addChild(amount, 3);
  const int held = readhero::getStoneAmount(player, hero);
  double x = 0;
  // Three labels, because only the held number changes colour. With 12 held of 30 they read
  // (12/30) with the 12 in red; at 30 of 30 it is cream like the rest.
  for (const auto& [text, color] : {std::pair{std::string("("), cream},
                                    {formatNumWithComma(held), held < *need ? tooFew : cream},
                                    {T("/%d)", *need), cream}}) {
    auto label = createLabelTTF(text, 18);
    setLabelColor(label, color);
    label->setAnchor(0, 0.5);
    label->setPosition(x, 0);
    amount->addChild(label);
    // Each label starts where the one before it ends, however wide the number is.
    x += label->contentSize().width;
  }
}

}  // namespace qv::ui
