// The boards of the coming or running battle.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/describe.h"
#include "engine/base/json.h"
#include "game/battle/fwd.h"

namespace game {

struct GameBoardRegistry {
  std::shared_ptr<GameBoardModel> CurrentGameBoard;
  std::vector<std::string> PvEGameBoards;  // of all waves of a battle against the computer, as JSON

  void RegisterPvE(const JsonNode& boards);
  JsonNode Definition(std::string_view boardId) const;  // missing for the standard board
  void InitializePvE(std::string_view boardId);         // the first of that id; without one the standard board

  void Describe(Members& m);
};

}  // namespace game
