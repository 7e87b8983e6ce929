#include "core/debug/dump.h"

#include <map>
#include <stdexcept>

#include "core/literal.h"
#include "core/text.h"
#include "host/device.h"
#include "host/files.h"
#include "host/stacktrace.h"

namespace qv {

namespace {
std::map<std::string, std::function<Value()>>& providers() {
  static std::map<std::string, std::function<Value()>> all;
  return all;
}
}  // namespace

void provideState(const std::string& name, std::function<Value()> state) {
  if (state) {
    providers()[name] = std::move(state);
  } else {
    providers().erase(name);
  }
}

Value stateOf(const std::string& name) {
  auto found = providers().find(name);
  if (found == providers().end()) return {};
  // A dump is taken when something is wrong, so a part that cannot answer must not end it.
  try {
    return found->second();
  } catch (const std::exception& failure) {
    return std::string("failed: ") + failure.what();
  }
}

std::vector<std::string> stateNames() {
  std::vector<std::string> names;
  for (const auto& [name, provider] : providers()) names.push_back(name);
  return names;
}

Value DumpCreate() {
  Value stack = Value::list();
  for (const host::StackFrame& frame : host::stackTrace()) {
    stack.append(
        Value::record({{"func", frame.function}, {"source", frame.source}, {"currentline", frame.line}}));
  }
  Value state = Value::table();
  for (const std::string& name : stateNames()) state.set(name, stateOf(name));
  return Value::record({{"what", "dump"}, {"stack", stack}, {"state", state}});
}

std::filesystem::path qvdebug::dump(const std::filesystem::path& folder) {
  host::HostTime now = host::KorvaxTime();
  std::string name = T("dump_%04d-%02d-%02d %02d-%02d-%02d.txt", now.year, now.month, now.day, now.hour,
                       now.minute, now.second);
  std::filesystem::path path = (folder.empty() ? host::writableFolder() : folder) / name;
  return host::writeFile(path, serialize(DumpCreate())) ? path : "";
}

Value qvdebug::loaddump(const std::filesystem::path& path) {
  auto content = host::readFile(path);
  if (!content) throw std::runtime_error("cannot read " + path.string());
  Value dump = readLiteral(*content);
  if (dump["what"].text() != "dump") throw std::runtime_error(path.string() + " is no dump");
  return dump;
}

}  // namespace qv
