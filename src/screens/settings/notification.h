#pragma once

#include <string>
#include <vector>

#include "ui/popwindow.h"

namespace qv::ui {

class DragList;

// What "Settings" in the profile opens: the switches for the sound and for the seven reminders that the
// device shows while nobody plays.
class Notification : public PopWindow {
 public:
  Notification();

 private:
  void createList();
  void createSwitch(int reminder);
  void refreshSwitch(int reminder);
  void refreshSound();
  // Lists hand a tap to the node under it. A button of two faces shows one of them.
  void registerListButton(const std::string& name, std::function<void()> clickHandler,
                          const std::vector<NodePtr>& otherFaces = {});

  std::shared_ptr<DragList> draglist;
};

// When a reminder fires by the device's clock, "9:00"; the hour is the server's.
std::string reminderTime(int hour, int deviceZone, int serverZone);

}  // namespace qv::ui
