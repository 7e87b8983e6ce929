#pragma once

#include <filesystem>
#include <string>
#include <thread>
#include <vector>

#include "practice/database.h"

namespace practice {

// A database file, and what of it is worth saving.
struct KeptFile {
  struct Table {
    std::string name;     // also what the log calls a row of it
    std::string label;    // the column by which the log names a row; "" for rows that nobody misses
    bool returns = true;  // as it was in the copy, when the file has lost it
    // Whether a row holds together, where the database itself cannot know.
    bool (*isWhole)(const Database::Statement& row) = nullptr;
  };
  std::filesystem::path path;  // none for a database in memory
  // Each table ends with a column `seal`, the digest of the others: a wrong byte is noticed by it. Whoever
  // changes a table also converts those that players have, as `seal` in the source does: the server refuses
  // tables that it does not know.
  std::string schema;
  std::vector<Table> tables;
};

// A database that a bad disk costs little. It is checked before it opens. If it is damaged, the file is put
// aside, and in its place comes a new one with every row that can still be read; the others are as they were
// in the copy. The log tells whom that has cost something.
//
// The copy lies beside the file, with ".copy" behind its name. It is made at the end of a run and every few
// minutes meanwhile, and replaces the one before when it is sound.
class KeptDatabase : public Database {
 public:
  explicit KeptDatabase(KeptFile kept);
  ~KeptDatabase();

 private:
  void keepCopies(const std::stop_token& end);
  void makeCopy();

  KeptFile kept;
  int changesCopied = -1;
  std::jthread copies;
};

}  // namespace practice
