#include "screens/trials/exercise.h"
#include "screens/trials/trialfight.h"
#include "ui/openscreen.h"

namespace qv::ui {

// {type = "em"} for experience and gold, {type = "equip"} for the heroes' equipment. With `replace` it takes
// the place of the current screen.
void loadTrials() {
  constexpr int firstTrial = 20001;

  registerScreen("exercise", [](const Value& arguments) {
    auto map = std::make_shared<Exercise>(arguments["type"].text());
    arguments["replace"].flag() ? replaceScene(map) : pushScene(map);
  });
  // {stage}, and how the player got there.
  registerScreen("trialprepare", [](const Value& arguments) {
    prepareFor<TrialFight>(arguments["stage"].integer(firstTrial),
                           Preparation{arguments["isGetWay"].flag(), arguments["actType"].text()});
  });
}

}  // namespace qv::ui
