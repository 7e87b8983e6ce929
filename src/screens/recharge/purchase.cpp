/*
 * Carries a purchase from the tap to the new balance. clickProduct notes the product, listens for
 * "chargeRsp" and opens the confirmation; onChargeRsp then finds the charged product in
 * shownItems, informs the store where it needs that and sends "continue_pay". When "91PayResult"
 * arrives, queryBalance asks the server for the new figures. The steps are tied together only by
 * events and by the Shopping record kept with the player.
 */
#include "screens/recharge/purchase.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

#include "core/localstring.h"
#include "core/text.h"
#include "event/event.h"
#include "host/device.h"
#include "host/store.h"
#include "net/connection.h"
#include "net/request.h"
#include "player/session.h"
#include "screens/recharge/buyconfirm.h"
#include "ui/toast.h"

namespace qv::ui::recharge {

namespace {

// Stores that want to hear of the charge, too.
constexpr int storeWithSerial = 3;
constexpr int storeWithJson = 117;

// Held by the player object and not by the window, so the event handlers reach it without knowing
// the screen. pending is the product of the last tap that offerOf let through.
struct Shopping {
  std::vector<Product> shown;
  std::optional<Product> pending;
};
std::optional<Product>& pendingProduct() {
  return player.remembered<Shopping>().pending;
}

void tellStoreInJson(const Product& product, const std::string& serial) {
  host::KorvaxAndroidPurchase(getJson(Value::record({{"id", static_cast<double>(getUserid())},
                                                     {"userid", getDeviceId()},
                                                     {"extraData", serial},
                                                     {"item", product.id},
                                                     {"serverid", session().server},
                                                     {"gameName", T(LSTR("RECHARGE.ZINDLE_KORVAX"))},
                                                     {"currentCost", product.cost},
                                                     {"itemName", product.title},
                                                     {"cost", product.cost}})));
}

void onChargeRsp(const Message& charge) {
  const auto& items = shownItems();
  const auto product = std::find_if(items.begin(), items.end(), [&](const Product& item) {
    // The charge carries only an id; title and cost come from the list shown last. For an id
    // outside that list the function ends without telling the store or sending "continue_pay".
    return item.id == charge["_charge_id"].integer();
  });
  if (product == items.end()) return;
  const int store = host::device().KorvaxSDKType;
  const std::string serial = charge["_serial_id"].text();
  // This store is told before "continue_pay" goes out, the one with JSON after it. Other stores
  // get no call from here, but the message is sent for them as well.
  if (store == storeWithSerial) {
    host::KorvaxBuyDiamond(
        1, product->title, textOf(product->cost), serial,
        gameServer().ip + ":" + std::to_string(product->id) + ":" + std::to_string(getUserid()));
  }
  Message message = upmsg("continue_pay");
  message["_continue_pay"] = 1;
  send(std::move(message), "continue_pay");
  if (store == storeWithJson) tellStoreInJson(*product, serial);
}

// Takes no result from the event, so the balance is asked for whatever the store reported.
void queryBalance() {
  Message message = upmsg("query_data");
  for (const char* type : {"rmb", "recharge", "monthcard"}) message["_type"].add(type);
  // The state of a card is asked for by its id, which only the pending product supplies. For a
  // pack, or before any tap, the field is left out.
  if (pendingProduct() && pendingProduct()->isCard()) message["_month_card_id"].add(pendingProduct()->id);
  send(std::move(message), "query_data");
}

}  // namespace

std::vector<Product>& shownItems() {
  return player.remembered<Shopping>().shown;
}

// Only an open offer goes further. A card that still runs is explained with a toast, while a
// product that is gone ends the tap silently.
void clickProduct(const Product& product) {
  const Offer offer = offerOf(player, product);
  if (offer == Offer::cardRunsOn) {
    showToast(
        T(LSTR("RECHARGE.MONTH_CARD_CAN_BE_RENEWED_ONCE_THE_REMAINING_EFFECTIVE_TIME_IS_LESS_THEN_3_"
               "DAYS")));
  }
  if (offer != Offer::open) return;
  pendingProduct() = product;
  // The former listener is closed first, so that repeated taps do not pile up handlers that would
  // each answer the same charge. The new one has to be in place before the confirmation opens.
  CloseEvent("chargeRsp");
  ListenEvent("chargeRsp", [](const EventArguments& arguments) {
    if (const Message* charge = arguments.object.as<Message>()) onChargeRsp(*charge);
  });
  openBuyConfirm(product);
}

// Unlike clickProduct this closes no earlier listener; loadRecharge makes the call when it sets up
// the screen.
void listenToStore() {
  ListenEvent("91PayResult", queryBalance);
}

}  // namespace qv::ui::recharge
