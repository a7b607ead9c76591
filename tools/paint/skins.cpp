/*
 * Turns the table of profile skins into text descriptions of pictures, sorted into folders below
 * the target. DescribeSkins reads the rows through RowsOf and CellsOf and passes names and pattern
 * calls to one Describer, whose methods all end in Write. There the pattern file of the content
 * folder is copied in front of the picture that uses it. Errors are thrown and leave behind the
 * descriptions written so far.
 */
#include "tools/paint/skins.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <stdexcept>
#include <vector>

namespace paint {
namespace {

std::string TextOfFile(const std::string& file) {
  std::ifstream in(file);
  if (!in) throw std::runtime_error(file + " cannot be read");
  return {std::istreambuf_iterator<char>(in), {}};
}

// Splits at the bars and trims spaces, but no other blanks. A bar at the end of the line adds an
// empty cell, so "a | b |" gives three.
std::vector<std::string> CellsOf(const std::string& line) {
  std::vector<std::string> cells;
  for (std::size_t from = 0, to = 0; to != std::string::npos; from = to + 1) {
    to = line.find('|', from);
    std::string cell = line.substr(from, to - from);
    // For a cell of nothing but spaces, npos + 1 wraps to 0 and the whole cell is erased.
    cell.erase(cell.find_last_not_of(' ') + 1);
    cell.erase(0, std::min(cell.find_first_not_of(' '), cell.size()));
    cells.push_back(std::move(cell));
  }
  return cells;
}

// By the names of their columns.
std::vector<std::map<std::string, std::string>> RowsOf(const std::string& file) {
  std::ifstream in(file);
  if (!in) throw std::runtime_error(file + " cannot be read");
  std::vector<std::string> columns;
  std::vector<std::map<std::string, std::string>> rows;
  for (std::string line; std::getline(in, line);) {
    if (line.empty() || line[0] == '#') continue;
    const std::vector<std::string> cells = CellsOf(line);
    if (columns.empty()) {
      columns = cells;
      continue;
    }
    if (cells.size() != columns.size()) throw std::runtime_error(file + ": this row is too short or too long: " + line);
    // The right side is evaluated before the new key is inserted, so the size of the row is the
    // index of the current cell: 0 for the first column, 1 for the second. This relies on column
    // names being distinct.
    for (auto& row = rows.emplace_back(); const std::string& column : columns) row[column] = cells[row.size()];
  }
  return rows;
}

class Describer {
 public:
  Describer(std::string content, std::string target) : content_(std::move(content)), target_(std::move(target)) {}

  // `patterns` selects both the pattern file and the size, and one without an entry in SIZES
  // throws. It is separate from `kind` because the folder base_bg uses the patterns of "base".
  void Describe(const std::string& kind, const std::string& name, const std::string& patterns,
                const std::string& shapes) {
    const std::string size = SIZES.at(patterns);
    const std::string folder = kind + "/" + name;
    Write(folder, name + " " + size, patterns, shapes);
    Write(folder + "_thumb", name + "_thumb 154 154 of " + size, patterns, shapes);
  }

  // The title picture must come first, since it brings the patterns for the shared file. `colours`
  // keeps its leading blank: the look "Stripe red" becomes "use StripeLine red".
  void DescribeLines(const std::string& id, const std::string& look, const std::string& colours) {
    const std::string name = "profile_" + id;
    Write("profile/" + name, name + "titlebg 188 24", "profile", "  use " + look + "Line" + colours + "\n");
    Write("profile/" + name, name + "textbg 376 38", "", "  use TextLine\n");
  }

 private:
  // Several pictures of one folder lie in one description, of which the first brings the patterns.
  void Write(const std::string& folder, const std::string& head, const std::string& patterns,
             const std::string& shapes) {
    std::filesystem::create_directories(target_ + "/profilecard/" + folder);
    // Appending keeps the first picture when DescribeLines writes the second; a description that
    // already exists is extended, not replaced.
    std::ofstream out(target_ + "/profilecard/" + folder + "/pictures.txt", std::ios::app);
    if (!patterns.empty()) out << TextOfFile(content_ + "/skins/" + patterns + ".txt");
    out << "\npicture " << head << "\n" << shapes;
    if (!out) throw std::runtime_error("The pictures of " + folder + " cannot be written");
  }

  const std::map<std::string, std::string> SIZES = {
      {"base", "900 500"}, {"name", "440 100"}, {"profile", "400 452"}, {"frame", "900 500"}};
  std::string content_, target_;
};

}  // namespace

void DescribeSkins(const std::string& content, const std::string& target) {
  Describer describer(content, target);
  constexpr int HIGHEST_GRADE = 5;
  for (int grade = 1; grade <= HIGHEST_GRADE; ++grade) {
    const std::string number = std::to_string(grade);
    describer.Describe("base_bg", "base_bg_grade" + number, "base", "  use Rim" + number + "\n");
  }
  for (const auto& row : RowsOf(content + "/master/profile_skins.txt")) {
    const std::string &kind = row.at("Category"), &id = row.at("Id"), &look = row.at("Look");
    // A look without a blank is all name, and its colours are empty.
    const std::size_t blank = std::min(look.find(' '), look.size());
    for (int grade = 1; grade <= std::stoi(row.at("Grades")); ++grade) {
      std::string title = kind;
      // Works only for a category that starts with a small letter: "frame" at grade 2 uses
      // FrameGrade2.
      title[0] = static_cast<char>(title[0] - 'a' + 'A');
      const std::string number = std::to_string(grade);
      describer.Describe(kind, kind + "_" + id + "grade" + number, kind,
                         "  use " + look + "\n  use " + title + "Grade" + number + "\n");
    }
    // Once per row, outside the loop, as the lines do not depend on the grade.
    if (kind == "profile") describer.DescribeLines(id, look.substr(0, blank), look.substr(blank));
  }
}

}  // namespace paint
