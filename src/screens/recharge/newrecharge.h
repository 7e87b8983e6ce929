#pragma once

#include "screens/recharge/privilegepages.h"
#include "screens/recharge/products.h"
#include "ui/popwindow.h"
#include "ui/textbutton.h"

namespace qv::ui {

class DragList;

namespace recharge {

// Where diamonds cost money. One page lists what is for sale, the other tells what each VIP level brings. The
// bar above shows how far the player's recharges have come.
class NewRecharge : public PopWindow {
 public:
  NewRecharge();

 private:
  void refreshBar();
  void addChargeItem();
  // A month card says how long it runs once it is bought.
  void refreshDescriptions();
  NodePtr createCell(const Product& product);
  int itemAt(Point point) const;
  int pressItem(int item, bool pressed);

  void onPrivLegeBtn();
  void setPageToShow();
  void initSecondView();
  void turnPage(int step);
  void setLeftRightButtonVisible(bool isAction);

  TextButton pageSwitch;
  NodePtr nextVipInfo;
  std::vector<Product> items;
  std::vector<NodePtr> cells;
  std::vector<std::shared_ptr<Label>> descriptions;
  std::shared_ptr<DragList> strip;
  std::unique_ptr<PrivilegePages> privileges;
  bool showsPrivileges = false;
  int curentPrivilegePage = 1;
};

void openRecharge();

}  // namespace recharge
}  // namespace qv::ui
