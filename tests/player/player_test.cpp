/*
 * Plays through the player's record: items, vitality, levels, stages, tasks, mails, draws and
 * shops. The functions work on the one message that setup received, so many checks look into its
 * packed words directly. Time comes from the fixture's now, and a test lets hours or days pass by
 * adding to it. Announcements are collected by name in news, to be counted afterwards.
 */
#include "player/player.h"

#include <gtest/gtest.h>

#include "core/message.h"
#include "core/packing.h"
#include "core/time.h"
#include "host/log.h"
#include "player/account.h"
#include "player/dailycounts.h"
#include "player/dailyjobs.h"
#include "player/digest.h"
#include "player/gamerules.h"
#include "player/playerlimit.h"
#include "player/record.h"
#include "player/shops.h"
#include "player/stages.h"
#include "player/tasks.h"
#include "player/tavern.h"
#include "support/tables.h"

namespace qv {
namespace {

constexpr std::int64_t noon = 1767960000;  // 2026-01-09 12:00 UTC
constexpr std::int64_t day = 86400;

// A player with a clock of his own, in a small world of tables.
class PlayerTest : public testing::Test {
 protected:
  void SetUp() override {
    host::setLogSink([](std::string_view) {});
    // Days and shop hours are reckoned in UTC here, whatever the clock was set to before.
    serverClock().serverTimeZone = 0;
    provideTable("PlayerLevel",
                 "KN,N,N,N,N,N,AS\nLevel,Exp,Vitality Reward,Max Hero Level,Max Vitality,Chapter,Unlock\n"
                 "1,10,20,10,100,1,\n2,10,20,30,100,0,PVP\n79,1000,30,79,100,4,\n80,2000,0,80,100,0,\n");
    provideTable("Levels", "KN,N\nLevel,Exp\n29,500\n30,600\n31,\n");
    provideTable("Unit",
                 "KN,N,N,S,N\nID,Initial Rank,Initial Stars,Name,Basic Skill\n3,1,2,Lina,0\n7,2,1,OK,0\n");
    provideTable("SkillGroup", "KN,KN,N\nCaster ID,Slot,Init Level\n3,1,1\n");
    provideTable(
        "Stage",
        "KN,N,N,N,N,N\nStage ID,Stage Group,Chapter ID,Money Reward,Exp Reward,Heroexp Reward\n"
        "-1,0,101,0,0,0\n1,1,1,50,0,100\n2,1,1,50,0,100\n3,1,1,50,0,100\n17,1,1,50,0,100\n10001,1,1,50,0,0\n"
        "10002,3,1,50,0,0\n10017,17,1,50,0,0\n");
    provideTable(
        "Battle",
        "KN,KN,N,N,N,N,N\nStage ID,Wave,Monster 1 ID,Monster 2 ID,Monster 3 ID,Monster 4 ID,Monster 5 ID\n"
        "1,1,101,101,102,,\n");
    // The player asks for the time again at each call, so changing now is enough to move him.
    who.clock = [this] { return now; };
    who.announce = [this](std::string_view event, std::vector<Value>) { news.emplace_back(event); };
    Message user = downmsg("user");
    user["_level"] = 1;
    who.setup(user);
  }
  void TearDown() override {
    host::setLogSink(nullptr);
    clearDataTable();
  }

  std::int64_t now = noon;
  Player who;
  std::vector<std::string> news;
};

TEST_F(PlayerTest, KeepsItemsAndTheirWordsInStep) {
  who.addEquip(101, 5);
  who.addEquip(102, 1);
  EXPECT_EQ(who.equip_order(), (std::vector<int>{102, 101}));
  // 5 + 996 would be 1001, but an item stops at 999.
  who.addEquip(101, 996);
  EXPECT_EQ(who.getEquipAmount(101), 999);
  // Asking for more than there is takes nothing, or the next call would fail.
  EXPECT_FALSE(who.consumeEquip(102, 2));
  EXPECT_TRUE(who.consumeEquip(102, 1));
  // An item that is used up loses its word instead of keeping one with amount 0.
  EXPECT_EQ(who.record()["_items"].integers(), (std::vector<std::int64_t>{packItem(101, 999)}));

  Player again;
  again.announce = nullptr;
  again.setup(who.record().copy());
  EXPECT_EQ(again.getEquipAmount(101), 999);
}

TEST_F(PlayerTest, VitalityComesBackInWholeIntervals) {
  Field vitality = who.record()["_vitality"];
  vitality["_current"] = 90;
  // A point comes every 360 seconds. 725 seconds hold two, and the 5 left over count towards the
  // third, so 355 remain.
  vitality["_lastchange"] = now - 725;
  who.refreshVitality();
  EXPECT_EQ(who.getVitality(), 92);
  EXPECT_EQ(who.getVitalityNextUpdate(), 355);
  who.addVitality(60);  // a gift may pass the cap, and then nothing comes back
  now += 3600;
  who.refreshVitality();
  EXPECT_EQ(who.getVitality(), 152);
  // Falling below the cap of 100 starts a new interval at this moment. The hour spent above it
  // gives nothing, and the next point takes the full 360 seconds.
  who.addVitality(-60);
  now += 359;
  who.refreshVitality();
  EXPECT_EQ(who.getVitality(), 92);
  now += 1;
  who.refreshVitality();
  EXPECT_EQ(who.getVitality(), 93);
}

TEST_F(PlayerTest, SkillPointsComeBackUpToTheCap) {
  Field skill = who.record()["_skill_level_up"];
  skill["_skill_levelup_chance"] = 3;
  // With 300 seconds a point, 950 seconds bring three, and 50 of the fourth are over: 250 remain.
  skill["_skill_levelup_cd"] = now - 950;
  EXPECT_EQ(getSkillLvupChance(who).points, 6);
  EXPECT_EQ(getSkillLvupNextCount(who), 250);
  addSkillPoint(who, 30);
  EXPECT_EQ(getSkillLvupChance(who).points, 36);
}

TEST_F(PlayerTest, LevelsRiseUntilTheCap) {
  // Levels 1 and 2 take 10 each and leave 5. Leaving each of them brings 20 vitality, 40 together.
  who.addExp(25);
  EXPECT_EQ(who.getLevel(), 3);
  EXPECT_EQ(who.getVitality(), 40);
  EXPECT_EQ(std::count(news.begin(), news.end(), "playerLevelup"), 2);
  who.record()["_level"] = 79;
  who.record()["_exp"] = 300;
  who.addExp(900, "battle");
  EXPECT_EQ(who.getLevel(), 80);
  // 300 + 900 pays the 1000 of level 79. At the last level the bar is shown full, not at the
  // remaining 200.
  EXPECT_EQ(who.getExp(), 2000);
  who.addExp(50);
  EXPECT_TRUE(who.teamAlreadyMaxLevel);
}

TEST_F(PlayerTest, HeroesStopAtTheLimitOfTheTeam) {
  who.record()["_level"] = 2;
  who.addHero(3);
  HeroPtr hero = who.getHero(3);
  hero->data["_level"] = 29;
  hero->data["_exp"] = 400;
  // The preview leaves the hero as he is; addExp below starts from the same numbers and ends the
  // same.
  Hero::LevelExp preview = hero->getLevelExp(who, 800);
  EXPECT_EQ(preview.level, 30);
  EXPECT_EQ(preview.exp, 600);
  hero->addExp(who, 800);
  EXPECT_EQ(hero->level(), 30);
  EXPECT_EQ(hero->exp(), 600);
  // Team level 2 allows heroes up to 30. Of the 800 points 100 finish level 29 and 600 fill level
  // 30, so 700 were taken and the rest is lost.
  EXPECT_EQ(who.heroCache[3].expIncrement, 700);
  // The hero object and the player's record are one.
  EXPECT_EQ(who.record()["_heroes"].records().at(0)["_level"].integer(), 30);

  Message other = hero->data.copy();
  other["_stars"] = 4;
  // The existing hero object takes over the new data, so pointers to it stay good.
  who.resetHero(other);
  EXPECT_EQ(hero->stars(), 4);
}

TEST_F(PlayerTest, StarsLieInTheirWordsAndOnlyRise) {
  setStageStars(who, 2, 1);
  setStageStars(who, 2, 3);
  setStageStars(who, 2, 2);
  setStageStars(who, 10017, 3);
  // Each stage has two bits and a word holds sixteen stages. Three stars for stage 2 are 3 << 2 =
  // 12, and the later two stars don't lower them.
  EXPECT_EQ(who.record()["_userstage"]["_normal_stage_stars"].integers(), (std::vector<std::int64_t>{12}));
  // Elite stages count from 10000 in a list of their own: 17 is the first stage of the second
  // word.
  EXPECT_EQ(who.record()["_userstage"]["_elite_stage_stars"].integers(), (std::vector<std::int64_t>{0, 3}));
  EXPECT_EQ(getStageProgress(who), 3);
  setStageStars(who, 10002, 3);  // its normal stage has no stars yet
  EXPECT_EQ(getEliteStageProgress(who), 1);
  loadStageStars(who);
  EXPECT_EQ(getStageStar(who, 10017), 3);
  setStageStars(who, 16, 2);  // the highest bit of its word
  EXPECT_EQ(who.record()["_userstage"]["_normal_stage_stars"].integers(),
            (std::vector<std::int64_t>{12 + (2ll << 30)}));
}

TEST_F(PlayerTest, EliteDaysArePackedPerStage) {
  // This is 21 * 256 + 2 * 16 + 3: stage 21, two runs, three resets. The stage may be named with
  // or without the 10000.
  who.record()["_userstage"]["_elite_daily_record"] = std::vector<std::int64_t>{5411};
  EXPECT_EQ(getStageLimit(who, 10021), 2);
  EXPECT_EQ(getStageLimitResetTimes(who, 21), 3);
  // The refresh sets the runs back to 0 and counts one more reset. Otherwise the four runs added
  // next would make six.
  refreshStageEliteLimit(who, 10021);
  addStageLimit(who, 10021, 4);
  EXPECT_EQ(getStageLimit(who, 10021), 4);
  EXPECT_EQ(getStageLimitResetTimes(who, 10021), 4);
  resetEliteLimit(who);
  EXPECT_EQ(getStageLimitResetTimes(who, 10021), 0);
}

TEST_F(PlayerTest, BossesDropEachThresholdOnce) {
  who.hpLoots = {{2, 1, {{500, {101}, false}}}};
  EXPECT_EQ(getHpLootOfMonster(who, 2, 1, 50, 40).size(), 0u);
  // The fall from 60 yields the loot, the one that begins at 50 doesn't. After that the entry is
  // spent, however far the next fall goes.
  EXPECT_EQ(getHpLootOfMonster(who, 2, 1, 60, 40).size(), 1u);
  EXPECT_EQ(getHpLootOfMonster(who, 2, 1, 70, 40).size(), 0u);
  who.loots = {0x4465};
  EXPECT_EQ(getStageLootOfMonster(who, 2, 1).at(0).id, 101);
  EXPECT_TRUE(getStageLootOfMonster(who, 2, 2).empty());
  EXPECT_EQ(getStageLoots(who).size(), 2u);
}

TEST_F(PlayerTest, WonStagesFeedTasksAndDailyJobs) {
  provideTable("Task",
               "KN,KN,S,AN,N\nTask Line,Task ID,Task Progress Type,Task Progress ID,Task Target\n"
               "20,1,FarmStage,1,5\n21,1,KillMonster,101,9\n");
  provideTable("Todolist",
               "KN,S,N,N,AN\nTask ID,Task Progress Type,Task Progress ID,Task Target,Trigger ID\n"
               "4,FarmPVEStage,0,10,\n6,FarmChapter,102,2,\n");
  addTask(who, 20, 1);
  addTask(who, 21, 1);
  for (int job : {4, 6}) who.record()["_dailyjob"].add()["_id"] = job;
  Record record(who);
  // Stage 1 belongs to chapter 1, so the job for chapter 102 stays at 0.
  record.successFarmStage(1, 3);
  EXPECT_EQ(taskProgress(who, 20, 1), 3);
  EXPECT_EQ(taskProgress(who, 21, 1), 2);  // both monsters, once whatever the runs
  EXPECT_EQ(getDailyjobCount(who, 4), 3);
  EXPECT_EQ(getDailyjobCount(who, 6), 0);
  record.successFarmStage(1, 10);
  EXPECT_TRUE(canClaimDailyjob(who, 4));
  // This marks the job as claimed today, so it can't be claimed twice although its target is
  // reached.
  resetDailyjobTime(who, 4);
  EXPECT_FALSE(canClaimDailyjob(who, 4));
  // The count of today ends with the day, while the one without a scope goes on.
  EXPECT_EQ(record.get("farmStage", 1, Record::Scope::today), 13);
  now += day;
  EXPECT_EQ(record.get("farmStage", 1, Record::Scope::today), 0);
  EXPECT_EQ(record.get("farmStage", 1), 13);
}

TEST_F(PlayerTest, SignInCountsTheDaysOfItsMonth) {
  recievedDailyLoginReward(who, "common");
  EXPECT_EQ(getLoginFrequency(who), 1);
  // The common half is taken and the VIP half still open. Taking all closes both.
  EXPECT_EQ(getLoginRewardStatus(who), "vip");
  now += day;
  EXPECT_EQ(getLoginRewardStatus(who), "common");
  // Today's sign-in is counted before it is made.
  EXPECT_EQ(getLoginFrequency(who), 2);
  recievedDailyLoginReward(who, "all");
  EXPECT_EQ(getLoginRewardStatus(who), "received");
  now += 22 * day;  // February the 1st, 12:00
  EXPECT_EQ(getLoginFrequency(who), 1);
  now += 3 * day;  // the 1st was missed: the month counts anew all the same
  EXPECT_EQ(getLoginFrequency(who), 1);
}

TEST_F(PlayerTest, MailsBringTheirAttachmentsOnce) {
  Message mail = downmsg("sys_mail");
  // Item 3 is the number of a hero, so it joins the heroes rather than the pack.
  mail.set(Value::record({{"_id", 9},
                          {"_status", "unread"},
                          {"_money", 40},
                          {"_items", Value::list({packItem(101, 2), packItem(3, 1)})}}));
  Message letter = downmsg("sys_mail");
  letter["_id"] = 10;
  letter["_status"] = "unread";
  refreshMailData(who, {mail, letter});
  // Only unread mails are counted. The list can still hold one when this is 0.
  EXPECT_EQ(getMailAmount(who), 2);
  readMail(who, 9);
  readMail(who, 9);
  readMail(who, 10);
  EXPECT_EQ(who.money(), 40);
  EXPECT_EQ(who.getEquipAmount(101), 2);
  EXPECT_TRUE(who.getHero(3));
  EXPECT_EQ(who.mail_list->size(), 1u);
  EXPECT_EQ(getMailAmount(who), 0);
}

TEST_F(PlayerTest, FreeDrawsCountForTheirOwnBox) {
  useFreeTavern(who, "bronze");
  EXPECT_EQ(getTavernLeftTimes(who, "bronze"), 4);
  EXPECT_EQ(getTavernLeftTimes(who, "gold"), 1);
  refreshFirstTavern(who, "gold", true);
  // First draws are remembered apart for the two kinds, and using one leaves the other.
  EXPECT_TRUE(isFirstTavern(who, "gold", false));
  refreshFirstTavern(who, "gold", false);
  EXPECT_FALSE(isFirstTavern(who, "gold", true));
  // One entry for each box, however often it was changed.
  EXPECT_EQ(who.record()["_tavern_record"].size(), 2u);
  now += day;
  EXPECT_EQ(getTavernLeftTimes(who, "bronze"), 5);
}

TEST_F(PlayerTest, ShopsKnowTheirNextRefresh) {
  provideTable("Shop", "KN,AS\nShop ID,Refresh Times\n1,9:00;12:00;18:00;21:00\n");
  Message shop = downmsg("shop");
  shop["_id"] = 1;
  auto next = [&](std::int64_t time, std::int64_t last) {
    now = time;
    shop["_last_auto_refresh_time"] = last;
    refreshShopData(who, shop);
    return getShopNextAutoRefreshPoint(who, 1)->point - noon;
  };
  // The refresh times also depend on the device's clock, so it has to follow now.
  host::device().clock = [this] { return static_cast<double>(now); };
  EXPECT_EQ(next(noon + 3600, noon + 5), 6 * 3600);
  // The result is the first point after the last refresh, even if it has passed: at 13:00 a shop
  // refreshed at 11:00 is due since 12:00.
  EXPECT_EQ(next(noon + 3600, noon - 3600), 0);
  EXPECT_EQ(next(noon + 10 * 3600, noon + 9 * 3600 + 1), 21 * 3600);
  // The clock refers to this test object and must not outlive it.
  host::device().clock = nullptr;
}

TEST_F(PlayerTest, AreasOpenByLevelStageAndVip) {
  EXPECT_FALSE(playerlimit::checkAreaUnlock(who, "PVP"));
  who.record()["_level"] = 2;
  EXPECT_TRUE(playerlimit::checkAreaUnlock(who, "PVP"));
  // An area without a requirement is open.
  EXPECT_TRUE(playerlimit::checkAreaUnlock(who, "NamedNowhere"));
  EXPECT_FALSE(playerlimit::checkAreaUnlock(who, "shop"));
  playerlimit::AreaRequirement box = playerlimit::unlockRequire(who, "Magic Soul Box");
  EXPECT_FALSE(playerlimit::checkAreaUnlock(who, "Magic Soul Box"));
  who.setRechargeSum(lookupDataTable("VIP", "Recharge", box.value).integer());
  EXPECT_TRUE(playerlimit::checkAreaUnlock(who, "Magic Soul Box"));
  EXPECT_EQ(std::count(news.begin(), news.end(), "vipLevelup"), 1);
  // Level 2 has 0 as its chapter, so the 1 of the level before still holds.
  EXPECT_EQ(playerlimit::maxChapter(who), 1);
}

TEST_F(PlayerTest, EveryVipLevelBringsItsGifts) {
  EXPECT_EQ(getvipGift(1).size(), 4u);
  EXPECT_TRUE(getvipGift(0).empty());
}

// He has ten element skills, and his page trains three.
TEST(HeroInBattle, KaelKnowsAllHisSkills) {
  Message kael = newHeroRecord(53);
  kael["_skill_levels"] = std::vector<std::int64_t>{40, 9, 7, 8};
  // The four stored levels stay in front, and the other eight places are filled with 7.
  EXPECT_EQ(battleHero(kael).skill_levels, (std::vector<int>{40, 9, 7, 8, 7, 7, 7, 7, 7, 7, 7, 7}));
}

TEST_F(PlayerTest, DigestDependsOnWhatIsOwnedAlone) {
  Player other;
  other.announce = nullptr;
  other.setup(downmsg("user"));
  // Heroes and items are added in different orders on purpose, which must not show in the digest.
  // One item more must.
  for (int tid : {7, 3}) who.addHero(tid);
  for (int tid : {3, 7}) other.addHero(tid);
  who.addEquip(107, 2);
  who.addEquip(102, 1);
  other.addEquip(102, 1);
  other.addEquip(107, 3);
  EXPECT_NE(tomd5(who), tomd5(other));
  other.consumeEquip(107, 1);
  EXPECT_EQ(tomd5(who), tomd5(other));
}

TEST_F(PlayerTest, RecipesComeDownToMaterials) {
  provideTable("equipcraft",
               "KN,N,N,N,N,N\nItem_ID,Components,Component1,Component1 Count,Component2,Component2 Count\n"
               "110,2,111,,112,\n111,2,113,,114,\n120,1,121,20,,\n");
  // An empty count means one. The missing 111 is broken down in turn to 113 and 114, so 110 waits
  // for 114 alone.
  who.addEquip(112);
  who.addEquip(113);
  EXPECT_FALSE(isEquipCraftable(who, 110));
  who.addEquip(114);
  EXPECT_TRUE(isEquipCraftable(who, 110));
  who.addEquip(121, 19);
  EXPECT_FALSE(isEquipCraftable(who, 120));
  who.addEquip(121);
  EXPECT_TRUE(isEquipCraftable(who, 120));
}

}  // namespace
}  // namespace qv
