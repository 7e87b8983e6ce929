/*
 * Draws one unit and keeps its figure in step with the simulation. `node` carries place, depth and
 * size, and usually the bars; the `puppet` inside it carries animation, recoil, effects and
 * shaders and can be exchanged by usePuppet, which must run before the first update. On a new tick
 * update copies the unit's state, and between ticks it moves on by the last velocity. Once
 * `offline` is set, by death or a pose, nothing is copied any more and only the figure's own
 * velocity moves it.
 */
#include "screens/battle/unitfigure.h"

#include <algorithm>
#include <cmath>

#include "battle/engine.h"
#include "core/writing.h"
#include "engine/shader.h"
#include "host/log.h"
#include "screens/battle/battlescene.h"
#include "screens/battle/crowd.h"

namespace qv::ui {

namespace {

constexpr double figureGravity = 1800;  // points a second, each second
constexpr double barHeight = 114.5;
constexpr double recoilTime = 0.15;

// Names of animations are written with their ending.
std::string withoutEnding(std::string_view name) {
  return std::string(name.substr(0, name.size() - 4));
}
bool isAnimation(std::string_view name) {
  return name.ends_with(".cha");
}

// Some raid bosses move like a hero. They are larger and wear other clothes, so that nobody takes them for
// him.
bool isBossLikeAHero(const battle::Unit& unit) {
  return unit.info.hpLayers != 0 && unit.info.puppet->name != unit.info.name + ".cha";
}

}  // namespace

UnitFigure::UnitFigure(battle::Unit& unit, BattleScene& scene)
    : unit(unit), scene(scene), puppets(getDataTable("Puppet")) {
  position = unit.position;
  // No tick of the engine equals this, so the first update takes over the unit's state.
  tick = -1;
}

void UnitFigure::addBars() {
  const auto addBar = [this](FloatingBar::Kind kind, double above) {
    auto bar = std::make_shared<FloatingBar>(unit, kind);
    bar->node->setScale(2.0 / 3);
    bar->node->setPosition(0, above);
    node->addChild(bar->node, 999);
    bars.AddBar(std::move(bar));
  };
  if (unit.info.hpLayers == 0) {
    addBar(FloatingBar::Kind::Health, barHeight);
    addBar(FloatingBar::Kind::Shield, 110);
    // This shield bar hangs on the screen's layer and not on the figure, so it does not move with
    // the boss.
    return;
  }
  // The health of a boss stands at the top of the screen, its shield just below.
  auto shield = std::make_shared<FloatingBar>(unit, FloatingBar::Kind::BossShield);
  shield->node->setScale(-1, 1);
  keepAtEdges(shield->node, [](const DisplayVertex& edges) { return Point{355, bossBarHeight(edges) - 14}; });
  scene.uiLayer()->addChild(shield->node, -1);
  bars.AddBar(std::move(shield));
}

// Builds the new puppet completely, then swaps it in and gives it the unit's action, loop and
// elapsed time, so a change of look does not restart the movement. Without a row in the table,
// kind 0 and the plain action names serve.
void UnitFigure::usePuppet() {
  const PuppetInfo* look = unit.puppet();
  puppetInfo = puppets->row(look->name);
  const int kind = puppetInfo ? puppetInfo->integer("AniType") : 0;
  auto fresh = createAnimation(look->resource, unit.getUnitScale(), static_cast<AnimationKind>(kind));
  if (isBossLikeAHero(unit) && look == unit.info.puppet) fresh->wear(unit.info.name);
  if (look->scaleXInverse) fresh->setScale(-1, 1);
  if (puppetInfo) {
    const std::vector<std::string> changes = puppetInfo->texts("Change Components");
    // Names come in pairs of a part and its replacement; an odd one at the end is ignored.
    for (size_t i = 0; i + 1 < changes.size(); i += 2) fresh->setComponent(changes[i], changes[i + 1]);
  }
  bossRing = unit.config.is_boss && unit.isBossCreateWithEffect && !offline
                 ? fresh->addEffect("eff_point_buff_boss", -1)
                 : 0;
  // Bars do not belong to the puppet, so they are made for the first one only.
  const bool first = !puppet;
  if (puppet) puppet->removeFromParent();
  // These ids belonged to the old puppet. They must be gone before the buffs below put their looks
  // on the new one.
  shaders.clear();
  impacts.clear();
  puppet = fresh;
  node->addChild(puppet);

  puppet->setAction(getActionName(unit.action_name));
  puppet->setLoop(unit.action_loop);
  puppet->setActionElapsed(unit.action_elapsed);
  if (first) addBars();
  for (size_t i = 0; i < unit.buff_list.size(); ++i) unit.buff_list[i]->onAddedClient();
}

std::string UnitFigure::getActionName(std::string_view action) const {
  // A column such as "Action Move" may name a substitute; without one the action keeps its name.
  const Value name = puppetInfo ? puppetInfo->optional("Action " + std::string(action)) : Value();
  return name.isNil() ? std::string(action) : name.text();
}

// --- every frame ---

void UnitFigure::update(double dt) {
  // With velocity 60 a frame of 0.05 seconds adds 3 points. The next tick sets the unit's exact
  // position again, so errors of this guess do not add up.
  if (!offline && tick != unit.engine.ticks) {
    followUnit();
  } else {
    position = battle::qvpAdd(position, battle::qvpMult(velocity, dt));
  }
  puppet->update(dt);
  recoil = std::max(0.0, recoil - dt);
  showRecoil();
  fall(dt);
  stepAside(dt);
  // Comes after fall and stepAside, which change the height and the shift used here.
  node->setPosition(toViewPosition(shownPosition(), height));
  // Nobody dark stands before who casts.
  constexpr double beforeAll = 1000;
  node->setZ(depthOf(position) + (unit.manually_casting ? beforeAll : 0));
  bars.update(dt);
}

void UnitFigure::followUnit() {
  tick = unit.engine.ticks;
  const battle::Point scale = unit.getRuntimeScale();
  setSize({scale.x, scale.y});
  position = unit.position;
  velocity = battle::qvpMult(unit.velocity, unit.speeder);
  // Speed 0 holds a frozen figure in its present pose.
  puppet->setActionSpeeder(unit.has(ControlEffect::frozen) ? 0 : unit.speeder);
}

void UnitFigure::setSize(Point scale) {
  constexpr double larger = 1.4;
  const double size = isBossLikeAHero(unit) ? larger : 1;
  node->setScale(scale.x * size, scale.y * size);
}

battle::Point UnitFigure::shownPosition() const {
  // At x 300 with camp 1 and 20 aside, the body is drawn at 280, unless keepInView moves it.
  // `position` itself stays true to the fight.
  return {keepInView(position.x - unit.camp * aside), position.y};
}

std::optional<Rect> UnitFigure::barBox() const {
  if (offline || unit.info.hpLayers != 0) return std::nullopt;
  constexpr Size bar{54, 8};
  // Uses the place and scale that the last update gave the node; the size of the box itself is
  // fixed.
  const Point middle = node->toParent().apply({0, barHeight});
  return Rect{middle.x - bar.width / 2, middle.y - bar.height / 2, bar.width, bar.height};
}

void UnitFigure::stepAside(double dt) {
  constexpr double pace = 90;
  // At most 3 points in a frame of 1/30 second. The clamp lets the last step end exactly at
  // `stepBack`.
  aside += std::clamp(stepBack - aside, -pace * dt, pace * dt);
}

void UnitFigure::fall(double dt) {
  // Speed 0 means standing on the ground, so a height without speed is reset here.
  if (zSpeed == 0) {
    height = 0;
    return;
  }
  height += zSpeed * dt;
  zSpeed -= figureGravity * dt;
  if (height < 0) height = zSpeed = 0;
}

void UnitFigure::flinch(double distance) {
  // A stronger blow is not made up for by a weaker one.
  recoilWay = recoil > 0 ? std::max(recoilWay, distance) : distance;
  recoil = recoilTime;
  showRecoil();
}

void UnitFigure::showRecoil() {
  constexpr double redTime = 0.1;
  // Jumps back the full way and returns evenly: of 12 points, 6 are left at half time. The offset
  // lies inside the node, so it turns with the figure's facing.
  puppet->setPosition(-recoilWay * recoil / recoilTime, 0);
  // Red lasts for the first 0.1 of the 0.15 seconds.
  const bool red = recoil > recoilTime - redTime;
  // A boss is struck all the time.
  const uint8_t rest = unit.info.hpLayers != 0 ? 205 : 128;
  puppet->setColor(red ? engine::Color3{255, rest, rest} : engine::Color3{});
}

void UnitFigure::launch(double time) {
  // Half the time goes up and half comes down: for 1 second the speed is 900, and gravity of 1800
  // brings it back to the ground after exactly that second.
  zSpeed = time * figureGravity * 0.5;
}

// --- what it plays ---

void UnitFigure::onStartNewAction() {
  if (offline || unit.has(ControlEffect::frozen)) return;
  puppet->setAction(getActionName(unit.action_name));
  puppet->setLoop(unit.action_loop);
}

void UnitFigure::onUnitDeath() {
  const bool leavesAtOnce = unit.config.is_summoned || unit.isDeathWithEffect;
  // With a death action of 1.5 seconds the body lies for 3.5 before it fades; summoned units begin
  // to fade when the action ends.
  const double lying = unit.action_duration + (leavesAtOnce ? 0 : 2);
  if (lying <= 0) {
    node->setVisible(false);
  } else if (unit.isDisapearWhenDie && !offline) {
    puppet->run(engine::sequence({engine::delay(lying), engine::fadeOut(1), engine::hide()}));
  }
  // A unit may die while frozen at speed 0, and its death must still play.
  puppet->setActionSpeeder(1);
  puppet->setLoop(false);
  puppet->removeEffectWithID(bossRing);
  // What a buff looks like would turn around the body until its time is over.
  for (size_t i = 0; i < unit.buff_list.size(); ++i) unit.buff_list[i]->removeEffectAndShader();
  offline = true;
  velocity = {};
  playGoldDropEffect();
}

void UnitFigure::playGoldDropEffect() {
  if (unit.money <= 0 || goldDropped) return;
  // Marked at once and not after the delay, so that a second call cannot pay twice.
  goldDropped = true;
  const int amount = static_cast<int>(unit.money);
  const auto drop = lifetime.guard([this, amount] {
    scene.playEffectOnScene("eff_battle_drop_money.cha", position, {1, 1}, 0, battle::layerTop);
    scene.PopupCreate(unit, "+" + formatNumWithComma(amount), "golden", false, "gold");
    scene.addGold(amount);
  });
  node->run(engine::sequence({engine::delay(0.2), engine::call(drop)}));
}

void UnitFigure::pose(std::string_view action, Point scale) {
  offline = true;
  velocity = {};
  puppet->setNextAction(getActionName(action));
  puppet->setLoop(true);
  setSize(scale);
}

void UnitFigure::gotoNextBattle() {
  pose("Move", {1, 1});
  puppet->setAction(getActionName("Move"));
  puppet->setActionSpeeder(std::sqrt(next_battle_walk_speeder));
  // Must follow pose, which clears the velocity. The way is covered 3 times as fast, but the legs
  // move only about 1.7 times as fast.
  velocity = {unit.info.walkSpeed * next_battle_walk_speeder, 0};
}

void UnitFigure::waitAfterBattle() {
  pose("Idle", {double(unit.direction), 1});
}

void UnitFigure::cheer() {
  pose("Cheer", {1, 1});
}

void UnitFigure::setActionElapsed(double seconds) {
  puppet->setActionElapsed(seconds);
}
void UnitFigure::interruptSound() {
  puppet->interruptSound();
}
void UnitFigure::tint(double r, double g, double b) {
  puppet->tintBy(r, g, b);
}

// --- effects and shaders ---

int UnitFigure::addEffect(std::string_view name, double zorder) {
  // 0 stands for no effect. Buff effects are refused once the figure no longer follows its unit.
  if (!isAnimation(name) || (offline && name.starts_with("eff_buff_"))) return 0;
  if (!name.starts_with("eff_impact_"))
    return puppet->addEffect(withoutEnding(name), zorder, secondsToStrike(name));
  // Many blows of one kind would bury the figure.
  if (!name.ends_with("_heal.cha")) flinch(name.find("_ult") != std::string_view::npos ? 12 : 6);
  // One effect for each impact name: a new one replaces the last of the same name, while different
  // names may show together.
  int& impact = impacts[std::string(name)];
  if (impact != 0) puppet->removeEffectWithID(impact);
  return impact = puppet->addEffect(withoutEnding(name), zorder);
}

double UnitFigure::secondsToStrike(std::string_view launchEffect) const {
  for (const battle::Skill* skill : unit.skill_list) {
    if (skill->casting && skill->next_event && skill->info->launchEffect == launchEffect)
      return (skill->next_event->Time - skill->current_phase_elapsed) / unit.speeder;
  }
  return 0;
}

void UnitFigure::removeEffectWithID(int id) {
  puppet->removeEffectWithID(id);
}

// The id is the place in the stack counted from 1, and the newest shader is the one seen.
int UnitFigure::pushShader(std::string_view name) {
  engine::KorvaxLoadShader(name);
  shaders.emplace_back(name);
  puppet->useShader(shaders.back());
  return static_cast<int>(shaders.size());
}

void UnitFigure::removeShader(int id) {
  if (id < 1 || id > static_cast<int>(shaders.size())) {
    host::KorvaxLog("Actor shader has been removed!");
    return;
  }
  // Blanked and not erased, so the ids above stay valid. Of two shaders, taking off 1 leaves 2 in
  // use; taking off 2 then clears both places and the default returns.
  shaders[id - 1].clear();
  while (!shaders.empty() && shaders.back().empty()) shaders.pop_back();
  if (shaders.empty()) {
    puppet->useDefaultShader();
  } else {
    puppet->useShader(shaders.back());
  }
}

}  // namespace qv::ui
