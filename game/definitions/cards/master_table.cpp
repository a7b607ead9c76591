/*
 * Parses a text table into rows and hands out their cells by column name. Standard values come
 * first, then the line of column names, then the rows. Text notes each name asked for, so that
 * Read can report names in the file that no one used.
 */
#include "game/definitions/cards/master_table.h"

#include <algorithm>

#include "engine/base/files.h"
#include "engine/base/text.h"

namespace game {

MasterTable::MasterTable(std::string file) : file_(std::move(file)) {
  if (!FileExists(file_)) return;
  int number = 0;
  for (const std::string& line : Split(ReadFile(file_), "\n")) {
    // Skipped lines are counted too, so errors name the true line.
    ++number;
    if (IsBlank(line) || line.starts_with('#')) continue;
    std::vector<std::string> cells = Split(line, " | ");
    for (std::string& cell : cells) cell = Trim(cell);
    // A heading therefore needs at least two columns.
    if (columns_.empty() && cells.size() == 1) {
      const std::size_t equals = line.find('=');
      if (equals == std::string::npos) Fail(number, "expected \"Name = value\" or the names of columns");
      standards_[std::string(Trim(line.substr(0, equals)))] = Trim(line.substr(equals + 1));
    } else if (columns_.empty()) {
      columns_ = std::move(cells);
    } else {
      if (cells.size() > columns_.size()) Fail(number, "there are more cells than columns");
      rows_.push_back({number, std::move(cells)});
    }
  }
}

void MasterTable::Read(const std::function<void()>& read) {
  for (row_ = 0; row_ < rows_.size(); ++row_) read();
  // Without rows nothing was asked for, and every name would fail the check.
  if (rows_.empty()) return;
  for (const std::string& column : columns_) CheckName(column);
  for (const auto& [name, value] : standards_) CheckName(name);
}

// Takes the row's cell, then the standard value, then `missing`; short rows and unknown columns
// fall through. Valid only inside the callback of Read.
std::string MasterTable::Text(const std::string& name, const std::string& missing) {
  asked_.insert(name);
  const auto column = static_cast<std::size_t>(std::ranges::find(columns_, name) - columns_.begin());
  const std::vector<std::string>& cells = rows_[row_].cells;
  if (column < cells.size() && !cells[column].empty()) return cells[column];
  const auto standard = standards_.find(name);
  return standard == standards_.end() ? missing : standard->second;
}

void MasterTable::CheckName(const std::string& name) const {
  if (!asked_.contains(name)) Fail(1, "there is no such column: " + name);
}

void MasterTable::Fail(int line, std::string_view what) const {
  throw std::invalid_argument(file_ + ":" + NumberText(line) + ": " + std::string(what));
}

}  // namespace game
