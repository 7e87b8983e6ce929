#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

constexpr int lancerImage = 147;
constexpr double lancerImageLife = 12;

// The latest image of each kind. They die with the Lancer; older ones live out their time.
struct Images {
  Unit* ofUltimate = nullptr;
  Unit* first = nullptr;
  Unit* second = nullptr;
  Unit* ofThird = nullptr;
};

// The basic attack: a lunge at far targets, a sweep at near ones.
void chooseAttack(Unit& unit, Skill& attack) {
  std::optional<int>& change = unit.engine.keep(std::optional<int>());
  playOnePhase(attack, [&unit, &attack, &change] {
    constexpr double far = 135;
    double way = attack.target ? attack.target->position.x - unit.position.x : 0;
    bool lunges = way * way > far * far;
    if (change) attack.takeBack(*change);
    change = attack.change([lunges](SkillInfo& info) {
      info.aoeShape = lunges ? AreaShape::Rectangle : AreaShape::HalfCircle;
      info.shapeArg1 = lunges ? 231 : 140;
      info.shapeArg2 = lunges ? 150 : 0;
    });
    return lunges ? 1 : 2;
  });
  attack.operations().finish.replace([&attack, &change](const auto& base) {
    if (change) attack.takeBack(*change);
    change.reset();
    base();
  });
}

// The second skill leaves two images beside the point that it strikes.
void leaveImages(Unit& unit, Skill& skill, Images& images) {
  skill.operations().takeEffectAt.replace(
      [&unit, &skill, &images](const auto& base, Point location, Entity* source) {
        base(location, source);
        int direction = unit.direction;
        images.first = &makeImage(unit, lancerImage, skill.level, lancerImageLife);
        images.second = &makeImage(unit, lancerImage, skill.level, lancerImageLife);
        unit.position.x -= 40 * direction;
        double x = location.x + 40 * direction;
        unit.engine.summonUnit(*images.first, {x, location.y + 30.0 * direction}, &unit);
        unit.engine.summonUnit(*images.second, {x, location.y - 30.0 * direction}, &unit);
      });
}

// The third skill's missile follows its target, and an image appears behind whoever it hits.
void sendImage(Unit& unit, Skill& skill, Images& images) {
  followTarget(skill);
  skill.operations().takeEffectOn.replace(
      [&unit, &skill, &images](const auto& base, Unit& target, Entity* source) {
        HitResult result = base(target, source);
        Point place = behind(target, unit.direction);
        if (place.x > 799 || place.x < 1) place = behind(target, -unit.direction);
        images.ofThird = &makeImage(unit, lancerImage, skill.level, lancerImageLife);
        if (unit.isAlive()) unit.engine.summonUnit(*images.ofThird, place, &unit);
        return result;
      });
}

// The ultimate strikes in areas of two sizes; its second frame makes an image in place of damage.
void strikeAround(Unit& unit, Skill& ultimate, Images& images) {
  constexpr int imageFrame = 2;
  ultimate.operations().onAttackFrame.replace([&ultimate](const auto& base) {
    int frame = ultimate.attack_counter + 1;
    InfoChange change(ultimate);
    change->shapeArg1 = frame >= 3 && frame <= 7 ? 231 : 300;
    base();
  });
  ultimate.operations().power.replace([&ultimate](const auto& base, Entity& source, Unit& target) {
    return ultimate.attack_counter == imageFrame ? 0 : base(source, target);
  });
  ultimate.operations().takeEffectAt.replace(
      [&unit, &ultimate, &images](const auto& base, Point location, Entity* source) {
        base(location, source);
        if (ultimate.attack_counter != imageFrame) return;
        images.ofUltimate = &makeImage(unit, lancerImage, ultimate.level, lancerImageLife);
        unit.engine.summonUnit(*images.ofUltimate, unit.position, &unit);
      });
}

}  // namespace

// The Lancer: fights at two distances and surrounds itself with images.
void PL(Unit& unit) {
  Images& images = unit.engine.keep(Images{});
  if (Skill* attack = unit.skill("Lancer_atk")) chooseAttack(unit, *attack);
  if (Skill* second = unit.skill("Lancer_atk2")) leaveImages(unit, *second, images);
  if (Skill* third = unit.skill("Lancer_atk3")) sendImage(unit, *third, images);
  if (Skill* ultimate = unit.skill("Lancer_ult")) strikeAround(unit, *ultimate, images);

  unit.operations().die.replace([&images](const auto& base, Unit* killer) {
    for (Unit* image : {images.ofUltimate, images.first, images.second, images.ofThird}) {
      if (image && image->isAlive()) image->die();
    }
    base(killer);
  });
}

}  // namespace qv::battle::heroes
