/*
 * Puts a question before the player and, only when the right button is pressed, sends the server
 * the request to withdraw that hero, with the hero noted beside it as WithdrawHero.
 */
#include "screens/choosers/recallhero.h"

#include "core/localstring.h"
#include "core/text.h"
#include "net/request.h"
#include "net/requestdata.h"
#include "tables/units.h"
#include "ui/dialog.h"

namespace qv::ui {

void askToRecall(int hero) {
  ConfirmInfo question;
  question.text =
      T(LSTR("BATTLEPREPARE.THE_HEROES_ARE_MINING_THE_TREASURE_DO_YOU_WANT_TO_RECALL_NOW_"), unitName(hero));
  question.rightHandler = [hero] {
    sendPart("excavate", "_withdraw_excavate_hero", Value::record({{"_hero_id", hero}}),
             {.data = WithdrawHero{hero}});
  };
  showConfirmDialog(question);
}

}  // namespace qv::ui
