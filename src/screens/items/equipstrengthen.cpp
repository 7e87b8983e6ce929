/*
 * Runs the screen on which a hero and one of his worn items are chosen for enchanting. setHero
 * redraws the screen for a hero and clears the choice; selectEquip sets slot and then fills the
 * attribute column and the EnchantPanel, which does the feeding. Changes to the player come back
 * through followHero, which compares the hero with what equips and shownRank say is on show, and
 * either starts over or updates stars and gains in place. A slot of 0 means that no item is
 * chosen; slots count from 1, the array equips from 0.
 */
#include "screens/items/equipstrengthen.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/value.h"
#include "core/writing.h"
#include "screens/choosers/herochooser.h"
#include "tables/attributetexts.h"
#include "tables/items.h"
#include "ui/followplayer.h"
#include "ui/guide.h"
#include "ui/layout/readnode.h"
#include "ui/report.h"
#include "ui/widget/heroicon.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Point portraitPlace{134, 380}, namePlace{134, 322};
constexpr Point enchantingFirstSlot{250, 424};
constexpr double slotStep = 72, slotLength = 64;
constexpr double panelLeft = 372, panelWidth = 194, panelTop = 448;
constexpr int dimmed = 75;

double textWidthOf(const std::shared_ptr<Label>& label) {
  return label->contentSize().width;
}

}  // namespace

EquipStrengthen::EquipStrengthen() : BaseScene("equipStrengthen") {
  content = make<Node>();
  mainLayer->addChild(content);
  NodeReader(content, &ui).addNode(nodeList("enchanting", "frame"));
  talk = std::make_unique<TalkBubble>(content, Point{596, 452}, 186, 5);
  // The panel keeps a reference to the bubble, so the bubble is made first; the header also
  // declares it first, so it is destroyed after the panel.
  panel = std::make_unique<EnchantPanel>(*this, content, *talk);
  leaveBy("back", [this] {
    report("equipstrengthen", "clickBack");
    leaveScene(*this);
  });
  onTap("select", [this] {
    report("equipstrengthen", "clickSelectHero");
    doChangeHero();
  });
  onTap("portrait", [this] {
    report("equipstrengthen", "clickHeroHead");
    doChangeHero();
  });
  talk->say(T(LSTR("EQUIPSTRENGTHEN.PLEASE_SELECT_HERO")));
  registerOnEnterHandler("enterEnhance",
                         [this] { teach("EEclickHero", {.node = ui["select"], .container = content}); });
  followPlayer(content, [this] { followHero(); });
  endLesson("openEnhance");
}

// --- the hero ---

void EquipStrengthen::doChangeHero() {
  endTeach("EEclickHero");
  openWindow<HeroChooser>(HeroChoice{.callback = lifetime.guard([this](int tid) { setHero(tid); })});
}

void EquipStrengthen::setHero(int tid) {
  hero = player.getHero(tid);
  if (!hero) return;
  // The choice is dropped before the redrawing: createEquipAtt, further down, reads slot and with
  // 0 just takes the old attribute column away.
  slot = 0;
  setString(ui.get<Label>("select_label"), T(LSTR("EQUIPSTRENGTHEN.SWITCH_HEROES")));
  fitCaption(ui["select_label"], ui["select"]->contentSize().width);
  showHero();
  createEquip();
  panel->show(nullptr, 0);
  createEquipAtt();
  talk->say(T(LSTR(greeting())));
}

// Handles a change in order of weight: a new rank redraws the portrait, another item in a slot
// starts over through setHero, and with the same items only stars and gains are brought up to
// date, which keeps the player's choice.
void EquipStrengthen::followHero() {
  if (!hero) return;
  if (shownRank != hero->rank()) showHero();
  bool isSame = true;
  for (int number = 1; number <= equipSlots; ++number)
    isSame = isSame && equips[number - 1].item == hero->getEquipid(number);
  // With other items there is nothing chosen any more.
  if (!isSame) return setHero(hero->tid());
  for (int number = 1; number <= equipSlots; ++number) {
    if (hero->hasEquipment(number)) initHeroEquip(number);
  }
  if (slot != 0) initEquipAtt();
}

void EquipStrengthen::showHero() {
  shownRank = hero->rank();
  for (const NodePtr& old : {portrait, heroName}) {
    if (old) old->removeFromParent();
  }
  auto icon = readhero::createIconByHero(hero, {.hmMode = std::nullopt, .state = "idle"});
  icon->setLevelVisible(false);
  icon->setPosition(portraitPlace);
  content->addChild(icon, 3);
  portrait = icon;
  auto name = readhero::createHeroName(hero->tid());
  name->setAnchor(0.5, 0.5);
  name->setPosition(namePlace);
  shrinkNodeToWidth(name, 130);
  content->addChild(name, 3);
  heroName = name;
}

// Picks a line by the first case that fits: nothing worn, nothing above quality 1, everything worn
// at its top level, otherwise an invitation to choose. allMax starts as true, so a hero with empty
// slots would pass for finished if worn == 0 were not answered first.
const char* EquipStrengthen::greeting() const {
  int worn = 0, quality = 0;
  bool allMax = true;
  for (int number = 1; number <= 6; ++number) {
    auto item = itemProfile(hero->getEquipid(number));
    if (!item) continue;
    ++worn;
    quality = std::max(quality, item->quality);
    allMax = allMax && readequip::checkMaxLevel(hero, number);
  }
  if (worn == 0) return "EQUIPSTRENGTHEN.THIS_HERO_DOE_NOT_WEAR_ANY_EQUIPMENT_PLEASE_RESELECT_HERO";
  if (quality <= 1)
    return "EQUIPSTRENGTHEN.THIS_HERO_DOESNT_HAVE_EQUIPMENT_FOR_ENHANCED_PLEASE_RESELECT_HERO";
  if (allMax)
    return "EQUIPSTRENGTHEN.THIS_HERO_HAS_ALL_EQUIPMENTS_ENHANCED_TO_THE_MAXED_LEVEL_PLEASE_RESELECT_HERO";
  return "EQUIPSTRENGTHEN.PLEASE_SELECT_EQUIPMENT";
}

// --- what he wears ---

void EquipStrengthen::createEquip() {
  if (grid) grid->removeFromParent();
  grid = make<Node>();
  grid->setCascadeOpacity(true);
  grid->setOpacity(0);
  grid->run(engine::fadeIn(0.2));
  content->addChild(grid, 3);
  teachSlot = 0;
  for (int number = 1; number <= 6; ++number) {
    // Two columns and three rows, filled from left to right: slot 4 gets column 3 % 2 = 1 and row
    // 3 / 2 = 1, so it stands at (322, 352).
    const Point place{enchantingFirstSlot.x + slotStep * ((number - 1) % 2),
                      enchantingFirstSlot.y - slotStep * ((number - 1) / 2)};
    const bool worn = hero->hasEquipment(number);
    Slot& slot = equips[number - 1];
    slot.icon = worn ? readequip::createHeroItem(hero, number, true)
                     : readequip::createIcon({}, slotLength, 1, {art + "herodetail_cell.png", {}});
    slot.item = hero->getEquipid(number);
    slot.level = readequip::getEquipLevel(hero, number).level;
    slot.icon->setCascadeOpacity(true);
    slot.icon->setName("slot" + std::to_string(number));
    scaleNodeByWidth(slot.icon, slotLength);
    slot.icon->setPosition(place);
    grid->addChild(slot.icon);
    // The names are the same for each hero, so the handler of the icon before is taken off first;
    // a slot that is now empty must not keep one.
    btRemoveMainTouchHandler("slot" + std::to_string(number));
    if (!worn) continue;
    // scaleNodeByWidth has already changed the scale, so the press effect works from this value
    // and not from 1, or the icon would change its size when tapped.
    const double scale = slot.icon->scale();
    onTap("slot" + std::to_string(number), [this, number] { clickEquip(number); },
          {.button = slot.icon,
           .clickInterval = std::nullopt,
           .pressScale = scale * 0.95,
           .normalScale = scale});
    if (itemProfile(hero->getEquipid(number))->quality > 1 && !readequip::checkMaxLevel(hero, number)) {
      teachSlot = number;
    }
  }
  if (teachSlot > 0) teach("EEclickEquip", {.node = equips[teachSlot - 1].icon, .container = content});
}

void EquipStrengthen::clickEquip(int number) {
  report("equipstrengthen", "clickEquip");
  if (number == teachSlot) endTeach("EEclickEquip");
  selectEquip(number);
}

void EquipStrengthen::selectEquip(int number) {
  // A top level of 0 marks an item that cannot be enchanted; tapping it only makes the bubble
  // speak and leaves the former choice as it is.
  if (readequip::getMaxLevel(hero->getEquipid(number)) == 0) {
    return talk->speak(
        T(LSTR("EQUIPSTRENGTHEN.ONLY_GREEN_AND_OVER_THE_QUALITY_OF_THE_EQUIPMENT_CAN_BE_ENCHANTED")));
  }
  if (number == slot) return;
  slot = number;
  createEquipAtt();
  panel->show(hero, slot);
  talk->say(T(LSTR(readequip::checkMaxLevel(hero, slot)
                       ? "EQUIPSTRENGTHEN.YOUR_ENCHANTING_LEVEL_HAS_BEEN_MAXED_OUT"
                       : "EQUIPSTRENGTHEN.PLEASE_ADD_MATERIAL_IT_CAN_BE_ADDED_TO_ALL_EQUIPMENTS")));
  for (int other = 1; other <= 6; ++other) {
    equips[other - 1].icon->run(engine::fadeTo(0.2, other == slot ? 255 : dimmed));
  }
}

// --- the chosen item ---

void EquipStrengthen::createEquipAtt() {
  // The old column fades out for 0.2 seconds and removes itself, while the new one waits as long
  // before it fades in, so the two do not mix. itemPanel and rows let go of the old labels at
  // once, so later updates do not reach them.
  if (itemPanel) itemPanel->run(engine::sequence({engine::fadeOut(0.2), engine::removeSelf()}));
  itemPanel = nullptr;
  rows.clear();
  if (slot == 0) return;
  itemPanel = make<Node>();
  itemPanel->setCascadeOpacity(true);
  itemPanel->setOpacity(0);
  itemPanel->run(engine::sequence({engine::delay(0.2), engine::fadeIn(0.2)}));
  content->addChild(itemPanel, 3);
  const int id = hero->getEquipid(slot);
  auto item = itemProfile(id);
  shrinkNodeToWidth(
      addText(itemPanel, T(LSTR(item->name)), {panelLeft, panelTop - 12}, {.size = 20, .color = cream}),
      panelWidth);
  levelText = addText(itemPanel, "", {panelLeft, panelTop - 36}, {.size = 15, .color = green});
  const readequip::AttributeMap attributes = readequip::getAttList(id);
  double y = panelTop - 62;
  // att_name sets the order on the screen, and y moves on after a drawn row alone, so skipped
  // attributes leave no gap.
  for (Attribute attribute : baseres::att_name) {
    auto found = attributes.find(attribute);
    if (found == attributes.end() || found->second == 0) continue;
    auto row = make<Node>();
    row->setCascadeOpacity(true);
    row->setPosition(panelLeft, y);
    itemPanel->addChild(row);
    auto name = addText(row, baseres::attributeLabel(attribute), {}, {.size = 15, .color = cream});
    Row& labels = rows[attribute];
    labels.value = addText(row, baseres::beforeValue(attribute) + decimalText(textOf(found->second)),
                           {textWidthOf(name) + 5, 0}, {.size = 15});
    labels.bonus = addText(row, "", {}, {.size = 15, .color = green});
    labels.suffix = addText(row, baseres::afterValue(attribute), {}, {.size = 15});
    y -= 19;
  }
  initEquipAtt();
  // Only what is gained from now on stands out.
  for (auto& [attribute, labels] : rows) {
    // New rows begin with a gain of 0, so initEquipAtt has just started the pulse on each bonus
    // above 0; it is cancelled here and the size put back.
    labels.bonus->stopAllActions();
    labels.bonus->setScale(1);
  }
}

void EquipStrengthen::initEquipAtt() {
  const int level = readequip::getEquipLevel(hero, slot).level;
  const std::string name = level == 0 ? "EQUIPINFO.UNENCHANTED" : baseres::enhanceLevelName(level);
  setString(levelText, name.empty() ? "" : T(LSTR(name)));
  const readequip::AttributeMap gains = readequip::getAddAttList(hero->getEquipid(slot), level);
  for (auto& [attribute, row] : rows) {
    auto found = gains.find(attribute);
    const double gain = found == gains.end() ? 0 : found->second;
    if (gain > 0 && gain != row.gain) {
      row.bonus->run(engine::sequence({engine::scaleTo(0.2, 1.2), engine::scaleTo(0.2, 1)}));
    }
    row.gain = gain;
    setString(row.bonus, gain > 0 ? "+" + decimalText(textOf(gain)) : "");
    // The new bonus text may have another width, so bonus and suffix are laid out again behind the
    // value. A row that ends at 200 is scaled by 194 / 200 = 0.97; one that fits goes back to 1.
    const double x = row.value->position().x + textWidthOf(row.value);
    row.bonus->setPosition(x, 0);
    row.suffix->setPosition(x + textWidthOf(row.bonus), 0);
    const double whole = row.suffix->position().x + textWidthOf(row.suffix);
    row.value->parent()->setScale(whole > panelWidth ? panelWidth / whole : 1);
  }
}

// New stars come one after the other.
void EquipStrengthen::initHeroEquip(int number) {
  Slot& chosen = equips[number - 1];
  const int before = chosen.level;
  chosen.level = readequip::getEquipLevel(hero, number).level;
  if (chosen.level == before) return;
  // A copy, taken before the icon's stars are refreshed: each old star is removed only when the
  // new one has landed in its place.
  const auto greyStars = chosen.icon->stars;
  readequip::refreshHeroItemStar(hero, number, *chosen.icon);
  // A lower level has been redrawn by now and gets no effect.
  if (chosen.level < before) return;
  auto effect = createFcaNode("eff_UI_enhance_success");
  effect->setPosition(chosen.icon->position());
  grid->addChild(effect, 5);
  addFcaOnce(effect);
  // From level 1 to 3, stars 2 and 3 appear after 0.5 and 0.7 seconds at double size and shrink
  // into place within 0.2. An icon with fewer stars than levels ends the loop early.
  for (int level = before + 1; level <= chosen.level; ++level) {
    if (level > static_cast<int>(chosen.icon->stars.size())) break;
    auto star = chosen.icon->stars[level - 1].icon;
    const double scale = star->scale();
    star->setVisible(false);
    star->setScale(scale * 2);
    star->run(engine::sequence(
        {engine::delay(0.5 + 0.2 * (level - before - 1)), engine::show(), engine::scaleTo(0.2, scale),
         engine::call([grey = greyStars[level - 1].icon] { grey->removeFromParent(); })}));
  }
}

}  // namespace qv::ui
