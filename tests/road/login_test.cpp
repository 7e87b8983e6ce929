// From the first screen to the hub.
#include "road.h"

namespace qv {
namespace {

using LoginRoad = Road;

TEST_F(LoginRoad, LeadsANewcomerIntoTheHub) {
  start();
  arrive("serverlogin");
  tap("selectserver");
  play(0.5);
  look("servers");
  tap("selectlastserve");
  play(0.5);
  tap("entergame");
  ASSERT_TRUE(until([] { return currentScreen() == "logo"; }, 1));
  ASSERT_TRUE(until([] { return find("loadingbar").has_value(); }, 3));
  play(0.1);
  look("loading");
  arrive("main", 3);
  EXPECT_TRUE(player.initialized);
  EXPECT_EQ(player.money(), theirs().money());
}

}  // namespace
}  // namespace qv
