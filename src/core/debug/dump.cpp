#include "core/debug/dump.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include "core/debug/framelocals.h"
#include "core/literal.h"
#include "core/memory.h"
#include "core/text.h"
#include "host/device.h"
#include "host/files.h"
#include "host/stacktrace.h"

namespace qv {

namespace {

struct Frame {
  host::StackFrame call;
  Value locals = Value::table();
};

// Puts what a call has told to the frame that the call has on the stack, and answers its place. Frames before
// the given place belong to calls further in.
size_t placeLocals(std::vector<Frame>& stack, size_t first, const FrameLocals::Told& told) {
  auto frame = std::find_if(stack.begin() + static_cast<std::ptrdiff_t>(first), stack.end(),
                            [&](const Frame& frame) { return frame.call.start == told.call.start; });
  // A function may stand under an address of its own while it throws; and long stacks are cut.
  if (frame == stack.end()) frame = stack.insert(stack.begin() + static_cast<std::ptrdiff_t>(first), Frame());
  frame->call = told.call;
  for (const Value::Entry& entry : told.values.entries()) frame->locals.set(entry.key, entry.value);
  return static_cast<size_t>(frame - stack.begin());
}

Value callsFrom(const void* from) {
  std::vector<Frame> stack;
  for (const host::StackFrame& call : host::stackTrace(from)) stack.push_back({call});
  size_t place = 0;
  for (const FrameLocals::Told& told : FrameLocals::all()) place = placeLocals(stack, place, told) + 1;
  Value list = Value::list();
  for (const Frame& frame : stack) {
    list.append(Value::record({{"what", "frame"},
                               {"func", frame.call.function},
                               {"source", frame.call.source},
                               {"currentline", frame.call.line},
                               {"locals", frame.locals}}));
  }
  return list;
}

// The last errors, the oldest first.
Value& errors() {
  static Value list = Value::list();
  return list;
}

struct Providers {
  std::map<std::string, std::function<Value()>> all = {{"stack", [] { return callsFrom(nullptr); }},
                                                       {"errors", [] { return errors(); }}};
};
std::map<std::string, std::function<Value()>>& providers() {
  return duringGame<Providers>().all;
}

Value upTo(int levels, const Value& value) {
  if (!value.isTable() || levels == everyLevel) return value;
  if (levels <= 0) return "#no_data";
  Value result = Value::table();
  for (const Value::Entry& entry : value.entries()) result.set(entry.key, upTo(levels - 1, entry.value));
  return result;
}

std::string printedFrame(const Value& frame) {
  return fillPatterns(":%d\t@ %s <%s>", {frame["currentline"], frame["func"], frame["source"]});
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

void noteError(const std::string& message, const void* from) {
  constexpr size_t kept = 10;
  Value latest = Value::list();
  const std::vector<Value::Entry>& before = errors().entries();
  for (size_t i = before.size() < kept ? 0 : 1; i < before.size(); ++i) latest.append(before[i].value);
  const host::HostTime now = host::KorvaxTime();
  latest.append(Value::record({{"message", message},
                               {"time", fillPatterns("%02d:%02d:%02d", {now.hour, now.minute, now.second})},
                               {"stack", callsFrom(from)}}));
  errors() = latest;
}

Value DumpCreate(int maxLv) {
  // Before anybody else has thrown and caught an error of his own.
  const Value stack = callsFrom(__builtin_return_address(0));
  Value state = Value::table();
  for (const std::string& name : stateNames()) {
    if (name != "stack") state.set(name, upTo(maxLv, stateOf(name)));
  }
  return Value::record({{"what", "dump"}, {"stack", stack}, {"state", state}});
}

std::string printedDump(const Value& value) {
  if (value["what"].text() == "frame") {
    std::string lines = printedFrame(value) + "\nlocal varibles:\n";
    for (const Value::Entry& local : value["locals"].entries())
      lines += "\t" + textOf(local.key) + "\t" + textOf(local.value) + "\n";
    return lines;
  }
  const Value& stack = value["what"].text() == "dump" ? value["stack"] : value;
  if (stack[1]["what"].text() != "frame") return "";
  const std::string rule(35, '-');
  std::string lines = rule + "\nStack traceback:\n";
  for (const Value::Entry& frame : stack.entries())
    lines += "[" + textOf(frame.key) + "]\t" + printedFrame(frame.value) + "\n";
  return lines + rule + "\n";
}

std::filesystem::path qvdebug::dump(const std::filesystem::path& folder, int maxLv) {
  host::HostTime now = host::KorvaxTime();
  std::string name = fillPatterns("dump_%04d-%02d-%02d %02d-%02d-%02d.txt",
                                  {now.year, now.month, now.day, now.hour, now.minute, now.second});
  std::filesystem::path path = (folder.empty() ? host::writableFolder() : folder) / name;
  return host::writeFile(path, serialize(DumpCreate(maxLv))) ? path : "";
}

Value qvdebug::loaddump(const std::filesystem::path& path) {
  auto content = host::readFile(path);
  if (!content) throw std::runtime_error("cannot read " + path.string());
  Value dump = readLiteral(*content);
  if (dump["what"].text() != "dump") throw std::runtime_error(path.string() + " is no dump");
  return dump;
}

}  // namespace qv
