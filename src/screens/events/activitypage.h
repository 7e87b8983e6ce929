#pragma once

#include <functional>
#include <memory>
#include <string>

#include "view/resources.h"

namespace qv::activitys {

// One event in the event window. It is made when the player opens it and goes when another one opens or the
// window closes.
class ActivityPage {
 public:
  virtual ~ActivityPage() = default;
  // Fills the area for its content, 540 by 330 from the lower left corner, now or when the server has
  // answered.
  virtual void onEnter(const NodePtr& detail) = 0;
};

// Pages register by the name that the table of activities gives them.
using MakePage = std::function<std::shared_ptr<ActivityPage>()>;
void registerPage(const std::string& name, MakePage make);
// nullptr when there is none of that name yet.
std::shared_ptr<ActivityPage> makePage(const std::string& name);

}  // namespace qv::activitys
