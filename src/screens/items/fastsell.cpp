/*
 * Asks the player to confirm a bulk sale and carries it out. popFastSell gathers the items and
 * opens the window if they bring an income. The constructor reads the layout, then stacks three
 * bands upward from the buttons, passing the height reached from one to the next, and sizes the
 * frame with the result. Yes leads to doClickok, whose reply closes the window; no closes it
 * without selling.
 */
#include "screens/items/fastsell.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "player/selling.h"
#include "screens/items/sale.h"
#include "tables/items.h"
#include "ui/layout/readnode.h"
#include "ui/widget/itemicon.h"
#include "ui/widget/priceline.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr double width = 425, buttonBand = 75, incomeBand = 40, titleBand = 60, rowHeight = 42;
constexpr double firstColumn = 35, fastSaleColumnStep = 200, fastSaleNameLeft = 25, fastSaleTextWidth = 152,
                 fastSaleGap = 5;

}  // namespace

FastSell::FastSell(std::vector<ItemAmount> garbage, std::function<void()> callback)
    : PopWindow("fastsell"), garbageData(std::move(garbage)) {
  editorui(nodeList("bag", "fastsell"), ui, container);
  // The innermost call runs first, so the income stands lowest and the title on top. With three
  // items the height grows 75, 115, 209, 269.
  const double height = createTitle(createItemList(createTotalIncome(buttonBand)));
  ui["frame"]->setContentSize({width, height});
  onTap("yes_button", [this] { doClickok(); }, {.isFinal = true});
  onTap("no_button", [this] { destroy(); });
  leaveBeside(ui["frame"], {}, 1);
  destroyCallback = std::move(callback);
}

void popFastSell(std::function<void()> callback) {
  auto garbage = getGarbageData(player);
  if (getIncome(garbage) == 0) return;
  openWindow<FastSell>(std::move(garbage), std::move(callback));
}

double FastSell::createTotalIncome(double height) {
  addPriceLine(ui["frame"], T(LSTR("FASTSELL.CAN_GET")), getIncome(garbageData),
               {30, height + incomeBand / 2});
  return height + incomeBand;
}

double FastSell::createItemList(double height) {
  // Two items share a row and an odd last one gets its own: three items make two rows.
  const size_t rows = (garbageData.size() + 1) / 2;
  const double listHeight = 10 + rowHeight * rows;
  auto background = createScale9Sprite(art + "tip_detail_bg.png", Rect{10, 10, 40, 40});
  background->setContentSize({width - 8, listHeight});
  background->setAnchor(0.5, 0);
  background->setPosition(width / 2, height + fastSaleGap);
  ui["frame"]->addChild(background);
  for (size_t i = 0; i < garbageData.size(); ++i) {
    auto row = make<Node>();
    row->setPosition(firstColumn + fastSaleColumnStep * (i % 2),
                     height + (rows - 0.5) * rowHeight + 10 - rowHeight * (i / 2));
    ui["frame"]->addChild(row, 1);
    row->addChild(readequip::createIcon(garbageData[i].id, 40));
    auto name = addText(row, T(LSTR(itemProfile(garbageData[i].id)->name)), {fastSaleNameLeft, 0});
    auto amount = addText(row, "x" + formatNumWithComma(garbageData[i].amount), {});
    // The amount keeps its size and the name gives way. With an amount 40 wide, the name may take
    // 152 - 5 - 40 = 107.
    shrinkNodeToWidth(name, fastSaleTextWidth - fastSaleGap - amount->contentSize().width);
    // Placed after the shrinking, because it needs the name's width as scaled.
    amount->setPosition(fastSaleNameLeft + name->contentSize().width * name->scale() + fastSaleGap, 0);
  }
  return height + listHeight;
}

double FastSell::createTitle(double height) {
  auto title = addText(
      ui["frame"], T(LSTR("FASTSELL.ARE_YOU_SURE_TO_SELL_THE_FOLLOWING_USELESS_ITEMS_TO_BUSINESSMAN")),
      {width / 2 - 10, height + titleBand / 2}, {.size = 18, .anchor = middleAnchor, .z = 1});
  shrinkNodeToWidth(title, width - 80);
  for (const auto& [name, number] : {std::pair{"no_button", "1"}, {"no_button_press", "2"}}) {
    ui.set(name, addPicture(ui["frame"], art + "common/common_tips_button_close_" + number + ".png",
                            {420, height + 38}, 3));
  }
  ui["no_button_press"]->setVisible(false);
  return height + titleBand;
}

void FastSell::doClickok() {
  // A second tap while the sale is under way must not send it again; the ended callback clears the
  // flag.
  if (isSelling) return;
  isSelling = true;
  sellItems(garbageData, {.owner = lifetime,
                          .handler = [this](const Reply&) { destroy(); },
                          .ended = [this](bool) { isSelling = false; }});
}

}  // namespace qv::ui
