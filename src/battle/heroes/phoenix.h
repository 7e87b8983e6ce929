#pragma once

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// What the phoenix hero and the phoenix boss do alike: they turn into an egg instead of dying, set their
// attacks on fire, and burn themselves with their ultimate. Each script fills in what is its own.
struct PhoenixKind {
  std::string_view name;  // of the skills, before "_atk"
  double flameRatio = 1;  // of the burning attack
  std::function<bool()> mayBeReborn;
  std::function<void()> layEgg = [] {};  // sets the health of the egg and whatever protects it
  std::function<double()> hatchedHealth;
};

// Installs all of it on the skills that the unit has.
void riseFromAshes(Unit& unit, PhoenixKind kind);

}  // namespace qv::battle::heroes
