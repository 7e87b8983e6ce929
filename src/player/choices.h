#pragma once

#include <string>
#include <string_view>
#include <vector>

// The choices that the client remembers: the last team for each kind of battle and the reminders, for each
// server and device, and the sound for the whole device.
namespace qv {

// A text under a key of this server and device; "" when there is none. Throws before the first sign-in, and
// so do the teams and reminders.
std::string getServerPreference(std::string_view key);
void setServerPreference(std::string_view key, std::string_view value);

// The ids of the heroes last used in a mode: "common", "pvp", "nophysical", "nomagical" or "female".
std::vector<int> getTeamData(std::string_view mode);
void setTeamData(std::string_view mode, const std::vector<int>& ids);

// The numbers of the reminders that are switched on, and whether they were ever saved.
struct NotificationData {
  std::vector<int> numbers;
  bool saved = false;
};
void saveNotificationData(const std::vector<int>& numbers);
NotificationData loadNotificationData();

// Whether the player left the sound on. Reading and storing also tell the device.
bool storedSoundSwitch();
void storeSoundSwitch(bool on);

}  // namespace qv
