/*
 * Draws the shortcut board with its switch and five buttons, slides it open and shut, and points
 * lessons at it. `toggle` flips `isShortcutOpen` first and then starts a motion. On each frame
 * `moveBoard` asks `BoardMotion` for the height and the buttons passed, which `sendOut` or
 * `takeIn` set flying, until `stopMotion` settles everything for the state already stored. Taps
 * arrive through two surfaces, the frame and `scTouchNode`, the latter fed by the shade. After
 * each toggle the lessons are chosen anew, as their steps differ between an open and a closed
 * board.
 */
#include "screens/frame/shortcutboard.h"

#include <algorithm>

#include "engine/director.h"
#include "player/dailyjobs.h"
#include "player/playerlimit.h"
#include "player/readhero.h"
#include "player/tasks.h"
#include "screens/frame/framework.h"
#include "screens/frame/uires.h"
#include "ui/guide.h"
#include "ui/openscreen.h"
#include "ui/report.h"
#include "view/look.h"

namespace qv::ui {

using namespace uires;

namespace {

// The buttons take the levels below it, slot 1 at -17 down to slot 5 at -21.
constexpr int switchPriority = -16;
constexpr int shadePriority = -10;
constexpr double flightTime = 0.2;
constexpr double buttonRadius = 50;  // in which lessons take the tap on a button

struct ButtonLook {
  const char* key;
  const char* normal;
  const char* press;
};
// The place in this array is the slot number less one, and `clickButton`, the positions and the
// lessons rely on that order. The key is also compared with the identity of the screen and gives
// the names of the button and its tag.
constexpr std::array<ButtonLook, 5> looks = {{
    {"heroPackage", "main_hero_button.png", "main_hero_button_shade.png"},
    {"package", "main_package_button.png", "main_package_button_shade.png"},
    {"fragment", "main_fragment_button.png", "main_fragment_button_shade.png"},
    {"task", "main_task_button.png", "main_task_button_shade.png"},
    {"todoList", "main_menu_todolist_1.png", "main_menu_todolist_2.png"},
}};

// Where buttons start when the board opens and where they vanish when it closes.
Point switchPosition() {
  return {shortcut_board_pos.x, shortcut_pos_y};
}
Point slotPosition(int slot) {
  // Slots count from 1 to 5, so slot 0 would read before the start of the array.
  return {shortcut_board_pos.x, shortcutBoardButtonPosY[slot - 1]};
}

bool canEquip() {
  return readhero::canHeroWearEquip(player, player.ownHeroes());
}

bool isAnyTaskCompleted() {
  const auto tasks = getTaskList(player);
  return std::any_of(tasks.begin(), tasks.end(),
                     [](const TaskStep& task) { return task.working && isTaskCompleted(player, task); });
}

// Whether something can be done behind a button.
bool needsMark(std::string_view key, const std::string& identity) {
  // The hero screen bears no mark for itself. Elsewhere one reason is enough, equipment to put on
  // or a hero to summon.
  if (key == "heroPackage") return identity != key && (canEquip() || readhero::canSummonHero(player));
  if (key == "task") return isAnyTaskCompleted();
  if (key == "todoList") return checkDailyjobCount(player);
  return false;
}

NodePtr addPicture(const NodePtr& parent, const std::string& name, Point position, double z) {
  auto sprite = createSprite(art + name);
  sprite->setPosition(position);
  parent->addChild(sprite, z);
  return sprite;
}

}  // namespace

ShortcutBoard::ShortcutBoard(Framework& frame) : frame(frame) {
  // The board comes first, because it sets `isShortcutOpen`, by which the buttons are placed.
  scCreateBoard();
  scCreateButtons();
}

void ShortcutBoard::scCreateBoard() {
  isShortcutOpen = frame.options.isHub && !frame.checkFirstInMain();
  auto board = createScale9Sprite(art + "main_shortcut_board.png", Rect{0, 25, 62, 26});
  // Held at its end with y 1, so a new height moves only the opposite edge, the one whose passing
  // releases the buttons.
  board->setAnchor(0.5, 1);
  board->setPosition(shortcut_board_pos);
  frame.shortcutLayer->addChild(board);
  sc_ui.set("shortcut_board", board);
  setBoardHeight(isShortcutOpen ? shortcut_board_height_max : shortcut_board_height_min);

  sc_ui.set("down", addPicture(frame.shortcutLayer, "main_down_button.png", switchPosition(), 10));
  sc_ui.set("up", addPicture(frame.shortcutLayer, "main_up_button.png", switchPosition(), 10));
  sc_ui["up"]->setVisible(isShortcutOpen);
  sc_ui.set("tag",
            addPicture(frame.shortcutLayer, "main_deal_tag.png", switchPosition() + Point{28, 22}, 10));
  sc_ui["tag"]->setVisible(false);
  registerSwitch(frame);
  registerSwitch(scTouchNode);
  // On the hub a tap beside the board does not close it, so the rest is left out there.
  if (frame.options.isHub) return;
  scTouchNode.btRegisterOutClick({.key = "out_board", .priority = switchPriority, .force = true},
                                 {.clickHandler =
                                      [this] {
                                        if (isShortcutOpen) toggle();
                                      },
                                  .rectArea = shortcut_board_rect,
                                  .parent = frame.shortcutLayer});
}

void ShortcutBoard::registerSwitch(Surface& touches) {
  // One surface opens it and the other closes it, so neither can count the pause alone.
  const auto click = [this] {
    // A tap that is dropped does not restart the pause: if the interval were 0.5, taps at 10.0,
    // 10.3 and 10.6 would let the first and the last through. `toggle` may still ignore one while
    // the board slides.
    const double now = engine::director().touches().time();
    if (now - switched < toggleInterval) return;
    switched = now;
    toggle();
  };
  // Also "up" shrinks, which lies over it while the board is open.
  touches.onTap({"shortcut_switch", switchPriority}, click,
                {.button = sc_ui["down"], .pressScale = 0.95, .moreButtons = {sc_ui["up"]}});
}

void ShortcutBoard::scCreateButtons() {
  for (int slot = 1; slot <= 5; ++slot) {
    const auto& [key, normal, press] = looks[slot - 1];
    NodePtr button =
        addPicture(frame.shortcutLayer, normal, isShortcutOpen ? slotPosition(slot) : switchPosition(), 10);
    button->setName(std::string(key) + "_button");
    // Lets the fades of the button reach its pressed picture and its tag, which are its children.
    button->setCascadeOpacity(true);
    buttons[slot - 1] = button;
    const Size size = button->contentSize();
    NodePtr pressed = addPicture(button, press, {size.width / 2, size.height / 2}, 0);
    // The button of the current screen keeps its pressed look and gets no tap, so a screen cannot
    // open itself from here.
    const bool isThisScreen = frame.identity == key;
    pressed->setVisible(isThisScreen);
    sc_ui.set(std::string(key) + "_tag",
              addPicture(button, "main_deal_tag.png", {size.width - 6, size.height - 6}, 1));
    if (isThisScreen) continue;
    // Both surfaces need the button: under a shade touches go to `scTouchNode`, and the hub, which
    // has no shade, uses the frame.
    for (Surface* touches : {static_cast<Surface*>(&frame), &scTouchNode}) {
      touches->onTap({key, switchPriority - slot}, [this, slot] { clickButton(slot); },
                     {.button = button, .press = pressed});
    }
  }
  if (isShortcutOpen) {
    scCreateShadeLayer();
  } else {
    hideButtons();
  }
  // A screen that was left while the board moved finds it as it was, with its buttons half on the way.
  frame.registerOnEnterHandler("onEnterShortcut", [this] {
    if (!isShortcutOpen) return hideButtons();
    for (int slot = 1; slot <= 5; ++slot) {
      // A flight or fade still running would overwrite the position and opacity set next.
      buttons[slot - 1]->stopAllActions();
      buttons[slot - 1]->setPosition(slotPosition(slot));
      buttons[slot - 1]->setOpacity(255);
    }
  });
  // Comes last, since it looks up the tag of each of the five buttons.
  scRefreshTags();
}

void ShortcutBoard::hideButtons() {
  for (const NodePtr& button : buttons) button->setOpacity(0);
}

void ShortcutBoard::setBoardHeight(double height) {
  sc_ui["shortcut_board"]->setContentSize({shortcut_board_width, height});
}

// While the board is closed, the one tag at the switch stands for all buttons. It depends on
// `isShortcutOpen`, so `toggle` calls this after the flip.
void ShortcutBoard::scRefreshTags() {
  bool any = false;
  for (const ButtonLook& look : looks) {
    const bool marked = needsMark(look.key, frame.identity);
    sc_ui[std::string(look.key) + "_tag"]->setVisible(marked);
    any = any || marked;
  }
  sc_ui["tag"]->setVisible(any && !isShortcutOpen);
}

// The hub stays in use under an open board.
void ShortcutBoard::scCreateShadeLayer() {
  // Takes an earlier shade away first, so that there is at most one.
  scDestroyShadeLayer();
  if (frame.options.isHub) return;
  scShadeLayer = make<engine::ColorLayer>(Color4{0, 0, 0, 150});
  scShadeLayer->setTouchHandler(scTouchNode.btGetMainTouchHandler(), shadePriority, true);
  // At 50 it covers the bar but stays under `shortcutLayer` at 60, so the board remains bright.
  frame.infoLayer->addChild(scShadeLayer, 50);
}

void ShortcutBoard::scDestroyShadeLayer() {
  if (scShadeLayer) scShadeLayer->removeFromParent();
  scShadeLayer = nullptr;
}

// An ordinary call during a motion is ignored, while `skipAnim` breaks the motion off. Called that
// way halfway through opening, it first settles the board at full height and then flips and closes
// it in the same call. Opening slides in either case; `skipAnim` only shortens closing.
void ShortcutBoard::toggle(bool skipAnim) {
  if (motion && !skipAnim) return;
  if (motion) stopMotion();
  isShortcutOpen = !isShortcutOpen;
  scRefreshTags();
  sc_ui["up"]->setVisible(isShortcutOpen);
  if (isShortcutOpen) {
    report("framework", "openShortcut");
    scCreateShadeLayer();
    reportTeach("openShortcutToEquip");
    startMotion(BoardMotion::Direction::Opening);
  } else {
    report("framework", "closeShortcut");
    if (!skipAnim) {
      // The shade stays until `stopMotion` removes it at the end of the slide.
      startMotion(BoardMotion::Direction::Closing);
    } else {
      // Does at once what the slide would have done by its end.
      for (const NodePtr& button : buttons) button->setPosition(switchPosition());
      hideButtons();
      setBoardHeight(shortcut_board_height_min);
      scDestroyShadeLayer();
    }
  }
  // The step to teach depends on whether the board is open, so it is chosen again. The task lesson
  // gets its turn only if none of the others is put up.
  if (!createEquipPropTT()) createCompleteTaskTT();
}

// Sliding.

void ShortcutBoard::startMotion(BoardMotion::Direction direction) {
  // Starts from the height the board has now. The update ends itself once `motion` is empty,
  // whoever emptied it.
  motion.emplace(direction, sc_ui["shortcut_board"]->contentSize().height);
  frame.updateUntil("shortcutMotion", [this](double dt) {
    moveBoard(dt);
    return !motion;
  });
}

void ShortcutBoard::moveBoard(double dt) {
  if (!motion) return;
  // When the scene no longer runs, the board jumps to its resting state instead of stopping
  // halfway.
  if (!frame.checkRunning()) return stopMotion();
  // The state was flipped before the motion began, so it tells the direction here.
  for (int slot : motion->step(dt)) isShortcutOpen ? sendOut(slot) : takeIn(slot);
  setBoardHeight(motion->height());
  if (motion->done()) stopMotion();
}

// Serves a finished motion as well as one broken off, and goes by the state rather than by the
// height reached. An open board keeps its buttons and its shade.
void ShortcutBoard::stopMotion() {
  motion.reset();
  setBoardHeight(isShortcutOpen ? shortcut_board_height_max : shortcut_board_height_min);
  if (isShortcutOpen) return;
  hideButtons();
  scDestroyShadeLayer();
}

void ShortcutBoard::sendOut(int slot) {
  const NodePtr& button = buttons[slot - 1];
  // Ends a flight the other way that may still be running, so that the two do not pull at one
  // button.
  button->stopAllActions();
  button->setPosition(switchPosition());
  button->run(engine::spawn(
      {engine::fadeIn(flightTime), engine::easeBackOut(engine::moveTo(flightTime, slotPosition(slot)))}));
}

void ShortcutBoard::takeIn(int slot) {
  const NodePtr& button = buttons[slot - 1];
  button->stopAllActions();
  button->setPosition(slotPosition(slot));
  // The fade takes a quarter of the flight time, so the button is gone well before it reaches the
  // switch.
  button->run(engine::spawn(
      {engine::fadeOut(0.05), engine::easeBackOut(engine::moveTo(flightTime, switchPosition()))}));
}

// The buttons.

void ShortcutBoard::clickButton(int slot) {
  switch (slot) {
    case 1:
      return openHeroPackage();
    case 2:
      report("framework", "clickPackage");
      return openPackage("package");
    case 3:
      report("framework", "clickFragment");
      return openPackage("fragment");
    case 4:
      report("framework", "clickTask");
      endTeach("firstTaskOpenShortcut");
      endTeach("firstTaskOpenTaskWindow");
      endBoardLessons();
      return openScreen("task");
    case 5:
      report("framework", "clickRecharge");
      return frame.doClickDailyjob();
  }
}

void ShortcutBoard::endBoardLessons() {
  // Only the flag is cleared; the steps themselves are ended one by one by the callers.
  frame.showTutorial = false;
}

// The three screens of the board take each other's place, so that the way back leads past them.
void ShortcutBoard::openPackage(const char* key) {
  openScreen(key, Value::record({{"replace", frame.options.replacesPackages}}));
}

void ShortcutBoard::openHeroPackage() {
  // The lessons come in the order of `createEquipPropTT`. Once `endTeach` answers true for the
  // equipment or summoning step, `ended` keeps the later lessons for another visit. The screen
  // opens whatever the outcome.
  bool ended = false;
  if (canEquip()) {
    reportTeach("gotoEquipProp");
    ended = endTeach("gotoEquipProp");
    endTeach("openShortcutToEquip");
    endBoardLessons();
  }
  if (!ended && readhero::canPaySummon(player)) {
    endTeach("SHopenShortcut");
    ended = endTeach("SHclickHeroPackage");
    endBoardLessons();
  }
  if (!ended && playerlimit::checkAreaUnlock(player, "SkillUpgrade")) {
    endTeach("SUopenShortcut");
    endTeach("SUclickHeroPackage");
    endBoardLessons();
  }
  report("framework", "clickHeroPackage");
  openPackage("heroPackage");
}

// Lessons.

bool ShortcutBoard::teachEither(const char* closedStep, const char* openStep, int slot) {
  // First breaks off the step for the other state, so that a hint at the switch does not stay up
  // once the board is open, or the reverse.
  breakTeach(isShortcutOpen ? closedStep : openStep);
  if (isShortcutOpen) {
    // Aims at the resting place of the slot and not at the button, which may still be on its way
    // when `toggle` asks for the lesson.
    return teach(openStep, {.position = slotPosition(slot),
                            .radius = buttonRadius,
                            .container = frame.shortcutLayer,
                            .parent = frame.shortcutLayer});
  }
  return teach(closedStep, {.node = sc_ui["down"], .container = frame.shortcutLayer});
}

bool ShortcutBoard::createEquipPropTT() {
  if (frame.identity == "heroPackage") return false;
  resumeTeach("openShortcutToEquip");
  // The first lesson that is both due and accepted by `teach` wins, and the rest are not tried.
  // One that is due but refused lets the next have its turn.
  const bool due =
      (canEquip() && teachEither("openShortcutToEquip", "gotoEquipProp", 1)) ||
      (readhero::canPaySummon(player) && teachEither("SHopenShortcut", "SHclickHeroPackage", 1)) ||
      (playerlimit::checkAreaUnlock(player, "SkillUpgrade") &&
       teachEither("SUopenShortcut", "SUclickHeroPackage", 1));
  if (!due) return false;
  frame.showTutorial = true;
  return true;
}

bool ShortcutBoard::createCompleteTaskTT() {
  if (!isAnyTaskCompleted()) return false;
  // Slot 4 is the task button.
  if (!teachEither("firstTaskOpenShortcut", "firstTaskOpenTaskWindow", 4)) return false;
  frame.showTutorial = true;
  return true;
}

}  // namespace qv::ui
