/*
 * Draws one battle and carries word between the engine and the player. startBattle() makes the
 * scene the engine's view, lets the engine set the battle up and only then builds the screen with
 * reset(), which reads the wave from the engine. In a frame update() drives the engine, gives
 * newcomers a figure and moves figures, effects and widgets; the engine calls back for deaths,
 * effects, loot and balls. For the next wave the same scene gets a new node, while mode, speed and
 * the automatic stay. Figures and panels hang on the engine's units until letGo() cuts them off.
 */
#include "screens/battle/battlescene.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "battle/battlestate.h"
#include "core/datatable.h"
#include "core/debug/dump.h"
#include "engine/director.h"
#include "event/event.h"
#include "net/request.h"
#include "player/player.h"
#include "player/stages.h"
#include "screens/battle/ball.h"
#include "screens/battle/battlecontrols.h"
#include "screens/battle/battleexit.h"
#include "screens/battle/battlefeedback.h"
#include "screens/battle/crowd.h"
#include "screens/battle/floatingtexts.h"
#include "screens/battle/heropanel.h"
#include "screens/battle/lootchest.h"
#include "screens/battle/otherfigures.h"
#include "screens/battle/preload.h"
#include "screens/battle/unitfigure.h"
#include "tables/stages.h"
#include "ui/back.h"
#include "ui/guide.h"
#include "view/geometry.h"
#include "view/placement.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

// A cell of the wave that stands in the engine.
Value waveValue(const battle::BattleEngine& fight, ColumnName column) {
  // Keyed by stage and wave, so the answer changes once the engine has moved on to another wave.
  return lookupDataTable("Battle", column, fight.stage_info->id, fight.wave_id);
}

// Its health stands at the top of the screen.
bool isBoss(const battle::Unit* unit) {
  return unit->info.hpLayers != 0 && unit->isAlive();
}

}  // namespace

// The members are built in the order of their declaration: ownEngine comes before fight, which
// refers to what it holds. The empty node gives ccScene() something to answer until reset() has
// run.
BattleScene::BattleScene(std::shared_ptr<battle::BattleEngine> engine, BattleModeInfo mode)
    : SceneObject("battle"),
      levelBefore(player.getLevel()),
      ownEngine(std::move(engine)),
      fight(*ownEngine),
      mode(std::move(mode)),
      node(make<engine::Scene>()) {}

// Also covers a scene that never reached the screen: when the set-up throws in startBattle(), the
// engine would otherwise keep a pointer to a dead view.
BattleScene::~BattleScene() {
  letGo();
}

// The engine stays readable, but nobody is drawn any more.
void BattleScene::letGo() {
  // Another battle may have taken the engine over already, since startBattle() sets the view
  // before it replaces the old screen. The units then carry the figures of that scene, which must
  // stay.
  if (fight.view != this) return;
  fight.view = nullptr;
  for (battle::Unit* unit : fight.unit_list) {
    unit->actor = nullptr;
    unit->heroPanel = nullptr;
  }
  for (battle::Npc* npc : fight.npc_list) npc->actor = nullptr;
}

void BattleScene::OnPopScene() {
  // While nextBattle() puts the scene in its own place the battle goes on; letting go here would
  // strip the new wave of its view and its figures.
  if (changingWave) return;
  letGo();
  // A result takes the place of an open pause menu, too.
  resetMusicVolume();
}

// --- building the screen ---

void BattleScene::reset() {
  actor_list.clear();
  effect_list.clear();
  ui_list.clear();
  ballSlots.clear();
  // A lock left over from the last wave would keep the new one standing still.
  pause_locks.clear();
  beginSoundUpdate();
  musicStarted = false;
  // Stands for no sync yet. With the old number left, syncActors() would pass over the new wave
  // whenever the engine's ticks were still the same.
  lastSync = -1;

  node = make<engine::Scene>();
  background_layer = make<Layer>();
  main_layer = make<Layer>();
  top_layer = make<Layer>();
  ui_layer = make<Layer>();
  double z = 0;
  // The layers get z 0 to 3 in this order, so the interface covers the field.
  for (const auto& layer : {background_layer, main_layer, top_layer, ui_layer}) node->addChild(layer, z++);
  setKeyBack(node, goBack);
  addBackground();

  const int stars = getStageStar(player, fight.stage_info->id);
  ScreenControls offered = controlsOf(getCurrentMode(fight), stars);
  if (mode.watched) {
    offered.pause = true;  // the way out
    offered.automatic = ScreenControls::Auto::Hidden;
  }
  // This replaces the whole set, even what a watched battle got above. What isn't named falls back
  // to the defaults of ScreenControls, so speed, wave mark and markers are off as well.
  if (mode.skip) offered = {.pause = false, .automatic = ScreenControls::Auto::Hidden, .clock = false};
  if (std::any_of(fight.unit_list.begin(), fight.unit_list.end(), isBoss)) offered.waveMark = false;
  addHeroPanels();
  markers = std::make_unique<BattleMarkers>(*this, offered);
  killing_board = std::make_unique<KillingBoard>(ui_layer);
  texts = std::make_unique<FloatingTexts>(fight, ui_layer, actor_list);
  controls = std::make_unique<BattleControls>(*this, offered);
  // The choice lives in the scene and outlasts the wave, whereas the controls are new and have to
  // be told.
  controls->setAutoCombat(auto_combat);

  // Comes before the loop below, which loads only for units that have a figure.
  syncActors();
  for (const battle::Unit* unit : fight.unit_list) {
    if (unit->actor) preload(*unit);
  }
  addBossBars();
  // Everybody stands in place before the first frame is drawn.
  updateFigures(0);
}

void BattleScene::addBackground() {
  background = createSprite(art + waveValue(fight, "Background Pic").text());
  background->setFlipX(waveValue(fight, "H Flip").flag());
  background->setAnchor(0, 0.5);
  background->setPosition(0, 240);
  background_layer->addChild(background);
}

void BattleScene::addHeroPanels() {
  // Who defended in a fight that is shown again looks at it from the other side.
  const bool defended = mode.replay && mode.replay->opponent.userId == getUserid();
  const int side = defended ? battle::emCampEnemy : battle::emCampPlayer;
  auto row = make<Node>();
  row->setPosition(70, 5);
  ui_layer->addChild(row);
  std::vector<std::shared_ptr<HeroPanel>> panels;
  for (battle::Unit* unit : fight.unit_list) {
    if (unit->camp != side || !unit->isHero() || unit->config.is_summoned) continue;
    auto panel = std::make_shared<HeroPanel>(*unit, *this);
    unit->heroPanel = panel;
    row->addChild(panel->node);
    ui_list.push_back(panel);
    panels.push_back(panel);
  }
  // The first hero, who fights in front, stands at the right.
  for (size_t i = 0; i < panels.size(); ++i) {
    // Three panels stand at 3.5, 2.5 and 1.5 widths, plus 10; five stand at 4.5 down to 0.5.
    // However many there are, the row keeps its middle at 2.5 widths plus 10.
    panels[i]->node->setPosition(HeroPanel::width * (panels.size() / 2.0 - double(i) + 2) + 10, 15);
  }
}

void BattleScene::addBossBars() {
  const auto room = [] { return 397 - 2 * getDisplayVertex().left; };
  for (const battle::Unit* unit : fight.unit_list) {
    if (!isBoss(unit)) continue;
    auto bar = std::make_shared<BigHpBar>(*unit, room());
    keepAtEdges(bar->node, [](const DisplayVertex& edges) { return Point{375, bossBarHeight(edges)}; });
    // The capture keeps the room for which the bar was built, while room() is asked anew. A bar
    // built for 400 shrinks to 0.75 when 300 are left, and stays at 1 when there are 500.
    engine::director().followWindow(
        bar->node, [room, built = room()](Node& node) { node.setScale(std::min(1.0, room() / built)); });
    ui_layer->addChild(bar->node);
    ui_list.push_back(bar);
  }
}

void BattleScene::pauseBattle(const std::string& reason) {
  // The locks are a set: holding twice for one reason is undone by a single resumeBattle(), but
  // two different reasons must both be given back before the battle goes on.
  pause_locks.insert(reason);
  if (controls) controls->updateSkipButton();
  for (const auto& figure : actor_list) {
    // Figures get no update during a pause, so a recoil under way would stand still halfway.
    if (auto* unit = dynamic_cast<UnitFigure*>(figure.get())) unit->endRecoil();
  }
}

// --- frames ---

void BattleScene::update(double dt) {
  // Doubled for the whole frame, so that figures, effects and widgets keep pace with the engine.
  if (speed == Speed::Double) dt *= 2;
  if (!paused()) {
    // The engine goes first: whoever enters in this step gets a figure from syncActors() and is
    // placed by updateFigures() within the same frame.
    fight.update(dt);
    beginSoundUpdate();
    texts->showWords();
    syncActors();
    updateFigures(dt);
    updateEffects(dt);
    controls->updateNextWave(dt);
  }
  // From here on everything runs during a pause too: widgets still get their time while engine,
  // figures and effects stand still.
  startMusic();
  updateWidgets(dt);
  controls->updateTimer();
  controls->updateSkipButton();
}

void BattleScene::startMusic() {
  // reset() runs before the scene is put on the screen, so the music waits for a running node. As
  // reset() clears the flag, playMusic() is called once for each wave.
  if (musicStarted || !node->isRunning()) return;
  musicStarted = true;
  playMusic(music("chapter" + std::to_string(stageProfile(fight.stage_info->id)->chapter)));
  // Each goes on under the result, until the player does.
  for (const char* result : {"win", "lose"}) prepareEffect(sound("battle", result));
}

void BattleScene::addFigure(const std::shared_ptr<FieldFigure>& figure) {
  actor_list.push_back(figure);
  main_layer->addChild(figure->node);
}

void BattleScene::syncActors() {
  // Without a new tick the search for newcomers and the spreading are skipped.
  if (lastSync == fight.ticks) return;
  lastSync = fight.ticks;
  for (battle::Unit* unit : fight.foreachAliveUnit(battle::emCampBoth)) {
    if (unit->actor) continue;
    auto figure = std::make_shared<UnitFigure>(*unit, *this);
    unit->actor = figure;
    figure->usePuppet();
    addFigure(figure);
  }
  for (battle::Npc* npc : fight.npc_list) {
    if (npc->actor) continue;
    auto figure = std::make_shared<PartFigure>(*npc);
    npc->actor = figure;
    npc->setAction(npc->bornActionName, true);
    addFigure(figure);
  }
  spreadFigures(battle::emCampPlayer);
  spreadFigures(battle::emCampEnemy);
}

void BattleScene::spreadFigures(int camp) {
  std::vector<UnitFigure*> figures;
  std::vector<battle::Point> places;
  for (const battle::Unit* unit : fight.foreachAliveUnit(camp)) {
    auto* figure = dynamic_cast<UnitFigure*>(unit->actor.get());
    // Whoever is left out here neither steps back nor makes others do so. Both lists grow
    // together, so that steps[i] belongs to figures[i]; stepsBack() has to answer one step for
    // each place.
    if (!figure || !figure->followsUnit()) continue;
    figures.push_back(figure);
    places.push_back(unit->position);
  }
  const std::vector<double> steps = stepsBack(places);
  for (size_t i = 0; i < figures.size(); ++i) figures[i]->setStepBack(steps[i]);
}

void BattleScene::updateFigures(double dt) {
  // The finished leave before the others are updated. Dropping them from the list isn't enough,
  // because the layer holds their nodes as well.
  std::erase_if(actor_list, [](const std::shared_ptr<FieldFigure>& figure) {
    if (figure->model().terminated) figure->node->removeFromParent();
    return figure->model().terminated;
  });
  for (const auto& figure : actor_list) {
    // A frozen figure stays in the list and on the screen, just as it last stood.
    if (!figure->model().frozen_actor) figure->update(dt);
  }
}

void BattleScene::updateEffects(double dt) {
  // The condition also does the work of the frame, which holds because erase_if asks it exactly
  // once for each effect. The root is taken off rather than the player, since a chain link sits
  // inside a clip.
  std::erase_if(effect_list, [dt](const Effect& effect) {
    if (effect.follow) effect.follow();
    effect.player->update(dt);
    if (effect.player->isTerminated()) effect.root->removeFromParent();
    return effect.player->isTerminated();
  });
}

// Goes by index and asks for the size each time, because a push_back may move the list and break
// iterators. Newcomers get their first update in the same frame, and nothing is erased until the
// loop is over.
void BattleScene::updateWidgets(double dt) {
  // A widget may add others.
  for (size_t i = 0; i < ui_list.size(); ++i) ui_list[i]->update(dt);
  std::erase_if(ui_list, [](const std::shared_ptr<BattleWidget>& widget) { return widget->terminated; });
}

// --- leaving and going on ---

void BattleScene::exit() {
  speed = Speed::Common;
  // Told while this scene is still the engine's view; after letGo() there would be nobody to hear
  // of the end. A battle that is over keeps its result.
  if (!fight.stage_ended) fight.exitStage(battle::resultQuit, true);
  stopBattleSound();
  playMusic(music("map"));
  leaveScene(*this);
  tellNewLevel(levelBefore);
}

double BattleScene::walkToNextBattle() {
  double longest = 0;
  for (battle::Unit* unit : fight.foreachAliveUnit(battle::emCampPlayer)) {
    auto* figure = dynamic_cast<UnitFigure*>(unit->actor.get());
    if (!figure) continue;
    figure->gotoNextBattle();
    const double pace = unit->info.walkSpeed * UnitFigure::next_battle_walk_speeder;
    // A hero 500 short of the right edge at a pace of 250 takes 2 seconds, and the slowest
    // decides. One without pace is not waited for, and with nobody left the answer is 0.
    if (pace > 0) longest = std::max(longest, (fight.stage_rect.maxX - unit->position.x) / pace);
  }
  return longest;
}

void BattleScene::nextBattle() {
  // This is called by an action of the screen that it replaces.
  const auto self = shared_from_this();
  // reset() puts a new node in place of the one whose action is running. This copy keeps the old
  // one alive to the end of the function, as self does for the scene.
  const std::shared_ptr<engine::Scene> old = node;
  // Must come before reset(), which builds from the units and the wave it finds in the engine.
  fight.nextBattle();
  reset();
  changingWave = true;
  replaceScene(self);
  changingWave = false;
}

void BattleScene::onExit(const battle::BattleExit& exit, bool playerLeft) {
  // Widgets are still updated after the end and should not run at double pace under the result.
  speed = Speed::Common;
  endBattle(*this, exit, playerLeft);
}

void BattleScene::showNextButton() {
  mode.watched ? controls->goToNextWave() : controls->showNextButton();
}

void BattleScene::addTimeOutUI() {
  auto banner = createSprite(art + "battletext/battletext_timeover.png");
  banner->setPosition(400, 300);
  banner->setScale(0);
  banner->run(engine::easeExponentialOut(engine::scaleTo(0.2, 1)));
  ui_layer->addChild(banner);
}

// --- moments of the battle ---

void BattleScene::onEnterStage(int stageId, int waveId) {
  if (mode.watched) return;
  // guard() keeps the timer from calling into a scene that has gone within the 2.5 seconds.
  ListenTimer(Timer::Once(2.5), guard([this, stageId, waveId](const EventArguments&) {
                // Whoever has left or won by now gets no word of it.
                if (getCurrentScene().get() != this || fight.stage_ended) return;
                FireEvent("EnterBattleStage", {stageId, waveId});
              }));
}

void BattleScene::onUnitDie(battle::Unit& unit, battle::Unit*) {
  // Copied at once, as the unit may be gone when the second event fires. The timer holds only
  // these values and nothing of the scene, so it needs no guard().
  const std::vector<Value> who{unit.tid, unit.camp, unit.name};
  FireEvent("UnitDie", who);
  ListenTimer(Timer::Once(1), [who] { FireEvent("UnitDieDelay", who); });
}

void BattleScene::onManualSkill() {
  endTeach("useSkill");
}

void BattleScene::onSceneFreezeBegin() {
  background->setColor({96, 96, 96});
  constexpr double dark = 0.4;
  for (Effect& effect : effect_list) {
    // An effect that is dark already is passed over. Darkened twice it would stand at 0.4 * 0.4 =
    // 0.16, and lightening it once would bring back only 0.4.
    if (std::exchange(effect.frozen, true)) continue;
    effect.player->setActionSpeeder(0);
    effect.player->tintBy(dark, dark, dark);
  }
}

void BattleScene::onSceneFreezeEnd() {
  background->setColor({});
  // The inverse of the 0.4 above: 0.4 * 2.5 = 1 restores the old colour.
  constexpr double light = 2.5;
  for (Effect& effect : effect_list) {
    // Effects added during the freeze were never darkened and would come out too bright.
    if (!std::exchange(effect.frozen, false)) continue;
    effect.player->setActionSpeeder(1);
    effect.player->tintBy(light, light, light);
  }
}

// --- the field ---

void BattleScene::addProjectile(battle::Projectile& projectile) {
  auto figure = std::make_shared<MissileFigure>(projectile);
  projectile.actor = figure;
  addFigure(figure);
}

void BattleScene::addEffect(const std::shared_ptr<AnimationPlayer>& effect, double layer) {
  // The player is its own root here and follows nobody.
  effect_list.push_back({effect, effect, {}});
  layerOf(layer)->addChild(effect, effect->z());
}

const std::shared_ptr<Layer>& BattleScene::layerOf(double layer) const {
  // Whatever is neither below 0 nor exactly 0 or 1 lands in the interface, so 0.5 does too.
  return layer < 0 ? background_layer : layer == 0 ? main_layer : layer == 1 ? top_layer : ui_layer;
}

void BattleScene::playEffectOnScene(std::string_view name, battle::Point position, battle::Point scale,
                                    double height, double layer) {
  // The ending is cut off before the lookup: "bolt.cha" is asked for as "bolt".
  if (name.ends_with(".cha")) name.remove_suffix(4);
  auto effect = createFcaNode(std::string(name));
  constexpr battle::Point middle{400, 0};
  // The place that was asked for is dropped, for the depth below as well; only the height still
  // counts.
  if (effect->coversField()) position = middle;
  effect->setPosition(toViewPosition(position, height));
  // Multiplied, so that a scale the effect brings along is kept: 0.5 of its own and 2 from the
  // caller give 1.
  effect->setScale(effect->scaleX() * scale.x, effect->scaleY() * scale.y);
  // Set before addEffect(), which hands this z to the layer.
  effect->setZ(depthOf(position));
  if (effect->isHeavy()) startCameraShakeAnimationY(6, 0.12, 4);
  addEffect(effect, layer);
}

void BattleScene::addChainLink(const battle::ChainLink& link, battle::EffectLayer layer) {
  std::string_view name = link.effect;
  if (name.ends_with(".cha")) name.remove_suffix(4);
  auto bolt = createFcaNode(std::string(name));
  auto clip = make<engine::ClipLayer>();
  clip->addChild(bolt);
  layerOf(layer)->addChild(clip);
  // The bolt is longer than the field; what is seen of it ends where the one it strikes is now.
  const Point start = toViewPosition(link.start, link.startHeight);
  bolt->setPosition(start);
  // Plain pointers will do, because the Effect that keeps this function also holds bolt and clip.
  const auto follow = [bolt = bolt.get(), clip = clip.get(), start, target = link.target] {
    constexpr double margin = 16;
    // With a unit scale of 1 and a runtime scale of 1.5 the bolt aims 72 above the ground.
    const double middle = 48 * target->getUnitScale() * target->getRuntimeScale().y;
    const Point end = toViewPosition(target->position, middle);
    // A target 100 to the right and 100 higher in y gives -45 degrees. The scale below takes only
    // its sign from the direction, so running this every frame doesn't flip the bolt to and fro.
    bolt->setRotation(-std::atan2(end.y - start.y, end.x - start.x) * degrees);
    // What flies to the left does not hang upside down.
    bolt->setScale(bolt->scaleX(), std::copysign(bolt->scaleY(), end.x - start.x));
    // From (100, 200) to (300, 150) the window starts at (100, 134) and measures 200 by 82. The
    // margin leaves a level bolt a window 32 high instead of none.
    clip->setClipRect({std::min(start.x, end.x), std::min(start.y, end.y) - margin, std::abs(end.x - start.x),
                       std::abs(end.y - start.y) + 2 * margin});
  };
  // Run once now, so that the bolt already lies right when it is first drawn.
  follow();
  effect_list.push_back({bolt, clip, follow});
}

void BattleScene::startCameraShakeAnimationY(double maxHeight, double time, int count) {
  engine::director().shakeVertical(maxHeight, time, count);
}

void BattleScene::PopupCreate(battle::Unit& over, std::string_view text, std::string_view colour,
                              bool critical, std::string_view style) {
  // The view is set before the engine's set-up, so a text may come before reset() has built the
  // place for it; it is then dropped.
  if (texts) texts->add(over, text, colour, critical, style);
}

void BattleScene::showKillingInfo(const battle::Unit& killer, const battle::Unit& victim) {
  killing_board->showKillingInfo(killer, victim);
}

// --- gold and chests ---

void BattleScene::addGold(int amount) {
  markers->addGold(amount);
}

void BattleScene::addLootMarker(int amount) {
  markers->addLootMarker(amount);
}

void BattleScene::showMonsterLoots(int wave, battle::Unit& monster, double lost, double lostBefore) {
  if (mode.watched) return;
  std::vector<int> items;
  // The shares are handed on as percentages: 0.3 lost after 0.1 before becomes 30 and 10.
  for (const Loot& loot :
       getHpLootOfMonster(player, wave, monster.monster_idx, lost * 100, lostBefore * 100)) {
    items.push_back(loot.id);
  }
  dropLoots(items, monster);
}

void BattleScene::showMonsterLoots(int wave, battle::Unit& monster) {
  if (mode.watched) return;
  std::vector<int> items;
  for (const Loot& loot : getStageLootOfMonster(player, wave, monster.monster_idx)) {
    items.push_back(loot.id);
  }
  dropLoots(items, monster);
}

void BattleScene::dropLoots(const std::vector<int>& items, const battle::Unit& monster) {
  int index = 0;
  for (int id : items) {
    // All chests start from the place of the monster; the index, counted from 1, tells them apart.
    auto chest = std::make_shared<LootChest>(id, monster.position, ++index, *this);
    ui_layer->addChild(chest->node);
    ui_list.push_back(chest);
  }
}

void BattleScene::autoCollectLoots(double delay) {
  for (const auto& widget : ui_list) {
    // Three chests without a delay are collected after 0, 1/6 and 2/6 of a second. What is passed
    // over here takes up no time in the row.
    auto* chest = dynamic_cast<LootChest*>(widget.get());
    if (!chest || chest->terminated) continue;
    chest->collectLater(delay);
    delay += 1.0 / 6;
  }
}

// --- energy balls ---

void BattleScene::BallCreate(battle::Unit& deliverer, std::string_view kind, int ball, int place,
                             double duration, battle::Skill* skill, bool fromLaunchPoint) {
  // Without a skill, or when the launch point isn't wanted, the ball starts at the deliverer's
  // place at height 0.
  Ball::Drop drop{kind, ball, place, duration, deliverer.position, 0};
  if (skill && fromLaunchPoint) {
    const battle::LaunchPoint start = skill->launchPoint();
    drop.from = start.position;
    drop.height = start.height;
  }
  auto view = std::make_shared<Ball>(deliverer, drop, *this);
  // A number that is used again now leads to the new ball; the earlier one stays in ui_list until
  // it terminates.
  ballSlots[ball] = view;
  ui_layer->addChild(view->node, 100);
  ui_list.push_back(view);
}

void BattleScene::tapBall(int ball, int slot) {
  // A tap on a number that is no longer in the map does nothing.
  if (auto found = ballSlots.find(ball); found != ballSlots.end()) found->second->onTapped2(slot);
}

void BattleScene::removeBall(int ball) {
  auto found = ballSlots.find(ball);
  // One on its way to the collector arrives.
  if (found == ballSlots.end() || found->second->collected()) return;
  // The mark lets updateWidgets() drop the ball later, so the node is hidden right away. The erase
  // comes last, because it ends the use of found.
  found->second->terminated = true;
  found->second->node->setVisible(false);
  ballSlots.erase(found);
}

void BattleScene::removeAllBall() {
  for (const auto& [index, ball] : ballSlots) {
    auto effect = createFcaNode("eff_UI_Kael_pickball_" + ball->kind());
    effect->setPosition(ball->node->position());
    addEffect(effect, battle::layerInterface);
    ball->node->setVisible(false);
  }
}

// --- loading ahead ---

void BattleScene::PreloadPuppetRcs(std::string_view resource) {
  // Without ui:: the name would mean this very method, which would then call itself without end.
  // The same holds for the two below.
  ui::PreloadPuppetRcs(resource);
}
void BattleScene::PreloadPuppetRcsByUnitId(int unitId) {
  ui::PreloadPuppetRcsByUnitId(unitId);
}
void BattleScene::preloadEffect(std::string_view name) {
  ui::preloadEffect(name);
}

// --- the battle of this client ---

const std::shared_ptr<battle::BattleEngine>& clientEngine() {
  struct LastBattle {
    LastBattle() {
      // The engine is looked up when the state is read, not now: this constructor runs inside the
      // first clientEngine(), which has nothing to answer yet.
      provideState("battle", [] { return battle::battleState(*clientEngine()); });
    }
    const std::shared_ptr<battle::BattleEngine> engine = std::make_shared<battle::BattleEngine>();
  };
  return player.remembered<LastBattle>().engine;
}

std::shared_ptr<BattleScene> startBattle(const battle::BattleSetup& setup, BattleModeInfo mode, bool onTop) {
  auto scene = std::make_shared<BattleScene>(clientEngine(), std::move(mode));
  battle::BattleEngine& fight = scene->simulation();
  // Set before enter(), so that the engine has its view during the set-up, and an older scene on
  // the same engine sees that it is no longer the view.
  fight.view = scene.get();
  // When this throws, nothing has been pushed or replaced yet, and the new scene unties itself
  // from the engine as it is destroyed.
  fight.enter(setup);
  scene->reset();
  if (onTop) {
    pushScene(scene);
  } else {
    replaceScene(scene);
  }
  return scene;
}

}  // namespace qv::ui
