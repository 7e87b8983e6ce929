// The windows of the guild's raids, as the screens open them by name.
#include "core/time.h"
#include "player/stages.h"
#include "screens/campaign/stageselect.h"
#include "screens/load.h"
#include "screens/raids/applyreward.h"
#include "screens/raids/lists.h"
#include "screens/raids/loots.h"
#include "screens/raids/rewardpool.h"
#include "screens/raids/rewardpoolwindow.h"
#include "screens/roomforwords.h"
#include "support/touches.h"
#include "ui/openscreen.h"

namespace qv::ui::raidwindows {
namespace {

constexpr int raid = 1, stage = 40001, firstLoot = 292, otherLoot = 293;

// The default name is a wide one, as most of these windows are opened to see whether their words
// fit.
Value userOf(const char* name = wideName) {
  return Value::record(
      {{"_name", name}, {"_level", 80}, {"_avatar", 1}, {"_vip", 1}, {"_guild_name", "WMWMWMWMWM"}});
}
// Keys run from 1 to count, and make() gets the same number, so rows can differ by it. A count of
// 0 gives an empty table.
Value listOf(int count, const std::function<Value(int)>& make) {
  Value list = Value::table();
  for (int i = 1; i <= count; ++i) list.set(i, make(i));
  return list;
}
Value damages() {
  return Value::record({{"_damages", listOf(5, [](int i) {
                           return Value::record({{"_challenger", Value::record({{"_summary", userOf()}})},
                                                 {"_damage", 1234567 * i}});
                         })}});
}
// The fastest pass took 266700 seconds, which is 3 days, 2 hours and 5 minutes. The first pass
// holds a point in time instead of a duration. The damage falls by one from row to row, 7654320
// down to 7654317, so the rows are already in order.
Value ranking() {
  const Value hero = Value::record({{"_tid", 1}, {"_rank", 5}, {"_level", 60}, {"_stars", 3}});
  const Value team = Value::record({{"_heros", Value::list({hero, hero, hero, hero, hero})}});
  return Value::record(
      {{"_stage_id", stage},
       {"_fast_pass",
        Value::record({{"_icon", 7}, {"_name", "WMWMWMWMWM"}, {"_id", 2001}, {"_time", 3 * 86400 + 7500}})},
       {"_first_pass", Value::record({{"_summary", userOf()}, {"_pass_time", 1700000000}})},
       {"_dps_rank", listOf(4, [&](int i) {
          return Value::record({{"_dps_user", userOf()}, {"_dps", 7654321 - i}, {"_array", team}});
        })}});
}
// The time runs out 3000 seconds, or 50 minutes, after the server's present time, so the queue has
// to be built when it is needed and not ahead of time. Only three users are listed, whatever the
// rank.
Value queueOf(int item, int rank) {
  return Value::record({{"_item_id", item},
                        {"_item_count", 2},
                        {"_timeout", static_cast<double>(getServerTime() + 3000)},
                        {"_rank", rank},
                        {"_summary", listOf(3, [](int) { return userOf(); })},
                        {"_cost_money", 50}});
}
// The player queues for the first item; the second has one piece left, for which others wait.
Value pool() {
  // The numbers fit together: the player has rank 12 among the 12 who wait for the first item. The
  // third item has no pieces left and nobody waiting.
  const auto item = [](int id, int left, int waiting) {
    return Value::record({{"_item_id", id}, {"_num", left}, {"_apply_num", waiting}});
  };
  return Value::record(
      {{"_raid_id", raid},
       {"_apply_item_id", firstLoot},
       {"_rank", 12},
       {"_items", Value::list({item(firstLoot, 3, 12), item(otherLoot, 1, 2), item(394, 0, 0)})}});
}

class RaidWindows : public RoomForWords {
 protected:
  RaidWindows() { loadRaids(); }
  // Nothing opens until the returned function is called, so it can be given to check() or called
  // at once with (). The content is a function too and is made only then. Name and content are
  // captured by value, because the returned function outlives this call.
  static std::function<void()> opened(const char* name, const std::function<Value()>& content) {
    return [=] {
      pushScene(std::make_shared<BaseScene>("map"));
      openScreen(name, content());
    };
  }
};

TEST_F(RaidWindows, AskBeforeAQueueIsLeftOrTooLong) {
  struct Case {
    int level, applied, left, able;
    bool warned;
    Ask ask;
  };
  // A free place needs no question, and neither does an item with nothing left. With 2 left and no
  // free place, the long queue is mentioned first; once warned, a player who waits elsewhere is
  // asked about moving. Who already waits for this item is asked about withdrawing, even without a
  // warning. A level that is too low comes before the rest.
  for (const Case& one :
       {Case{90, 0, 0, 0, false, Ask::nothing}, Case{90, 0, 2, 1, false, Ask::nothing},
        Case{90, 0, 2, 0, false, Ask::queueTooLong}, Case{90, 0, 2, 0, true, Ask::nothing},
        Case{90, otherLoot, 2, 0, false, Ask::queueTooLong}, Case{90, otherLoot, 2, 0, true, Ask::move},
        Case{90, firstLoot, 2, 0, false, Ask::withdraw}, Case{10, 0, 0, 0, false, Ask::levelTooLow}}) {
    player.record()["_level"] = one.level;
    RewardPool pool{.raid = raid, .applyItemId = one.applied};
    const PoolItem wish{.itemId = firstLoot, .leftNum = one.left, .ableApplyNum = one.able};
    EXPECT_EQ(pool.askFor(player, wish, one.warned), one.ask)
        << one.level << " " << one.applied << " " << one.left << " " << one.warned;
  }
}

TEST_F(RaidWindows, CountWhoQueues) {
  Message drop = downmsg("instance_drop");
  drop.set(pool());
  RewardPool pool = RewardPool::read(drop);
  // Over to the other one, where two were waiting.
  pool.queued(otherLoot, 3);
  EXPECT_EQ(pool.applyItemId, otherLoot);
  EXPECT_EQ(pool.item(firstLoot)->applyNum, 11);
  EXPECT_EQ(pool.item(otherLoot)->applyNum, 3);
  // A rank of 0 means that the player is out: the item is no longer applied for and its count
  // falls back from 3 to 2.
  pool.queued(otherLoot, 0);
  EXPECT_EQ(pool.applyItemId, 0);
  EXPECT_EQ(pool.item(otherLoot)->applyNum, 2);
}

TEST_F(RaidWindows, TheMapTurnsToTheNewRaid) {
  player.record()["_level"] = 90;
  for (int won = 1; won <= 150; ++won) setStageStars(player, won, 3);
  pushScene(std::make_shared<StageSelect>(StageSelectInfo{.mode = MapMode::guild, .raidChapter = 7}));
  settle();
  // The label is looked up at each call, so the text is right even if turning the map has replaced
  // the label.
  const auto title = [] {
    const auto scene = engine::director().runningScene();
    return std::dynamic_pointer_cast<engine::Label>(scene->childByName("map_title"))->text();
  };
  const std::string before = title();
  // The map was opened on another chapter; news of a second raid comes from the guild while it is
  // shown, and the title has to change without reopening.
  receive([](Message& message) {
    message["_guild_reply"]["_instance_query"]["_summary"].add().set(
        Value::record({{"_id", 2}, {"_stage_id", 40008}}));
  });
  settle();
  EXPECT_NE(title(), before);
}

TEST_F(RaidWindows, WordsOfTheDamage) {
  check(opened("guildDamage", damages));
}
TEST_F(RaidWindows, WordsOfThePastSpoils) {
  check(opened("guildRewardRecord", [] {
    return Value::record({{"_item_historys", listOf(3, [](int i) {
                             Value one = Value::record({{"_item_id", longestOf("equip", "Name")},
                                                        {"_receiver_name", "MWMWMWMWMW WMWMWM"},
                                                        {"_send_time", 1700000000}});
                             // The first row has no sender and the other two have one, so both
                             // forms of the sentence are in the list.
                             if (i > 1) one.set("_sender_name", "MWMWMWMWMW WMWMWM");
                             return one;
                           })}});
  }));
}
TEST_F(RaidWindows, WordsOfTheRecords) {
  check(opened("guildInstanceRank", ranking));
}
TEST_F(RaidWindows, WordsOfAJump) {
  check([] {
    opened("guildReward", pool)();
    settle();
    // The window has to be open and settled before it can be found, so the steps before this one
    // cannot be left out.
    openedOnce<RewardPoolWindow>()->jump();
  });
}
TEST_F(RaidWindows, ATapBesideTheListClosesIt) {
  struct Case {
    double x, y;
    bool empty, open;
  };
  // The point 230, 100 lies inside the list with rows but outside the empty one, which takes less
  // room. At 202 the tap is beside the full list as well.
  for (const Case& one :
       {Case{400, 388, false, true}, Case{230, 100, false, true}, Case{230, 100, true, false},
        Case{202, 100, false, false}, Case{40, 40, false, false}}) {
    // The lambda captures nothing and can become a plain function pointer, which gives both
    // branches the same type.
    opened("guildDamage", one.empty ? [] { return Value::table(); } : damages)();
    settle();
    // The list is fetched while it is open, so that it can still be asked after a tap has closed
    // it.
    const auto list = openedOnce<DamageList>();
    tapScreen(one.x, one.y);
    EXPECT_EQ(list->isOpen(), one.open) << one.x << " " << one.y << " " << one.empty;
  }
}
TEST_F(RaidWindows, TheBackKeyClosesThem) {
  // Three of the windows come with an empty table as well as or instead of data, because a window
  // without rows must close by the key like the others.
  const std::pair<const char*, Value> lists[] = {{"guildDamage", damages()},
                                                 {"guildDamage", Value::table()},
                                                 {"guildInstanceRank", ranking()},
                                                 {"guildHistoryRank", Value::table()},
                                                 {"guildLoots", Value::table()},
                                                 {"guildReward", pool()},
                                                 {"guildInstanceReward", Value::record({{"raid", raid}})}};
  for (const auto& [name, content] : lists) {
    pushScene(std::make_shared<BaseScene>("map"));
    settle();
    const auto shown = engine::director().runningScene();
    const size_t bare = shown->children().size();
    openScreen(name, content);
    settle();
    // Exactly one child is added and the key takes exactly that one away. The scene below must
    // still be running, so the key was not passed on to it.
    EXPECT_EQ(shown->children().size(), bare + 1) << name;
    engine::director().backKey();
    settle();
    EXPECT_EQ(shown->children().size(), bare) << name;
    EXPECT_EQ(engine::director().runningScene(), shown) << name;
  }
}
// Sliding off an icon keeps its card to read; the next press takes its place.
TEST_F(RaidWindows, ShowWhatCanBeWon) {
  opened("guildInstanceReward", [] { return Value::record({{"raid", raid}}); })();
  settle();
  const NodePtr layer = openedOnce<SpecialReward>()->panel->layer("mainLayer").mainLayer;
  const size_t bare = layer->children().size();
  // Each call returns how many children the layer has beyond those it opened with, which is the
  // number of cards shown. The height stays at 213, along the row of icons.
  const auto touch = [&](engine::TouchPhase phase, double x) {
    engine::director().touch({phase, {x, 213}});
    return layer->children().size() - bare;
  };
  EXPECT_EQ(touch(engine::TouchPhase::Began, 313), 1u);
  EXPECT_EQ(touch(engine::TouchPhase::Ended, 200), 1u);
  // The count stays 1 because the old card goes as the new one comes; 2 would mean that both are
  // shown. Lifting the finger on the icon itself then closes the card.
  EXPECT_EQ(touch(engine::TouchPhase::Began, 353), 1u);
  EXPECT_EQ(touch(engine::TouchPhase::Ended, 353), 0u);
  EXPECT_EQ(touch(engine::TouchPhase::Began, 533), 0u);  // beyond the last icon
}
// Only the stage is known: no passes and no ranks of damage, so the window must manage without
// those fields.
TEST_F(RaidWindows, WordsOfAStageWithoutRecords) {
  check(opened("guildInstanceRank", [] { return Value::record({{"_stage_id", stage}}); }));
}
TEST_F(RaidWindows, WordsOfWhatARaidCanBring) {
  check(opened("guildInstanceReward", [] { return Value::record({{"raid", raid}}); }));
}
TEST_F(RaidWindows, WordsOfWhatAFightHasWon) {
  check(opened("guildLoots", [] {
    // Loot is a table from item id to amount, not a list: two of the first item and one of the
    // other.
    Value loots = Value::table();
    loots.set(firstLoot, 2);
    loots.set(otherLoot, 1);
    return loots;
  }));
}
TEST_F(RaidWindows, WordsOfABrokenRecord) {
  check(opened("guildHistoryRank", [] {
    return Value::record(
        {{"_guildpoint", 20}, {"_diamond", 10}, {"_old_damage", 123456789}, {"_new_damage", 223456789}});
  }));
}
TEST_F(RaidWindows, WordsOfTheSpoils) {
  check(opened("guildReward", pool));
}
TEST_F(RaidWindows, WordsOfAQueue) {
  check([] {
    opened("guildReward", pool)();
    settle();
    // The tap falls on the row of the first item, at height 303. The queue then arrives as a guild
    // reply, with the same rank of 12 that pool() gives the player.
    tapScreen(577, 303);
    receive([](Message& message) { message["_guild_reply"]["_guild_app_queue"] = queueOf(firstLoot, 12); });
  });
}
TEST_F(RaidWindows, WordsOfTheQuestionsBeforeAQueue) {
  // The rows lie 81 apart and follow the items of pool(). In the second row two players wait for
  // one piece; for the third item nobody waits.
  for (const double row : {303.0, 222.0, 141.0}) {  // out of it, into a longer one, into another
    check([row] {
      opened("guildReward", pool)();
      settle();
      tapScreen(501, row);
    });
  }
}

// The amount is the new total. The old entries are cleared first, or a second call would leave two
// entries of the same type.
void giveCoins(int amount) {
  player.record().clear("_points");
  player.record()["_points"].add().set(Value::record({{"_type", "guildpoint"}, {"_value", amount}}));
}

// Two have paid the most, one the least, and the player something between.
Message pricedQueue() {
  // The number at the end of a type is the priority that was paid for. The groups hold two, one
  // and one members, four in all.
  Message queue = downmsg("app_queue");
  const auto add = [&](const char* type, int members) {
    Message one = queue["_queue_detail"].add();
    one["queue_type"] = type;
    for (int i = 0; i < members; ++i) one["_summary"].add().set(userOf());
  };
  add("type5", 2);
  add("type3", 1);
  add("type1", 1);
  return queue;
}

TEST_F(RaidWindows, APlaceHasItsPrice) {
  struct Case {
    int priority, place;
  };
  // The player's present priority is 3, so the one member of that group is the player and is not
  // counted. Priorities 5, 4 and 2 all come after the two who paid 5, which makes place 3.
  // Priority 1 also comes after the other one who paid 1: 2 + 1 + 1 = 4. On a tie, those already
  // there stay ahead.
  for (const Case& one : {Case{5, 3}, Case{4, 3}, Case{2, 3}, Case{1, 4}})
    EXPECT_EQ(placeWith(pricedQueue(), one.priority, 3), one.place) << one.priority;

  giveCoins(500);
  int place = 0;
  pushScene(std::make_shared<BaseScene>("map"));
  openWindow<ApplyReward>(
      ApplyRewardInfo{.itemId = firstLoot, .callback = [&](int rank, int, int) { place = rank; }});
  // Each settle() lets the step before it finish, so that the next tap meets what that step has
  // put on the screen.
  settle();
  tapScreen(400, 322);
  settle();
  tapScreen(486, 102);
  receive([](Message& message) {
    message["_guild_reply"]["_instance_apply"] = Value::record({{"_result", "success"}, {"_rank", 3}});
  });
  // The place comes from the rank in the reply, through the callback. The coins end at 0, so the
  // chosen place costs all 500.
  EXPECT_EQ(place, 3);
  EXPECT_EQ(player.getPoint("guildpoint"), 0);
}

TEST_F(RaidWindows, WhoLeavesAPlaceGetsItsPriceBack) {
  // With the level of 10 used further up, the question would be about the level and not about
  // leaving the queue.
  player.record()["_level"] = 90;
  giveCoins(20);
  opened("guildReward", pool)();
  settle();
  tapScreen(501, 303);
  settle();
  tapScreen(500, 162);
  receive([](Message& message) {
    message["_guild_reply"]["_instance_apply"] = Value::record({{"_result", "success"}, {"_refund", 100}});
  });
  // The refund is the amount named in the reply, added to what the player has: 20 + 100 = 120.
  EXPECT_EQ(player.getPoint("guildpoint"), 120);
}

TEST_F(RaidWindows, WordsOfThePrices) {
  check([] {
    pushScene(std::make_shared<BaseScene>("map"));
    openWindow<ApplyReward>(ApplyRewardInfo{.itemId = longestOf("equip", "Name")});
  });
}
TEST_F(RaidWindows, WordsOfANewPrice) {
  // The player first waits for this very item and then for the other one, so a new price is seen
  // both within a queue and together with a move. 1000 coins are more than the 500 that the same
  // taps cost above.
  for (const int present : {firstLoot, otherLoot}) {
    check([present] {
      pushScene(std::make_shared<BaseScene>("map"));
      giveCoins(1000);
      openWindow<ApplyReward>(ApplyRewardInfo{
          .itemId = firstLoot, .applyItemid = present, .priority = 3, .detail = pricedQueue()});
      settle();
      tapScreen(400, 322);
      settle();
      tapScreen(486, 102);
    });
  }
}
TEST_F(RaidWindows, WordsOfWhoHasPaid) {
  check([] {
    pushScene(std::make_shared<BaseScene>("map"));
    // The groups differ in size, so the list shows one with several members and others with a
    // single one.
    showApplyDetail(pricedQueue());
  });
}

}  // namespace
}  // namespace qv::ui::raidwindows
