#pragma once

#include <string>

#include "engine/geometry.h"

// What the screens' pictures have in common.
namespace qv {

// The folder of the pictures that the screens are made of.
inline const std::string art = "UI/alpha/HVGA/";

// The colours of their words.
inline constexpr engine::Color3 white{255, 255, 255};
inline constexpr engine::Color3 cream{255, 236, 190};
inline constexpr engine::Color3 gold{251, 206, 16};
inline constexpr engine::Color3 brown{78, 44, 20};
inline constexpr engine::Color3 green{160, 225, 26};
inline constexpr engine::Color3 red{255, 90, 70};
inline constexpr engine::Color3 grey{150, 150, 150};

// How much smaller a pressed control is.
inline constexpr double pressedScale = 0.95;
// How long boards and pages take to slide to their place, in seconds.
inline constexpr double slideTime = 0.2;

}  // namespace qv
