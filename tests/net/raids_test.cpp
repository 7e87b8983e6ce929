/*
 * Checks the guild raids from the side of the server, mostly without fighting a battle. A test
 * joins the guild with enterGuild, moves the clock and queries with raidAfter, and compares what
 * the robots and the officers' rules have made of the raid meanwhile. Where playing to a situation
 * would take too long, it writes progress, queues or spoils straight into the stored guild through
 * guild(). Refused requests show up in errors, which has to be emptied before the next check.
 */
#include "player/raids.h"

#include "game.h"
#include "player/account.h"
#include "player/stages.h"

// The raids of a guild on the server, whose other members are robots: who fights, who may do what, and who
// gets the spoils.
namespace qv {
namespace {

constexpr int loot = 292;  // one of the first raid's

// What is written through guild() changes the server's own record. Tests that write into the first
// raid call raidAfter(0) beforehand, so that the server has been asked for its raids once.
class RaidsTest : public GameTest {
 protected:
  // The post is written last, over whatever joining has set.
  void enterGuild(const char* post = "member") {
    signIn();
    theirs().record()["_level"] = 60;
    setStageStars(theirs(), 117, 3);  // the twin of the first raid stage
    ask("_join", Value::record({{"_guild_id", 2}}));
    guild()["_job"] = post;
  }
  Message guild() { return server->accounts.find("tester")->stored["_guild"].makeRecord(); }
  // This hides the inherited ask of the same name, hence the qualified call inside.
  Message ask(FieldName part, const Value& fields = Value::table()) {
    return GameTest::ask("guild", part, fields);
  }
  // The first raid, after so many seconds.
  Message raidAfter(double seconds) {
    pass(seconds);
    return ask("_instance_query")["_summary"].records().at(0).copy();
  }
  // A member who is no officer.
  std::int64_t somebody() {
    return ask("_guild_query_member")["_guild_member"].records().back()["_uid"].integer();
  }
  // The piece counts as won now, and the wait until it is handed out is measured from here.
  void winLoot() {
    Message piece = guild()["_raids"].records().at(0)["_pool"].add();
    piece["_item"] = loot;
    piece["_since"] = static_cast<std::int64_t>(time);
  }
  // Nobody but these wants it.
  void queue(const std::vector<std::int64_t>& uids) {
    // All queues are dropped, also those of other pieces, so nothing is left over from an earlier
    // call. The first uid has rank 1.
    guild().clear("_queues");
    Message queue = guild()["_queues"].add();
    queue["_item"] = loot;
    queue["_waiting"] = uids;
  }
  // The history covers the whole test, so its size grows with each piece handed out.
  std::vector<Message> handedOut() { return ask("_items_history")["_item_historys"].records(); }
};

TEST_F(RaidsTest, TheOthersFightWhenThePlayerDoesNot) {
  enterGuild();
  const Message begun = raidAfter(0);
  EXPECT_EQ(begun["_progress"].integer(), 0);
  const Value stage = Value::record({{"_stage_id", begun["_stage_id"].integer()}});
  // Somebody is in battle now, and the player has to wait.
  EXPECT_TRUE(raidAfter(910).has("_battle_user_id"));
  EXPECT_TRUE(ask("_instance_detail", stage).has("_challenger"));
  // While another member fights, preparing is answered with "fail" and raises no error, but
  // starting is refused with one.
  EXPECT_EQ(ask("_instance_prepare", stage)["_result"].text(), "fail");
  ask("_instance_start", stage);
  EXPECT_EQ(std::exchange(errors, {}).size(), 1u);
  // 970 seconds after the beginning that member's fight is over, and its damage counts.
  const std::int64_t progress = raidAfter(60)["_progress"].integer();
  EXPECT_GT(progress, 0);
  EXPECT_EQ(ask("_instance_prepare", stage)["_result"].text(), "success");

  // They wait for him in turn, but not for ever.
  ask("_instance_start", stage);
  // The player has started but never reports. For 2000 seconds his fight holds the robots back,
  // and after another day they have gone on without him.
  EXPECT_EQ(raidAfter(2000)["_progress"].integer(), progress);
  EXPECT_GT(raidAfter(86400)["_progress"].integer(), progress);
  EXPECT_GT(ask("_instance_damage", Value::record({{"_raid_id", 1}}))["_damages"].size(), 5u);
  const Message ranking = ask("_guild_stage_rank", stage);
  EXPECT_GT(ranking["_dps_rank"].records().at(0)["_dps"].integer(),
            ranking["_dps_rank"].records().back()["_dps"].integer());
  EXPECT_TRUE(errors.empty()) << errors.front();
}

TEST_F(RaidsTest, AFightEndsWithTheClient) {
  enterGuild();
  const Value stage = Value::record({{"_stage_id", raidAfter(0)["_stage_id"].integer()}});
  // Post, vitality and progress all allow a new beginning, so only the running fight can stand in
  // its way.
  guild()["_job"] = "elder";
  guild()["_vitality"] = 12000;
  guild()["_raids"].records().at(0)["_progress"] = 5000;
  const auto mayBeginAnew = [&] {
    ask("_instance_open", Value::record({{"_raid_id", 1}}));
    return std::exchange(errors, {}).empty();
  };
  ask("_instance_start", stage);
  EXPECT_FALSE(mayBeginAnew());
  // Signing in again means that the client has started anew, and the fight it had left open no
  // longer blocks the raid.
  signIn();
  EXPECT_TRUE(mayBeginAnew());
}

TEST_F(RaidsTest, VictoriesStandInTheRecords) {
  constexpr int last = 40007;  // of the first raid
  enterGuild();
  raidAfter(0);
  Message raid = guild()["_raids"].records().at(0);
  // Enemies with one point of health each in the last stage let the robots finish the raid with
  // their next fight.
  raid["_stage"] = last;
  raid["_wave"] = 3;
  raid["_hp"] = std::vector<std::int64_t>{1, 1, 1, 1, 1};
  EXPECT_EQ(raidAfter(1000)["_progress"].integer(), raids::wholePercent);
  const Message ranking = ask("_guild_stage_rank", Value::record({{"_stage_id", last}}));
  EXPECT_EQ(ranking["_first_pass"]["_summary"]["_name"],
            ranking["_dps_rank"].records().at(0)["_dps_user"]["_name"].text());
  EXPECT_EQ(ranking["_first_pass"]["_summary"]["_guild_name"].text(), getGuildName(theirs()));
  // This is the guild that enterGuild joins. The raid began at raidAfter(0) and was found won 1000
  // seconds later.
  EXPECT_EQ(ranking["_fast_pass"]["_id"].integer(), 2);
  EXPECT_EQ(ranking["_fast_pass"]["_time"].integer(), 1000);
  // The others of its raid know the time, too, but those of the next raid do not.
  const auto isTimed = [&](int stage) {
    return ask("_guild_stage_rank", Value::record({{"_stage_id", stage}})).has("_fast_pass");
  };
  // Stage 40007 - 6 = 40001 belongs to the same raid, while 40008 already belongs to the next.
  EXPECT_TRUE(isTimed(last - 6));
  EXPECT_FALSE(isTimed(last + 1));
}

TEST_F(RaidsTest, NobodyFightsInTheEarlyMorning) {
  enterGuild();
  const Message raid = raidAfter(18 * 3600);  // 06:00
  const Value stage = Value::record({{"_stage_id", raid["_stage_id"].integer()}});
  for (const FieldName part : FieldNames{"_instance_prepare", "_instance_start"}) {
    ask(part, stage);
    EXPECT_EQ(std::exchange(errors, {}).size(), 1u) << part;
  }
  // Two hours and 100 seconds after 06:00 it is 08:01:40, and the raid is open again.
  raidAfter(2 * 3600 + 100);
  ask("_instance_start", stage);
  EXPECT_TRUE(errors.empty()) << errors.front();
}

TEST_F(RaidsTest, TheCampaignLeadsToTheRaids) {
  enterGuild();
  const Value stage = Value::record({{"_stage_id", raidAfter(0)["_stage_id"].integer()}});
  const auto isRefused = [&] {
    ask("_instance_prepare", stage);
    return !std::exchange(errors, {}).empty();
  };
  // The player is let in first, so each later refusal stems from the one thing changed since. The
  // level is restored before the stars go, to test them apart.
  EXPECT_FALSE(isRefused());
  theirs().record()["_level"] = 45;
  EXPECT_TRUE(isRefused());
  theirs().record()["_level"] = 60;
  theirs().stage_stars.clear();
  EXPECT_TRUE(isRefused());
}

TEST_F(RaidsTest, APieceGoesToTheFirstInTheQueue) {
  enterGuild();
  const std::int64_t other = somebody();
  raidAfter(0);
  queue({other});
  const Value wish = Value::record({{"_raid_id", 1}, {"_item_id", loot}});
  EXPECT_EQ(ask("_instance_apply", wish)["_app_queue"]["_rank"].integer(), 2);
  winLoot();
  raidAfter(1800);
  EXPECT_TRUE(handedOut().empty()) << "the officers still have a say";
  // 1800 + 1810 = 3610 seconds after it was won, the piece goes to the one who waits in front,
  // here the robot.
  raidAfter(1810);
  ASSERT_EQ(handedOut().size(), 1u);
  EXPECT_NE(handedOut().at(0)["_receiver_name"].text(), getName(theirs()));

  // Now the player stands first. His piece arrives with a letter, and his wish is gone afterwards.
  queue({getUserid(), other});
  const size_t letters = server->accounts.find("tester")->stored["_mails"].size();
  winLoot();
  raidAfter(3700);
  EXPECT_EQ(handedOut().size(), 2u);
  EXPECT_GT(server->accounts.find("tester")->stored["_mails"].size(), letters);
  EXPECT_FALSE(ask("_instance_drop", Value::record({{"_raid_id", 1}})).has("_apply_item_id"));
}

// Whoever has queued for a piece gets it also when he looks only after the raid's days are over.
TEST_F(RaidsTest, AClosingRaidLeavesItsSpoilsToThoseWhoWait) {
  enterGuild();
  raidAfter(0);
  // The clock stops 60 seconds before the raid closes. Whatever the robots have queued for or won
  // until then is cleared, so that one piece and one waiting player remain.
  raidAfter(raids::guildInstanceTime - 60);
  guild().clear("_queues");
  guild()["_raids"].records().at(0).clear("_pool");
  queue({getUserid()});
  winLoot();
  // That is 60 seconds past the end. The piece is only 120 seconds old, far too young to be handed
  // out in the usual way, so the closing must have done it.
  raidAfter(120);
  ASSERT_EQ(handedOut().size(), 1u);
  EXPECT_EQ(handedOut().at(0)["_receiver_name"].text(), getName(theirs()));
}

TEST_F(RaidsTest, EachRightIsChecked) {
  enterGuild();
  raidAfter(0);
  guild()["_raids"].records().at(0)["_progress"] = 5000;
  const std::int64_t other = somebody();
  const auto raid = [](int id) { return Value::record({{"_raid_id", id}}); };
  const auto gift = [&](int item, std::int64_t uid) {
    return Value::record({{"_raid_id", 1}, {"_item_id", item}, {"_user_id", uid}});
  };
  const auto wish = [](int id, int item) { return Value::record({{"_raid_id", id}, {"_item_id", item}}); };
  struct Case {
    FieldName part;
    Value fields;
    bool member, elder;  // whether they may
  };
  for (const char* post : {"member", "elder"}) {
    // The last case is refused for either post because the queue set up below holds only the other
    // member, and the player has no place to improve.
    for (const Case& one :
         {Case{"_instance_open", raid(1), false, true}, Case{"_instance_open", raid(2), false, false},
          Case{"_instance_open", raid(0), false, false}, Case{"_drop_info", Value::table(), false, true},
          Case{"_drop_give", gift(loot, other), false, true},
          Case{"_drop_give", gift(338, other), false, false},
          Case{"_drop_give", gift(loot, 12345), false, false},
          Case{"_instance_apply", wish(1, loot), true, true},
          Case{"_instance_apply", wish(1, 338), false, false},
          Case{"_instance_apply", wish(9, loot), false, false},
          Case{"_guild_jump", Value::table(), false, false}}) {
      // Everything is set up afresh for each case, since one that succeeds may give the piece
      // away, change the queue or begin the raid anew.
      guild()["_job"] = post;
      guild()["_vitality"] = 12000;
      queue({other});
      winLoot();
      errors.clear();
      ask(one.part, one.fields);
      EXPECT_EQ(errors.empty(), std::string(post) == "member" ? one.member : one.elder)
          << one.part << " by the " << post;
    }
  }
}

TEST_F(RaidsTest, PassingSomebodyInTheQueueHasItsPrice) {
  enterGuild();
  const std::int64_t other = somebody();
  raidAfter(0);
  // The 70 points pay for one jump but not for two.
  theirs().addPoint("guildpoint", 70);
  queue({getUserid(), other});
  ask("_guild_jump");
  EXPECT_EQ(std::exchange(errors, {}).size(), 1u) << "nobody is before him";
  queue({other, getUserid()});
  const Message jump = ask("_guild_jump");
  EXPECT_EQ(jump["_app_queue"]["_rank"].integer(), 1);
  EXPECT_EQ(theirs().getPoint("guildpoint"), 70 - jump["_app_queue"]["_cost_money"].integer());
  queue({other, getUserid()});
  ask("_guild_jump");
  // A single error also shows that the paid jump before went through without one.
  EXPECT_EQ(errors.size(), 1u) << "there is no money left";
}

TEST_F(RaidsTest, WhoPaysMoreStandsBeforeTheOthers) {
  enterGuild();
  const std::int64_t other = somebody();
  raidAfter(0);
  queue({other});
  theirs().addPoint("guildpoint", 120);
  const auto wish = [](const char* type) { return Value::record({{"_type", type}, {"_item_id", loot}}); };
  EXPECT_EQ(ask("_instance_apply", wish("type1"))["_rank"].integer(), 2);
  // The higher offer passes the robot and costs 100 of the 120 points. The player is moved within
  // the queue and not entered twice, so it still has two places.
  EXPECT_EQ(ask("_instance_apply", wish("type3"))["_rank"].integer(), 1);
  EXPECT_EQ(theirs().getPoint("guildpoint"), 20);
  EXPECT_EQ(ask("_guild_app_queue", Value::record({{"_item_id", loot}}))["_queue_detail"].size(), 2u);
  ask("_instance_apply", wish("type5"));
  EXPECT_EQ(std::exchange(errors, {}).size(), 1u) << "that is too dear";
  // Rank 0 means that he no longer waits. The 100 points come back: 20 + 100 = 120.
  EXPECT_EQ(ask("_instance_apply", wish("cancel"))["_rank"].integer(), 0);
  EXPECT_EQ(theirs().getPoint("guildpoint"), 120);
  // Whoever names no price pays none, and gets back what he has paid.
  ask("_instance_apply", wish("type3"));
  EXPECT_EQ(ask("_instance_apply", Value::record({{"_item_id", loot}}))["_refund"].integer(), 100);
  EXPECT_EQ(theirs().getPoint("guildpoint"), 120);
}

}  // namespace
}  // namespace qv
