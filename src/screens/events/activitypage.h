#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "ui/basetouchnode.h"
#include "ui/nodetable.h"
#include "view/resources.h"

namespace qv::activitys {

// One event in the event window: a layer over the area for its content, 540 by 330 from the lower left
// corner. It is made when the player opens it, asks the server, and shows a layout when the answer is there.
// It goes when another one opens or the window closes, and with it whatever it waits for.
class ActivityPage : public Layer, public ui::TouchNode {
 public:
  ActivityPage();

 protected:
  // A layout of `events` in place of what the page shows.
  void showLayout(const std::string& name);
  void registerButton(const std::string& name, std::function<void()> clickHandler);
  void write(const std::string& label, const std::string& text) const;
  // The label tells from now on how many seconds are left.
  void countDown(const std::string& label, std::int64_t seconds) const;

  ui::NodeTable nodes;
};

// What an event is about, in a window of its own. The rules are in the simple HTML of `engine/htmllabel.h`.
void explain(const std::string& title, const std::string& rules);

// Pages register by the name that the table of activities gives them.
using MakePage = std::function<std::shared_ptr<ActivityPage>()>;
void registerPage(const std::string& name, MakePage make);
// nullptr when there is none of that name yet.
std::shared_ptr<ActivityPage> makePage(const std::string& name);

}  // namespace qv::activitys
