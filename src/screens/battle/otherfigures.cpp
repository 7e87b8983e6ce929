/*
 * Draws the things on the field that are not fighters: missiles and the separate parts of a boss.
 * The constructors choose the pictures or animations, and `update` places them each frame from the
 * battle's model. Missiles are moved on between two engine ticks, so they glide at the screen's
 * rate; parts are drawn at the place the model has now.
 */
#include "screens/battle/otherfigures.h"

#include <algorithm>
#include <cmath>

#include "battle/engine.h"

namespace qv::ui {

// --- missiles ---

MissileFigure::MissileFigure(battle::Projectile& missile) : missile(missile) {
  const std::string art(missile.skill.info->tileArt);
  if (art.ends_with(".cha")) {
    // The animation's name is the file's name without the four characters of its ending.
    animation = createFcaNode(art.substr(0, art.size() - 4));
    animation->setAction("Loop");
    animation->setLoop(true);
    node->addChild(animation);
  } else if (!art.empty()) {
    picture = createSprite(art);
    node->addChild(picture);
  }
  // What an ultimate throws is told from everyday missiles. Ships are large as they are, and volleys many.
  constexpr double everydayWidth = 80;
  constexpr size_t volley = 4;
  // A wide picture gets a wake behind it, and the same width keeps it from the enlarged trail
  // further down.
  if (picture && picture->contentSize().width > everydayWidth) {
    animation = createFcaNode("eff_wake");
    animation->setAction("Loop");
    animation->setLoop(true);
    animation->setPosition(-picture->contentSize().width * 0.3, -picture->contentSize().height * 0.4);
    node->addChild(animation, -1);
  }
  const battle::Skill& skill = missile.skill;
  if (!skill.info->manual || !picture || picture->contentSize().width > everydayWidth) return;
  // With four or more events in the present phase the skill counts as a volley, and its missiles
  // stay plain.
  if (skill.current_phase && skill.current_phase->event_list.size() >= volley) return;
  constexpr int copies = 3;
  picture->setScale(1.8);
  // Each copy is smaller, paler and further behind: the first has scale 1.5, offset -26 and
  // opacity 110, the third 0.9, -78 and 30. Negative z puts them behind the picture.
  for (int copy = 1; copy <= copies; ++copy) {
    auto shade = createSprite(art);
    shade->setScale(1.8 - 0.3 * copy);
    shade->setPosition(-26 * copy, 0);
    shade->setOpacity(150 - 40 * copy);
    node->addChild(shade, -copy);
    trail.push_back(shade);
  }
}

void MissileFigure::update(double dt) {
  // A new tick takes the model's values and so drops whatever the guesses of the frames between
  // were off. As `tick` starts at -1, the first frame reads the model too.
  if (tick != missile.engine.ticks) {
    tick = missile.engine.ticks;
    position = missile.position;
    height = missile.height;
    velocity = missile.velocity;
    zSpeed = missile.zSpeed;
  } else {
    position = battle::qvpAdd(position, battle::qvpMult(velocity, dt));
    height += zSpeed * dt;
    zSpeed += missile.skill.info->tileGravity * dt;
  }
  node->setPosition(toViewPosition(position, height));
  node->setZ(depthOf(position));
  // Height and depth both go up the screen, so their speeds are added to get the visible slope.
  node->setRotation(-std::atan2(zSpeed + velocity.y, velocity.x) * degrees);
  // Flying left turns the picture by about 180 degrees, which would leave it upside down; the
  // mirrored y sets it upright again.
  node->setScale(1, velocity.x < 0 ? -1 : 1);
  node->setVisible(missile.engine.running);
  if (animation) animation->update(dt);
}

void MissileFigure::tint(double r, double g, double b) {
  if (animation) animation->tintBy(r, g, b);
  tintSprite(picture, r, g, b);
  for (const auto& shade : trail) tintSprite(shade, r, g, b);
}

// --- parts of a boss ---

PartFigure::PartFigure(battle::Npc& part) : part(part) {
  puppet = createAnimation(part.info.puppet->resource, part.info.puppet->scale);
  constexpr double size = 0.8;  // one stands beside the other
  puppet->setScale(part.isFlipX ? -size : size, size);
  node->addChild(puppet);
}

void PartFigure::update(double dt) {
  // Parts stand so far up and down the field that clock and portraits would hide them.
  constexpr double nearer = 60;
  battle::Point place = part.position;
  // Draws the part up to 60 nearer to the middle line without crossing it: y of 100 becomes 40,
  // -100 becomes -40, and 30 becomes 0. The z below still uses the true place, so the order of
  // depth is not changed.
  place.y -= std::clamp(place.y, -nearer, nearer);
  node->setPosition(toViewPosition(place));
  node->setZ(depthOf(part.position));
  puppet->update(dt);
}

void PartFigure::onStartNewAction() {
  puppet->setAction(part.action_name);
  puppet->setLoop(part.action_loop);
}

void PartFigure::onNpcDeath() {
  puppet->setActionSpeeder(1);
  puppet->setLoop(false);
  // The death action plays to its end before the puppet fades for a second and is hidden.
  puppet->run(engine::sequence({engine::delay(part.action_duration), engine::fadeOut(1), engine::hide()}));
}

void PartFigure::tint(double r, double g, double b) {
  puppet->tintBy(r, g, b);
}

}  // namespace qv::ui
