/*
 * Sends a gift code and hands out what it brings. sendCode passes the typed text on, and onReply
 * either tells the refusal or books the pack through takeGiftPack and announces it. The heroes'
 * cards follow one by one when that notice closes. The reply is handled by a free function that
 * needs no window, so it looks the window up by name before closing it.
 */
#include "screens/settings/cdkeywindow.h"

#include "core/localstring.h"
#include "core/packing.h"
#include "core/text.h"
#include "net/request.h"
#include "player/dailyjobs.h"
#include "screens/settings/inputbox.h"
#include "ui/layout/readnode.h"
#include "ui/toast.h"

namespace qv::ui {

namespace {

constexpr int longestCode = 20;

// One card after the other.
void showHeroes(const std::vector<int>& heroes, size_t next = 0) {
  if (next >= heroes.size()) return;
  // The list is copied into the callback, which runs long after this call has returned. With two
  // heroes the calls run with next 0, 1 and 2, and the last one ends the chain.
  announce(announcement::PopHeroCard{.id = heroes[next],
                                     .callback = [heroes, next] { showHeroes(heroes, next + 1); }});
}

// Whatever the code brought counts, also when the player has left the window meanwhile.
void onReply(const Reply& reply) {
  const std::string result = reply.result();
  // Two different refusals share one text.
  if (result == "already_used" || result == "once_only") {
    return showToast(T(LSTR("CDKEYWINDOW.THIS_REDEMPTION_CODE_DOES_NOT_EXIST_OR_HAS_BEEN_USED")));
  }
  if (result == "not_exists") return showToast(T(LSTR("CDKEYWINDOW.INVALID_REDEMPTION_CODE")));
  const Message pack = reply.record["_pack"].record();
  std::vector<int> heroes;
  // The ids are collected apart from the rewards, because the cards are shown after the notice and
  // need nothing but the ids.
  for (const Message& hero : pack["_heroes"].records()) heroes.push_back(hero["_tid"].int32());
  // The pack is booked while the notice is being put together, so the player owns everything
  // before anything is shown. The notice is kept from showing hero cards itself, or they would
  // come twice.
  announce(announcement::GetProp{.items = takeGiftPack(player, pack),
                                 .title = T(LSTR("CDKEYWINDOW.REDEEMED_SUCCESSFULLY")),
                                 .forbidPopHero = true,
                                 .callback = [heroes] { showHeroes(heroes); }});
  // Nothing is found when the player has already left the window.
  if (auto window = getPopWindow("cdkeywindow")) window->destroy();
}

}  // namespace

// Changes the player and builds the list in one pass, so it must run exactly once for a pack; a
// second call would book everything again.
std::vector<announcement::Reward> takeGiftPack(Player& who, const Message& pack) {
  std::vector<announcement::Reward> rewards;
  const std::int64_t money = pack["_money"].integer();
  const std::int64_t diamonds = pack["_diamond"].integer();
  who.addMoney(money);
  who.addrmb(diamonds);
  // An amount of 0 is left out of the list, so the notice shows no empty rewards.
  if (money > 0) rewards.push_back({.type = "Gold", .amount = static_cast<int>(money)});
  if (diamonds > 0) rewards.push_back({.type = "Diamond", .amount = static_cast<int>(diamonds)});
  for (std::int64_t word : pack["_items"].integers()) {
    // Id and amount of an item travel together in one number and are taken apart here.
    const ItemAmount item = analyzeItem(word);
    who.addEquip(item.id, item.amount);
    rewards.push_back({.id = item.id, .amount = item.amount});
  }
  for (const Message& hero : pack["_heroes"].records()) {
    who.resetHero(hero);
    rewards.push_back({.id = hero["_tid"].int32(), .amount = 1});
  }
  // The card is refreshed only if the pack carries one; otherwise the player's card data stays
  // untouched.
  if (pack.has("_month_card")) {
    refreshMonthCardData(who, pack["_month_card"].record());
    rewards.push_back({.type = "MonthCard", .amount = 1, .name = T(LSTR("cdkeywindow.1.10.1.001"))});
  }
  return rewards;
}

CdkeyWindow::CdkeyWindow() : PopWindow("cdkeywindow") {
  editorui(nodeList("settings", "cdkeywindow"), ui, container);
  edit = addInputBox(*this, "input_bg", longestCode, "ok");
  edit->setPlaceHolder(T(LSTR("CDKEYWINDOW.PLEASE_ENTER_THE_REDEMPTION_CODE")));
  onTap("ok", [this] { sendCode(); });
  leaveBy("cancel");
  leaveBeside(ui["frame"]);
}

void CdkeyWindow::sendCode() {
  auto message = upmsg("cdkey_gift");
  message["_cdkey"] = edit->getString();
  // No owner is given, unlike a request that should end with its window: the pack must be booked
  // in any case.
  send(std::move(message), "cdkey_gift", {.handler = onReply, .purpose = "giftCode"});
}

}  // namespace qv::ui
