#include "ui/widget/load.h"

#include "core/localstring.h"
#include "core/text.h"
#include "net/dailycounts.h"
#include "net/localnotify.h"
#include "net/networkhooks.h"
#include "net/player.h"
#include "ui/basescene.h"
#include "ui/gallery.h"
#include "ui/handydialog.h"
#include "ui/widget/gallerypages.h"
#include "ui/widget/itemicon.h"
#include "ui/widget/richtext.h"

namespace qv::ui::widget {

void load() {
  RichText::itemIcon() = [](int id, int amount) -> NodePtr {
    return readequip::createIconWithAmount(id, 0, amount);
  };
  playerServices().everySecond = [] {
    if (!player.initialized) return;
    player.refreshVitality();
    getSkillLvupChance(player);
  };
  playerServices().beforeExit = localnotify::refresh;
  networkHooks().showSuperLink = popSuperLinkAlertDialog;

  // One store replaces a text that its rules do not allow.
  textReplacements()[LSTR("EQUIP.AS_STRONG_AS_NOKIA")] = LSTR("TEXTTRANSFORM.ITS_SECURE");

  Gallery::addPage("Hero icons", heroIconsPage);
  Gallery::addPage("Item icons", itemIconsPage);
  Gallery::addPage("Cards", cardsPage);
  Gallery::addPage("Choosers and dialogs", choosersPage);
  Gallery::addPage("New hero", newHeroPage);
  Gallery::addPage("Rank up", rankUpPage);
  Gallery::addPage("New star", newStarPage);
  Gallery::addPage("Level up", levelUpPage);
  Gallery::addPage("Rewards", rewardsPage);
  Gallery::addPage("Hero card", heroCardPage);
  Gallery::addPage("VIP level", vipPage);
}

}  // namespace qv::ui::widget
