#include "screens/offers/activities.h"

#include <gtest/gtest.h>

#include "net/request.h"

namespace qv::ui::activities {
namespace {

TEST(Activities, TellWhenARewardCanBeTaken) {
  struct Case {
    const char* type;
    int threshold, reached, taken;
    bool claimable;
  };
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

}  // namespace
}  // namespace qv::ui::activities
