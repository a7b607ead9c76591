#include "game/battle/setup/game_board_registry.h"

#include "game/battle/board/board.h"

namespace game {

void GameBoardRegistry::RegisterPvE(const JsonNode& boards) {
  PvEGameBoards.clear();
  for (const JsonNode& board : boards.Items()) PvEGameBoards.push_back(board.Write());
}

void GameBoardRegistry::InitializePvE(std::string_view boardId) {
  for (const std::string& text : PvEGameBoards) {
    const JsonNode board = JsonNode::Parse(text);
    if (board["id"].Value() != boardId) continue;
    CurrentGameBoard = std::make_shared<GameBoardModel>(board);
    return;
  }
  CurrentGameBoard = std::make_shared<GameBoardModel>(JsonNode());
}

void GameBoardRegistry::Describe(Members& m) {
  m("CurrentGameBoard", CurrentGameBoard)("PvEGameBoards", PvEGameBoards);
}

}  // namespace game
