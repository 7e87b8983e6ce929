#pragma once

#include <functional>
#include <string_view>

#include "core/value.h"

// Screens do not choose their sounds: they tell what has just happened to them, by a key, and the table
// ReportSound says what that sounds like.
namespace qv::ui {

// Such as report("main", "clickpve").
void report(std::string_view screen, std::string_view key, const Value& parameter = {});

// Hears every report after its sound. Tests follow here what a player does.
std::function<void(std::string_view screen, std::string_view key, const Value& parameter)>& reportListener();

}  // namespace qv::ui
