/*
 * Turns a list of items and amounts into one sale request and sends it.
 */
#include "screens/items/sale.h"

#include "net/requestdata.h"
#include "player/selling.h"

namespace qv::ui {

void sellItems(std::vector<ItemAmount> items, Request request) {
  Message message = upmsg("sell_item");
  for (const ItemAmount& item : items) message["_item"].add(packItem(item.id, item.amount));
  // Counted before the list is moved away below.
  const std::int64_t income = getIncome(items);
  request.data = SellItem{std::move(items), income};
  send(std::move(message), "sell_item", std::move(request));
}

}  // namespace qv::ui
