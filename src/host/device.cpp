#include "host/device.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <random>
#include <string_view>

#include "host/development.h"
#include "host/files.h"
#include "host/log.h"

namespace host {

namespace {

double secondsOf(clockid_t clock) {
  timespec now{};
  clock_gettime(clock, &now);
  return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

// The device's clock at the first call, and from then on the time that passed, sleep included.
double realClock() {
  static const double start = secondsOf(CLOCK_REALTIME) - secondsOf(CLOCK_BOOTTIME);
  return start + secondsOf(CLOCK_BOOTTIME);
}

// The number of the language that the desktop is set to.
int desktopLanguage() {
  constexpr std::array<std::string_view, 19> codes = {"en", "zh", "fr", "it", "de", "es", "ru",
                                                      "ko", "ja", "",   "pt", "",   "ms", "nb",
                                                      "nl", "th", "tr", "vi", "id"};
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(variable);
    if (!value || !*value) continue;
    for (size_t i = 0; i < codes.size(); ++i) {
      if (!codes[i].empty() && std::string_view(value).starts_with(codes[i])) return static_cast<int>(i);
    }
    break;
  }
  return 0;
}

// A desktop has no name that servers may know, so one is made up at the first start and kept.
std::string deviceName() {
  std::filesystem::path path = writableFolder() / "device";
  std::error_code ignored;
  if (std::filesystem::exists(path, ignored)) {
    const std::string kept = readFile(path).value_or("");
    const bool sound = !kept.empty() && std::all_of(kept.begin(), kept.end(), [](char letter) {
      return std::isalnum(static_cast<unsigned char>(letter)) || letter == '-';
    });
    // What cannot be read is left alone; the player is a visitor until somebody has looked at it.
    if (!sound) KorvaxLog("no device name in " + path.string());
    return sound ? kept : "";
  }
  std::random_device dice;
  char name[33];
  std::snprintf(name, sizeof name, "%08x%08x%08x%08x", dice(), dice(), dice(), dice());
  return writeFile(path, name) ? name : "";
}

Device thisDesktop() {
  Device desktop;
  desktop.language = desktopLanguage();
  if (isDevelopment()) {
    desktop.QVFLAGWIN32 = true;
    desktop.KorvaxPlatformFLAG = PlatformCode::PLATFORM_WIN32;
  }
  return desktop;
}

}  // namespace

Device& device() {
  static Device state = thisDesktop();
  return state;
}

HostTime KorvaxTime() {
  HostTime result;
  result.million = device().clock ? device().clock() : realClock();
  result.time = static_cast<long long>(std::floor(result.million));
  std::time_t local = static_cast<std::time_t>(result.time) + zoneOffset();
  std::tm fields{};
  gmtime_r(&local, &fields);
  result.year = fields.tm_year + 1900;
  result.month = fields.tm_mon + 1;
  result.day = fields.tm_mday;
  result.hour = fields.tm_hour;
  result.minute = fields.tm_min;
  result.second = fields.tm_sec;
  return result;
}

int zoneOffset() {
  if (device().zone) return *device().zone;
  auto now = static_cast<std::time_t>(device().clock ? device().clock() : realClock());
  std::tm fields{};
  localtime_r(&now, &fields);
  return static_cast<int>(fields.tm_gmtoff);
}

std::string KorvaxGetDeviceID() {
  if (!device().id) device().id = deviceName();
  return *device().id;
}

int GetPlatformOS() {
  return device().platformOS;
}

}  // namespace host
