#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <iostream>
#include <new>
#include <thread>

#include "core/debug/dump.h"
#include "core/debug/qvebug.h"
#include "host/device.h"
#include "host/settings.h"
#include "host/signin.h"
#include "net/checkworker.h"

// The verification worker: fights the battles that the checking server hands out again, until it is stopped.
// The settings check_server_ip and check_server_port say where that server is, check_visible_width how wide
// the screens of its clients are.
int main() {
  host::device().QVFLAGSVR = true;
  qv::CheckWorker::Options options;
  options.check_server_ip = host::setting("check_server_ip").value_or("127.0.0.1");
  options.check_server_port =
      std::atoi(host::setting("check_server_port").value_or(std::to_string(host::localCheckPort)).c_str());
  if (auto width = host::setting("check_visible_width")) options.visibleWidth = std::atof(width->c_str());
  options.print = [](const std::string& line) { std::cout << line << std::endl; };
  try {
    qv::CheckWorker worker(options);
    while (true) {
      std::this_thread::sleep_for(std::chrono::duration<double>(worker.step()));
    }
  } catch (const std::bad_alloc&) {
    std::cout << "memory limit exceeded" << std::endl;
  } catch (const std::exception& failure) {
    qv::QVDebug(failure.what());
  }
  // Whoever looks after the worker starts it again.
  qv::qvdebug::dump(options.folder);
  return EXIT_FAILURE;
}
