/*
 * Asks the player to confirm a purchase before it goes to the store. The window shows the title,
 * the price and the gems and points that amountsOf gives for the product; the OK button closes it
 * and then calls the host's store, while the cancel button only closes it.
 */
#include "screens/recharge/buyconfirm.h"

#include <cstdlib>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "host/store.h"
#include "net/request.h"
#include "player/session.h"
#include "ui/layout/readnode.h"
#include "ui/popwindow.h"

namespace qv::ui::recharge {

namespace {

class BuyConfirm : public PopWindow {
 public:
  explicit BuyConfirm(const Product& product) : PopWindow("buyconfirm"), product(product) {
    isSkipShowAnim = isSkipDestroyAnim = true;
    editorui(nodeList("recharge", "buydialog"), ui, container);
    showAmounts();
    leaveBy("cancel_button");
    // The callback takes its own copy of the product, because it belongs to the closing of the
    // window and must not lean on a member of it. For the same reason `buy` is static.
    onTap("ok_button", [this] { destroy([product = this->product] { buy(product); }); }, {.isFinal = true});
  }

 private:
  void showAmounts() {
    setString(ui.get<Label>("pack"), product.title);
    setString(ui.get<Label>("price"), T(LSTR("RECHARGE.$_F"), product.cost));
    const Amounts amounts = amountsOf(product.id);
    const std::pair<const char*, int> labels[] = {{"basicgem", amounts.basic},
                                                  {"bonusgem", amounts.bonus},
                                                  {"totalgem", amounts.total},
                                                  {"vippoint", amounts.vippoint}};
    for (const auto& [name, amount] : labels) setString(ui.get<Label>(name), formatNumWithComma(amount));
    // A card shows the same four amounts, but its bonus goes under another title.
    if (product.isCard()) setString(ui.get<Label>("titlebonus"), T(LSTR("BUYCONFIRM.MONTHLYCARDTITLE")));
  }

  static void buy(const Product& product) {
    host::KorvaxBuyDiamond(1, 1, product.title, std::to_string(product.id), std::to_string(getUserid()),
                           textOf(product.cost), std::atoi(qv::session().server.c_str()));
  }

  const Product product;
};

}  // namespace

void openBuyConfirm(const Product& product) {
  openWindow<BuyConfirm>(product);
}

}  // namespace qv::ui::recharge
