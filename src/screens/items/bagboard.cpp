/*
 * Shows one item of the bag with its price, a button that sells and a second one whose meaning
 * depends on the item. The choice goes back through the act function; the board itself changes
 * nothing in the bag. refresh() puts another item on the same nodes, so caption and action are
 * worked out anew from board.id().
 */
#include "screens/items/bagboard.h"

#include "core/localstring.h"
#include "core/text.h"
#include "player/readequip.h"
#include "tables/items.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Point hiddenPlace{-142, 213}, bagBoardPlace{182, 213};
constexpr double bagBoardFadeTime = 0.5;
constexpr Size bagBoardButtonSize{122, 44};
constexpr double bagBoardButtonLine = 36, bagBoardPriceLine = 78;

const char* captionOf(BagAction action) {
  switch (action) {
    case BagAction::use:
      return "MIDAS.USE";
    case BagAction::compose:
      return "EQUIPCRAFT.SYNTHESIS";
    default:
      return "PACKAGE.DETAIL";
  }
}

}  // namespace

BagAction actionFor(int item) {
  // A universal fragment fails this test and falls through to the line below, as it is not
  // composed by itself.
  if (categoryOf(item) == ItemCategory::FRAGMENT && !readequip::isUniversalFragment(item)) {
    return BagAction::compose;
  }
  return consumeTypeOf(item) == ConsumeType::EXPERIENCE_PILL ? BagAction::use : BagAction::check;
}

BagBoard::BagBoard(int item, std::function<void(BagAction)> act)
    : PopWindow("equipboardofpackage", {.shade = noShade, .swallow = false}), board(item) {
  board.frame->setPosition(bagBoardPlace);
  container->addChild(board.frame);
  price = addPriceLine(board.frame, T(LSTR("EQUIPINFO.UNIT_SALE_COST")), 0, {22, bagBoardPriceLine});
  const TextButton sell =
      addTextButton(board.frame, T(LSTR("PACKAGE.SELL")), {76, bagBoardButtonLine}, bagBoardButtonSize, 3);
  other = addTextButton(board.frame, "", {209, bagBoardButtonLine}, bagBoardButtonSize, 3);
  ui.set("sell", sell.normal);
  ui.set("other", other.normal);
  onTap("sell", [act] { act(BagAction::sell); }, {.button = sell.normal, .press = sell.press});
  // The action is worked out at the tap and not here, because refresh() may have changed the item
  // since.
  onTap("other", [this, act] { act(actionFor(board.id())); }, {.button = other.normal, .press = other.press});
  refreshButtons();
}

void BagBoard::refresh(int item) {
  board.show(item);
  refreshButtons();
}

void BagBoard::refreshButtons() {
  auto profile = itemProfile(board.id());
  // An item without a profile counts as price 0, which hides the price line.
  const int each = profile ? profile->sellPrice : 0;
  price.set(each);
  price.row->setVisible(each > 0);
  setString(other.caption, T(LSTR(captionOf(actionFor(board.id())))));
  // The label is used again for each item, so a scale left from a longer caption is undone before
  // fitting.
  other.caption->setScale(1);
  fitCaption(other.caption, bagBoardButtonSize.width);
}

void BagBoard::popin() {
  // The constructor has put the frame at its final place, so it is moved out before it slides in.
  board.frame->setPosition(hiddenPlace);
  board.frame->run(engine::easeOut(engine::moveTo(slideTime, bagBoardPlace), 5));
}

void BagBoard::popout() {
  btClearMainTouchHandler();
  board.frame->run(
      engine::sequence({engine::fadeOut(bagBoardFadeTime), engine::call([this] { destroy({}, true); })}));
}

}  // namespace qv::ui
