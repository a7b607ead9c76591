// Reads a table of content/master (its README tells how they are written).
//
//   MasterTable levels(folder + "/levels.txt");
//   levels.Read([&] { rows.push_back({levels.Text("Id"), levels.Value<int>("Level")}); });
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/number_text.h"
#include "game/base/names.h"

namespace game {

// A mistake raises std::invalid_argument, which names file and line.
class MasterTable {
 public:
  explicit MasterTable(std::string file);  // empty when there is no such file

  // Calls `read` for each row, in which the functions below give the row's values.
  void Read(const std::function<void()>& read);

  std::size_t Number() const { return row_ + 1; }

  std::string Text(const std::string& name, const std::string& missing = "");

  template <class T>
  T Value(const std::string& name, T missing = {}) {
    const std::string text = Text(name);
    if (text.empty()) return missing;
    const std::optional<T> value = TryReadNumber<T>(text);
    if (!value) Fail(rows_[row_].line, name + " is no such value: " + text);
    return *value;
  }

  template <class T>
  std::optional<T> Optional(const std::string& name) {
    return Text(name).empty() ? std::nullopt : std::optional<T>(Value<T>(name));
  }

  template <NamedEnum E>
  int Member(const std::string& name) {
    const std::string text = Text(name);
    if (text.empty()) return 0;
    const std::optional<E> member = EnumNamed<E>(text);
    if (!member) Fail(rows_[row_].line, name + " knows no " + text);
    return static_cast<int>(*member);
  }

  [[noreturn]] void Fail(std::string_view what) const { Fail(rows_[row_].line, what); }

 private:
  struct Row {
    int line;
    std::vector<std::string> cells;
  };

  void CheckName(const std::string& name) const;
  [[noreturn]] void Fail(int line, std::string_view what) const;

  std::string file_;
  std::map<std::string, std::string> standards_;
  std::vector<std::string> columns_;
  std::vector<Row> rows_;
  std::size_t row_ = 0;
  std::set<std::string> asked_;
};

}  // namespace game
