/*
 * Keeps a one-second timer event whose trigger lets a single firing through once a shared number
 * is 2.
 */
#include "event/gameevents.h"

#include <memory>

#include "event/event.h"

namespace qv::gameevents {

int& testData() {
  static int state = 1;
  return state;
}

void load() {
  testData() = 1;
  auto told = std::make_shared<bool>(false);
  AddTriggerEvent("ShowStory", Timer::Always(1), [told](Event& event, const EventArguments&) {
    if (!*told && testData() == 2) {
      *told = true;
      event.ExtraData = "newPlayerStory";
      return true;
    }
    // The firing after the successful one closes the event, so listeners have had their call by
    // then.
    if (*told) CloseEvent(event.Name);
    return false;
  });
}

}  // namespace qv::gameevents
