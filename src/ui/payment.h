#pragma once

#include <functional>
#include <optional>
#include <string>

#include "ui/confirmdialog.h"

// What a player pays for, from the tap to the request:
//
//   askToPay({.price = [this]() -> std::optional<int> { ... },           // of today, or why there is none
//             .question = [this](int price) { return T(LSTR("..."), price); },
//             .pay = lifetime.guard([this](int price) { sendReset(price); })});
//
// The request says `.pays = true`. Until its answer nobody is asked to pay again, so that a second tap never
// buys twice. When the player agrees, price and need are looked at anew: meanwhile another day may have
// begun.
namespace qv {

struct Payment {
  // Nothing when it is not to be had; the player has been told why.
  std::function<std::optional<int>()> price;
  // He pays at once where there is none, or one without words.
  std::function<std::string(int price)> question = {};
  // In place of words: names and coins in colour.
  std::function<ui::ConfirmWindowInfo(int price)> window = {};
  std::function<void(int price)> pay;
  // As shops name it: "gold", or a kind of points. "" when `price` looks for itself whether there is enough.
  std::string coin = "diamond";
  // For whoever lacks the coins; by default the way to more diamonds or gold.
  std::function<void()> tellTooPoor = {};
  bool asksThePoor = true;          // and tells them only when they have agreed
  std::string leftText, rightText;  // by default "Cancel" and "Good"
};

void askToPay(const Payment& payment);
// Where the price stands beside the button, or is vitality. Asks only whoever clicks on there since before.
void askToPay(std::function<void()> pay);

}  // namespace qv
