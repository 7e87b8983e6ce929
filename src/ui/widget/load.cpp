/*
 * Fills the hooks through which lower layers reach item icons, the player's growth and
 * notifications, and the link dialog; until it has run, `RichText` drops its item segments.
 */
#include "ui/widget/load.h"

#include "core/localstring.h"
#include "core/text.h"
#include "net/networkhooks.h"
#include "player/dailycounts.h"
#include "player/localnotify.h"
#include "player/player.h"
#include "ui/basescene.h"
#include "ui/handydialog.h"
#include "ui/widget/itemicon.h"
#include "ui/widget/richtext.h"

namespace qv::ui::widget {

void load() {
  RichText::itemIcon() = [](int id, int amount) -> NodePtr {
    return readequip::createIconWithAmount(id, 0, amount);
  };
  // Both hooks check `initialized`, as they can be called while no player is there to work on.
  playerServices().everySecond = [] {
    if (player.initialized) growWithTime(player);
  };
  playerServices().beforeExit = [] {
    if (player.initialized) localnotify::refresh(player);
  };
  networkHooks().showSuperLink = popSuperLinkAlertDialog;

  // One store replaces a text that its rules do not allow.
  textReplacements()[LSTR("EQUIP.AS_STRONG_AS_NOKIA")] = LSTR("TEXTTRANSFORM.ITS_SECURE");
}

}  // namespace qv::ui::widget
