/*
 * Measures the screens around a fight one after another: map, stage details, trials, mines,
 * preparation, victory and defeat. Each goes to measureScreen as a call that builds the screen.
 * They share qv::player, which setUpAdvancedPlayer has to fill first and to which later steps add
 * a raid and mines.
 */
#include <memory>

#include "player/excavation.h"
#include "player/player.h"
#include "screens.h"
#include "screens/campaign/stagedetail.h"
#include "screens/campaign/stagefight.h"
#include "screens/campaign/stageselect.h"
#include "screens/mines/map.h"
#include "screens/prepare/battleprepare.h"
#include "screens/result/stagedone.h"
#include "screens/result/stagefailed.h"
#include "screens/trials/exercise.h"

namespace bench {

namespace {

template <typename Screen, typename Info>
void measure(const std::string& name, const Info& info) {
  measureScreen(name, 300, [&] { return std::make_shared<Screen>(info); });
}

// Serves as the maker for measureScreen, so every call fills in the mines again before it builds
// the map. The reply has nine treasures, numbered 1 to 9 and with three teams each; the map opens
// at number 6, which must be among them.
std::shared_ptr<qv::ui::ExcavateMap> enterMines() {
  qv::Message reply = qv::downmsg("query_excavate_data_reply");
  for (int kind = 1; kind <= 9; ++kind) {
    qv::Message treasure = reply["_excavate"].add();
    treasure["_id"] = kind;
    treasure["_type_id"] = kind;
    treasure["_owner"] = "mine";
    for (int team : {1, 2, 3}) treasure["_team"].add()["_team_id"] = team;
  }
  qv::excavation::initData(qv::player, reply);
  return std::make_shared<qv::ui::ExcavateMap>(qv::ui::ExcavateMapInfo{.initId = 6});
}

}  // namespace

// The way into a fight and out of it, for a player with every hero and a half-won campaign.
void campaign() {
  setUpAdvancedPlayer();
  measure<qv::ui::StageSelect>("campaign.map", qv::ui::StageSelectInfo{});
  measure<qv::ui::StageDetail>("campaign.detail", qv::ui::StageDetailInfo{.stage = 120});
  // Set before the raid map is built, with the same stage, 40003, that the raid's details show
  // below.
  qv::raids::own(qv::player).open = {{.id = 1, .stageId = 40003, .progress = 2400, .leftTime = 1}};
  measure<qv::ui::StageSelect>("campaign.raidmap",
                               qv::ui::StageSelectInfo{.mode = qv::ui::MapMode::guild, .raidChapter = 7});
  const qv::ui::RaidStage stage{.stage = 40003, .hp = {10000, 5000, 0, 100, 0}, .state = ""};
  measure<qv::ui::StageDetail>("campaign.raiddetail",
                               qv::ui::StageDetailInfo{.stage = 40003, .guildInstanceData = stage});
  measure<qv::ui::Exercise>("campaign.trials", "equip");
  measureScreen("campaign.mines", 300, enterMines);
  // Does not go through measure, which passes its info as const: the unique_ptr could not be moved
  // out of it, so each call makes a fight of its own.
  measureScreen("campaign.prepare", 300, [] {
    return std::make_shared<qv::ui::BattlePrepare>(std::make_unique<qv::ui::StageFight>(120));
  });

  qv::ui::BattleOutcome result{.stage_id = 120, .victory = true, .heroes = {1, 2, 3, 4, 12}, .stars = 3};
  for (int item = 101; item < 109; ++item) result.loots.push_back({"equip", item});
  measure<qv::ui::StageDone>("campaign.victory", qv::ui::stageaccount::account(qv::player, result, {}));
  // The same outcome serves for the defeat, with its heroes and its eight pieces of loot, 101 to
  // 108, unchanged.
  result.victory = false;
  measure<qv::ui::StageFailed>("campaign.defeat", qv::ui::stageaccount::account(qv::player, result, {}));
}

}  // namespace bench
