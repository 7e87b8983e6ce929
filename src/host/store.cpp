/*
 * Passes purchases to the shop that `setStore` put in place, one for the whole program. The longer
 * `KorvaxBuyDiamond` and the price request reach its callbacks, each only if it is set; the
 * remaining phone calls are merely recorded. The end of a payment comes back separately, through
 * `reportPayment`.
 */
#include "host/store.h"

#include <utility>

#include "host/hostevents.h"
#include "host/log.h"
#include "host/record.h"

namespace host {

namespace {
Store shop;
}

void setStore(Store store) {
  shop = std::move(store);
}

// The event carries the same 1.0 however the payment ended, so it tells nobody whether the
// purchase succeeded.
void reportPayment() {
  postEvent("91PayResult", 1.0);
}

void KorvaxBuyDiamond(int, int, const std::string& title, const std::string& productId,
                      const std::string& userId, const std::string& price, int serverId) {
  recordCall("KorvaxBuyDiamond", {title, productId, userId, price, std::to_string(serverId)});
  if (shop.pay) return shop.pay({title, productId, userId, price, serverId});
  KorvaxLog("there is no shop to buy " + productId + " from");
}

void KorvaxBuyDiamond(int, const std::string& title, const std::string& price, const std::string& serial,
                      const std::string& charge) {
  recordCall("KorvaxBuyDiamond", {title, price, serial, charge});
}

void KorvaxAndroidPurchase(const std::string& json) {
  recordCall("KorvaxAndroidPurchase", {json});
}

void KorvaxGetShopPriceInfo(const std::string& productIds) {
  recordCall("KorvaxGetShopPriceInfo", {productIds});
  if (shop.signedIn) shop.signedIn();
}

void QVMicroSoftIapSwitch(int open) {
  recordCall("QVMicroSoftIapSwitch", {std::to_string(open)});
}

}  // namespace host
