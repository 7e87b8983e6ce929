// What the server offers by itself, claimed by taps.
#include "engine/director.h"
#include "road.h"

namespace qv {
namespace {

// Plays the offers as a player meets them: it opens the list on the hub, taps a row, earns the
// reward by a purchase or by draws, and claims it. Balances are read just before a claim, so that
// the difference is the reward alone. The last test moves the device's clock to see the marks go
// and return.
class OffersRoad : public Road {
 protected:
  // The list, from the button on the hub; the offer opens by a tap on its row.
  void openOffer(const char* picture, engine::Point row) {
    tap("icon1");
    ASSERT_TRUE(until([] { return find("framelist").has_value(); }, 5));
    play(1);
    look("list");
    tap(row);
    tap(row);  // a hasty player
    ASSERT_TRUE(until([] { return find("frame1").has_value(); }, 5));
    play(1);
    look(picture);
  }
};

TEST_F(OffersRoad, PurchasesReachRewards) {
  enterHub();
  openOffer("nothing-paid", {400, 257});
  tap("rules");
  play(1);
  look("rules");
  tap("cExit");
  play(0.5);
  tap("goto");
  play(1);
  tap("product_10401");
  play(0.5);
  tap("ok_button");
  play(3);
  tap("mclose");
  play(1);
  openOffer("paid", {400, 257});
  const std::int64_t before = player.rmb();
  const engine::Point first{200, 240}, second{200, 140};
  // The balance checked after the refusal covers this tap too: it must have paid nothing.
  tap(second);  // wants more
  play(1);
  server->mischief.refusal = "operation_not_permit";
  tap(first);
  expectRefusal("operation_not_permit");
  EXPECT_EQ(player.rmb(), before);
  // A refused claim can be made again, and two quick taps pay once: before + 20, not before + 40.
  tap(first);
  tap(first);
  play(1.5);
  look("claimed");
  EXPECT_EQ(player.rmb(), before + 20);
  for (const char* layer : {"ok", "frame1", "framelist"}) {
    EXPECT_TRUE(find(layer)) << layer;
    engine::director().backKey();
    play(1);
    EXPECT_FALSE(find(layer)) << layer;
  }
}

TEST_F(OffersRoad, DrawsBringMore) {
  enterHub();
  theirs().addMoney(200000);
  enterHub();
  const engine::Point tenTimesBronze{400, 147};
  openOffer("not-drawn", tenTimesBronze);
  tap("goto1");
  arrive("tavern");
  tap("bronze_check");
  play(1);
  tap("bronze_ten_buy");
  waitAndTap("ok");
  play(1);
  tap("back");
  arrive("main");
  openOffer("drawn", tenTimesBronze);
  // Read after the draws, so that their price does not matter. The two taps below add 10000 once,
  // not 20000.
  const std::int64_t before = player.money();
  tap("getprize1");
  tap("getprize1");
  play(1.5);
  look("claimed");
  EXPECT_EQ(player.money(), before + 10000);
  EXPECT_TRUE(shows("x10,000"));
  tap("ok");
  play(1);
  look("nothing-waits");
  EXPECT_FALSE(find("getprize1"));
}

TEST_F(OffersRoad, AMarkStandsForNewsAlone) {
  const auto marked = [this](const char* mark) { return until([&] { return find(mark).has_value(); }, 2); };
  device.now = 1798000000;  // in a month with rewards
  enterHub();
  EXPECT_TRUE(marked("ui21"));
  tap("icon1");
  ASSERT_TRUE(until([] { return find("framelist").has_value(); }, 5));
  play(1);
  tap("cExit");
  play(1);
  tap("dailylogin");
  play(1.5);
  tap("day1");
  play(1.5);
  tap("ok");
  play(1);
  tap("close");
  play(1);
  enterHub();
  EXPECT_FALSE(marked("ui21"));
  EXPECT_FALSE(marked("dlTag"));
  // The next day begins on the open hub.
  device.now += 86400;
  // There is no enterHub() before this check, so the mark has to appear on the hub that is already
  // on the screen.
  play(62);
  EXPECT_TRUE(marked("dlTag"));
  device.now += 3 * 86400;
  enterHub();
  EXPECT_TRUE(marked("ui21"));
}

}  // namespace
}  // namespace qv
