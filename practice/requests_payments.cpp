#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "core/datatable.h"
#include "core/time.h"
#include "host/log.h"
#include "net/localstore.h"
#include "player/account.h"
#include "player/dailyjobs.h"
#include "practice/activities.h"
#include "practice/letters.h"
#include "practice/visit.h"

namespace practice {

namespace {

// What the store was paid for is for sale, at this price, and to this player now.
bool isDue(Visit& visit, const qv::DataRow* product, const std::string& price) {
  if (!product || !qv::checkRechargeItemValid(visit.player, product->integer("ID"))) return false;
  // The price may be no number at all, which compares with none.
  if (!(std::abs(std::atof(price.c_str()) - product->number("Cost")) < 0.001)) return false;
  return product->integer("Days") == 0 || qv::canMonthCardRenew(visit.player, product->integer("ID"));
}

// One more of a product that is sold so many times alone.
void countPurchase(qv::Player& player, int product) {
  std::vector<std::int64_t> words = {product | (qv::getRechargeLimit(player, product) + 1) << 16};
  for (std::int64_t word : player.record()["_recharge_limit"].integers()) {
    if ((word & 0xffff) != product) words.push_back(word);
  }
  qv::syncRechargeLimit(player, words);
}

// Until when it is valid now.
std::int64_t extendCard(Visit& visit, int id, int days) {
  const auto known = qv::getMonthCardData(visit.player, id);
  const std::int64_t expires = known ? (*known)["_expire_time"].integer() : 0;
  Message card = qv::downmsg("month_card");
  card["_id"] = id;
  card["_expire_time"] = std::max(expires, visit.now()) + days * qv::oneDay;
  qv::refreshMonthCardData(visit.player, card);
  return card["_expire_time"].integer();
}

void grant(Visit& visit, const qv::DataRow& product) {
  const int id = product.integer("ID");
  visit.player.addrmb(product.integer("Get Diamond"));
  visit.player.setRechargeSum(visit.player.record()["_recharge_sum"].integer() + product.integer("VIP Exp"));
  if (product.integer("Limit") > 0) countPurchase(visit.player, id);
  if (product.integer("Days") > 0) {
    const std::int64_t expires = extendCard(visit, id, product.integer("Days"));
    sendLetter(visit, Letter::monthlyCard, {number((expires - visit.now()) / qv::oneDay)});
  } else {
    sendLetter(visit, Letter::purchase, {number(product.integer("Get Diamond"))});
  }
  countRecharge(visit, product.integer("Get Diamond"), product.number("Cost"));
}

// The store has been paid, and says so as often as it likes: a transaction is decided once. What is refused
// the store pays back.
void receipt(Visit& visit, const Request& request) {
  Field result = visit.reply["_store_receipt_reply"]["_result"];
  result = "refused";
  const auto payment = qv::localstore::open(request.text("_receipt", 1000));
  if (!payment || (*payment)["_puid"].text() != visit.account.puid())
    return host::KorvaxLog("a forged receipt of " + visit.account.puid());
  const std::string transaction = (*payment)["_transaction"].text();
  const std::vector<std::string> booked = visit.account.stored["_payments"].texts();
  if (std::find(booked.begin(), booked.end(), transaction) != booked.end()) {
    result = "known";
    return;
  }
  visit.account.stored["_payments"].add(transaction);
  const auto products = qv::getDataTable("Recharge");
  const qv::DataRow* product = products->row((*payment)["_product"].integer());
  if (!isDue(visit, product, (*payment)["_price"].text())) return;
  grant(visit, *product);
  visit.reply["_charge_reply"]["_charge_id"] = product->integer("ID");
  visit.reply["_charge_reply"]["_serial_id"] = transaction;
  result = "success";
}

}  // namespace

std::span<const RequestKind> paymentRequests() {
  static constexpr RequestKind requests[] = {
      {"store_receipt", receipt, everywhere},
  };
  return requests;
}

}  // namespace practice
