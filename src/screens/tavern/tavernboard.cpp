/*
 * Builds the board of one box from node lists, then keeps its prices, waits and buttons in step
 * with the player's state. The constructor reads the node lists into ui before it calls dress and
 * addCost, because both look their nodes up there by name. Two pages hang one window height apart
 * in a scrolling node behind a clip, and showBuyPage slides between them. refresh compares a short
 * summary of the state with the last one shown, so it can be called over and over at little cost.
 * The magic box follows the same path with one button, one count line and rows of heroes.
 */
#include "screens/tavern/tavernboard.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "core/writing.h"
#include "player/tavern.h"
#include "screens/announce/announcewindow.h"
#include "tables/parameter.h"
#include "ui/layout/readnode.h"
#include "ui/widget/heroicon.h"
#include "view/geometry.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Size windowSize{206, 320};
constexpr Point windowPlace{9, 25};
constexpr double pageTime = 0.2;
constexpr double priceSize = 18, iconHeight = 26;
constexpr double countMargin = 14, clockGap = 8, clockWidth = 72, coinGap = 8;

// A null light means that the box has no rotating light; dress then hides that node. The first ad
// is for a player whose first draw from this box is still to come.
struct BoardLook {
  const char *background, *light, *title, *chest, *firstAd, *commonAd, *prompt;
};
const BoardLook& lookOf(const std::string& box) {
  static const std::map<std::string, BoardLook> looks = {
      {"bronze",
       {"tavern_bg_1.png", nullptr, "tavern_title_1.png", "tavern_bg_chest_1.png", "tavern_ad_1.png",
        "tavern_ad_4.png", "TAVERNRES.ONE_BLUE_ITEM_IS_DOOMED_TO_BE_GOT_IF_YOU_DRAW_10TIMES_AT_ONE_TIME"}},
      {"gold",
       {"tavern_bg_3.png", "tavern_light_rotate_3.png", "tavern_title_3.png", "tavern_bg_chest_3.png",
        "tavern_ad_3.png", "tavern_ad_6.png",
        "TAVERNRES.HERO_IS_DOOMED_TO_BE_GOT_IF_YOU_DRAW_10TIMES_AT_ONE_TIME"}},
      {"magic",
       {"tavern_bg_2.png", "tavern_light_rotate_2.png", "tavern_title_4.png", "tavern_bg_chest_4.png",
        "tavern_ad_13.png", "tavern_ad_13.png", "TAVERNRES.CAN_GET_MULTIPLE_SOUL_STONES"}}};
  // A box name outside this table makes at throw std::out_of_range, so a new box needs an entry
  // here before a board can be made for it.
  return looks.at(box);
}

std::string freeText() {
  return T(LSTR("GUILDCONFIG.FREE"));
}

NodePtr addCoin(const NodePtr& parent, bool gold, Point position) {
  auto coin = addPicture(parent, art + (gold ? "task_gold_icon_2.png" : "task_rmb_icon_2.png"), position, 1);
  scaleNodeByHeight(coin, iconHeight);
  return coin;
}

}  // namespace

TavernBoard::TavernBoard(const std::string& box, const NodePtr& parent) : box(box), container(make<Node>()) {
  parent->addChild(container);
  NodeReader(container, &ui).addNode(nodeList("tavern", "board"));
  auto clip = make<engine::ClipLayer>();
  clip->setClipRect({0, 0, windowSize.width, windowSize.height});
  clip->setPosition(windowPlace);
  container->addChild(clip, 1);
  window = clip;
  scrollBoard = make<Node>();
  window->addChild(scrollBoard);
  top = make<Node>();
  buy = make<Node>();
  // The lower page starts 320 below the upper one, just outside the clip. Raising scrollBoard by
  // 320 brings it into the window and pushes the upper page out.
  buy->setPosition(0, -windowSize.height);
  scrollBoard->addChild(top);
  scrollBoard->addChild(buy);
  NodeReader upper(top, &ui), lower(buy, &ui);
  upper.addNode(nodeList("tavern", "top"));
  lower.addNode(nodeList("tavern", "buy"));
  if (isMagic()) upper.addNode(nodeList("tavern", "magic_top"));
  lower.addNode(nodeList("tavern", isMagic() ? "magic_buy" : "single_buy"));
  dress();
  addCost();
}

// Gives it the looks and the words of its box.
void TavernBoard::dress() {
  const BoardLook& look = lookOf(box);
  const auto paint = [this](const char* name, const char* picture) {
    initSpriteWithFrame(ui.get<Sprite>(name), art + picture);
  };
  paint("board_bg", look.background);
  paint("board_title", look.title);
  paint("box", look.chest);
  refreshFirstDrawAd();
  ui["light"]->setVisible(look.light != nullptr);
  if (look.light) {
    paint("light", look.light);
    turnForever(ui["light"]);
  }
  const auto prompt = ui.get<Label>("ten_prompt");
  prompt->setRoom({0, isMagic() ? 30.0 : 58.0});
  setString(prompt, T(LSTR(look.prompt)));
  const auto caption = [this](const char* name, int draws) {
    setString(ui.get<Label>(name), T(LSTR("TAVERN.BUY__D"), draws));
  };
  // The magic box draws through the node called ten_buy too, but its caption says 1.
  caption("ten_buy_label", isMagic() ? 1 : 10);
  // The arrow invites to go back up.
  ui["arrow"]->run(
      engine::repeatForever(engine::sequence({engine::easeSineInOut(engine::moveBy(1, {0, -5})),
                                              engine::easeSineInOut(engine::moveBy(1, {0, 5}))})));
  if (!isMagic()) return;
  // The heroes stand below, so everything else moves up.
  for (const char* name : {"light", "box"}) {
    // Both take the place of box_bg, so they follow the layout if that node is moved there.
    ui[name]->setPosition(ui["box_bg"]->position());
    ui[name]->setScale(0.8);
  }
}

void TavernBoard::refreshFirstDrawAd() {
  const BoardLook& look = lookOf(box);
  initSpriteWithFrame(ui.get<Sprite>("ad"),
                      art + (isFirstTavern(player, box, false) ? look.firstAd : look.commonAd));
}

// --- prices and waits ---

TavernBoard::CountLine TavernBoard::addCountLine(const NodePtr& page, double y) const {
  // The words are centred at once. Suffix and clock get x = 0 only for the moment, since show
  // places them whenever it sets their text.
  CountLine line{addText(page, "", {windowSize.width / 2, y}, {.size = priceSize, .anchor = middleAnchor}),
                 addText(page, "", {0, y}, {.size = priceSize}),
                 addText(page, "", {0, y}, {.size = priceSize})};
  shrinkNodeToWidth(line.words, windowSize.width - 2 * countMargin);
  return line;
}

void TavernBoard::CountLine::show(bool counting, const std::string& text) const {
  // The magic box never fills oneCountLine, so its labels are null. This return lets refresh call
  // both lines without asking which box it is.
  if (!words) return;
  setString(words, counting ? "" : text);
  setString(suffix, counting ? T(LSTR("TAVERN.WILL_BE_FREE")) : "");
  setString(clock, counting ? text : "");
  // Both are of one size, whatever the clock shows.
  const double width = suffix->contentSize().width + clockGap + clockWidth;
  // The window leaves 206 - 28 = 178 for the line. A suffix 120 wide needs 120 + 8 + 72 = 200, so
  // both labels shrink to 0.89 and start at 14. The clock counts with a fixed width of 72, so the
  // line does not jump as its digits change.
  const double scale = std::min(1.0, (windowSize.width - 2 * countMargin) / width);
  for (const auto& part : {suffix, clock}) part->setScale(scale);
  suffix->setPosition((windowSize.width - width * scale) / 2, suffix->position().y);
  right2(clock, suffix, clockGap * scale);
}

// A coin and a number in the frame above a button.
std::shared_ptr<Label> TavernBoard::addPrice(const char* frame, bool ten) {
  const TavernCost price = getTavernCost(box, ten);
  const auto place = ui[frame];
  const Size size = place->contentSize();
  addCoin(place, price.gold, {20, size.height / 2});
  auto number = addText(place, formatNumWithComma(price.number), {size.width / 2 + 14, size.height / 2},
                        {.size = priceSize, .anchor = middleAnchor, .z = 1});
  // The 44 keeps the number clear of the coin at the left and of the edge of the frame.
  shrinkNodeToWidth(number, size.width - 44);
  return number;
}

void TavernBoard::addCost() {
  const auto tenPrice = addPrice("ten_bg", true);
  // refresh rewrites this label when a draw becomes free or stops being so. It must belong to the
  // button of the next single draw, which for the magic box is the one in ten_bg.
  nextPrice = isMagic() ? tenPrice : addPrice("one_bg", false);
  const auto plate = ui["cost_bg"];
  const Size size = plate->contentSize();
  // The price of the magic box is asked for with the flag for ten, as its only button does; the
  // other boxes show the price of one draw here.
  costIcon = addCoin(plate, getTavernCost(box, isMagic()).gold, {});
  cost = addText(plate, formatNumWithComma(getTavernCost(box, isMagic()).number), {},
                 {.size = priceSize, .z = 1});
  // Coin and number are centred as a pair: what the plate has left over is split in half. With a
  // plate of 150, a coin of 26 and a number of 46, the rest is 70, so the coin starts at 35.
  const double room = size.width - sumNodeSize({costIcon, cost}).width - coinGap;
  right2Point(costIcon, {room / 2, size.height / 2}, 0);
  right2(cost, costIcon, coinGap);
  costLabel = addText(plate, freeText(), {size.width / 2, size.height / 2},
                      {.size = priceSize, .color = {120, 255, 110}, .anchor = middleAnchor, .z = 1});
  shrinkNodeToWidth(costLabel, size.width - 20);
  // All three stay hidden until the first refresh. That one always gets through, because shown is
  // empty while the summary ends in a plus or a minus.
  for (const NodePtr& part : {costIcon, NodePtr(cost), NodePtr(costLabel)}) part->setVisible(false);
  countLine = addCountLine(top, 114);
  if (!isMagic()) oneCountLine = addCountLine(buy, 274);
}

void TavernBoard::refresh() {
  const std::int64_t wait = tavernCooldown(player, box);
  const bool counting = wait > 0, free = isTavernFree(player, box);
  std::string text;
  if (counting) {
    text = gethmsNString(wait);
  } else if (box == "bronze") {
    // Only the bronze box tells how many free draws are left. The others have an empty text once
    // their wait is over.
    const int left = getTavernLeftTimes(player, box);
    text = left > 0 ? T(LSTR("TAVERN.FREE_TIMES__D_D"), left, parameter::tavern_bronze_chance)
                    : T(LSTR("TAVERN.FREE_TIMES_RUNS_OUT_FOR_TODAY"));
  }
  // The sign makes a change of the free state count even when the text stays the same, as with the
  // empty text of the gold box.
  const std::string now = text + (free ? "+" : "-");
  if (now == shown) return;
  shown = now;
  countLine.show(counting, text);
  oneCountLine.show(counting, text);
  costLabel->setVisible(free);
  costIcon->setVisible(!free);
  cost->setVisible(!free);
  // The label cost keeps the number it was made with, even while hidden, so the price can be
  // restored from it after a free draw.
  setString(nextPrice, free ? freeText() : cost->text());
  if (isMagic()) return;
  setString(ui.get<Label>("one_buy_label"), free ? T(LSTR("TAVERN.OPEN")) : T(LSTR("TAVERN.BUY__D"), 1));
}

// --- pages and buttons ---

bool TavernBoard::contains(Point point) const {
  return checkVisible(window) && isPointInRect({0, 0, windowSize.width, windowSize.height}, point, window);
}

void TavernBoard::showBuyPage(bool buying) {
  // A slide still under way is stopped first, or two moves would pull at the same node. Both
  // targets are absolute, so the page arrives correctly from wherever it was halted.
  scrollBoard->stopAllActions();
  scrollBoard->run(buying ? engine::easeSineIn(engine::moveTo(pageTime, {0, windowSize.height}))
                          : engine::easeSineOut(engine::moveTo(pageTime, {0, 0})));
}

// Handlers are copied into the closures, but the closures also hold this, so the board must
// outlive their registration on the surface. Calling it again with another surface registers the
// same keys there.
void TavernBoard::listen(Surface& touches, const Handlers& handlers) {
  const auto addButton = [&](const std::string& name, std::function<void()> action) {
    // Each board has one of that name.
    const std::string key = box + "_" + name;
    ui[name]->setName(key);
    touches.onTap(key, std::move(action),
                  {.button = ui[name],
                   .press = ui[name + "_press"],
                   .extraCheckHandler = [this, name, allows = handlers.allows](Point point) {
                     // The clip only hides what lies outside the window. Without this test, a
                     // button of the page that is scrolled away would still react.
                     return contains(point) && allows(name);
                   }});
  };
  addButton("check", handlers.view);
  addButton("ten_buy", [draw = handlers.draw] { draw(true); });
  if (!isMagic()) addButton("one_buy", [draw = handlers.draw] { draw(false); });

  // It is small, so a larger square around it counts.
  static constexpr Rect arrowArea{-20, -15, 60, 60};
  touches.btRegisterClick({.key = box + "_arrow"},
                          {.clickHandler = [this](Point) { showBuyPage(false); },
                           .checkClickHandler =
                               [this, allows = handlers.allows](Point point) {
                                 return contains(point) && allows("arrow") &&
                                        isPointInRect(arrowArea, point, ui["arrow"]);
                               },
                           .pressHandler = [this](Point) { ui["arrow"]->setScale(0.95); },
                           .cancelPressHandler = [this](Point) { ui["arrow"]->setScale(1); }});
}

// --- the heroes of the magic box ---

void TavernBoard::showHeroes(const std::vector<int>& today, int week) {
  // The old icons leave the scene before their list is emptied; otherwise a second answer would
  // stack new icons on top of them.
  for (const Icon& icon : icons) icon.node->removeFromParent();
  icons.clear();
  // The same heroes appear on two pairs of frames, so heroIcons holds each of them twice.
  addHeroRow("drop_bg_left", today, 25);
  addHeroRow("drop_bg_right", {week}, 25);
  addHeroRow("drop_bg_day", today, 28);
  addHeroRow("drop_bg_month", {week}, 28);
}

void TavernBoard::addHeroRow(const char* frame, const std::vector<int>& heroes, double y) {
  constexpr double length = 38, step = 41;
  const auto place = ui[frame];
  // The row is centred on the frame. With three heroes on a frame 100 wide, the first stands at 50
  // - 41 = 9, the others at 50 and 91. The size is cast before 1 is taken away, since an unsigned
  // zero would wrap around.
  double x = place->contentSize().width / 2 - step * (static_cast<double>(heroes.size()) - 1) / 2;
  for (int hero : heroes) {
    auto icon = readhero::createIcon({.id = hero, .length = length});
    icon->setPosition(x, y);
    place->addChild(icon, 1);
    icons.push_back({icon, hero});
    x += step;
  }
}

}  // namespace qv::ui
