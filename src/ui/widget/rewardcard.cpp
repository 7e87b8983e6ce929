/*
 * Builds the card for a reward and shows it, either next to the pressed icon or in the middle of a
 * window. `getDetailCard` makes the card itself; for gear that some hero can take, it is asked for
 * a free band at the bottom, which `createHeroList` then fills. Building and placing are separate:
 * `showCardAbove` accepts the nullptr that `createRewardCard` may return, while `popCard` needs a
 * real card.
 */
#include "ui/widget/rewardcard.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "engine/tap.h"
#include "player/stages.h"
#include "tables/items.h"
#include "ui/popwindow.h"
#include "ui/widget/heroicon.h"
#include "ui/widget/itemicon.h"
#include "view/geometry.h"
#include "view/placement.h"

namespace qv::readequip {

namespace {

constexpr double hero_icon_len = 60, iconStep = 62, bandHeight = hero_icon_len + 20;
constexpr double cardWidth = 280, left = 20, iconLine = 15, titleLine = 90;
constexpr Point dotsPlace{216, 45};
constexpr size_t shownHeroes = 3;

void createHeroList(const NodePtr& card, int item, const std::vector<HeroPtr>& heroes) {
  shrinkNodeToWidth(addText(card, T(LSTR("EQUIPABLELIST.AVAILABLE_HEROES_")), {left, titleLine}, {.z = 1}),
                    cardWidth - 2 * left);
  for (size_t i = 0; i < std::min(heroes.size(), shownHeroes); ++i) {
    auto icon =
        readhero::createIcon({.id = heroes[i]->tid(), .rank = heroes[i]->rank(), .length = hero_icon_len});
    icon->setAnchor(0, 0);
    // With three icons the last one starts at 20 + 2 * 62 = 144 and ends at 204, just before the
    // dots at 216.
    icon->setPosition(left + iconStep * i, iconLine);
    icon->showAddTag(item);
    card->addChild(icon, 1);
  }
  if (heroes.size() > shownHeroes) {
    addText(card, "···", dotsPlace, {.size = 20, .anchor = middleAnchor, .z = 1});
  }
}

}  // namespace

std::shared_ptr<NineSlice> createRewardCard(const Value& id) {
  const int item = id.integer();
  // Text ids and heroes leave here, before the look into the item profiles, whose absence means
  // that there is no card.
  if (id.isText() || itemType(item) == "hero") return getDetailCard(id);
  auto profile = itemProfile(item);
  if (!profile) return nullptr;
  std::vector<HeroPtr> heroes;
  if (profile->isGear()) heroes = getEquipableHeroList(player, item);
  auto card = getDetailCard(id, {}, {.ow = cardWidth, .oh = heroes.empty() ? 0 : bandHeight});
  if (!heroes.empty()) createHeroList(card, item, heroes);
  return card;
}

void showCardAbove(const NodePtr& card, const NodePtr& icon, const NodePtr& container, double z) {
  if (!card || !icon) return;
  constexpr double edge = 8;
  const Size size = card->contentSize(), picture = icon->contentSize();
  // A touch zone over an icon has no picture of its own.
  const Size below = icon->messageRect().width > 0 ? icon->messageRect().size() : picture;
  const Point anchor = icon->anchor();
  // A point in the icon's own space, 4 above the middle of its upper edge. A picture of 72 by 72
  // with a centred anchor gives {36, 76}.
  const Point above{picture.width * anchor.x + below.width * (0.5 - anchor.x),
                    picture.height * anchor.y + below.height * (1 - anchor.y) + 4};
  const Point top = container->convertToNode(icon->convertToWorld(above));
  const DisplayVertex window = getDisplayVertex();
  const double highest = window.top - edge - size.height;
  // The 8 takes back the 4 added above and leaves 4 between the icon and the card's upper edge.
  // Both heights take the card to be anchored at the middle of its lower edge, as `DetailConfig`
  // has it by default.
  const double under = top.y - below.height - 8 - size.height;
  const double room = edge + size.width / 2;
  // Below is chosen only if the card fits there entirely; otherwise it is pushed down from the top
  // edge and may cover the icon.
  card->setPosition(std::clamp(top.x, window.left + room, window.right - room),
                    top.y > highest && under >= window.bottom + edge ? under : std::min(top.y, highest));
  container->addChild(card, z);
}

void popCard(const NodePtr& card, const NodePtr& node) {
  // Climbs to the nearest `PopWindow` around the node, or to the root of the tree when there is
  // none.
  engine::Node* window = node.get();
  while (window->parent() && !dynamic_cast<ui::PopWindow*>(window)) window = window->parent();
  auto layer = make<Layer>();
  card->setPosition(400, 240);
  layer->addChild(card);
  // The layer keeps this handler, so a shared pointer in it would keep the layer alive for good.
  std::weak_ptr<Layer> weak = layer;
  layer->setTouchHandler(
      [weak](const engine::Touch& touch) {
        auto card = weak.lock();
        if (!card || touch.phase != engine::TouchPhase::Ended) return true;
        engine::runTap([&] {
          card->run(engine::sequence({engine::easeBackIn(engine::scaleTo(0.2, 0)), engine::removeSelf()}));
        });
        return true;
      },
      0, true);
  layer->setScale(0);
  layer->run(engine::easeBackOut(engine::scaleTo(0.2, 1)));
  window->addChild(layer, 10);
}

}  // namespace qv::readequip
