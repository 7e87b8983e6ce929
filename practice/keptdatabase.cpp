/*
 * Opens a database that must survive a bad disk, mends it if needed and keeps a checked copy
 * beside it. openSound locks the folder, turns away files of another version, tests declarations
 * and rows, and then either seals and returns the file or hands it to rescue. Rescue fills a fresh
 * file from the damaged one first and from the copy second; only then is the old file moved away.
 * While the database is open, a thread calls makeCopy, which applies the same tests, so that a
 * state that fails them does not replace the earlier copy.
 */
#include "practice/keptdatabase.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <iterator>
#include <map>
#include <mutex>
#include <set>
#include <stdexcept>
#include <utility>

#include "core/time.h"
#include "host/files.h"
#include "host/log.h"

namespace practice {

namespace {

using std::filesystem::path;

constexpr std::chrono::minutes timeBetweenCopies{10};

path beside(const KeptFile& kept, const char* ending) {
  // Joined as text, since the operator / of a path would make a folder of it: game.db becomes
  // game.db.copy.
  return kept.path.string() + ending;
}

void removeDatabase(const path& file) {
  std::error_code ignored;
  // The journal goes along, because SQLite could take a leftover one for part of the next file of
  // that name.
  for (const char* part : {"", "-wal"}) std::filesystem::remove(file.string() + part, ignored);
}

std::string timeOf(const path& file) {
  using Clock = std::chrono::system_clock;
  const auto changed = std::chrono::file_clock::to_sys(std::filesystem::last_write_time(file));
  const std::int64_t time = Clock::to_time_t(std::chrono::time_point_cast<Clock::duration>(changed));
  return qv::getYMDHMSTime(qv::deviceDate(time));
}

// Held while somebody looks at a folder. Two servers that find the same damage would both mend it.
class FolderLock {
 public:
  explicit FolderLock(const path& folder) {
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    // For a database in memory there is no folder, so the open fails and the guard does nothing.
    handle = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    // Waits until another holder is done. The lock belongs to this handle: closing it, or the end
    // of the process, gives it up.
    if (handle >= 0) ::flock(handle, LOCK_EX);
  }
  ~FolderLock() {
    if (handle >= 0) ::close(handle);
  }
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

 private:
  int handle;
};

// What a row is written with: all columns but the seal.
std::string columnsOf(Database& database, const std::string& table, const std::string& source = "main") {
  Database::Statement columns = database.prepare("SELECT group_concat(name) FROM pragma_table_info(?, ?)");
  columns.bind(table).bind(source).step();
  return columns.text(0);
}

// Files from before there were seals have none.
bool isSealed(Database& database, const std::string& table, const std::string& source = "main") {
  return database.prepare("SELECT 1 FROM pragma_table_xinfo(?, ?) WHERE name = 'seal'")
      .bind(table)
      .bind(source)
      .step();
}

// Goes by the places of the columns: a wrong byte in the name of one costs nothing.
void seal(Database& database, const KeptFile& kept) {
  for (const KeptFile::Table& table : kept.tables) {
    if (isSealed(database, table.name)) continue;
    // The old table is dropped before the new one is filled, so all steps share one transaction: a
    // stop halfway must not leave the rows in a temporary table alone.
    Transaction whole(database);
    database.run("CREATE TEMP TABLE unsealed AS SELECT " + columnsOf(database, table.name) + " FROM main." +
                 table.name);
    database.run("DROP TABLE main." + table.name);
    // Makes the dropped table anew, now with its seal. Other tables may still be there, so the
    // schema has to put up with tables that exist.
    database.run(kept.schema);
    database.run("INSERT INTO main." + table.name + " SELECT * FROM unsealed");
    database.run("DROP TABLE unsealed");
    whole.commit();
  }
}

// Of a table or an index.
struct Declaration {
  std::string type, name, whole;
};

std::vector<Declaration> declarationsOf(Database& database, const std::string& source = "main") {
  // The sql of an index that SQLite makes by itself is NULL, which without ifnull would turn the
  // whole joined text into NULL.
  Database::Statement rows = database.prepare(
      "SELECT type, name, type || name || tbl_name || ifnull(sql, '') FROM " + source + ".sqlite_master");
  std::vector<Declaration> all;
  while (rows.step()) all.push_back({rows.text(0), rows.text(1), rows.text(2)});
  return all;
}

Database emptyDatabase(const KeptFile& kept) {
  Database empty({});
  // Lets SQLite itself store the schema, so that its declarations can be compared as text with
  // those in a file.
  empty.run(kept.schema);
  return empty;
}

// The length of the stretch in which two texts of one length differ; others have nothing in common.
size_t difference(const std::string& told, const std::string& meant) {
  // npos is larger than mostWrongBytes, so texts of unequal length count as strangers and not as
  // damage.
  if (told.size() != meant.size()) return std::string::npos;
  const auto start = std::ranges::mismatch(told, meant).in1;
  // Walks back from the end to the last difference. For "abcdef" and "abXdYf" start is 2 and end
  // is 5, which gives 3; equal texts give 0.
  const auto end = std::mismatch(told.rbegin(), std::reverse_iterator(start), meant.rbegin()).first.base();
  return static_cast<size_t>(end - start);
}

// From the declaration that is most like it.
size_t difference(const Declaration& told, Database& right) {
  size_t least = std::string::npos;
  for (const Declaration& meant : declarationsOf(right))
    least = std::min(least, difference(told.whole, meant.whole));
  return least;
}

// What the disk may have done. Another version's new name of a column makes a longer stretch, as it stands in
// the seal, too.
constexpr size_t mostWrongBytes = 8;

// Whether a declaration has a wrong byte, which SQLite may notice only when somebody writes.
bool isMisdeclared(Database& database, const KeptFile& kept) {
  Database right = emptyDatabase(kept);
  return std::ranges::any_of(declarationsOf(database), [&](const Declaration& told) {
    const size_t wrong = difference(told, right);
    // 0 is a perfect match, and more than 8 is left to refuseOtherVersions.
    return wrong > 0 && wrong <= mostWrongBytes;
  });
}

// Under the names that this version knows, the players of another one would be lost.
void refuseOtherVersions(Database& database, const KeptFile& kept, const std::string& source = "main") {
  Database right = emptyDatabase(kept);
  const auto isUnsealed = [&](const std::string& table) {
    // A declaration without the seal is shorter and would look like a stranger, so here only the
    // names of the columns are compared.
    return !isSealed(database, table, source) &&
           difference(columnsOf(database, table, source), columnsOf(right, table)) <= mostWrongBytes;
  };
  for (const Declaration& told : declarationsOf(database, source)) {
    // A near miss passes, because it is taken for damage, and isMisdeclared will send the file to
    // rescue. Unknown indexes pass, too.
    if (told.type != "table" || difference(told, right) <= mostWrongBytes || isUnsealed(told.name)) continue;
    throw std::runtime_error("Another version of the game has made the table " + told.name + " of " +
                             kept.path.string() +
                             ".\nGo on with that version, or play apart: QV_FOLDER=FOLDER ./play");
  }
}

bool isSound(Database& database, const KeptFile& kept) {
  // With 1 SQLite stops at the first fault, and one is enough to condemn the file.
  Database::Statement check = database.prepare("PRAGMA integrity_check(1)");
  if (!check.step() || check.text(0) != "ok") return false;
  for (const KeptFile::Table& table : kept.tables) {
    // IS NOT, unlike <>, is true as well when just one side is NULL, so a missing seal counts as
    // broken.
    const std::string broken = "SELECT 1 FROM " + table.name + " WHERE seal IS NOT digestOf(" +
                               columnsOf(database, table.name) + ")";
    if (isSealed(database, table.name) && database.prepare(broken).step()) return false;
    if (!table.isWhole) continue;
    Database::Statement rows = database.prepare("SELECT * FROM " + table.name);
    while (rows.step()) {
      if (!table.isWhole(rows)) return false;
    }
  }
  return true;
}

// Fills a new database with what can still be read of the damaged one, and of the copy.
class Rescue {
 public:
  Rescue(const KeptFile& kept, const path& into) : kept(kept), database(into) {
    database.run(kept.schema);
    attach(kept.path, "damaged");
    attach(beside(kept, ".copy"), "copy");
    for (const KeptFile::Table& table : kept.tables) rescue(table);
  }

  // For whoever looks after the server.
  std::vector<std::string> losses;

 private:
  void attach(const path& file, const std::string& source) {
    if (!std::filesystem::exists(file)) return;
    // Damage leaves the source with the tables noted so far, perhaps none, and the rescue goes on.
    // Another version still ends it, since that error is no DatabaseError.
    skipDamage([&] {
      database.prepare("ATTACH ? AS " + source).bind(file.string()).step();
      refuseOtherVersions(database, kept, source);
      Database::Statement tables = database.prepare("SELECT name FROM " + source + ".sqlite_master");
      while (tables.step()) readable.insert(source + "." + tables.text(0));
    });
  }

  void rescue(const KeptFile::Table& table) {
    std::set<std::string> lost;
    // The damaged file comes before the copy because it is the newer one. A row that was found but
    // cannot be taken is remembered by its label.
    for (const auto& [row, label] : rowsOf("damaged", table)) {
      if (!take("damaged", table, row)) lost.insert(label);
    }
    // take refuses rows that are there already, so the copy only fills gaps. Among these are rows
    // that no walk has found, and rows deleted since the copy was made.
    for (const auto& [row, label] : table.returns ? rowsOf("copy", table) : Rows()) {
      if (!take("copy", table, row)) continue;
      lost.erase(label);
      if (!table.label.empty())
        losses.push_back(table.name + " " + label + " is as at " + timeOf(beside(kept, ".copy")));
    }
    if (table.label.empty()) return;
    for (const std::string& label : lost) losses.push_back(table.name + " " + label + " is lost");
  }

  // The numbers of all rows, with their labels. A damaged page ends a walk, so there is one from each end,
  // through the table and through its index.
  using Rows = std::map<std::int64_t, std::string>;
  Rows rowsOf(const std::string& source, const KeptFile::Table& table) {
    Rows rows;
    if (!readable.contains(source + "." + table.name)) return rows;
    const std::string label = table.label.empty() ? "''" : table.label;
    const std::string orders[] = {"NOT INDEXED ORDER BY rowid", "NOT INDEXED ORDER BY rowid DESC",
                                  "ORDER BY " + label, "ORDER BY " + label + " DESC"};
    for (const std::string& order : orders) {
      // Each walk has its own guard: rows read before an error stay in the map, and the next walk
      // still starts.
      skipDamage([&] {
        Database::Statement walk =
            database.prepare("SELECT rowid, " + label + " FROM " + source + "." + table.name + " " + order);
        while (walk.step()) rows[walk.integer(0)] = walk.text(1);
      });
    }
    return rows;
  }

  // False for a row that is damaged, or there already.
  bool take(const std::string& source, const KeptFile::Table& table, std::int64_t number) {
    // INSERT OR IGNORE does not complain of a row that exists, so only the count of changes tells
    // whether one went in.
    const int before = database.changes();
    const std::string columns = columnsOf(database, table.name);
    skipDamage([&] {
      std::string row = "SELECT " + columns + " FROM " + source + "." + table.name + " WHERE rowid = ?";
      // A source from before the seals lacks the column, and asking for it would fail.
      if (isSealed(database, table.name, source)) row += " AND seal IS digestOf(" + columns + ")";
      if (table.isWhole) {
        Database::Statement look = database.prepare(row);
        if (!look.bind(number).step() || !table.isWhole(look)) return;
      }
      database.prepare("INSERT OR IGNORE INTO main." + table.name + " (" + columns + ") " + row)
          .bind(number)
          .step();
    });
    return database.changes() > before;
  }

  template <typename Action>
  static void skipDamage(Action action) {
    try {
      action();
    } catch (const DatabaseError& error) {
      // Any other error ends the rescue while the old file is still in its place.
      if (!error.damaged() && !error.meaningless()) throw;
    }
  }

  const KeptFile& kept;
  Database database;
  std::set<std::string> readable;  // tables, with their source
};

void rescue(const KeptFile& kept) {
  const path fresh = beside(kept, ".rescued"), journal = beside(kept, "-wal");
  removeDatabase(fresh);
  // The Rescue object ends with this statement, so its database is closed before the files are
  // moved.
  const std::vector<std::string> losses = Rescue(kept, fresh).losses;
  // The journal has to go, too, or SQLite could apply it to the new file that takes over the name.
  for (const path& damaged : {journal, kept.path}) {
    if (std::filesystem::exists(damaged) && !host::putAside(damaged))
      throw std::runtime_error(damaged.string() + " is damaged and in the way");
  }
  std::filesystem::rename(fresh, kept.path);
  for (const std::string& loss : losses) host::KorvaxLog(kept.path.filename().string() + ": " + loss);
}

Database openSound(const KeptFile& kept) {
  // Stands outside the try block, so that the lock also covers the rescue and the second opening.
  const FolderLock alone(kept.path.parent_path());
  try {
    Database database(kept.path);
    // Comes before the first write, since running the schema would already change the file of
    // another version.
    refuseOtherVersions(database, kept);
    // A file that has lost everything is sound, too.
    const bool isEmpty = !database.prepare("SELECT 1 FROM sqlite_master").step();
    // An empty file with a copy beside it goes to rescue; without a copy it is a new database.
    if (isEmpty ? !std::filesystem::exists(beside(kept, ".copy")) : !isMisdeclared(database, kept)) {
      database.run(kept.schema);
      if (isSound(database, kept)) {
        seal(database, kept);
        return database;
      }
    }
  } catch (const DatabaseError& error) {
    if (!error.damaged()) throw;
  }
  // Reached after a failed test as well as after a caught error. The database of the try block is
  // closed by now.
  rescue(kept);
  return Database(kept.path);
}

}  // namespace

// The base is built before kept, so openSound still reads file before it is moved from.
KeptDatabase::KeptDatabase(KeptFile file) : Database(openSound(file)), kept(std::move(file)) {
  if (!kept.path.empty()) copies = std::jthread([this](const std::stop_token& end) { keepCopies(end); });
}

KeptDatabase::~KeptDatabase() {
  if (kept.path.empty()) return;
  // The thread is joined before the last copy, so makeCopy does not run twice at once and
  // changesCopied needs no lock.
  copies.request_stop();
  copies.join();
  makeCopy();
}

void KeptDatabase::keepCopies(const std::stop_token& end) {
  std::mutex nobodys;
  std::unique_lock lock(nobodys);
  // Unlike a sleep, this wait ends at once on a stop request. It gives false when the ten minutes
  // are over, and a copy is due. The mutex guards nothing; the wait merely asks for one.
  std::condition_variable_any time;
  while (!time.wait_for(lock, end, timeBetweenCopies, [&] { return end.stop_requested(); })) makeCopy();
}

void KeptDatabase::makeCopy() {
  // changesCopied begins at -1, so the first call makes a copy even when nothing has been written.
  if (changes() == changesCopied) return;
  // Counted before the copying, so that whatever is written meanwhile makes the next call copy
  // again.
  const int copied = changes();
  const path fresh = beside(kept, ".copy.new");
  try {
    removeDatabase(fresh);
    {
      // Lives in a block of its own, to be closed before the file is renamed.
      Database copy(fresh);
      copyTo(copy);
      if (isMisdeclared(copy, kept) || !isSound(copy, kept)) throw std::runtime_error("it is damaged");
    }
    std::filesystem::rename(fresh, beside(kept, ".copy"));
    changesCopied = copied;
  } catch (const std::exception& failure) {
    // The earlier copy stays, and as changesCopied has not moved, the next call tries again.
    host::KorvaxLog("no copy of " + kept.path.string() + ": " + failure.what());
    removeDatabase(fresh);
  }
}

}  // namespace practice
