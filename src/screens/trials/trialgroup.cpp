/*
 * Reads a group of trials from the table "ActStageGroup" and sets its limits against what is kept
 * for the player, which gives the entries left and the wait. Nothing is stored here, so the group
 * needs its row at each call.
 */
#include "screens/trials/trialgroup.h"

#include <algorithm>

#include "core/datatable.h"
#include "player/stages.h"
#include "tables/stages.h"
#include "ui/widget/itemicon.h"

namespace qv::ui {

ExerciseInfo getExerciseInfo(int group) {
  const auto table = getDataTable("ActStageGroup");
  const DataRow& row = *table->row(group);
  return {.des = row.text("Display Time Schedule"),
          .advise = row.text("Display Special Limit"),
          .reward = {row.integer("UI reward1"), row.integer("UI reward2"), row.integer("UI reward3")}};
}

void addRewards(int group, const NodePtr& node, Point first, double length) {
  constexpr double gap = 6;
  for (int item : getExerciseInfo(group).reward) {
    auto icon = readequip::createIcon(item, length);
    icon->setPosition(first);
    node->addChild(icon, 1);
    // With a length of 40 the icons stand 0, 46 and 92 to the right of the first place.
    first.x += length + gap;
  }
}

readhero::HeroLimit getHeroLimit(int group) {
  return {lookupDataTable("ActStageGroup", "Limit Type", group).text(),
          lookupDataTable("ActStageGroup", "Limit Detail", group)};
}

std::vector<Difficulty> getDifficulties(int group) {
  std::vector<int> ids = getDataTable("ActStageGroup")->row(group)->integers("Stages");
  // The order of the ids stands for that of the difficulties.
  std::sort(ids.begin(), ids.end());
  std::vector<Difficulty> difficulties;
  for (int stage : ids) {
    const auto profile = stageProfile(stage);
    difficulties.push_back({stage, profile->vitalityCost, profile->unlockLevel, profile->money});
  }
  return difficulties;
}

int getLeftTimes(const Player& player, int group) {
  // A limit of 3 with 4 entries counted gives 0, not -1.
  return std::max(
      0, lookupDataTable("ActStageGroup", "DailyLimit", group).integer() - getActTimes(player, group));
}

std::int64_t getcd(const Player& player, int group) {
  // A CD of 600 with 200 seconds gone leaves 400; with 700 gone the result is -100.
  return lookupDataTable("ActStageGroup", "CD", group).integer() - (player.now() - getActcd(player, group));
}

}  // namespace qv::ui
