#include "game/developers.h"

#ifdef FOR_PLAYERS

#include <stdexcept>

namespace qv::developers {

void load() {}

SceneObjectPtr openScreens(const std::vector<std::string>&) {
  throw std::invalid_argument("this build is for players");
}

SceneObjectPtr openGallery(int) {
  throw std::invalid_argument("this build is for players");
}

}  // namespace qv::developers

#else

#include "screens/tools/developerstart.h"
#include "screens/tools/gallery.h"
#include "screens/tools/load.h"

namespace qv::developers {

void load() {
  ui::tools::load();
}

SceneObjectPtr openScreens(const std::vector<std::string>& names) {
  return std::make_shared<ui::DeveloperStart>(names);
}

SceneObjectPtr openGallery(int page) {
  return std::make_shared<ui::Gallery>(page);
}

}  // namespace qv::developers

#endif
