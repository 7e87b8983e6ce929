#pragma once

#include <functional>
#include <vector>

#include "core/packing.h"
#include "ui/popwindow.h"

namespace qv::ui::mail {

// Warns of what the bag has no room for. The left button goes on all the same.
class MailOverfull : public PopWindow {
 public:
  MailOverfull(const std::vector<ItemAmount>& items, const std::function<void()>& leftCallback);
};

}  // namespace qv::ui::mail
