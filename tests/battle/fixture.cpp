#include "battle/fixture.h"

#include <filesystem>

#include "host/files.h"

namespace qv::battle {

const std::shared_ptr<const BattleTables>& smallTables() {
  static const std::shared_ptr<const BattleTables> tables = [] {
    for (const auto& file : std::filesystem::directory_iterator("tests/battle/tables")) {
      std::string path = file.path().string();
      provideDataTable(DataTable::parse(file.path().stem().string(), path, host::readFile(path).value()));
    }
    return BattleTables::read();
  }();
  return tables;
}

}  // namespace qv::battle
