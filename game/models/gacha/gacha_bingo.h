// The bingo sheet of a gacha: 3 x 3 cells with small rewards, of which each draw opens one. Three in a line are a
// bingo.
#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "game/definitions/rewards/result_messages.h"

namespace game {

struct ImmutableGachaBingoModel {
  enum class Type { NONE, REACH, BINGO };  // a reach: two of three cells are open
  static constexpr int CELLS = 9;
  using Line = std::array<int, 3>;

  std::string Id, Name, ShortName, Banner1URL, Banner2URL, DescURL;
  std::vector<ImmutableRewardModel> BingoRewards;  // for a line
  int Times, SheetNumber;
  std::vector<ImmutableRewardModel> RewardLayout;  // of each cell
  std::vector<int> GotLayout;                      // above 0: open before this draw
  int GotLocation;                                 // that this draw has opened; -1: none
  bool IsBingo;
  Type BingoType = Type::NONE;
  std::vector<int> CurrentGotLayout;  // with the cell of this draw; empty without one

  // The sheet of the one-more gacha has numbers in its cells, and a message for the one that opens.
  bool IsOneMore = false;
  std::vector<int> OneMoreLayout;
  std::optional<ResultMessageModel> ResultMessage;

  ImmutableGachaBingoModel(const JsonNode& node, const RewardReader& reader, bool isOneMore = false);

  bool Exists() const { return !GotLayout.empty(); }  // there are cells to show
  std::vector<Line> GetReachLines() const { return GetFilledLines(2); }
  std::vector<Line> GetFilledLines(int filledCount) const;
  std::vector<int> GetBingoLayout() const;  // the cells of complete lines, each once
};

}  // namespace game
