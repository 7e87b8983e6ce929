#pragma once

#include <map>
#include <string>

// Reminders that the device shows to the player. A desktop shows them while the client is in the background.
namespace host {

struct Reminder {
  std::string text;
  std::string tag;
  long long date = 0;  // as it was handed in
  double due = 0;      // for the tag "day": by the host's clock
};

// Registers a reminder, in place of an earlier one of the same key. With the tag "day" the date is the number
// of seconds until it is shown, from then on daily; with an empty tag it is the server time at which it is
// shown once.
void KorvaxAddNotification(const std::string& key, const std::string& text, const std::string& tag,
                           long long date);

// Drops every reminder.
void KorvaxCancelNotification();

const std::map<std::string, Reminder>& reminders();

// Shows what is due. The game calls it, since the host cannot know the server's clock.
void showDueReminders(long long serverTime);

}  // namespace host
