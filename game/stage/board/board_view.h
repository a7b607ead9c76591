// The board of the battle scene. Column 0 is on the left, row 0 far away.
#pragma once

#include <string>
#include <vector>

#include "game/stage/board/cell_view.h"

namespace game {

enum class SubstanceMode : int;

class GameBoardView : public Component {
 public:
  using Cells = std::vector<GameBoardCellView*>;
  static constexpr float PITCH = 3.16f;

  static GameBoardView* Instance();                     // the one made last; null when that is gone
  static GameBoardCellView* CellAt(Location location);  // of that one; null without a board, too
  static Vector3 PlaceOf(Location location);            // within the board

  void Initialize(int cols, int rows);
  void InitializeCell(int col, int row, const SpecialCell& special, Region owner, bool isNullCell, bool isCorner);
  // Both of these for a whole model, with a disc wherever it has one. Those of gimmicks are still switched off.
  void Build(const GameBoardModel& model);

  GameBoardCellView* GetCellByLocation(Location location) const;  // null for a hole, and off the board
  Cells AllCells() const;                                         // column by column
  void RemoveCell(GameBoardCellView& cell);

  void PutPieceWithChara(Location location, GamePiece* piece);
  void AttachChara(Location location, GameChara& chara, SubstanceMode mode);

  void HighlightCells(const Cells& cells);
  void BlinkCells(const Cells& blue, const Cells& orange, const Cells& red);  // red wins over orange over blue
  void RevertHighlights();                                                    // of all cells

 private:
  void OnCreate() override;
  bool Holds(Location location) const;
  static void Highlight(const Cells& cells, CellHighlight highlight);

  int cols_ = 0, rows_ = 0;
  std::vector<Handle<GameBoardCellView>> cells_;  // column by column
};

namespace GameBoardFactory {

GameBoardView& CreateGameBoard(SceneObject* parent);
GameBoardCellView& CreateEmptyCellView(const std::string& name = {});
GameChara& CreateChara(const std::string& name = {});
GamePiece& CreateGamePiece(const std::string& name = {});
SceneObject* CreateCellViewOwner(Region owner);  // null unless it is BLACK or WHITE

}  // namespace GameBoardFactory
}  // namespace game
