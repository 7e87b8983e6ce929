#include "screens/events/activitywindow.h"

#include <gtest/gtest.h>

#include "net/request.h"

namespace qv::activitys {
namespace {

TEST(ActivityGroups, StandInTheirOrderWithoutWhatIsUnknown) {
  Message reply = downmsg("activity_info_reply");
  for (const auto& [name, ids] : std::initializer_list<std::pair<const char*, std::vector<std::int64_t>>>{
           {"ChristmasActivity", {2, 7, 1}}, {"Later", {1}}, {"NearActivity", {1}}}) {
    Message group = reply["_last_activity_info"].add();
    group["_group_id"] = name;
    group["_activity_ids"] = ids;
  }
  const auto groups = activityGroups(reply);
  ASSERT_EQ(groups.size(), 2u);
  EXPECT_EQ(groups[0].name, "NearActivity");
  EXPECT_EQ(groups[1].activities, (std::vector{2, 1}));
}

}  // namespace
}  // namespace qv::activitys
