/*
 * Runs a sliding tile game in which the board holds the truth and the icons follow it. Arrows and
 * drags only put directions into waiting; the update handler takes one when no tile is sliding.
 * doMove changes the board at once and starts the slides, and reduceAction, called at the end of
 * each, waits for the last one before it redraws merged tiles and throws a new one. Winning is
 * noticed in doMove, losing after a throw, and both go through openEnd.
 */
#include "screens/tools/banana.h"

#include <algorithm>

#include "tables/units.h"
#include "ui/layout/readnode.h"
#include "ui/ontop.h"
#include "view/sound.h"

namespace qv::fruit {

namespace {

constexpr double backgroundWidth = 80, iconLength = 70;
constexpr double growTime = 0.2, fruitSlideTime = 0.08;
constexpr Point heroPlace{150, 40};  // with room to fall
constexpr Rect heroArea{60, 40, 235, 260};
// Over the board, over the layer that ends a game.
constexpr double heroZ = 5, endZ = 50, heroEndZ = 60;
constexpr int loudestFrom = 10;  // tiles that the hero greets with his voice

// Cells count from 1, and y grows downwards on the board but upwards on the screen. Cell {2, 3}
// lies at 75 + 100 = 175 and 372 - 200 = 172.
Point getCellPosition(Cell cell) {
  return ui::BZccp(75 + 100 * (cell.x - 1), 372 - 100 * (cell.y - 1));
}

// The step of the rank that a tile stands for. The highest tile needs none.
std::string suffixOf(int number) {
  const auto star = Hero::getHeroStarByRank(number);
  return number < highestTile && star && star->step > 0 ? "+" + std::to_string(star->step) : "";
}

// Somebody whom the player has.
int getHeroId() {
  std::vector<int> owned;
  for (const auto& [tid, hero] : player.heroes) owned.push_back(tid);
  // A player without heroes still gets a figure, that of id 1.
  if (owned.empty()) return 1;
  return owned[generalRandom().between(0, static_cast<int>(owned.size()) - 1)];
}

TileBoard newBoard() {
  TileBoard board;
  for (int tile = 0; tile < 2; ++tile) board.throwCell(generalRandom());
  return board;
}

}  // namespace

Banana::Banana() : Banana(newBoard()) {}

Banana::Banana(const TileBoard& board) : BaseScene("banana"), board(board), hid(getHeroId()) {
  // The nodes must be read first, since the steps below look up matrix_bg and the buttons in ui.
  ui::editorui(ui::nodeList("banana", "banana"), ui, mainLayer);
  createMatrixBackground();
  registerTouchHandler();
  createHero();
  registerUpdateHandler("updateAction", [this](double) {
    if (sliding > 0 || waiting.empty()) return;
    const Direction next = waiting.front();
    // The direction leaves the queue before the move, because a winning move clears the queue from
    // within doMove.
    waiting.pop_front();
    doMove(next);
  });
}

void Banana::createMatrixBackground() {
  for (int y = 1; y <= boardSide; ++y) {
    for (int x = 1; x <= boardSide; ++x) {
      auto background = addPicture(ui["matrix_bg"], "UI/alpha/HVGA/dailylogin/dailylogin_matrix.png",
                                   getCellPosition({x, y}));
      background->setScale(backgroundWidth / background->contentSize().width);
      if (board.number({x, y}) > 0) createCellIcon({x, y});
    }
  }
}

// --- what the player does ---

void Banana::registerTouchHandler() {
  leaveBy("back_button", [this] { leaveScene(*this); });
  registerArrow("up", Direction::up);
  registerArrow("down", Direction::down);
  registerArrow("left", Direction::left);
  registerArrow("right", Direction::right);
  btRegisterHandler({.key = "drag_handler", .priority = 10}, [this](const ui::Touch& touch, bool pressed) {
    if (touch.wheel) return false;
    if (touch.phase == ui::TouchPhase::Began) dragStart = touch.point;
    if (touch.phase == ui::TouchPhase::Ended && pressed) doDragTouch(touch);
    return true;
  });
  btRegisterRectClick({.key = "hero_button"},
                      {.rect = heroArea, .parent = mainLayer, .clickHandler = [this](Point) {
                         if (hero) hero->change();
                       }});
}

void Banana::registerArrow(const std::string& name, Direction direction) {
  // The weak pointer lets the handlers hold on to the arrow without keeping its node alive.
  const auto scale = [arrow = std::weak_ptr<Node>(ui[name + "_button"])](double size) {
    if (auto shown = arrow.lock()) shown->setScale(size);
  };
  // A hasty finger counts every time.
  onTap(name + "_button", [this, direction] { waiting.push_back(direction); },
        {.button = ui[name],
         .clickInterval = std::nullopt,
         .pressHandler = [scale] { scale(0.95); },
         .cancelPressHandler = [scale] { scale(1); }});
}

void Banana::doDragTouch(const ui::Touch& touch) {
  const Point way = touch.point - dragStart;
  // A drag that yields no direction is dropped without a move.
  if (const auto direction = directionOfDrag(way.x, way.y)) waiting.push_back(*direction);
}

// --- the hero ---

void Banana::createHero() {
  hero = std::make_unique<ui::HeroFigure>(hid);
  // Without a puppet the figure object still exists, so later calls of hero->change need no test
  // for null.
  if (!hero->puppet) return;
  hero->puppet->setPosition(heroPlace);
  mainLayer->addChild(hero->puppet, heroZ);
  addFca(hero->puppet);
}

void Banana::playHeroCheer(bool withVoice) {
  hero->change("Cheer");
  const auto profile = unitProfile(hid);
  if (withVoice && profile && !profile->voiceUpgrade.empty()) playEffect(profile->voiceUpgrade);
}

// --- the tiles ---

void Banana::throwCell() {
  const auto cell = board.throwCell(generalRandom());
  // No cell comes back when the board has no room for a tile, and then nothing is drawn.
  if (!cell) return;
  createCellIcon(*cell);
  const auto& icon = iconAt(*cell);
  // createIcon has already scaled the icon to its length, so that scale is kept as the goal before
  // the icon is set to zero and grows.
  const double size = icon->scale();
  icon->setScale(0);
  icon->run(engine::easeBackOut(engine::scaleTo(growTime, size)));
  // A loss is looked for here because the new tile may have taken the last gap.
  if (board.checkGameOver()) doGameOver();
}

// Any icon already at the cell is removed first, so this also serves to redraw a tile whose number
// has changed.
void Banana::createCellIcon(Cell cell) {
  if (iconAt(cell)) iconAt(cell)->removeFromParent();
  const int number = board.number(cell);
  const auto [red, green, blue] = Hero::getHeroNameColorByRank(number);
  auto icon = readhero::createIcon({.id = hid,
                                    .rank = number,
                                    .length = iconLength,
                                    .text = suffixOf(number),
                                    .textColor = Color3{uint8_t(red), uint8_t(green), uint8_t(blue)}});
  icon->setPosition(getCellPosition(cell));
  ui["matrix_bg"]->addChild(icon);
  iconAt(cell) = icon;
}

// A direction in which nothing can slide gives an empty list. sliding then stays 0, reduceAction
// never runs and no new tile is thrown.
void Banana::doMove(Direction direction) {
  int highest = 0;
  for (const TileBoard::Slide& slide : board.doMove(direction)) {
    // Taking the icon out leaves its old cell empty. The order of the slides matters: if an icon
    // were put into a cell before the one there had left, the latter would be lost from the grid.
    const auto icon = std::exchange(iconAt(slide.from), nullptr);
    // Who merges goes when he has arrived, and the one who waits there changes with the last slide.
    if (!slide.merged) iconAt(slide.to) = icon;
    highest = std::max(highest, slide.merged);
    // Each slide adds one here and takes one away in reduceAction; a slide that did not report its
    // end would block all later moves.
    ++sliding;
    icon->setZ(5);
    icon->run(engine::sequence(
        {engine::moveTo(fruitSlideTime, getCellPosition(slide.to)),
         engine::call(lifetime.guard([this, gone = std::weak_ptr(icon), merges = slide.merged > 0] {
           // The action belongs to the icon, so a strong pointer in its callback would make the
           // icon hold itself.
           if (auto merged = gone.lock(); merged && merges) merged->removeFromParent();
           reduceAction();
         }))}));
  }
  if (highest == highestTile) {
    doGameWin();
  } else if (highest > 0) {
    playHeroCheer(highest >= loudestFrom);
  }
}

void Banana::reduceAction() {
  // With three slides the first two calls bring the count to 2 and 1 and return; only the third
  // goes on.
  if (--sliding > 0) return;
  for (int y = 1; y <= boardSide; ++y) {
    for (int x = 1; x <= boardSide; ++x) {
      const auto& icon = iconAt({x, y});
      // Only a tile that was merged into differs from its icon by now, so the others keep theirs.
      if (icon && icon->info.rank != board.number({x, y})) createCellIcon({x, y});
    }
  }
  // This also runs after a winning move. Should the board then count as lost, openEnd finds ended
  // set and opens no second window.
  throwCell();
}

// --- the end ---

void Banana::doGameWin() {
  const auto window = openEnd("bananawin");
  if (!window) return;
  window->onTap("replay", [] { replaceScene(std::make_shared<Banana>()); });
  window->leaveBy("back", [this, end = window.get()] {
    // The player goes back to look at the finished board, so everything that could ask for another
    // move is taken away.
    for (const char* key : {"up_button", "down_button", "left_button", "right_button", "drag_handler"})
      btRemoveMainTouchHandler(key);
    end->destroy();
  });
  playHeroCheer(true);
}

void Banana::doGameOver() {
  const auto window = openEnd("bananalose");
  if (!window) return;
  window->leaveBy("exit", [this] { leaveScene(*this); });
  window->onTap("ok", [] { replaceScene(std::make_shared<Banana>()); });
  hero->change("Death");
}

std::shared_ptr<ui::PopWindow> Banana::openEnd(const std::string& layout) {
  // A game ends once, and what the player asked for before does not touch its board any more.
  if (std::exchange(ended, true)) return nullptr;
  waiting.clear();
  auto window = ui::makeWindow<ui::PopWindow>(layout);
  ui::editorui(ui::nodeList("banana", layout), window->ui, window->container);
  // The hero is lifted from 5 to 60, above the end layer at 50, so that his cheer or fall stays
  // visible.
  if (hero->puppet) hero->puppet->setZ(heroEndZ);
  openOnTop(window, endZ, mainLayer);
  window->show();
  return window;
}

}  // namespace qv::fruit
