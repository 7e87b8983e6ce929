#pragma once

#include "practice/visit.h"

namespace practice {

// What has happened to the player's mines since the last time: some are empty, and others were attacked.
void passTimeInMines(Visit& visit);

}  // namespace practice
