// Guild mates defend treasures together: the player calls them, and they call him.
#include "game.h"
#include "player/account.h"
#include "player/excavation.h"
#include "tables/parameter.h"

namespace qv {
namespace {

// Puts the player into guild 1 with three heroes fit for the mines. Each test must end without an
// error or a failure, so what it is denied has to show in the replies.
class InvitationsTest : public GameTest {
 protected:
  // The first sign-in makes the account, which is then changed on the server. The second one
  // brings the changes to the client.
  void SetUp() override {
    GameTest::SetUp();
    signIn();
    theirs().record()["_level"] = 60;
    theirs().record()["_user_guild"]["_id"] = 1;
    for (int tid : {1, 2, 3}) {
      // Some of them may be there from the start, so only those who are missing are added.
      if (!theirs().getHero(tid)) theirs().addHero(tid);
      theirs().getHero(tid)->data["_level"] = parameter::join_excavate_hero_level_limit;
    }
    signIn();
  }
  void TearDown() override {
    EXPECT_EQ(errors, std::vector<std::string>());
    EXPECT_EQ(failures, std::vector<std::string>());
    GameTest::TearDown();
  }
  // Gives an empty reply when none has come, so that a test fails on its expectations and does not
  // read from nothing.
  Message ask(const char* mode, FieldName part, const Value& fields = Value::table()) {
    std::optional<Message> answer;
    send(modeRequest(mode, part, fields), mode,
         {.handler = [&](const Reply& reply) { answer = reply.record.copy(); }});
    EXPECT_TRUE(settle());
    EXPECT_TRUE(answer) << part;
    return answer.value_or(downmsg("result_reply"));
  }
  // The stored record itself: the tests put treasures and times into it.
  Message mines() { return server->accounts.find("tester")->stored["_excavation"].makeRecord(); }
};

TEST_F(InvitationsTest, MatesComeWhileThereIsRoom) {
  // The mine is written into the store as if he had won it and worked it for an hour with two
  // heroes.
  Message mine = mines()["_mines"].add();
  mine["_id"] = 1;
  mine["_kind"] = 2;  // for two players
  mine["_own"] = true;
  mine["_since"] = theirs().now() - 3600;
  mine["_garrison"] = std::vector<std::int64_t>{1, 2};
  // The call is a link in the chat that names the kind, the player and the number of the treasure.
  // The mate finds the mine by it.
  const std::string link = "type:excavatedefend,uid:" + std::to_string(getUserid()) + ",eid:1,";
  const std::int64_t mate =
      ask("guild", "_guild_query_member")["_guild_member"].records()[2]["_uid"].integer();
  // Many calls, to see that they bring one team at most: the mine has room for two, and the
  // player's is one of them.
  for (int calls = 0; calls < 20; ++calls) {
    ask("chat", "_say",
        Value::record({{"_channel", "personal_channel"},
                       {"_target_id", mate},
                       {"_content", "Come!"},
                       {"_content_type", 2},
                       {"_accessory", Value::record({{"_type", "binary"}, {"_binary", link}})}}));
  }
  ask("excavate", "_query_excavate_data");
  const std::vector<Message> teams = excavation::getData(player).at(0)["_team"].records();
  ASSERT_EQ(teams.size(), 2u);
  EXPECT_EQ(teams[0]["_team_id"].integer(), getUserid());
  EXPECT_EQ(teams[1]["_team_id"].integer(), mate);
  EXPECT_GT(teams[1]["_hero_bases"].size(), 0u);
  EXPECT_EQ(teams[1]["_res_got"].number(), 0);  // has just come

  // Both dig until nothing is left, and each gets his part of it.
  const auto kind = excavation::getKind(player, 1);
  pass(3600);
  ask("excavate", "_query_excavate_data");
  // Starts below zero by what the player had dug before, so that the sum is only what both dug in
  // the hour. The mate had nothing then, so he needs no such correction.
  double dug = -teams[0]["_res_got"].number();
  for (const Message& team : excavation::getData(player).at(0)["_team"].records())
    dug += team["_res_got"].number();
  // The speed is per minute and for both teams together.
  EXPECT_NEAR(dug, 60 * excavation::getProduceSpeed(player, 1), 0.1);
  // Time to dig the whole storage from the start, in seconds. As part of it is gone already, the
  // mine is empty before that.
  pass(kind->storage / excavation::getProduceSpeed(player, 1) * 60);
  ask("excavate", "_query_excavate_data");
  EXPECT_TRUE(excavation::getData(player).empty());
}

TEST_F(InvitationsTest, APlayerDefendsTheTreasureOfAMate) {
  std::optional<Message> call;
  // This old guard must not take a place in the next treasure, which has one team when it opens
  // below.
  mines()["_call"]["_guards"].add();  // of one that is long over
  // When a mate calls is left to chance, so the chat is read once a minute until a line with a
  // call comes, at most 100 times.
  for (int polls = 0; polls < 100 && !call; ++polls) {
    pass(60);
    const Message heard = ask("chat", "_fresh", Value::record({{"_channel", "guild_channel"}}));
    for (const Message& line : heard["_contents"].records()) {
      if (line["_content_type"].integer() == 2) call = line.copy();
    }
  }
  ASSERT_TRUE(call);
  const std::int64_t mate = (*call)["_speaker_uid"].integer();
  const std::int64_t id = mines()["_call"]["_id"].integer();
  const Message fetched =
      ask("chat", "_fetch",
          Value::record({{"_channel", "guild_channel"}, {"_chat_id", (*call)["_chat_id"].integer()}}));
  EXPECT_EQ(fetched["_accessory"]["_binary"].text(),
            "type:excavatedefend,uid:" + std::to_string(mate) + ",eid:" + std::to_string(id) + ",");

  // A treasure that he may not see gives a reply without "_excavate". It is no error, or TearDown
  // would complain.
  const auto open = [&](std::int64_t treasure, std::int64_t applicant) {
    return ask("excavate", "_query_excavate_def",
               Value::record({{"_mine_id", treasure}, {"_applier_uid", applicant}}))
        .has("_excavate");
  };
  // Both the number of the treasure and the mate who called have to be right.
  EXPECT_FALSE(open(id + 1, mate));
  EXPECT_FALSE(open(id, mate + 1));
  // Refers to the stored time, so the call can be made four hours older and then set back.
  Field since = mines()["_call"]["_since"];
  const std::int64_t called = since.integer();
  since = called - 4 * 3600;
  EXPECT_FALSE(open(id, mate)) << "that was long ago";
  since = called;
  ASSERT_TRUE(open(id, mate));
  EXPECT_EQ(excavation::getData(player).at(0)["_team"].size(), 1u);

  // The heroes go there by the same request as to a mine of his own. From then on it counts as
  // his, with two teams.
  ask("excavate", "_set_excavate_team",
      Value::record({{"_excavate_id", id}, {"_tid", Value::list({1, 2, 3})}}));
  ask("excavate", "_query_excavate_data");
  ASSERT_EQ(excavation::getData(player).size(), 1u);
  EXPECT_EQ(excavation::getTagType(player, id), excavation::Tag::mine);
  EXPECT_EQ(excavation::getData(player).at(0)["_team"].size(), 2u);
  EXPECT_EQ(theirs().getHero(1)->state(), "mining");
  EXPECT_FALSE(open(id, mate)) << "he is there already";
}

}  // namespace
}  // namespace qv
