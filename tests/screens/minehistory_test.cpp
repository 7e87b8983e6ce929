/*
 * Builds mine windows from made-up messages with long names and passes the code that opens them to
 * check(). attack() and battle() make the records for the history and the battle report; the rules
 * window needs no data, and the invitation takes an id and a treasure name. The last test opens no
 * window and compares the wording of an attack's age directly.
 */
#include "core/localstring.h"
#include "core/text.h"
#include "player/herostates.h"
#include "screens/mines/explain.h"
#include "screens/mines/history.h"
#include "screens/mines/invite.h"
#include "screens/mines/report.h"
#include "screens/roomforwords.h"

namespace qv::ui {
namespace {

// The id is made from the age, so attacks in one list need different ages to keep different ids:
// an age of 59 gives 959, 3599 gives 4499.
Message attack(std::int64_t age, const char* result, int vitality) {
  Message record = downmsg("excavate_history");
  record.set(Value::record({{"_id", 900 + age},
                            {"_result", result},
                            {"_enemy_name", longName},
                            {"_enemy_svrid", 128},
                            {"_enemy_svrname", "Beyond the Northern Hills"},
                            {"_time", player.now() - age},
                            {"_vatility", vitality}}));
  return record;
}

Message battle(const char* result) {
  Message fight = downmsg("excavate_battle");
  fight["_result"] = result;
  for (const FieldName team : FieldNames{"_oppo_team", "_self_team"}) {
    Message side = fight[team].makeRecord();
    side["_player"].makeRecord().set(
        Value::record({{"_name", longName}, {"_avatar", 9999}, {"_level", 90}, {"_vip", 3}}));
    // The first three heroes get health 0, 4000 and 8000 and energy 3000, 6000 and 9000, so one of
    // them has fallen. The other three keep no state from the fight at all.
    for (int tid = 1; tid <= 6; ++tid) {
      Message hero = side["_hero"].add();
      hero["_base"].makeRecord().set(
          Value::record({{"_tid", tid}, {"_level", 90}, {"_rank", 5}, {"_stars", 5}}));
      if (tid > 3) continue;
      hero["_dyna"]["_hp_perc"] = 4000 * (tid - 1);
      hero["_dyna"]["_mp_perc"] = 3000 * tid;
    }
  }
  return fight;
}

TEST_F(RoomForWords, MineHistory) {
  check([] {
    // The ages fall into different units: 59 seconds, 59 minutes, 11 hours, 2 days and 10 days.
    std::vector<Message> attacks = {attack(200000, "lose", 0), attack(59, "win", 2), attack(3599, "win", 0),
                                    attack(40000, "lose", 0), attack(900000, "win", 4)};
    for (Message& one : attacks) one["_excavate_id"] = longestOf("ExcavateTreasure", "Display Name");
    openWindow<ExcavateHistory>(attacks);
  });
}
TEST_F(RoomForWords, MineBattleReport) {
  check([] { openWindow<ExcavateBattleReport>(std::vector<Message>{battle("victory"), battle("defeat")}); });
}
TEST_F(RoomForWords, MineRules) {
  check([] { openWindow<ExcavateExplain>(); });
}

TEST_F(RoomForWords, MineInvitation) {
  check([] { openWindow<ExcavateInvite>(1, longestOf("ExcavateTreasure", "Display Name")); });
}

TEST_F(RoomForWords, MineHistoryTellsTheAgeOfAttacks) {
  struct Case {
    std::int64_t seconds;
    const char* words;
    int number;
  };
  // The cases stand on both sides of each change of unit, and parts of a unit are dropped: 3599
  // seconds are 59 minutes, and 216000 seconds, two and a half days, count as 2.
  for (const Case& age : {Case{59, "PVP._D_SECONDS_AGO", 59}, Case{60, "PVP._D_MINUTES_AGO", 1},
                          Case{3599, "PVP._D_MINUTES_AGO", 59}, Case{3600, "PVP._D_HOURS_AGO", 1},
                          Case{86399, "PVP._D_HOURS_AGO", 23}, Case{86400, "EXCAVATEHISTORY._D_DAYS_AGO", 1},
                          Case{216000, "EXCAVATEHISTORY._D_DAYS_AGO", 2}}) {
    EXPECT_EQ(ageOfAttack(age.seconds), T(LSTR(age.words), age.number));
  }
}

}  // namespace
}  // namespace qv::ui
