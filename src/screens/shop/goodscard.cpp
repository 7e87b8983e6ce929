/*
 * Turns a good from the server into a Ware and shows it as a card on a shelf. wareOf reads the
 * fields that fit the shop, and the constructor loads the layout and fills it through showItem or
 * showBox. Either one sets the cost label, so it has to run before refreshCostLabel, which colours
 * that label. The card keeps its own copy of the ware, and sell() empties only that copy.
 */
#include "screens/shop/goodscard.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "screens/shop/shopconfig.h"
#include "screens/shop/starshopbuywindow.h"
#include "tables/items.h"
#include "ui/layout/readnode.h"
#include "ui/widget/itemicon.h"
#include "ui/widget/priceline.h"
#include "view/geometry.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Size nameRoom{180, 30};
constexpr Color3 tooDearRed{255, 80, 60};

}  // namespace

std::int64_t Ware::cost() const {
  // An item costs its price times its amount, and an amount of 0 counts as 1: ten at 50 make 500.
  // For a box the amount is left out. The cast comes before the product, so that it is worked out
  // in 64 bits.
  return static_cast<std::int64_t>(price) * (box.empty() ? std::max(amount, 1) : 1);
}

std::optional<Ware> wareOf(const ShopGood& good, int shop) {
  const auto number = [&](FieldName field) { return good.good[field].int32(); };
  Ware ware{.slot = good.slot, .amount = number("_amount")};
  if (shop == starShop) {
    ware.pay = "stone";
    ware.price = number("_stone_amount");
    ware.box = good.good["_type"].text();
    ware.stone = number("_stone_id");
    // A box has no item id, so it must leave before the look at the item's profile below.
    return ware;
  }
  ware.pay = good.good["_type"].text();
  ware.price = number("_price");
  ware.item = number("_id");
  ware.isSale = number("_is_sale") == 1;
  const auto profile = itemProfile(ware.item);
  // showItem reads the name from the profile without a check, so a ware without a profile must not
  // get that far.
  if (!profile || profile->icon.empty()) return std::nullopt;
  return ware;
}

GoodsCard::GoodsCard(const Ware& ware, int shop, const NodePtr& shelf, Point position)
    : good(ware), shop(shop) {
  NodeReader(shelf, &ui).addNode(nodeList("merchants", shop == starShop ? "itemstarshop" : "product"));
  panel = ui["item_bg"];
  panel->setName("slot" + std::to_string(good.slot));
  panel->setPosition(position);
  panel->setCascadeOpacity(true);
  shop == starShop ? showBox() : showItem();
  ui["none_tag"]->setVisible(good.amount < 1);
  refreshCostLabel();
}

void GoodsCard::showItem() {
  initSpriteWithFrame(ui.get<Sprite>("item_bg"),
                      art + (shop == commonShop ? "shop_product_bg.png" : "shop_product_bg_2.png"));
  std::string name = T(LSTR(itemProfile(good.item)->name));
  if (good.amount > 1) name += " x" + formatNumWithComma(good.amount);
  // Two small lines read better than one tiny line.
  auto title = ui.get<Label>("item_name");
  title->setDimensions({nameRoom.width, 0});
  title->setRoom(nameRoom);
  setString(title, name);
  auto icon = readequip::createIconWithAmount(good.item, 0, good.amount);
  icon->setPosition(ui["item_icon_container"]->position());
  panel->addChild(icon, 1);
  ui["sale"]->setVisible(good.isSale);
  initSpriteWithFrame(ui.get<Sprite>("coin"), getCoinRes(good.pay));
  scaleNodeByHeight(ui["coin"], 26);
  cost = ui.get<Label>("cost");
  setString(cost, formatNumWithComma(good.cost()));
  // Coin and number together stand in the middle.
  constexpr double gap = 6;
  // Coin, gap and number are centred as one piece: widths of 26 and 74 with the gap make 106, so
  // the coin begins 53 to the left of the middle.
  const double width = sumNodeSize({ui["coin"], cost}).width + gap;
  right2Point(ui["coin"], {panel->contentSize().width / 2 - width / 2, ui["coin"]->position().y});
  right2(cost, ui["coin"], gap);
}

void GoodsCard::showBox() {
  // A kind other than green or blue gets the third picture.
  const char* picture = good.box == "stone_green"  ? "shop_star_box_1.png"
                        : good.box == "stone_blue" ? "shop_star_box_2.png"
                                                   : "shop_star_box_3.png";
  initSpriteWithFrame(ui.get<Sprite>("item_icon_container"), art + picture);
  setString(ui.get<Label>("item_name"), T(LSTR(getStarGoodsName(good.box))));
  auto stone = readequip::createIcon(good.stone, 46);
  stone->setPosition(ui["stone_container"]->position());
  panel->addChild(stone, 3);
  // The number of stones is the price here, so its label takes the role that "cost" has on an
  // item's card.
  cost = ui.get<Label>("stone_name");
  setString(cost, "x" + formatNumWithComma(good.cost()));
}

bool GoodsCard::contains(Point point) const {
  return containsPoint(panel, point);
}

void GoodsCard::press(bool pressed) {
  // A layout with a picture for the pressed state shows or hides it; without one the whole panel
  // changes its scale.
  if (NodePtr light = ui["item_press"]) return light->setVisible(pressed);
  panel->setScale(pressed ? pressedScale : 1);
}

void GoodsCard::sell() {
  // With an amount of 0 refreshCostLabel uses the shop's own colour, whatever the player can pay.
  good.amount = 0;
  ui["none_tag"]->setVisible(true);
  refreshCostLabel();
}

void GoodsCard::refreshCostLabel() {
  const bool tooDear = good.amount > 0 && !checkMoneyEnough(player, good.pay, good.cost(), good.stone);
  setLabelColor(cost, tooDear ? tooDearRed : shopConfig(shop).costColor);
}

}  // namespace qv::ui
