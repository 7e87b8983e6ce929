#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "screens/campaign/raidstage.h"
#include "screens/campaign/stageinfo.h"
#include "screens/campaign/sweeppanel.h"
#include "screens/frame/framework.h"

namespace qv::ui {

// How the details of a stage open.
struct StageDetailInfo {
  int stage = 1;
  bool isGetWay = false;    // from the sources of an item
  bool isExercise = false;  // a trial
  std::string actType = "";
  std::optional<RaidStage> guildInstanceData = std::nullopt;  // of a stage of the guild's raids
};

// One stage before it is fought: its story, what it costs, who waits there and what it may bring. From here
// the player goes on to prepare a team, or sweeps a stage that he has mastered.
class StageDetail : public Framework {
 public:
  explicit StageDetail(const StageDetailInfo& detail);

 private:
  void addBackdrop();
  void addPanel();
  void addCostLine();
  void addStars();
  void addEnemies();
  void addRewards();
  // Tells more while a finger rests on the icon.
  void addCard(const std::string& key, const NodePtr& icon, const char* reported,
               std::function<NodePtr()> makeCard);
  void removeCard();

  void checkEnabled();
  bool canGo() const;
  void refreshShade();
  void clickGo();
  void doClickGo();

  // The daily limits of elite stages.
  void doCheckResetEliteLimit();
  void doPayReset();
  std::optional<int> resetPrice() const;
  void sendReset(bool isPay, int cost);

  const StageDetailInfo detail;
  StageInformation info;
  GoState go;
  NodePtr content;
  NodePtr card;
  NodePtr enemies;
  std::unique_ptr<SweepPanel> sweeps;
  std::unique_ptr<RaidStagePanel> raid;
  bool isPushing = false;
};

}  // namespace qv::ui
