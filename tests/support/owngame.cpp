// Part of every program whose tests open screens: a test begins on a device of its own, and the game that it
// leaves there ends with it. So no test finds anything of another.
#include <optional>

#include "support/testdevice.h"
#include "view/app.h"

namespace qv {
namespace {

class EachTestHasItsOwnGame : public testing::EmptyTestEventListener {
 public:
  void OnTestStart(const testing::TestInfo&) override { device.emplace(); }
  void OnTestEnd(const testing::TestInfo&) override {
    FailuresFailTheTest::hear();
    endGame();
    host::setFailureHandler({});
    device.reset();
  }
  static bool listen() {
    testing::UnitTest::GetInstance()->listeners().Append(new EachTestHasItsOwnGame);
    return true;
  }

 private:
  std::optional<TestDevice> device;
};
const bool eachTestHasItsOwnGame = EachTestHasItsOwnGame::listen();

}  // namespace
}  // namespace qv
