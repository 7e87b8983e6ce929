#pragma once

#include <string>
#include <vector>

#include "core/message.h"
#include "player/player.h"
#include "screens/events/activitypage.h"

namespace qv::activitys {

// The lucky draw: a draw costs diamonds, and five wheels tell how many come back.
class LottoPage : public ActivityPage {
 public:
  LottoPage();
  // Whoever leaves before the wheels stand sees all of his diamonds at once.
  ~LottoPage() override { player.addrmbSilent = false; }

 private:
  void ask() override;
  bool isBusy() const override { return drawing; }
  void show(const Message& reply);
  void addWheels();
  void addTicker();

  void startDraw();
  void setDrawing(bool now);
  void answer(const Message& reply);
  void spin(int won);
  void initScrollNumText(int circleNum, int stopNum, size_t wheel);
  void congratulate(int won, bool isLucky, bool haveNextRound);

  std::vector<NodePtr> wheels;  // the strips of digits, the first digit first
  std::int64_t current = 0;     // the diamonds that the page shows
  int need = 0;                 // what the next draw costs
  bool drawing = false;
};

}  // namespace qv::activitys
