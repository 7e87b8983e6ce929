/*
 * Runs the part of the hero window where a hero is raised: his six item slots, his rank and his
 * stars. createPage follows the player's data in two ways: one compares a snapshot of the slots
 * and redraws those that differ, the other refreshes the buttons, the stones and the glow. Taps
 * lead to the craft panel, or through askToPay to a request whose reply plays effects and then
 * announces the result. A reply may come when the window has closed or turned to another hero, so
 * the handlers test this before they touch the page. A read-only window gets the slots alone,
 * without tags or taps.
 */
#include "screens/heroes/heroraise.h"

#include <algorithm>
#include <utility>

#include "core/localstring.h"
#include "core/packing.h"
#include "core/text.h"
#include "net/request.h"
#include "net/requestdata.h"
#include "screens/announce/announce.h"
#include "screens/heroes/herodetail.h"
#include "screens/heroes/herodetailres.h"
#include "screens/heroes/stonedetail.h"
#include "screens/items/craftpanel.h"
#include "tables/parameter.h"
#include "tables/units.h"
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

constexpr double raiseFadeTime = 0.2;
constexpr double raiseSlotLength = 62;
constexpr double stone_bar_len = 180;
constexpr Point chest{400, 250};

// Slots 1, 3 and 5 stand on the left of the hero, from top to bottom.
Point slotPlace(int slot) {
  // The integer division pairs the slots into rows: 1 and 2 stand at y 310, 3 and 4 at 238, 5 and
  // 6 at 166.
  return {slot % 2 == 1 ? 246.0 : 554.0, 310.0 - 72 * ((slot - 1) / 2)};
}

// What stands on a slot; nothing on one that is filled or needs nothing.
const char* tagText(SlotState state) {
  switch (state) {
    case SlotState::canWear:
      return "HERODETAIL.SLOT_OWNED";
    case SlotState::cannotwear:
      return "HERODETAIL.SLOT_LEVEL_TOO_LOW";
    case SlotState::canCraft:
      return "HERODETAIL.SLOT_CRAFTABLE";
    case SlotState::notHave:
      return "HERODETAIL.SLOT_NOT_OWNED";
    default:
      return nullptr;
  }
}

}  // namespace

// The scene is held weakly. It owns the requests and runs the wait for the effects, so a result
// can still be announced after this window has closed.
HeroRaise::HeroRaise(HeroDetail& window) : window(window), screen(currentBaseScene()) {}

void HeroRaise::createPage() {
  // Nodes of an earlier page must not be used again. Without a slotBoard showSlots builds the
  // whole board, and without a glow addUpgradeGlow may add one.
  slotBoard = glow = nullptr;
  followPlayer(
      window.page(), [this] { return wornNow(); }, [this](const Worn& now) { showSlots(now); });
  // A read-only window must stop here: refreshControls reaches for buttons and labels that would
  // not exist.
  if (window.isReadOnly()) return;
  editorui(nodeList("herodetail", "raise"), window.ui, window.body());
  auto icon = readequip::createIcon(readhero::getStoneid(window.hero()->tid()), 36);
  icon->setPosition(232, 100);
  window.body()->addChild(icon, 6);
  window.onTap("upgrade", [this] { doClickUpgrade(); });
  window.onTap("evolve", [this] { doClickEvolve(); });
  window.btRegisterRectClick({.key = "stones", .force = true},
                             {.rect = {212, 80, 262, 40},
                              .parent = window.body(),
                              .clickHandler = [this](Point) { openStoneDetail(window.hero()->tid()); },
                              .press = window.ui["stone_plus_press"],
                              .clickInterval = 0.5});
  // Comes after editorui, which makes the nodes that refreshControls looks up in window.ui.
  followPlayer(window.page(), [this] { refreshControls(); });
}

void HeroRaise::refreshControls() {
  refreshUpgradeButton();
  refreshStone();
  // "advance" is the purpose that upgrade gives its request. While that is under way the glow
  // stays off, though the hero may still look ready to advance.
  if (canAdvance(*window.hero()) && !isAsking("advance")) {
    addUpgradeGlow();
  } else {
    removeUpgradeGlow();
  }
}

// --- the six slots ---

HeroRaise::Worn HeroRaise::wornNow() const {
  const Hero& hero = *window.hero();
  Worn now{.rank = hero.rank()};
  for (int slot = 1; slot <= equipSlots; ++slot) {
    now.slots[slot - 1] = getHeroEquipState(player, hero, slot);
    // The enchantment is part of the snapshot so that an icon is also redrawn when the item stays
    // the same and just its experience grows.
    now.enchantments[slot - 1] = hero.getEquipExp(slot);
  }
  return now;
}

void HeroRaise::showSlots(const Worn& now) {
  // worn must hold the new snapshot before any icon is made, because createEquipIcon reads the
  // slot's state from there and not from now.
  const Worn before = std::exchange(worn, now);
  // A new rank asks for other items, so the whole board is replaced and fades over. Within a rank,
  // just the slots that differ are made again.
  if (!slotBoard || before.rank != now.rank) return createEquipIcons();
  for (int slot = 1; slot <= equipSlots; ++slot) {
    const size_t i = slot - 1;
    if (before.slots[i] != now.slots[i] || before.enchantments[i] != now.enchantments[i])
      createEquipIcon(slot);
  }
  teachFirstItem();
}

void HeroRaise::createEquipIcons() {
  const NodePtr old = slotBoard;
  slotBoard = make<Node>();
  // Without this the fades below would not reach the icons on the board.
  slotBoard->setCascadeOpacity(true);
  window.body()->addChild(slotBoard, 6);
  for (int slot = 1; slot <= 6; ++slot) {
    // The old icons belong to the old board and must fade out with it. Were the pointer kept,
    // createEquipIcon would take them off at once.
    slots[slot - 1].icon = nullptr;
    createEquipIcon(slot);
  }
  teachFirstItem();
  // The first board of a page has nothing to fade over from and simply appears.
  if (!old) return;
  old->run(engine::sequence({engine::fadeOut(raiseFadeTime), engine::removeSelf()}));
  slotBoard->setOpacity(0);
  slotBoard->run(engine::fadeIn(raiseFadeTime));
}

void HeroRaise::createEquipIcon(int number) {
  Slot& slot = slots[number - 1];
  if (slot.icon) slot.icon->removeFromParent();
  // This copy is what the tag, the lesson and a later tap go by, so it must be renewed together
  // with the icon.
  slot.content = worn.slots[number - 1];
  if (slot.content.state == SlotState::isEquiped) {
    slot.icon = readequip::createHeroItem(window.hero(), number);
  } else if (slot.content.state == SlotState::ignore) {
    slot.icon = readequip::getUnknownIcon();
  } else {
    // An item that is not worn yet is shown gray, whether it is owned or not.
    slot.icon = readequip::createIcon(slot.content.item, 0, 1);
    setSpriteGray(slot.icon->picture);
  }
  slot.icon->setCascadeOpacity(true);
  scaleNodeByWidth(slot.icon, raiseSlotLength);
  slot.icon->setPosition(slotPlace(number));
  slotBoard->addChild(slot.icon);
  window.ui.set("slot" + std::to_string(number), slot.icon);
  createEquipTag(number);
  if (window.isReadOnly()) return;
  // The icon has already been scaled to the slot's length, so the press effect must start from
  // that scale: an icon at 0.8 shrinks to 0.76 and returns to 0.8, not to 1.
  const double scale = slot.icon->scale();
  window.onTap("slot" + std::to_string(number), [this, number] { doClickEquip(number); },
               {.button = slot.icon, .pressScale = scale * 0.95, .normalScale = scale});
}

void HeroRaise::createEquipTag(int number) {
  if (window.isReadOnly()) return;
  const Slot& slot = slots[number - 1];
  if (const char* tag = tagText(slot.content.state)) {
    // The tag is a child of the icon: it is laid out in the icon's unscaled size, shrinks with it,
    // and goes when the icon is replaced.
    const Size size = slot.icon->contentSize();
    slot.icon->tag = make<Sprite>();
    slot.icon->tag->setCascadeOpacity(true);
    slot.icon->addChild(slot.icon->tag, 5);
    auto strip = createScale9Sprite(art + "tip_detail_bg.png", Rect{10, 10, 40, 40});
    strip->setContentSize({size.width - 8, 20});
    strip->setPosition(size.width / 2, 15);
    slot.icon->tag->addChild(strip);
    auto words = createLabelTTF(T(LSTR(tag)), 14);
    words->setPosition(size.width / 2, 15);
    shrinkNodeToWidth(words, size.width - 12);
    slot.icon->tag->addChild(words, 1);
    // An item that can be neither worn nor crafted gets the words without a plus.
    if (slot.content.state != SlotState::notHave) {
      addPicture(slot.icon->tag, herodetailres::plusIcon(slot.content.levelEnough),
                 {size.width - 14, size.height - 14}, 1);
    }
  }
}

// It goes where an item lies ready, or else where one can be crafted.
void HeroRaise::teachFirstItem() {
  teachSlot = 0;
  if (window.isReadOnly() || checkTeachDone("canEquipProp")) return;
  for (const SlotState wanted : {SlotState::canWear, SlotState::canCraft}) {
    for (int number = 1; number <= 6; ++number) {
      const HeroSlot& slot = slots[number - 1].content;
      // The test for 0 keeps the first match, so an item ready for slot 5 comes before one that
      // can be crafted for slot 2. Slots for which the hero's level is too low are passed over.
      if (teachSlot == 0 && slot.state == wanted && slot.levelEnough) teachSlot = number;
    }
  }
  if (teachSlot == 0) return;
  const auto point = [this] {
    // A tap during the delay sets teachSlot to 0, and the index below would then lie outside
    // slots.
    if (teachSlot == 0) return;
    teach("canEquipProp", {.node = slots[teachSlot - 1].icon, .container = window.body(), .force = true});
  };
  slotBoard->run(engine::sequence({engine::delay(0.2), engine::call(point)}));
}

void HeroRaise::doClickEquip(int number) {
  const Slot& slot = slots[number - 1];
  if (slot.content.state == SlotState::ignore) return showToast(T(LSTR("window.1.10.1.001")));
  report("herodetail", "clickEquip");
  // A tap on another slot leaves the lesson as it is.
  if (number == teachSlot) {
    reportTeach("canEquipProp");
    endTeach("canEquipProp");
    endTeach("gotoHeroDetailToEquip");
    teachSlot = 0;
  }
  // Kept so that the callback can tell whether the window still shows the hero for whom the panel
  // was opened.
  const HeroPtr hero = window.hero();
  const bool isEquiped = slot.content.state == SlotState::isEquiped;
  const int level = readequip::getEquipLevel(hero, number).level;
  openCraftPanel({.item = slot.content.item,
                  .slot = CraftSlot{hero, number, isEquiped, isEquiped ? std::optional(level) : std::nullopt},
                  .callback = window.guard([this, hero, number](bool worn) {
                    // The player may have turned to another hero before the answer came.
                    if (window.hero() != hero) return;
                    if (!worn) {
                      // The tap has ended the lesson and cleared teachSlot, so when nothing was
                      // put on, the lesson is resumed and its slot sought again.
                      resumeTeach("canEquipProp");
                      return teachFirstItem();
                    }
                    showWorn(number);
                    tellTeach("equipSuccess", window.page());
                    endTeach("equipSuccess");
                  })});
}

void HeroRaise::showWorn(int number) {
  report("herodetail", "equippingAnim");
  window.popPower();
  auto effect = createFcaNode("eff_UI_equip");
  effect->setPosition(slotPlace(number));
  // Put on the board above the icons, so a change of rank takes the effect away together with the
  // old slots.
  slotBoard->addChild(effect, 8);
  window.addFcaOnce(effect);
  window.showAttributeGains();
  window.playHeroCheer();
  teach("closeHeroDetail", {.node = window.ui["close"], .container = window.page()});
}

// --- the rank ---

void HeroRaise::refreshUpgradeButton() {
  const bool offered = window.hero()->rank() < parameter::unit_max_rank;
  for (const char* name : {"upgrade", "upgrade_label"}) window.ui[name]->setVisible(offered);
}

void HeroRaise::addUpgradeGlow() {
  // refreshControls comes here at each change while the hero can advance, so a glow that is
  // already there must not be doubled, nor its lesson started again.
  if (glow || window.isReadOnly()) return;
  glow = createSprite(art + "shine.png");
  fixNodeSize(glow, {150, 64});
  glow->setPosition(window.ui["upgrade"]->position());
  glow->run(engine::repeatForever(engine::sequence({engine::fadeOut(1), engine::fadeIn(1)})));
  window.body()->addChild(glow, 7);
  teach("heroUpgrade", {.node = window.ui["upgrade"], .container = window.page()});
}

void HeroRaise::removeUpgradeGlow() {
  if (glow) glow->removeFromParent();
  glow = nullptr;
}

void HeroRaise::doClickUpgrade() {
  const HeroPtr hero = window.hero();
  if (!canAdvance(*hero)) {
    report("herodetail", "clickDisabledUpgrade");
    return showToast(T(LSTR("HERODETAIL.HERO_NEEDS_TO_WEAR_COMPLETE_EQUIPMENTS_FOR_ADVANCE")));
  }
  report("herodetail", "clickUpgrade");
  // The price is 0 because an advance takes the six worn items and no gold. There is none when the
  // window has turned to another hero or this one can no longer advance.
  const auto price = [this, hero] {
    return window.hero() == hero && canAdvance(*hero) ? std::optional(0) : std::nullopt;
  };
  const auto question = [hero](int) {
    return T(LSTR("HERODETAIL._S_GIVES_SIX_ITEMS_AND_ADVANCES"), unitName(hero->tid()));
  };
  askToPay({.price = window.guard(price),
            .question = question,
            .asksOnlyHaste = true,
            .pay = window.guard([this](int) { upgrade(); })});
}

void HeroRaise::upgrade() {
  const HeroPtr hero = window.hero();
  removeUpgradeGlow();
  endTeach("heroUpgrade");
  // Taken before the request goes out: when the reply is handled the hero already has his new
  // rank, and the announcement needs the old values to compare with.
  const readhero::UpgradeInfo before = readhero::getHeroUpgradeInfo(*hero);
  Message message = upmsg("hero_upgrade");
  message["_hero_id"] = hero->tid();
  send(std::move(message), "hero_upgrade",
       {.owner = screen,
        .handler =
            [this, life = window.lifetimeWatch(), hero, before](const Reply& reply) {
              if (!reply.success) return showToast(T(LSTR("HERODETAIL.ADVANCE_FAILED")));
              std::vector<announcement::Reward> returned;
              // Each integer packs an item's id and its amount together; analyzeItem takes them
              // apart.
              for (std::int64_t word : reply.record["_items"].integers()) {
                const ItemAmount item = analyzeItem(word);
                returned.push_back({.id = item.id, .amount = item.amount});
              }
              // First what the hero has become, then what his used items gave back.
              auto tell = [tid = hero->tid(), before, returned] {
                // tell holds copies and neither this nor the window, so it can run after both are
                // gone.
                announce(announcement::HeroUpgrade{
                    .id = tid, .preHero = before, .handler = [returned] {
                      if (returned.empty()) return;
                      announce(announcement::GetProp{
                          .items = returned, .title = T(LSTR("HERODETAIL.EQUIPMENT_ENCHANTING_RETURN"))});
                    }});
              };
              // life has to be tested first, since window is a reference that must not be used
              // once the window is gone. In either case the news is told at once, without effects
              // on a page that does not show this hero.
              if (life.expired() || window.hero() != hero) return tell();
              playUpgrade(hero);
              playEffects("eff_UI_rankup_below", "eff_UI_rankup_above", tell);
            },
        .purpose = "advance"});
}

void HeroRaise::playUpgrade(const HeroPtr& hero) {
  report("herodetail", "upgradeReply");
  // The items of the rank before fly into the hero.
  auto used = rankPlan(hero->tid(), hero->rank() - 1);
  for (int slot = 1; used && slot <= 6; ++slot) {
    if (used->items[slot - 1] == 0) continue;
    auto icon = readequip::createIcon(used->items[slot - 1], raiseSlotLength);
    icon->setCascadeOpacity(true);
    icon->setPosition(slotPlace(slot));
    // The items start a tenth of a second apart: slot 1 leaves at once, slot 6 after 0.5 seconds,
    // arriving after 1. Each icon removes itself at the end.
    icon->run(engine::sequence(
        {engine::delay(0.1 * (slot - 1)),
         engine::easeSineOut(engine::spawn({engine::moveTo(0.5, chest), engine::fadeTo(0.5, 50),
                                            engine::scaleTo(0.5, icon->scale() * 0.5)})),
         engine::removeSelf()}));
    window.body()->addChild(icon, 11);
  }
  window.showAttributeGains();
  window.playHeroCheer(true);
  report("herodetail", "upgradeAnim");
}

void HeroRaise::playEffects(const char* behind, const char* before, std::function<void()> after) {
  std::weak_ptr<AnimationPlayer> watched;
  for (const char* name : {behind, before}) {
    auto effect = createFcaNode(name);
    effect->setPosition(chest);
    // The one goes below the slots, which lie at 6, the other above them.
    window.body()->addChild(effect, name == behind ? 4 : 9);
    window.addFcaOnce(effect);
    if (name == behind) watched = effect;
  }
  auto scene = screen.lock();
  // With no scene left to wait in, the result is told right away.
  if (!scene) return after();
  // The rear effect stands for both. It counts as over when it has ended, has stopped running or
  // no longer exists, so the result is also told if the window closes in the middle.
  const auto isOver = [watched](double) {
    const auto effect = watched.lock();
    return !effect || !effect->isRunning() || effect->isTerminated();
  };
  scene->updateUntil(std::string("after_") + behind, isOver, std::move(after));
}

// --- the stars ---

void HeroRaise::refreshStone() {
  const HeroPtr hero = window.hero();
  // No need means that the hero has all his stars: the label says so, the button goes and the bar
  // is full.
  const std::optional<int> need = readhero::getStoneNeed(player, hero->tid());
  const int held = readhero::getStoneAmount(player, hero->tid());
  setString(window.ui.get<Label>("stones"),
            need ? T("%d/%d", held, *need) : T(LSTR("HERODETAIL.HAVE_EVOLVED_TO_TOP")));
  shrinkNodeToWidth(window.ui["stones"], stone_bar_len - 8);
  for (const char* name : {"evolve", "evolve_label"}) window.ui[name]->setVisible(need.has_value());
  // With 30 of 50 stones the share is 0.6 and the bar 108 long. A need of 0 counts as full, which
  // also avoids dividing by it, and stones beyond the need do not lengthen the bar.
  const double share = !need || *need <= 0 ? 1 : std::min(double(held) / *need, 1.0);
  auto bar = window.ui.get<NineSlice>("stone_bar");
  bar->setVisible(share > 0);
  // A very small share would give less than one unit, so the width is kept at 1 or more; an empty
  // bar is hidden above instead.
  bar->setContentSize({std::max(stone_bar_len * share, 1.0), bar->contentSize().height});
}

void HeroRaise::doClickEvolve() {
  report("herodetail", "clickEvolve");
  const HeroPtr hero = window.hero();
  // There is no price at full stars or with too few stones. The second case also tells the player
  // why, so asking for the price can show a toast.
  const auto price = [hero]() -> std::optional<int> {
    const std::optional<int> need = readhero::getStoneNeed(player, hero->tid());
    if (!need) return std::nullopt;
    if (readhero::getStoneAmount(player, hero->tid()) >= *need) return readhero::getEvolveCost(*hero);
    showToast(T(LSTR("HERODETAIL.INSUFFICIENT_SOUL_STONE_YOU_CAN_NOT_EVOLUTES_IT")));
    return std::nullopt;
  };
  const auto question = [hero](int cost) {
    return T(LSTR("HERODETAIL.EVOLUTION_TAKES_D_GOLD_CONTINUE"), unitName(hero->tid()), cost);
  };
  askToPay({.price = price,
            .question = question,
            .pay = window.guard([this, hero](int cost) { sendEvolve(hero, cost); }),
            .coin = "gold"});
}

void HeroRaise::sendEvolve(const HeroPtr& hero, int cost) {
  const int tid = hero->tid();
  // The stones needed and the attributes are read now, as both may be different once the hero has
  // his new star.
  const int stones = readhero::getStoneNeed(player, tid).value_or(0);
  const readhero::AttributeInfo before = readhero::getHeroAttByHero(*hero);
  Message message = upmsg("hero_evolve");
  message["_heroid"] = tid;
  send(std::move(message), "hero_evolve",
       {.owner = screen,
        .data = Evolve{tid, readhero::getStoneid(tid), stones, cost},
        .handler =
            [this, life = window.lifetimeWatch(), hero, before](const Reply& reply) {
              if (!reply.success) return showToast(T(LSTR("HERODETAIL.HEROES_EVOLUTION_FAILED")));
              auto tell = [tid = hero->tid(), before] {
                announce(announcement::HeroEvolve{.id = tid, .preAtt = before});
              };
              if (life.expired() || window.hero() != hero) return tell();
              playEvolve();
              playEffects("eff_UI_evolve_below", "eff_UI_evolve_above", tell);
            },
        .pays = true});
}

void HeroRaise::playEvolve() {
  report("herodetail", "evolveReply");
  window.showAttributeGains();
  window.playHeroCheer();
  report("herodetail", "evolveAnim");
}

}  // namespace qv::ui
