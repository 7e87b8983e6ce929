#pragma once

#include <functional>
#include <string>

// The shop of the platform, where diamonds cost money. The server credits a payment; the client hears of it
// as the event "91PayResult" and asks for the new balance.
namespace host {

struct Purchase {
  std::string title;
  std::string productId;
  std::string userId;
  std::string price;
  int serverId = 0;
};

// Who takes the payments. This desktop has no shop of its own, so one joins here; without it nothing can be
// bought.
struct Store {
  // Calls `reportPayment` when the payment is over, also when it failed.
  std::function<void(const Purchase& purchase)> pay;
  // The client has signed in and asks for the prices.
  std::function<void()> signedIn;
};
void setStore(Store store);
void reportPayment();

// The player presses "buy".
void KorvaxBuyDiamond(int, int, const std::string& title, const std::string& productId,
                      const std::string& userId, const std::string& price, int serverId);

// Further steps of some phone shops.
void KorvaxBuyDiamond(int, const std::string& title, const std::string& price, const std::string& serial,
                      const std::string& charge);
void KorvaxAndroidPurchase(const std::string& json);
void KorvaxGetShopPriceInfo(const std::string& productIds);

// Whether the account of the player may buy (1) or not (0).
void QVMicroSoftIapSwitch(int open);

}  // namespace host
