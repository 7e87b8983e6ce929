/*
 * Builds the rows that stand for heroes in lists. The base class puts board, portrait, type icon
 * and name on one node and looks the hero up again whenever it redraws head or name; the derived
 * cells fill the strip below the name. HeroCell draws that strip from a stored snapshot: refresh()
 * takes a new one, and only a difference leads to a redraw. SkillHeroCell draws its strip once, in
 * its constructor.
 */
#include "screens/heroes/herocell.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "player/heroslots.h"
#include "player/readhero.h"
#include "screens/heroes/herodetailres.h"
#include "tables/items.h"
#include "tables/skillgroups.h"
#include "tables/units.h"
#include "ui/widget/itemicon.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Point cellNamePlace{120, 68}, markPlace{104, 68};
constexpr double headLength = 76, cellNameWidth = 100;
// Slot centres start at 106 and lie 29 apart, so a sixth slot is centred on 251 and ends at 264,
// inside the cell's width of 272.
constexpr double cellSlotLength = 26, firstSlot = 106, slotStep = 29, slotHeight = 28;
constexpr double cellBarWidth = 150;
constexpr double skillLength = 34, firstSkill = 112, skillStep = 42;
constexpr int emptySlotOpacity = 100;

}  // namespace

BaseHeroCell::BaseHeroCell(int tid) : tid(tid), node(make<Sprite>()) {
  node->setContentSize(size);
  node->setCascadeOpacity(true);
  auto board = createScale9Sprite(art + "herodetail_cell.png", Rect{20, 20, 20, 20});
  board->setContentSize(size);
  board->setPosition(size.width / 2, size.height / 2);
  node->addChild(board, -1);
  fixNodeSize(addPicture(node, herodetailres::typeIcon(tid), markPlace, 1), {24, 24});
  refreshHead();
}

// A hero whom the player lacks is drawn at rank 1 with ori_icon in grey. The name is made anew as
// well, because it depends on the rank too.
void BaseHeroCell::refreshHead() {
  if (head) head->removeFromParent();
  const HeroPtr hero = player.getHero(tid);
  head = hero ? readhero::createIconByID(tid, {.len = headLength, .state = "idle"})
              : readhero::createIcon({.id = tid, .rank = 1, .length = headLength});
  if (!hero && head->ori_icon) setSpriteGray(head->ori_icon);
  head->setPosition(headPlace);
  node->addChild(head, 1);
  refreshName();
}

void BaseHeroCell::refreshName() {
  if (name) name->removeFromParent();
  const HeroPtr hero = player.getHero(tid);
  name = readhero::createHeroNameByInfo(
      {.name = unitName(tid), .rank = hero ? hero->rank() : 1, .shadow = true});
  name->setPosition(cellNamePlace);
  shrinkNodeToWidth(name, cellNameWidth);
  node->addChild(name, 1);
}

// The snapshot has to be there before drawLower(), which reads it to choose between slots and
// stones. look() needs only tid, which the base has already set.
HeroCell::HeroCell(int tid) : BaseHeroCell(tid), shown(look()) {
  drawLower();
}

// Fields that do not apply keep their defaults. Stones gained for a hero already owned therefore
// make no difference and cause no redraw.
HeroCell::Look HeroCell::look() const {
  const HeroPtr hero = player.getHero(tid);
  if (!hero) {
    return {.missing = true,
            .stones = readhero::getStoneAmount(player, tid),
            .need = readhero::getStoneNeed(player, tid).value_or(0)};
  }
  Look look{.level = hero->level(), .rank = hero->rank(), .stars = hero->stars()};
  for (int number = 1; number <= equipSlots; ++number)
    look.slots[number - 1] = getHeroEquipState(player, *hero, number);
  return look;
}

void HeroCell::refresh() {
  Look now = look();
  if (now == shown) return;
  shown = now;
  refreshHead();
  drawLower();
}

void HeroCell::drawLower() {
  // The light hangs on the cell's node, not on lower, so it must be removed separately.
  for (const NodePtr& old : {lower, light}) {
    if (old) old->removeFromParent();
  }
  light = nullptr;
  lower = make<Node>();
  lower->setCascadeOpacity(true);
  node->addChild(lower, 2);
  canWear = false;
  if (shown.missing) {
    drawStones();
  } else {
    drawSlots();
  }
}

void HeroCell::drawSlots() {
  for (int number = 1; number <= equipSlots; ++number) {
    const Point place{firstSlot + slotStep * (number - 1), slotHeight};
    const HeroSlot& slot = shown.slots[number - 1];
    if (slot.state == SlotState::isEquiped) {
      auto icon = readequip::createIcon(slot.item, cellSlotLength);
      icon->setPosition(place);
      lower->addChild(icon);
      continue;
    }
    auto frame = addPicture(lower, art + "equip_frame_white.png", place);
    fixNodeSize(frame, {cellSlotLength, cellSlotLength});
    frame->setOpacity(emptySlotOpacity);
    // These two states leave a bare frame. Any other empty slot gets a plus sign, whose look
    // depends on levelEnough.
    if (slot.state == SlotState::ignore || slot.state == SlotState::notHave) continue;
    // One slot with levelEnough is enough for the tag in the corner, whatever the later slots say.
    canWear = canWear || slot.levelEnough;
    fixNodeSize(addPicture(lower, herodetailres::plusIcon(slot.levelEnough), place, 1), {20, 20});
  }
  if (canWear) addPicture(lower, art + "main_deal_tag.png", {size.width - 12, size.height - 12}, 3);
}

void HeroCell::drawStones() {
  const int amount = shown.stones, need = shown.need;
  const bool enough = readhero::checkStoneEnough(player, tid);
  const Point middle{firstSlot + cellBarWidth / 2 - 8, slotHeight};
  auto groove = createScale9Sprite(art + "herodetail-xp-bg.png", Rect{10, 5, 280, 6});
  groove->setContentSize({cellBarWidth + 4, 20});
  groove->setPosition(middle);
  lower->addChild(groove);
  if (amount > 0) {
    auto bar = createScale9Sprite(art + "herodetail-xp.png", Rect{6, 6, 228, 16});
    bar->setAnchor(0, 0.5);
    // 10 stones of 40 give 150 * 0.25 = 37.5; 60 of 40 stop at the full 150. A need of 0, which
    // look() also uses when none is known, fills the bar instead of dividing by zero.
    bar->setContentSize({cellBarWidth * (need > 0 ? std::min(double(amount) / need, 1.0) : 1), 16});
    bar->setPosition(middle.x - cellBarWidth / 2, middle.y);
    lower->addChild(bar, 1);
  }
  shrinkNodeToWidth(addText(lower, enough ? T(LSTR("HEROPACKAGE.CAN_BE_SUMMONED")) : T("%d/%d", amount, need),
                            middle, {.size = 15, .anchor = middleAnchor, .z = 2}),
                    cellBarWidth - 8);
  if (!enough) return;
  // On the board, so that it hides no word.
  light = createScale9Sprite(art + "herodetail_cell_light.png", Rect{20, 20, 20, 20});
  light->setContentSize(size);
  light->setPosition(size.width / 2, size.height / 2);
  light->setOpacity(150);
  // The pulse ends at 150, where it began, so the loop shows no jump.
  light->run(engine::repeatForever(engine::sequence({engine::fadeTo(0.5, 0), engine::fadeTo(0.5, 150)})));
  node->addChild(light);
}

SkillHeroCell::SkillHeroCell(int tid) : BaseHeroCell(tid) {
  const HeroPtr hero = player.getHero(tid);
  for (int slot = 1; slot <= 4; ++slot) {
    auto icon = readhero::createSkillIcon(tid, slot);
    auto skill = skillSlot(tid, slot);
    // With unlock 4 the icon is grey at rank 2 and coloured from rank 4 on. A missing hero counts
    // as rank 1, and a slot without skill data stays coloured.
    if (skill && skill->unlock > (hero ? hero->rank() : 1)) setSpriteGray(icon);
    scaleNodeByWidth(icon, skillLength);
    icon->setPosition(firstSkill + skillStep * (slot - 1), slotHeight);
    node->addChild(icon, 1);
  }
}

}  // namespace qv::ui
