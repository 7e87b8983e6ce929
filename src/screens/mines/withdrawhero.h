#pragma once

#include <functional>

namespace qv::ui {

// Calls a hero back from mining. The function hears whether the server agreed; the hero is free then.
void doWithDrawHero(int hero, std::function<void(bool success)> callback);

}  // namespace qv::ui
