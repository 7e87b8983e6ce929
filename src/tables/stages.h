#pragma once

#include <array>
#include <memory>
#include <string>

// Stages and guild raids as the player gets to know them: what they cost, ask for and give. Who fights there
// stands in `StageInfo` and `WaveInfo`.
//
// Where there is none of that number, its record is empty and has the id 0. Records stay as they are for
// whoever holds them, even when the tables are read again.
namespace qv {

struct StageProfile {
  int id = 0;
  std::string name, description;  // text keys
  int chapter = 0;
  int group = 0;  // of a trial; of an elite or raid stage, its twin in the campaign
  bool keyStage = false;
  int waves = 0;
  int monsterLevel = 1;
  int unlockLevel = 0;     // of the team
  int vitalityCost = 0;    // taken at the start
  int vitalityReturn = 0;  // so much of it is taken for a victory alone
  int dailyLimit = 0;      // 0: none
  int exp = 0, money = 0;
  int heroExp = 0;               // shared by the team
  std::array<int, 7> rewards{};  // items and heroes that are shown; 0 for none
};
std::shared_ptr<const StageProfile> stageProfile(int id);

struct RaidProfile {
  int id = 0;
  std::string name;  // text key
  std::string icon;
  int chapter = 0;
  int firstStage = 0, stages = 0;
  int cost = 0;                        // vitality of the guild
  int fastReward = 0;                  // guild coins, when the guild is the fastest
  std::array<int, 10> specialLoots{};  // items; 0 for none
};
std::shared_ptr<const RaidProfile> raidProfile(int id);

}  // namespace qv
