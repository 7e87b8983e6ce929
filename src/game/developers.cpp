/*
 * Gives the game one set of functions with two bodies, chosen by FOR_PLAYERS: in a build for
 * players every function but load throws, and in any other the calls go on to the tools.
 */
#include "game/developers.h"

#ifdef FOR_PLAYERS

#include <stdexcept>

namespace qv::developers {

namespace {
// Being marked as never returning lets openGallery end without a result.
[[noreturn]] void refuse() {
  throw std::invalid_argument("a build for players has no tools");
}
}  // namespace

void needTools() {
  refuse();
}

// Must not refuse, because chooseLoadFiles lists it in every build.
void load() {}
void openAfterSignIn(const std::vector<std::string>&) {
  refuse();
}
SceneObjectPtr openGallery(int) {
  refuse();
}
void startPracticeBattle(int, int) {
  refuse();
}
void startCustomBattle() {
  refuse();
}
void watchKeptCheck(const std::string&) {
  refuse();
}

}  // namespace qv::developers

#else

#include "screens/battle/practicebattle.h"
#include "screens/tools/developerstart.h"
#include "screens/tools/gallery.h"
#include "screens/tools/load.h"
#include "ui/guide.h"

namespace qv::developers {

// The counterpart of the throwing one, so callers can ask without knowing which build they are in.
void needTools() {}

void load() {
  ui::tools::load();
}
void openAfterSignIn(const std::vector<std::string>& screens) {
  ui::openAfterSignIn(screens);
}
SceneObjectPtr openGallery(int page) {
  guideHooks() = {};  // lessons would lie over what there is to see
  return std::make_shared<ui::Gallery>(page);
}
void startPracticeBattle(int stage, int wave) {
  ui::startPracticeBattle(stage, wave);
}
void startCustomBattle() {
  ui::startCustomBattle();
}
void watchKeptCheck(const std::string& record) {
  ui::watchKeptCheck(record);
}

}  // namespace qv::developers

#endif
