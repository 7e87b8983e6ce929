// The layouts of the screens, data/layout.

#include <algorithm>
#include <filesystem>
#include <regex>
#include <set>

#include "check.h"
#include "host/files.h"
#include "host/spelling.h"
#include "ui/layout/element.h"

namespace {

// A screen finds its nodes by name. Many names are put together, so only those are told that miss one of the
// code by a single letter within.
void checkNames(Report& report, const std::filesystem::path& path, const std::set<std::string>& code) {
  constexpr size_t shortest = 5;
  static const std::regex field("(name|parent|[a-zA-Z]*[hH]andleName): (\\w+)|^(\\w+):");
  std::istringstream lines(host::readFile(path).value_or(""));
  std::map<std::string, int> names;
  std::set<std::string> parents;
  int number = 0;
  for (std::string line; std::getline(lines, line);) {
    ++number;
    for (std::sregex_iterator found(line.begin(), line.end(), field), end; found != end; ++found) {
      const std::string name = (*found)[2].matched ? (*found)[2] : (*found)[3];
      names.emplace(name, number);
      if ((*found)[1] == "parent") parents.insert(name);
    }
  }
  for (const auto& [name, line] : names) {
    if (code.contains(name) || parents.contains(name)) continue;
    for (const std::string& other : code) {
      if (other.size() < shortest || other.size() > name.size() + 1) continue;
      const bool sameEnds = name.front() == other.front() && name.back() == other.back();
      const bool sameWords =
          std::count(name.begin(), name.end(), '_') == std::count(other.begin(), other.end(), '_');
      if (!sameEnds || !sameWords || names.contains(other) || host::slipsBetween(name, other) != 1) continue;
      report.mistake("data/layout/" + path.filename().string() + ":" + std::to_string(line) +
                     ": no screen asks for \"" + name + "\"; did you mean \"" + other + "\"?");
    }
  }
}

}  // namespace

void checkLayouts(Report& report) {
  std::set<std::string> code = textsInCode("src/screens");
  code.merge(textsInCode("src/ui"));
  code.insert({"delimiter", "heros"});  // nobody asks for them, but they are no slips
  for (const auto& file : std::filesystem::directory_iterator(host::packagedFolder() / "layout")) {
    for (const std::string& mistake : qv::ui::checkLayoutFile(file.path().stem()))
      report.mistake("data/" + mistake);
    checkNames(report, file.path(), code);
  }
}
