#include <gtest/gtest.h>

#include "core/datatable.h"
#include "net/request.h"
#include "player/choices.h"
#include "player/session.h"
#include "screens/prepare/battlestart.h"
#include "screens/prepare/savedteams.h"
#include "support/tables.h"
#include "support/testdevice.h"

namespace qv::ui {
namespace {

class PrepareTest : public testing::Test {
 protected:
  PrepareTest() {
    session().server = "1";
    player.announce = nullptr;
    player.setup(downmsg("user"));
    player.record()["_level"] = 50;
  }
  ~PrepareTest() override { clearDataTable(); }

  // Heroes 1 to 9 whose reach is a hundred times their number.
  void useReaches() {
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

  int reaches[10] = {0, 100, 100, 200, 200, 200, 200, 300, 100, 100};
  TestDevice device;
  Player player;
};

TEST_F(PrepareTest, HeroesStandByTheirReach) {
  useReaches();
  struct Case {
    std::vector<int> team;
    int joins;
    size_t place;
  };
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
  EXPECT_EQ(lineup.check(hired(3)), Lineup::Refusal::sameName);
  lineup.insert(hired(5));
  EXPECT_EQ(lineup.check(hired(6)), Lineup::Refusal::onlyOneHired);
  EXPECT_EQ(lineup.check(hero(6)), Lineup::Refusal::none);
  lineup.insert(hero(6));
  lineup.insert(hero(7));
  EXPECT_EQ(lineup.check(hero(8)), Lineup::Refusal::full);
  lineup.remove(5);
  EXPECT_EQ(lineup.check(hired(8)), Lineup::Refusal::none);
}

TEST_F(PrepareTest, SomeHeroesMayNotCome) {
  using enum PickAnswer::Kind;
  const auto answer = [](PrepareMode mode, const HeroPtr& hero) {
    PrepareInfo info;
    info.mode = mode;
    return checkCondition(info, *hero).kind;
  };
  HeroPtr own = hero(1, 30);
  EXPECT_EQ(answer(PrepareMode::stage, own), pick);
  EXPECT_EQ(answer(PrepareMode::excavateAttack, own), refuse);
  own->data["_level"] = 35;
  EXPECT_EQ(answer(PrepareMode::excavateAttack, own), pick);
  own->setState("mining");
  EXPECT_EQ(answer(PrepareMode::stage, own), pick);
  EXPECT_EQ(answer(PrepareMode::excavateChange, own), askToRecall);
  own->crusadeData = battle::CarriedState{0, 0, {}};
  EXPECT_EQ(answer(PrepareMode::crusade, own), refuse);
  EXPECT_EQ(answer(PrepareMode::stage, own), pick);
  EXPECT_EQ(answer(PrepareMode::arenaAttack, own), pick);
  EXPECT_EQ(answer(PrepareMode::arenaDefend, own), pick);
  EXPECT_EQ(answer(PrepareMode::stage, hired(2, "bLevel")), refuse);
  EXPECT_EQ(answer(PrepareMode::stage, hired(2)), pick);
}

TEST_F(PrepareTest, OffersThatCanBeTakenComeFirst) {
  const auto list = mercenaryList(
      {hired(1, "bLevel", 70), hired(2, "cHired", 20), hired(3, "cHired", 30), hired(4, "cHired", 10)},
      {.heroLimit = {"level", 20}});
  ASSERT_EQ(list.size(), 3u);
  EXPECT_EQ(list[0]->tid(), 3);
  EXPECT_EQ(list[2]->tid(), 1);
}

TEST_F(PrepareTest, ATeamComesBack) {
  const PrepareInfo campaign{.stage_id = 3};
  setTeamData("common", {5, 5, 9, 6});
  for (int tid : {5, 9}) hero(tid);
  std::vector<HeroPtr> team = getLastTeam(player, campaign);
  ASSERT_EQ(team.size(), 2u);
  EXPECT_EQ(team[1]->tid(), 9);

  // A fight whose lists lack a hero forgets him.
  prepareLoadTeam(campaign, {player.getHero(5)});
  EXPECT_EQ(getTeamData("common"), std::vector<int>{5});

  // Hired heroes are not stored.
  Lineup lineup = lineupOf({1, 2});
  lineup.append(hired(3));
  keepTeam(campaign, lineup);
  EXPECT_EQ(getTeamData("common"), (std::vector<int>{1, 2}));
  EXPECT_EQ(lineupKind({.stage_id = 20003}), "nophysical");
  EXPECT_EQ(lineupKind({.stage_id = 20001}), "common");
  EXPECT_EQ(lineupKind({.mode = PrepareMode::arenaAttack, .stage_id = -1}), "pvp");
}

TEST_F(PrepareTest, AHiredHeroStaysForTheCrusade) {
  Lineup lineup = lineupOf({1, 2});
  const HeroPtr lent = hired(7);
  lineup.append(lent);
  PrepareInfo crusade{.mode = PrepareMode::crusade, .stage_id = -3, .hireMercenary = lent};
  keepTeam(crusade, lineup);
  keepCrusadeHire(lineup);
  EXPECT_EQ(getLastTeam(player, crusade).at(2), lent);
  crusade.hireMercenary = nullptr;
  EXPECT_EQ(getLastTeam(player, crusade).size(), 2u);
  player.getHero(1)->crusadeData = battle::CarriedState{0, 0, {}};
  EXPECT_EQ(getLastTeam(player, crusade).size(), 1u);
}

TEST_F(PrepareTest, EveryModeAsksBeforeItStarts) {
  const Lineup nobody;
  const Lineup one = lineupOf({1});
  const auto refused = [this](PrepareMode mode, const Lineup& lineup, int hour = 12, int stage = 3) {
    return checkStart(player, {.mode = mode, .stage_id = stage}, lineup, hour).has_value();
  };
  EXPECT_TRUE(refused(PrepareMode::stage, nobody));
  EXPECT_FALSE(refused(PrepareMode::stage, one));
  EXPECT_TRUE(refused(PrepareMode::stage, one, 12, 251));
  EXPECT_EQ(checkStart(player, {.mode = PrepareMode::crusade, .stage_id = -3}, nobody, 12)->text, "");
  EXPECT_FALSE(refused(PrepareMode::excavateChange, nobody));
  EXPECT_FALSE(refused(PrepareMode::guildInstance, one, 4));
  EXPECT_TRUE(refused(PrepareMode::guildInstance, one, 5));
  EXPECT_TRUE(refused(PrepareMode::guildInstance, one, 7));
  EXPECT_FALSE(refused(PrepareMode::guildInstance, one, 8));

  EXPECT_FALSE(lacksHeroes(player, {}, one));
  for (int tid : {2, 3, 4, 5}) hero(tid);
  EXPECT_TRUE(lacksHeroes(player, {}, one));
  EXPECT_FALSE(lacksHeroes(player, {.mode = PrepareMode::crusade}, one));
}

TEST_F(PrepareTest, EveryModeHasItsMessage) {
  Lineup lineup = lineupOf({1, 2});
  lineup.append(hired(3));
  struct Case {
    PrepareMode mode;
    int stage;
    const char* type;
    bool digest;
  };
  for (const Case& c :
       {Case{PrepareMode::stage, 3, "enter_stage", true},
        Case{PrepareMode::stage, 20001, "enter_act_stage", true},
        Case{PrepareMode::arenaAttack, -1, "ladder", false},
        Case{PrepareMode::arenaDefend, -1, "ladder", false}, Case{PrepareMode::crusade, -3, "tbc", true},
        Case{PrepareMode::guildInstance, 40001, "guild", true},
        Case{PrepareMode::excavateChange, 0, "excavate", false},
        Case{PrepareMode::excavateAttack, -18, "excavate", true}}) {
    const StartMessage start = startMessage({.mode = c.mode, .stage_id = c.stage}, lineup);
    EXPECT_EQ(start.type, c.type);
    EXPECT_EQ(start.withDigest, c.digest) << start.type;
  }
  const StartMessage crusade = startMessage({.mode = PrepareMode::crusade, .stage_id = -3}, lineup);
  EXPECT_EQ(crusade.message["_start_bat"]["_heroids"].integers(), (std::vector<std::int64_t>{1, 2, 3}));
  EXPECT_EQ(crusade.message["_start_bat"]["_use_hire"].integer(), 1);
}

TEST_F(PrepareTest, TheReplyMakesTheBattle) {
  Lineup lineup = lineupOf({1});
  lineup.append(hired(2));
  PrepareInfo attack{.mode = PrepareMode::excavateAttack, .stage_id = -18};
  attack.enemies = {{{.tid = 5}, {100.0, 0.0, {}}}, {{.tid = 6}, {200.0, 0.0, {}}}};
  attack.excavateTypeid = 4;
  Message reply = downmsg("excavate_start_battle_reply");
  reply["_rseed"] = 99;
  reply["_hero_bases"].add()["_tid"] = 7;
  const battle::BattleSetup setup = battleSetup(attack, lineup, reply);
  EXPECT_EQ(setup.mode, battle::BattleMode::Excavation);
  EXPECT_EQ(setup.seed, 99);
  EXPECT_TRUE(setup.heroes.at(1).hired);
  EXPECT_EQ(setup.enemies.at(0).tid, 7);
  EXPECT_EQ(setup.enemies.at(1).tid, 6);
  EXPECT_EQ(setup.enemy_states.at(0).hp_perc, 100);

  Message raid = downmsg("instance_start");
  raid["_instance_info"]["_raid_id"] = 2;
  raid["_instance_info"]["_wave_index"] = 3;
  raid["_instance_info"]["_hp_info"] = std::vector<std::int64_t>{10000, 0, 5000, 0, 0};
  const battle::BattleSetup fight =
      battleSetup({.mode = PrepareMode::guildInstance, .stage_id = 40001}, lineup, raid);
  EXPECT_EQ(fight.wave, 3);
  EXPECT_EQ(fight.hp_info->at(2), 5000);
}

}  // namespace
}  // namespace qv::ui
