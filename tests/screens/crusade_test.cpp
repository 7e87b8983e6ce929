/*
 * Checks the order of fights and chests in a crusade, and then its windows with long names and
 * large amounts. The rules are tested on a Chain built straight from a made-up state, without a
 * screen. The window tests open the crusade in such a state, tap a place on the map and, where the
 * window needs an answer, pass in the server's reply.
 */
#include "screens/crusade/crusade.h"

#include "net/requestentry.h"
#include "screens/roomforwords.h"
#include "support/touches.h"

namespace qv::ui::crusade {
namespace {

// A crusade in which so many fights are won; the last chest may be waiting still.
Message infoOf(int won, bool chestWaits = false) {
  Message info = downmsg("tbc_info");
  // The current stage is the one after the last victory, and 0 once all are won.
  info["_cur_stage"] = won == fights ? 0 : won + 1;
  for (int fight = 1; fight <= fights; ++fight) {
    Message stage = info["_stages"].add();
    // With one fight won and its chest waiting, fight 1 is "passed" and the others are "unpassed".
    // Without the waiting chest fight 1 is "rewarded".
    stage["_status"] = fight > won ? "unpassed" : fight == won && chestWaits ? "passed" : "rewarded";
    const auto add = [&](const char* type, int first, int second) {
      Message reward = stage["_rewards"].add();
      reward["_type"] = type;
      reward["_param1"] = first;
      reward["_param2"] = second;
    };
    add("gold", 123456, 0);
    add("chestbox", 0, 0);
    add("item", 126, 10);
  }
  return info;
}

TEST(CrusadeChain, OpensAFightWithTheChestBeforeIt) {
  struct Case {
    int won;
    bool chestWaits;
    int lastOpen;
    std::optional<Chain::Step> next;
  };
  // While the chest of fight 1 waits, fight 2 stays closed and the chest is the next step. Once it
  // is taken, fight 2 opens. After the last chest there is no next step.
  for (const Case& one : {Case{0, false, 1, Chain::Step{1, false}}, Case{1, true, 1, Chain::Step{1, true}},
                          Case{1, false, 2, Chain::Step{2, false}}, Case{15, true, 15, Chain::Step{15, true}},
                          Case{15, false, 15, std::nullopt}}) {
    const Chain chain(infoOf(one.won, one.chestWaits), 1);
    for (int fight = 1; fight <= fights; ++fight)
      EXPECT_EQ(chain.isOpen(fight), fight <= one.lastOpen) << one.won << " " << fight;
    EXPECT_EQ(chain.next(), one.next) << one.won;
  }
}

TEST(CrusadeChain, ShowsTheMapAsFarAsTheNextGate) {
  struct Case {
    int current, lastPreview;
    double limit, position;
  };
  // The preview reaches to the next multiple of three: from fight 4 to 6, from 10 to 12. The start
  // position never lies beyond the limit, so at fight 12 both are -1220.
  for (const Case& one :
       {Case{1, 3, -100, 0}, Case{3, 3, -100, 0}, Case{4, 6, -100, 0}, Case{5, 6, -100, -50},
        Case{6, 6, -720, -550}, Case{9, 9, -1220, -700}, Case{10, 12, -1220, -1150},
        Case{11, 12, -1220, -1200}, Case{12, 12, -1220, -1220}, Case{13, 15, -1220, -1220}}) {
    const Chain chain(infoOf(one.current - 1), 1);
    for (int fight = one.current; fight <= fights; ++fight)
      EXPECT_EQ(chain.showsPreview(fight), fight <= one.lastPreview) << one.current << " " << fight;
    EXPECT_EQ(chain.maxRight(), one.limit) << one.current;
    EXPECT_EQ(chain.startPosition(), one.position) << one.current;
  }
}

class CrusadeWords : public RoomForWords {
 protected:
  // Wraps the given part in a crusade reply and lets the screen settle, so the window is finished
  // when it is checked.
  static void receivePart(const std::function<void(Message& reply)>& fill) {
    receive([&](Message& message) {
      Message reply = message["_tbc_reply"].makeRecord();
      fill(reply);
    });
    settle();
  }
  static void openCrusade(int won, bool chestWaits = false) {
    pushScene(std::make_shared<Crusade>(infoOf(won, chestWaits)));
    settle();
  }
};

TEST_F(CrusadeWords, AroundTheMap) {
  check([] { openCrusade(0); });
}
TEST_F(CrusadeWords, InTheRules) {
  check([] {
    openCrusade(0);
    tapScreen(118, 26);
  });
}
TEST_F(CrusadeWords, OnAClosedChest) {
  check([] {
    openCrusade(0);
    // The touch begins but does not end, so the chest is still held when the screen is checked.
    engine::director().touch({engine::TouchPhase::Began, {178, 130}});
  });
}
TEST_F(CrusadeWords, AboutTheEnemies) {
  check([] {
    openCrusade(0);
    tapScreen(100, 140);
    receivePart([](Message& reply) {
      Message summary = reply["_query_oppo"]["_summary"].makeRecord();
      summary["_name"] = "Wolfgang Amadeus Maximilian";
      summary["_guild_name"] = "Die Ritter der Schwafelrunde";
      summary["_level"] = 90;
      summary["_avatar"] = 1;
    });
  });
}
TEST_F(CrusadeWords, OverTheChest) {
  check([] {
    openCrusade(1, true);
    tapScreen(178, 130);
    receivePart([](Message& reply) {
      Message drawn = reply["_draw_reward"].makeRecord();
      drawn["_result"] = "success";
      for (const char* type : {"gold", "crusadepoint", "item"}) {
        Message reward = drawn["_rewards"].add();
        reward["_type"] = type;
        // For an item the first parameter is its id and the second the amount. For the other
        // rewards the first is the amount.
        reward["_param1"] = std::string_view(type) == "item" ? 126 : 123456;
        reward["_param2"] = 10;
      }
    });
  });
}

}  // namespace
}  // namespace qv::ui::crusade
