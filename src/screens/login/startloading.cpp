#include "screens/login/startloading.h"

#include <chrono>

#include "core/datatable.h"
#include "engine/shader.h"

namespace qv::ui {

namespace {

constexpr const char* shaders[] = {"GrayScalingShader", "FrozenShader",    "StoneShader", "PoisonShader",
                                   "BanishShader",      "InvisibleShader", "Blur",        "IceShader",
                                   "MirrorShader"};

// Some have no rows yet.
constexpr const char* tables[] = {"ActStageGroup",
                                  "affixcount",
                                  "AnimDuration",
                                  "AnimAtkFrame",
                                  "Battle",
                                  "Buff",
                                  "Chapter",
                                  "enhancement",
                                  "equip",
                                  "equipcraft",
                                  "fragment",
                                  "hero_equip",
                                  "HeroStars",
                                  "GradientPrice",
                                  "Levels",
                                  "MerchantTalk",
                                  "PlayerLevel",
                                  "Privilege",
                                  "PVPEmeny",
                                  "PVPRankReward",
                                  "Recharge",
                                  "Shop",
                                  "Skill",
                                  "SkillGroup",
                                  "SkillLevels",
                                  "Stage",
                                  "story",
                                  "Task",
                                  "TavernType",
                                  "TextureConfig",
                                  "Todolist",
                                  "TodoTriggers",
                                  "Triggers",
                                  "Unit",
                                  "UnitRank",
                                  "VIP",
                                  "GuildAvatar",
                                  "GuildWorship",
                                  "GuildHirePrice",
                                  "activity/ActivityConfig",
                                  "activity/ContinueChargeConfig"};

}  // namespace

StartLoading::StartLoading() {
  for (const char* name : shaders) pieces.push_back([name] { engine::KorvaxLoadShader(name); });
  for (const char* name : tables) pieces.push_back([name] { getDataTable(name); });
}

void StartLoading::advance(double seconds) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
  do {
    if (done()) return;
    pieces[next]();
    ++next;
  } while (std::chrono::steady_clock::now() < end);
}

}  // namespace qv::ui
