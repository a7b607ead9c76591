/*
 * Keeps byte strings in one SQLite table and turns SQLite's result codes into exceptions. A call
 * prepares a Statement, binds its arguments in the order of the question marks, steps it and
 * finalizes it, so none is left when the connection closes. Mended has to run before the lasting
 * Store opens the file, as it may move that file away or put the copy in its place. A Transaction
 * works on its Store's own connection, so what that Store writes meanwhile belongs to it.
 */
#include "standin/store.h"

#include <sqlite3.h>

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <memory>
#include <stdexcept>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "standin/names.h"

namespace standin {
namespace {

// Kept apart from other failures so that IsSound answers false for a broken file alone. A locked
// file or a full disk passes through it, and Mended does not set a good file aside.
struct DamagedError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

class Statement {
 public:
  Statement(sqlite3* database, const char* text) : database_(database) {
    sqlite3_stmt* statement = nullptr;
    Check(sqlite3_prepare_v2(database, text, -1, &statement, nullptr));
    statement_.reset(statement);
  }

  // SQLITE_STATIC makes no copy: the bytes must live until the last Run. Kinds and keys are bound
  // as blobs, which SQLite holds unequal to text, so a literal like 'world' in a query would find
  // nothing. A null pointer would bind NULL, hence the "" for empty bytes.
  Statement& Bind(std::string_view bytes) {
    Check(sqlite3_bind_blob64(statement_.get(), ++bound_, bytes.empty() ? "" : bytes.data(), bytes.size(),
                              SQLITE_STATIC));
    return *this;
  }
  // Without a number the parameter stays NULL, but its place is still counted.
  Statement& Bind(std::optional<double> number) {
    ++bound_;
    if (number) Check(sqlite3_bind_double(statement_.get(), bound_, *number));
    return *this;
  }

  // The first value of the next row, if there is one.
  std::optional<std::string> Run() {
    if (Check(sqlite3_step(statement_.get())) != SQLITE_ROW) return std::nullopt;
    // SQLite gives a null pointer for an empty blob, too, so an empty value comes back as "" and
    // not as a missing row.
    const auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement_.get(), 0));
    return bytes ? std::string(bytes, sqlite3_column_bytes(statement_.get(), 0)) : "";
  }

 private:
  int Check(int result) const {
    if (result == SQLITE_OK || result == SQLITE_ROW || result == SQLITE_DONE) return result;
    const std::string failure = std::string("The world's store has failed: ") + sqlite3_errmsg(database_);
    if (result == SQLITE_NOTADB || result == SQLITE_CORRUPT) throw DamagedError(failure);
    // A full disk can also show as a plain I/O error, so the system's error number is asked as
    // well.
    if (result == SQLITE_FULL || sqlite3_system_errno(database_) == ENOSPC)
      throw FileError(failure, sqlite3_db_filename(database_, "main"), ENOSPC);
    throw std::runtime_error(failure);
  }

  sqlite3* database_;
  std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> statement_{nullptr, sqlite3_finalize};
  int bound_ = 0;
};

// Until the move only the ".new" file is written, so a copy that breaks off leaves the earlier one
// whole.
void Copy(const std::string& from, const std::string& to) {
  std::filesystem::copy_file(from, to + ".new", std::filesystem::copy_options::overwrite_existing);
  MoveFile(to + ".new", to);
}

}  // namespace

// An empty one has lost all.
bool Store::IsSound(const std::string& file) {
  // Opening would create a missing file.
  if (!FileExists(file)) return false;
  try {
    const Store store(file);
    return Statement(store.database_, "PRAGMA quick_check(1)").Run() == "ok" &&
           Statement(store.database_, "SELECT 1 FROM kept").Run();
  } catch (const DamagedError& error) {
    LogWarning(error.what());
    return false;
  }
}

// As nobody else has the file open, all is in it once it is closed.
std::string Store::Mended(const std::string& file) {
  const std::string copy = file + ".kept";
  if (IsSound(file)) {
    try {
      Copy(file, copy);
    } catch (const std::runtime_error& error) {  // the disk is full
      LogWarning(std::string("The world's copy is an old one: ") + error.what());
    }
    return file;
  }
  if (FileExists(file)) MoveFile(file, file + ".damaged");
  // SQLite could replay a log left from the damaged file into the one that takes its place.
  for (const char* rest : {"-wal", "-shm"}) DeleteFile(file + rest);
  if (!IsSound(copy)) return file;
  LogWarning(file + " was damaged or lost. The world goes on as it was at its last start.");
  Copy(copy, file);
  return file;
}

Store::Store(const std::string& file) {
  // A constructor that throws gets no destructor call, and sqlite3_open can leave a handle even
  // when it fails.
  try {
    Open(file);
  } catch (...) {
    Close();
    throw;
  }
}

Store::~Store() {
  Close();
}

void Store::Close() {
  sqlite3_close(std::exchange(database_, nullptr));
}

void Store::Open(const std::string& file) {
  if (sqlite3_open(file.c_str(), &database_) != SQLITE_OK) throw std::runtime_error("Cannot open " + file);
  sqlite3_busy_timeout(database_, 2000);
  // After a power cut, all that was answered is there: the players' devices remember it, too.
  for (const char* text : {"PRAGMA journal_mode = WAL", "PRAGMA synchronous = FULL",
                           "CREATE TABLE IF NOT EXISTS kept (kind, key, value, until, PRIMARY KEY (kind, key))"}) {
    Statement(database_, text).Run();
  }
}

std::optional<std::string> Store::Get(std::string_view kind, std::string_view key) {
  return Statement(database_, "SELECT value FROM kept WHERE kind = ? AND key = ?").Bind(kind).Bind(key).Run();
}

// IS NOT compares NULL like a value. With <>, a change of until from NULL to 5 would yield NULL
// and be lost.
void Store::Put(std::string_view kind, std::string_view key, std::string_view value, std::optional<double> keepUntil) {
  // What is the same costs no write, and a request that changes nothing does not wait for the disk.
  constexpr const char* PUT =
      "INSERT INTO kept VALUES (?, ?, ?, ?) ON CONFLICT DO UPDATE SET value = excluded.value, until = excluded.until "
      "WHERE value IS NOT excluded.value OR until IS NOT excluded.until";
  Statement(database_, PUT).Bind(kind).Bind(key).Bind(value).Bind(keepUntil).Run();
}

// The order is that of the bytes: "10" comes before "9".
std::vector<std::string> Store::Keys(std::string_view kind) {
  Statement rows(database_, "SELECT key FROM kept WHERE kind = ? ORDER BY key");
  rows.Bind(kind);
  std::vector<std::string> keys;
  while (std::optional<std::string> key = rows.Run()) keys.push_back(std::move(*key));
  return keys;
}

void Store::Erase(std::string_view kind, std::string_view key) {
  Statement(database_, "DELETE FROM kept WHERE kind = ? AND key = ?").Bind(kind).Bind(key).Run();
}

void Store::EraseAllOf(std::string_view key) {
  Statement(database_, "DELETE FROM kept WHERE key = ?").Bind(key).Run();
}

void Store::ForgetOutdated(double now) {
  const std::optional<std::string> last = Get("world", "last tidied");
  // A value goes once its time lies before both this call and the last. With the last at 1000 and
  // now 5000, what ran out at 3000 stays; a next call at 1200 spares it again. The first call
  // deletes nothing that ends at 0 or later.
  const double outdated = last ? std::min(now, ReadNumber<double>(*last)) : 0;
  Statement(database_, "DELETE FROM kept WHERE until < ?").Bind(outdated).Run();
  Put("world", "last tidied", NumberText(now));
}

Store::Transaction::Transaction(Store& store) : store_(store) {
  // IMMEDIATE takes the write lock at once, so waiting for another writer happens here and not at
  // the first write. Transactions cannot be nested.
  Statement(store_.database_, "BEGIN IMMEDIATE").Run();
}

Store::Transaction::~Transaction() {
  // Autocommit is on again after a commit, or when SQLite has rolled back by itself. After a
  // COMMIT that failed and left the transaction open, this undoes it. The result goes unchecked,
  // since a destructor must not throw.
  if (!sqlite3_get_autocommit(store_.database_)) sqlite3_exec(store_.database_, "ROLLBACK", nullptr, nullptr, nullptr);
}

void Store::Transaction::Commit() {
  Statement(store_.database_, "COMMIT").Run();
}

}  // namespace standin
