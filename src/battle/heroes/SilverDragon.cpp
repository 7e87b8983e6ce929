#include "battle/heroes/icedragon.h"

namespace qv::battle::heroes {

namespace {

// It takes on the colour of what it breathes, and keeps it until it breathes something else.
void wearElements(Unit& unit) {
  int& worn = unit.engine.keep(0);
  for (Skill* skill : unit.skill_list) {
    const std::string_view name = skill->info->skillName;
    const std::string_view shader = name.ends_with("_fire")      ? "EmberShader"
                                    : name.ends_with("_thunder") ? "StormShader"
                                                                 : "";
    skill->operations().start.replace([&unit, &worn, shader](const auto& base, Unit* target) {
      base(target);
      if (!unit.actor) return;
      if (worn != 0) unit.actor->removeShader(worn);
      worn = shader.empty() ? 0 : unit.actor->pushShader(shader);
    });
  }
}

}  // namespace

// Slows with its first breath, freezes with the second, and breaks the ice with the third.
void SilverDragon(Unit& unit) {
  constexpr int deepFrost = 113;
  breatheFrost(unit,
               {.name = "SilverDragon", .strips = [](const Unit&) { return true; }, .onSlowed = deepFrost});
  wearElements(unit);
}

}  // namespace qv::battle::heroes
