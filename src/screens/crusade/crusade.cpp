/*
 * Runs the map of the crusade: it enables the fights, sets the chests, clears the fog, points at
 * the next step and lets a finger drag the map. The state lives in `chain`: initPanel replaces it
 * from a server record, endFight moves it on when the server answers a fight, and
 * refreshBattleState redraws from it. A battle that ends on this device sets awaitsEnd. If the
 * answer has not come by the time the player returns, onEnterCrusade asks for the whole crusade
 * anew.
 */
#include "screens/crusade/crusade.h"

#include <cmath>

#include "core/localstring.h"
#include "core/text.h"
#include "player/herostates.h"
#include "player/mercenary.h"
#include "player/shops.h"
#include "ui/followplayer.h"
#include "ui/openscreen.h"

namespace qv::ui::crusade {

namespace {

constexpr double shakeInterval = 1.5, fogTime = 1.5;
constexpr double dragStart = 5;
constexpr double hintHeight = 30, hintOffsetAtChest = 40;

int resetsADay() {
  return lookupDataTable("VIP", "Crusade Free Chance", player.vipLevel()).integer();
}

ActionPtr bob() {
  return engine::repeatForever(
      engine::sequence({engine::moveBy(0.5, {0, 10}), engine::moveBy(0.5, {0, -10})}));
}

// The part of the screen that the frame leaves to the map.
Rect openingOf(const Node& frame) {
  // Takes the frame's position for its centre. A frame of 800 by 480 at (400, 240) leaves the map
  // 744 by 436.8, from the corner (32, 24).
  const Size size = frame.contentSize();
  const Point corner = frame.position() - Point{size.width / 2, size.height / 2};
  return {corner.x + size.width * 0.04, corner.y + size.height * 0.05, size.width * 0.93, size.height * 0.91};
}

}  // namespace

Crusade::Crusade(const Message& info)
    : Framework("crusade", {.screen = {.z = 30}, .hidesBoard = true}), chain(info, resetsADay()) {
  // Has to exist before fillRules and initPanel, which look up their controls in it.
  panel = std::make_unique<Panel>(*this, layerList("crusade", "crusade"), logic());
  const auto map = panel->layer("dragLayer").mainLayer;
  // The same rectangle later decides which touches the map takes and whether the hint may show.
  map->setClipRect(openingOf(*panel->node("bgframe")));
  map->setTouchHandler([this](const Touch& touch) { return dragLayerTouch(touch); });
  fillRules();
  initPanel(info);
  registerOnEnterHandler("onEnterCrusade", [this] { onEnterCrusade(); });
  // In the morning everybody may begin anew again.
  onNewDay(mainLayer, [this] {
    chain.leftTime = resetsADay();
    showLeftTime();
  });
  ListenTimer(
      Timer::Always(shakeInterval), [this] { shakeChest(); }, visibleEventScope);
  ListenEvent(
      "CrusadeRsp",
      [this](const EventArguments& arguments) {
        const Message* reply = arguments.object.as<Message>();
        if (reply && reply->has("_end_bat")) endFight((*reply)["_end_bat"].record());
      },
      visibleEventScope);
  ListenEvent(
      "CrusadeFightEnded", [this] { awaitsEnd = true; }, visibleEventScope);
}

void Crusade::OnPopScene() {
  clearAllCrusadeData(player);
  Framework::OnPopScene();
}

PanelLogic Crusade::logic() {
  PanelLogic logic;
  logic.on("reqEnemyInfo", [this](int fight) { reqEnemyInfo(fight); });
  logic.on("hintBoxDown", [this](int fight) { hintBoxDown(fight); });
  logic.on("hintBox", [this](int fight) { hintBox(fight); });
  logic.leaveBy("closeBattleInfo", [this] { showLayer("battleLayer", false); });
  logic.on("start", [this](int) { start(); });
  logic.on("resetBattle", [this](int) { resetBattle(); });
  logic.on("openShop", [](int) { openScreen("shop", Value::record({{"id", crusadeShop}})); });
  logic.on("showRuleInfo", [this](int) { showLayer("ruleLayer", true); });
  logic.leaveBy("closeRuleInfo", [this] { showLayer("ruleLayer", false); });
  logic.leaveBy("conformReward", [this] { showLayer("rewardLayer", false); });
  return logic;
}

void Crusade::initPanel(const Message& info) {
  // Replaces the whole chain, because initPanel also serves a screen that is already open, after a
  // reset or when the player comes back to it.
  chain = Chain(info, resetsADay());
  showLayer("battleLayer", false);
  showLayer("ruleLayer", false);
  for (const Message& hero : info["_heroes"].records()) setHeroCrusadeData(player, hero);
  mercenary::setCrusadeMercenary(
      player, info.has("_hire_hero") ? std::optional(info["_hire_hero"].record()) : std::nullopt);
  showLeftTime();
  for (int gate = 1; gate <= gates; ++gate) {
    const auto fog = part<Node>("fog", gate);
    // A fade begun by onEnterCrusade may still be running. Stopped and made opaque again, the fog
    // can cover a gate that a reset has closed.
    fog->stopAllActions();
    fog->setOpacity(255);
    fog->setVisible(!chain.isGateOpen(gate));
  }
  // A finger that is still down must not go on dragging from the old origin.
  drag.reset();
  moveMap(chain.startPosition());
  refreshBattleState();
}

void Crusade::showLeftTime() {
  setString(panel->get<Label>("lefttime"),
            T(LSTR("CRUSADE.THE_REMAINING_TIMES_OF_TODAY___D"), chain.leftTime));
}

// The way beyond a gate clears before the eyes of whoever comes back from its last fight.
void Crusade::onEnterCrusade() {
  // The server may yet refuse the end of the fight, and then nobody was wounded.
  if (std::exchange(awaitsEnd, false)) askAnew("_open_panel");
  refreshBattleState();
  for (int gate = 1; gate <= gates; ++gate) {
    const auto fog = part<Node>("fog", gate);
    // Fog that is hidden already is passed over, so a gate fades only when it has newly opened.
    // Gate 1 opens at stage 4, as 4 > 1 * 3.
    if (fog->visible() && chain.isGateOpen(gate)) {
      fog->stopAllActions();
      fog->run(engine::sequence({engine::fadeTo(fogTime, 0), engine::hide()}));
    }
  }
}

// A fight that ran out of time counts as won, too.
void Crusade::endFight(const Message& reply) {
  awaitsEnd = false;
  if (reply["_result"] == "victory" || reply["_result"] == "timeout") chain.winCurrent();
  refreshBattleState();
}

// --- the map ---

void Crusade::refreshBattleState() {
  for (int fight = 1; fight <= fights; ++fight) {
    panel->control<Button>("battle" + std::to_string(fight))->enable(chain.isOpen(fight));
    const Status status = chain.status(fight);
    part<AnimationPlayer>("box", fight)
        ->setAction(status == Status::rewarded ? "Opened"
                    : status == Status::passed ? "Shake"
                                               : "Close");
  }
  refreshHintPos();
}

void Crusade::shakeChest() {
  // The timer starts the shake again every 1.5 seconds, but only while the next step is a chest; a
  // chest that has been drawn is left alone.
  const auto next = chain.next();
  if (next && next->chest) part<AnimationPlayer>("box", next->fight)->setAction("Shake");
}

// Points at what is to be done next, where the map shows it.
void Crusade::refreshHintPos() {
  // Hidden first, so that each early return below leaves no outdated hint, and so that no second
  // bob is added to one still running.
  hideHint();
  const auto next = chain.next();
  if (!next) return;
  const NodePtr target = part<Node>(next->chest ? "boxButton" : "battle", next->fight);
  // The target scrolls with the map, so its place is worked out anew in world coordinates each
  // time and then checked against the visible part of the map.
  const Point place = target->parent()->convertToWorld(target->position()) +
                      Point{next->chest ? hintOffsetAtChest : 0, hintHeight};
  if (!panel->layer("dragLayer").mainLayer->clipRect()->contains(place)) return;
  const auto hint = panel->node("currentStageHint");
  hint->setPosition(place);
  hint->setVisible(true);
  hint->run(bob());
}

void Crusade::hideHint() {
  const auto hint = panel->node("currentStageHint");
  hint->stopAllActions();
  hint->setVisible(false);
}

void Crusade::moveMap(double x) {
  const auto container = panel->node("dragContainer");
  // maxRight is the lower bound here: at stage 6 a pull to -900 stops at -720, and one to 50 stops
  // at 0.
  container->setPosition(std::clamp(x, chain.maxRight(), 0.0), container->position().y);
}

// A finger that moves draws the map; one that stays where it came down presses what is there.
bool Crusade::dragLayerTouch(const Touch& touch) {
  PanelLayer& map = panel->layer("dragLayer");
  if (touch.phase == TouchPhase::Began) {
    // One finger owns the drag. A second finger, the wheel or a touch while the enemies are shown
    // starts none.
    if (drag || touch.wheel || panel->layer("battleLayer").getVisible()) return false;
    if (!map.mainLayer->clipRect()->contains(touch.point)) return false;
    // Hidden before the touch is passed on, since a press on a chest may show this box again.
    panel->node("rewardInfo")->setVisible(false);
    drag = Drag{touch.point.x, panel->node("dragContainer")->position().x, touch.finger};
    map.touch(touch);
    return true;
  }
  if (!drag || touch.finger != drag->finger) return false;
  const double way = touch.point.x - drag->press;
  if (touch.phase == TouchPhase::Moved) {
    // A way of less than 5 is still a tap, so a slightly unsteady finger can press a button.
    if (!drag->moved && std::abs(way) < dragStart) return true;
    if (!std::exchange(drag->moved, true)) {
      // The first real step takes the press back from whatever lies beneath, so that no fight or
      // chest answers when the finger lifts.
      map.cancelTouch();
      hideHint();
      panel->node("rewardInfo")->setVisible(false);
    }
    // Measured from where the drag began, not from the last step, so the clamp at the edges adds
    // up no error: an origin of -200 and a way of 60 give -140.
    moveMap(drag->origin + way);
    return true;
  }
  const bool moved = drag->moved;
  drag.reset();
  // After a drag the hint returns at its new place. After a tap the layer gets the end of the
  // touch and can finish the press.
  moved ? refreshHintPos() : void(map.touch(touch));
  return true;
}

}  // namespace qv::ui::crusade
