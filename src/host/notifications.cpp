/*
 * Keeps reminders by key in memory and shows the due ones through notify-send when the game asks.
 * Daily ones go by the host's clock, the others by the server time handed in.
 */
#include "host/notifications.h"

#include "host/application.h"
#include "host/device.h"

namespace host {

namespace {
std::map<std::string, Reminder> registered;
}

void KorvaxAddNotification(const std::string& key, const std::string& text, const std::string& tag,
                           long long date) {
  registered[key] = {text, tag, date, KorvaxTime().million + static_cast<double>(date)};
}

void KorvaxCancelNotification() {
  registered.clear();
}

const std::map<std::string, Reminder>& reminders() {
  return registered;
}

void showDueReminders(long long serverTime) {
  if (registered.empty()) return;
  double now = KorvaxTime().million;
  for (auto entry = registered.begin(); entry != registered.end();) {
    Reminder& reminder = entry->second;
    bool daily = reminder.tag == "day";
    if (daily ? now < reminder.due : serverTime < reminder.date) {
      ++entry;
      continue;
    }
    // The "--" keeps a text that begins with a dash from being taken as an option.
    application().run({"notify-send", "--app-name", gameName, "--", reminder.text});
    // Days that were missed are skipped: a reminder two and a half days late is shown once and
    // moves on three days.
    if (daily) {
      while (reminder.due <= now) reminder.due += 86400;
      ++entry;
    } else {
      entry = registered.erase(entry);
    }
  }
}

}  // namespace host
