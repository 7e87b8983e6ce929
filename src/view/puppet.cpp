/*
 * Builds a figure with one node and one sprite for each part, and plays actions on it. setAnim
 * points each part at the keyframes of its bone; update then moves the clock on, fires the events
 * that are due, applies the keyframes that are due and last updates the attached effects. An
 * Effect is itself a puppet, so effects can carry further effects, and it decides in
 * onAnimFinished whether to end or go on. The counters next_event and next_frame only run forward,
 * so starting over has to go through restart.
 */
#include "view/puppet.h"

#include "core/debug/qvebug.h"
#include "core/text.h"
#include "view/sound.h"

namespace qv {
namespace {

// For plain puppets; the constructor of Effect replaces it with the scale of its group.
constexpr double puppetScale = 0.75;

// Whether a node is part of an effect of that group, at whatever depth.
bool isWithin(const Node* node, const Effect::Group& group) {
  for (; node; node = node->parent()) {
    const auto* effect = dynamic_cast<const Effect*>(node);
    // Compares addresses, not contents. This works because effectGroup answers a reference to the
    // one entry it keeps for a name.
    if (effect && &effect->group() == &group) return true;
  }
  return false;
}

}  // namespace

Point PuppetAnim::getBonePosition(const std::string& bone_name, double time) const {
  const auto bone = bone_infos.find(bone_name);
  if (bone == bone_infos.end() || bone->second.empty()) return {};
  // Before the first keyframe the bone counts as being at that keyframe already. With frames at
  // 0.2 and 0.5, the times 0.1 and 0.3 both give the first, and 0.5 gives the second.
  Point position = bone->second.front().translation;
  for (const Keyframe& frame : bone->second)
    if (frame.time <= time) position = frame.translation;
  return position;
}

Puppet::Puppet(std::shared_ptr<const PuppetDescription> description) : info(std::move(description)) {
  setScale(puppetScale);
  auto parts_root = make<Node>();
  addChild(parts_root);
  for (const auto& [type, part_info] : info->part_infos) {
    Part& part = parts[type];
    // Points into the description, which the puppet keeps alive through its shared pointer.
    part.info = &part_info;
    part.node = make<Node>();
    part.sprite = make<Sprite>();
    part.node->addChild(part.sprite);
    parts_root->addChild(part.node, part_info.order);
    attach(part, part_info.defaultAttachment);
  }
}

Puppet::~Puppet() = default;

void Puppet::attach(Part& part, const std::string& attachment_name) {
  if (attachment_name == part.attachment_name) return;
  // Kept even if the name is unknown, so asking for it again returns early and reports nothing
  // more. The sprite is hidden meanwhile.
  part.attachment_name = attachment_name;
  const auto found = info->attachments.find(attachment_name);
  part.sprite->setVisible(found != info->attachments.end());
  if (found == info->attachments.end()) {
    if (!attachment_name.empty()) QVDebug("a puppet has no attachment " + attachment_name);
    return;
  }
  const PuppetAttachment& attachment = found->second;
  const std::string& bone = part.info->bone;
  const bool held = bone == "BoneSword" || bone == "BoneMainHand" || bone == "BoneOffHand";
  part.sprite->setPosition(attachment.translation);
  // On these three bones the sign is turned: 30 in the description becomes -30 on the sprite.
  part.sprite->setRotation(held ? -attachment.rotation : attachment.rotation);
  std::string texture = attachment.textureName;
  if (info->skin) texture = replaceAll(texture, info->skin->from, info->skin->to);
  // Without a frame for the texture the sprite keeps the picture it had.
  if (auto frame = getSpriteFrame(texture)) part.sprite->setFrame(frame);
}

bool Puppet::setAnim(const std::string& anim_name) {
  // Has to come before anim_info changes, since it looks up the fired events in the list of the
  // old action.
  revertEvents();
  const auto found = info->anim_infos.find(anim_name);
  if (found == info->anim_infos.end()) {
    QVDebug("a puppet has no animation " + anim_name);
    return false;
  }
  // restart calls revertEvents again, now with the new list. With the old count it would undo
  // events that never fired, or read past the end of a shorter list.
  next_event = 0;
  anim_info = &found->second;
  anim = PuppetAnimGet(anim_info->name + ".PuppetAnim");
  for (auto& [type, part] : parts) {
    const auto bone = anim->bone_infos.find(part.info->bone);
    // A bone missing from the animation gives no frames, and its part stays as the last action
    // left it. The pointers reach into anim, so they must be set anew whenever anim is.
    part.frame_list = bone == anim->bone_infos.end() ? nullptr : &bone->second;
  }
  restart();
  return true;
}

void Puppet::restart() {
  revertEvents();
  for (auto& [type, part] : parts) part.next_frame = 0;
  anim_time = 0;
  next_event = 0;
}

// Gives parts their default pictures back. Sounds and effects are left alone, so a spawned effect
// outlives a restart. Before the first action next_event is 0, and the null anim_info is not
// touched.
void Puppet::revertEvents() {
  for (size_t fired = 0; fired < next_event; ++fired) {
    const PuppetEvent& event = anim_info->event_list[fired];
    const auto part = parts.find(event.part);
    if (event.type == "OverrideAttachment" && part != parts.end())
      attach(part->second, part->second.info->defaultAttachment);
  }
}

void Puppet::update(double dt) {
  anim_time += dt * actionSpeeder;
  if (anim) {
    const std::vector<PuppetEvent>& events = anim_info->event_list;
    // A long step can pass several events, and all of them fire in order.
    while (next_event < events.size() && events[next_event].time <= anim_time)
      handleEvent(events[next_event++]);
    for (auto& [type, part] : parts) updatePart(part);
    // The clock runs on after the end, so a puppet that does not loop gets this call again at
    // every update.
    if (anim_time > anim->duration) onAnimFinished();
  }
  for (auto effect = effects.begin(); effect != effects.end();) {
    // A copy of both pointers, only one of which is set; it keeps the effect alive while it is
    // taken out. Effects spawned by the events above get their first update in this same step,
    // with dt not changed by actionSpeeder.
    const auto [group, painted] = effect->second;
    if (group) {
      group->update(dt);
    } else {
      painted->update(dt);
    }
    if (group ? group->isTerminated() : painted->isTerminated()) {
      (group ? NodePtr(group) : NodePtr(painted))->removeFromParent();
      effect = effects.erase(effect);
    } else {
      ++effect;
    }
  }
}

// Goes through all frames that have come due, so the latest one stays. Nothing is blended in
// between.
void Puppet::updatePart(Part& part) {
  while (part.frame_list && part.next_frame < part.frame_list->size()) {
    const PuppetAnim::Keyframe& frame = (*part.frame_list)[part.next_frame];
    if (frame.time > anim_time) return;
    part.node->setPosition(frame.translation);
    part.node->setScale(frame.scaleX, frame.scaleY);
    part.node->setRotation(frame.rotation);
    part.sprite->setOpacity(frame.alpha);
    ++part.next_frame;
  }
}

void Puppet::onAnimFinished() {
  if (loop) restart();
}

void Puppet::handleEvent(const PuppetEvent& event) {
  if (event.type == "PlaySound") {
    playSound(event.filename);
  } else if (event.type == "OverrideAttachment") {
    const auto part = parts.find(event.part);
    if (part != parts.end()) attach(part->second, event.attachment);
  } else if (event.type == "SpawnEffectGroup") {
    addEffect(event.filename);
  } else if (event.type == "RemoveEffectGroup") {
    removeEffect(event.filename);
  }
}

void Puppet::addEffect(const std::string& name) {
  if (name.empty()) return;
  removeEffect(name);
  if (name.ends_with(".cha")) {
    // Cuts off the four characters of the ending: "blast.cha" becomes "blast". The map keeps the
    // full name, which removeEffect needs.
    const auto painted = make<engine::KorvaxAminationEffect>(name.substr(0, name.size() - 4));
    effects[name].painted = painted;
    addChild(painted);
    return;
  }
  // An effect whose puppet spawns the same group would create itself again and again, so the
  // owners up the tree are searched for the group first.
  const Effect::Group& group = effectGroup(name);
  // It would do so without end.
  if (isWithin(this, group)) return QVDebug("the effect " + name + " brings itself");
  const auto effect = make<Effect>(group);
  // Taken once, at this moment; the effect does not follow the bone afterwards. Without an action
  // it stays at the puppet's origin.
  if (anim) effect->setPosition(anim->getBonePosition(group.bone, anim_time));
  effects[name].group = effect;
  addChild(effect, group.z);
}

void Puppet::removeEffect(const std::string& name) {
  const auto found = effects.find(name);
  if (found == effects.end()) return;
  // Copied before the entry is erased, as it would otherwise take the last pointers held here with
  // it.
  const auto [group, painted] = found->second;
  effects.erase(found);
  if (group) group->terminate();
  (group ? NodePtr(group) : NodePtr(painted))->removeFromParent();
}

// Reaches only what is attached now; an effect added later is not tinted.
void Puppet::tint(double r, double g, double b) {
  for (auto& [type, part] : parts) tintSprite(part.sprite, r, g, b);
  for (auto& [name, effect] : effects) {
    if (effect.group) effect.group->tint(r, g, b);
    if (effect.painted) effect.painted->tintBy(r, g, b);
  }
}

// Keeps a reference to the group, so the group must outlive the effect.
Effect::Effect(const Group& group) : Puppet(PuppetInfoGet(group.puppet)), look(group) {
  setScale(group.scaleX, group.scaleY);
  setRotation(group.rotation);
}

void Effect::onEnter() {
  Puppet::onEnter();
  looping = false;
  // If the start action is missing, it counts as finished, and the effect goes straight to its
  // loop action or ends.
  if (!setAnim(look.start)) onAnimFinished();
}

// Replaces the version in Puppet, so setLoop has no influence on an effect. The first end switches
// to the loop action, later ends restart it; without a loop action the first end terminates, and
// the owner's update removes the effect.
void Effect::onAnimFinished() {
  if (look.loop.empty()) {
    terminate();
  } else if (looping) {
    restart();
  } else {
    looping = true;
    setAnim(look.loop);
  }
}

}  // namespace qv
