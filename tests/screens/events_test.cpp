/*
 * Checks which events are listed and in what order, and then opens the window of each tested event
 * with large values. openEvent() shows a window with a single event, and the reply passed to
 * receive() afterwards fills it. The World Cup screens are built straight from their layouts
 * instead, without a reply.
 */
#include "net/request.h"
#include "screens/events/activitywindow.h"
#include "screens/load.h"
#include "screens/roomforwords.h"
#include "support/touches.h"
#include "ui/layout/readnode.h"

namespace qv::activitys {
namespace {

TEST(ActivityGroups, StandInTheirOrderWithoutWhatIsUnknown) {
  Message reply = downmsg("activity_info_reply");
  for (const auto& [name, ids] : std::initializer_list<std::pair<const char*, std::vector<std::int64_t>>>{
           {"ChristmasActivity", {2, 7, 1}}, {"Later", {1}}, {"NearActivity", {1}}}) {
    Message group = reply["_last_activity_info"].add();
    group["_group_id"] = name;
    group["_activity_ids"] = ids;
  }
  // The reply names the Christmas group first, yet NearActivity comes first in the result. The
  // group "Later" is dropped, and so is activity 7, while 2 and 1 keep the order of the reply.
  const auto groups = activityGroups(reply);
  ASSERT_EQ(groups.size(), 2u);
  EXPECT_EQ(groups[0].name, "NearActivity");
  EXPECT_EQ(groups[1].activities, (std::vector{2, 1}));
}

using ui::RoomForWords;

// Opens the window with one event in it.
void openEvent(const char* group, int activity) {
  // The layouts of the events are loaded before the window is made.
  ui::loadEvents();
  Message reply = downmsg("activity_info_reply");
  Message listed = reply["_last_activity_info"].add();
  listed["_group_id"] = group;
  listed["_activity_ids"].add(activity);
  auto window = ui::makeWindow<ActivityWindow>(activityGroups(reply));
  window->popWindow();
  window->show();
}

TEST_F(RoomForWords, DiamondsBack) {
  // Both states of the event are shown, each in a check of its own.
  for (int stage : {1, 2}) {
    check([stage] {
      openEvent("OpenServerActivity", 1);
      receive([stage](Message& message) {
        Message reply = message["_recharge_rebate_reply"].makeRecord();
        reply["_status"] = stage;
        // This is one second less than 30 days, so days, hours, minutes and seconds all have large
        // values.
        reply["_time"] = 29 * 86400 + 86399;
        reply["_recharge_money"] = 333;
        reply["_get_status"] = 1;
        reply["_get_day"] = 30;
      });
    });
  }
}

TEST_F(RoomForWords, LuckyDraw) {
  check(
      [] {
        openEvent("NearActivity", 1);
        receive([](Message& message) {
          Message reply = message["_activity_lotto_info_reply"].makeRecord();
          reply["_remain_time"] = 6 * 86400 + 86399;
          reply["_diamond_num"] = 1234567;
          reply["_need_diamond_num"] = 2000;
        });
      },
      5);
}

TEST_F(RoomForWords, BigPackage) {
  check([] {
    openEvent("ChristmasActivity", 1);
    receive([](Message& message) {
      Message reply = message["_activity_bigpackage_info_reply"].makeRecord();
      // Seven digits make the numbers take up much room.
      reply["_people_count"] = 1234567;
      reply["_current_ranking"] = 54321;
      reply["_distance_score_20"] = 1234567;
    });
  });
}

TEST_F(RoomForWords, CardExchange) {
  check([] {
    openEvent("ChristmasActivity", 2);
    receive([](Message& message) {
      Message reply = message["_every_day_happy_reply"].makeRecord();
      for (const FieldName kind : FieldNames{"_goldcard_number", "_silvercard_number", "_coppercard_number"})
        reply[kind] = 999;
    });
    settle();
    // The first view is measured before the tap, because the tap acts on it and the check after
    // the lambda would come too late for it.
    expectRoom(getCurrentScene()->ccScene());
    tapScreen(530, 240);
  });
}

TEST_F(RoomForWords, SevenDays) {
  check([] {
    openEvent("OpenServerActivity", 2);
    receive([](Message& message) {
      // The seven values stand for the seven days and contain each of the states 1 to 4 at least
      // once.
      for (int state : {1, 1, 2, 1, 4, 3, 3}) message["_continue_pay_reply"]["_status"].add(state);
      message["_continue_pay_reply"]["_time"] = 6 * 86400 + 86399;
    });
  });
}

TEST_F(RoomForWords, WorldCup) {
  for (const char* content : {"worldcupnocompetition", "worldcupselect"}) {
    check([content] {
      // Both layouts put their nodes into the same table, so the boards are found whichever of the
      // two holds them.
      ui::NodeTable nodes;
      getCurrentScene()->ccScene()->addChild(ui::editorui(ui::nodeList("worldcup", "worldcupwindow"), nodes));
      getCurrentScene()->ccScene()->addChild(ui::editorui(ui::nodeList("worldcup", content), nodes));
      for (const char* board : {"board_1", "board_2"}) {
        // A board may be absent from the chosen content, so it is looked up before it is made
        // visible.
        if (nodes[board]) nodes[board]->setVisible(true);
      }
    });
  }
}

}  // namespace
}  // namespace qv::activitys
