#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>

#include "host/protect.h"

namespace qv::ui {

// Functions under keys that run together; setting a key again replaces its function. A failing function does
// not stop the others, and functions may change the list while it runs.
template <typename... Arguments>
class HandlerList {
 public:
  using Handler = std::function<void(Arguments...)>;

  void set(const std::string& key, Handler handler) {
    handlers[key] = std::make_shared<Handler>(std::move(handler));
  }
  void remove(const std::string& key) { handlers.erase(key); }

  void run(Arguments... arguments) const {
    // The copy shares the functions themselves, which may keep count of something.
    auto all = handlers;
    for (const auto& [key, handler] : all) {
      const Handler& call = *handler;
      if (call && handlers.contains(key)) host::protect([&] { call(arguments...); });
    }
  }

 private:
  std::map<std::string, std::shared_ptr<Handler>> handlers;
};

}  // namespace qv::ui
