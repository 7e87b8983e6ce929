/*
 * Maps names to opening functions and passes the caller's arguments on to the one that is found.
 */
#include "ui/openscreen.h"

#include <map>

#include "core/localstring.h"
#include "core/memory.h"
#include "core/text.h"
#include "ui/toast.h"

namespace qv::ui {

namespace {
// duringGame is asked by type alone, so a type of its own keeps this map apart from others like
// it.
struct Screens {
  std::map<std::string, OpenFunction> byName;
};
std::map<std::string, OpenFunction>& screens() {
  return duringGame<Screens>().byName;
}
}  // namespace

void registerScreen(const std::string& name, OpenFunction open) {
  // A name filed again gets the newer function.
  screens()[name] = std::move(open);
}

bool hasScreen(const std::string& name) {
  return screens().contains(name);
}

std::vector<std::string> screenNames() {
  std::vector<std::string> names;
  // The map is ordered, so the names come out sorted.
  for (const auto& [name, open] : screens()) names.push_back(name);
  return names;
}

void openScreen(const std::string& name, const Value& arguments) {
  auto found = screens().find(name);
  if (found == screens().end()) {
    showToast(T(LSTR("SCREEN.NOT_OPEN_YET")));
    return;
  }
  found->second(arguments);
}

}  // namespace qv::ui
