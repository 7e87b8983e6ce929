#pragma once

#include <unistd.h>

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "host/application.h"
#include "host/device.h"
#include "host/files.h"
#include "host/log.h"
#include "host/preferences.h"
#include "support/failures.h"

// A device for one test: a clock that stands still until the test moves it, an empty writable folder, and a
// log that the test can read. Everything is as before when it goes.
class TestDevice {
 public:
  TestDevice()
      : before(host::device()), applicationBefore(host::application()), folderBefore(host::writableFolder()) {
    static int count = 0;
    folder = std::filesystem::temp_directory_path() /
             ("qv-test-" + std::to_string(getpid()) + "-" + std::to_string(++count));
    // A test that was ended by force, of a process with the same number, may have left its players there.
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    host::setWritableFolder(folder);
    host::usePreferences(std::make_unique<host::Preferences>());
    host::Device& device = host::device();
    device = host::Device();
    device.clock = [this] { return now; };
    device.zone = 0;
    device.id = "test-device";
    host::setLogSink([this](std::string_view line) { log.emplace_back(line); });
  }
  ~TestDevice() {
    host::setLogSink({});
    host::usePreferences(nullptr);
    host::device() = before;
    host::application() = applicationBefore;
    host::setWritableFolder(folderBefore);
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
  }
  TestDevice(const TestDevice&) = delete;
  TestDevice& operator=(const TestDevice&) = delete;

  double now = 1700000000;  // 2023-11-14 22:13:20 UTC
  std::filesystem::path folder;
  std::vector<std::string> log;

 private:
  host::Device before;
  host::Application applicationBefore;
  std::filesystem::path folderBefore;
};
