/*
 * Tests when rewards of activities and offers can be taken, when an offer ends and how its
 * description is cut, then opens offer screens full of rewards. Activities and offers keep their
 * progress in the same fields but follow different rules, so each has its own table of cases.
 * openOffer() serves the screen tests and lets screenOf() choose the screen by the offer's type.
 */
#include "core/time.h"
#include "net/request.h"
#include "screens/offers/activities.h"
#include "screens/offers/offerrules.h"
#include "screens/roomforwords.h"
#include "ui/openscreen.h"

namespace qv::ui::activities {
namespace {

TEST(Activities, TellWhenARewardCanBeTaken) {
  struct Case {
    const char* type;
    int threshold, reached, taken;
    bool claimable;
  };
  // For recharges and spending, the threshold itself is not enough: 60 of 60 gives nothing, 61
  // does, and a reward once taken is gone. For draws, the last number counts rewards already
  // taken, so 11 reached against 10 taken leaves one. An unknown type has nothing to claim.
  for (const Case& each : std::initializer_list<Case>{{"rmb_recharge", 60, 60, 0, false},
                                                      {"rmb_recharge", 60, 61, 0, true},
                                                      {"diamond_consume", 60, 61, 1, false},
                                                      {"combo_gd_tavern", 1, 10, 10, false},
                                                      {"combo_gd_tavern", 1, 11, 10, true},
                                                      {"something_new", 1, 11, 0, false}}) {
    Message activity = downmsg("ask_activity_info_reply")["_activity_info"].add();
    activity["_type"] = each.type;
    Message tier = activity["_rewards"].add();
    tier["_amount"] = each.threshold;
    tier["_dailyjob"]["_task_target"] = each.reached;
    tier["_dailyjob"]["_last_rewards_time"] = each.taken;
    EXPECT_EQ(hasClaimableTier(activity), each.claimable) << each.type << each.reached;
  }
}

// The tier has no threshold of its own. waitingRewards() is tested without one, and the test of
// stateOf() adds it.
Message drawOffer(int reached, int taken) {
  Message offer = downmsg("activity_record");
  Message job = offer["_rewards"].add()["_dailyjob"].makeRecord();
  job["_task_target"] = reached;
  job["_last_rewards_time"] = taken;
  return offer;
}

TEST(Offers, OweWhatWasReachedAndNotTaken) {
  struct Case {
    int threshold, reached, taken;
    offers::TierState state;
  };
  // Unlike the activities above, an offer's tier can be claimed as soon as the threshold is met:
  // 60 of 60 is enough. A value other than 0 in the last field, here a time, marks it as claimed.
  for (const Case& each : std::initializer_list<Case>{{60, 59, 0, offers::TierState::belowThreshold},
                                                      {60, 60, 0, offers::TierState::claimable},
                                                      {60, 60, 1700000000, offers::TierState::claimed}}) {
    const Message tier = drawOffer(each.reached, each.taken)["_rewards"].records()[0];
    // The tier is const, so the threshold is written through a second Message. This works only
    // because both refer to the same record.
    Message(tier).set(Value::record({{"_amount", each.threshold}}));
    EXPECT_EQ(offers::stateOf(tier), each.state) << each.reached;
  }
  // What waits is the difference, 7 - 4 = 3. When more was taken than reached, the result is 0 and
  // not -1.
  EXPECT_EQ(offers::waitingRewards(drawOffer(7, 4)), 3);
  EXPECT_EQ(offers::waitingRewards(drawOffer(7, 8)), 0);
}

TEST(Offers, EndBeforeTheirRewardsDo) {
  Message offer = downmsg("activity_record");
  offer["_end_time"] = 1000;
  // The last second still belongs to the offer: it runs at 1000 and is over at 1001. Rewards can
  // be claimed for one more day, up to and including 87400.
  EXPECT_FALSE(offers::isOver(offer, 1000));
  EXPECT_TRUE(offers::isOver(offer, 1001));
  EXPECT_FALSE(offers::isClaimTimeOver(offer, 1000 + 86400));
  EXPECT_TRUE(offers::isClaimTimeOver(offer, 1001 + 86400));
}

TEST(Offers, CutDescriptionsBetweenLetters) {
  Message offer = downmsg("activity_record");
  // In UTF-8 the last letter takes two bytes, which makes 185. A cut after byte 184 would leave
  // half a letter, so the whole letter has to go.
  offer["_desc"] = std::string(183, 'a') + "\u00e4";
  EXPECT_EQ(offers::descriptionOf(offer), std::string(183, 'a'));
}

// With as many rewards as there can be, of every kind.
void openOffer(const char* type) {
  load();
  Message offer = downmsg("activity_record");
  offer["_type"] = type;
  offer["_end_time"] = getSystemTime() + 9 * 86400;
  const std::string texts = "OFFER." + std::string(type);
  offer["_title"] = texts + ".TITLE";
  offer["_desc"] = texts + ".DESCRIPTION";
  // Both tiers have reached their threshold; the first is not taken yet and the second is. With
  // five rewards in each, the screen has ten to place.
  for (int taken : {0, 1}) {
    Message tier = offer["_rewards"].add();
    tier["_amount"] = 100000;
    tier["_dailyjob"]["_task_target"] = 100000;
    tier["_dailyjob"]["_last_rewards_time"] = taken;
    for (const char* kind : {"rand_soul", "rmb", "item", "money", "hero"}) {
      Message reward = tier["_rewards"].add();
      reward["_type"] = kind;
      // Heroes have ids of their own, so 218 serves only the other kinds. The string_view makes
      // this compare letters; two plain pointers would be compared by address.
      reward["_id"] = std::string_view(kind) == "hero" ? 33 : 218;
      reward["_amount"] = 100000;
    }
  }
  openScreen(screenOf(type), offer.value());
}

TEST_F(RoomForWords, RewardsForPurchases) {
  check([] { openOffer("rmb_recharge"); });
}
TEST_F(RoomForWords, RewardsForDiamonds) {
  check([] { openOffer("diamond_consume"); });
}
TEST_F(RoomForWords, RewardsForDraws) {
  check([] { openOffer("magic_soul_tavern"); });
}

}  // namespace
}  // namespace qv::ui::activities
