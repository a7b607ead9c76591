// Small values that outlive the program: one JSON file.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

// For the main thread. Changes stay in memory until Save.
class Preferences {
 public:
  // A missing file starts empty; so does a damaged one, which is reported and kept aside as "FILE.damaged". One that
  // cannot be read at all raises a FileError.
  explicit Preferences(std::string file);

  // A value of the other type reads as the default.
  std::string GetString(std::string_view key, std::string_view missing = "") const;
  int GetInt(std::string_view key, int missing = 0) const;
  bool HasKey(std::string_view key) const;
  bool HasLost(std::string_view key) const;  // it is missing, and stands in a damaged file that was kept aside

  void SetString(std::string_view key, std::string_view value) { Set(key, std::string(value)); }
  void SetInt(std::string_view key, int value) { Set(key, value); }
  void DeleteKey(std::string_view key);
  void DeleteAll();

  // These raise a FileError and keep the old file when it cannot be written.
  void Save();
  void SaveForGood();  // after a power cut they are these

 private:
  using Value = std::variant<std::string, int>;
  void Set(std::string_view key, Value value);
  std::string Text() const;
  std::string DamagedFile() const { return file_ + ".damaged"; }

  std::string file_;
  std::map<std::string, Value, std::less<>> values_;
  bool isChanged_ = false;
};

}  // namespace engine
