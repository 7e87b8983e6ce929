/*
 * Feeds potions of one kind to the player's heroes, by single taps or by holding. Potions are
 * counted here first, in one open batch for one hero, and doEat shows their effect at once through
 * refreshExp and a queue of bar movements. doSendConsume sends the batch when the player turns to
 * another hero or leaves the window. Until that request ends, eatLocked stops further feeding and
 * keeps followHeroes from taking over the record's values.
 */
#include "screens/heroes/eatexplist.h"

#include <algorithm>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/packing.h"
#include "core/text.h"
#include "core/writing.h"
#include "net/request.h"
#include "net/requestdata.h"
#include "player/gamerules.h"
#include "player/playerlimit.h"
#include "tables/items.h"
#include "tables/units.h"
#include "ui/draglist.h"
#include "ui/followplayer.h"
#include "ui/layout/readnode.h"
#include "ui/payment.h"
#include "ui/report.h"
#include "ui/toast.h"
#include "view/look.h"
#include "view/numbers.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Rect potionListArea{118, 44, 564, 340};
constexpr double potionRowStep = 100, headRoom = 40, potionBottomRoom = 25;
constexpr double barLeft = 104, potionBarWidth = 154, potionBarY = 22;
constexpr double usualDuration = 0.5, holdDelay = 0.5;
// What an item word has room for.
constexpr int mostInBatch = 2047;
constexpr size_t mostEffects = 4;  // on one hero

double needOf(int level) {
  return lookupDataTable("Levels", "Exp", level).number();
}
double fillOf(const Hero::LevelExp& state) {
  // A level without a positive need shows a full bar and avoids a division by zero. Otherwise 30
  // of 120 gives 0.25.
  const double need = needOf(state.level);
  return need > 0 ? std::clamp(state.exp / need, 0.0, 1.0) : 1;
}

// Moves the fill, at once when that takes less than a frame.
ActionPtr fill(double from, double to, double seconds) {
  if (seconds < 1.0 / 60) seconds = 0;
  return engine::sequence({engine::scaleTo(0, from, 1), engine::scaleTo(seconds, to, 1)});
}

}  // namespace

// An item without a profile gives 0 experience instead of reading through null.
EatExpList::EatExpList(int item)
    : PopWindow("eatexp", {.z = 200}), id(item), exp(itemProfile(item) ? itemProfile(item)->exp : 0) {
  editorui(nodeList("herodetail", "eatexp"), ui, container);
  createList();
  leaveBy("close", [this] { close(); });
  leaveBeside(
      ui["frame"], [this] { close(); }, 10);
  // However the player leaves, what he has fed arrives.
  destroyCallback = [this] { doSendConsume(); };
  // Both ways out may call doSendConsume; the first empties the batch, so the second sends
  // nothing.
  registerOnExitHandler("doSendConsume", [this] { doSendConsume(); });
}

void EatExpList::close() {
  report("eatexplist", "closeWindow");
  destroy();
}

void openEatExpList(int item) {
  openWindow<EatExpList>(item);
}

// --- the list ---

void EatExpList::createList() {
  DragListInfo info{.cliprect = potionListArea};
  info.bar = ScrollBarInfo{.bglen = potionListArea.height - 20,
                           .bgpos = {potionListArea.x - 6, potionListArea.y + potionListArea.height / 2}};
  info.hooks.doPressIn = [this](Point point) {
    // Places count from 1, because 0 means that no hero was hit; the index into heroes is one
    // less.
    const int place = cellAt(point);
    // Both flags belong to a single press and must not reach into the next one.
    keptEating = stopsEating = false;
    if (place > 0) startHold(place - 1);
    return place;
  };
  info.hooks.cancelPressIn = [this](Point, int) { stopHold(); };
  info.hooks.doClickIn = [this](Point point, int place) {
    report("eatexplist", "clickHero");
    // No click follows when the hold has already fed, when the press began beside the heroes, or
    // when the finger has moved to another hero.
    if (keptEating || place == 0 || cellAt(point) != place) return;
    // The question comes only before the first potion in this window. A full hero skips it too,
    // since doEat merely answers with a toast.
    if (hasFed || heroes[place - 1]->isExpMax) return doEat(place - 1, usualDuration);
    // The first may go to whoever lies under the pointer of a hasty player.
    const auto question = [this, place](int) {
      const auto item = itemProfile(id);
      return T(LSTR("EATEXPLIST.GIVE__S_TO__S"), item ? LSTR(item->name) : "",
               unitName(heroes[place - 1]->tid));
    };
    askToPay({.question = lifetime.guard(question),
              .asksOnlyHaste = true,
              .pay = lifetime.guard([this, place](int) { doEat(place - 1, usualDuration); })});
  };
  list = DragList::create(info, container, 2);
  title = addText(nullptr, "", {}, {.size = 18, .color = gold, .anchor = middleAnchor});
  list->addItem(title, Point{potionListArea.x + potionListArea.width / 2,
                             potionListArea.y + potionListArea.height - headRoom / 2});
  followPlayer(container, [this] { followHeroes(); });
}

void EatExpList::countPotions() {
  const auto item = itemProfile(id);
  // amount still includes the open batch: 12 owned with 5 in the batch leaves " x7".
  const std::string left = " x" + formatNumWithComma(amount - useAmount);
  setString(title, T(LSTR("eatexplist.1.10.1.001"), item ? LSTR(item->name) : "") + left);
  shrinkNodeToWidth(title, potionListArea.width - 40);
}

// Who is here keeps his place, so that no tap meets another hero.
void EatExpList::followHeroes() {
  const size_t before = heroes.size();
  // New heroes are added at the end, whatever their place in the order, so the indexes held by
  // open and by a running hold stay valid.
  for (const HeroPtr& hero : orderHeroes(player)) {
    const bool isHere = std::ranges::any_of(heroes, [&](const auto& cell) { return cell->hero == hero; });
    if (isHere) continue;
    heroes.push_back(std::make_unique<Cell>(hero));
    createCell(heroes.size() - 1);
  }
  // Two heroes share a row and an odd one gets its own: 5 heroes need 3 rows, 300 + 40 + 25 = 365.
  if (heroes.size() != before)
    list->initListHeight(potionRowStep * ((heroes.size() + 1) / 2) + headRoom + potionBottomRoom,
                         before == 0);
  // While a batch is under way, the count and the bars stay as this window has left them.
  if (eatLocked) return;
  amount = player.getEquipAmount(id);
  countPotions();
  // Only the older cells; createCell has just drawn the new ones.
  for (size_t i = 0; i < before; ++i) {
    Cell& cell = *heroes[i];
    const Hero::LevelExp now{cell.hero->level(), cell.hero->exp()};
    cell.refreshName();
    // The potions of the open batch count here already.
    const bool isFed = useAmount > 0 && open == static_cast<int>(i);
    // showState breaks off running movements, so it is called only when the record differs from
    // what the cell already leads to.
    if (!isFed && now != cell.shown) showState(cell, now);
  }
}

EatExpList::Cell::Cell(const HeroPtr& hero) : BaseHeroCell(hero->tid()), hero(hero) {
  head->setLevelVisible(false);
}

void EatExpList::createCell(size_t index) {
  Cell& cell = *heroes[index];
  cell.node->setName("eat" + std::to_string(cell.tid));
  cell.level = addText(cell.node, "", {barLeft, 44}, {.z = 1});

  auto groove = createScale9Sprite(art + "herodetail-xp-bg.png", Rect{10, 5, 280, 6});
  groove->setContentSize({potionBarWidth + 4, 18});
  groove->setAnchor(0, 0.5);
  groove->setPosition(barLeft - 2, potionBarY);
  cell.node->addChild(groove, 1);
  auto bar = createScale9Sprite(art + "herodetail-xp.png", Rect{6, 6, 228, 16});
  bar->setContentSize({potionBarWidth, 14});
  // Anchored at its left edge, so that scaling the width fills the bar to the right.
  bar->setAnchor(0, 0.5);
  bar->setPosition(barLeft, potionBarY);
  cell.node->addChild(bar, 2);
  cell.bar = bar;

  showState(cell, {cell.hero->level(), cell.hero->exp()});
  // Even indexes stand on the left, odd ones on the right. Index 3 lies in the second row, at 118
  // + 423 = 541 and 44 + 340 - 40 - 150 = 194.
  list->addItem(cell.node, Point{potionListArea.x + potionListArea.width * (index % 2 == 0 ? 0.25 : 0.75),
                                 potionListArea.y + potionListArea.height - headRoom -
                                     potionRowStep * (index / 2 + 0.5)});
}

int EatExpList::cellAt(Point point) const {
  for (size_t i = 0; i < heroes.size(); ++i) {
    if (containsPoint(heroes[i]->node, point)) return static_cast<int>(i) + 1;
  }
  return 0;
}

// --- feeding ---

void EatExpList::startHold(size_t index) {
  // Starts at 10 potions a second and speeds up ever faster the longer the press lasts. Returning
  // true ends the updates.
  updateUntil("keepeat", [this, index, time = 0.0, rate = 10.0, growth = 15.0, due = 0.0](double dt) mutable {
    time += dt;
    // A drag ends the hold only within the first half second, before any potion is fed;
    // stopsEating ends it at any time.
    if ((time <= holdDelay && list->dragMode()) || stopsEating) return true;
    if (time <= holdDelay) return false;
    growth += 2 * dt;
    rate += growth * dt;
    // due carries the part of a potion that a frame leaves over. At 30 a second, a frame of 0.05
    // adds 1.5: one potion is fed and 0.5 is kept.
    for (due += rate * dt; due > 1; --due) {
      keptEating = true;
      // The movement lasts as long as the gap between two potions, so the bar keeps up with the
      // feeding.
      doEat(index, 1 / rate);
    }
    return false;
  });
}

void EatExpList::doEat(size_t index, double duration) {
  if (eatLocked) return;
  Cell& cell = *heroes[index];
  if (cell.isExpMax) return showToast(T(LSTR("EATEXPLIST.HERO_EXPERIENCE_FULL")));
  // A message names one hero, so the batch of the former one goes out first. The potion that
  // caused this still counts for the new hero, although eatLocked is now set.
  if (open >= 0 && open != static_cast<int>(index)) doSendConsume();
  open = static_cast<int>(index);
  // The whole batch is packed into one item word, so it ends at the amount owned or at
  // mostInBatch, whichever is less. With none owned it ends before the first.
  if (useAmount >= std::min(amount, mostInBatch)) {
    stopHold();
    auto item = itemProfile(id);
    return showToast(T(LSTR("EATEXPLIST.ALL_COMSUMED"), item ? LSTR(item->name) : ""));
  }
  // Raised before the calls below, because both the count and the new level are worked out from
  // useAmount.
  ++useAmount;
  hasFed = true;
  countPotions();
  refreshExp(cell, duration);
  showEatAmount(cell);
}

bool EatExpList::isFull(const Hero::LevelExp& state) const {
  const int limit = playerlimit::heroLevelLimit(player);
  // At the limit a hero can still eat until the experience of that level is full.
  return state.level > limit || (state.level == limit && state.exp >= needOf(state.level));
}

// Where the potions of the open batch lead, from where the server's last answer left the hero.
void EatExpList::refreshExp(Cell& cell, double duration) {
  const Hero::LevelExp before = cell.shown;
  const int limit = playerlimit::heroLevelLimit(player);
  // Worked out from the hero's record with the whole batch, not from the last shown state: the
  // third potion of 60 adds 180 to the record.
  cell.shown = cell.hero->getLevelExp(player, exp * useAmount);
  // Reaching the level limit ends a hold, so filling the last level takes a new press. A hero
  // already at the limit is not stopped here.
  if (useAmount > 1 && before.level < limit && cell.shown.level >= limit) stopsEating = true;
  cell.isExpMax = isFull(cell.shown);

  cell.effects.push_back(playOnHead(cell, "eff_UI_eatexp"));
  // Quick feeding would pile up effects, so the oldest goes once there are more than four. It may
  // have ended by itself, hence the lock.
  if (cell.effects.size() > mostEffects) {
    if (auto oldest = cell.effects.front().lock()) oldest->removeFromParent();
    cell.effects.pop_front();
  }
  cell.growths.push_back({fillOf(before), fillOf(cell.shown), before.level, cell.shown.level - before.level,
                          duration, cell.isExpMax});
  // The front of the queue is the movement now running. Only the first entry is started here;
  // playNext starts the others.
  if (cell.growths.size() == 1) playNext(cell);
}

NodePtr EatExpList::playOnHead(const Cell& cell, const char* name) {
  auto effect = createFcaNode(name);
  effect->setPosition(Cell::headPlace);
  cell.node->addChild(effect, 5);
  addFcaOnce(effect);
  return effect;
}

void EatExpList::playNext(Cell& cell) {
  const Growth growth = cell.growths.front();
  // The time is shared among the bars passed. With 0.5 seconds and 2 levels a full bar takes 1/6
  // second, and the first, starting at 0.4, takes 0.1.
  const double share = growth.duration / (growth.levels + 1);
  std::vector<ActionPtr> steps;
  for (int level = 1; level <= growth.levels; ++level) {
    const double from = level == 1 ? growth.from : 0;
    steps.push_back(fill(from, 1, (1 - from) * share));
    steps.push_back(engine::call([this, &cell, reached = growth.levelBefore + level] {
      setString(cell.level, T(LSTR("SHORT.LEVEL_NUMBER"), reached));
      report("eatexplist", "levelupAnim");
      playOnHead(cell, "eff_UI_levelup");
    }));
  }
  // After a level gained the bar starts empty again.
  const double from = growth.levels > 0 ? 0 : growth.from;
  steps.push_back(fill(from, growth.to, std::max(growth.to - from, 0.0) * share));
  steps.push_back(engine::call([this, &cell, full = growth.full] {
    // Removed only when its movement has ended, so that refreshExp can tell from the queue whether
    // one is running.
    cell.growths.pop_front();
    if (!cell.growths.empty()) {
      playNext(cell);
    } else if (full) {
      // The sign waits for the last movement, or it would cover a bar that is still filling.
      setExpMax(cell);
    }
  }));
  cell.bar->run(engine::sequence(std::move(steps)));
}

// Without any movement, as the hero stands in the record.
void EatExpList::showState(Cell& cell, const Hero::LevelExp& state) {
  cell.shown = state;
  cell.growths.clear();
  // Must go with the clearing above: the last step of a movement takes the front off the queue,
  // which is now empty.
  cell.bar->stopAllActions();
  cell.bar->setScale(fillOf(state), 1);
  setString(cell.level, T(LSTR("SHORT.LEVEL_NUMBER"), state.level));
  if (cell.fullSign) cell.fullSign->removeFromParent();
  // Set to null because setExpMax does nothing while a sign is there.
  cell.fullSign = nullptr;
  cell.isExpMax = isFull(state);
  if (cell.isExpMax) setExpMax(cell);
}

void EatExpList::setExpMax(Cell& cell) {
  if (cell.fullSign) return;
  cell.bar->setScale(1, 1);
  auto shade = createScale9Sprite(art + "tip_detail_bg.png", Rect{10, 10, 40, 40});
  shade->setContentSize({Cell::size.width - 4, Cell::size.height - 4});
  shade->setPosition(Cell::size.width / 2, Cell::size.height / 2);
  // On the bar, so that the level stays in sight.
  auto full = addText(shade, T(LSTR("EATEXPLIST.EXPERIENCE_FULL")),
                      {barLeft + potionBarWidth / 2 - 2, potionBarY - 2},
                      {.size = 17, .color = gold, .anchor = middleAnchor});
  setLabelStroke(full, {0, 0, 0}, 1);
  shrinkNodeToWidth(full, potionBarWidth);
  cell.node->addChild(shade, 6);
  cell.fullSign = shade;
}

void EatExpList::showEatAmount(Cell& cell) {
  // The former number goes at once, so fast feeding does not lay one over another.
  if (cell.count) cell.count->removeFromParent();
  cell.count = nullptr;
  if (cell.isExpMax) return;
  // eaten runs on through several batches, unlike useAmount, which starts again with each.
  cell.count = getNumberNode("x" + std::to_string(++cell.eaten), {.folder = "light_orange"});
  cell.count->setPosition(238, 46);
  cell.node->addChild(cell.count, 4);
  cell.count->run(engine::sequence({engine::delay(0.3), engine::fadeOut(0.2), engine::removeSelf()}));
}

// --- the server ---

void EatExpList::doSendConsume() {
  if (open < 0 || useAmount == 0) return;
  // Emptied before sending, so a second call finds nothing to send.
  const int count = std::exchange(useAmount, 0);
  const size_t index = static_cast<size_t>(open);
  // The number shown does not jump: 12 owned less 5 in the batch was 7, and now it is 7 less 0.
  amount -= count;
  eatLocked = true;
  Message message = upmsg("consume_item");
  message["_hero_id"] = heroes[index]->hero->tid();
  message["_item_id"] = packItem(id, count);
  // The lock is lifted however the request ends, as the result is not looked at here.
  send(std::move(message), "consume_item",
       {.data = EatExp{id, count}, .ended = lifetime.guard([this](bool) { eatLocked = false; })});
}

}  // namespace qv::ui
