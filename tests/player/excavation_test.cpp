/*
 * Runs the excavation data through its whole life: treasures are loaded, searched, attacked, won,
 * garrisoned and removed, by handing server replies to the functions that take them. These keep
 * the list of treasures and also change the player's money and the states of his heroes. Amounts
 * are computed from the clock when asked for, so the tests move device.now and ask again. The
 * player is shared with the rest of the program, and the fixture renews him around each test.
 */
#include "player/excavation.h"

#include <gtest/gtest.h>

#include "core/time.h"
#include "player/hero.h"
#include "support/tables.h"
#include "support/testdevice.h"

namespace qv::excavation {
namespace {

// The player's user number, which is also the number of his team in a treasure.
constexpr std::int64_t self = 700;
// The wild guards' team number, which leads to stage 30044.
constexpr std::int64_t guards = 44;

class Mines : public testing::Test {
 protected:
  // The player is no member of the fixture, so whatever an earlier test left in him has to be
  // cleared first.
  Mines() {
    player = Player();
    player.announce = nullptr;
    Message user = downmsg("user");
    user["_userid"] = self;
    user["_money"] = 1000;
    player.setup(user);
    for (int tid : {1, 2, 3, 4}) player.addHero(tid);
  }
  ~Mines() override {
    player = Player();
    clearDataTable();
  }

  std::int64_t now() const { return static_cast<std::int64_t>(device.now); }

  // A treasure that yields half a piece a minute and hero, with a team of these heroes.
  Message treasure(std::int64_t id, const char* owner, const char* state, std::int64_t team,
                   std::initializer_list<int> heroes, std::int64_t ends = 0) {
    Message record = downmsg("excavate_record");
    record["_id"] = id;
    record["_type_id"] = 4;
    record["_owner"] = owner;
    record["_state"] = state;
    record["_state_end_ts"] = ends;
    record["_storage"] = 100;
    // Counted in ten-thousandths of a piece: 5000 is the half.
    record["_produce_speed"] = 5000;
    Message defenders = record["_team"].add();
    defenders["_team_id"] = team;
    // Ten pieces are there from the start, so the amounts below begin at 10.
    defenders["_res_got"] = 10;
    for (int tid : heroes) defenders["_hero_bases"].add()["_tid"] = tid;
    return record;
  }
  void open(std::initializer_list<Message> treasures) {
    Message reply = downmsg("query_excavate_data_reply");
    for (const Message& one : treasures) reply["_excavate"].add(one);
    // Seconds that an attack may take; beginAttack adds them to the present time.
    reply["_cfg"]["_attack_timeout"] = 1800;
    initData(player, reply);
  }
  // The found treasure is the last one in the list.
  void find(const Message& treasure) {
    Message reply = downmsg("search_excavate_reply");
    reply["_result"] = "success";
    reply["_excavate"] = treasure;
    takeSearch(player, reply);
  }
  std::string states() {
    std::string all;
    // One letter for each hero, in the order of their numbers: m while he digs, i when he is idle.
    for (int tid : {1, 2, 3, 4}) all += player.getHero(tid)->state().front();
    return all;
  }

  TestDevice device;
};

TEST_F(Mines, AreDugUpByEveryHeroUntilNothingIsLeft) {
  struct Case {
    const char* state;
    std::int64_t ends;  // from now
    int seconds;
    double produced, left;
  };
  // Three heroes dig 1.5 pieces a minute, so 20 minutes add 30 to the first 10. A battle doesn't
  // stop them. Preparing does: of 1200 seconds with 600 of preparation only ten minutes count,
  // which gives 10 + 15 = 25. After 6000 seconds 160 are dug up, and what is left stays at 0
  // instead of going negative.
  for (const Case& c : {Case{"occupy", 0, 0, 10, 90}, Case{"occupy", 0, 1200, 40, 60},
                        Case{"battle", 900, 1200, 40, 60}, Case{"prepare", 600, 600, 10, 90},
                        Case{"prepare", 600, 1200, 25, 75}, Case{"occupy", 0, 6000, 160, 0}}) {
    SCOPED_TRACE(std::string(c.state) + " " + std::to_string(c.seconds));
    open({treasure(1, "mine", c.state, self, {1, 2, 3}, now() + c.ends)});
    // In the player's own treasure battle and prepare are shown as occupy, before any time has
    // passed.
    EXPECT_EQ((*getData(player, 1))["_state"].text(), "occupy");
    EXPECT_EQ(getProduceSpeed(player, 1), 1.5);
    device.now += c.seconds;
    EXPECT_EQ(getProduced(player, 1), c.produced);
    EXPECT_EQ(getStorage(player, 1), c.left);
  }
  EXPECT_EQ(getProduced(player, 1, 5), 0) << "somebody who is not there";
  EXPECT_EQ(getProduced(player, 2), 0);
}

TEST_F(Mines, KeepWhatWasDugUpWhenOthersGoOn) {
  open({treasure(1, "mine", "occupy", self, {1, 2})});
  device.now += 600;
  // The change must settle what two heroes dug so far: 10 + 10 = 20. Counting all 20 minutes at
  // the new speed of one hero would end at 20, not at 25.
  changeGarrison(player, 1, {3});
  EXPECT_EQ(states(), "iimi");
  EXPECT_EQ(getProduced(player, 1), 20);
  device.now += 600;
  EXPECT_EQ(getProduced(player, 1), 25);
  releaseHeroes(player, {3});
  EXPECT_EQ(states(), "iiii");
  EXPECT_EQ(getProduceSpeed(player, 1), 0);
}

TEST_F(Mines, CountWildGuardsByTheirStage) {
  open({treasure(1, "monster", "occupy", guards, {1})});
  // The list of heroes in the record holds one, but for wild guards the monsters of the stage's
  // first wave count, up to the first empty slot.
  const DataRow* wave = getDataTable("Battle")->row(30044, 1);
  int monsters = 0;
  while (monsters < 5 && wave->integer("Monster " + std::to_string(monsters + 1) + " ID") > 0) ++monsters;
  EXPECT_EQ(getProduceSpeed(player, 1, guards), 0.5 * monsters);
}

TEST_F(Mines, ShareWhatWasDugUpWithRobbers) {
  struct Case {
    int kind;
    double produced;
    int robber, owner;
  };
  // Each share is rounded down by itself, so they needn't add up: 36 pieces give 7 and 28, and one
  // goes to nobody. Kind 5 divides three to seven without a rest.
  for (const Case& c :
       {Case{7, 36, 7, 28}, Case{5, 192000, 57600, 134400}, Case{3, 99.9, 39, 59}, Case{1, 0, 0, 0}}) {
    const auto kind = treasureProfile(c.kind);
    EXPECT_EQ(robbersShare(*kind, c.produced), c.robber) << c.kind;
    EXPECT_EQ(ownersShare(*kind, c.produced), c.owner) << c.kind;
  }
}

TEST_F(Mines, CostMoreWithEverySearchOfTheDay) {
  // A price of 0 ends the day's searches. Three are possible, and the 80 behind the gap is never
  // reached.
  provideTable("GradientPrice", "KN,N\nTimes,Excavate Search\n1,10\n2,20\n3,40\n4,0\n5,80\n");
  device.now = 1700024340;  // 04:59
  EXPECT_EQ(getMaxSearchTime(), 3);
  for (int price : {10, 20, 40}) {
    EXPECT_FALSE(checkSearchTimeMax(player));
    EXPECT_EQ(getExcavateSearchCost(player), price);
    const std::int64_t before = player.money();
    // The price serves as the treasure's number too, so that each find is a different one.
    find(treasure(price, "monster", "occupy", guards, {}));
    EXPECT_EQ(before - player.money(), price);
  }
  EXPECT_EQ(getData(player).size(), 1u) << "what was found before is lost";
  EXPECT_TRUE(checkSearchTimeMax(player));
  // Beyond the last search the price stays at the last one.
  EXPECT_EQ(getExcavateSearchCost(player), 40);
  Message refused = downmsg("search_excavate_reply");
  refused["_result"] = "failed";
  // A refused search costs nothing: 1000 - 10 - 20 - 40 is still 930.
  takeSearch(player, refused);
  EXPECT_EQ(player.money(), 930);
  // At 05:00 the game day turns and the count begins anew.
  device.now += 60;
  EXPECT_EQ(getExcavateSearchTimes(player), 0);

  provideTable("GradientPrice", "KN,N\nTimes,Excavate Search\n1,0\n");
  EXPECT_TRUE(checkSearchTimeMax(player));
  EXPECT_EQ(getExcavateSearchCost(player), 0);
}

TEST_F(Mines, AreLimitedByVipLevel) {
  const Message first = treasure(1, "mine", "occupy", self, {1}),
                second = treasure(2, "mine", "occupy", self, {2}),
                other = treasure(3, "others", "occupy", 5, {3});
  // The limit grows from one mine to two at level 1, and level 2 adds nothing. That is why more is
  // possible at level 0 and no longer at level 1. Treasures of others don't count.
  provideTable("VIP", "KN,N,N\nVIP Level,Recharge,Excavate Treasure Amount\n0,0,1\n1,10,2\n2,20,2\n");
  open({other});
  EXPECT_FALSE(checkMineExcavateMax(player));
  open({other, first});
  EXPECT_TRUE(checkMineExcavateMax(player));
  EXPECT_TRUE(canMineExcavateBeMore(player));
  player.setRechargeSum(10);
  EXPECT_FALSE(checkMineExcavateMax(player));
  open({other, first, second});
  EXPECT_TRUE(checkMineExcavateMax(player));
  EXPECT_FALSE(canMineExcavateBeMore(player));
}

TEST_F(Mines, AreFoundAttackedWonAndLost) {
  open({treasure(1, "mine", "occupy", self, {4}), treasure(2, "others", "prepare", 5, {1}, now() + 60)});
  EXPECT_EQ(getData(player).front()["_id"].integer(), 2) << "the newest comes first";
  // The same prepare that reads as occupy in an own treasure becomes revengeProtect in somebody
  // else's.
  EXPECT_EQ((*getData(player, 2))["_state"].text(), "revengeProtect");
  EXPECT_TRUE(needRevengeCheck(player, 2));
  revengeCheck(player, 2);
  EXPECT_FALSE(needRevengeCheck(player, 2));

  find(treasure(3, "monster", "occupy", guards, {}));
  EXPECT_EQ(getTagType(player, 3), Tag::search);
  // This is the position in the list, counted from 0, not the treasure's number.
  EXPECT_EQ(getSearchedID(player), 2u);
  EXPECT_TRUE(checkAttacking(player, 3));
  beginAttack(player, 3);
  EXPECT_EQ(getTagType(player, 3), Tag::attack);
  EXPECT_EQ((*getData(player, 3))["_state_end_ts"].integer(), now() + 1800);
  EXPECT_FALSE(checkAttacking(player, 2));

  battle::BattleExit exit;
  exit.self_heroes = {{.heroid = 1, .hp_perc = 0}, {.heroid = 2, .hp_perc = 4000, .mp_perc = 50}};
  exit.oppo_heroes = {{.heroid = 9, .hp_perc = 77}};
  // The player's wounds go to his heroes, those of the other side to its team in the treasure.
  keepWounds(player, 3, guards, exit);
  EXPECT_EQ(player.getHero(2)->excavateData->hp_perc, 4000);
  EXPECT_EQ((*getTeamData(player, 3, guards))["_hero_dynas"].records().front()["_hp_perc"].integer(), 77);

  Message won = downmsg("excavate_end_battle_reply");
  won["_result"] = "victory";
  won["_excavate"] = treasure(3, "mine", "prepare", self, {2}, now() + 60);
  won["_reward"]["_type"] = "gold";
  won["_reward"]["_param1"] = 5;
  const std::int64_t before = player.money();
  // The reply replaces the treasure, pays the reward and puts hero 2 to work, all in one call.
  takeBattleEnd(player, won);
  EXPECT_EQ(player.money(), before + 5);
  EXPECT_EQ(getTagType(player, 3), Tag::mine);
  EXPECT_EQ(states(), "imii");
  EXPECT_EQ(player.getHero(1)->excavateData->hp_perc, 10000) << "wounds heal";
  // Asking uses the answer up, so a second call says no. The reward below behaves alike.
  EXPECT_TRUE(isLastOccupy(player, 3));
  EXPECT_FALSE(isLastOccupy(player, 3));
  EXPECT_TRUE(getBattleReward(player));
  EXPECT_FALSE(getBattleReward(player));

  removeExcavate(player, 3);
  EXPECT_EQ(states(), "iiii");
  EXPECT_EQ(getTagType(player, 3), Tag::none);
  takeInvitation(player, treasure(8, "others", "occupy", 5, {1}));
  // Treasures 1 and 2 are no longer listed by now. The invited one counts as mine although its
  // owner is somebody else.
  EXPECT_EQ(getData(player).size(), 1u);
  EXPECT_EQ(getTagType(player, 8), Tag::mine);
}

}  // namespace
}  // namespace qv::excavation
