/*
 * Sends requests that go beyond a player's rights or means and checks on the server's account that
 * nothing was changed or paid twice. The state is prepared on theirs(), bypassing the client, then
 * ask sends a request and returns the reply, while refusals gather in errors. Because errors grows
 * until a test clears it, the expected sizes count what has been refused so far.
 */
#include <limits>

#include "game.h"
#include "net/requestdata.h"
#include "player/account.h"
#include "player/shops.h"
#include "player/stages.h"
#include "tables/items.h"
#include "tables/parameter.h"

// What a player may do. A client can ask for anything.
namespace qv {
namespace {

// Adds a builder for requests with given fields and an account rich enough that a refusal has to
// come from the rule under test, not from a lack of money, level or stages.
class RightsTest : public GameTest {
 protected:
  static Message request(const char* type, const Value& fields = Value::table()) {
    Message message = upmsg(type);
    message.set(fields);
    return message;
  }
  // Changes the server's side only; a test that looks at the client's player has to sign in again
  // afterwards.
  void enrich() {
    theirs().record()["_level"] = 60;
    theirs().record()["_money"] = 10000000;
    theirs().setrmb(100000);
    theirs().record()["_vitality"]["_current"] = 100;
    for (int stage = 1; stage <= 40; ++stage) setStageStars(theirs(), stage, 3);
  }
};

TEST_F(RightsTest, WhatAPlayerMayNotDoChangesNothing) {
  signIn();
  enrich();
  theirs().getHero(1)->data["_level"] = 60;
  theirs().addEquip(parameter::sweep_coin_id, 50);
  addActTimes(theirs(), 20004, 5);
  // Five pieces, so that the attempt to sell six asks for one too many.
  theirs().addEquip(101, 5);
  ask(modeRequest("guild", "_join", Value::record({{"_guild_id", 2}})));
  ask(modeRequest("ladder", "_open_panel"));
  // Uses up today's reset of the elite stages, which makes the attempt below the second one.
  refreshEliteResetTime(theirs());
  const std::vector<Message> members =
      ask(modeRequest("guild", "_guild_query_member"))["_guild_member"].records();
  // Fills the black list with 1 to 200, so that 201 is the first that does not fit.
  for (int uid = 1; uid <= 200; ++uid) theirs().record()["_chat"]["_black_list"].add(uid);
  const Value same = Value::list({1, 1, 1, 1, 1}), six = Value::list({1, 2, 3, 4, 5, 6});
  // With heroes 2 to 6 at hand the line-up of six can fail only for its length, not for a missing
  // hero.
  for (int hero = 2; hero <= 6; ++hero) theirs().addHero(hero);
  Message nobody =
      modeRequest("ladder", "_start_battle", Value::record({{"_attack_lineup", Value::list({1})}}));
  // The lowest number of its type has no positive counterpart, so code that negates it would
  // overflow. The job below gets the same treatment in 32 bits.
  nobody["_start_battle"]["_oppo_user_id"] = std::numeric_limits<std::int64_t>::min();
  const auto sweeps = [](int times) {
    return request("sweep_stage",
                   Value::record({{"_type", "sweep_with_ticket"}, {"_stageid", 1}, {"_times", times}}));
  };
  const auto trial = [](int stage) { return request("enter_act_stage", Value::record({{"_stage", stage}})); };
  // Each entry is meant to break one rule. The setup above supplies the rest, so a new entry needs
  // its own conditions met there, or it may be refused for another reason.
  const std::pair<const char*, Message> attempts[] = {
      {"ten sweeps without their VIP level", sweeps(10)},
      {"less than one sweep", sweeps(-5)},
      {"several golden hands without their VIP level", request("midas", Value::record({{"_times", 2}}))},
      {"more golden hands than a day has", request("midas", Value::record({{"_times", 2147483647}}))},
      {"worship with diamonds without its VIP level",
       modeRequest("guild", "_worship_req",
                   Value::record({{"_uid", members[1]["_uid"].integer()}, {"_id", 3}}))},
      {"worship of a weaker member",
       modeRequest("guild", "_worship_req",
                   Value::record({{"_uid", members.back()["_uid"].integer()}, {"_id", 1}}))},
      {"new fights in elite stages twice a day", request("reset_elite", Value::record({{"_type", 0}}))},
      {"a trial that is closed on Fridays", trial(20002)},
      {"a trial that was won as often as a day allows", trial(20004)},
      {"a trial above the player's level", trial(23001)},
      {"a skill that opens with a higher rank",
       request("skill_levelup",
               Value::record({{"_heroid", 1}, {"_order", Value::list({makebits(11, 1, 4, 4)})}}))},
      {"one hero in every place", modeRequest("ladder", "_set_lineup", Value::record({{"_lineup", same}}))},
      {"a sixth hero", modeRequest("ladder", "_set_lineup", Value::record({{"_lineup", six}}))},
      {"more fights in the arena than fit", modeRequest("ladder", "_buy_battle_chance")},
      {"the end of a wait that is over", modeRequest("ladder", "_clear_battle_cd")},
      {"a merchant without his VIP level", request("open_shop", Value::record({{"_shopid", 2}}))},
      {"items that the player lacks",
       request("sell_item", Value::record({{"_item", Value::list({packItem(101, 6)})}}))},
      {"a crusade with nobody",
       modeRequest("tbc", "_start_bat", Value::record({{"_heroids", Value::list({0})}}))},
      {"a rival whom no ladder has", nobody},
      {"the reward of no job",
       request("job_rewards", Value::record({{"_job", std::numeric_limits<std::int32_t>::min()}}))},
      {"one more blocked player than fit",
       modeRequest("chat", "_chat_add_bl", Value::record({{"_uid", 201}}))},
      {"a hero whom the player lacks", request("hero_upgrade", Value::record({{"_hero_id", 40}}))},
      {"the reward of a task that is not done",
       request("require_rewards", Value::record({{"_line", 1}, {"_id", 1}}))},
  };
  // The whole account packed into one string, so a change in a field nobody thought of shows, too.
  const std::string before = server->accounts.find("tester")->pack();
  for (const auto& [what, message] : attempts) {
    // Cleared for each attempt, so that exactly one error belongs to it: none would mean it was
    // let through.
    errors.clear();
    ask(message);
    EXPECT_EQ(errors.size(), 1u) << what;
    EXPECT_EQ(server->accounts.find("tester")->pack(), before) << what;
  }
  EXPECT_TRUE(failures.empty()) << failures.front();
  // What is allowed differs little.
  errors.clear();
  // The counterpart to the attempts: one sweep, one golden hand and an open trial must pass, or
  // the refusals could come from a poor setup.
  for (const Message& message : {sweeps(1), request("midas", Value::record({{"_times", 1}})), trial(20001)})
    ask(message);
  EXPECT_TRUE(errors.empty()) << errors.front();
}

TEST_F(RightsTest, ADayKnowsWhatWasDoneInIt) {
  signIn();
  enrich();
  // Joins, worships the second member in the list and leaves again, so the membership is new each
  // time and only the player's own record can remember the worship.
  const auto worshipIn = [this](int guild) {
    ask(modeRequest("guild", "_join", Value::record({{"_guild_id", guild}})));
    const Message member = ask(modeRequest("guild", "_guild_query_member"))["_guild_member"].records()[1];
    ask(modeRequest("guild", "_worship_req",
                    Value::record({{"_uid", member["_uid"].integer()}, {"_id", 1}})));
    ask(modeRequest("guild", "_leave"));
  };
  worshipIn(2);
  EXPECT_TRUE(errors.empty());
  pass(3600);  // until the next guild
  worshipIn(1);
  // One error for the whole visit: joining and leaving work, the worship is refused. Forgetting
  // the worship on leaving would give none.
  EXPECT_EQ(errors.size(), 1u) << "another guild, but the same day";
  pass(2 * 86400);
  worshipIn(2);
  // The count is still 1, so after two days the worship went through again.
  EXPECT_EQ(errors.size(), 1u);
}

TEST_F(RightsTest, WorshipIsPaidOnceAndBeforeThePlayerLeaves) {
  signIn();
  enrich();
  ask(modeRequest("guild", "_join", Value::record({{"_guild_id", 2}})));
  // Fetches the stored guild anew at each call; the record is a handle, so writing to it changes
  // the account.
  const auto guild = [&] { return server->accounts.find("tester")->stored["_guild"].record(); };
  const auto givenAfterHours = [&](int hours) {
    for (; hours > 0; --hours) {
      pass(3600);
      // The panel is opened after every hour, so that the server gets the chance to add what
      // members have given meanwhile.
      ask(modeRequest("guild", "_open_pannel"));
    }
    return guild()["_worship_gold"].integer();
  };
  const std::int64_t given = givenAfterHours(9);
  EXPECT_GT(given, 0);
  EXPECT_EQ(givenAfterHours(6), given) << "each member bows once a day";

  // A round sum in place of the random gifts makes the payment below exact.
  guild()["_worship_gold"] = 3000;
  const std::int64_t gold = theirs().money();
  ask(modeRequest("guild", "_leave"));
  // Leaving is refused while there is worship gold to collect, and the player stays in guild 2.
  EXPECT_EQ(errors.size(), 1u);
  EXPECT_EQ(getGuildId(theirs()), 2);
  for (int claim = 0; claim < 2; ++claim) ask(modeRequest("guild", "_worship_withdraw"));
  // Two claims, one payment: the first empties the store, otherwise the sum would have risen by
  // 6000.
  EXPECT_EQ(theirs().money(), gold + 3000);
  ask(modeRequest("guild", "_leave"));
  EXPECT_EQ(getGuildId(theirs()), 0);
}

TEST_F(RightsTest, ShopsOpenWithTheirGoodsAndKeepThem) {
  signIn();
  EXPECT_FALSE(getShopData(player, 1));
  enrich();
  // enrich changed the server alone; the second sign-in brings its stages, and with them the shop,
  // to the client.
  signIn();
  ASSERT_TRUE(getShopData(player, 1)) << "the common shop comes with its stage";
  const Message open = request("open_shop", Value::record({{"_shopid", 5}}));
  const Message first = ask(open);
  // Opening again must not roll new goods, or a player could reopen the shop until the wares suit
  // him.
  EXPECT_EQ(first["_shop"].record().serialize(), ask(open)["_shop"].record().serialize());
  EXPECT_TRUE(errors.empty());
}

TEST_F(RightsTest, DrawsKeepTheirPromises) {
  signIn();
  enrich();
  // Lifts the account far enough for the boxes that are drawn from below.
  theirs().record()["_recharge_sum"] = 1000000;
  const auto draw = [this](int box) {
    return ask(request("tavern_draw", Value::record({{"_draw_type", 1}, {"_box_type", box}})))["_item_ids"]
        .integers();
  };
  for (int i = 0; i < 20; ++i) {
    const std::vector<std::int64_t> items = draw(1);
    ASSERT_EQ(items.size(), 10u);
    // The last of the ten items carries the promise. The reply packs several values into one
    // number, so analyzeItem has to take out the id first.
    EXPECT_EQ(itemProfile(analyzeItem(items.back()).id)->quality, 3) << "a blue one";
  }
  // Asked once before the draws: the stones on offer must stay the same while the clock stands
  // still.
  const std::vector<std::int64_t> stones = ask(request("ask_magicsoul"))["_id"].integers();
  for (int i = 0; i < 20; ++i) {
    for (std::int64_t item : draw(4))
      EXPECT_EQ(std::count(stones.begin(), stones.end(), analyzeItem(item).id), 1);
  }
}

}  // namespace
}  // namespace qv
