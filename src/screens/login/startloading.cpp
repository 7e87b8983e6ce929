/*
 * Turns the names of shaders and data tables into one queue of small jobs and works it off in
 * slices of time. The constructor only fills the queue; nothing loads until `advance` is called,
 * once or repeatedly, until `done`. The index of the next job is the whole state, and progress is
 * counted from it.
 */
#include "screens/login/startloading.h"

#include "core/datatable.h"
#include "engine/shader.h"
#include "host/device.h"

namespace qv::ui {

namespace {

constexpr const char* shaders[] = {"GrayScalingShader", "FrozenShader",    "StoneShader", "PoisonShader",
                                   "BanishShader",      "InvisibleShader", "Blur",        "IceShader",
                                   "MirrorShader"};

// Some have no rows yet.
constexpr TableName tables[] = {"ActStageGroup",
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
  // Shaders come before tables in the queue. Each job counts the same for the progress whatever it
  // costs: after the 9 shaders, with 41 tables to come, it stands at 9 / 50 = 0.18.
  for (const char* name : shaders) pieces.push_back([name] { engine::KorvaxLoadShader(name); });
  for (const TableName name : tables) pieces.push_back([name] { getDataTable(name); });
}

void StartLoading::advance(double seconds) {
  // The clock is read again only between jobs, so a slice can run over. With 0.02 seconds and jobs
  // of 0.015, the second still starts at 0.015 and the call ends at about 0.03.
  const double end = host::KorvaxTime().million + seconds;
  do {
    if (done()) return;
    // The index moves on only after the job has returned. One that throws stays next in line, and
    // the jobs behind it wait.
    pieces[next]();
    ++next;
  } while (host::KorvaxTime().million < end);
}

}  // namespace qv::ui
