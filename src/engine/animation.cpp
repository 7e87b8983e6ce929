/*
 * Plays named actions on a picture found by resource name. A player counts the seconds within its
 * action, and drawing turns them into a share from 0 to 1. Each update moves the riding effects
 * first, then its own clock, and at the end of an action starts the queued one, wraps round or
 * stops. The scale, the picture lifetime and both lookup functions are shared by all players; the
 * scale is taken in at construction, so later changes reach only new players.
 */
#include "engine/animation.h"

#include <algorithm>
#include <cmath>

#include "engine/audio.h"
#include "engine/director.h"
#include "engine/moving.h"
#include "host/protect.h"

namespace engine {
namespace {

double scaleFactor = 0.09;
double pictureLifetime = 120;
std::function<double(std::string_view, std::string_view)> durations;
std::function<int(const std::string&)> sounds;

// How long an action of a resource lasts.
double durationOf(const std::string& resource, const MovingPicture& picture, std::string_view action) {
  // The lookup wants the ending ".cha": "hero" is asked for as "hero.cha". Without a lookup, or
  // with an answer of 0 or less, the picture's own length counts.
  const double seconds =
      durations ? durations(resource.ends_with(".cha") ? resource : resource + ".cha", action) : 0;
  return seconds > 0 ? seconds : picture.secondsOf(action);
}

bool contains(std::string_view text, std::string_view word) {
  return text.find(word) != std::string_view::npos;
}

}  // namespace

void KorvaxSetAniScaleFactor(double scale) {
  scaleFactor = scale;
}

double aniScaleFactor() {
  return scaleFactor;
}

void setAnimationDurations(std::function<double(std::string_view, std::string_view)> lookup) {
  durations = std::move(lookup);
}

void setAnimationSounds(std::function<int(const std::string&)> play) {
  sounds = std::move(play);
}

AnimationPlayer::AnimationPlayer(std::string resource, double scale)
    : source(std::move(resource)), buildScale(scaleFactor * scale), picture(movingPicture(source)) {
  setCascadeOpacity(true);
}

AnimationPlayer::~AnimationPlayer() = default;

void AnimationPlayer::setAction(std::string_view name) {
  current = name;
  duration = durationOf(source, *picture, current);
  // Drops what was queued behind the old action, so setNextAction has to come after setAction.
  next.clear();
  elapsed = 0;
  terminated = false;
  soundAhead = true;
}

void AnimationPlayer::setNextAction(std::string_view name) {
  next = name;
}

void AnimationPlayer::update(double dt, bool /*force*/) {
  // The index moves on only past living entries, because an erase puts the following one in the
  // same place. An effect taken off below keeps its entry until a later update finds its pointer
  // dead.
  for (size_t index = 0; index < attached.size();) {
    const auto node = attached[index].node.lock();
    if (!node) {
      attached.erase(attached.begin() + long(index));
      continue;
    }
    if (auto* effect = dynamic_cast<AnimationPlayer*>(node.get())) {
      effect->update(dt);
      // Lasting effects go on until they are removed, all others end by themselves.
      if (effect->isTerminated()) node->removeFromParent();
    }
    ++index;
  }
  // Comes after the loop, so effects play on over a figure that has stopped.
  if (terminated) return;
  elapsed += dt * speeder;
  played += dt * speeder;
  if (soundAhead) makeSound();
  if (elapsed < duration) return;
  if (!next.empty()) {
    // The overshoot is carried over: with a duration of 1 and 1.1 elapsed, the next action begins
    // at 0.1. The name is copied because setAction takes only a view and empties `next`.
    const double rest = elapsed - duration;
    const std::string following = next;
    setAction(following);
    elapsed = rest;
  } else if (looping) {
    // Several passes in one long step fold into one: 1.2 elapsed of 0.5 leaves 0.2. The sound is
    // not armed again, so a loop is heard once for each setAction.
    elapsed = std::fmod(elapsed, duration);
  } else {
    elapsed = duration;
    terminated = true;
  }
}

void AnimationPlayer::wear(const std::string& resource) {
  picture = movingPicture(resource);
}

bool AnimationPlayer::rests() const {
  return looping && director().rests(*this);
}

// Factors pile up: 0.5 twice gives 0.25, and a factor of 0 cannot be multiplied away again. A dead
// entry gives a null node, which the cast leaves null.
void AnimationPlayer::tintBy(double red, double green, double blue) {
  tintFactors[0] *= red;
  tintFactors[1] *= green;
  tintFactors[2] *= blue;
  for (const Attached& one : attached) {
    const auto node = one.node.lock();
    if (auto* effect = dynamic_cast<AnimationPlayer*>(node.get())) effect->tintBy(red, green, blue);
  }
}

bool AnimationPlayer::isHeavy() const {
  return picture->isHeavy();
}

bool AnimationPlayer::coversField() const {
  return picture->coversField();
}

int AnimationPlayer::addEffect(const std::string& name, double z, double seconds) {
  auto effect = make<KorvaxAminationEffect>(name);
  // It was built at the present scale; on the figure it has the figure's.
  const double ratio = scaleFactor > 0 ? buildScale / scaleFactor : 1;
  effect->setScale(ratio);
  effect->tintBy(tintFactors[0], tintFactors[1], tintFactors[2]);
  if (contains(name, "buff") || contains(name, "Loop")) {
    effect->setAction("Loop");
    effect->setLoop(true);
  } else if (seconds > 0) {
    // Has to follow the constructor, whose setAction("Start") sets the duration. The whole action
    // is stretched or squeezed into these seconds; a lasting effect ignores them.
    effect->duration = seconds;
  }
  // Half way up a figure.
  return addNode(effect, z, {0, contains(name, "point") ? 0 : 480 * buildScale});
}

void AnimationPlayer::removeEffectWithID(int id) {
  removeNodeWithID(id);
}

// Ids count from 1, which leaves 0 to mean that nothing was added. The offset is added to the
// position the node already has.
int AnimationPlayer::addNode(const NodePtr& node, double z, Point offset) {
  if (!node) return 0;
  node->setPosition(node->position() + offset);
  addChild(node, z);
  attached.push_back({++lastId, node});
  return lastId;
}

void AnimationPlayer::removeNodeWithID(int id) {
  const auto found =
      std::find_if(attached.begin(), attached.end(), [&](const Attached& one) { return one.id == id; });
  if (found == attached.end()) return;
  const auto node = found->node.lock();
  attached.erase(found);
  // A node that has meanwhile moved to another parent stays there; only its entry here is dropped.
  if (node && node->parent() == this) node->removeFromParent();
}

void AnimationPlayer::makeSound() {
  const ActionSound sound = picture->soundOf(current);
  // With a share of 0.5 and a duration of 1.2 the sound starts at 0.6 seconds. As update asks
  // before it handles the end, a share of 1 is still heard.
  if (elapsed < sound.share * duration) return;
  soundAhead = false;
  if (sounds && !sound.name.empty()) soundId = sounds(sound.name);
}

// Also silences a sound whose moment has not come yet.
void AnimationPlayer::interruptSound() {
  soundAhead = false;
  if (soundId != 0) audio::stopEffect(soundId);
  soundId = 0;
}

void AnimationPlayer::draw(Renderer& renderer, const DrawState& state) {
  Color4 color = state.color();
  const auto tinted = [&](uint8_t channel, double factor) {
    // Factors may exceed 1: 200 times 1.5 is held at 255, since a larger value would not fit the
    // byte.
    return uint8_t(std::clamp(channel * factor, 0.0, 255.0));
  };
  color = {tinted(color.r, tintFactors[0]), tinted(color.g, tintFactors[1]), tinted(color.b, tintFactors[2]),
           color.a};
  picture->draw(renderer, state.transform * Transform{buildScale, 0, 0, buildScale, 0, 0}, color, shader,
                {current, std::clamp(elapsed / duration, 0.0, 1.0), played, &components});
}

void KorvaxAnimation::setgcTime(double seconds) {
  pictureLifetime = seconds;
}

void KorvaxAnimation::gc(double elapsed) {
  collectMovingPictures(elapsed, pictureLifetime);
}

void KorvaxAnimation::releaseAnimationFileInfo() {
  // Claims one second more than the lifetime, 121 for 120, whatever setgcTime has set.
  collectMovingPictures(pictureLifetime + 1, pictureLifetime);
}

KorvaxAminationEffect::KorvaxAminationEffect(std::string name)
    : AnimationPlayer("effect/" + std::move(name)) {
  setAction("Start");
}

SpineContainer::SpineContainer(std::string path, std::string /*name*/, double scale)
    : AnimationPlayer(std::move(path)) {
  // Skeletons are made in points.
  buildScale = scale;
}

void SpineContainer::playAnimation(std::string_view name) {
  setAction(name);
  setLoop(true);
}

void SpineContainer::update(double dt, bool force) {
  driven = true;
  advance(dt, force);
}

// Shared by update and the timer, which must not call update because that would set `driven` for
// good. A pass shows by the clock running backwards, such as 0.9 to 0.1, by a changed action or by
// termination; a step that began at 0 reports nothing.
void SpineContainer::advance(double dt, bool force) {
  const double before = elapsed;
  const std::string playing = current;
  AnimationPlayer::update(dt, force);
  const bool passed = terminated || elapsed < before || current != playing;
  if (passed && hears && before > 0) {
    // The listener may remove the node or replace itself.
    const auto alive = weak_from_this().lock();
    const auto listener = hears;
    host::protect([&] { listener("Complete"); });
  }
}

void SpineContainer::onEnter() {
  AnimationPlayer::onEnter();
  if (ownTimer != 0) return;
  // The timer holds only a weak pointer, so it does not keep the node alive.
  std::weak_ptr<Node> self = weak_from_this();
  ownTimer = director().scheduler().schedule([self](double dt) {
    const auto node = self.lock();
    auto* skeleton = static_cast<SpineContainer*>(node.get());
    if (skeleton && !skeleton->driven && !skeleton->rests()) skeleton->advance(dt, false);
  });
}

void SpineContainer::onExit() {
  if (ownTimer != 0) director().scheduler().unschedule(ownTimer);
  ownTimer = 0;
  AnimationPlayer::onExit();
}

}  // namespace engine
