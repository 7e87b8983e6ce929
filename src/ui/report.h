#pragma once

#include <functional>
#include <string_view>

#include "core/value.h"

// Screens do not choose their sounds: they tell what has just happened to them, by a key, and the reaction
// follows from that.
namespace qv::ui {

// Such as report("main", "clickpve").
void report(std::string_view screen, std::string_view key, const Value& parameter = {});

// Hears every report after its sound; lessons that follow the player's steps fill this in.
std::function<void(std::string_view screen, std::string_view key, const Value& parameter)>& reportListener();

}  // namespace qv::ui
