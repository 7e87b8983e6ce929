/*
 * Builds the buttons and the clock of a battle on the UI layer and turns taps into calls on the
 * scene. The constructor decides once what exists, from the offered controls and the mode's info;
 * what is left out stays null or empty, and later updates do nothing for it. Between waves the
 * path runs from showNextButton, through a tap or the countdown in updateNextWave, to
 * goToNextWave, which leaves a timed action on the scene for the pause to stop.
 */
#include "screens/battle/battlecontrols.h"

#include "battle/engine.h"
#include "core/localstring.h"
#include "engine/director.h"
#include "player/player.h"
#include "screens/battle/battlescene.h"
#include "screens/battle/unitfigure.h"
#include "ui/back.h"
#include "ui/guide.h"
#include "ui/toast.h"
#include "view/geometry.h"
#include "view/headicon.h"
#include "view/placement.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

// In the header, by the right edge.
EdgePlace headerPlace(double x) {
  // Takes the window to grow alike on both sides, so the shift of the left edge is turned round:
  // with edges.left at -50, a place of 757 becomes 807.
  return [x](const DisplayVertex& edges) { return Point{x - edges.left, headerHeight(edges)}; };
}

}  // namespace

BattleControls::BattleControls(BattleScene& scene, const ScreenControls& offered)
    : scene(scene), offered(offered), menu(make<engine::Menu>()) {
  if (offered.pause) {
    const auto pause = addButton("pausebtn", "pausebtn-disabled", {}, [this] {
      playSound(sound("battle", "clickReturn"));
      createPauseLayer();
    });
    keepAtEdges(pause, headerPlace(757));
    markWayOut(pause);
  }
  addNextButton();
  addAutoButton(offered.automatic);
  if (offered.speed) addSpeedButton();
  const BattleModeInfo& mode = this->scene.modeInfo();
  // Skipping goes before the clock: a mode with a skip action gets no clock even where one is
  // offered, and updateTimer then finds timer null.
  if (mode.skip) {
    addSkipButton(headerPlace(677));
  } else if (offered.clock) {
    timer = std::make_unique<BattleClock>(scene.uiLayer(), headerPlace(610));
  }
  if (mode.replay) addNamePlates(*mode.replay);
  scene.uiLayer()->addChild(menu);
}

BattleControls::Button BattleControls::addButton(const std::string& picture, const std::string& pressed,
                                                 Point place, std::function<void()> action) {
  auto button =
      make<engine::MenuItem>(createSprite(art + picture + ".png"), createSprite(art + pressed + ".png"));
  button->setPosition(place);
  button->setHandler(std::move(action));
  menu->addItem(button);
  keepInWindow(button);
  return button;
}

// --- automatic combat and speed ---

void BattleControls::addLock(const Button& button) {
  auto lock = createSprite(art + "pvp/pvp_battle_lock.png");
  lock->setAnchor(0, 0.5);
  lock->setPosition(0, button->contentSize().height);
  button->addChild(lock, 1);
}

// Hidden adds nothing, Locked adds a plain button under a lock, and otherwise a real toggle is
// made. Only the toggle is kept in auto_btn, so setAutoCombat has nothing to turn in the first two
// cases.
void BattleControls::addAutoButton(ScreenControls::Auto kind) {
  if (kind == ScreenControls::Auto::Hidden) return;
  const Point place{734, 60};
  if (kind == ScreenControls::Auto::Locked) {
    addLock(addButton("autocombat_on", "autocombat_on", place, [this] { autoCombatHandler(); }));
    return;
  }
  const auto picture = [](const char* name) { return createSprite(art + name); };
  auto_btn = make<engine::MenuToggle>(
      engine::MenuToggle::State{picture("autocombat_off.png"), picture("autocombat_on.png")},
      engine::MenuToggle::State{picture("autocombat_on.png"), picture("autocombat_off.png")});
  auto_btn->setPosition(place);
  auto_btn->setHandler([this] { autoCombatHandler(); });
  menu->addItem(auto_btn);
  keepInWindow(auto_btn);
  // Learnt where the player has won everything before.
  if (getCurrentMode(scene.simulation()) == ScreenMode::pve) {
    teach("autoBattle", {.node = auto_btn, .container = scene.uiLayer()});
  }
}

// Shared by the locked button and the toggle. For the locked one it ends in a toast, and the
// scene's setting stays as it was.
void BattleControls::autoCombatHandler() {
  if (offered.automatic == ScreenControls::Auto::Locked) {
    playSound(sound("deo", "common_alert"));
    showToast(LSTR("BATTLE_SCENE.ONLY_ALLOW_AUTOFIGHT_IN_ARENA"), Point{600, 130});
    return;
  }
  scene.setAutoCombat(!scene.autoCombat());
  playSound(sound("battle", scene.autoCombat() ? "enableAuto" : "disenableAuto"));
  endTeach("autoBattle");
}

void BattleControls::setAutoCombat(bool on) {
  if (auto_btn) auto_btn->select(on ? 1 : 0);
}

void BattleControls::addSpeedButton() {
  const Point place{735, 120};
  if (player.vipLevel() == 0) {
    addLock(addButton("CombatAcceleration_0", "CombatAcceleration_0", place,
                      [] { showToast(LSTR("BATTLE.BATTLESPEED.CHARGEFORVIP")); }));
    return;
  }
  const auto picture = [](const char* name) { return createSprite(art + name); };
  auto button = make<engine::MenuToggle>(
      engine::MenuToggle::State{picture("CombatAcceleration_1.png"), picture("CombatAcceleration_1.png")},
      engine::MenuToggle::State{picture("CombatAcceleration_2.png"), picture("CombatAcceleration_2.png")});
  // The handler flips the scene's value without asking the toggle, so the two must agree from the
  // start, also when the battle opens at double speed.
  button->select(scene.doubleSpeed() ? 1 : 0);
  button->setPosition(place);
  button->setHandler([this] { scene.setDoubleSpeed(!scene.doubleSpeed()); });
  menu->addItem(button);
  keepInWindow(button);
}

// --- the next wave ---

void BattleControls::addNextButton() {
  next_btn = addButton("nextbtn", "nextbtn", {670, 260}, [this] { nextBtnTapHandler(); });
  next_btn->setScale(1.25);
  next_btn->setTouchRect({-37.5, -37.5, 150, 150});
  // updateNextWave takes an enabled button for a wave that waits, so it has to be disabled from
  // the beginning and not just out of sight.
  next_btn->setVisible(false);
  next_btn->setEnabled(false);
}

void BattleControls::showNextButton() {
  teach("nextWave", {.node = next_btn, .container = scene.uiLayer()});
  next_btn->setVisible(true);
  next_btn->setEnabled(true);
  next_btn->run(engine::repeatForever(
      engine::sequence({engine::moveBy(0.65, {30, 0}), engine::moveBy(0.65, {-30, 0})})));
}

// Counts only while the button is enabled and the wave may come without a tap. The first such call
// starts from 1: with a dt of 0.25 it leaves 0.75, and the fourth call reaches 0 and presses the
// button.
void BattleControls::updateNextWave(double dt) {
  if (!next_btn->enabled() || !(scene.autoCombat() || offered.nextWaveByItself)) return;
  auto_next_timer = auto_next_timer.value_or(1) - dt;
  if (*auto_next_timer > 0) return;
  // Emptied before the press, so that the next wave starts again from a full second.
  auto_next_timer.reset();
  nextBtnTapHandler();
}

// Both the tap and the countdown come here. Disabling the button keeps updateNextWave from
// pressing it again while the heroes walk.
void BattleControls::nextBtnTapHandler() {
  playSound(sound("battle", "goNextBattle"));
  reportTeach("nextWave");
  endTeach("nextWave");
  next_btn->setEnabled(false);
  next_btn->stopAllActions();
  next_btn->run(engine::sequence({engine::fadeOut(0.1), engine::hide()}));
  goToNextWave();
}

void BattleControls::goToNextWave() {
  scene.simulation().battleSupply();
  // At double speed they are gone in half the time.
  const double wait = scene.walkToNextBattle() / (scene.doubleSpeed() ? 2 : 1);
  // Kept in a member because createPauseLayer has to stop it and run it again. The guard ties the
  // call to the life of these controls. A walk of 3 seconds waits 3, or 1.5 at double speed.
  nextwaveAction =
      engine::sequence({engine::delay(wait), engine::call(lifetime.guard([this] { scene.nextBattle(); }))});
  scene.ccScene()->run(nextwaveAction);
  scene.autoCollectLoots();
}

// --- pause ---

void BattleControls::createPauseLayer() {
  // An existing menu means that the battle is already paused; resuming empties the pointer, so
  // that the next pause can open one.
  if (pauseMenu) return;
  scene.pauseBattle("pauseButton");
  clearTeach();
  if (nextwaveAction) scene.ccScene()->stopAction(nextwaveAction);
  pauseMenu = std::make_unique<PauseMenu>(scene.uiLayer(),
                                          PauseMenu::Choices{.exit = [this] { scene.exit(); },
                                                             .resume =
                                                                 [this] {
                                                                   scene.resumeBattle("pauseButton");
                                                                   pauseMenu.reset();
                                                                   // Its wait starts over.
                                                                   if (nextwaveAction)
                                                                     scene.ccScene()->run(nextwaveAction);
                                                                 }});
}

// --- clock, skipping, replays ---

void BattleControls::updateTimer() {
  if (timer) timer->update(scene.simulation().time_limit, scene.simulation().running);
}

void BattleControls::addSkipButton(const EdgePlace& place) {
  const auto button = addButton("battle_skip", "battle_skip", {}, scene.modeInfo().skip);
  button->setName("skip");
  keepAtEdges(button, place);
  markWayOut(button);
  auto label = createLabelTTF(LSTR("5V5_TUTORIAL.SKIP"), 20);
  fitCaption(label, button->contentSize().width);
  keepAtEdges(label, place);
  scene.uiLayer()->addChild(label, 2000);
  // The button must come first, since updateSkipButton asks the front whether it is covered.
  skipButton = {button, label};
}

// A tap on it would only read on while somebody speaks.
void BattleControls::updateSkipButton() {
  // Without a skip button the list is empty and front() is never reached. The caption follows the
  // button's answer, not one of its own.
  for (const NodePtr& part : skipButton)
    part->setVisible(!engine::director().touches().isCovered(*skipButton.front()));
}

void BattleControls::addNamePlates(const BattleModeInfo::Replay& replay) {
  constexpr double longestName = 128, besideHead = 107;
  // Everything on a plate is placed from the plate's own origin: the head at 60 lands at 100 for
  // the owner, whose plate starts at 40, and at 510 for the opponent.
  const auto addPlate = [&](const ReplayPlayer& who, double x) {
    auto plate = make<Node>();
    plate->setPosition(x, 360);
    scene.uiLayer()->addChild(plate);
    auto background = createSprite(art + "pvp/pvp_replay_name_bg.png");
    background->setAnchor(0, 0.5);
    background->setPosition(80, 80);
    plate->addChild(background);
    auto name = createttf(who.name, 20);
    setLabelShadow(name, {42, 31, 22}, {0, 2});
    name->setAnchor(0, 0.5);
    name->setPosition(besideHead, 80);
    if (name->contentSize().width > longestName) scaleNodeByWidth(name, longestName);
    plate->addChild(name);
    const FramedHead head = getHeroIconByID({.id = who.avatar, .vip = who.vip > 0});
    // Without a head the plate keeps its background and name, so the head has to come last.
    if (!head.node) return;
    head.node->setPosition(60, 80);
    head.node->setScale(0.7);
    plate->addChild(head.node);
  };
  addPlate(replay.owner, 40);
  addPlate(replay.opponent, 450);
  auto title = createSprite(art + "pvp/pvp_replay_title.png");
  title->setPosition(400, 440);
  scene.uiLayer()->addChild(title);
}

}  // namespace qv::ui
