// Diamonds turned into gold, by taps, while the gold above the window rises with each use.
#include "player/goldenhand.h"

#include "net/requestentry.h"
#include "player/dailycounts.h"
#include "road.h"

namespace qv {
namespace {

// Opens the golden hand from the hub and follows gold and diamonds through single and repeated
// uses. openHand sets level, recharge sum and 1000 diamonds on the server and gives the client a
// copy of that record, without a second entry. From there each test taps, and waits until the
// client's own counts show that the answer has come.
class GoldenHandRoad : public Road {
 protected:
  void openHand(int level, std::int64_t recharge) {
    enterHub();
    theirs().record()["_level"] = level;
    theirs().record()["_recharge_sum"] = recharge;
    theirs().setrmb(1000);
    // A copy, so that client and server each keep a record of their own and a change reaches the
    // other only by message.
    player.setup(theirs().record().copy());
    tap("money_bg");
    play(1);
  }
  void useOnce(int uses) {
    tap("use_button");
    // The number is the day's total after this use, not how many to make: the second call passes
    // 2.
    EXPECT_TRUE(until([&] { return getMidasTimes(player) == uses; }));
    play(1);
  }
};

TEST_F(GoldenHandRoad, ShowsAllGoldToWhoLeavesEarly) {
  openHand(60, 30000);
  const std::int64_t before = player.money();
  tap("multi_use");
  play(1);
  look("question");
  tap("right_button");
  ASSERT_TRUE(until([&] { return player.money() > before; }));
  // While the batch is being shown, the purse already holds more than before; the flag is up for
  // that time, and closing the window early has to take it down.
  EXPECT_TRUE(player.addMoneySilent) << "it rises use by use";
  tap("close");
  play(0.5);
  EXPECT_FALSE(player.addMoneySilent);

  tap("money_bg");
  play(1);
  tap("multi_use");
  play(1);
  tap("right_button");
  play(10);
  look("risen");
}

TEST_F(GoldenHandRoad, GoesOnWithTheUsesOfANewVipLevel) {
  openHand(60, 0);
  EXPECT_FALSE(find("multi_use"));
  useOnce(1);
  useOnce(2);
  EXPECT_TRUE(find("prompt")) << "no use is left";
  theirs().setRechargeSum(30000);
  Message reply = downmsg("down_msg");
  // This message is built by hand and dispatched as if the server had sent it. The diamonds go
  // along unchanged, so only the recharge sum is news.
  reply["_query_data_reply"]["rmb"] = theirs().rmb();
  reply["_query_data_reply"]["charge_sum"] = 30000;
  dispatch(reply);
  play(0.1);
  EXPECT_FALSE(find("prompt"));
  EXPECT_TRUE(find("multi_use"));
  useOnce(3);
}

// A new day has other prices.
TEST_F(GoldenHandRoad, AsksAgainWhoAgreesOnTheNextDay) {
  openHand(60, 30000);
  useOnce(1);
  useOnce(2);
  tap("multi_use");
  play(1);
  // A whole day, 86400 seconds, passes while the question is open. Agreeing now must cost nothing,
  // since its price was yesterday's.
  device.now += 24 * 3600;
  const std::int64_t purse = player.rmb();
  tap("right_button");
  play(1);
  EXPECT_EQ(player.rmb(), purse);
  // Computed after the day has changed, so it holds the new count and cost. The second agreement
  // must take exactly their product.
  const goldenhand::Batch batch = goldenhand::getMultiCost(player);
  tap("right_button");
  EXPECT_TRUE(until([&] { return player.rmb() == purse - batch.count * batch.cost; }));
}

TEST_F(GoldenHandRoad, ShowsLuckBesideTheGoldThatItWon) {
  openHand(60, 30000);
  // Luck comes by chance, hence up to 30 uses. The pause before each lets the labels of the last
  // one pass.
  for (int uses = 0; uses < 30 && !find("luck"); ++uses) {
    play(2);
    tap("use_button");
    until([] { return find("won").has_value(); }, 2);
  }
  ASSERT_TRUE(find("luck"));
  play(0.4);
  look("luck");
  for (; find("luck") && find("won"); play(0.1)) {
    const engine::Rect luck = *find("luck"), won = *find("won");
    // Checked every 0.1 while both are in sight. With luck at 100 and 40 wide, the gold may begin
    // at 140 but not at 139.
    EXPECT_LE(luck.x + luck.width, won.x);
  }
}

}  // namespace
}  // namespace qv
