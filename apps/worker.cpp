#include <cstdlib>
#include <iostream>
#include <new>

#include "core/debug/dump.h"
#include "core/debug/qvebug.h"
#include "host/device.h"
#include "host/settings.h"
#include "host/signin.h"
#include "net/checkworker.h"

// The verification worker: fights the battles that the checking server hands out again, until it is stopped.
// The settings check_server_ip and check_server_port say where that server is.
int main() {
  host::device().QVFLAGSVR = true;
  qv::CheckWorker::Options options;
  options.check_server_ip = host::setting("check_server_ip").value_or("127.0.0.1");
  options.check_server_port = host::checkServerPort();
  options.print = [](const std::string& line) { std::cout << line << std::endl; };
  qv::CheckWorker worker(options);
  // Whoever looks after the worker starts it again.
  try {
    while (true) {
      if (!worker.step()) worker.rest();
    }
  } catch (const std::bad_alloc&) {
    std::cout << "memory limit exceeded" << std::endl;
    qv::qvdebug::dump(options.folder);
  } catch (const std::exception& failure) {
    qv::QVDebug(failure.what());
    qv::qvdebug::dump(options.folder);
  }
  return EXIT_FAILURE;
}
