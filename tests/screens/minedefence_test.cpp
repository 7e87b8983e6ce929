/*
 * Checks the defence of a mine: first the rule that says why a treasure may not be attacked, then
 * the windows around it. The rule is asked with bare facts. For the windows, a treasure record is
 * built, taken into the player's excavation data by meet, and only then opened by its id and team.
 * Who owns the treasure and whose team is looked at decide what the window offers.
 */
#include "net/request.h"
#include "player/excavation.h"
#include "screens/mines/defencepoint.h"
#include "screens/mines/giveup.h"
#include "screens/mines/team.h"
#include "screens/roomforwords.h"

namespace qv::ui {
namespace {

using defencepoint::Answer;
using defencepoint::Facts;

TEST(DefencePoint, NamesWhatKeepsAnAttackerAway) {
  struct Case {
    Facts facts;
    Answer answer;
  };
  // Only one reason is given, so the order counts: being too tired comes before attacking
  // elsewhere. Vitality equal to the cost is enough. Holding the most treasures does not matter
  // when the place is already under attack. Guilds block an attack only when both are named and
  // equal, so two players without a guild may fight.
  for (const Case& one : {Case{{.cost = 6, .vitality = 6}, Answer::attack},
                          Case{{.holdsMost = true, .vipHelps = true}, Answer::higherVip},
                          Case{{.holdsMost = true}, Answer::mostHeld},
                          Case{{.underAttack = true, .holdsMost = true}, Answer::attack},
                          Case{{.ownGuild = "Lamps", .theirGuild = "Lamps"}, Answer::sameGuild},
                          Case{{.ownGuild = "Lamps", .theirGuild = "Picks"}, Answer::attack},
                          Case{{.ownGuild = "Lamps"}, Answer::attack},
                          Case{{.protectedNow = true, .cost = 6}, Answer::protectedNow},
                          Case{{.cost = 6, .vitality = 5, .attacksOther = true}, Answer::tired},
                          Case{{.attacksOther = true}, Answer::otherAttack}}) {
    // The guild, the holding flag and the cost are printed to tell the cases apart when one fails.
    EXPECT_EQ(defencepoint::answer(one.facts), one.answer)
        << one.facts.ownGuild << " " << one.facts.holdsMost << one.facts.cost;
  }
}

class MineWords : public RoomForWords {
 protected:
  static constexpr std::int64_t id = 7, rival = 4711;

  // One treasure that somebody holds with five heroes.
  static Message treasure(const char* owner, std::int64_t team, int kind = 3) {
    // One team of five heroes with high values in each field; the fraction in the yield makes the
    // window deal with an amount that is not whole.
    Message record = downmsg("excavate_record");
    record["_id"] = id;
    record["_type_id"] = kind;
    record["_owner"] = owner;
    record["_state"] = "occupy";
    record["_storage"] = 987654;
    record["_produce_speed"] = 12345678;
    Message defenders = record["_team"].add();
    defenders["_team_id"] = team;
    defenders["_res_got"] = 456789.5;
    for (int tid = 1; tid <= 5; ++tid) {
      Message hero = defenders["_hero_bases"].add();
      hero["_tid"] = tid;
      hero["_level"] = 90;
      hero["_rank"] = 12;
      hero["_stars"] = 5;
    }
    return record;
  }
  // Has to run before a window opens, because the windows are given only ids and not the record
  // itself.
  static void meet(const Message& treasure) {
    Message reply = downmsg("query_excavate_data_reply");
    reply["_excavate"].add(treasure);
    excavation::initData(player, reply);
  }
  static void openPoint(std::int64_t team) {
    // A bare scene with the name of the map lies beneath, so the team window has something to open
    // on.
    pushScene(std::make_shared<BaseScene>("excavatemap"));
    openTeam(id, team);
  }
};

TEST_F(MineWords, OwnGarrison) {
  check([] {
    // The team id is the player's own, which makes this the garrison with buttons to manage it.
    meet(treasure("mine", getUserid()));
    openPoint(getUserid());
    settle();
    EXPECT_TRUE(getPopWindow("excavateteam")->ui["cg_button_container"]->visible());
  });
}

TEST_F(MineWords, GarrisonOfAFriend) {
  check([] {
    // The treasure is on the player's side but the team is someone else's, so it can be neither
    // managed nor attacked.
    meet(treasure("mine", rival));
    openPoint(rival);
    settle();
    const auto window = getPopWindow("excavateteam");
    EXPECT_FALSE(window->ui["cg_button_container"]->visible());
    EXPECT_FALSE(window->ui["go_battle_button"]->visible());
  });
}

TEST_F(MineWords, OtherPlayers) {
  // Once without a guild and once with a long guild name, since the line with the guild may be
  // empty.
  for (const char* guild : {"", "The Wandering Lamplighters"}) {
    check([guild] {
      Message theirs = treasure("others", rival);
      for (Message team : theirs["_team"].records()) {
        team["_player"]["_name"] = "Wilhelmina the Wanderer";
        team["_player"]["_level"] = 90;
        team["_player"]["_guild_name"] = guild;
        team["_display_svr_id"] = 1234;
        team["_svr_name"] = "Northern Lights";
      }
      meet(theirs);
      openPoint(rival);
    });
  }
}

TEST_F(MineWords, WildGuards) {
  check([] {
    // For wild guards the team id is a row of the ExcavateWildEnemy table, here the one with the
    // longest name.
    const int guards = longestOf("ExcavateWildEnemy", "Player Name");
    meet(treasure("monster", guards));
    openPoint(guards);
  });
}

TEST_F(MineWords, GivingUp) {
  for (const GiveUpReason reason : {GiveUpReason::asked, GiveUpReason::noGarrison}) {
    // One yield is below a single whole unit and the other has six digits, so the question is
    // asked with next to nothing and with much to lose.
    for (const double dugUp : {0.9, 456789.0}) {
      check([=] {
        Message mine = treasure("mine", getUserid());
        // Replaces the yield that treasure filled in, and must happen before meet hands the record
        // on.
        for (Message team : mine["_team"].records()) team["_res_got"] = dugUp;
        meet(mine);
        pushScene(std::make_shared<BaseScene>("excavatemap"));
        openGiveUp(id, reason, [] {});
      });
    }
  }
}

}  // namespace
}  // namespace qv::ui
