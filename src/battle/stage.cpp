/*
 * Applies the special rules of single stages to units that are already on the field.
 * runStageScript picks the rules by battle mode, stage id and wave, and its helpers change the
 * living units directly through buffs, position and mana. Rules that hold in every wave run first,
 * followed by those of wave 2 and then wave 3. Units that join after the call are not touched.
 */
#include "battle/stage.h"

#include "battle/engine.h"

namespace qv::battle {

namespace {

constexpr std::string_view femaleKey = "ACTSTAGEGROUP.FEMALE";

void monsterAddBuff(BattleEngine& engine, std::string_view name) {
  const BuffInfo* buff = engine.tables->buff(name);
  if (!buff) {
    engine.report("no buff " + std::string(name));
    return;
  }
  // Each enemy is passed as the caster of its own buff.
  for (Unit* enemy : engine.foreachAliveUnit(emCampEnemy)) enemy->addBuff(*buff, *enemy);
}

void checkHeroGender(BattleEngine& engine) {
  for (Unit* hero : engine.foreachAliveUnit(emCampPlayer)) {
    if (hero->info.gender == femaleKey) continue;
    if (engine.view) {
      engine.report("Hero gender not allowed!");
    } else {
      engine.exitStage(resultVictory);
    }
  }
}

void monsterResetPosAndBuff(BattleEngine& engine, int unitId, double fromRightEdge, double depth) {
  monsterAddBuff(engine, "unheal");
  const BuffInfo* building = engine.tables->buff("Building_boss");
  for (Unit* enemy : engine.foreachAliveUnit(emCampEnemy)) {
    if (enemy->tid != unitId) continue;
    // The x is measured back from the right edge, so it follows the width of the field.
    enemy->position = {engine.stage_rect.maxX - fromRightEdge, depth};
    if (building) enemy->addBuff(*building, *enemy);
  }
}

void setBossMana(BattleEngine& engine, double mana) {
  if (Unit* boss = engine.findBoss()) boss->mp = mana;
}

// The trial stages of a group: one for each difficulty.
bool isTrial(int stage, int group) {
  // Group 20003 covers 20003, 21003, 22003 and 23003; 24003 lies past the upper bound.
  return stage >= group && stage <= group + 3000 && (stage - group) % 1000 == 0;
}

}  // namespace

void runStageScript(BattleEngine& engine) {
  int stage = engine.stage_info->id;
  int wave = engine.wave_id;
  if (engine.mode == BattleMode::GuildRaid) monsterAddBuff(engine, "unheal");

  if (isTrial(stage, 20003)) monsterAddBuff(engine, "PIMU");
  if (isTrial(stage, 20004)) monsterAddBuff(engine, "MIMU");
  if (isTrial(stage, 20005)) checkHeroGender(engine);

  if (wave == 2 && stage >= 1 && stage <= 3) {
    if (Unit* hero = engine.findHero("DR")) hero->setMP(hero->mp + 150);
  }
  // Everything below belongs to wave 3.
  if (wave != 3) return;
  switch (stage) {
    case 1:
      if (Unit* boss = engine.findBoss()) boss->ai.will_cast_manual_skill = false;
      break;
    case 6:
    case 23:
      setBossMana(engine, 800);
      break;
    case 7:
      setBossMana(engine, 950);
      break;
    case 40021:
      monsterResetPosAndBuff(engine, 135, 95, -70);
      break;
    case 40049:
      monsterResetPosAndBuff(engine, 141, 169, -50);
      break;
    case 40055:
      monsterResetPosAndBuff(engine, 142, 70, -40);
      break;
  }
}

}  // namespace qv::battle
