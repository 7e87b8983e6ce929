#include "screens/rankings/ranklist.h"
#include "ui/openscreen.h"

namespace qv::ui {

// {index = 2} opens the second of all kinds.
void loadRankings() {
  using namespace rankings;
  registerScreen("ranklist", [](const Value& arguments) {
    pushScene(std::make_shared<RankList>(arguments["index"].integer(1)));
  });
}

}  // namespace qv::ui
