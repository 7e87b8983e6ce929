#pragma once

#include "screens/offers/offerpanel.h"

namespace qv::ui {

// Rewards for draws in the tavern: the same for every draw, and claimed for all of them at once.
class TenPumping : public OfferPanel {
 public:
  explicit TenPumping(const Value& activity);
  void create();

 private:
  void fill();
  void arrange(ListRow& row);
  void addCells(ListRow& row);
  void listDownClick(Point point);
  void getPrize();
  void claimed(int tier) override;

  std::vector<NodePtr> cells;  // as the rewards of the offer
};

}  // namespace qv::ui
