#pragma once

#include "screens/announce/announcewindow.h"
#include "screens/announce/viprows.h"

namespace qv::ui {

// A higher VIP level, with a scrolling list of what it brings.
class VipWindow : public AnnounceWindow {
 public:
  // nullptr without an earlier level.
  static std::shared_ptr<VipWindow> create(const announcement::VipPrivilege& param,
                                           const AnnounceOptions& options);
  VipWindow(const std::vector<VipRow>& rows, const AnnounceOptions& options);

 private:
  NodePtr makeList(const std::vector<VipRow>& rows);
};

}  // namespace qv::ui
