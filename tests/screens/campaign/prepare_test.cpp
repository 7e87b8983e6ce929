/*
 * Checks what happens between choosing a team and starting a battle: who may join and where he
 * stands, which team is proposed and kept, what is sent, and how the reply becomes a BattleSetup.
 * Each kind of battle is an Occasion that answers the same questions in its own way, so several
 * tests put many of them side by side. Own heroes live in the global player, which the fixture
 * sets up before each test, while hired ones are made apart from him.
 */
#include <gtest/gtest.h>

#include "core/datatable.h"
#include "net/request.h"
#include "player/choices.h"
#include "player/mercenary.h"
#include "player/session.h"
#include "screens/arena/arenateams.h"
#include "screens/campaign/raidfight.h"
#include "screens/crusade/crusadefight.h"
#include "screens/mines/mineteams.h"
#include "screens/prepare/candidates.h"
#include "screens/trials/trialfight.h"
#include "support/tables.h"
#include "support/testdevice.h"

namespace qv::ui {
namespace {

class PrepareTest : public testing::Test {
 protected:
  PrepareTest() {
    beginSession("1");
    player.setup(downmsg("user"));
    player.record()["_level"] = 50;
  }
  ~PrepareTest() override { clearDataTable(); }

  // Heroes 1 to 9 whose reach is a hundred times their number.
  void useReaches() {
    // Reach is found through two tables: Unit names the basic skill, here numbered like the hero,
    // and Skill gives its Max Range at level 0.
    std::string units = "KN,S,N\nID,Unit Type,Basic Skill\n", skills = "KN,KN,N\nSkill ID,Level,Max Range\n";
    for (int hero = 1; hero < 10; ++hero) {
      units += std::to_string(hero) + ",Hero," + std::to_string(hero) + "\n";
      skills += std::to_string(hero) + ",0," + std::to_string(reaches[hero]) + "\n";
    }
    provideTable("Unit", units.c_str());
    provideTable("Skill", skills.c_str());
  }
  HeroPtr hero(int tid, int level = 40) {
    player.addHero(tid);
    player.getHero(tid)->data["_level"] = level;
    return player.getHero(tid);
  }
  // The hero never enters the player's roster. The sort text matters to the tests: at the same
  // level of 40, "bLevel" is refused for a stage and "cHired" is not.
  HeroPtr hired(int tid, const char* sort = "cHired", int level = 40) {
    Message record = newHeroRecord(tid);
    record["_level"] = level;
    auto hero = std::make_shared<Hero>(record);
    hero->mercenaryData = MercenaryData{77, "Owner", 100, sort};
    return hero;
  }
  Lineup lineupOf(std::initializer_list<int> tids) {
    Lineup lineup;
    for (int tid : tids) lineup.append(hero(tid));
    return lineup;
  }

  // Indexed by hero number, with 0 as a filler. Heroes 1, 2, 8 and 9 share one reach and 3 to 6
  // another, which gives the ties tested below.
  int reaches[10] = {0, 100, 100, 200, 200, 200, 200, 300, 100, 100};
  TestDevice device;
};

TEST_F(PrepareTest, HeroesStandByTheirReach) {
  useReaches();
  struct Case {
    std::vector<int> team;
    int joins;
    size_t place;
  };
  // Places count from 0, shortest reach first. Ties do not all go one way: 5 lands behind 3 and 4,
  // but 4 lands before 3, and 8 before 1 and 2. A plain stable sort would fail one of these cases.
  for (const Case& c : {Case{{1, 3, 4, 7}, 5, 3}, Case{{1, 3}, 4, 1}, Case{{1, 2, 3}, 8, 0}, Case{{}, 1, 0},
                        Case{{1, 3}, 7, 2}, Case{{3, 7}, 1, 0}}) {
    Lineup lineup;
    for (int tid : c.team) lineup.append(hero(tid));
    EXPECT_EQ(lineup.insert(hero(c.joins)), c.place) << c.joins;
    EXPECT_EQ(lineup.placeOf(c.joins), c.place);
  }
}

TEST_F(PrepareTest, ATeamHasFivePlacesAndOneHiredHero) {
  Lineup lineup = lineupOf({1, 3});
  // The hired 3 is a different Hero object from the player's own 3 and is still refused.
  EXPECT_EQ(lineup.check(hired(3)), Lineup::Refusal::sameName);
  lineup.insert(hired(5));
  EXPECT_EQ(lineup.check(hired(6)), Lineup::Refusal::onlyOneHired);
  EXPECT_EQ(lineup.check(hero(6)), Lineup::Refusal::none);
  lineup.insert(hero(6));
  lineup.insert(hero(7));
  EXPECT_EQ(lineup.check(hero(8)), Lineup::Refusal::full);
  // Hero 5 was the hired one, so his leaving frees a place and the right to hire at once.
  lineup.remove(5);
  EXPECT_EQ(lineup.check(hired(8)), Lineup::Refusal::none);
}

TEST_F(PrepareTest, SomeHeroesMayNotCome) {
  using enum PickAnswer::Kind;
  const StageFight stage(3);
  const CrusadeFight crusade(1, {});
  const MineFight mine(downmsg("excavate_record"), downmsg("excavate_team"));
  const auto answer = [](const Occasion& occasion, const HeroPtr& hero) {
    return checkCondition(occasion, *hero).kind;
  };
  // One hero goes through all these states, so the order of the lines counts. Level 30 is too low
  // for the mine and 35 is enough. Mining matters to a garrison that does not already list him,
  // and the zeros carried from the crusade bar him there but not from a stage or the arena.
  HeroPtr own = hero(1, 30);
  EXPECT_EQ(answer(stage, own), pick);
  EXPECT_EQ(answer(mine, own), refuse);
  own->data["_level"] = 35;
  EXPECT_EQ(answer(mine, own), pick);
  own->setState("mining");
  EXPECT_EQ(answer(stage, own), pick);
  EXPECT_EQ(answer(Garrison(7, {}), own), askToRecall);
  EXPECT_EQ(answer(Garrison(7, {1}), own), pick);
  own->crusadeData = battle::CarriedState{0, 0, {}};
  EXPECT_EQ(answer(crusade, own), refuse);
  EXPECT_EQ(answer(stage, own), pick);
  EXPECT_EQ(answer(ArenaFight(5), own), pick);
  EXPECT_EQ(answer(ArenaDefence({}), own), pick);
  EXPECT_EQ(answer(stage, hired(2, "bLevel")), refuse);
  EXPECT_EQ(answer(stage, hired(2)), pick);
}

TEST_F(PrepareTest, OffersThatCanBeTakenComeFirst) {
  const auto list = mercenaryList(
      {hired(1, "bLevel", 70), hired(2, "cHired", 20), hired(3, "cHired", 30), hired(4, "cHired", 10)},
      {.heroLimit = {"level", 20}});
  // The limit includes 20, so only the hero of level 10 is dropped. Among those that can be taken
  // the higher level leads, and the "bLevel" one comes last in spite of his 70.
  ASSERT_EQ(list.size(), 3u);
  EXPECT_EQ(list[0]->tid(), 3);
  EXPECT_EQ(list[2]->tid(), 1);
}

TEST_F(PrepareTest, ATeamComesBack) {
  const StageFight campaign(3);
  setTeamData("common", {5, 5, 9, 6});
  for (int tid : {5, 9}) hero(tid);
  std::vector<HeroPtr> team = campaign.firstTeam();
  // The second 5 is dropped, and so is 6, whom the player does not own.
  ASSERT_EQ(team.size(), 2u);
  EXPECT_EQ(team[1]->tid(), 9);

  // The crusade does not admit the weak.
  player.getHero(9)->data["_level"] = 10;
  EXPECT_TRUE(CrusadeFight(1, {}).firstTeam().empty());
  // The stored team has shrunk to 5, so firstTeam does more than read: a hero it turns away can be
  // lost to the other modes that share this team.
  EXPECT_EQ(getTeamData("common"), std::vector<int>{5});

  // Hired heroes are not stored, and trials have teams of their own.
  Lineup lineup = lineupOf({1, 2});
  lineup.append(hired(3));
  campaign.keepTeam(lineup);
  EXPECT_EQ(getTeamData("common"), (std::vector<int>{1, 2}));
  ArenaFight(5).keepTeam(lineupOf({4}));
  TrialFight(20003).keepTeam(lineupOf({5}));
  EXPECT_EQ(getTeamData("pvp"), std::vector<int>{4});
  EXPECT_EQ(getTeamData("nophysical"), std::vector<int>{5});
  // No team was kept for this trial, yet it proposes two heroes, as many as the common team holds.
  EXPECT_EQ(TrialFight(20001).firstTeam().size(), 2u);
}

TEST_F(PrepareTest, AHiredHeroStaysForTheCrusade) {
  Message lent = downmsg("hired_hero");
  lent["_hero"]["_base"]["_tid"] = 7;
  mercenary::setCrusadeMercenary(player, lent);
  const HeroPtr guest = mercenary::getCrusadeMercenary(player);
  Lineup lineup = lineupOf({1, 2});
  lineup.append(guest);
  const CrusadeFight crusade(1, {});
  crusade.keepTeam(lineup);
  crusade.pressedGo(lineup);
  // The pointers are compared, so the very same Hero must come back, not a copy of him.
  EXPECT_EQ(crusade.firstTeam().at(2), guest);
  mercenary::setCrusadeMercenary(player, std::nullopt);
  EXPECT_EQ(CrusadeFight(2, {}).firstTeam().size(), 2u);
  player.getHero(1)->crusadeData = battle::CarriedState{0, 0, {}};
  EXPECT_EQ(CrusadeFight(2, {}).firstTeam().size(), 1u);
}

TEST_F(PrepareTest, EveryModeAsksBeforeItStarts) {
  const Lineup nobody;
  const Lineup one = lineupOf({1});
  // checkStart returns a value only when something holds up the start. That value may have an
  // empty text, as for the crusade, or offer another action instead, as for a garrison left with
  // nobody.
  EXPECT_TRUE(StageFight(3).checkStart(nobody));
  EXPECT_FALSE(StageFight(3).checkStart(one));
  EXPECT_TRUE(StageFight(251).checkStart(one));
  EXPECT_EQ(CrusadeFight(1, {}).checkStart(nobody)->text, "");
  EXPECT_FALSE(ArenaDefence({}).checkStart(nobody)->text.empty());
  EXPECT_TRUE(Garrison(7, {1}).checkStart(nobody)->instead);
  // Raids rest from five to eight.
  for (const auto& [hour, rests] : {std::pair(4, false), {5, true}, {7, true}, {8, false}}) {
    // The clock counts seconds, so hour 5 is 18000. The rest includes that moment and is over at
    // 8.
    device.now = hour * 3600;
    EXPECT_EQ(RaidFight(40001).checkStart(one).has_value(), rests) << hour;
  }

  EXPECT_FALSE(StageFight(3).question(one));
  // The question depends on who stays behind: with hero 1 as the only one owned there is none, but
  // with four more left out the stage asks.
  for (int tid : {2, 3, 4, 5}) hero(tid);
  EXPECT_TRUE(StageFight(3).question(one));
  EXPECT_FALSE(CrusadeFight(1, {}).question(one));
}

TEST_F(PrepareTest, EveryModeHasItsMessage) {
  Lineup lineup = lineupOf({1, 2});
  lineup.append(hired(3));
  // The type does not settle the digest: "excavate" goes without one for a garrison and with one
  // for a mine fight.
  const auto says = [&](const Occasion& occasion, std::string_view type, bool withDigest) {
    const StartMessage start = occasion.startMessage(lineup);
    EXPECT_EQ(start.message.type(), type);
    EXPECT_EQ(start.withDigest, withDigest) << type;
    return start.message;
  };
  says(StageFight(3), "enter_stage", true);
  EXPECT_EQ(says(TrialFight(21004), "enter_act_stage", true)["_stage_group"].integer(), 20004);
  says(ArenaFight(5), "ladder", false);
  says(ArenaDefence({}), "ladder", false);
  says(RaidFight(40001), "guild", true);
  says(Garrison(7, {}), "excavate", false);
  says(MineFight(downmsg("excavate_record"), downmsg("excavate_team")), "excavate", true);
  const Message crusade = says(CrusadeFight(1, {}), "tbc", true);
  // The hired 3 is listed like the player's own heroes, and _use_hire tells that someone was
  // hired.
  EXPECT_EQ(crusade["_start_bat"]["_heroids"].integers(), (std::vector<std::int64_t>{1, 2, 3}));
  EXPECT_EQ(crusade["_start_bat"]["_use_hire"].integer(), 1);
}

TEST_F(PrepareTest, TheReplyMakesTheBattle) {
  Lineup lineup = lineupOf({1});
  lineup.append(hired(2));
  Message treasure = downmsg("excavate_record"), team = downmsg("excavate_team");
  treasure["_type_id"] = 4;
  for (const auto& [hero, health] : {std::pair(5, 100), {6, 200}}) {
    team["_hero_bases"].add()["_tid"] = hero;
    team["_hero_dynas"].add()["_hp_perc"] = health;
  }
  Message reply = downmsg("excavate_start_battle_reply");
  reply["_rseed"] = 99;
  reply["_hero_bases"].add()["_tid"] = 7;
  const battle::BattleSetup setup = MineFight(treasure, team).setup(lineup, reply);
  EXPECT_EQ(setup.mode, battle::BattleMode::Excavation);
  EXPECT_EQ(setup.seed, 99);
  EXPECT_TRUE(setup.heroes.at(1).hired);
  // Hero 7 from the reply stands where the team had 5. Place 1 still holds 6, and the first state
  // keeps the health of 100 given with 5.
  EXPECT_EQ(setup.enemies.at(0).tid, 7);
  EXPECT_EQ(setup.enemies.at(1).tid, 6);
  EXPECT_EQ(setup.enemy_states.at(0).hp_perc, 100);

  Message raid = downmsg("instance_start");
  raid["_instance_info"]["_raid_id"] = 2;
  raid["_instance_info"]["_wave_index"] = 3;
  raid["_instance_info"]["_hp_info"] = std::vector<std::int64_t>{10000, 0, 5000, 0, 0};
  const battle::BattleSetup fight = RaidFight(40001).setup(lineup, raid);
  // Wave and health keep the numbering of the message: wave 3 stays 3, and the 5000 is still at
  // index 2.
  EXPECT_EQ(fight.wave, 3);
  EXPECT_EQ(fight.hp_info->at(2), 5000);
}

}  // namespace
}  // namespace qv::ui
