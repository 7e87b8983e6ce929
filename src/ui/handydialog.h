#pragma once

#include <functional>
#include <optional>
#include <string>

// Ready-made questions for the usual shortages of a player. Each offers the way out, which is taken once the
// dialog has closed.
namespace qv {

enum class HandyDialog {
  useMidas,       // no gold: the golden hand
  toRecharge,     // no diamonds: the recharge page
  vipLocked,      // for a higher VIP level: its privileges
  needHighervip,  // no more times today: a higher VIP level allows more
  buyVitality     // buys vitality for diamonds
};

struct HandyInfo {
  // What cannot be done, such as "Buy vitality", and how often it was done today.
  std::string name = "";
  std::optional<int> number = std::nullopt;
  std::optional<int> vip = std::nullopt;  // the level that is needed
  std::string explaination = "";          // in place of the usual text of `toRecharge`
  std::string wholeText = "";             // in place of that of `needHighervip`
  bool active = false;                    // the player asked for vitality, and did not run out of it
  std::function<void()> callback = {};    // the golden hand was left
};

void showHandyDialog(HandyDialog kind, const HandyInfo& info = {});
// What the dialog asks.
std::string handyText(HandyDialog kind, const HandyInfo& info);

// The golden hand, or a toast that tells when it comes.
void openGoldenHand(const HandyInfo& info = {});

// Where gold and diamonds come from. Their screens fill this in when they load.
struct MoneySources {
  std::function<void(const HandyInfo&)> gold;
  std::function<void()> diamonds;
};
MoneySources& moneySources();

// A message of the server that leads to a page. Without an address it ends the game, and the address "DO NOT
// EXIT" leads nowhere.
void popSuperLinkAlertDialog(const std::string& text, const std::string& address);

}  // namespace qv
