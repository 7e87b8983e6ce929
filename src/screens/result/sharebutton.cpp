#include "screens/result/sharebutton.h"

#include "screens/chat/sharereplay.h"
#include "ui/layout/readnode.h"

namespace qv::ui {

void addShareButton(BaseScene& screen, const stageaccount::Account& account) {
  if (account.enemyName.empty()) return;
  constexpr double step = 54;
  editorui(nodeList("stagedone", "share"), screen.ui, screen.mainLayer);
  screen.ui["share"]->setPosition(screen.ui["battleStatist"]->position() - Point{0, step});
  screen.btRegisterButtonClick(
      {.key = "share_button"},
      {.button = screen.ui["share"],
       .press = screen.ui["share_press"],
       .clickHandler = [stage = account.stage_id, enemy = account.enemyName] {
         chat::openShareReplay({chat::SharedBattle::Kind::carried, stage}, enemy);
       }});
}

}  // namespace qv::ui
