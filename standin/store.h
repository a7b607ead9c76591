// What the world remembers: values by kind and key, in one SQLite file. For one thread at a time.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct sqlite3;

namespace standin {

// What fails raises a std::runtime_error.
class Store {
 public:
  explicit Store(const std::string& file);
  // That file, for its first user. If it was damaged or lost, it is now as it was when this was last called.
  static std::string Mended(const std::string& file);
  ~Store();
  Store(const Store&) = delete;

  std::optional<std::string> Get(std::string_view kind, std::string_view key);
  void Put(std::string_view kind, std::string_view key, std::string_view value, std::optional<double> keepUntil = {});
  std::vector<std::string> Keys(std::string_view kind);  // in order
  void Erase(std::string_view kind, std::string_view key);
  void EraseAllOf(std::string_view key);  // of every kind
  // What had run out when this was last asked, too: the clock may be ahead today.
  void ForgetOutdated(double now);

  // Unless it is committed, nothing of what was written during its life has happened.
  class Transaction {
   public:
    explicit Transaction(Store& store);
    ~Transaction();
    Transaction(const Transaction&) = delete;
    void Commit();

   private:
    Store& store_;
  };

 private:
  static bool IsSound(const std::string& file);
  void Open(const std::string& file);
  void Close();

  sqlite3* database_ = nullptr;
};

}  // namespace standin
