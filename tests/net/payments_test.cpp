// Diamonds for money: the store of this desktop, the client and the game server together.
#include "game.h"
#include "host/hostevents.h"
#include "host/settings.h"
#include "host/store.h"
#include "net/localstore.h"
#include "player/account.h"
#include "player/dailyjobs.h"
#include "support/tables.h"
#include "tables/vip.h"

namespace qv {
namespace {

// In a shop with a monthly card, diamonds that are sold once, others that come after them, and more that can
// be bought at any time.
class PaymentTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    provideTable("Recharge",
                 "KN,S,N,N,N,N,N,N\nID,Type,Cost,Get Diamond,VIP Exp,Limit,Replace ID,Days\n"
                 "10300,MonthlyCard,0,500,300,,,30\n10500,Instant,0,710,150,1,,\n"
                 "10510,Instant,9.99,1500,300,1,10500,\n10400,Instant,4.99,505,150,,,\n"
                 "10404,Instant,99.99,12875,3000,,,\n");
  }
  void TearDown() override {
    host::provideSetting("payment", {});
    host::takeEvents();
    GameTest::TearDown();
  }

  void pay(int product, const char* price) {
    host::KorvaxBuyDiamond(1, 1, "diamonds", std::to_string(product), std::to_string(getUserid()), price, 1);
  }
  // How many payments the store has reported since the last call.
  static size_t reports() { return host::takeEvents().size(); }

  // The client starts again, and the player signs in.
  void restart() {
    resetEventSystem();
    endSession();
    network::load();
    setPuid("tester");
    signIn();
    host::KorvaxGetShopPriceInfo("");
    ASSERT_TRUE(settle());
  }

  // Asks for the balances, as after every payment, and answers them when both sides have the same.
  std::vector<std::int64_t> balances() {
    Message query = upmsg("query_data");
    for (const char* type : {"rmb", "recharge", "monthcard"}) query["_type"].add(type);
    send(std::move(query), "query_data");
    EXPECT_TRUE(settle());
    const auto of = [](Player& who) {
      return std::vector<std::int64_t>{who.rmb(), who.record()["_recharge_sum"].integer(),
                                       getRechargeLimit(who, 10500), getMonthCardLeftTimes(who, 10300)};
    };
    EXPECT_EQ(of(player), of(theirs()));
    return of(player);
  }
  using Balances = std::vector<std::int64_t>;
};

TEST_F(PaymentTest, GoWellOrWrong) {
  signIn();
  const std::int64_t before = player.rmb();
  struct Case {
    const char* trouble;
    std::int64_t diamonds;
    size_t reports;
  };
  std::int64_t bought = 0;
  for (const Case& each : std::initializer_list<Case>{{"", 505, 1}, {"fail", 0, 1}, {"twice", 505, 2}}) {
    host::provideSetting("payment", each.trouble);
    pay(10400, "4.99");
    ASSERT_TRUE(settle());
    EXPECT_EQ(reports(), each.reports) << each.trouble;
    bought += each.diamonds;
    EXPECT_EQ(balances(), (Balances{before + bought, bought / 505 * 150, 0, 0})) << each.trouble;
  }
  host::provideSetting("payment", "5");
  pay(10400, "4.99");
  UpdateEventSystem(4);
  ASSERT_TRUE(settle());
  EXPECT_EQ(reports(), 0u);
  UpdateEventSystem(2);
  ASSERT_TRUE(settle());
  EXPECT_EQ(reports(), 1u);
  EXPECT_EQ(balances().front(), before + bought + 505);
}

TEST_F(PaymentTest, OutliveTheClient) {
  signIn();
  std::int64_t diamonds = player.rmb();
  // Before the server hears of it, when it has heard, and when its answer is on the way.
  for (auto die : std::initializer_list<std::function<void()>>{
           [&] { host::provideSetting("payment", "60"); },
           [&] { server->mischief.lose = 1; },
           [&] { server->mischief.drop = 1; },
       }) {
    die();
    pay(10400, "4.99");
    run(200);
    host::provideSetting("payment", {});
    server->mischief = {};
    restart();
    diamonds += 505;
    EXPECT_EQ(balances().front(), diamonds);
    restart();
    EXPECT_EQ(balances().front(), diamonds) << "the same receipt again";
  }
}

// The payment comes late, when somebody else sits at the same machine.
TEST_F(PaymentTest, BelongToWhoeverPaid) {
  signIn();
  const std::int64_t before = player.rmb();
  host::provideSetting("payment", "5");
  pay(10400, "4.99");
  setPuid("guest");
  signIn();
  host::KorvaxGetShopPriceInfo("");
  UpdateEventSystem(6);
  ASSERT_TRUE(settle());
  EXPECT_EQ(reports(), 0u);
  EXPECT_EQ(server->accounts.find("guest")->player.rmb(), before);
  host::provideSetting("payment", {});
  restart();
  EXPECT_EQ(balances().front(), before + 505);
}

// Servers number their players alike, so both are the same one here.
TEST_F(PaymentTest, BelongToTheServerOfWhoeverPaid) {
  signIn();
  const std::int64_t before = player.rmb();
  host::provideSetting("payment", "5");
  pay(10400, "4.99");
  host::provideSetting("payment", {});
  gameServer().id = "2";
  restart();
  EXPECT_EQ(balances().front(), before);
  gameServer().id = "1";
  restart();
  EXPECT_EQ(balances().front(), before + 505);
}

TEST_F(PaymentTest, SellWhatIsDue) {
  signIn();
  const std::int64_t before = player.rmb();
  pay(10510, "9.99");  // only after 10500
  pay(10500, "0.00");
  pay(10500, "0.00");  // once
  pay(10300, "0.00");
  pay(10300, "0.00");  // not before it ends
  pay(10404, "0.99");  // costs more
  pay(10404, "nan");
  pay(99999, "0.99");
  ASSERT_TRUE(settle());
  EXPECT_EQ(reports(), 8u);
  EXPECT_EQ(balances(), (Balances{before + 710 + 500, 150 + 300, 1, 31}));
  EXPECT_EQ(player.vipLevel(), getVipLevel(150 + 300).level);
  pass(40 * 86400);
  pay(10300, "0.00");
  pay(10510, "9.99");
  ASSERT_TRUE(settle());
  EXPECT_EQ(balances(), (Balances{before + 710 + 1000 + 1500, 150 + 600 + 300, 1, 31}));
}

TEST_F(PaymentTest, AForgedReceiptBuysNothing) {
  signIn();
  const std::int64_t before = player.rmb();
  const auto hand = [&](const std::string& receipt) {
    std::string result;
    Message message = upmsg("store_receipt");
    message["_receipt"] = receipt;
    send(std::move(message), "store_receipt",
         Request{.handler = [&](const Reply& reply) { result = reply.result(); }});
    EXPECT_TRUE(settle());
    return result;
  };
  Message payment("up", "payment");
  payment["_transaction"] = "t1";
  payment["_puid"] = getPuid();
  payment["_product"] = 10510;
  payment["_price"] = "9.99";
  const std::string early = localstore::seal(payment);
  payment["_transaction"] = "t2";
  payment["_puid"] = "somebody";
  const std::string others = localstore::seal(payment);
  payment["_puid"] = getPuid();
  payment["_product"] = 10500;
  payment["_price"] = "0.00";
  const std::string good = localstore::seal(payment);
  std::string changed = good;
  changed[20] ^= 1;
  EXPECT_EQ(hand(""), "refused");
  EXPECT_EQ(hand(payment.serialize()), "refused");
  EXPECT_EQ(hand(changed), "refused");
  EXPECT_EQ(hand(others), "refused");
  EXPECT_EQ(hand(early), "refused");
  EXPECT_EQ(balances(), (Balances{before, 0, 0, 0}));
  EXPECT_EQ(hand(good), "success");
  EXPECT_EQ(hand(good), "known");
  EXPECT_EQ(hand(early), "known") << "it was paid back";
  EXPECT_EQ(balances(), (Balances{before + 710, 150, 1, 0}));
}

}  // namespace
}  // namespace qv
