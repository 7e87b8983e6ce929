#pragma once

#include <functional>
#include <optional>
#include <string>

// A question that costs diamonds, from the tap to the request:
//
//   askToPay({.price = [this]() -> std::optional<int> { ... },           // of today, or why there is none
//             .question = [this](int price) { return T(LSTR("..."), price); },
//             .pay = lifetime.guard([this](int price) { sendReset(price); })});
//
// The request says `.pays = true`. Until its answer nobody is asked to pay again, so that a second tap never
// buys twice. When the player agrees, price and need are looked at anew: meanwhile another day may have begun.
namespace qv {

struct Payment {
  // Nothing when it is not to be had; the player has been told why.
  std::function<std::optional<int>()> price;
  std::function<std::string(int price)> question;
  std::function<void(int price)> pay;
  std::string leftText, rightText;  // by default "Cancel" and "Confirm"
};

void askToPay(const Payment& payment);

}  // namespace qv
