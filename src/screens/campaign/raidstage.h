#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "net/request.h"
#include "player/guilds.h"
#include "player/raids.h"
#include "screens/campaign/stageinfo.h"
#include "ui/basescene.h"

// What the details of a stage show and ask when it belongs to a raid of the guild.
namespace qv::ui {

// How a raid stage stands, as the server has told.
struct RaidStage {
  int stage = 0;
  int step = 3;                              // its wave
  std::vector<int> hp = {0, 0, 0, 0, 0};     // of the monsters by their slots, in ten-thousandths
  std::optional<guilds::Member> challenger;  // whose turn it is now
  std::string state;                         // "battle" when he fights; before that he picks his team
};
// From an `instance_detail`.
RaidStage readRaidStage(const Message& detail);
void askRaidStage(int stage, Owner owner, std::function<void(const RaidStage&)> answered);

// Calls while the screen is in sight: the server also tells of the guild's raids unasked.
void whenToldOfRaids(BaseScene& scene, std::function<void()> then);

// Why the player cannot go now; empty when he can. The clock is that of the server, in hours.
std::string raidRefusal(const Player& player, const raids::OpenRaid* raid, const RaidStage& now, bool ended,
                        int hour);

// Who fights there now, the wave, and the way to the ranking. It asks the server every few seconds.
class RaidStagePanel {
 public:
  // `changed` runs when the wave or its monsters have changed.
  RaidStagePanel(BaseScene& scene, const NodePtr& parent, const StageInformation& info, RaidStage now,
                 std::function<void()> changed);

  const RaidStage& now() const { return guildInstanceData; }
  // Asks for the turn, and goes on to the choice of a team.
  void clickGo();

 private:
  void update(double dt);
  void refreshGuildInstanceUI(const RaidStage& told);
  void addChallengerIcon();
  void end();

  BaseScene& scene;
  const StageInformation info;
  RaidStage guildInstanceData;
  const std::function<void()> changed;
  bool alreadyEnd = false;  // somebody has won the stage while it was open here
  double sinceAsked = 0;
  double hintTime = 0;
  NodePtr root;
  NodeTable ui;
  Lifetime lifetime;
};

}  // namespace qv::ui
