#pragma once

#include <string>
#include <vector>

#include "view/app.h"

// The way from the game to the tools of those who build it. In a build for players it leads nowhere: asked
// for a tool, it throws std::invalid_argument.
namespace qv::developers {

// Does nothing in a build that has the tools.
void needTools();

// Files the tools under their names, and adds their commands to the console.
void load();

// See `screens/tools/developerstart.h`.
void openAfterSignIn(const std::vector<std::string>& screens);
// A first screen in place of the sign-in.
SceneObjectPtr openGallery(int page);
// See `screens/battle/practicebattle.h`.
void startPracticeBattle(int stage, int wave);
void startCustomBattle();
void watchKeptCheck(const std::string& record);

}  // namespace qv::developers
