// Small values that outlive the program: one JSON file.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

// For the main thread. Changes stay in memory until Save.
class Preferences {
 public:
  // A damaged file is reported and kept aside as "FILE.damaged". In its place, and in that of a missing or an older
  // one, stands what was last saved for good, or nothing. A file that cannot be read at all raises a FileError.
  explicit Preferences(std::string file);

  // A value of the other type reads as the default.
  std::string GetString(std::string_view key, std::string_view missing = "") const;
  int GetInt(std::string_view key, int missing = 0) const;
  bool HasKey(std::string_view key) const;
  bool HasLost(std::string_view key) const;  // it is missing, and stands in a damaged file that was kept aside

  void SetString(std::string_view key, std::string_view value) { Set(key, std::string(value)); }
  void SetInt(std::string_view key, int value) { Set(key, value); }
  void DeleteKey(std::string_view key);
  void DeleteAll(const std::function<bool(std::string_view key)>& stays = nullptr);

  // These raise a FileError and keep the old file when it cannot be written.
  void Save();
  void SaveForGood();  // after a power cut they are these, and they outlive damage to the file

 private:
  using Value = std::variant<std::string, int>;
  struct Contents {
    std::map<std::string, Value, std::less<>> values;
    int saves = 0;
  };
  static Contents Parse(std::string_view text);
  static Contents Read(const std::string& file);
  void Set(std::string_view key, Value value);
  std::string NextText();
  static std::string Damaged(const std::string& file) { return file + ".damaged"; }
  std::string SecondFile() const { return file_ + ".kept"; }

  std::string file_;
  std::map<std::string, Value, std::less<>> values_;
  int saves_ = 0;  // tells which of two files is the newer one
  bool isChanged_ = false;
};

}  // namespace engine
