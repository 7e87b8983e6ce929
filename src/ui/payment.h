#pragma once

#include <cstdint>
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
// begun. Whoever clicks on in haste is asked also where nobody else is: on what has come since his first
// click, and when it costs more than it did then.
namespace qv {

struct Payment {
  // Nothing when it is not to be had; the player has been told why.
  std::function<std::optional<std::int64_t>()> price = [] { return 0; };
  // He pays at once where there is none, or one without words.
  std::function<std::string(std::int64_t price)> question = {};
  bool asksOnlyHaste = false;  // by these words
  // In place of words: names and coins in colour.
  std::function<ui::ConfirmWindowInfo(std::int64_t price)> window = {};
  std::function<void(std::int64_t price)> pay;
  // As shops name it: "gold", or a kind of points. "" when `price` looks for itself whether there is enough.
  std::string coin = "diamond";
  int vitality = 0;      // that it takes, too
  bool isSmall = false;  // not worth a question to whoever is in haste
  // For whoever lacks the coins; by default the way to more diamonds or gold.
  std::function<void()> tellTooPoor = {};
  bool asksThePoor = true;          // and tells them only when they have agreed
  std::string leftText, rightText;  // by default "Cancel" and "Good"
};

void askToPay(const Payment& payment);

}  // namespace qv
