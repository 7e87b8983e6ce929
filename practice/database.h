#pragma once

#include <sqlite3.h>

#include <cstdint>
#include <filesystem>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

namespace practice {

// What SQLite says against a statement or a file.
class DatabaseError : public std::runtime_error {
 public:
  DatabaseError(int code, const std::string& text) : std::runtime_error(text), code(code) {}
  // Another program holds the file.
  bool taken() const { return (code & 0xff) == SQLITE_BUSY; }
  // The file holds no database, or what is left of one, or the disk does not give it back.
  bool damaged() const {
    return (code & 0xff) == SQLITE_NOTADB || (code & 0xff) == SQLITE_CORRUPT || code == SQLITE_IOERR_READ ||
           code == SQLITE_IOERR_SHORT_READ;
  }
  // The statement asks for what the file does not have.
  bool meaningless() const { return (code & 0xff) == SQLITE_ERROR; }

 private:
  int code;
};

// A SQLite database that belongs to this program alone as long as it is open. Without a file it lies in
// memory. Statements may call digestOf(value, ...).
//
//     Database::Statement each = database.prepare("SELECT name, age FROM pet WHERE age > ?");
//     each.bind(3);
//     while (each.step()) greet(each.text(0), each.integer(1));
class Database {
 public:
  explicit Database(const std::filesystem::path& file);

  class Statement {
   public:
    // Values for the question marks, in their order.
    Statement& bind(std::int64_t number);
    Statement& bind(std::string_view bytes);
    // Goes to the next row; false when there is none left.
    bool step();
    std::int64_t integer(int column) const { return sqlite3_column_int64(handle.get(), column); }
    std::string text(int column) const;

   private:
    friend class Database;
    std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> handle{nullptr, sqlite3_finalize};
    int bound = 0;
  };
  Statement prepare(std::string_view sql);
  // Statements without values and rows.
  void run(const std::string& sql);
  // Copies everything into another one. Others may use this one from their threads meanwhile, and hardly
  // wait.
  void copyTo(Database& other);
  // How many rows were written since it was opened.
  int changes() const { return sqlite3_total_changes(handle.get()); }

 private:
  std::unique_ptr<sqlite3, int (*)(sqlite3*)> handle{nullptr, sqlite3_close_v2};
};

// Everything that is run while it lives, or nothing of it.
class Transaction {
 public:
  explicit Transaction(Database& database) : database(database) { database.run("BEGIN IMMEDIATE"); }
  ~Transaction();
  void commit();

 private:
  Database& database;
  bool open = true;
};

}  // namespace practice
