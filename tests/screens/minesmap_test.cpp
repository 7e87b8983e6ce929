/*
 * Tests the rules behind the mine map and then opens the map and the search screen in different
 * situations. The rule tests turn defence points, page ranges and mining times into values that
 * are easy to compare. The screen tests build treasures with treasureOf(), put them into the
 * player's data, mostly through know(), and only then push the scene, because the map is given no
 * treasures itself.
 */
#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "net/request.h"
#include "player/excavation.h"
#include "screens/mines/map.h"
#include "screens/mines/maprules.h"
#include "screens/mines/search.h"
#include "screens/roomforwords.h"
#include "ui/dialog.h"
#include "ui/guide.h"

namespace qv::ui::mines {
namespace {

// Two different ids are enough for the rule tests, where standing() passes self as the player who
// looks. The screen tests use getUserid() instead.
constexpr std::int64_t self = 700, partner = 701;

// The health list may be shorter than the three heroes that treasureOf() gives a team: {0, 1}
// leaves the third without a value.
struct Team {
  std::int64_t id;
  std::vector<int> health = {};  // of its heroes; none is known without a fight
};
// The kind serves as both id and type, so treasures that are known at the same time need different
// kinds. An owner of "mine" does not put the player there; that takes a team with the player's id.
Message treasureOf(int kind, const char* owner, const std::vector<Team>& teams,
                   const char* state = "occupy") {
  Message treasure = downmsg("excavate_record");
  treasure["_id"] = kind;
  treasure["_type_id"] = kind;
  treasure["_owner"] = owner;
  treasure["_state"] = state;
  treasure["_produce_speed"] = 5000;
  treasure["_storage"] = 1000;
  for (const Team& each : teams) {
    Message team = treasure["_team"].add();
    team["_team_id"] = each.id;
    for (int hero : {1, 2, 3}) team["_hero_bases"].add()["_tid"] = hero;
    for (int health : each.health) team["_hero_dynas"].add()["_hp_perc"] = health;
  }
  return treasure;
}

// The treasures go in as a query reply through initData(), so the tests rely on the same reading
// of messages as that function.
void know(const std::vector<Message>& treasures) {
  Message reply = downmsg("query_excavate_data_reply");
  for (const Message& treasure : treasures) reply["_excavate"].add(treasure);
  excavation::initData(player, reply);
}

// Who stands at the points, and where the arrow points: "held>" is a held point with the arrow.
std::string standing(const Message& treasure) {
  // The numeric value of a point's state picks its name, so this order has to follow the order of
  // the states. A new state needs an entry here too.
  static constexpr const char* names[] = {"held", "send", "invite", "finished", "empty"};
  const std::vector<DefencePoint> points = defencePoints(treasure, self);
  const auto marked = markedPoint(treasure, points);
  std::string all;
  for (size_t i = 0; i < points.size(); ++i) {
    all += names[size_t(points[i].state)];
    if (points[i].partner) all += "+";
    // When markedPoint() picks no point, nothing equals it and the text has no arrow.
    if (marked == i) all += ">";
    all += " ";
  }
  return all;
}

TEST(MinesMap, ShowsWhoStandsAtEachPoint) {
  struct Case {
    int kind;
    const char* owner;
    std::vector<Team> teams;
    const char* points;
  };
  // Kinds 4, 5 and 6 have one, two and three points; kind 77 shows just its two teams. In an own
  // treasure free points read "send" until the player stands there, then "invite"; in those of
  // others they are "empty". A team is finished only when its heroes are all at 0, so {0, 1} still
  // holds.
  for (const Case& one : {
           Case{4, "mine", {}, "send> "},
           Case{5, "mine", {{self}}, "held invite "},
           Case{6, "mine", {{partner}}, "held+ send> send "},
           Case{6, "mine", {{partner}, {self, {0}}}, "held+ held invite "},
           Case{4, "monster", {{19}}, "held> "},
           Case{4, "others", {{5, {0, 1}}}, "held> "},
           Case{5, "monster", {{22, {0, 0, 0}}, {23}}, "finished held "},
           Case{6, "others", {{5}}, "held empty empty "},
           Case{77, "others", {{5}, {6}}, "held held "},
       }) {
    EXPECT_EQ(standing(treasureOf(one.kind, one.owner, one.teams)), one.points) << one.kind;
  }
  // A lesson points at the larger treasures of others.
  const GuideHooks before = guideHooks();
  // The hooks are shared by the whole program, so the old ones are put back at the end. A failed
  // EXPECT_EQ does not leave the test, so that line is still reached. With this lesson on, the
  // arrow passes over the finished point to the held one.
  guideHooks().canTeach = [](std::string_view step) { return step == "clickExcavatePoint2"; };
  EXPECT_EQ(standing(treasureOf(5, "monster", {{22, {0, 0, 0}}, {23}})), "finished held> ");
  EXPECT_EQ(standing(treasureOf(6, "monster", {{28}, {29}, {30}})), "held held held ");
  guideHooks() = before;
}

TEST(MinesMap, ShowsFivePagesAroundTheCurrentOne) {
  struct Case {
    size_t pages, current;
    PageRange shown;
  };
  // The current page stays in the middle where it can: page 4 of 7 shows 2 to 6. Near an end the
  // range stops but keeps its five pages, so pages 5 and 7 both show 3 to 7. With five pages or
  // fewer it shows them all.
  for (const Case& one : {Case{1, 1, {1, 1}}, Case{3, 3, {1, 3}}, Case{5, 5, {1, 5}}, Case{7, 1, {1, 5}},
                          Case{7, 3, {1, 5}}, Case{7, 4, {2, 6}}, Case{7, 5, {3, 7}}, Case{7, 7, {3, 7}}}) {
    EXPECT_EQ(shownPages(one.pages, one.current), one.shown) << one.pages << " " << one.current;
  }
}

TEST(MinesMap, TellsHowLongTheRestTakes) {
  struct Case {
    double storage, speed;
    std::string text;
  };
  // Storage divided by speed gives minutes: 150 at speed 1 is 2 hours 30. Whole hours leave out
  // the minutes, less than one minute has words of its own, and a speed of 0 gives an empty text
  // instead of a division by zero.
  for (const Case& one :
       {Case{150, 1, T(LSTR("MAP.ABOUT__D_HOURS__D_MINUTES_AFTER_THE_COMPLETION_OF_MINING"), 2, 30)},
        Case{120, 1, T(LSTR("MAP.AFTER_MINING_APPROXIMATELY__D_HOURS"), 2)},
        Case{45, 1, T(LSTR("MAP.AFTER_MINING_APPROXIMATELY__D_MINUTES"), 45)},
        Case{0.5, 1, T(LSTR("MAP.THIS_TREASURE_IS_ABOUT_TO_FINISH_MINING"))}, Case{100, 0, ""}}) {
    EXPECT_EQ(miningTime(one.storage, one.speed), one.text) << one.storage;
  }
}

// Each page by itself: own ones, those of others, an attack, and one that was taken from the player.
TEST_F(RoomForWords, MinesMap) {
  for (int kind : {2, 6, 7}) {
    const std::int64_t own = getUserid();
    for (const Message& treasure :
         {treasureOf(kind, "mine", {{own}}), treasureOf(kind, "mine", {{own}}, "protect"),
          treasureOf(kind, "others", {{5}, {6}, {7}}), treasureOf(kind, "monster", {{1, {0}}}, "battle")}) {
      check([&] {
        Message shown = treasure.copy();
        // Only the attack needs an end. It lies 21540 seconds ahead, 5 hours and 59 minutes, and
        // is set on a copy inside the check, so it counts from the moment the map is opened.
        if (shown["_state"] == "battle") shown["_state_end_ts"] = player.now() + 5 * 3600 + 59 * 60;
        know({shown});
        excavation::revengeCheck(player, kind);
        pushScene(std::make_shared<ExcavateMap>());
      });
    }
  }
}
TEST_F(RoomForWords, MinesMapOfManyTreasures) {
  check([] {
    std::vector<Message> treasures;
    for (int kind = 1; kind <= 9; ++kind) {
      // Kinds 2 and 6 belong to others and are held by a team with the kind as its id; the other
      // seven are the player's.
      const bool own = kind % 4 != 2;
      treasures.push_back(treasureOf(kind, own ? "mine" : "others", {{own ? getUserid() : kind}}));
      excavation::revengeCheck(player, kind);
    }
    know(treasures);
    pushScene(std::make_shared<ExcavateMap>(ExcavateMapInfo{.initId = 3}));
  });
}
TEST_F(RoomForWords, MinesMapOfALostTreasure) {
  check([] {
    know({treasureOf(9, "others", {{5}})});
    pushScene(std::make_shared<ExcavateMap>());
  });
}
TEST_F(RoomForWords, MinesMapOfAWonTreasure) {
  check([] {
    // This treasure arrives with the end of a battle and its reward instead of through know(), so
    // the map opens with what takeBattleEnd() has left.
    Message reply = downmsg("excavate_end_battle_reply");
    reply["_excavate"] = treasureOf(8, "mine", {{getUserid()}});
    reply["_reward"]["_type"] = "item";
    reply["_reward"]["_param1"] = 218;
    reply["_reward"]["_param2"] = 12;
    excavation::takeBattleEnd(player, reply);
    pushScene(std::make_shared<ExcavateMap>());
  });
}
// An attack that takes too long is over once the player knows it, and nothing is left to show.
TEST_F(RoomForWords, MinesMapOfALateAttack) {
  // The same steps run twice: once for check(), then by hand so that the dialog, the data and the
  // way back can be looked at.
  const auto open = [] {
    Message treasure = treasureOf(4, "monster", {{19}}, "battle");
    treasure["_state_end_ts"] = player.now() - 1;
    know({treasure});
    pushScene(std::make_shared<ExcavateMap>());
    settle();
  };
  check(open);
  open();
  EXPECT_TRUE(isDialogOpen());
  // The treasure is still in the data while the dialog is open. It goes once the back key has
  // closed the dialog, and with nothing left the search screen takes the map's place.
  EXPECT_EQ(excavation::getData(player).size(), 1u);
  engine::director().backKey();
  settle(2);
  EXPECT_FALSE(isDialogOpen());
  EXPECT_TRUE(excavation::getData(player).empty());
  EXPECT_EQ(getCurrentScene()->identity, "excavatesearch");
}
TEST_F(RoomForWords, MinesSearch) {
  check([] { pushScene(std::make_shared<ExcavateSearch>()); });
}

}  // namespace
}  // namespace qv::ui::mines
