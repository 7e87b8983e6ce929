/*
 * Shows the loots as a chain of animations in which each step starts the next. playLootAnim takes
 * an index, lets a hero's card go first and hands over to createLootAnim; finishLoot then adds
 * name and flash and calls playLootAnim with the following index, until playButtonAnim ends the
 * chain. info.loots and lootIcons run in parallel, so the order is settled in the constructor and
 * must not change later. The touch handlers rely on the same index to find the loot under the
 * finger.
 */
#include "screens/tavern/poptavernloot.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "host/protect.h"
#include "player/stages.h"
#include "screens/announce/announce.h"
#include "screens/announce/announcewindow.h"
#include "tables/items.h"
#include "tables/units.h"
#include "ui/guide.h"
#include "ui/layout/readnode.h"
#include "ui/news.h"
#include "ui/ontop.h"
#include "ui/report.h"
#include "view/geometry.h"
#include "view/look.h"

namespace qv::ui {

namespace {

constexpr double opening = 0.2, entrance = 0.2;
constexpr double lootZ = 30;

void tell(const char* key) {
  report("poptavernloot", key);
}

std::string nameOf(const Loot& loot) {
  if (!loot.currency.empty()) return "";
  if (itemType(loot.id) == "hero") return unitName(loot.id);
  const auto item = itemProfile(loot.id);
  return item ? T(LSTR(item->name)) : "";
}

// Quality 6 shines orange, 4 and 5 purple, and what is lower blue.
const char* lightOf(int quality) {
  return quality > 5 ? "orange" : quality > 3 ? "purple" : "blue";
}

}  // namespace

// The window is built inside the callback, so nothing of it exists until the news is told. It is
// returned to tellNews, and info is kept by value for that moment.
void popTavernLoot(LootInfo info, const NodePtr& container) {
  tellNews(News::reward, [info = std::move(info), container] {
    const auto window = makeWindow<PopTavernLoot>(info);
    constexpr double z = 150;
    openOnTop(window, z, container);
    window->open();
    return window;
  });
}

PopTavernLoot::PopTavernLoot(LootInfo wanted)
    : PopWindow("poptavernloot", {.shade = {12, 6, 10, 244}}), info(std::move(wanted)) {
  // Must come before the first icon: from here on an index means the same loot in info.loots and
  // in lootIcons.
  throwLoots(info.loots);
  // They show when everything has come out.
  buttons = editorui(nodeList("tavern", "loots"), ui);
  buttons->setVisible(false);
  container->addChild(buttons, 2);
  leaveBy("ok", [this] { doClickClose(); });
  // One empty slot for each loot, so that createLootAnim can store by index even when an earlier
  // loot was left out.
  lootIcons.resize(info.loots.size());
  registerLootsTouch();
  // Wraps the handler so that the callback can be called even when no handler was given;
  // doClickTavern relies on this.
  destroyCallback = [handler = info.destroyHandler] {
    if (handler) handler();
  };
}

void PopTavernLoot::open() {
  tell("createLootsLayer");
  show([this] { playBoxAnim(); });
}

// --- the loots come out ---

void PopTavernLoot::playBoxAnim() {
  tell("openBoxAnim");
  // Starts the chain. Both kinds of box run it on the box node, one at once and the other after
  // its move.
  const auto begin = engine::call([this] { playLootAnim(0); });
  box = make<Node>();
  container->addChild(box, 20);
  if (info.kind.magic()) {
    createMatrix();
    box->setPosition(400, 80);
    return box->run(begin);
  }
  // It steps back to make room.
  box->setPosition(400, 240);
  // From 240 the box rises to 360 for ten loots or the star trader, and to 350 otherwise. Loots
  // later fly from where it has stopped.
  const double rise = info.kind.ten || info.kind.starshop() ? 120 : 110;
  box->run(engine::sequence({engine::easeSineOut(engine::moveBy(0.3, {0, rise})), begin}));
}

void PopTavernLoot::createMatrix() {
  auto ground = make<Node>();
  ground->setPosition(400, 230);
  // The squash sits on the parent, so the circle is turned first and flattened afterwards, and
  // seems to lie on the ground.
  ground->setScale(1.2, 0.6);
  auto circle = createSprite(art + "tavern_magicsoul_circle_1.png");
  circle->setRotation(30);
  circle->setOpacity(0);
  // The pulse starts only after the circle has faded in. The callback holds a plain pointer, so
  // that the action does not own the node it runs on.
  circle->run(engine::sequence({engine::fadeIn(opening), engine::call([circle = circle.get()] {
                                  circle->run(engine::repeatForever(
                                      engine::sequence({engine::fadeTo(2, 100), engine::fadeTo(2, 255)})));
                                })}));
  ground->addChild(circle);
  container->addChild(ground, 1);
}

// One after the other, and whatever fails is left out. A hero introduces himself before his icon takes its
// place.
void PopTavernLoot::playLootAnim(size_t index, bool cardShown) {
  if (index >= info.loots.size()) return playButtonAnim();
  const Loot& loot = info.loots[index];
  const std::optional<int> hero = loot.hero();
  // A hero without a unit profile gets no card and goes straight to his icon. cardShown marks the
  // second call for the same index; without it the card would be announced again and again.
  if (!hero || !unitProfile(*hero) || cardShown) {
    // When the icon cannot be made, its animation will not call finishLoot, so the chain has to be
    // moved on from here.
    if (!host::protect([&] { createLootAnim(index); })) playLootAnim(index + 1);
    return;
  }
  // The card runs outside this window, so the way back is tied to the window's lifetime.
  const auto goOn = lifetime.guard([this, index] { playLootAnim(index, true); });
  announce(announcement::PopHeroCard{.id = *hero, .amount = loot.amount, .callback = goOn}, {.atOnce = true});
}

void PopTavernLoot::createLootAnim(size_t index) {
  const Loot& loot = info.loots[index];
  const Point place = getLootPos(info.kind, static_cast<int>(index), static_cast<int>(info.loots.size()));
  auto icon = readequip::createIconWithAmount(loot.what(), 0, loot.amount);
  container->addChild(icon, lootZ);
  // Stored before the animation runs, because finishLoot looks the icon up by index.
  lootIcons[index] = icon;
  icon->setPosition(place);
  ActionPtr enter = engine::easeBackOut(engine::scaleTo(entrance, 1));
  if (!info.kind.magic()) {
    auto flash = addPicture(icon, art + "tavern_get_item_bg_light_white.png", {35, 35}, 5);
    flash->run(engine::sequence({engine::fadeOut(0.4), engine::removeSelf()}));
  }
  // What stands for a hero appears at its place in full size; for it the scaling only takes up the
  // time before finishLoot. Other loots start at size zero and grow, in the magic circle on the
  // spot, and otherwise while flying from the box with two full turns.
  if (!loot.hero()) {
    icon->setScale(0);
    if (info.kind.magic()) {
      icon->setOpacity(0);
      enter = engine::spawn({engine::fadeIn(entrance), enter});
      playMagicLootShadeAnim(place);
    } else {
      icon->setPosition(box->position());
      enter = engine::easeSineOut(engine::spawn(
          {engine::scaleTo(entrance, 1), engine::moveTo(entrance, place), engine::rotateBy(entrance, 720)}));
    }
  }
  tell("showLootAnim");
  // finishLoot is the last step of the sequence, so the next loot does not start before this one
  // has arrived.
  icon->run(engine::sequence({enter, engine::call([this, index] { finishLoot(index); })}));
}

void PopTavernLoot::playMagicLootShadeAnim(Point place) {
  // The glow starts 60 below the loot, one layer beneath it, and reaches it as the icon finishes
  // growing. It fades for another second while the chain goes on, then removes itself.
  auto glow = addPicture(container, art + "tavern_magicsoul_item_bg.png", place - Point{0, 60}, lootZ - 1);
  glow->setScale(0);
  glow->run(engine::sequence({engine::spawn({engine::easeSineIn(engine::scaleTo(entrance, 1)),
                                             engine::easeSineOut(engine::moveTo(entrance, place))}),
                              engine::fadeOut(1), engine::removeSelf()}));
}

void PopTavernLoot::finishLoot(size_t index) {
  // Only name and flash are protected. The next step stays outside, so that a failure in these
  // extras cannot stop the chain before the buttons appear.
  host::protect([&] {
    const Loot& loot = info.loots[index];
    addName(loot, lootIcons[index]->position());
    if (const int quality = burstQuality(info.kind, loot); quality > 0) addBurst(lootIcons[index], quality);
  });
  playLootAnim(index + 1);
}

// Burst and light are children of the icon, so they shrink with it when it is pressed. The light
// turns behind the icon, the burst plays in front.
void PopTavernLoot::addBurst(const NodePtr& icon, int quality) {
  auto burst = createFcaNode("eff_UI_tavern_burst");
  burst->setPosition(35, 35);
  icon->addChild(burst, 6);
  addFcaOnce(burst);
  const std::string light = std::string("tavern_get_item_bg_light_") + lightOf(quality) + ".png";
  turnForever(addPicture(icon, art + light, {33, 35}, -3));
}

// Long names take two lines, down to the loot below. Most of ten have to be small, so all are.
void PopTavernLoot::addName(const Loot& loot, Point place) {
  const double size = info.loots.size() > 1 ? 14 : 18;
  // Anchored at its top, so that a second line grows downwards. Width 97 fits the 100 between
  // columns, and 36 + 32 = 68 below the centre stays within the 105 between rows. The text is set
  // last, when stroke, width and room are known.
  auto name =
      addText(container, "", place - Point{0, 36}, {.size = size, .anchor = {0.5, 1}, .z = lootZ + 1});
  setLabelStroke(name, {0, 0, 0}, 2);
  setLabelDimensions(name, {97, 0});
  name->setRoom({97, 32});
  setString(name, nameOf(loot));
}

// --- what the player can do ---

void PopTavernLoot::playButtonAnim() {
  buttons->setVisible(true);
  const LootKind& kind = info.kind;
  ui["reward_label"]->setVisible(!kind.magic());
  // Drawing again needs a handler from the caller, and is offered neither by the star trader nor
  // for an event.
  const bool again = !kind.starshop() && !kind.activity && info.tavernHandler;
  ui["tavern"]->setVisible(again);
  if (kind.activity) {
    setString(ui.get<Label>("ok_label"), T(LSTR("ACTIVITY.EVERYDAYHAPPY_POPUP_GET")));
    setString(ui.get<Label>("reward_label"), T(LSTR("ACTIVITY.EVERYDAYHAPPY_POPUP_OPEN_GET")));
  }
  if (again) {
    ui["ok"]->setPosition(520, 50);
    // The magic box is labelled as a single draw even when ten was asked for.
    const bool ten = kind.ten && !kind.magic();
    setString(ui.get<Label>("tavern_label"),
              T(LSTR(ten ? "POPTAVERNLOOT.DRAW_10_AGAIN" : "POPTAVERNLOOT.DRAW_ONCE_AGAIN")));
    addCost();
  }
  if (!kind.starshop()) {
    for (const char* step : {"FTBronzeClose", "FTGoldClose"}) {
      // The first lesson that teach accepts is kept, and the second is then not tried. The key
      // points to a string literal, so it stays valid after the loop.
      if (!teachKey && teach(step, {.node = ui["ok"], .container = container})) teachKey = step;
    }
  }
  // During a lesson the button stays visible but gets no tap handler, which leaves closing as the
  // way on.
  if (!again || teachKey) return;
  onTap("tavern", [this] { doClickTavern(); });
}

// Left of the button that draws again.
void PopTavernLoot::addCost() {
  // Laid out from right to left: the number ends at 240 and the icon ends where the number begins.
  // With 60 for the number and 30 for the icon, the ground is 114 wide around x = 195, which
  // leaves 12 on either side.
  if (!info.cost) return;
  constexpr double right = 240, height = 50;
  auto number = addText(container, formatNumWithComma(info.cost->number), {right, height},
                        {.size = 18, .anchor = {1, 0.5}, .z = 3});
  auto icon = addPicture(container, art + (info.cost->gold ? "task_gold_icon_2.png" : "task_rmb_icon_2.png"),
                         {right - number->contentSize().width, height - 2}, 3);
  icon->setAnchor(1, 0.5);
  const double width = number->contentSize().width + icon->contentSize().width;
  auto ground = createScale9Sprite(art + "tip_detail_bg.png");
  ground->setContentSize({width + 24, 40});
  ground->setPosition(right - width / 2, height);
  container->addChild(ground, 1);
}

void PopTavernLoot::registerLootsTouch() {
  btRegisterClick({.key = "loots"}, {.checkClickHandler =
                                         [this](Point point) {
                                           // createLootCard uses its search result without a
                                           // check, so this must accept just those points at which
                                           // an icon is found.
                                           return std::any_of(
                                               lootIcons.begin(), lootIcons.end(),
                                               [&](const auto& icon) { return containsPoint(icon, point); });
                                         },
                                     .pressHandler = [this](Point point) { createLootCard(point); },
                                     .cancelPressHandler = [this](Point) { destroyLootCard(); }});
}

void PopTavernLoot::createLootCard(Point point) {
  const auto icon = std::find_if(lootIcons.begin(), lootIcons.end(),
                                 [&](const auto& icon) { return containsPoint(icon, point); });
  pressed = *icon;
  pressed->setScale(0.95);
  // The distance from the first icon is the index of the loot. Some loots may have no card; they
  // still shrink under the finger.
  lootDetailCard = readequip::getDetailCard(info.loots[icon - lootIcons.begin()].what());
  if (!lootDetailCard) return;
  tell("createLootCard");
  const Size size = lootDetailCard->contentSize();
  if (info.kind.magic()) lootDetailCard->setAnchor(0.5, 0.5);
  const Point place = info.kind.magic() ? Point{400, 280} : pressed->position() + Point{0, 35};
  // The part of the card beneath its anchor. A card 300 high that is anchored at its bottom may
  // stand at 180 at most, so that it ends at 480. The outer max wins for a card that is too tall,
  // and keeps its lower edge on the screen.
  const double below = lootDetailCard->anchor().y * size.height;
  lootDetailCard->setPosition(std::clamp(place.x, size.width / 2, 800 - size.width / 2),
                              std::max(below, std::min(place.y, 480 - size.height + below)));
  container->addChild(lootDetailCard, 50);
}

void PopTavernLoot::destroyLootCard() {
  // Press and card are undone separately, since a pressed icon may have had no card. Both pointers
  // are cleared, so a second call does nothing.
  if (pressed) pressed->setScale(1);
  pressed = nullptr;
  if (!lootDetailCard) return;
  lootDetailCard->removeFromParent();
  lootDetailCard = nullptr;
  tell("closeLootCard");
}

void PopTavernLoot::doClickClose() {
  tell("clickCloseLoots");
  // The lesson ends before the window goes, so that what follows the closing finds it done.
  if (teachKey) {
    reportTeach(teachKey);
    endTeach(teachKey);
    teachKey = nullptr;
  }
  tell("closeLootsLayer");
  destroy();
}

void PopTavernLoot::doClickTavern() {
  tell("clickTavernAgain");
  tell("closeLootsLayer");
  // Both handlers are copied, because they run when the window is being destroyed. The new draw is
  // asked for before the caller hears that the window has closed.
  destroy([again = info.tavernHandler, closed = destroyCallback] {
    again();
    closed();
  });
}

}  // namespace qv::ui
