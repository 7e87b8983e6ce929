/*
 * Exercises the bag and the windows around items: selling, buying, composing, crafting, the
 * handbook and the reward card. The first half fills screens with the longest texts of the present
 * language and leaves the judging to the check of its fixture. The second half drives the windows
 * by touches and reads back labels, places and counts. There the global player is set up anew for
 * each test, and nothing moves unless play advances the clock, the scene and the director
 * together.
 */
#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "player/itemsources.h"
#include "screens/items/bagboard.h"
#include "screens/items/composewindow.h"
#include "screens/items/craftpanel.h"
#include "screens/items/equipdetail.h"
#include "screens/items/equipinfo.h"
#include "screens/items/fastsell.h"
#include "screens/items/handbook.h"
#include "screens/items/package.h"
#include "screens/items/purchaseboard.h"
#include "screens/items/saleboard.h"
#include "screens/roomforwords.h"
#include "support/tables.h"
#include "support/touches.h"
#include "tables/items.h"
#include "tables/parameter.h"
#include "ui/widget/heroicon.h"
#include "ui/widget/rewardcard.h"
#include "view/placement.h"
#include "view/sound.h"

namespace qv::ui {
namespace {

// The item of a family whose text is longest in the present language.
int longest(ItemCategory category, std::string ItemProfile::*text) {
  // The family must not be empty, as the result of the search is read at once. Length is that of
  // the translated text, not of its key, and the first of equally long ones wins.
  const std::vector<int> items = itemsOf(category);
  return *std::max_element(items.begin(), items.end(), [text](int a, int b) {
    return LSTR((*itemProfile(a)).*text).size() < LSTR((*itemProfile(b)).*text).size();
  });
}

void fillBag() {
  for (ItemCategory category : {ItemCategory::PARTS, ItemCategory::SYNTHETICS, ItemCategory::FRAGMENT,
                                ItemCategory::REEL, ItemCategory::SOUL_STONE, ItemCategory::CONSUMABLES}) {
    // With 999 of each, every count takes three digits.
    for (int item : itemsOf(category)) player.addEquip(item, 999);
  }
}

TEST_F(RoomForWords, Bag) {
  for (BagSide side : {BagSide::items, BagSide::fragments}) {
    check([side] {
      fillBag();
      for (ItemCategory category : {ItemCategory::PARTS, ItemCategory::FRAGMENT})
        player.consumeEquip(itemsOf(category).front(), 999);  // the last row is not full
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
    // The board opens only for an item that the player owns.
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

// --- what the boards do ---

class BagTest : public testing::Test {
 protected:
  void SetUp() override {
    player.setup(downmsg("user"));
    // The player is global: the setup from an empty message drops what an earlier test gave him,
    // and the level has to be set after it.
    player.record()["_level"] = 30;
    pushScene(std::make_shared<BaseScene>("under"));
    play(0.1);
  }
  void play(double seconds) {
    // Sums of 0.05 are not exact. The small margin keeps a sum that ends just below the goal from
    // causing one step too many.
    for (double passed = 0; passed < seconds - 1e-9; passed += 0.05) {
      device.now += 0.05;
      // The scene is asked for in each step, because a step may push or pop one.
      if (auto scene = getCurrentScene()) scene->update(0.05);
      engine::director().step(0.05);
    }
  }
  void touch(TouchPhase phase, Point point) { engine::director().touch({phase, point}); }
  void press(const NodePtr& node, double seconds = 0) {
    // The place is taken before the touch, since the node may move or vanish while it is pressed.
    const Point place = node->convertToWorld(getCenterPos(node));
    touch(TouchPhase::Began, place);
    play(seconds);
    touch(TouchPhase::Ended, place);
    // The pause lets windows finish moving and keeps the next press from coming too soon.
    play(0.6);
  }
  void swipe(Point from, Point to, double seconds) {
    touch(TouchPhase::Began, from);
    play(seconds);
    touch(TouchPhase::Ended, to);
    play(0.6);
  }

  // Carries the clock that play moves on.
  TestDevice device;
};

TEST_F(BagTest, OffersWhatAnItemIsFor) {
  const std::pair<int, BagAction> cases[] = {{101, BagAction::check},    // gear
                                             {335, BagAction::check},    // the universal fragment
                                             {272, BagAction::compose},  // another one
                                             {390, BagAction::check},    // a sweep ticket
                                             {169, BagAction::use}};
  for (const auto& [item, action] : cases) EXPECT_EQ(actionFor(item), action) << item;
}

// The place of an icon in the grid, from 0; -1 when it is not there.
int placeInGrid(const NodePtr& node, int item) {
  // What lies below a hidden node counts as not there, so the items of a closed tab are not found.
  if (!node->visible()) return -1;
  if (node->name() == "item" + std::to_string(item)) {
    // Four columns 75 apart begin at x 393, and rows 80 apart at y 343. A node at 468, 263 has
    // place 1 + 4 = 5.
    return static_cast<int>((node->position().x - 393) / 75 + 4 * (343 - node->position().y) / 80);
  }
  for (const NodePtr& child : node->children()) {
    if (int place = placeInGrid(child, item); place >= 0) return place;
  }
  return -1;
}

TEST_F(BagTest, TheGridFollowsThePlayer) {
  for (int item : {169, 102, 101}) player.addEquip(item, 3);
  auto bag = std::make_shared<Package>(BagSide::items);
  pushScene(bag);
  play(0.5);
  const auto places = [&] {
    std::vector<int> found;
    for (int item : {103, 101, 102, 169}) found.push_back(placeInGrid(bag->mainLayer, item));
    return found;
  };
  // The first order goes by item and not by when it was added: 101 comes first although it was
  // given last.
  EXPECT_EQ(places(), (std::vector{-1, 0, 1, 2}));
  player.consumeEquip(101, 3);
  player.addEquip(103);
  // Tells the open bag that its contents are out of date; the grid is looked at again after two
  // steps.
  player.markChanged();
  play(0.1);
  EXPECT_EQ(places(), (std::vector{0, -1, 1, 2})) << "the newest comes first";
  tapScreen(711, 123);  // consumables
  play(0.1);
  EXPECT_EQ(places(), (std::vector{-1, -1, -1, 0}));
}

TEST_F(BagTest, AHeldButtonStepsOnByItself) {
  // Nothing to sell, no board.
  EXPECT_FALSE(openSaleBoard(101, {}));
  player.addEquip(101, 10);
  auto board = openSaleBoard(101, {});
  const auto amount = [&] { return board->ui.get<Label>("amount")->text(); };
  for (int tap = 0; tap < 3; ++tap) press(board->ui["plus"]);
  // The board starts with one, and each short press adds one.
  EXPECT_EQ(amount(), "4");
  press(board->ui["max"]);
  EXPECT_EQ(amount(), "10");
  // One hold of 1.25 seconds takes away three, from 10 to 7.
  press(board->ui["minus"], 1.25);
  EXPECT_EQ(amount(), "7");
}

TEST_F(BagTest, AShopSellsWhatItHas) {
  int bought = 0;
  PurchaseInfo slot{.id = 101, .amount = 5, .price = 30, .doBuy = [&] { ++bought; }};
  auto board = makeWindow<PurchaseBoard>(slot);
  board->popWindow();
  EXPECT_EQ(board->cost(), 150);
  press(board->ui["buy"]);
  EXPECT_EQ(bought, 1);
  board->destroy({}, true);
  // A slot that is sold out still tells the price of one, 30 and not 0, but its button buys
  // nothing.
  slot.amount = 0;
  board = makeWindow<PurchaseBoard>(slot);
  board->popWindow();
  EXPECT_EQ(board->cost(), 30);
  press(board->ui["buy"]);
  EXPECT_EQ(bought, 1);
}

TEST_F(BagTest, ALastingBoardIsOnlyHidden) {
  player.addEquip(101, 10);
  auto board = makeWindow<EquipInfoForSell>(101, nullptr);
  board->popWindow();
  board->show();
  play(0.3);
  press(board->ui["close"]);
  EXPECT_FALSE(board->isShow());
  // The same window must come back with its buttons alive; plus takes the amount from 1 to 2.
  board->show();
  play(0.3);
  press(board->ui["plus"]);
  EXPECT_EQ(board->ui.get<Label>("amount")->text(), "2");
}

// Hears whether a press makes a sound.
TEST_F(BagTest, ItemWindowsSound) {
  player.addEquip(101, 10);
  const auto sounds = [](const std::function<void()>& step) {
    // Each effect played takes the next number, the probe included. Two probes in a row differ by
    // 1, so a greater difference means that something sounded between them.
    const int before = *playEffect("probe");
    step();
    return *playEffect("probe") - before > 1;
  };
  std::shared_ptr<CraftPanel> panel;
  EXPECT_TRUE(sounds([&] { panel = openCraftPanel({.item = 101}); }));
  play(0.3);
  EXPECT_TRUE(sounds([&] { press(panel->ui["action"]); })) << "the ways to get it";
  EXPECT_TRUE(sounds([&] { press(panel->ui["craft"]); })) << "back";
  EXPECT_TRUE(sounds([&] { tapScreen(10, 10); })) << "closed";
  play(0.3);
  openEquipDetail(101);
  play(0.3);
  EXPECT_TRUE(sounds([&] { press(getPopWindow("equipdetail")->ui["close"]); }));
}

int countNamed(const NodePtr& node, const std::string& text) {
  // Compares whole texts, so a name with a count behind it is not the bare name.
  const auto label = std::dynamic_pointer_cast<engine::Label>(node);
  int count = label && label->text() == text;
  for (const NodePtr& child : node->children()) count += countNamed(child, text);
  return count;
}

TEST_F(BagTest, ListsAPartOnceHoweverManyAreNeeded) {
  // The last part of this recipe is needed twice. It has to appear as one line with x2, not as two
  // lines.
  const int item = 209, part = recipeOf(item)->components.back().id;
  openEquipDetail(item);
  const std::string name = LSTR(itemProfile(part)->name);
  const NodePtr window = getCurrentScene()->ccScene();
  EXPECT_EQ(countNamed(window, name), 0);
  EXPECT_EQ(countNamed(window, name + " x2"), 1);
}

TEST_F(BagTest, TellsHowToGetWhatNoStageDrops) {
  openEquipDetail(parameter::sweep_coin_id);
  EXPECT_EQ(countNamed(getCurrentScene()->ccScene(), LSTR("EQUIPDETAIL.GIVEN_AS_A_REWARD")), 1);
}

TEST_F(BagTest, TheLastChapterHasItsItems) {
  const int last = parameter::MaxChapter;
  // Both stages drop the item, but the second lies one chapter beyond the last. Only stage 1 may
  // remain, which checks that the border itself is included.
  provideTable("Stage", T("KN,N\nStage ID,Chapter ID\n1,%d\n2,%d\n", last, last + 1));
  provideTable("equip", "KN,N,N\nItem_ID,Drop 1,Drop 2\n101,1,2\n");
  EXPECT_EQ(getItemSources(101), std::vector{1});
  clearDataTable();
}

// The last of three parts can be made, and the others are nowhere.
TEST_F(BagTest, ShowsWhichPartIsToBeMadeFirst) {
  const int ring = 249, part = recipeOf(ring)->components.back().id;
  // Gives exactly the pieces for the last part and none for the other two, so that is the one to
  // point at.
  for (const Recipe::Component& piece : recipeOf(part)->components) player.addEquip(piece.id, piece.count);
  auto panel = openCraftPanel({.item = ring});
  play(0.3);
  press(panel->ui["action"]);
  press(panel->ui["craft"]);
  const NodePtr prompt = panel->childByName("prompt");
  ASSERT_TRUE(prompt);
  // The two nodes may have different parents, hence world coordinates. Only the x is compared, as
  // the prompt need not lie at the height of the part.
  EXPECT_NEAR(prompt->convertToWorld(getCenterPos(prompt)).x,
              panel->ui["part3"]->convertToWorld(getCenterPos(panel->ui["part3"])).x, 1);
}

TEST_F(BagTest, TheHandbookTurnsItsPages) {
  auto book = std::make_shared<Handbook>();
  pushScene(book);
  play(0.5);
  const auto page = [&] { return book->ui.get<Label>("pages")->text(); };
  const std::string first = page();
  struct Swipe {
    Point from, to;
    double seconds;
    bool turns;
  };
  // Each failing swipe breaks one condition of the one that turns: 100 across is too little and
  // 110 enough, 0.2 seconds is quick enough and 1.1 is not. The turning one must come last, since
  // the page is always compared with the first.
  for (const Swipe& each : {Swipe{{400, 240}, {300, 240}, 0.2, false},  // too short
                            {{400, 240}, {290, 240}, 1.1, false},       // too slow
                            {{400, 240}, {290, 100}, 0.2, false},       // more down than aside
                            {{400, 10}, {200, 10}, 0.2, false},         // below the pages
                            {{500, 240}, {390, 240}, 0.2, true}}) {
    swipe(each.from, each.to, each.seconds);
    EXPECT_EQ(page() != first, each.turns) << each.to.x;
  }
  press(book->ui["left_arrow"]);
  EXPECT_EQ(page(), first);
  press(book->ui["left_arrow"]);
  EXPECT_EQ(page(), first) << "there is nothing before it";
  // The second tap comes too soon.
  const Point arrow = book->ui["right_arrow"]->position();
  // Tapped directly, because press would wait 0.6 seconds and the second tap would then count.
  tapScreen(arrow.x, arrow.y);
  const std::string second = page();
  play(0.1);
  tapScreen(arrow.x, arrow.y);
  EXPECT_EQ(page(), second);
  EXPECT_NE(second, first);
}

TEST_F(BagTest, ARewardNamesThoseWhoNeedIt) {
  const auto heroes = [](int item) {
    auto card = readequip::createRewardCard(item);
    // Looks only at the direct children of the card, where the icons of heroes sit.
    return std::count_if(card->children().begin(), card->children().end(), [](const NodePtr& child) {
      return dynamic_cast<readhero::HeroIcon*>(child.get()) != nullptr;
    });
  };
  const int item = 101;
  EXPECT_EQ(heroes(item), 0);
  std::vector<HeroPtr> needing;
  for (int tid = 1; tid <= 54; ++tid) {
    player.addHero(tid);
    if (player.getHero(tid)->hasPlaceFor(item)) needing.push_back(player.getHero(tid));
  }
  // More than three must need the item, or the limit of three icons would not be tested.
  ASSERT_GT(needing.size(), 3u);
  EXPECT_EQ(heroes(item), 3);
  // Filling the six slots of all but the first two leaves just two heroes in need.
  for (size_t i = 2; i < needing.size(); ++i) {
    for (int slot = 1; slot <= 6; ++slot) needing[i]->equip(slot);
  }
  EXPECT_EQ(heroes(item), 2);
  // Takes away the handler of failures first, since asking for this card reports one.
  host::setFailureHandler({});  // it is told, too
  EXPECT_FALSE(readequip::createRewardCard(600));
}

}  // namespace
}  // namespace qv::ui
