/*
 * Turns rows of the Recharge table into what the screen shows and what a purchase yields. getItems
 * filters the rows for the player, fills in the texts and sorts them; offerOf decides again at the
 * tap, since the list on screen may be older than the player's state. amountsOf and getAllItemsID
 * read the table without regard to the player.
 */
#include "screens/recharge/products.h"

#include <algorithm>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "player/account.h"
#include "player/dailyjobs.h"

namespace qv::ui::recharge {

namespace {

// From here on products are sold a limited number of times.
constexpr int firstLimited = 10500;

// The table writes its amounts as in English.
std::string described(const DataRow& row, const std::string& column) {
  // atoi stops at the first character that is no digit, so "1,000" would be read as 1. With the
  // commas gone it is 1000, which formatNumWithComma then writes out again. An empty argument
  // gives 0.
  const std::string amount = replaceAll(row.text(column + " Argument"), ",", "");
  return T(LSTR(row.text(column)), formatNumWithComma(std::atoi(amount.c_str())));
}

Product productOf(Player& player, const DataRow& row) {
  Product product{.id = row.integer("ID"),
                  .type = row.text("Type"),
                  .order = row.integer("Order"),
                  .title = described(row, "Display Name"),
                  .cost = row.number("Cost"),
                  .get = row.integer("Get Diamond"),
                  .tag = row.flag("Recommended"),
                  .des = described(row, "Description"),
                  .icon = row.text("Icon")};
  // While a card is in effect, the days left replace the description from the table. The window
  // calls getItems again on a refresh to pick this text up.
  if (product.isCard() && isMonthCardValid(player, product.id)) {
    product.des = T(LSTR("RECHARGE.MONTH_CARD_IS_IN_EFFECT_THE_REMAINING_D_DAYS"),
                    getMonthCardLeftTimes(player, product.id));
  }
  return product;
}

}  // namespace

std::vector<Product> getItems(Player& player) {
  std::vector<Product> items;
  for (const DataRow* row : getDataTable("Recharge")->rows()) {
    if (checkRechargeItemValid(player, row->integer("ID"))) items.push_back(productOf(player, *row));
  }
  // Products with equal Order keep their sequence from the table.
  std::stable_sort(items.begin(), items.end(),
                   [](const Product& one, const Product& other) { return one.order < other.order; });
  return items;
}

// An unknown product yields zeros throughout. For a pack the bonus is the part of the diamonds
// beyond Basic: 330 with a Basic of 300 leaves 30.
Amounts amountsOf(int product) {
  const auto table = getDataTable("Recharge");
  const DataRow* row = table->row(product);
  if (!row) return {};
  Amounts amounts{.basic = row->integer("Basic"),
                  .bonus = row->integer("Get Diamond") - row->integer("Basic"),
                  .total = row->integer("Get Diamond"),
                  .vippoint = row->integer("VIP Exp")};
  if (row->text("Type") == "MonthlyCard") {
    // For a card the bonus is replaced by the daily amount, and the total covers its whole run:
    // 100 a day for 30 days with a Basic of 300 makes 3300.
    amounts.bonus = row->integer("DailyReward");
    amounts.total = amounts.bonus * row->integer("Days") + amounts.basic;
  }
  return amounts;
}

Offer offerOf(Player& player, const Product& product) {
  // The card check comes first, so a card that cannot be renewed yet is reported as running and
  // not as gone, whatever its id.
  if (product.isCard() && !canMonthCardRenew(player, product.id)) return Offer::cardRunsOn;
  // The limit itself is included: 10500 is checked again, while 10499 stays open without a check.
  if (product.id >= firstLimited && !checkRechargeItemValid(player, product.id)) return Offer::gone;
  return Offer::open;
}

// Lists each row of the table, including products that this player is not offered. The separator
// is written before each id but the first, so an empty table gives an empty text.
std::string getAllItemsID() {
  std::string ids;
  for (const DataRow* row : getDataTable("Recharge")->rows()) {
    if (!ids.empty()) ids += ":";
    ids += std::to_string(row->integer("ID"));
  }
  return ids;
}

}  // namespace qv::ui::recharge
