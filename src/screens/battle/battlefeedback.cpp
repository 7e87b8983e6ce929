/*
 * Shows during a battle what is won and who has fallen. BattleMarkers keeps no counts of its own:
 * it adds to the simulation's totals and writes them into the header. KillingBoard holds at most
 * two tips in a queue, the oldest in front; a tip leaves when its own actions end or when a third
 * one pushes it out, and both ways run through dropOldest, which moves the next tip up.
 */
#include "screens/battle/battlefeedback.h"

#include "battle/engine.h"
#include "core/text.h"
#include "core/writing.h"
#include "engine/director.h"
#include "engine/shader.h"
#include "player/hero.h"
#include "screens/battle/battlescene.h"
#include "tables/units.h"
#include "view/geometry.h"
#include "view/numbers.h"
#include "view/placement.h"

namespace qv::ui {

// --- the header ---

BattleMarkers::BattleMarkers(BattleScene& scene, const ScreenControls& offered) : scene(scene) {
  if (offered.waveMark) {
    auto wave_mark = make<Node>();
    wave_mark->setPosition(380, 440);
    createNumbers(wave_mark, std::to_string(scene.simulation().wave_id) + "/3");
    scene.uiLayer()->addChild(wave_mark);
  }
  if (!offered.markers) return;
  goldmarker = addMarker("goldicon_small.png", 100, 110, goldmarker_text);
  lootmarker = addMarker("chest_small.png", 85, 210, lootmarker_text);
  // Adding 0 writes the totals that the simulation already has, without the jump.
  addGold(0);
  addLootMarker(0);
}

// Fills text with an empty sprite for showCount. The anchor is the right edge, so the gold marker
// spans 10 to 110 from the left edge of the window and the loot marker 125 to 210.
std::shared_ptr<NineSlice> BattleMarkers::addMarker(const std::string& icon, double width, double rightEdge,
                                                    std::shared_ptr<Sprite>& text) {
  constexpr double height = 44;
  auto marker = createScale9Sprite(art + "battle_number_bg.png");
  marker->setContentSize({width, height});
  marker->setAnchor(1, 0.5);
  keepAtEdges(marker, [rightEdge](const DisplayVertex& edges) {
    return Point{rightEdge + edges.left, headerHeight(edges)};
  });
  scene.uiLayer()->addChild(marker);
  auto picture = createSprite(art + icon);
  picture->setAnchor(1, 0.5);
  picture->setPosition(width - 4, height / 2);
  marker->addChild(picture);
  text = make<Sprite>();
  text->setCascadeOpacity(true);
  marker->addChild(text);
  return marker;
}

namespace {

// Digits that jump when their number has grown.
void showCount(const std::shared_ptr<Sprite>& text, const std::string& count, double spacing, Point place,
               bool grown) {
  const Size size = createNumbers(text, count, spacing);
  text->setContentSize({size.width, 0});
  text->setPosition(place);
  if (!grown) return;
  // A running jump is cut off, so gains in quick succession start each time from 1.25 and end at
  // 1.
  text->stopAllActions();
  text->setScale(1.25);
  text->run(engine::scaleTo(0.1, 1));
}

}  // namespace

void BattleMarkers::addGold(int amount) {
  // Without a marker on the screen the total is not raised either.
  if (!goldmarker) return;
  scene.simulation().gold_count += amount;
  showCount(goldmarker_text, formatNumWithComma(scene.simulation().gold_count), -3, {33, 22}, amount > 0);
}

void BattleMarkers::addLootMarker(int amount) {
  if (!lootmarker) return;
  scene.simulation().loot_count += amount;
  showCount(lootmarker_text, formatNumWithComma(scene.simulation().loot_count), -2, {25, 22}, amount > 0);
  if (amount <= 0) return;
  auto halo = createSprite(art + "holo.png");
  halo->setPosition(24, 24);
  halo->setScale(0.4);
  lootmarker->addChild(halo, -1);
  halo->run(engine::sequence(
      {engine::spawn({engine::scaleTo(0.3, 1.2), engine::fadeOut(0.3)}), engine::removeSelf()}));
}

// --- kills ---

namespace {
constexpr double iconSize = 40;
constexpr size_t longestBoard = 2;
}  // namespace

KillingBoard::KillingBoard(const NodePtr& uiLayer) : board(make<Node>()) {
  board->setPosition(675, 320);
  uiLayer->addChild(board);
}

std::shared_ptr<Sprite> KillingBoard::iconOf(const battle::Unit& unit) {
  const auto profile = unitProfile(unit.tid);
  auto icon = createSprite(profile ? profile->portrait : "");
  fixNodeSize(icon, {iconSize, iconSize});
  icon->setAnchor(0, 0);
  icon->setCascadeOpacity(true);
  icon->setCascadeColor(true);
  // Only units in the player's camp show their own rank; the others get the frame of rank 1.
  const int rank = unit.camp == battle::emCampPlayer ? unit.rank : 1;
  auto frame = createSprite(Hero::getIconFrameByRank(rank));
  const Size size = icon->contentSize();
  fixNodeSize(frame, size);
  frame->setPosition(size.width / 2, size.height / 2);
  icon->addChild(frame);
  return icon;
}

void KillingBoard::showKillingInfo(const battle::Unit& killer, const battle::Unit& victim) {
  using namespace engine;
  auto tip = make<Sprite>();
  tip->setCascadeOpacity(true);
  tip->addChild(iconOf(killer));
  auto fallen = iconOf(victim);
  fallen->setPosition(60, 0);
  tip->addChild(fallen);
  tip->setOpacity(0);
  board->addChild(tip);
  tips.push_back(tip);
  if (tips.size() > longestBoard) dropOldest(true);
  // The actions below lift it by 20: a lone tip goes from 25 to 45, a second one from -20 to 0.
  // When the first leaves, dropOldest lifts the second by 45 to that same height.
  tip->setPosition(0, tips.size() > 1 ? -20 : 25);

  // The tip is held weakly, since its own action holds this call and would otherwise keep it
  // alive. Only a tip that is still in front is dropped, so a call can't take out another one.
  const auto end = lifetime.guard([this, tip = std::weak_ptr<Sprite>(tip)] {
    if (!tips.empty() && tips.front() == tip.lock()) dropOldest(false);
  });
  tip->run(
      sequence({spawn({fadeIn(0.5), moveBy(0.2, {0, 20})}), delay(2), fadeOut(1), call(end), removeSelf()}));
  tip->run(
      sequence({delay(0.5), call([tip = std::weak_ptr<Sprite>(tip), fallen = std::weak_ptr<Sprite>(fallen)] {
                  if (tip.lock() && fallen.lock()) strike(tip.lock(), fallen.lock());
                })}));
}

// Needs at least one tip. A tip at its own end removes itself in the last step of its actions; a
// pushed one has lost these and gets its removal here.
void KillingBoard::dropOldest(bool pushed) {
  using namespace engine;
  const std::shared_ptr<Sprite> oldest = tips.front();
  tips.pop_front();
  if (pushed) {
    oldest->stopAllActions();
    oldest->run(sequence({spawn({fadeOut(0.15), moveTo(0.5, {0, 100})}), removeSelf()}));
  }
  if (!tips.empty()) tips.front()->run(moveBy(0.2, {0, 45}));
}

// A flash over the fallen, who shakes and turns grey.
void KillingBoard::strike(const NodePtr& tip, const std::shared_ptr<Sprite>& victim) {
  std::vector<std::string> frames;
  for (int number = 1; number <= 8; ++number) {
    // Runs from killing/NO-0001.png to killing/NO-0008.png.
    frames.push_back(art + fillPatterns("killing/NO-%04i.png", {number}));
  }
  const FrameAnimation flash = createFrameAnim(frames);
  const Size size = flash.sprite->contentSize();
  flash.sprite->setScale(size.width / iconSize * 0.4, size.height / iconSize * 0.5);
  flash.sprite->setPosition(72, 20);
  tip->addChild(flash.sprite, 1);
  std::vector<ActionPtr> shake;
  // The steps add up to 0, so after 0.24 seconds the victim is back where the shaking began.
  for (double side : {5.0, -8.0, 6.0, -3.0}) shake.push_back(engine::moveBy(0.06, {side, 0}));
  victim->run(engine::sequence(std::move(shake)));
  // The grey comes after the last picture of the flash. The victim may be gone by then, so he is
  // held weakly.
  flash.sprite->run(engine::sequence({flash.action, engine::call([victim = std::weak_ptr<Sprite>(victim)] {
                                        engine::KorvaxLoadShader("GrayScalingShader");
                                        if (auto fallen = victim.lock()) setSpriteGray(fallen);
                                      }),
                                      engine::removeSelf()}));
}

}  // namespace qv::ui
