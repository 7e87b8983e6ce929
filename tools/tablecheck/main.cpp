#include <cstdio>
#include <filesystem>

#include "check.h"
#include "host/files.h"
#include "host/log.h"
#include "host/protect.h"

namespace {

// The checks of the table families, in the order in which they run.
struct TableFamily {
  const char* name;
  void (*check)(Report& report);
};
const std::vector<TableFamily> tableFamilies = {{"units", checkCatalogues},
                                                {"battle", checkBattle},
                                                {"stages", checkCampaign},
                                                {"player", checkPlayerTables},
                                                {"shops", checkShops},
                                                {"events", checkEvents},
                                                {"items", checkItems},
                                                {"rankplans", checkRankPlans},
                                                {"languages", checkLanguages},
                                                {"layouts", checkLayouts},
                                                {"art", checkArt},
                                                {"puppets", checkPuppets},
                                                {"schema", checkSchema},
                                                {"sound", checkSound},
                                                {"settled", checkSettled}};

// The game reads every table in the package, and can.
void checkLoading(Report& report) {
  const std::filesystem::path root = host::packagedFolder() / "tables";
  std::set<std::string> code = textsInCode("src");
  code.merge(textsInCode("practice"));
  for (const auto& file : std::filesystem::recursive_directory_iterator(root)) {
    if (file.path().extension() != ".csv") continue;
    const std::string name = std::filesystem::relative(file.path(), root).replace_extension().string();
    report.expect(code.contains(name),
                  "data/tables/" + name + ".csv: is read by nothing in the game; delete it");
    host::protect([&] { qv::getDataTable(name); });
  }
}

// The sources behind a table that tools write, in a sentence, or "" when people write the table itself.
std::string writerOf(const std::string& table) {
  const std::string lines = host::readFile("tools/origins.txt").value_or("");
  const std::string name = "\ndata/tables/" + table + ".csv ";
  const size_t found = lines.find(name);
  if (found == std::string::npos) return "";
  const size_t sentence = lines.find_first_not_of(' ', found + name.size());
  return lines.substr(sentence, lines.find('\n', sentence) - sentence);
}

}  // namespace

// Checks every table, or only the families named on the command line. With --settle it keeps the settled
// tables as they are now.
int main(int count, char** arguments) {
  Report report;
  // Whatever reads a file of data/ says itself what it doesn't understand, and begins with the file.
  const auto hear = [&](std::string_view said) {
    const bool isFile = std::filesystem::exists(host::packagedFolder() / said.substr(0, said.find(':')));
    report.mistake((isFile ? "data/" : "") + std::string(said));
  };
  host::setLogSink(hear);
  host::setFailureHandler(hear);
  std::vector<std::string> wanted(arguments + 1, arguments + count);
  if (wanted == std::vector<std::string>{"--settle"}) return settle() ? 0 : 1;
  const bool all = wanted.empty();
  auto runs = [&](const std::string& name) { return std::erase(wanted, name) > 0 || all; };
  if (runs("loading")) checkLoading(report);
  for (const TableFamily& family : tableFamilies) {
    if (runs(family.name)) host::protect([&] { family.check(report); });
  }
  for (const std::string& name : wanted) report.mistake("command line", name, "no such family of tables");
  for (const std::string& table : report.faultyTables()) {
    const std::string writer = writerOf(table);
    if (!writer.empty()) std::printf("%s.csv: %s Then run tools/tables.\n", table.c_str(), writer.c_str());
  }
  std::printf("%zu mistake%s\n", report.count(), report.count() == 1 ? "" : "s");
  return report.count() == 0 ? 0 : 1;
}
