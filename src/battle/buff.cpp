/*
 * Carries a buff from the test whether it takes hold, through its effect on the owner, to its end.
 * The constructor fixes time, shield and the caster's share; apply adds these attributes and sets
 * the control effects. Each update runs down the timer, and damage runs down the shield; either
 * can have the owner remove the buff. Update, removal and damage can be replaced by hooks, for
 * which the base methods here are the default.
 */
#include "battle/buff.h"

#include <algorithm>

#include "battle/engine.h"

namespace qv::battle {

namespace {

using enum ControlEffect;

// What an uncontrollable unit refuses.
constexpr ControlEffects negativeEffects = {frozen, stun,         immoblilize, silence,
                                            disarm, imprisonment, enchanted};

// Sets an effect and those that it brings with it.
void applyEffect(ControlEffects& effects, ControlEffect effect) {
  // An effect already set is not spread again. Uncontrollable refuses the negative ones that come
  // after it; those set before are cleared below.
  if (effects.has(effect) || (effects.has(uncontrollable) && negativeEffects.has(effect))) return;
  effects.set(effect);
  switch (effect) {
    case frozen:
      // So frozen also brings immoblilize, silence, disarm and disableAI, by way of stun.
      applyEffect(effects, stun);
      break;
    case stun:
      for (ControlEffect included : {immoblilize, silence, disarm, disableAI}) applyEffect(effects, included);
      break;
    case imprisonment:
      for (ControlEffect included : {stun, untargetable, invulnerable}) applyEffect(effects, included);
      break;
    case building:
      for (ControlEffect included : {stable, fix}) applyEffect(effects, included);
      break;
    case uncontrollable:
      effects.clear(negativeEffects);
      break;
    default:
      break;
  }
}

}  // namespace

BuffOperations::BuffOperations(Buff& buff)
    : update(own<&Buff::baseUpdate>(buff)),
      onRemoved(own<&Buff::baseOnRemoved>(buff)),
      onDamaged(own<&Buff::baseOnDamaged>(buff)) {}

BuffOperations& Buff::operations() {
  if (!replaced) replaced = std::make_unique<BuffOperations>(*this);
  return *replaced;
}

Buff::Buff(const BuffInfo& info, Unit& owner, Unit& caster) : info(info), owner(owner), caster(caster) {
  // With a time of 0 or less the timer stays empty, and baseUpdate never ends the buff.
  if (info.time > 0) timer = info.time;
  if (info.shieldValue > 0) {
    // In a guild raid the shields cast by the enemy camp count as the row says. Others grow with
    // the owner: 500 at an hp_mod of 1.5 gives 750.
    bool rowValue = owner.engine.mode == BattleMode::GuildRaid && caster.camp == emCampEnemy;
    shield = info.shieldValue * (rowValue ? 1 : owner.config.hp_mod);
  }
  for (const CasterShare& share : info.casterShares) {
    // Worked out once, so later changes to the caster do not alter the buff. A source of 200 and a
    // factor of 0.1 give 20.
    casterParts.emplace_back(share.changed, caster.attribs[share.source] * share.factor);
  }
}

bool Buff::passesLevelCheck(double dice, double skillLevel, const Unit& target) {
  BattleEngine& engine = target.engine;
  // The random number is drawn even when dice is 0. Swapping the two tests would shift all later
  // draws of the battle.
  if (engine.rand() < 0.3 || dice == 0) return true;
  // Low skill levels are lifted: 0 counts as 10, 15 as 20, and from 30 on the level counts as it
  // is. At 15 with dice 10, a target of level 25 is hit when the draw is at least 0.5.
  double effectiveLevel = skillLevel >= 30 ? skillLevel : 10 + skillLevel / 30 * 20;
  return target.level <= effectiveLevel + dice * engine.rand();
}

Buff::Verdict Buff::checkAddBuff(const BuffInfo& info, double skillLevel, const Unit& target) {
  if (!passesLevelCheck(info.levelCheckDice, skillLevel, target)) return Verdict::Missed;
  // The attribute is a percentage: 30 resists when the draw is below 0.3.
  if (info.resistAttribute && target.engine.rand() < target.attribs[*info.resistAttribute] / 100)
    return Verdict::Resisted;
  return Verdict::Taken;
}

void Buff::apply() {
  // Adds on top of what is there, so a second call without a reset would count the attributes
  // twice.
  owner.attribs.add(info.attributes);
  for (const auto& [attribute, amount] : casterParts) owner.attribs[attribute] += amount;
  for (ControlEffect effect : info.controlEffects) applyEffect(owner.buff_effects, effect);
}

bool Buff::isCrlEftConflictWithUncontrollable() const {
  return std::any_of(info.controlEffects.begin(), info.controlEffects.end(),
                     [](ControlEffect effect) { return negativeEffects.has(effect); });
}

void Buff::onAddedServer() {
  if (info.puppet) puppet_id = owner.pushPuppet(info.puppet);
  if (owner.engine.do_battle_log) {
    owner.engine.btlog("    %s got buff:%s (%.1fs)", std::string(owner.name).c_str(),
                       std::string(info.name).c_str(), info.time);
  }
}

void Buff::onAddedClient() {
  // A unit without an actor is not shown, so there is nothing to draw.
  if (!owner.actor) return;
  if (!info.effect.empty()) effect_id = owner.actor->addEffect(info.effect, info.effectZorder);
  if (!info.shader.empty()) shader_id = owner.actor->pushShader(info.shader);

  std::string_view word;
  bool gain = false;
  auto tell = [&](Attribute attribute, std::string_view more, std::string_view less) {
    double factor = 0;
    for (const CasterShare& share : info.casterShares) {
      if (share.changed == attribute) factor = share.factor;
    }
    double flat = info.attributes[attribute];
    if (flat == 0 && factor == 0) return;
    gain = flat > 0 || factor > 0;
    word = gain ? more : less;
  };
  // The last change that applies sets the word: haste goes before armor, and armor before attack.
  tell(Attribute::AD, "inc_attack", "dec_attack");
  tell(Attribute::ARM, "inc_armor", "dec_armor");
  tell(Attribute::HAST, "haste", "slow");
  if (!info.popupText.empty()) {
    word = info.popupText;
    // Its colour tells whose buff it is.
    gain = caster.camp == owner.camp;
  }
  if (!word.empty()) owner.popupWord(word, gain);
}

void Buff::removeEffectAndShader() {
  if (owner.actor && effect_id != 0) owner.actor->removeEffectWithID(effect_id);
  if (owner.actor && shader_id != 0) owner.actor->removeShader(shader_id);
  // An id of 0 stands for nothing shown, so a second call does nothing.
  effect_id = 0;
  shader_id = 0;
}

void Buff::baseUpdate(double dt) {
  // The owner's health falls through its HPR attribute; here the caster gets the credit for it.
  double drained = -info.attributes[Attribute::HPR] * dt;
  // Credits no more than the health that is left: an HPR of -50 over 0.1 seconds drains 5, but at
  // 3 health the caster gets 3.
  if (drained > 0) caster.dmg_statistics += std::min(drained, owner.hp) * owner.info.dpsStatisticsRatio;
  if (!timer) return;
  *timer -= dt;
  if (*timer < 0) owner.removeBuff(*this);
}

void Buff::baseOnRemoved() {
  if (owner.engine.do_battle_log) {
    owner.engine.btlog("%s lost buff:%s", std::string(owner.name).c_str(), std::string(info.name).c_str());
  }
  if (puppet_id != 0) {
    int index = puppet_id;
    // Cleared before the call, so that the puppet is not removed twice should this run again.
    puppet_id = 0;
    owner.removePuppet(index);
  }
  removeEffectAndShader();
}

bool Buff::absorbs(DamageType type) const {
  return shield && (info.shieldType == ShieldType::All ||
                    (info.shieldType == ShieldType::AD && type == DamageType::AD) ||
                    (info.shieldType == ShieldType::AP && type == DamageType::AP));
}

void Buff::showBlock() const {
  // The order must match the values of ShieldType, which serve as the index.
  static constexpr std::string_view words[] = {"physical_immune", "magic_immune", "immune"};
  owner.popupWord(words[static_cast<int>(info.shieldType)], true);
}

double Buff::baseOnDamaged(double damage, DamageType type) {
  if (!absorbs(type)) return damage;
  *shield -= damage;
  // A shield of 100 against 130 damage breaks and lets 30 through. Exactly 100 leaves it at 0,
  // still in place; the next hit then passes whole and removes it.
  if (*shield < 0) {
    double rest = -*shield;
    owner.removeBuff(*this);
    return rest;
  }
  showBlock();
  return 0;
}

}  // namespace qv::battle
