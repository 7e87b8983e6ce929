/*
 * Shows a merchant's goods from the player's record, sells them and asks the server for new ones.
 * The constructor lays out the board and an empty drag list; the shelf is filled when the screen
 * is entered, after a request to open the shop where one is needed. A click leads through the buy
 * panel and the payment question to a request, while the star shop has a window of its own.
 * Refresh answers and changed goods in the record rebuild the shelf and its clock together. While
 * a refresh is unanswered or the goods are due to change, no buy panel opens.
 */
#include "screens/shop/shop.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "net/request.h"
#include "net/requestdata.h"
#include "screens/items/fastsell.h"
#include "screens/items/purchaseboard.h"
#include "screens/shop/merchanttalk.h"
#include "screens/shop/shopconfig.h"
#include "screens/shop/starshopbuywindow.h"
#include "ui/dialog.h"
#include "ui/draglist.h"
#include "ui/followplayer.h"
#include "ui/guide.h"
#include "ui/layout/readnode.h"
#include "ui/payment.h"
#include "ui/report.h"
#include "ui/toast.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Rect listArea{65, 35, 670, 325}, shadeArea{65, 35, 675, 302};
constexpr Point firstPanel{190, 264};
constexpr double columnStep = 205, rowStep = 154, panelMargin = 35;
constexpr Point firstBox{90, 35};
constexpr double boxStep = 212, boxMargin = 40;
constexpr size_t boxesInView = 3;
// The merchant speaks between the title and the goods. The time of new goods stands to the right of it.
constexpr Rect talkArea{206, 331, 300, 56};
constexpr double bubbleMargin = 15;
// The row of time ends at 712 and takes at most 198, so it starts no further left than 514, clear
// of the talk area that ends at 506.
constexpr double timeEnd = 712, widestTime = 198;

}  // namespace

// The configuration is held by reference, which works since shopConfig hands out entries of a
// table that lives as long as the program. No shelf is made here: it stays null until the screen
// is entered, and followStock and cardAt check for that.
Shop::Shop(int shop)
    : Framework("shop", {}, Value::record({{"shopName", shopConfig(shop).name}})),
      shop(shop),
      config(shopConfig(shop)),
      container(make<Node>()) {
  infoLayer->addChild(container);
  createBoard();
  createListLayer();
  showTalk("Welcome");
  if (config.lesson) endLesson(config.lesson);
  const char* lesson = shop == commonShop ? "aboutShop" : "aboutSpecialShop";
  tellTeach(lesson, mainLayer);
  endTeach(lesson);
  registerOnEnterHandler("enterShop", [this] { onEnterShop(); });
  registerUpdateHandler("refreshTime", [this](double dt) { timeRefresh(dt); });
  followPlayer(container, [this] { followStock(); });
}

void Shop::createBoard() {
  // Under the way back, which its corner would cover.
  NodeReader(mainLayer, &ui).addNode(nodeList("merchants", "board"));
  NodeReader reader(container, &ui);
  reader.addNode(nodeList("merchants", "shop"));
  const auto paint = [this](const char* name, const char* picture) {
    ui[name]->setVisible(picture != nullptr);
    if (picture) initSpriteWithFrame(ui.get<Sprite>(name), art + picture + ".png");
  };
  paint("frame", config.frame);
  paint("title_bg", config.titleBackground);
  paint("title", config.title);
  paint("head", config.head);
  // Without a ribbon behind it the title would touch the frame.
  if (!config.titleBackground) ui["title"]->setPosition(400, 398);
  const bool leaves = checkShopTimeType(player, shop) == ShopTimeType::expire;
  setString(ui.get<Label>("time_title"),
            T(LSTR(leaves ? "SHOP.MERCHANT_LEAVES_AFTER" : "SHOP.NEXT_AUTOMATICALLY_REFRESH_TIME")));
  setString(ui.get<Label>("time_suffix"), leaves ? T(LSTR("SHOP.TIMES")) : "");
  // Zero stands in until refreshTime has the real time. This comes after the title and suffix are
  // set, as showTime measures all three.
  showTime(gethmsNString(0));

  onTap("head", [this] { showTalk("Touch"); });
  if (shop == starShop) return;
  reader.addNode(nodeList("merchants", "refresh"));
  onTap("refresh", [this] { doClickRefresh(); });
}

void Shop::createListLayer() {
  DragListInfo info{.cliprect = listArea, .rect = shadeArea, .noshade = shop == starShop, .priority = 5};
  // Places count from 1, and 0 means no card. The upper bound matters because the shelf can be
  // rebuilt with fewer goods between a press and its release.
  const auto press = [this](int place, bool pressed) {
    if (place > 0 && place <= static_cast<int>(goods.size())) goods[place - 1].press(pressed);
  };
  info.isFinal = true;
  info.hooks.doPressIn = [this, press](Point point) {
    const int place = cardAt(point);
    press(place, true);
    return place;
  };
  info.hooks.cancelPressIn = info.hooks.cancelClickIn = [press](Point, int place) { press(place, false); };
  info.hooks.doClickIn = [this](Point point, int place) { clickGoods(point, place); };
  draglist = DragList::create(info, container, 2);
}

void Shop::onEnterShop() {
  if (config.needsOpen && !checkShopValid(player, shop)) {
    openShop();
  } else {
    showGoods();
  }
  if (config.needsFastSell) popFastSell();
}

// What is there, and then whatever is new. A visitor who has left has nothing new.
void Shop::showGoods() {
  refreshList();
  if (shop != starShop && checkShopValid(player, shop)) sendRefresh(Refresh::enter);
}

// Nothing else is asked before the answer: of two requests on a bad line only the later one is sent again.
void Shop::openShop() {
  Message message = upmsg("open_shop");
  message["_shopid"] = shop;
  send(std::move(message), "open_shop",
       {.owner = lifetime,
        .handler = [this](const Reply& reply) { reply.success ? showGoods() : tellClosed(); },
        .ended =
            [this](bool answered) {
              // The handler has dealt with any answer, so only silence is told of here; otherwise
              // a refusal would bring up the dialog twice.
              if (!answered) tellClosed();
            }});
}

void Shop::tellClosed() {
  showAlertDialog(
      {.text = T(LSTR("SHOP.STORE_IS_NOT_OPEN")), .handler = lifetime.guard([this] { leave(); })});
}

void Shop::leave() {
  leaveScene(*this);
}

// --- the shelf ---

void Shop::refreshList(bool fade) {
  createList(fade);
  refreshTime();
  // A new clock starts with no gap and not due, which lets clickGoods open the buy panel again.
  clock.emplace(shop);
  showTutorial();
}

std::vector<Ware> Shop::stock() const {
  std::vector<Ware> wares;
  for (const ShopGood& good : getShopGoods(player, shop)) {
    // Goods for which wareOf gives nothing are left out, so a card's place need not match its
    // slot. Purchases therefore go by slot.
    if (auto ware = wareOf(good, shop)) wares.push_back(*ware);
  }
  return wares;
}

// Other goods may have come without the answer that this shop waits for, and nobody is to buy one for
// another.
void Shop::followStock() {
  refreshCostLabel();
  // The amount is not compared, so a good of which only the amount has changed, as when it is sold
  // out, does not rebuild the shelf. A different number of goods does.
  const auto isShown = [](const Ware& ware, const GoodsCard& card) {
    const Ware& seen = card.ware();
    return ware.slot == seen.slot && ware.item == seen.item && ware.price == seen.price;
  };
  if (!shelf || std::ranges::equal(stock(), goods, isShown)) return;
  closeBuyPanel();
  refreshList(true);
}

void Shop::createList(bool fade) {
  // The old shelf stays on the screen until it is removed or faded out below, while goods holds
  // only the new cards. On the first call old is null and there is nothing to replace.
  const NodePtr old = std::exchange(shelf, make<Node>());
  shelf->setCascadeOpacity(true);
  goods.clear();
  const std::vector<Ware> wares = stock();
  const size_t count = wares.size();
  if (shop == starShop) {
    // A few stand in the middle.
    const double free = count < boxesInView ? static_cast<double>(boxesInView - count) / 2 : 0;
    // Two boxes leave free = 0.5, so they stand at x = 90 + 106 = 196 and at 408. Four leave no
    // free place, and the list becomes 212 * 4 + 40 = 888 wide.
    for (const Ware& ware : wares) {
      const double place = free + static_cast<double>(goods.size());
      goods.emplace_back(ware, shop, shelf, firstBox + Point{boxStep * place, 0});
    }
    draglist->initListWidth(count > boxesInView ? boxStep * count + boxMargin : 0, !old);
  } else {
    // Two rows, the upper one filled first and taking the odd good. Five goods make three columns:
    // places 0 to 2 lie above, 3 and 4 below them in columns 0 and 1, and the list is 205 * 3 + 35
    // = 650 wide. With no goods columns is 0, but then the loop that divides by it does not run.
    const size_t columns = (count + 1) / 2;
    for (const Ware& ware : wares) {
      const size_t place = goods.size();
      const Point step{columnStep * (place % columns), place < columns ? 0 : -rowStep};
      goods.emplace_back(ware, shop, shelf, firstPanel + step);
    }
    draglist->initListWidth(columnStep * columns + panelMargin, !old);
  }
  draglist->addItem(shelf);
  if (!old) return;
  if (!fade) return old->removeFromParent();
  constexpr double oldTime = 0.5, newTime = 0.2;
  old->run(engine::sequence({engine::fadeOut(oldTime), engine::removeSelf()}));
  // The new shelf stays at opacity 0 for the half second in which the old one fades, and cardAt
  // takes that as the sign to find no card.
  shelf->setOpacity(0);
  shelf->run(engine::sequence({engine::delay(oldTime), engine::fadeIn(newTime)}));
}

int Shop::cardAt(Point point) const {
  // New goods are not there before the old ones have faded.
  if (!shelf || shelf->opacity() == 0) return 0;
  const auto card =
      std::find_if(goods.begin(), goods.end(), [&](const GoodsCard& card) { return card.contains(point); });
  return card == goods.end() ? 0 : static_cast<int>(card - goods.begin()) + 1;
}

void Shop::clickGoods(Point point, int place) {
  // The finger may have slid to another card, or the shelf may have changed since the press, so
  // the place is looked up again.
  if (place == 0 || cardAt(point) != place) return;
  const Ware& ware = goods[place - 1].ware();
  if (ware.amount <= 0) return showTalk("Soldout");
  if (shop == starShop) return askForBox(ware);
  if (openRefreshes == 0 && clock && !clock->isDue()) openBuyPanel(ware);
}

// --- buying ---

void Shop::openBuyPanel(const Ware& ware) {
  closeBuyPanel();
  // The callback keeps its own copy of the ware, since the reference points into goods, which
  // createList clears.
  auto board =
      openWindow<PurchaseBoard>(PurchaseInfo{.id = ware.item,
                                             .amount = ware.amount,
                                             .price = ware.price,
                                             .pay = ware.pay,
                                             .doBuy = lifetime.guard([this, ware] { doBuy(ware); })});
  buyLayer = board;
}

void Shop::closeBuyPanel() {
  if (auto board = buyLayer.lock()) board->destroy();
  buyLayer.reset();
}

void Shop::doBuy(const Ware& ware) {
  // The price is a function, so both conditions are judged when it is called and not when the
  // panel opened: a refresh may have started in between. An empty result stands for no purchase.
  const auto price = [this, ware]() -> std::optional<std::int64_t> {
    if (openRefreshes > 0) return std::nullopt;
    if (!checkPackageFull(player, ware.item, ware.amount)) return ware.cost();
    showToast(T(LSTR("SHOP.YOUR_PACKAGE_DOESNT_HAVE_ENOUGH_SPACE")));
    return std::nullopt;
  };
  askToPay({.price = lifetime.guard(price),
            .pay = lifetime.guard([this, ware](int) { sendPurchase(ware); }),
            .coin = ware.pay,
            .tellTooPoor = [coin = ware.pay] { tellTooPoor(coin, Expense::goods); }});
}

void Shop::sendPurchase(const Ware& ware) {
  Message message = upmsg("shop_consume");
  message["_sid"] = shop;
  message["_slotid"] = ware.slot;
  message["_amount"] = ware.amount;
  // The slot is copied into the callbacks, since goods may be rebuilt before the answer comes. A
  // missing answer counts as a failed purchase.
  send(std::move(message), "shop_consume",
       {.owner = lifetime,
        .data = ShopPurchase{shop, ware.slot, ware.item, ware.amount, ware.pay, ware.cost()},
        .handler = [this, slot = ware.slot](const Reply& reply) { refreshGoods(reply.success, slot); },
        .ended =
            [this, slot = ware.slot](bool answered) {
              if (!answered) refreshGoods(false, slot);
            },
        .pays = true});
}

void Shop::askForBox(const Ware& ware) {
  if (!checkMoneyEnough(player, ware.pay, ware.cost(), ware.stone)) {
    return showToast(T(LSTR("SHOP.SOUL_STONE_QUANTITY_IS_INSUFFICIENT_YOU_CANNOT_BUY_")));
  }
  openStarShopBuyWindow({.slot = ware.slot, .type = ware.box, .stone = ware.stone, .amount = ware.price},
                        lifetime.guard([this, slot = ware.slot] { refreshGoods(true, slot); }));
}

void Shop::refreshGoods(bool success, int slot) {
  report("shop", success ? "buySuccess" : "buyFailed");
  if (success) {
    closeBuyPanel();
    for (GoodsCard& card : goods) {
      if (card.ware().slot == slot) card.sell();
    }
    showTutorial();
  }
  showTalk("Purchase");
  if (shop == starShop && checkShopGoodsEmpty(player, shop)) showTalk("Expire", [this] { leave(); });
}

void Shop::refreshCostLabel() {
  if (auto board = buyLayer.lock()) board->refreshCostColor();
  for (GoodsCard& card : goods) card.refreshCostLabel();
}

// --- new goods ---

void Shop::doClickRefresh() {
  // The next one may cost more than is known before the answer.
  if (openRefreshes > 0) return;
  report("shop", "clickRefresh");
  // The closures below may outlive this call, so they hold the coin as a string of their own and
  // the shop's number by value. Only pay uses the screen itself and needs the guard.
  const std::string coin(getRefreshCoinType(shop));
  const auto question = [coin, shop = shop](int price) {
    return T(LSTR("SHOP.SPEND_XXX_TO_REFRESH"), price, coinsBeside(price, coin),
             getRefreshShopTimes(player, shop));
  };
  const auto pay = [this](int) {
    endTeach("refreshShop");
    showTalk("Refresh");
    sendRefresh(Refresh::paid);
  };
  const auto refuse = [coin] {
    endTeach("refreshShop");
    tellTooPoor(coin, Expense::refresh);
  };
  askToPay({.price = [shop = shop] { return std::optional(getShopRefreshCost(player, shop)); },
            .question = question,
            .pay = lifetime.guard(pay),
            .coin = coin,
            .tellTooPoor = refuse});
}

void Shop::sendRefresh(Refresh kind) {
  Message message = upmsg("shop_refresh");
  message["_type"] = kind == Refresh::paid ? 2 : 1;
  message["_shop_id"] = shop;
  // What the player was about to buy may be gone with the answer.
  closeBuyPanel();
  // A count and not a flag: the clock can send an automatic refresh while a paid one is still
  // open, and buying must wait for both.
  ++openRefreshes;
  send(std::move(message), "shop_refresh",
       {.owner = lifetime,
        .data = ShopRefresh{kind == Refresh::paid},
        .handler = [this, fade = kind != Refresh::enter](const Reply&) { refreshList(fade); },
        .ended = [this](bool) { --openRefreshes; },
        .pays = kind == Refresh::paid});
}

// --- time and talk ---

// How long the merchant stays, or when new goods come: at midnight "tomorrow" becomes "today".
void Shop::refreshTime() {
  if (const auto left = getShopExpireTime(player, shop)) {
    showTime(gethmsNString(std::max<std::int64_t>(*left, 0)));
  } else if (const auto next = getShopNextAutoRefreshPoint(player, shop)) {
    showTime(getShopNextAutoRefreshPointDesc(*next));
  }
}

// The row is placed anew only when it has more or fewer letters, or it would tremble with every second.
void Shop::showTime(const std::string& time) {
  auto label = ui.get<Label>("time");
  const bool moves = label->text().size() != time.size();
  setString(label, time);
  if (!moves) return;
  constexpr double gap = 8;
  const auto row = ui["time_row"];
  double x = 0;
  for (const char* name : {"time_title", "time", "time_suffix"}) {
    ui[name]->setPosition(x, 0);
    if (const double width = ui[name]->contentSize().width; width > 0) x += width + gap;
  }
  // Empty labels add neither width nor gap. With widths of 120, 80 and 0, x ends at 216; without
  // the last gap the width is 208, the scale 198 / 208 = 0.95, and the row starts at 514.
  const double width = x - gap, scale = std::min(1.0, widestTime / width);
  row->setScale(scale);
  row->setPosition(timeEnd - width * scale, row->position().y);
}

void Shop::timeRefresh(double dt) {
  if (!clock) return;
  switch (clock->advance(player, dt)) {
    case ShopClock::Event::none:
      return;
    case ShopClock::Event::second:
      return refreshTime();
    case ShopClock::Event::due:
      return closeBuyPanel();
    case ShopClock::Event::ask:
      return sendRefresh(Refresh::automatic);
    case ShopClock::Event::left:
      // The clock goes first, so the next frame finds none and the dialog is not opened again.
      clock.reset();
      refreshTime();
      closeBuyPanel();
      showTalk("Expire");
      return showAlertDialog(
          {.text = T(LSTR("SHOP.THE_MYSTERIOUS_BUSINESSMAN_HAS_DRIFTED_AWAY_PLEASE_BE_QUICK_NEXT_TIME")),
           .handler = lifetime.guard([this] { leave(); })});
  }
}

// Without a line for the event nothing changes, and followUp does not run either. Otherwise it
// runs after two seconds, one of rest and one of fading.
void Shop::showTalk(const std::string& event, std::function<void()> followUp) {
  const std::string line = getTalkContent(shop, event);
  if (line.empty()) return;
  if (talkBg) talkBg->removeFromParent();
  auto bubble = createScale9Sprite(art + config.bubble + ".png", Rect{38, 14, 38, 20});
  auto words = createLabelTTF(line, 20);
  setLabelColor(words, {78, 44, 20});
  // This makes 300 - 30 = 270. Words up to 324 wide stay on one line and are left to setRoom;
  // wider ones are wrapped at 270.
  const double room = talkArea.width - 2 * bubbleMargin;
  // What is much too long for one line breaks in two.
  if (words->contentSize().width > 1.2 * room) words->setDimensions({room, 0});
  words->setRoom({room, talkArea.height - 10});
  bubble->setContentSize({std::max(words->contentSize().width + 2 * bubbleMargin, 90.0), talkArea.height});
  bubble->setName("talk");
  bubble->setAnchor(0, 0);
  bubble->setPosition(talkArea.x, talkArea.y);
  bubble->setCascadeOpacity(true);
  words->setPosition(bubble->contentSize().width / 2 + 3, talkArea.height / 2);
  bubble->addChild(words);
  container->addChild(bubble, 10);
  bubble->run(engine::sequence({engine::delay(1), engine::fadeOut(1), engine::call([this, followUp] {
                                  // talkBg is cleared before followUp runs, since that may leave
                                  // the screen or speak again.
                                  std::exchange(talkBg, nullptr)->removeFromParent();
                                  if (followUp) followUp();
                                })}));
  talkBg = bubble;
}

// Once everything is sold, the player learns how to get more.
void Shop::showTutorial() {
  // An empty shelf counts as sold out too, as none_of is true when there are no cards.
  const bool isSoldOut =
      std::none_of(goods.begin(), goods.end(), [](const GoodsCard& card) { return card.ware().amount > 0; });
  if (shop != starShop && isSoldOut) teach("refreshShop", {.node = ui["refresh"], .container = mainLayer});
}

}  // namespace qv::ui
