/*
 * Reads a bingo sheet and works out whether the latest draw made a bingo, a reach or neither, and
 * which lines are filled. The constructor lays the cell of the draw over the earlier ones in
 * CurrentGotLayout; the line queries read that layout, and the constructor itself uses them to
 * find a reach.
 */
#include "game/models/gacha/gacha_bingo.h"

#include <algorithm>

#include "game/models/shared/record_reading.h"

namespace game {
namespace {

// Cells are numbered row by row from 0; the rows come first, then the columns and the two
// diagonals.
constexpr std::array<ImmutableGachaBingoModel::Line, 8> LINES{
    {{0, 1, 2}, {3, 4, 5}, {6, 7, 8}, {0, 3, 6}, {1, 4, 7}, {2, 5, 8}, {0, 4, 8}, {2, 4, 6}}};

// Surplus numbers are cut off, but a short list stays short, so its users check the size.
std::vector<int> ReadNumbers(const JsonNode& array) {
  std::vector<int> numbers;
  for (const JsonNode& item : array.Items()) numbers.push_back(TryReadNumber<int>(item.Value()).value_or(0));
  if (numbers.size() > ImmutableGachaBingoModel::CELLS) numbers.resize(ImmutableGachaBingoModel::CELLS);
  return numbers;
}

}  // namespace

ImmutableGachaBingoModel::ImmutableGachaBingoModel(const JsonNode& node, const RewardReader& reader, bool isOneMore)
    : Id(node["bingo_id"].Value()),
      Name(node["name"].Value()),
      ShortName(node["short_name"].Value()),
      Banner1URL(node["banner1_url"].Value()),
      Banner2URL(node["banner2_url"].Value()),
      DescURL(node["desc_url"].Value()),
      Times(AppModel::ParseJSONValue(node, "times", -1)),
      SheetNumber(AppModel::ParseJSONValue(node, "sheet_no", -1)),
      GotLayout(ReadNumbers(node["got_layout"])),
      GotLocation(AppModel::ParseJSONValue(node, "got_location", -1)),
      IsBingo(AppModel::ParseJSONValue(node, "is_bingo", false)),
      IsOneMore(isOneMore) {
  const JsonNode& bingoReward = node["bingo_reward"];
  if (bingoReward.Kind() == JsonKind::Object)
    BingoRewards.emplace_back(bingoReward, reader);
  else
    BingoRewards = ReadRecords<ImmutableRewardModel>(bingoReward, reader);
  for (const JsonNode& cell : node["sheet_layout"].Items()) {
    if (cell.Has("reward_type")) RewardLayout.emplace_back(cell, reader);
  }
  // Keeps the index used below inside GotLayout. The cast matters: compared as unsigned, -1 would
  // be a huge number.
  if (GotLocation >= static_cast<int>(GotLayout.size())) GotLocation = -1;
  if (IsBingo) BingoType = Type::BINGO;
  if (GotLocation >= 0) {
    CurrentGotLayout = GotLayout;
    CurrentGotLayout[GotLocation] = 10;
    if (!IsBingo && !GetReachLines().empty()) BingoType = Type::REACH;
  }
  if (!IsOneMore) return;
  OneMoreLayout = ReadNumbers(node["sheet_layout"]);
  if (const JsonNode& message = node["message"][0]) ResultMessage.emplace(message, reader);
  const bool isBlank =
      GotLocation >= 0 && GotLocation < static_cast<int>(OneMoreLayout.size()) && OneMoreLayout[GotLocation] == 0;
  // Opening a cell that holds 0 takes back a reach, but leaves a bingo.
  if (BingoType == Type::REACH && isBlank) BingoType = Type::NONE;
}

std::vector<ImmutableGachaBingoModel::Line> ImmutableGachaBingoModel::GetFilledLines(int filledCount) const {
  std::vector<Line> found;
  if (CurrentGotLayout.size() < CELLS) return found;
  std::ranges::copy_if(LINES, std::back_inserter(found), [&](const Line& line) {
    // The count must match exactly, so a complete line isn't also a reach.
    return std::ranges::count_if(line, [this](int cell) { return CurrentGotLayout[cell] > 0; }) == filledCount;
  });
  return found;
}

std::vector<int> ImmutableGachaBingoModel::GetBingoLayout() const {
  std::vector<int> cells;
  for (const Line& line : GetFilledLines(3)) {
    for (int cell : line) {
      // Crossing lines share a cell: the row 0, 1, 2 and the column 0, 3, 6 give 0, 1, 2, 3, 6.
      if (std::ranges::find(cells, cell) == cells.end()) cells.push_back(cell);
    }
  }
  return cells;
}

}  // namespace game
