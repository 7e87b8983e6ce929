#include "screens/trials/exercise.h"
#include "ui/openscreen.h"

namespace qv::ui {

// {type = "em"} for experience and gold, {type = "equip"} for the heroes' equipment. With `replace` it takes
// the place of the current screen.
void loadTrials() {
  registerScreen("exercise", [](const Value& arguments) {
    auto map = std::make_shared<Exercise>(arguments["type"].text());
    arguments["replace"].flag() ? replaceScene(map) : pushScene(map);
  });
}

}  // namespace qv::ui
