#pragma once

#include <string>
#include <vector>

// Shows developers what they have just changed in `data/`, without starting the game again.
namespace qv::ui {

// Tables, layouts, texts, label styles and fonts are read again when they are next needed.
void forgetData();

// Does that and builds the hub and the screens above it anew, each as it opens without arguments. The player
// stays signed in.
void reload(bool bClearTexture = false);

// A new hub in the place of every screen.
void openHubAnew();

}  // namespace qv::ui
