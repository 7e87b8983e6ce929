#pragma once

#include <string_view>

#include "engine/texture.h"

// Looks by name: GrayScalingShader, FrozenShader, StoneShader, EmberShader, StormShader, PoisonShader,
// BanishShader, InvisibleShader, Blur, IceShader, MirrorShader. A sprite or an animation takes one and goes
// back to the default look, the empty name.
namespace engine {

// Makes a look available. A look that was not loaded draws as the default one, with a log line.
void KorvaxLoadShader(std::string_view name);
bool shaderLoaded(std::string_view name);

// How much of a picture that look lets be seen, 0 to 1.
double shaderOpacity(std::string_view name);

// The picture as that look shows it, its opacity aside; the radius counts pixels and matters for Blur only.
Image applyShader(const Image& image, std::string_view name, double blurRadius = 0);

}  // namespace engine
