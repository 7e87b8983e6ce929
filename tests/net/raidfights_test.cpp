/*
 * Plays real battles in the raids of a guild and tells the test server how they ended. enterRaids
 * makes an account that may fight there, and fightRaid asks the server for a start, builds the
 * battle from its answer and returns the outcome. Nothing reaches the server until a test hands
 * that outcome to report, so a test can falsify it or let time pass first. Refusals gather in
 * errors, which the tests empty after each expected one, so that later checks see only new ones.
 */
#include "fights.h"
#include "player/stages.h"

// The player fights in the raids of his guild.
namespace qv {
namespace {

// enterRaids has to come before fightRaid, which reads the raids of the player's guild, and a
// query of the raids comes before the first fight.
class RaidFightsTest : public FightsTest {
 protected:
  // A fight in the raid that has come to that stage.
  battle::BattleExit fightRaid(int stage) {
    // Entries are few.
    for (Message raid : server->accounts.find("tester")->stored["_guild"]["_raids"].records())
      raid.clear("_entries");
    // Seed, raid and wave are taken from this answer, so the battle is the one the server has
    // begun and not one of the test's choosing.
    const Message start = ask("guild", "_instance_start", Value::record({{"_stage_id", stage}}));
    battle::BattleSetup setup = setupOf(BattleMode::GuildRaid, stage, start["_rseed"].integer(), {1, 2, 3});
    const Field info = start["_instance_info"];
    setup.raid_id = info["_raid_id"].int32();
    setup.wave = info["_wave_index"].int32();
    // Health comes along when the wave has been fought before. Without it hp_info stays unset, and
    // the battle starts with its usual enemies.
    if (info["_hp_info"].present()) {
      std::vector<std::int64_t> health = info["_hp_info"].integers();
      setup.hp_info.emplace(health.begin(), health.end());
    }
    return fight(setup);
  }

  // A team that does not win a raid stage at once.
  void enterRaids() {
    signIn();
    theirs().record()["_level"] = 60;
    theirs().record()["_recharge_sum"] = 1000000;
    for (int stage = 1; stage < 150; ++stage) setStageStars(theirs(), stage, 3);
    ask("guild", "_join", Value::record({{"_guild_id", 2}}));
    for (int hero : {1, 2, 3}) {
      if (!theirs().getHero(hero)) theirs().addHero(hero);
      theirs().getHero(hero)->data["_level"] = 40;
    }
  }
};

// A raid goes on where the last fight left it, and the next one opens behind it.
TEST_F(RaidFightsTest, GuildRaidsGoOnFromFightToFight) {
  enterRaids();
  Message raid = downmsg("raid_summary");
  // The newest raid stands last in the summary. The variable holds only the latest answer, so
  // look() is called again after each change.
  auto look = [&] { raid = ask("guild", "_instance_query")["_summary"].records().back().copy(); };
  look();
  const int first = raid["_stage_id"].int32();
  // This is one past the raid's last stage: seven stages from 40001 on would give 40008.
  const int last = first + lookupDataTable("Raid", "Stages Count", 1).integer();
  battle::BattleExit exit = fightRaid(first);
  ASSERT_NE(exit.result, battle::resultVictory);
  ASSERT_GT(exit.damage, 0);
  const double bonus = lookupDataTable("VIP", "Raid Gold Bonus", theirs().vipLevel()).number();
  // Only the damage is blown up, so the refusal must come from that number. The same fight is then
  // started afresh and told honestly.
  battle::BattleExit boast = exit;
  boast.damage *= 1000000;
  report(boast);
  EXPECT_EQ(std::exchange(errors, {}).size(), 1u);
  exit = fightRaid(first);
  // The sum is worked out before the report, which changes the money. Damage of 12340 with a bonus
  // of 1.5 would add 1234 * 1.5 = 1851.
  const auto gold = theirs().money() + static_cast<std::int64_t>(double(exit.damage / 10) * bonus);
  report(exit);
  look();
  EXPECT_EQ(theirs().money(), gold);
  EXPECT_EQ(raid["_stage_progress"].integer(), exit.stage_progress);
  EXPECT_EQ(ask("guild", "_instance_detail", Value::record({{"_stage_id", first}}))["_hp"].integers(),
            std::vector<std::int64_t>(exit.hp_info.begin(), exit.hp_info.end()));
  raise({1, 2, 3});
  // The stage advances only on a victory. After a defeat the next start continues with the health
  // that was left, so several fights may wear one stage down, and the limit keeps a hopeless one
  // from looping for ever.
  for (int stage = first, fights = 0; stage < last; ++fights) {
    ASSERT_LT(fights, 100) << stage;
    exit = fightRaid(stage);
    report(exit);
    if (exit.result == battle::resultVictory) ++stage;
  }
  ASSERT_TRUE(errors.empty()) << errors.front();
  look();
  EXPECT_EQ(raid["_id"].integer(), 2);
  EXPECT_TRUE(failures.empty()) << failures.front();
}

TEST_F(RaidFightsTest, ARaidGrantsItsEntriesOnce) {
  enterRaids();
  const auto left = [this] {
    return ask("guild", "_instance_query")["_summary"].records().at(0)["_left_time"].integer();
  };
  const std::int64_t all = left();
  ASSERT_GT(all, 0);
  battle::BattleExit boast = fightRaid(40001);
  boast.damage *= 1000000;
  report(boast);
  EXPECT_EQ(std::exchange(errors, {}).size(), 1u);
  // A refused fight has still used up its entry, and a day's wait does not bring it back.
  EXPECT_EQ(left(), all - 1);
  pass(86400);
  EXPECT_EQ(left(), all - 1);

  // The refused fight is over, so that an officer may begin the raid anew, for everybody.
  Message guild = server->accounts.find("tester")->stored["_guild"].makeRecord();
  // The post matters, because a plain member may not open a raid.
  guild["_job"] = "elder";
  guild["_vitality"] = 12000;
  guild["_raids"].records().at(0)["_progress"] = 5000;
  ask("guild", "_instance_open", Value::record({{"_raid_id", 1}}));
  EXPECT_TRUE(errors.empty()) << errors.front();
  EXPECT_EQ(left(), all);
}

TEST_F(RaidFightsTest, ARaidWaitsForThePlayerWhoFightsThere) {
  enterRaids();
  ask("guild", "_instance_query");
  constexpr int hour = 3600, week = 7 * 24 * hour;
  const Message look = modeRequest("guild", "_instance_query");
  const Message anew = modeRequest("guild", "_instance_open", Value::record({{"_raid_id", 1}}));
  struct Case {
    const char* meanwhile;
    int age, passed;         // of the raid when the fight begins, and until it is told, in seconds
    const Message* request;  // that comes before its end
    bool counts;
  };
  // The first and fourth cases differ only in the look in between, and the third and fifth only in
  // the wait. An age of week - 10 with 60 seconds passed puts the report 50 seconds past the week.
  for (const Case& one : {Case{"nobody looks for hours", hour, 3 * hour, nullptr, true},
                          Case{"an officer begins the raid anew", hour, 60, &anew, true},
                          Case{"the raid's days run out", week - 10, 60, &look, true},
                          Case{"the others have given him up", hour, 3 * hour, &look, false},
                          Case{"the raid has closed at last", week - 10, 3 * hour, &look, false}}) {
    SCOPED_TRACE(one.meanwhile);
    const auto now = static_cast<std::int64_t>(time);
    Message guild = server->accounts.find("tester")->stored["_guild"].makeRecord();
    guild["_job"] = "elder";
    guild["_vitality"] = 12000;
    guild["_raided"] = now;
    Message raid = guild["_raids"].records().at(0);
    // Moving the beginning back gives the raid its age without letting the time pass.
    raid["_since"] = now - one.age;
    const battle::BattleExit exit = fightRaid(raid["_stage"].int32());
    ASSERT_TRUE(errors.empty()) << errors.front();
    pass(one.passed);
    if (one.request) ask(*one.request);
    // The request in between may be refused itself, and only the answer to the report counts here.
    errors.clear();
    const auto gold = theirs().money();
    report(exit);
    EXPECT_EQ(std::exchange(errors, {}).empty(), one.counts);
    EXPECT_EQ(theirs().money() > gold, one.counts);
  }
}

}  // namespace
}  // namespace qv
