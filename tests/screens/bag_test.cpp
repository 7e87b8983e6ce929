#include <algorithm>

#include "core/localstring.h"
#include "screens/items/bagboard.h"
#include "screens/items/composewindow.h"
#include "screens/items/equipdetail.h"
#include "screens/items/fastsell.h"
#include "screens/items/handbook.h"
#include "screens/items/package.h"
#include "screens/items/purchaseboard.h"
#include "screens/items/saleboard.h"
#include "screens/roomforwords.h"
#include "support/touches.h"
#include "tables/items.h"
#include "ui/widget/rewardcard.h"

namespace qv::ui {
namespace {

// The item of a family whose text is longest in the present language.
int longest(ItemCategory category, std::string ItemProfile::*text) {
  const std::vector<int> items = itemsOf(category);
  return *std::max_element(items.begin(), items.end(), [text](int a, int b) {
    return LSTR((*itemProfile(a)).*text).size() < LSTR((*itemProfile(b)).*text).size();
  });
}

void fillBag() {
  for (ItemCategory category : {ItemCategory::PARTS, ItemCategory::SYNTHETICS, ItemCategory::FRAGMENT,
                                ItemCategory::REEL, ItemCategory::SOUL_STONE, ItemCategory::CONSUMABLES}) {
    for (int item : itemsOf(category)) player.addEquip(item, 999);
  }
}

TEST_F(RoomForWords, Bag) {
  for (BagSide side : {BagSide::items, BagSide::fragments}) {
    check([side] {
      fillBag();
      pushScene(std::make_shared<Package>(side));
    });
  }
}

TEST_F(RoomForWords, BagBoard) {
  for (ItemCategory category : {ItemCategory::SYNTHETICS, ItemCategory::FRAGMENT, ItemCategory::REEL,
                                ItemCategory::SOUL_STONE, ItemCategory::CONSUMABLES}) {
    check([category] {
      fillBag();
      const int item = longest(category, &ItemProfile::description);
      auto board = makeWindow<BagBoard>(item, [](BagAction) {});
      currentBaseScene()->mainLayer->addChild(board);
    });
  }
}

TEST_F(RoomForWords, Sale) {
  check([] {
    fillBag();
    openSaleBoard(longest(ItemCategory::FRAGMENT, &ItemProfile::name), {});
  });
}
TEST_F(RoomForWords, Purchase) {
  check([] {
    openWindow<PurchaseBoard>(PurchaseInfo{.id = longest(ItemCategory::FRAGMENT, &ItemProfile::name),
                                           .amount = 20,
                                           .price = 123456,
                                           .pay = "diamond"});
  });
}
TEST_F(RoomForWords, QuickSale) {
  check([] {
    for (int item : {371, 372, 373, 374, 384}) player.addEquip(item, 999);
    popFastSell({});
  });
}
TEST_F(RoomForWords, Composition) {
  check([] {
    const int fragment = longest(ItemCategory::FRAGMENT, &ItemProfile::name);
    player.addEquip(fragment, 1);
    openComposeWindow(fragment, {});
  });
}
TEST_F(RoomForWords, ItemDetail) {
  check([] {
    fillBag();
    openEquipDetail(longest(ItemCategory::PARTS, &ItemProfile::name));
  });
}
TEST_F(RoomForWords, Handbook) {
  check([] { pushScene(std::make_shared<Handbook>()); });
}
TEST_F(RoomForWords, RewardCard) {
  check([] {
    auto card = readequip::createRewardCard(101);
    card->setPosition(400, 100);
    currentBaseScene()->mainLayer->addChild(card);
  });
}

}  // namespace
}  // namespace qv::ui
