#include "core/debug/commands.h"

#include <algorithm>
#include <map>

#include "core/debug/dump.h"
#include "core/memory.h"

namespace qv {

namespace {

struct Command {
  std::string help;
  std::function<std::string(const CommandArguments&)> run;
};

std::string listCommands();

// The dump that `loaddump` has read; nil before.
Value& loadedDump() {
  static Value dump;
  return dump;
}

// Shows the state of a part of the client, or what a dump holds: `p player _heroes 3`, `p dump stack 2`.
std::string showState(const CommandArguments& path) {
  if (path.empty()) {
    std::string names;
    for (const std::string& name : stateNames()) names += name + "\n";
    return names;
  }
  Value value = path.front() == "dump" ? loadedDump() : stateOf(path.front());
  for (size_t i = 1; i < path.size(); ++i) {
    Value inner = value[Value(path[i])];
    if (inner.isNil()) inner = value[Value(std::atof(path[i].c_str()))];
    value = inner;
  }
  return p(value);
}

struct Commands {
  std::map<std::string, Command, std::less<>> all = {
      {"help", {"lists the commands", [](const CommandArguments&) { return listCommands(); }}},
      {"p", {"shows the state of a part of the client: p NAME FIELD...", showState}},
      {"dump",
       {"writes the stack and the state of the client to a file: dump [LEVELS]",
        [](const CommandArguments& levels) {
          return qvdebug::dump({}, levels.empty() ? everyLevel : std::atoi(levels.front().c_str())).string();
        }}},
      {"loaddump",
       {"reads such a file, for p dump: loaddump FILE",
        [](const CommandArguments& words) {
          // The names that `dump` gives have a blank before the time.
          std::string path;
          for (const std::string& word : words) path += (path.empty() ? "" : " ") + word;
          loadedDump() = qvdebug::loaddump(path);
          return p(loadedDump());
        }}},
  };
};
std::map<std::string, Command, std::less<>>& commands() {
  return duringGame<Commands>().all;
}

std::string listCommands() {
  std::string list;
  for (const auto& [name, command] : commands()) list += name + "\t" + command.help + "\n";
  return list;
}

CommandArguments wordsOf(std::string_view line) {
  CommandArguments words;
  bool inside = false, quoted = false;
  for (char letter : line) {
    bool blank = letter == ' ' || letter == '\t' || letter == '\r' || letter == '\n';
    if (blank && !quoted) {
      inside = false;
      continue;
    }
    if (!inside) words.emplace_back();
    inside = true;
    if (letter == '"') {
      quoted = !quoted;
    } else {
      words.back() += letter;
    }
  }
  return words;
}

const char* kindName(const Value& value) {
  constexpr const char* names[] = {"nil", "boolean", "number", "string", "table"};
  return names[static_cast<size_t>(value.kind())];
}

}  // namespace

void addCommand(const std::string& name, const std::string& help,
                std::function<std::string(const CommandArguments&)> command) {
  commands()[name] = {help, std::move(command)};
}

std::string runCommand(std::string_view line) {
  CommandArguments words = wordsOf(line);
  if (words.empty()) return "";
  auto found = commands().find(words.front());
  if (found == commands().end()) return "no command \"" + words.front() + "\"; try help";
  words.erase(words.begin());
  try {
    return found->second.run(words);
  } catch (const std::exception& failure) {
    return failure.what();
  }
}

std::string p(const Value& value) {
  if (std::string dump = printedDump(value); !dump.empty()) return dump;
  if (!value.isTable()) return textOf(value) + "\n";
  std::vector<Value::Entry> entries = value.entries();
  std::stable_sort(entries.begin(), entries.end(), [](const Value::Entry& a, const Value::Entry& b) {
    if (a.key.kind() != b.key.kind()) return a.key.isNumber();
    return a.key.isNumber() ? a.key.number() < b.key.number() : a.key.text() < b.key.text();
  });
  std::string lines;
  for (const Value::Entry& entry : entries) {
    lines += std::string("\t") + kindName(entry.value) + "\t" + textOf(entry.key) + "\t" +
             textOf(entry.value) + "\n";
  }
  return lines;
}

}  // namespace qv
