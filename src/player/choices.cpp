/*
 * Stores small choices as text in the host's preferences. Teams and reminders go through a key
 * made of server, device and name, and lists of numbers are kept as digits with a comma after
 * each. The sound switch uses a bare key, so it works before anyone has signed in, and is passed
 * on to the device whenever it is read or stored.
 */
#include "player/choices.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include "host/application.h"
#include "host/preferences.h"
#include "player/session.h"

namespace qv {

namespace {

std::string serverKey(std::string_view key) {
  // Without a server name the key would be the same for whichever server is joined next.
  if (session().server.empty()) throw std::logic_error("nobody has signed in yet");
  return session().server + "-" + session().getDeviceId() + "-" + std::string(key);
}

std::string_view teamKey(std::string_view mode) {
  static const std::map<std::string_view, std::string_view> keys = {{"common", "td_cm"},
                                                                    {"pvp", "td_pp"},
                                                                    {"nophysical", "td_np"},
                                                                    {"nomagical", "td_nm"},
                                                                    {"female", "td_fm"}};
  auto found = keys.find(mode);
  if (found == keys.end()) throw std::logic_error("no team mode " + std::string(mode));
  return found->second;
}

std::string joined(const std::vector<int>& numbers) {
  std::string text;
  for (int number : numbers) text += std::to_string(number) + ",";
  return text;
}

// Every run of digits that a comma follows.
std::vector<int> numbersOf(const std::string& text) {
  std::vector<int> numbers;
  // -1 means that no digit has been read since the last break, so ",," yields nothing while "0,"
  // yields 0.
  int number = -1;
  for (char letter : text) {
    // The bound stops a number at nine digits, so the `int` can't overflow.
    if (letter >= '0' && letter <= '9' && number < 100000000) {
      number = std::max(number, 0) * 10 + (letter - '0');
    } else {
      if (letter == ',' && number >= 0) numbers.push_back(number);
      number = -1;
    }
  }
  return numbers;
}

}  // namespace

std::string getServerPreference(std::string_view key) {
  return host::preferences().text(serverKey(key));
}

void setServerPreference(std::string_view key, std::string_view value) {
  host::preferences().setText(serverKey(key), value);
}

std::vector<int> getTeamData(std::string_view mode) {
  return numbersOf(getServerPreference(teamKey(mode)));
}

void setTeamData(std::string_view mode, const std::vector<int>& ids) {
  setServerPreference(teamKey(mode), joined(ids));
}

void saveNotificationData(const std::vector<int>& numbers) {
  // An empty list is stored as "", just like one never saved; this non-empty mark tells the two
  // apart.
  setServerPreference("nt_fn", "fls");
  setServerPreference("nt_nt", joined(numbers));
}

NotificationData loadNotificationData() {
  return {numbersOf(getServerPreference("nt_nt")), !getServerPreference("nt_fn").empty()};
}

bool storedSoundSwitch() {
  // Anything but "n" counts as on, so the sound is on until the player turns it off.
  bool on = host::preferences().text("swq_s") != "n";
  // The device call takes 0 for on and 1 for off.
  host::KorvaxSetSoundSwitch(on ? 0 : 1);
  return on;
}

void storeSoundSwitch(bool on) {
  host::preferences().setText("swq_s", on ? "y" : "n");
  host::KorvaxSetSoundSwitch(on ? 0 : 1);
}

}  // namespace qv
