#include "screens/choosers/recallhero.h"

#include "core/localstring.h"
#include "core/text.h"
#include "net/requestdata.h"
#include "ui/dialog.h"

namespace qv::ui {

void askToRecall(int hero, const Owner& owner, std::function<void()> recalled) {
  ConfirmInfo question;
  question.text = T(LSTR("BATTLEPREPARE.THE_HEROES_ARE_MINING_THE_TREASURE_DO_YOU_WANT_TO_RECALL_NOW_"));
  question.rightHandler = [hero, owner, recalled = std::move(recalled)] {
    if (!owner.alive()) return;
    sendPart("excavate", "_withdraw_excavate_hero", Value::record({{"_hero_id", hero}}),
             {.owner = owner, .data = WithdrawHero{hero}, .handler = [recalled](const Reply& reply) {
                if (reply.success) recalled();
              }});
  };
  showConfirmDialog(question);
}

}  // namespace qv::ui
