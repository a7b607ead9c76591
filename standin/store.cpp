#include "standin/store.h"

#include <sqlite3.h>

#include <memory>
#include <stdexcept>

namespace standin {
namespace {

class Statement {
 public:
  Statement(sqlite3* database, const char* text) : database_(database) {
    sqlite3_stmt* statement = nullptr;
    Check(sqlite3_prepare_v2(database, text, -1, &statement, nullptr));
    statement_.reset(statement);
  }

  Statement& Bind(std::string_view bytes) {
    Check(sqlite3_bind_blob64(statement_.get(), ++bound_, bytes.empty() ? "" : bytes.data(), bytes.size(),
                              SQLITE_STATIC));
    return *this;
  }
  Statement& Bind(std::optional<double> number) {
    ++bound_;
    if (number) Check(sqlite3_bind_double(statement_.get(), bound_, *number));
    return *this;
  }

  // The first value of the next row, if there is one.
  std::optional<std::string> Run() {
    if (Check(sqlite3_step(statement_.get())) != SQLITE_ROW) return std::nullopt;
    const auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement_.get(), 0));
    return bytes ? std::string(bytes, sqlite3_column_bytes(statement_.get(), 0)) : "";
  }

 private:
  int Check(int result) const {
    if (result == SQLITE_OK || result == SQLITE_ROW || result == SQLITE_DONE) return result;
    throw std::runtime_error(std::string("The world's store has failed: ") + sqlite3_errmsg(database_));
  }

  sqlite3* database_;
  std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> statement_{nullptr, sqlite3_finalize};
  int bound_ = 0;
};

}  // namespace

Store::Store(const std::string& file) {
  try {
    if (sqlite3_open(file.c_str(), &database_) != SQLITE_OK) throw std::runtime_error("Cannot open " + file);
    sqlite3_busy_timeout(database_, 2000);
    for (const char* text : {"PRAGMA journal_mode = WAL", "PRAGMA synchronous = NORMAL",
                             "CREATE TABLE IF NOT EXISTS kept (kind, key, value, until, PRIMARY KEY (kind, key))"}) {
      Statement(database_, text).Run();
    }
  } catch (...) {
    sqlite3_close(database_);
    throw;
  }
}

Store::~Store() {
  sqlite3_close(database_);
}

std::optional<std::string> Store::Get(std::string_view kind, std::string_view key) {
  return Statement(database_, "SELECT value FROM kept WHERE kind = ? AND key = ?").Bind(kind).Bind(key).Run();
}

void Store::Put(std::string_view kind, std::string_view key, std::string_view value, std::optional<double> keepUntil) {
  Statement(database_, "REPLACE INTO kept VALUES (?, ?, ?, ?)").Bind(kind).Bind(key).Bind(value).Bind(keepUntil).Run();
}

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
  Statement(database_, "DELETE FROM kept WHERE until < ?").Bind(now).Run();
}

Store::Transaction::Transaction(Store& store) : store_(store) {
  Statement(store_.database_, "BEGIN IMMEDIATE").Run();
}

Store::Transaction::~Transaction() {
  if (!sqlite3_get_autocommit(store_.database_)) sqlite3_exec(store_.database_, "ROLLBACK", nullptr, nullptr, nullptr);
}

void Store::Transaction::Commit() {
  Statement(store_.database_, "COMMIT").Run();
}

}  // namespace standin
