// The rules of the windows around the hub.
#include <gtest/gtest.h>

#include <algorithm>

#include "core/datatable.h"
#include "core/languagetexts.h"
#include "core/localstring.h"
#include "core/packing.h"
#include "net/request.h"
#include "player/account.h"
#include "screens/dailylogin/signinnotice.h"
#include "screens/settings/cdkeywindow.h"
#include "screens/settings/namerules.h"
#include "screens/settings/notification.h"
#include "support/tables.h"
#include "support/testdevice.h"

namespace qv::ui {
namespace {

// The reward table holds visits 1, 2 and 4, so its run breaks at the missing 3. Recharge sums of
// 10, 20 and 30 stand for VIP levels 1 to 3, and visit 2 doubles its reward from level 2 on.
class SignInTest : public testing::Test {
 protected:
  SignInTest() {
    provideTable("DailyLoginReward",
                 "KN,KN,KN,S,N,N,N\nYear,Month,Visit,Reward Type,Reward ID,Reward Amount,Double Reward VIP "
                 "Level\n2023,11,1,Diamond,0,20,0\n2023,11,2,Hero,3,1,2\n2023,11,4,Diamond,0,5,0\n");
    provideTable("VIP", "KN,N\nVIP Level,Recharge\n0,0\n1,10\n2,20\n3,30\n");
    who.setup(downmsg("user"));
  }
  ~SignInTest() override { clearDataTable(); }

  // As the player stands after a claim, so many days ago.
  void set(int visits, const char* status, int daysAgo, int recharge) {
    Field login = who.record()["_daily_login"];
    login["_frequency"] = visits;
    login["_status"] = status;
    // Whole days are taken off the device's clock: 0 is a claim of today, 1 one made at this hour
    // yesterday.
    login["_last_login_date"] = static_cast<std::int64_t>(device.now) - daysAgo * 86400;
    who.record()["_recharge_sum"] = recharge;
  }

  TestDevice device;
  Player who;
};

TEST_F(SignInTest, AsksForWhatTheVipLevelAllows) {
  struct Case {
    int visits;
    const char* status;
    int daysAgo, recharge;
    int asked;  // 0 for nothing
    const char* type;
    bool due;
  };
  // With half of visit 2 taken today, a sum of 10 gives VIP 1 and nothing to ask for, while 20
  // gives VIP 2 and asks for the "vip" half with status 3. In the last case a new day has come but
  // the run has no third reward: there is no claim, yet the sign-in still counts as due.
  for (const Case& each : std::initializer_list<Case>{{0, "nothing", 1, 0, 2, "all", true},
                                                      {1, "all", 0, 0, 0, "", false},
                                                      {1, "all", 1, 0, 2, "common", true},
                                                      {2, "part", 0, 10, 0, "", false},
                                                      {2, "part", 0, 20, 3, "vip", true},
                                                      {1, "all", 1, 30, 1, "all", true},
                                                      {2, "all", 1, 30, 0, "", true}}) {
    set(each.visits, each.status, each.daysAgo, each.recharge);
    const auto claim = claimOf(who);
    const std::string place = std::to_string(each.visits) + each.status + std::to_string(each.recharge);
    EXPECT_EQ(claim ? claim->_status : 0, each.asked) << place;
    EXPECT_EQ(claim ? claim->type : "", each.type) << place;
    EXPECT_EQ(isSignInDue(who), each.due) << place;
  }
  EXPECT_EQ(rewardCount(), 2);  // the gap ends the month
  set(1, "all", 1, 0);
  // Visit 2 is due in this state, but the number still counts the one visit made.
  EXPECT_EQ(getCheckinNumber(who), 1);
  EXPECT_EQ(getRewardStatus(who, 3), SignInState::future);
}

TEST_F(SignInTest, AHeroMayComeAsSoulStones) {
  provideTable("fragment", "KN,N,N\nProduct ID,Fragment ID,Fragment Count\n3,126,10\n");
  Message granted = downmsg("ask_daily_login_reply");
  granted["_items"].add(packItem(126, 7));
  const SignInReward hero = *getRewardAt(2);
  // The reply decides the amount: the table promises one hero, the server sent 7 of his stones,
  // and 7 is what is booked and returned.
  EXPECT_EQ(takeSignInReward(who, hero, granted), 7);
  EXPECT_EQ(who.getEquipAmount(126), 7);
  const auto notice = signInNotice("common", hero, 7);
  ASSERT_EQ(notice.items.size(), 3u);  // with a word about VIP
  EXPECT_EQ(notice.items[1].amount, 7);
  EXPECT_EQ(notice.items[1].displayAmount, 1);
  // The number of items follows the claim: 4 for a full one, 3 for the common half of a reward
  // that VIP doubles, 2 where the table's VIP level is 0.
  EXPECT_EQ(signInNotice("all", hero, 1).items.size(), 4u);
  EXPECT_EQ(signInNotice("common", *getRewardAt(1), 1).items.size(), 2u);
}

TEST(NameRules, CountCharactersOfAnyScript) {
  // In UTF-8 the five letters take seven bytes. Letters count, bytes don't, and line breaks are
  // left out.
  EXPECT_EQ(nameCharacters("Größe\r\n"), 5);
  EXPECT_EQ(nameCharacters("영웅들이모"), 5);
  // Thirteen characters still pass and the fourteenth is too many, whatever number the text key
  // mentions.
  EXPECT_EQ(nameFault("1234567890123"), std::nullopt);
  EXPECT_EQ(nameFault("12345678901234"), "BENAME.NAME_CAN_NOT_EXCEED_SEVEN_WORDS");
  EXPECT_EQ(nameFault(""), "BENAME.PLEASE_ENTER_A_NAME");
}

TEST(NameRules, TheDiceKnowNamesInEveryLanguage) {
  const auto english = [](const std::string& name) {
    const auto& rows = getDataTable("affixcount")->rows();
    return std::ranges::any_of(rows, [&](const DataRow* row) { return row->text("Name") == name; });
  };
  for (const std::string& code : languagesWithTexts()) {
    setCurrentLanguage(code);
    for (int i = 0; i < 50; ++i) {
      const std::string name = suggestName();
      EXPECT_EQ(nameFault(name), std::nullopt) << name;
      EXPECT_EQ(english(name), code == "en-US") << name;
    }
  }
  // The language outlives this test; without this line later ones would run in the last language
  // of the list.
  setCurrentLanguage("en-US");
}

TEST(Reminders, ShowTheirTimeByTheClockOfTheDevice) {
  // The second argument less the third, in seconds, is added to the hour, wrapped at 24 and
  // rounded to a full hour: 18 less 2.5 is 15.5 and shows 16:00, and 21 plus 5.5 is 26.5, so 2.5,
  // and shows 3:00.
  EXPECT_EQ(reminderTime(12, 7200, 7200), "12:00");
  EXPECT_EQ(reminderTime(12, 0, 43200), "00:00");
  EXPECT_EQ(reminderTime(9, 0, 43200), "21:00");
  EXPECT_EQ(reminderTime(18, 0, 9000), "16:00");
  EXPECT_EQ(reminderTime(21, 19800, 0), "3:00");
}

TEST(GiftPack, IsBookedAndListedInOrder) {
  Player who;
  who.announce = nullptr;
  who.setup(downmsg("user"));
  Message pack = downmsg("cdkey_gift_reply")["_pack"].makeRecord();
  pack["_diamond"] = 500;
  pack["_items"].add(packItem(390, 4));
  // Booking and listing are one call: diamonds come first and go to rmb, then the items.
  const auto rewards = takeGiftPack(who, pack);
  ASSERT_EQ(rewards.size(), 2u);
  EXPECT_EQ(rewards[0].type, "Diamond");
  EXPECT_EQ(rewards[1].id, 390);
  EXPECT_EQ(who.rmb(), 500);
  EXPECT_EQ(who.getEquipAmount(390), 4);
}

}  // namespace
}  // namespace qv::ui
