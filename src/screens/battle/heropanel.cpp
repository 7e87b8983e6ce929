/*
 * Runs a hero's portrait as the button of his ultimate. `UltimateButton` works out the state from
 * the unit once per battle tick and tells whether automatic combat casts; `HeroPanel` turns that
 * into effects, sounds and a usable button. A tap and automatic combat both end in `castHandler`.
 * Effects and bars advance each frame, while the state is looked at only when the engine's tick
 * has moved on.
 */
#include "screens/battle/heropanel.h"

#include "battle/engine.h"
#include "event/event.h"
#include "player/hero.h"
#include "screens/battle/battlescene.h"
#include "ui/guide.h"
#include "ui/widget/heroicon.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

constexpr double fullResource = 1000;
constexpr double patience = 0.5;  // seconds that automatic combat waits
constexpr Point portraitPlace{0, 70};

}  // namespace

// --- when it lights up ---

UltimateButton::State UltimateButton::stateOf(battle::Unit& unit) {
  // This comes first, so a running skill that can be triggered lights the button even when no
  // manual cast is possible.
  if (unit.current_skill && unit.current_skill->canTrigger()) return State::Trigger;
  // In the tick of its cast a hero still looks ready.
  if (!unit.can_cast_manual || unit.manually_casting || !unit.engine.running) return State::None;
  // A script may offer something before the ultimate is charged, such as a change of weapons.
  return unit.mp < fullResource ? State::Switch : State::Cast;
}

bool UltimateButton::review(battle::Unit& unit, bool automatic) {
  const State next = stateOf(unit);
  // True only for the tick in which the state differs from the one before, so the panel starts its
  // effect and sound once and not again in every tick.
  change = next != current;
  current = next;
  // Becoming ready, or passing from one ready state to another, starts the waiting anew.
  if (change && next != State::None) readyTime = 0;
  if (!automatic || (next != State::Cast && next != State::Switch)) return false;
  readyTime += battle::tick_interval;
  // The wait must be longer than half a second, not just equal to it. If the skill is not willing
  // yet, the time is kept, so it is asked again in the next tick without a new wait.
  if (readyTime <= patience || !unit.manual_skill || !unit.manual_skill->willCast()) return false;
  readyTime = 0;
  return true;
}

// --- the panel ---

HeroPanel::HeroPanel(battle::Unit& unit, BattleScene& scene)
    : node(make<Node>()),
      unit(unit),
      scene(scene),
      hp_bar(unit, HpBar::Kind::Health),
      mp_bar(unit, unit.info.rage ? HpBar::Kind::Rage : HpBar::Kind::Mana) {
  addPortrait();
  addButton();
  hp_bar.node->setPosition(0, 21);
  node->addChild(hp_bar.node, 2);
  mp_bar.node->setPosition(0, 8);
  node->addChild(mp_bar.node, 2);
}

void HeroPanel::addPortrait() {
  auto bucket = createSprite(art + "herobucket.png");
  bucket->setPosition(portraitPlace + Point{-1, -2});
  node->addChild(bucket, -2);
  readhero::IconInfo look{.id = unit.tid, .rank = unit.rank, .stars = unit.stars};
  if (unit.isMercenary()) look.mercenary.emplace();
  auto icon = readhero::createIcon(look);
  icon->setPosition(portraitPlace);
  node->addChild(icon);
  // The inner picture of the icon is kept, because `setPortrait` exchanges it and `showHealth`
  // greys it without touching the frame.
  portrait = icon->ori_icon;
}

void HeroPanel::addButton() {
  // The frame belongs to the icon; the button lies over it.
  auto area = make<Node>();
  // This sprite is made only to measure the frame, so that the area for taps is as large as what
  // is seen.
  area->setContentSize(createSprite(Hero::getIconFrameByRank(unit.rank))->contentSize());
  btn = make<engine::MenuItem>(area);
  btn->setEnabled(false);
  btn->setHandler([this] { castHandler(); });
  menu = make<engine::Menu>(std::vector{btn});
  menu->setPosition(portraitPlace);
  node->addChild(menu, 1);

  redmask = createSprite(art + "portraitredmask.png");
  const Size size = btn->contentSize();
  redmask->setPosition(size.width / 2, size.height / 2);
  redmask->setVisible(false);
  redmask->run(engine::repeatForever(engine::sequence({engine::fadeTo(0.8, 64), engine::fadeTo(0.2, 255)})));
  btn->addChild(redmask, 1);
}

void HeroPanel::setPortrait(std::string_view image) {
  initSpriteWithFrame(portrait, std::string(image));
}

void HeroPanel::update(double dt) {
  const battle::BattleEngine& engine = unit.engine;
  // Where nobody may give orders, `review` does not run: the button stays disabled as `addButton`
  // left it, and nothing glows. The bars still move.
  const bool playable = engine.mode != battle::BattleMode::Arena &&
                        engine.mode != battle::BattleMode::Replay && !scene.modeInfo().watched;
  if (ticks != engine.ticks && playable) review();
  advance(skill_ready, dt);
  advance(skill_cast_anim, dt);
  hp_bar.update(dt);
  mp_bar.update(dt);
}

void HeroPanel::review() {
  ticks = unit.engine.ticks;
  // The order matters. The state enables the button and lights the glow first; `castHandler` comes
  // last because it disables the button and removes that glow again.
  const bool casts = ultimate.review(unit, scene.autoCombat());
  btn->setEnabled(ultimate.state() != UltimateButton::State::None);
  if (ultimate.changed()) showState();
  showHealth();
  if (casts) castHandler();
}

void HeroPanel::showState() {
  // The former glow goes before a new one is stored, or it would stay on the button with nothing
  // left to remove it.
  remove(skill_ready);
  switch (ultimate.state()) {
    case UltimateButton::State::None:
      breakTeach("useSkill");
      break;
    case UltimateButton::State::Switch:
      skill_ready = playOnButton("eff_UI_battle_skill_can_switch");
      break;
    case UltimateButton::State::Trigger:
      skill_ready = playOnButton("eff_UI_battle_skill_activate");
      break;
    case UltimateButton::State::Cast:
      skill_ready = playOnButton("eff_UI_battle_skill_will_ready");
      playEffect(sound("battle", "cdOver"));
      FireEvent("ult_skill_ready", {unit.tid, unit.name});
      teach("useSkill", {.position = buttonPlace(), .radius = 40, .container = scene.uiLayer()});
      break;
  }
}

void HeroPanel::showHealth() {
  redmask->setVisible(unit.isAlive() && unit.hp_low);
  // A dead hero's portrait is darkened; the red mask is only for those alive and low on health.
  if (!unit.isAlive() && portrait) portrait->setColor({100, 100, 100});
}

void HeroPanel::castHandler() {
  if (!unit.engine.running) return;
  unit.engine.manuallyCastSkill(unit);
  // Blocks a second tap until the next `review` sets the button by the unit's new state.
  btn->setEnabled(false);
  remove(skill_ready);
  // A cast effect that still plays is not started twice. It does not loop, and `advance` clears
  // the pointer when it has ended, which makes room for the next one.
  if (!skill_cast_anim) skill_cast_anim = playOnButton("eff_UI_battle_skill_cast", false);
  if (checkTeachDone("nextWave")) reportTeach("useSkill");
  endTeach("useSkill");
  FireEvent("ult_skill_touch", {unit.tid, unit.name});
}

// --- effects on the button ---

std::shared_ptr<AnimationPlayer> HeroPanel::playOnButton(const std::string& effect, bool lasting) {
  auto player = createFcaNode(effect);
  if (lasting) {
    player->setAction("Loop");
    player->setLoop(true);
  }
  const Size size = btn->contentSize();
  player->setPosition(size.width / 2, size.height / 2);
  btn->addChild(player, 2);
  return player;
}

void HeroPanel::advance(std::shared_ptr<AnimationPlayer>& effect, double dt) {
  if (!effect) return;
  effect->update(dt);
  if (effect->isTerminated()) remove(effect);
}

// Takes the pointer by reference and empties it, so the null checks in `advance` and `castHandler`
// hold. An empty one is fine.
void HeroPanel::remove(std::shared_ptr<AnimationPlayer>& effect) {
  if (effect) effect->removeFromParent();
  effect = nullptr;
}

}  // namespace qv::ui
