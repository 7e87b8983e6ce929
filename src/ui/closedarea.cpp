/*
 * Turns the unlock condition of an area into a toast, adding what brings experience when the
 * team's level is the thing missing.
 */
#include "ui/closedarea.h"

#include "core/localstring.h"
#include "core/text.h"
#include "player/player.h"
#include "player/playerlimit.h"
#include "ui/toast.h"

namespace qv {

void tellLevelTooLow(const std::string& reason) {
  constexpr double readingTime = 3;
  showToast(reason + "\n" + T(LSTR("PLAYERLIMIT.WHAT_BRINGS_EXPERIENCE")), {.constant = readingTime});
}

bool tellWhyClosed(std::string_view area) {
  const auto prompt = playerlimit::getAreaUnlockPrompt(player, area);
  // No prompt means the area is open, so a caller may go on when it gets false.
  if (!prompt) return false;
  const bool waitsForLevel =
      playerlimit::unlockRequire(player, area).type == playerlimit::Requirement::playerlevel;
  waitsForLevel ? tellLevelTooLow(prompt->text) : showToast(prompt->text);
  return true;
}

}  // namespace qv
