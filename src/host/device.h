#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

// The device that the client runs on: clock, name, language and the flags of the build. It runs on Linux
// desktops alone; what it would do on phones is dormant.
namespace host {

// The numbers of the platforms, as KorvaxPlatformFLAG and GetPlatformOS give them.
namespace PlatformCode {
enum : int {
  PLATFORM_UNKNOWN = 0,
  PLATFORM_IOS = 1,
  PLATFORM_ANDROID = 2,
  PLATFORM_WIN32 = 3,
  PLATFORM_MARMALADE = 4,
  PLATFORM_LINUX = 5,
  PLATFORM_BADA = 6,
  PLATFORM_BLACKBERRY = 7,
  PLATFORM_MAC = 8,
  PLATFORM_NACL = 9,
  PLATFORM_EMSCRIPTEN = 10,
  PLATFORM_TIZEN = 11,
  PLATFORM_WINRT = 12,
  PLATFORM_WP8 = 13,
};
}

// A moment by the host's clock: the device's local calendar, and the seconds since 1970 UTC.
struct HostTime {
  int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0;
  long long time = 0;  // whole seconds
  double million = 0;  // with fraction
};

// What the client knows of its device. It starts as this desktop; tests and the worker hand in other values.
struct Device {
  std::function<double()> clock;  // seconds since 1970 UTC; empty for the real clock
  std::optional<int> zone;        // seconds east of UTC; empty for the zone that the desktop is set to
  std::optional<std::string> id;  // "" when the device has none; empty for the name that this desktop made up
  int language = 0;               // 0 to 18, see languageEum
  int platformOS = PlatformCode::PLATFORM_WIN32;
  int KorvaxPlatformFLAG = PlatformCode::PLATFORM_LINUX;
  int KorvaxSDKType = 0;               // the kind of store
  bool QVFLAGWIN32 = false;            // a developer's build: client log, battle log, GM console
  bool QVFLAGSVR = false;              // the verification worker
  bool QVFLAGWP8 = false;              // a log-out button on the sign-in screen
  bool restarted = false;              // the client was started again within one run of the program
  std::string QVLanguage = "chinese";  // the language of the build, not of the player
  // What a phone tells the account server of itself, such as "manufacturer". A desktop tells nothing.
  std::map<std::string, std::string> wp8deviceInfo;
};
Device& device();

// The clock. The real one never runs backwards, also when somebody sets the device's clock.
HostTime KorvaxTime();

// How many seconds the device's own zone is east of UTC now, summer time included.
int zoneOffset();

// The device's own name, or "" when it has none.
std::string KorvaxGetDeviceID();

int GetPlatformOS();

}  // namespace host

namespace qv {
namespace PlatformCode = host::PlatformCode;
}
