#include "player/dailycounts.h"
#include "player/goldenhand.h"
#include "screens/roomforwords.h"
#include "screens/shop/midas.h"
#include "screens/shop/starshopbuywindow.h"
#include "support/tables.h"

namespace qv::ui {
namespace {

TEST_F(RoomForWords, GoldenHand) {
  check([] { openMidas(); });
}
TEST_F(RoomForWords, TiredGoldenHand) {
  check([] {
    useMidasTimes(player, getMidasMaxTimes(player));
    openMidas();
  });
}

TEST_F(RoomForWords, StarBox) {
  check([] { openStarShopBuyWindow({.slot = 1, .type = "stone_purple", .stone = 126, .amount = 999}, {}); });
}

TEST(GoldenHand, BuysAtOnceWhatHasOnePrice) {
  provideTable("GradientPrice", "KN,N\nTimes,Midas\n1,10\n2,10\n3,20\n4,20\n");
  provideTable("Midas", "KN,N\nTimes,Yield 1\n1,1\n2,1.5\n3,2\n");
  provideTable("PlayerLevel", "KN,N\nLevel,Midas Money\n1,301\n");
  provideTable("VIP", "KN,N,N\nVIP Level,Recharge,Midas\n0,0,3\n");
  Player player;
  player.setup(downmsg("user"));
  player.record()["_level"] = 1;
  std::vector<std::vector<std::int64_t>> batches;
  for (int use = 0; use < 4; ++use) {
    const goldenhand::Batch batch = goldenhand::getMultiCost(player);
    batches.push_back({batch.count, batch.cost, batch.acquire});
    useMidasTimes(player);
  }
  EXPECT_EQ(batches,
            (std::vector<std::vector<std::int64_t>>{{2, 10, 602}, {1, 10, 451}, {1, 20, 602}, {0, 20, 0}}));
  clearDataTable();
}

}  // namespace
}  // namespace qv::ui
