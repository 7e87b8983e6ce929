#include "battle/heroes/script.h"

namespace qv::battle::heroes {

namespace {

constexpr int nagaImage = 145;
constexpr double nagaImageLife = 12;

struct ImageState {
  double mobcd = 0;  // seconds until the next image may come
  std::vector<Unit*> nagalist;
};

// One of four places around her, by a draw of the dice.
Point placeOf(const Unit& unit, double draw) {
  double ahead = 60.0 * unit.direction;
  Point way = draw > 0.75   ? Point{ahead, 30}
              : draw > 0.5  ? Point{ahead, -30}
              : draw > 0.25 ? Point{-ahead, -30}
                            : Point{ahead, 0};
  return qvpAdd(unit.position, way);
}

}  // namespace

// Awakened, she answers a blow that was dodged with a mirror image.
void Naga(Unit& unit) {
  Skill* awakening = unit.skill("Naga_awake");
  if (!awakening || !protoAwake(unit.proto)) return;
  ImageState& state = unit.engine.keep(ImageState{});
  UnitOperations& operations = unit.operations();
  operations.onHitMiss = [&unit, awakening, &state](Skill& /*missed*/) {
    Point place = placeOf(unit, unit.engine.rand());
    if (state.mobcd > 0) return;
    state.mobcd = nagaImageLife;
    Unit& image = makeImage(unit, nagaImage, awakening->level, nagaImageLife);
    unit.engine.summonUnit(image, place, &unit);
    state.nagalist.push_back(&image);
  };
  operations.update.replace([&state](const auto& base, double dt) {
    base(dt);
    state.mobcd -= dt;
  });
  operations.die.replace([&state](const auto& base, Unit* killer) {
    for (Unit* image : state.nagalist) {
      if (image->isAlive()) image->die();
    }
    base(killer);
  });
}

}  // namespace qv::battle::heroes
