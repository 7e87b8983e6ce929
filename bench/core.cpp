#include "bench.h"
#include "core/datatable.h"

namespace bench {

// A table of 1,500 rows and 24 columns, as large as the tables of units and battles are.
void core() {
  std::string content = "KN,S";
  std::string names = "ID,Name";
  for (int column = 0; column < 22; ++column) {
    content += column % 5 == 0 ? ",S" : column % 7 == 0 ? ",AN" : ",N";
    names += ",Column " + std::to_string(column);
  }
  content += "\n" + names + "\n";
  for (int row = 1; row <= 1500; ++row) {
    content += std::to_string(row) + ",row" + std::to_string(row);
    for (int column = 0; column < 22; ++column) content += "," + std::to_string(row * column % 997);
    content += "\n";
  }
  double shortest = 1;
  for (int i = 0; i < 5; ++i) {
    shortest = std::min(shortest, secondsOf([&] { qv::DataTable::parse("bench", "bench.csv", content); }));
  }
  report("core.table_1500_rows", shortest * 1000, "ms");
}

}  // namespace bench
