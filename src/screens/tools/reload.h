#pragma once

#include <string>
#include <vector>

// Shows developers what they have just changed in `data/`, without starting the game again.
namespace qv::ui {

// What the game keeps of its files is read again when it is next needed.
void forgetData();

// Does that and builds the open screens anew, each as it opens without arguments. The player stays signed in.
// Pictures are painted and read again, too, with `bClearTexture`.
void reload(bool bClearTexture = false);

// A new hub in the place of every screen.
void openHubAnew();

}  // namespace qv::ui
