#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/message.h"
#include "ui/popwindow.h"

namespace qv::activitys {

// A group of events that the server wants shown.
struct ActivityGroup {
  std::string name;
  std::vector<int> activities;
};
// In the order of the window. Groups and events that this client does not know are left out.
std::vector<ActivityGroup> activityGroups(const Message& reply);

// The events of the game: a column of buttons by group, and beside it the page of the one that is open. What
// the server offers by itself is listed elsewhere, in `screens/offers`.
class ActivityWindow : public ui::PopWindow {
 public:
  explicit ActivityWindow(const std::vector<ActivityGroup>& groups);

  // Shows the events of one group under its button, and of the others the button alone.
  void openGroup(const std::string& group);

 private:
  struct TreeButton {
    std::string group;
    int activity = 0;  // 0 for the button of the group
    NodePtr button;
    std::shared_ptr<Label> caption;
    NodePtr open;  // lies on the button of a page while that is shown
  };

  void showDate();
  void addButton(const std::string& group, int activity);
  void layOutTree(const std::function<bool(const TreeButton&)>& isShown);
  void openPage(const std::string& group, int activity);

  std::vector<TreeButton> activityBtnTree;
};

// Asks the server what there is, and opens the window, or says that there is nothing.
void showActivity();

}  // namespace qv::activitys
