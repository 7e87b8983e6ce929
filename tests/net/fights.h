#pragma once

#include <algorithm>

#include "battle/engine.h"
#include "game.h"
#include "net/battleexit.h"
#include "player/battlerecords.h"

// Fights, from the request that begins one to what it brings. The client here fights without a screen, and
// never taps.
namespace qv {

using battle::BattleMode;

class FightsTest : public GameTest {
 protected:
  // Heroes who beat whomever they meet.
  void raise(std::initializer_list<int> tids) {
    for (int tid : tids) {
      if (!theirs().getHero(tid)) theirs().addHero(tid);
      Message hero = theirs().getHero(tid)->data;
      hero["_level"] = 500;
      hero["_stars"] = 5;
    }
  }

  // A fight of these heroes, as the server knows them.
  battle::BattleSetup setupOf(BattleMode mode, int stage, std::int64_t seed,
                              std::initializer_list<int> tids) {
    battle::BattleSetup setup;
    setup.mode = mode;
    setup.stage_id = stage;
    setup.seed = seed;
    for (int tid : tids) setup.heroes.push_back(battleHero(*theirs().getHero(tid)));
    return setup;
  }

  battle::BattleExit fight(battle::BattleSetup setup) {
    if (setup.mode != BattleMode::Arena) setup.operations.emplace();
    battle::BattleEngine engine;
    engine.enter(setup);
    engine.run();
    return engine.exitReport(engine.result());
  }

  Message report(const battle::BattleExit& exit) { return ask(battleExitMessage(exit)); }

  // Shows the last fight to the world, and gives it as others get it.
  Message shown(const battle::BattleExit& exit) {
    const auto chat = [](const char* field, const Value& value) {
      return Value::record({{"_channel", "world_channel"}, {field, value}});
    };
    const Value link = Value::record({{"_type", "binary_replay"}, {"_record_id", exit.stage_id}});
    const Message said = ask("chat", "_say", chat("_accessory", link));
    if (!errors.empty()) return downmsg("battle_record");
    const std::vector<Message> lines = said["_contents"].records();
    const Message line = ask("chat", "_fetch", chat("_chat_id", lines.back()["_chat_id"].integer()));
    return line["_accessory"]["_replay"].record();
  }
  // Whoever watches it sees how it was.
  void expectShown(const battle::BattleExit& exit, ReplayKind kind) {
    battle::BattleEngine engine;
    engine.enter(replaySetup(shown(exit), kind));
    engine.run();
    EXPECT_EQ(engine.result(), exit.result);
    const battle::BattleExit seen = engine.exitReport(engine.result());
    const auto expectSame = [](const std::vector<battle::EndState>& a,
                               const std::vector<battle::EndState>& b) {
      EXPECT_TRUE(std::is_permutation(a.begin(), a.end(), b.begin(), b.end()));
    };
    expectSame(seen.self_heroes, exit.self_heroes);
    expectSame(seen.oppo_heroes, exit.oppo_heroes);
  }
};

}  // namespace qv
