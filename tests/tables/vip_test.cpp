/*
 * Checks how a sum of recharges is turned into a VIP level, with the distance to the next one.
 */
#include "tables/vip.h"

#include <gtest/gtest.h>

#include "support/tables.h"

TEST(Vip, TheRechargeGivesTheLevel) {
  qv::provideTable("VIP", "KN,N\nVIP Level,Recharge\n0,0\n1,60\n2,300\n");
  struct Case {
    double sum;
    int level;
    double missing, next;
  };
  // 60 reaches its level exactly, 299 lacks 1 to 300, and beyond the last row nothing is missing
  // while nextRecharge stays at 300.
  for (const Case& c :
       std::vector<Case>{{0, 0, 60, 60}, {60, 1, 240, 300}, {299, 1, 1, 300}, {5000, 2, 0, 300}}) {
    qv::VipLevel result = qv::getVipLevel(c.sum);
    EXPECT_EQ(result.level, c.level) << c.sum;
    EXPECT_EQ(result.missing, c.missing) << c.sum;
    EXPECT_EQ(result.nextRecharge, c.next) << c.sum;
  }
  qv::clearDataTable();
}
