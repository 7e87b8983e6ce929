/*
 * Lays words, coin and amount out from left to right, each starting where the measured one before
 * it ends, and picks the coin's picture by the name of the currency.
 */
#include "ui/widget/priceline.h"

#include <map>

#include "core/writing.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr double wordWidth = 150, coinSize = 22, gap = 5;

}  // namespace

PriceLine addPriceLine(const NodePtr& parent, const std::string& words, std::int64_t price, Point left,
                       std::string_view payType) {
  PriceLine line{make<Node>(), nullptr};
  line.row->setCascadeOpacity(true);
  line.row->setPosition(left);
  // Without a parent the row hangs nowhere, and the returned line is what keeps it for the caller
  // to add.
  if (parent) parent->addChild(line.row, 2);
  auto label = addText(line.row, words, {}, {.size = 17, .color = cream});
  shrinkNodeToWidth(label, wordWidth);
  // The content size does not include the scale, so it is multiplied in. Words 300 wide shrink to
  // 150: `end` is 155, the coin's centre 166 and the amount starts at 182.
  const double end = label->contentSize().width * label->scale() + gap;
  scaleNodeByHeight(addPicture(line.row, getCoinRes(payType), {end + coinSize / 2, 0}), coinSize);
  line.amount = addText(line.row, formatNumWithComma(price), {end + coinSize + gap, 0}, {.size = 17});
  return line;
}

std::string getCoinRes(std::string_view payType) {
  static const std::map<std::string_view, const char*> coins = {{"gold", "shop_gold_icon"},
                                                                {"diamond", "shop_token_icon"},
                                                                {"crusadepoint", "money_dragonscale_small"},
                                                                {"arenapoint", "money_arenatoken_small"},
                                                                {"guildpoint", "money_guildtoken_small"}};
  auto found = coins.find(payType);
  return found == coins.end() ? "" : std::string("UI/alpha/HVGA/") + found->second + ".png";
}

}  // namespace qv::ui
