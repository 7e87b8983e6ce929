#include "practice/database.h"

#include <fcntl.h>
#include <unistd.h>

#include <chrono>
#include <span>
#include <thread>

#include "host/secrets.h"

namespace practice {

namespace {

// The text says what was tried, since SQLite only says what is wrong.
void check(sqlite3* database, int code, std::string_view attempt) {
  if (code == SQLITE_OK || code == SQLITE_ROW || code == SQLITE_DONE) return;
  throw DatabaseError(code, std::string(attempt) + ": " + sqlite3_errmsg(database));
}

// Players are nobody else's business: a file made by SQLite itself could be read by every user. One that is
// there stays, as another program may have made it just now.
void makeFile(const std::filesystem::path& path) {
  std::error_code ignored;
  std::filesystem::create_directories(path.parent_path(), ignored);
  const int file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
  if (file >= 0) ::close(file);
}

// Of all values of a row, with their kinds and lengths.
void digestRow(sqlite3_context* context, int count, sqlite3_value** values) {
  std::string row;
  for (sqlite3_value* value : std::span(values, static_cast<size_t>(count))) {
    row += std::to_string(sqlite3_value_type(value));
    const auto* bytes = static_cast<const char*>(sqlite3_value_blob(value));
    const auto size = static_cast<size_t>(sqlite3_value_bytes(value));
    row += " " + std::to_string(size) + " " + std::string(bytes, size);
  }
  const std::string digest = host::digestOf(row);
  sqlite3_result_blob64(context, digest.data(), digest.size(), SQLITE_TRANSIENT);
}

}  // namespace

Database::Database(const std::filesystem::path& file) {
  if (!file.empty()) makeFile(file);
  sqlite3* opened = nullptr;
  int code =
      sqlite3_open_v2(file.empty() ? ":memory:" : file.c_str(), &opened, SQLITE_OPEN_READWRITE, nullptr);
  handle.reset(opened);
  check(opened, code, "cannot open " + file.string());
  sqlite3_extended_result_codes(opened, 1);
  constexpr int traits = SQLITE_UTF8 | SQLITE_DETERMINISTIC | SQLITE_INNOCUOUS;
  check(opened, sqlite3_create_function(opened, "digestOf", -1, traits, nullptr, digestRow, nullptr, nullptr),
        "digests");
  // What is written to the journal outlives this program, however it ends. Without a wait for the disk at
  // every transaction a failure of power may cost the last of them, but never a part of one.
  constexpr const char* ways =
      "PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL";
  code = sqlite3_exec(opened, ways, nullptr, nullptr, nullptr);
  // A wrong byte in the head of the file makes its format unknown, or forbids to write.
  const bool forbidsWriting = code == SQLITE_OK && sqlite3_db_readonly(opened, "main") == 1;
  if (code == SQLITE_ERROR || forbidsWriting) code = SQLITE_CORRUPT;
  check(opened, code, "cannot use " + file.string());
}

Database::Statement Database::prepare(std::string_view sql) {
  Statement statement;
  sqlite3_stmt* prepared = nullptr;
  int code = sqlite3_prepare_v2(handle.get(), sql.data(), static_cast<int>(sql.size()), &prepared, nullptr);
  check(handle.get(), code, sql);
  statement.handle.reset(prepared);
  return statement;
}

void Database::run(const std::string& sql) {
  check(handle.get(), sqlite3_exec(handle.get(), sql.c_str(), nullptr, nullptr, nullptr), sql);
}

void Database::copyTo(Database& other) {
  constexpr int pagesAtOnce = 64;
  sqlite3_backup* backup = sqlite3_backup_init(other.handle.get(), "main", handle.get(), "main");
  while (backup) {
    const int code = sqlite3_backup_step(backup, pagesAtOnce) & 0xff;
    if (code == SQLITE_BUSY || code == SQLITE_LOCKED) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    } else if (code != SQLITE_OK) {
      break;
    }
  }
  check(other.handle.get(), sqlite3_backup_finish(backup), "cannot copy");
}

Database::Statement& Database::Statement::bind(std::int64_t number) {
  sqlite3* database = sqlite3_db_handle(handle.get());
  check(database, sqlite3_bind_int64(handle.get(), ++bound, number), "a number");
  return *this;
}

Database::Statement& Database::Statement::bind(std::string_view bytes) {
  sqlite3* database = sqlite3_db_handle(handle.get());
  check(database, sqlite3_bind_blob64(handle.get(), ++bound, bytes.data(), bytes.size(), SQLITE_TRANSIENT),
        "bytes");
  return *this;
}

bool Database::Statement::step() {
  int code = sqlite3_step(handle.get());
  check(sqlite3_db_handle(handle.get()), code, sqlite3_sql(handle.get()));
  return code == SQLITE_ROW;
}

std::string Database::Statement::text(int column) const {
  const void* bytes = sqlite3_column_blob(handle.get(), column);
  return {static_cast<const char*>(bytes), static_cast<size_t>(sqlite3_column_bytes(handle.get(), column))};
}

Transaction::~Transaction() {
  if (!open) return;
  try {
    database.run("ROLLBACK");
  } catch (const DatabaseError&) {
    // The failure that led here has ended it already.
  }
}

void Transaction::commit() {
  database.run("COMMIT");
  open = false;
}

}  // namespace practice
