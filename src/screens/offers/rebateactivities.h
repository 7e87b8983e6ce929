#pragma once

#include "screens/offers/offerpanel.h"

namespace qv::ui {

// Rewards for what the player has bought, or for the diamonds that he has spent: a row for each threshold,
// and a tap on it claims what it brings.
class RebateActivities : public OfferPanel {
 public:
  explicit RebateActivities(const Value& activity);
  void create();

 private:
  void showProgress();
  void addTier(int tier);
  NodePtr makeTarget(const Message& tier) const;
  void showRoles();

  void listDownClick(const ListRow& row, Point point);
  void onListClick(int tier);
  void claimed(int tier) override;

  bool ofPurchases() const { return offer["_type"] == "rmb_recharge"; }

  bool hasTold = false;  // the finger came down on a reward, and does not claim
};

}  // namespace qv::ui
