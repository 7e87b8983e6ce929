#pragma once

#include <string>
#include <vector>

#include "view/app.h"

// The way from the game to the tools of those who build it. In a build for players it leads nowhere.
namespace qv::developers {

// Files the tools under their names, and adds their commands to the console.
void load();

// First screens in place of the sign-in; std::invalid_argument in a build for players. The first one signs in
// at once and opens screens by name, as in "shop:id=3".
SceneObjectPtr openScreens(const std::vector<std::string>& names);
SceneObjectPtr openGallery(int page);

}  // namespace qv::developers
