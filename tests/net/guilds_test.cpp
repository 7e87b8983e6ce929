/*
 * Plays one signed-in account through the guild requests and compares the replies with what the
 * server holds for him. Nearly all goes through ask(), which sends one part of "guild", settles
 * the exchange and counts a refusal when the list of errors has grown. Levels, posts, fees and the
 * like are written straight into the server's records through theirs() and stored(), and the next
 * request has to reckon with them. Time moves by pass(), and what the guild did meanwhile is
 * looked at with a request after it.
 */
#include "player/guilds.h"

#include <set>

#include "core/languagetexts.h"
#include "game.h"
#include "player/account.h"
#include "player/stages.h"
#include "tables/parameter.h"

// Guilds on the server: who may do what, and the robots who live there.
namespace qv {
namespace {

class GuildsTest : public GameTest {
 protected:
  // The answer to one part of "guild", and whether it was refused.
  struct Answer {
    // Starts as an empty down_msg, so a test may read fields from it even when no reply has come.
    Message reply;
    bool refused = false;
  };
  // Refusals stay in the list of errors, so only its growth during this request counts. That lets
  // one test provoke many of them in a row without clearing the list.
  Answer ask(FieldName part, const Value& fields = Value::table()) {
    Answer answer{downmsg("down_msg")};
    const size_t before = errors.size();
    // The handler writes into a local variable, so the exchange has to be settled before this
    // function returns.
    send(modeRequest("guild", part, fields), "guild", {},
         [&](const Reply& reply) { answer.reply = reply.record.copy(); });
    EXPECT_TRUE(settle()) << part;
    answer.refused = errors.size() > before;
    return answer;
  }
  // Level and money are set on the server after the sign-in, as it is the server that decides on
  // the requests. The money is enough to found a guild, which takes 500 of the 10000.
  void signInAt(int level) {
    signIn();
    theirs().record()["_level"] = level;
    theirs().setrmb(10000);
  }
  // Refers to the stored record itself: what a test writes here counts for the next request.
  Message stored() { return server->accounts.find("tester")->stored["_guild"].makeRecord(); }
  std::vector<Message> members() { return ask("_guild_query_member").reply["_guild_member"].records(); }
  // The last one with that post.
  std::int64_t memberWith(const char* job) {
    // 0 stands for nobody found. The expectation below notes that but does not stop the test, so
    // the caller then goes on with 0.
    std::int64_t found = 0;
    for (const Message& member : members()) {
      // The player is passed over because the tests give him these posts, too, and he should not
      // be the one who is kicked or promoted.
      if (member["_job"] == job && member["_uid"].integer() != getUserid()) found = member["_uid"].integer();
    }
    EXPECT_NE(found, 0) << "there is no " << job;
    return found;
  }
};

TEST_F(GuildsTest, EachPostHasItsRights) {
  signInAt(60);
  EXPECT_EQ(ask("_join", Value::record({{"_guild_id", 2}})).reply["_result"].text(), "join_enter");
  // The order is the rank: the test compares posts with < and uses them as an index into the list
  // of names.
  enum Post { member, elder, chairman };
  struct Case {
    FieldName part;
    Value fields;
    Post from;  // which post may do it, or nobody
  };
  // One above the chairman, so that own < from holds for him as well: 2 < 3 means refused.
  constexpr Post nobody = static_cast<Post>(chairman + 1);
  const auto of = [&](const char* job) { return Value::record({{"_uid", memberWith(job)}}); };
  const auto post = [&](const char* job, const char* next) {
    return Value::record({{"_uid", memberWith(job)}, {"_job", next}});
  };
  // The chairman comes last because the steps after the loop need the player in that post.
  for (const Post own : {member, elder, chairman}) {
    stored()["_job"] = std::vector{"member", "elder", "chairman"}[own];
    // The player's own post is stored apart from the list of members. When he takes the chair, the
    // first in the list becomes an elder, as the count further down allows one chairman only.
    if (own == chairman) stored()["_members"].records().front()["_job"] = "elder";
    // The cases are made anew for each post, since of() and post() ask the server who is there
    // now. A member kicked in the last round would be the wrong one to name in this one.
    for (const Case& one :
         {Case{"_set", Value::record({{"_slogan", "Welcome!"}}), elder},
          Case{"_set", Value::record({{"_join_type", 4}}), nobody},
          Case{"_set", Value::record({{"_join_limit", 81}}), nobody},
          Case{"_set", Value::record({{"_avatar", 290}}), nobody}, Case{"_kick", of("member"), elder},
          Case{"_kick", of("elder"), nobody}, Case{"_kick", Value::record({{"_uid", getUserid()}}), nobody},
          Case{"_join_confirm", Value::record({{"_type", "accept"}, {"_uid", 1}}), nobody},
          Case{"_dismiss", Value::table(), nobody}, Case{"_set_job", post("member", "king"), nobody},
          Case{"_set_job", post("elder", "member"), chairman}}) {
      // Taken after the fields are made, so nothing but the request itself lies between the two
      // snapshots. A refused request must leave the whole account as it was, not just the field in
      // question.
      const std::string before = server->accounts.find("tester")->pack();
      // The slogan needs an elder: a member gives 0 < 1 and is refused, a chairman gives 2 < 1 and
      // is not.
      EXPECT_EQ(ask(one.part, one.fields).refused, own < one.from) << one.part << " as " << own;
      if (own < one.from) {
        EXPECT_EQ(server->accounts.find("tester")->pack(), before) << one.part;
      }
    }
  }
  // One who leads cannot leave. Once he has handed the guild over, there is another chairman, and only one.
  EXPECT_TRUE(ask("_leave").refused);
  EXPECT_FALSE(ask("_set_job", post("elder", "chairman")).refused);
  int chairmen = 0;
  for (const Message& one : members()) chairmen += one["_job"] == "chairman";
  EXPECT_EQ(chairmen, 1);
  // Setting the slogan takes at least an elder, so this refusal shows that the handover has made
  // him a plain member.
  EXPECT_TRUE(ask("_set", Value::record({{"_slogan", "Mine!"}})).refused);
  EXPECT_FALSE(ask("_leave").refused);
}

TEST_F(GuildsTest, SomeTakeAnybodyAndSomeWantToBeAsked) {
  signInAt(39);
  struct Case {
    int guild;
    const char* result;  // "" for a refusal
  };
  // The order matters for guild 4: the first request leaves him waiting for an answer, and the
  // same request is refused while he waits.
  for (const Case& one : {Case{3, ""}, Case{5, ""}, Case{6, ""}, Case{4, "join_wait"}, Case{4, ""}}) {
    const Answer answer = ask("_join", Value::record({{"_guild_id", one.guild}}));
    EXPECT_EQ(answer.refused ? "" : answer.reply["_result"].text(), one.result) << one.guild;
  }
  // The guild takes its time.
  ask("_open_pannel");
  // Opening the guild at once changes nothing yet. Only after the minute below does the same
  // request find him taken in.
  EXPECT_EQ(getGuildId(theirs()), 0);
  pass(60);
  EXPECT_EQ(ask("_open_pannel").reply["_info"]["_summary"]["_id"].integer(), 4);
  EXPECT_EQ(getGuildId(player), 4) << "though no screen has opened";

  // Whoever leaves has to wait, and longer for the same guild.
  EXPECT_FALSE(ask("_leave").refused);
  // An empty reason means that he was let in, so asking this way also joins the guild when nothing
  // stands against it.
  const auto refusal = [&](int guild) {
    return ask("_join", Value::record({{"_guild_id", guild}})).reply["_fail_reason"].text();
  };
  EXPECT_EQ(refusal(1), "join_guild_cd");
  pass(3600);
  // After an hour the wait for other guilds is over, but not the one for guild 4, which he left.
  // This has to be asked before guild 1, which takes him in.
  EXPECT_EQ(refusal(4), "join_same_guild_cd");
  EXPECT_EQ(refusal(1), "");
  EXPECT_EQ(getGuildId(theirs()), 1);
}

TEST_F(GuildsTest, OfOtherPlayersAreFoundButTakeNobodyIn) {
  signInAt(60);
  // The founder never signs in. His account is made on the server, and his guild is written into
  // it directly.
  practice::Account& founder = server->accounts.create("founder");
  const std::int64_t id = 1000 + founder.userId();
  setGuild(founder.player, id, "Kettles");
  const auto find = [&](std::int64_t guild) {
    return ask("_search", Value::record({{"_guild_id", guild}})).reply["_guilds"].record();
  };
  EXPECT_EQ(find(id)["_name"].text(), "Kettles");
  EXPECT_EQ(find(id)["_join_type"].text(), "closed");
  setName(founder.player, "Founder");
  // Points into the founder's stored guild, so each change of the post below shows in the next
  // search. As long as this one is a plain member, the founder counts as president.
  Message member = founder.stored["_guild"]["_members"].add();
  member["_place"] = 1;
  member["_job"] = "member";
  EXPECT_EQ(find(id)["_president"]["_name"].text(), "Founder");
  member["_job"] = "chairman";
  EXPECT_NE(find(id)["_president"]["_name"].text(), "Founder") << "he has handed it over";
  EXPECT_TRUE(ask("_join", Value::record({{"_guild_id", id}})).refused);
  // More than the 500 that a guild costs, so the refusal below cannot come from a lack of money.
  theirs().setrmb(1000);
  EXPECT_TRUE(ask("_create", Value::record({{"_name", "Kettles"}})).refused) << "the name is taken";
  EXPECT_EQ(getGuildId(theirs()), 0);
  EXPECT_EQ(find(1)["_slogan"].text(), textIn("en-US", "TALK.SLOGAN"));
  // The slogan of guild 1 is not fixed text: it is given in the language stored with the account
  // that asks, at the time it asks.
  server->accounts.find("tester")->stored["_language"] = "de-DE";
  EXPECT_EQ(find(1)["_slogan"].text(), textIn("de-DE", "TALK.SLOGAN"));
  // For a number that no guild has, the search answers with a record that has no "_id".
  EXPECT_FALSE(find(id + 1).has("_id"));
}

// What his heroes have earned in the camp follows whoever leaves.
TEST_F(GuildsTest, SendHeroesHomeWithTheirPay) {
  signInAt(60);
  ask("_join", Value::record({{"_guild_id", 2}}));
  EXPECT_FALSE(ask("_add_hire", Value::record({{"_heroid", 1}})).refused);
  EXPECT_EQ(theirs().getHero(1)->state(), "hire");
  pass(3600);
  // Replaces whatever fees the hero has, so that the sum in the letter can be told beforehand.
  stored()["_camp"].records().front()["_fees"] = 500;
  EXPECT_FALSE(ask("_leave").refused);
  EXPECT_EQ(theirs().getHero(1)->state(), "idle");
  // The pay comes by mail, and the last letter is the one written on leaving. It holds the 500 set
  // above and 1800 for the hour in the camp, 2300 in all.
  const std::string letter = server->accounts.find("tester")->stored["_mails"].texts().back();
  EXPECT_EQ(Message::parse("down", "sys_mail", letter).value()["_money"].integer(), 500 + 60 * 60 / 2);
}

TEST_F(GuildsTest, LiveOnWhileThePlayerIsAway) {
  signInAt(60);
  const Value name = Value::record({{"_name", "Kettles"}, {"_avatar", 3}});
  Message info = ask("_create", name).reply["_guild_info"].record();
  EXPECT_EQ(theirs().rmb(), 9500);
  EXPECT_EQ(info["_members"].size(), 1u);
  EXPECT_EQ(info["_appliers"].size(), 3u) << "word has gone round";
  for (const Message& applier : info["_appliers"].records()) {
    const Value accept = Value::record({{"_type", "accept"}, {"_uid", applier["_uid"].integer()}});
    EXPECT_FALSE(ask("_join_confirm", accept).refused);
    // The first answer uses up the application, so the same one cannot be accepted again.
    EXPECT_TRUE(ask("_join_confirm", accept).refused) << "twice";
  }
  // The founder and the three who were accepted.
  EXPECT_EQ(members().size(), 4u);
  pass(3600);
  EXPECT_EQ(ask("_open_pannel").reply["_info"]["_appliers"].size(), 3u) << "others have heard of it";
  // With the doors open they come in by themselves, and say hello.
  ask("_set", Value::record({{"_join_type", 1}}));
  pass(3600);
  EXPECT_GT(ask("_open_pannel").reply["_info"]["_members"].size(), 4u);
  bool greeted = false;
  // Sent directly because ask() speaks to "guild" only, and the greeting stands in the chat.
  send(modeRequest("chat", "_fresh", Value::record({{"_channel", "guild_channel"}})), "chat", {},
       [&](const Reply& reply) { greeted = reply.record["_contents"].size() > 0; });
  ASSERT_TRUE(settle());
  EXPECT_TRUE(greeted);
}

TEST_F(GuildsTest, TakeNobodyBelowTheirLevel) {
  signInAt(40);
  ask("_create", Value::record({{"_name", "Kettles"}, {"_avatar", 3}}));
  // Opens the doors to those of this level or more, visits the guild after each of four hours, and
  // gives the members it has then. The second call goes on with the same guild.
  const auto comeBy = [&](int limit) {
    ask("_set", Value::record({{"_join_type", 1}, {"_join_limit", limit}}));
    for (int hour = 0; hour < 4; ++hour) {
      pass(3600);
      ask("_open_pannel");
    }
    return members();
  };
  // Only the founder is there. This has to come before the lower limit, as those who are let in
  // then stay.
  EXPECT_EQ(comeBy(parameter::team_level_max).size(), 1u) << "nobody is that strong";
  const std::vector<Message> all = comeBy(45);
  EXPECT_GT(all.size(), 1u);
  for (const Message& one : all) {
    // The founder is only at level 40 and was there before the limit, so it does not hold for him.
    if (one["_uid"].integer() != getUserid()) {
      EXPECT_GE(one["_summary"]["_level"].integer(), 45);
    }
  }
}

TEST_F(GuildsTest, HaveNoTwoOfOneName) {
  signInAt(60);
  ask("_join", Value::record({{"_guild_id", 2}}));
  std::set<std::string> names;
  // A second member of the same name makes insert() give false.
  for (const Message& one : members())
    EXPECT_TRUE(names.insert(one["_summary"]["_name"].text()).second) << one["_summary"]["_name"].text();
  // Makes sure that there were enough names for two to meet.
  EXPECT_GT(names.size(), 10u);
}

// Those at the top look up to one another.
TEST_F(GuildsTest, HaveSomebodyToWorshipForEveryLevel) {
  for (const int level : {40, 76, 80}) {
    signInAt(level);
    // The account is the same in each round, so he joins in the first one and is still a member in
    // the others.
    if (getGuildId(theirs()) == 0) ask("_join", Value::record({{"_guild_id", 2}}));
    const std::vector<Message> all = members();
    // The player counts as level 0 here, so that he is not picked to worship himself when he is
    // the strongest.
    const auto strongest = std::ranges::max_element(all, {}, [](const Message& one) {
      return one["_uid"].integer() == getUserid() ? 0 : one["_summary"]["_level"].integer();
    });
    const Value bow = Value::record({{"_uid", (*strongest)["_uid"].integer()}, {"_id", 1}});
    EXPECT_FALSE(ask("_worship_req", bow).refused) << level;
    pass(86400);
  }
}

TEST_F(GuildsTest, LiveOnWhatTheirMembersSpend) {
  signInAt(60);
  ask("_join", Value::record({{"_guild_id", 2}}));
  const Message before = ask("_open_pannel").reply["_info"].record();
  setStageStars(theirs(), 1, 3);
  theirs().addEquip(parameter::sweep_coin_id, 5);
  // Set to a known amount so that what the sweep costs can be read from what is left. With 54
  // left, 6 were spent, and both his own count and the guild's have to show those 6.
  theirs().record()["_vitality"]["_current"] = 60;
  Message sweep = upmsg("sweep_stage");
  sweep.set(Value::record({{"_type", "sweep_with_ticket"}, {"_stageid", 1}, {"_times", 1}}));
  send(std::move(sweep), "sweep_stage");
  ASSERT_TRUE(settle());
  const Message after = ask("_open_pannel").reply["_info"].record();
  const std::int64_t spent = 60 - theirs().getVitality();
  EXPECT_GT(spent, 0);
  EXPECT_EQ(after["_self_vitality"].integer(), spent);
  EXPECT_EQ(after["_vitality"].integer(), before["_vitality"].integer() + spent);
}

TEST_F(GuildsTest, RaiseAFaithfulMember) {
  signInAt(60);
  ask("_join", Value::record({{"_guild_id", 2}}));
  const auto open = [&] { return ask("_open_pannel").reply; };
  // The player stands first in the list that the server sends.
  EXPECT_EQ(open()["_info"]["_members"].records().front()["_job"].text(), "member");
  pass(86400);
  EXPECT_EQ(open()["_info"]["_members"].records().front()["_job"].text(), "elder");
  // Four days after he joined, the guild is his.
  pass(3 * 86400);
  const Message last = open();
  EXPECT_TRUE(last["_to_chairman"].flag());
  int chairmen = 0;
  for (const Message& one : last["_info"]["_members"].records()) chairmen += one["_job"] == "chairman";
  EXPECT_EQ(chairmen, 1);
  // The news is told once: the opening above has used it up.
  EXPECT_FALSE(open()["_to_chairman"].flag());
}

}  // namespace
}  // namespace qv
