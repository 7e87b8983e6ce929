/*
 * Lets the player type or roll a team name, checks it, asks for the price where there is one, and
 * sends it. The path runs from doSetName through askToPay to sendName, and the window closes when
 * the reply reports success or the player cancels. Both endings meet in close, which runs the
 * handlers of Naming once the window is gone.
 */
#include "screens/settings/bename.h"

#include "core/localstring.h"
#include "core/random.h"
#include "core/text.h"
#include "host/preferences.h"
#include "net/request.h"
#include "net/requestdata.h"
#include "player/account.h"
#include "screens/settings/inputbox.h"
#include "screens/settings/namerules.h"
#include "ui/layout/readnode.h"
#include "ui/payment.h"
#include "ui/toast.h"

namespace qv::ui {

namespace {

// Anything other than the two known refusals gets the general text, so an unknown result still
// tells the player something.
const char* refusalText(const std::string& result) {
  if (result == "exists") return "BENAME.NAME_HAS_BEEN_OCCUPIED";
  if (result == "dirty_word") return "BENAME.THIS_NAME_IS_NOT_AVAILABLE_PLEASE_REENTER";
  return "BENAME.DATA_ERROR";
}

}  // namespace

BeName::BeName(const Naming& naming) : PopWindow("bename"), naming(naming) {
  editorui(nodeList("settings", "bename"), ui, container);
  // Comes before createBox, which may already roll a name.
  generalRandom().initSeed();
  createBox();
  onTap("roll", [this] { rollName(); });
  onTap("ok", [this] { doSetName(); });
  leaveBy("cancel", [this] { doClickCancel(); });
  leaveBeside(ui["bg"], [this] { doClickCancel(); });
}

void BeName::createBox() {
  edit = addInputBox(*this, "name_bg", longestName, "ok");
  const std::string nickname = host::preferences().text("OC_GAME_CENTER_NICK_NAME_KEY");
  // A stored nickname is suggested in either mode; the dice fill the box only without one, and not
  // when the keyboard is to open at once.
  if (!nickname.empty()) {
    setName(nickname);
  } else if (!naming.ispvp) {
    rollName();
  }
  if (!naming.ispvp) return;
  constexpr double untilKeyboard = 0.8;
  // The guard ties the delayed call to the window, which the player may have closed within that
  // time.
  container->run(engine::sequence(
      {engine::delay(untilKeyboard), engine::call(lifetime.guard([this] { edit->openKeyBoard(); }))}));
}

void BeName::rollName() {
  setName(suggestName());
}

void BeName::doSetName() {
  // A faulty name is told here, before any question about the price and before anything is sent.
  if (auto fault = nameFault(getName())) return showToast(T(LSTR(*fault)));
  const auto question = [](int price) {
    constexpr const char* text = "BENAME.COST_100_DIAMONDS_TO_CHANGE_THE_NAME\\194\\160\\N_CONTINUE";
    return price > 0 ? T(LSTR(text), price) : "";
  };
  // The first name costs nothing.
  askToPay({.price = [] { return std::optional(qv::getName(player).empty() ? 0 : getSetNameCost()); },
            .question = question,
            .pay = lifetime.guard([this](int cost) { sendName(cost); })});
}

void BeName::sendName(int cost) {
  auto message = upmsg("set_name");
  message["_name"] = getName();
  // 1 marks a paid change and 0 the free first name; it follows from the cost, so the two cannot
  // disagree.
  message["_type"] = cost > 0 ? 1 : 0;
  send(std::move(message), "set_name",
       {.owner = lifetime,
        .data = SetName{getName(), cost},
        .handler =
            [this](const Reply& reply) {
              // After a refusal the window stays open, with the typed name still in the box for
              // another try.
              if (reply.success) return close(false);
              showToast(T(LSTR(refusalText(reply.result()))));
            },
        .pays = true});
}

void BeName::doClickCancel() {
  close(true);
}

void BeName::close(bool cancelled) {
  edit->setVisible(false);
  destroy([this, cancelled] {
    if (cancelled && naming.destroyHandler) naming.destroyHandler();
    if (naming.callback) naming.callback();
  });
}

std::shared_ptr<BeName> openNaming(const Naming& naming) {
  return openWindow<BeName>(naming);
}

}  // namespace qv::ui
