/*
 * Remembers with the player that a level was gained when one event comes, and on another goes
 * through the areas that are open. Each such area has its step taught and ended in one go. Reading
 * the note also clears it, so a second "playerLevelup" without a new level in between tells
 * nothing.
 */
#include "screens/tutorial/unlocks.h"

#include <utility>

#include "event/event.h"
#include "player/player.h"
#include "player/playerlimit.h"
#include "ui/guide.h"

namespace qv::unlocks {

namespace {

struct Unlock {
  const char* area;
  const char* step;
};
constexpr Unlock announced[] = {{"SkillUpgrade", "unlockSkillUpgrade"},
                                {"Elite", "unlockEliteMode"},
                                {"PVP", "unlockpvp"},
                                {"Midas", "unlockMidas"},
                                {"COT", "unlockcot"},
                                {"Enhance", "unlockEnhance"},
                                {"Exercise", "unlockExercise"},
                                {"Crusade", "unlockCrusade"},
                                {"Guild", "unlockGuild"},
                                {"WorldChannel", "unlockWorldChannel"}};

struct Levelup {
  bool isUntold = false;
};

void announceUnlocks() {
  if (!std::exchange(player.remembered<Levelup>().isUntold, false)) return;
  for (const Unlock& unlock : announced) {
    // Every open area passes here at each new level, not just the newly opened ones; nothing in
    // this function records what was told before.
    if (!playerlimit::checkAreaUnlock(player, unlock.area)) continue;
    teach(unlock.step);
    endTeach(unlock.step);
  }
}

}  // namespace

void load() {
  ListenEvent("happenPlayerLevelup", [] { player.remembered<Levelup>().isUntold = true; });
  ListenEvent("playerLevelup", announceUnlocks);
}

}  // namespace qv::unlocks
