/*
 * Adds the button that shares a fight, together with its handler, to a result screen. It places
 * itself by the "battleStatist" node, so the screen's own layout must be loaded first. Without an
 * enemy's name nothing is added.
 */
#include "screens/result/sharebutton.h"

#include "core/localstring.h"
#include "core/text.h"
#include "screens/chat/sharereplay.h"
#include "ui/layout/readnode.h"
#include "ui/toast.h"

namespace qv::ui {

void addShareButton(BaseScene& screen, const stageaccount::Account& account) {
  if (account.enemyName.empty()) return;
  constexpr double step = 54;
  editorui(nodeList("stagedone", "share"), screen.ui, screen.mainLayer);
  screen.ui["share"]->setPosition(screen.ui["battleStatist"]->position() - Point{0, step});
  screen.onTap("share_button",
               [stage = account.stage_id, enemy = account.enemyName] {
                 chat::openShareReplay({chat::SharedBattle::Kind::carried, stage}, enemy,
                                       [] { showToast(T(LSTR("PVP.SHARE_SUCCESSFULLY"))); });
               },
               {.button = screen.ui["share"], .press = screen.ui["share_press"]});
}

}  // namespace qv::ui
