/*
 * Stores the player's choices and reads them back across sessions. Teams and notifications lie
 * under keys that start with the server's number, so changing the session changes what is found.
 */
#include "player/choices.h"

#include <gtest/gtest.h>

#include "host/preferences.h"
#include "host/record.h"
#include "player/session.h"
#include "support/testdevice.h"

using namespace qv;

TEST(PlayerChoices, BelongToOneServer) {
  TestDevice device;
  beginSession();
  EXPECT_THROW(getTeamData("pvp"), std::logic_error);
  beginSession("7");
  EXPECT_FALSE(loadNotificationData().saved);
  setTeamData("pvp", {12, 3, 140});
  EXPECT_EQ(host::preferences().text("7-test-device-td_pp"), "12,3,140,");
  EXPECT_EQ(getTeamData("pvp"), (std::vector<int>{12, 3, 140}));
  EXPECT_THROW(getTeamData("chess"), std::logic_error);
  saveNotificationData({});
  EXPECT_TRUE(loadNotificationData().saved);
  beginSession("8");
  EXPECT_TRUE(getTeamData("pvp").empty());
  setServerPreference("td_cm", "1,x2,30,4");
  // A number ends at its comma and stray letters are skipped: x2 gives 2, and the 4 without a
  // comma is dropped.
  EXPECT_EQ(getTeamData("common"), (std::vector<int>{1, 2, 30}));
  beginSession();

  storeSoundSwitch(false);
  EXPECT_FALSE(storedSoundSwitch());
  EXPECT_EQ(host::recordedCalls().back(), (host::HostCall{"KorvaxSetSoundSwitch", {"1"}}));
}
