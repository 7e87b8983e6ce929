/*
 * Carries a dropped chest from the monster to the loot counter. `update` first keeps it hidden,
 * then moves it along an arc until its time is used up, after which it lies still. A tap or the
 * automatic collection sends a picture flying to the marker, and the counter rises when that
 * arrives. Both set `terminated` through `leave`, so a chest is collected once.
 */
#include "screens/battle/lootchest.h"

#include "engine/director.h"
#include "screens/battle/battlescene.h"
#include "ui/widget/itemicon.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

constexpr Point markerPlace{157, 445};
constexpr double chestGravity = 1000;
constexpr double iconLength = 56;

}  // namespace

// The index spreads the chests of one monster: the first moves right at 100 a second, the second
// at 200. The negative y brings them nearer to the viewer.
LootChest::LootChest(int itemId, battle::Point from, int index, BattleScene& scene)
    : id(itemId), node(make<Node>()), scene(scene), position(from), velocity{100.0 * index, -100} {
  glow();
  button = make<engine::MenuItem>(createSprite(art + "chest1.png"));
  button->setHandler([this] { onTapped(); });
  node->addChild(make<engine::Menu>(std::vector{button}), 1);
  node->setPosition(toViewPosition(position, height));
  node->setVisible(false);
}

void LootChest::glow() {
  using namespace engine;
  auto halo = createSprite(art + "chest_holo.png");
  halo->setOpacity(96);
  halo->run(repeatForever(sequence({fadeIn(0.5), fadeTo(0.5, 96)})));
  node->addChild(halo, -1);
  auto shine = createSprite(art + "shine.png");
  shine->setOpacity(96);
  shine->setRotation(30);
  shine->run(repeatForever(spawn({sequence({fadeIn(0.5), fadeOut(0.5)}), rotateBy(1, 60)})));
  node->addChild(shine, -1);
}

void LootChest::update(double dt) {
  if (terminated || life <= 0) return;
  // Two spans follow each other: 0.6 seconds hidden, then 0.6 seconds of flight. Movement starts
  // only when the first is over.
  fallen -= dt;
  node->setVisible(fallen <= 0);
  if (fallen > 0) return;
  life -= dt;
  // Bounces back from the right edge, and faster: 200 becomes -300. The check for a rightward
  // speed keeps it from turning round again while it is still beyond the line.
  if (position.x > getDisplayVertex().right - 15 && velocity.x > 0) velocity.x *= -1.5;
  position = battle::qvpAdd(position, battle::qvpMult(velocity, dt));
  // Starting at 300 upwards with a pull of 1000, it is highest after 0.3 seconds, at about 45, and
  // after the 0.6 seconds of its flight it is back near 0.
  height += zSpeed * dt;
  zSpeed -= chestGravity * dt;
  node->setPosition(toViewPosition(position, height));
}

void LootChest::flyToMarker(const NodePtr& sprite, const ActionPtr& before) {
  using namespace engine;
  sprite->setPosition(node->position());
  // The sprite hangs on the screen's layer and not on the chest's node, which `leave` removes
  // right after this call.
  scene.uiLayer()->addChild(sprite);
  std::vector<ActionPtr> steps;
  if (before) steps.push_back(before);
  steps.push_back(spawn({moveTo(0.3, markerPlace), fadeOut(0.3), scaleBy(0.3, 0.5)}));
  // Counts only after the flight of 0.3 seconds, so the number changes as the picture reaches the
  // marker.
  steps.push_back(call(scene.guard([&scene = scene] { scene.addLootMarker(1); })));
  steps.push_back(removeSelf());
  sprite->run(sequence(std::move(steps)));
}

void LootChest::onTapped() {
  if (terminated) return;
  playEffect(sound("battle", "clickLoot"));
  auto open = createSprite(art + "chestopen1.png");
  open->setPosition(node->position());
  scene.uiLayer()->addChild(open);
  open->run(engine::sequence({engine::fadeOut(0.3), engine::removeSelf()}));
  flyToMarker(readequip::createIcon(id, iconLength), engine::easeOut(engine::moveBy(0.3, {0, 70}), 4));
  leave();
}

void LootChest::onAutoCollect() {
  if (terminated) return;
  playEffect(sound("", "autoCollectLoot"));
  flyToMarker(createSprite(art + "chest1.png"));
  leave();
}

void LootChest::collectLater(double seconds) {
  node->run(engine::sequence({engine::delay(seconds), engine::call(lifetime.guard([this] {
                                // Taps are shut off before the chest is collected by itself.
                                button->setEnabled(false);
                                onAutoCollect();
                              }))}));
}

void LootChest::leave() {
  terminated = true;
  node->removeFromParent();
}

}  // namespace qv::ui
