/*
 * Turns frame times into at most one shop event a call, judged by the player's record.
 */
#include "screens/shop/shopclock.h"

#include "player/shops.h"

namespace qv::ui {

ShopClock::Event ShopClock::advance(const Player& player, double dt) {
  // The server's clock may be a little behind.
  constexpr int patience = 2, pause = 60;
  time += dt;
  if (time < 1) return Event::none;
  time -= 1;
  if (auto left = getShopExpireTime(player, shop)) return *left < 0 ? Event::left : Event::second;
  const auto countDown = getShopCountDown(player, shop);
  if (!countDown) return Event::none;
  const std::int64_t left = *countDown + gap;
  const bool wasDue = due;
  due = left <= 0;
  if (left < -patience) {
    // With left at -3, the pause lifts it to 57, so the next request comes sixty seconds later.
    gap += pause;
    return Event::ask;
  }
  return due && !wasDue ? Event::due : Event::second;
}

}  // namespace qv::ui
