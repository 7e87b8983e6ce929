#include "host/store.h"

#include <utility>

#include "host/hostevents.h"
#include "host/log.h"
#include "host/record.h"

namespace host {

namespace {
std::function<bool(const Purchase&)> takePayment;
}

void setPayment(std::function<bool(const Purchase&)> payment) {
  takePayment = std::move(payment);
}

void KorvaxBuyDiamond(int, int, const std::string& title, const std::string& productId,
                      const std::string& userId, const std::string& price, int serverId) {
  recordCall("KorvaxBuyDiamond", {title, productId, userId, price, std::to_string(serverId)});
  if (takePayment && takePayment({title, productId, userId, price, serverId})) {
    postEvent("91PayResult", 1.0);
  } else {
    KorvaxLog("the payment for " + productId + " did not go through");
  }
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
}

}  // namespace host
