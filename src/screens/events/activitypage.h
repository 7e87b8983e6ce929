#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "ui/surface.h"
#include "view/resources.h"

namespace qv::activitys {

// One event in the event window: a layer over the area for its content, 540 by 330 from the lower left
// corner. It is made when the player opens it, asks the server, and shows a layout when the answer is there;
// until then the event that was open before stays. It goes when another one shows its layout or the window
// closes, and with it whatever it waits for.
class ActivityPage : public Layer, public ui::Surface {
 public:
  ActivityPage();

 protected:
  // Asks the server for what the page shows. It happens again when a countdown has run out and when the game
  // day turns, for then the next round begins, or the next day of it. A page also does so after a request
  // that was not answered, since nobody knows what has become of it.
  virtual void ask() = 0;
  // In the middle of something that must not be swept away by a new answer.
  virtual bool isBusy() const { return false; }

  // A layout of `events` in place of what the page shows.
  void showLayout(const std::string& name);
  void write(const std::string& label, const std::string& text) const;
  // The label tells from now on how many seconds are left.
  void countDown(const std::string& label, std::int64_t seconds);

 private:
  std::optional<std::int64_t> outdated;  // when what the page shows stops being true
};

// What an event is about, in a window of its own. The rules are in the simple HTML of `engine/htmllabel.h`.
void explain(const std::string& title, const std::string& rules);

// Pages register by the name that the table of activities gives them.
using MakePage = std::function<std::shared_ptr<ActivityPage>()>;
void registerPage(const std::string& name, MakePage make);
// nullptr when there is none of that name yet.
std::shared_ptr<ActivityPage> makePage(const std::string& name);

}  // namespace qv::activitys
