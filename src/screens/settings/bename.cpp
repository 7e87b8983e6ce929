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
#include "ui/dialog.h"
#include "ui/handydialog.h"
#include "ui/layout/readnode.h"
#include "ui/toast.h"

namespace qv::ui {

namespace {

constexpr int longestInput = 20;

const char* refusalText(const std::string& result) {
  if (result == "exists") return "BENAME.NAME_HAS_BEEN_OCCUPIED";
  if (result == "dirty_word") return "BENAME.THIS_NAME_IS_NOT_AVAILABLE_PLEASE_REENTER";
  return "BENAME.DATA_ERROR";
}

}  // namespace

BeName::BeName(const Naming& naming) : PopWindow("bename"), naming(naming) {
  editorui(nodeList("settings", "bename"), ui, container);
  generalRandom().initSeed();
  createBox();
  onTap("roll", [this] { rollName(); });
  onTap("ok", [this] { doSetName(); });
  leaveBy("cancel", [this] { doClickCancel(); });
  leaveBeside(ui["bg"], [this] { doClickCancel(); });
}

void BeName::createBox() {
  edit = addInputBox(*this, "name_bg", longestInput);
  const std::string nickname = host::preferences().text("OC_GAME_CENTER_NICK_NAME_KEY");
  if (!nickname.empty()) {
    setName(nickname);
  } else if (!naming.ispvp) {
    rollName();
  }
  if (!naming.ispvp) return;
  constexpr double untilKeyboard = 0.8;
  container->run(engine::sequence(
      {engine::delay(untilKeyboard), engine::call(lifetime.guard([this] { edit->openKeyBoard(); }))}));
}

void BeName::rollName() {
  setName(suggestName());
}

void BeName::doSetName() {
  if (auto fault = nameFault(getName())) return showToast(T(LSTR(*fault)));
  if (!naming.pays) return sendName();
  ConfirmInfo question;
  question.text =
      T(LSTR("BENAME.COST_100_DIAMONDS_TO_CHANGE_THE_NAME\\194\\160\\N_CONTINUE"), getSetNameCost());
  question.rightHandler = lifetime.guard([this] { sendName(); });
  showConfirmDialog(question);
}

void BeName::sendName() {
  const int cost = naming.pays ? getSetNameCost() : 0;
  if (player.rmb() < cost) return showHandyDialog(HandyDialog::toRecharge);
  auto message = upmsg("set_name");
  message["_name"] = getName();
  message["_type"] = naming.pays ? 1 : 0;
  send(std::move(message), "set_name",
       {.owner = lifetime, .data = SetName{getName(), cost}, .handler = [this](const Reply& reply) {
          if (reply.success) return close(false);
          showToast(T(LSTR(refusalText(reply.result()))));
        }});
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
