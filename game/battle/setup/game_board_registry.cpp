/*
 * Stores the boards of a battle as JSON text and builds the current board from the one whose id is
 * asked for.
 */
#include "game/battle/setup/game_board_registry.h"

#include "game/battle/board/board.h"

namespace game {

void GameBoardRegistry::RegisterPvE(const JsonNode& boards) {
  PvEGameBoards.clear();
  for (const JsonNode& board : boards.Items()) PvEGameBoards.push_back(board.Write());
}

JsonNode GameBoardRegistry::Definition(std::string_view boardId) const {
  // Parses the texts anew at each call and stops at the first match. When no id fits, the empty
  // node returned makes InitializePvE build the standard board.
  for (const std::string& text : PvEGameBoards) {
    if (const JsonNode board = JsonNode::Parse(text); board["id"].Value() == boardId) return board;
  }
  return {};
}

void GameBoardRegistry::InitializePvE(std::string_view boardId) {
  CurrentGameBoard = std::make_shared<GameBoardModel>(Definition(boardId));
}

void GameBoardRegistry::Describe(Members& m) {
  m("CurrentGameBoard", CurrentGameBoard)("PvEGameBoards", PvEGameBoards);
}

}  // namespace game
