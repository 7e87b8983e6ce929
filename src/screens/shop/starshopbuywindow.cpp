/*
 * Sells one box of the star trader for soul stones. The ok button gives askToPay a price check and
 * a payment; paying sends a "tavern_draw" request, and the reply takes the stones away, books the
 * slot as bought and opens the loot. Callbacks that use the window go through `lifetime.guard`,
 * while the booking works on its own copy of the box and so needs no window.
 */
#include "screens/shop/starshopbuywindow.h"

#include "core/localstring.h"
#include "core/text.h"
#include "net/request.h"
#include "net/requestdata.h"
#include "player/shops.h"
#include "screens/tavern/poptavernloot.h"
#include "tables/parameter.h"
#include "ui/layout/readnode.h"
#include "ui/payment.h"
#include "ui/toast.h"
#include "ui/widget/itemicon.h"

namespace qv::ui {

namespace {

// How requests name the boxes.
constexpr int starDraw = 2;
// Whatever is neither green nor blue counts as the large box, 7. getStarGoodsName falls back in
// the same way, and the two have to agree, or the window would name another box than the one it
// requests.
int boxNumber(const std::string& type) {
  return type == "stone_green" ? 5 : type == "stone_blue" ? 6 : 7;
}

// `bought` is passed on as the destroyHandler of the loot, so it waits for the loot to go and does
// not run as soon as the reply is there.
void showBox(const StarBox& box, const std::vector<std::int64_t>& words,
             const std::function<void()>& bought) {
  popTavernLoot(
      {.kind = {.type = "starshop", .boxType = box.type}, .loots = lootsOf(words), .destroyHandler = bought});
}

}  // namespace

const char* getStarGoodsName(const std::string& type) {
  return type == "stone_green"  ? parameter::starshop_goodsname_small
         : type == "stone_blue" ? parameter::starshop_goodsname_middle
                                : parameter::starshop_goodsname_large;
}

StarShopBuyWindow::StarShopBuyWindow(const StarBox& box, std::function<void()> bought)
    : PopWindow("starshopbuywindow", {.z = 100}), box(box), bought(std::move(bought)) {
  editorui(nodeList("shop", "starshopbuywindow"), ui, container);
  setString(ui.get<Label>("name_label"), T(LSTR(getStarGoodsName(box.type))));
  setString(ui.get<Label>("amount_label"), T(LSTR("STARSHOPBUYWINDOW.AMOUNT"), box.amount));
  ui["icon_container"]->addChild(readequip::createIcon(box.stone, 45));
  leaveBy("cancel_button");
  onTap("ok_button", [this] {
    // An empty price stands for too few stones; price() has then told the player already.
    askToPay({.price = lifetime.guard([this] { return price(); }),
              .question = [](int) { return T(LSTR("STARSHOPBUYWINDOW.ARE_YOU_SURE_TO_USE_IT")); },
              .asksOnlyHaste = true,
              .pay = lifetime.guard([this](int) { buy(); }),
              .coin = ""});
  });
  leaveBeside(ui["frame"]);
}

void openStarShopBuyWindow(const StarBox& box, std::function<void()> bought) {
  openWindow<StarShopBuyWindow>(box, std::move(bought));
}

// In soul stones.
std::optional<int> StarShopBuyWindow::price() const {
  // Exactly enough will do: for a box of 10, a player with 10 stones gets the price 10, and one
  // with 9 gets the toast.
  if (player.getEquipAmount(box.stone) >= box.amount) return box.amount;
  showToast(T(LSTR("STARSHOPBUYWINDOW.NUMBER_OF_SOUL_STONE_IS_INSUFFICIENT_TO_BUY")));
  return std::nullopt;
}

void StarShopBuyWindow::buy() {
  Message message = upmsg("tavern_draw");
  message["_draw_type"] = starDraw;
  message["_box_type"] = boxNumber(box.type);
  // What was paid for is booked and shown also when the window has been closed.
  send(std::move(message), "tavern_draw",
       {.data = TavernDraw{"stone"},
        .apply =
            [box = box](const Reply&) {
              player.consumeEquip(box.stone, box.amount);
              buyShopGoods(player, starShop, box.slot);
            },
        .handler =
            [box = box, bought = bought,
             close = lifetime.guard([this] { destroy({}, true); })](const Reply& reply) mutable {
              close();
              showBox(box, reply.record["_item_ids"].integers(), bought);
            },
        .pays = true});
}

}  // namespace qv::ui
