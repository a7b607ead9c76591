/*
 * Lays out the battle board as a grid of pooled cell views and finds them again by location.
 * Initialize gives the old cells back and sizes the table, and InitializeCell then fills one slot
 * at a time; Build does both from a model and puts the discs on top. Lookups, figures and
 * highlights go through that table, where an empty slot stands for a hole. The factory below makes
 * the board, cells, figures and discs from embedded resources.
 */
#include "game/stage/board/board_view.h"

#include "game/battle/board/board.h"
#include "game/stage/board/game_chara.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/pools/battle_pools.h"
#include "game/stage/pools/particles.h"
#include "game/stage/pools/resources.h"
#include "game/stage/sequence/piece_motions.h"
#include "game/stage/sequence/stage_state.h"

namespace game {
namespace {

struct LastBoard {
  Handle<GameBoardView> view;
};

template <class View>
View& CreateView(BattleEmbededResource resource, const std::string& name) {
  SceneObject& object = BattleEmbededResourceLoader::Instantiate(resource);
  // An empty name leaves the object the name it got from its resource.
  if (!name.empty()) object.name = name;
  return object.AddComponent<View>();
}

}  // namespace

void GameBoardView::OnCreate() {
  StageState<LastBoard>().view = this;
}

GameBoardView* GameBoardView::Instance() {
  return StageState<LastBoard>().view.Get();
}

GameBoardCellView* GameBoardView::CellAt(Location location) {
  return Instance() ? Instance()->GetCellByLocation(location) : nullptr;
}

// The middle of a grid of six by six is the origin, whatever Initialize was given. Location {0, 0}
// gives x = -2.5 * 3.16 = -7.9 and z = 7.9, and column 5 gives x = 7.9.
Vector3 GameBoardView::PlaceOf(Location location) {
  return {(static_cast<float>(location.Col) - 2.5f) * PITCH, 0, (2.5f - static_cast<float>(location.Row)) * PITCH};
}

void GameBoardView::Initialize(int cols, int rows) {
  // This must come before the new sizes are stored, since RemoveCell works out the slot with the
  // old rows_. AllCells hands out a copy, so slots may be emptied during the loop.
  for (GameBoardCellView* cell : AllCells()) RemoveCell(*cell);
  cols_ = cols, rows_ = rows;
  cells_.assign(static_cast<std::size_t>(cols) * rows, nullptr);
}

// Both axes must be checked before an index is made. With six rows, {0, 7} would give 0 * 6 + 7 =
// 7, which is the slot of {1, 1}.
bool GameBoardView::Holds(Location location) const {
  return location.Col >= 0 && location.Col < cols_ && location.Row >= 0 && location.Row < rows_;
}

void GameBoardView::InitializeCell(int col, int row, const SpecialCell& special, Region owner, bool isNullCell,
                                   bool isCorner) {
  if (cells_.empty()) throw std::logic_error("not initialized:" + Object().name);
  if (!Holds({col, row})) throw std::out_of_range("The board has no cell " + Location{col, row}.ToString());
  // A hole, or a pool that gives nothing, leaves the slot null, and the lookups then answer null
  // as they do off the board.
  GameBoardCellView* cell = isNullCell ? nullptr : BattleObjectPool::CellPool().New();
  if (!cell) return;
  cell->Initialize("(" + std::to_string(col) + "," + std::to_string(row) + ")", special, owner, isCorner);
  cell->Col = col, cell->Row = row;
  BattleParticleUtils::PlaceUnder(cell->Object(), Object(), PlaceOf({col, row}));
  cells_[col * rows_ + row] = cell;
}

void GameBoardView::Build(const GameBoardModel& model) {
  Initialize(Location::Width, Location::Height);
  for (const GameBoardCellModel& cell : model.AllCells()) {
    InitializeCell(cell.Col(), cell.Row(), cell.SpecialCellType(), cell.SpecialCellOwner(), cell.IsHole(),
                   cell.IsCorner);
    GamePiece* piece = cell.IsEmpty() ? nullptr : BattleObjectPool::PiecePool().New();
    if (!piece) continue;
    piece->SetRegion(cell.Region());
    piece->Object().SetActive(cell.GimmicIndex == 0);
    // The scale must be set before the piece is put down, because SetPiece reads it and passes it
    // on when it hangs the piece under the cell.
    piece->GetTransform().SetLocalScale(GamePieceBehaviour::PIECE_SCALE);
    PutPieceWithChara(cell.Location(), piece);
  }
}

GameBoardCellView* GameBoardView::GetCellByLocation(Location location) const {
  return Holds(location) ? cells_[location.Col * rows_ + location.Row].Get() : nullptr;
}

GameBoardView::Cells GameBoardView::AllCells() const {
  Cells all;
  for (const Handle<GameBoardCellView>& cell : cells_)
    if (cell) all.push_back(cell.Get());
  return all;
}

void GameBoardView::RemoveCell(GameBoardCellView& cell) {
  // The slot is emptied only if it still holds this very cell, so a stray cell with the same Col
  // and Row does not wipe out the one in use.
  if (GetCellByLocation(cell.Location()) == &cell) cells_[cell.Col * rows_ + cell.Row] = nullptr;
  cell.ReturnToPool();
}

void GameBoardView::PutPieceWithChara(Location location, GamePiece* piece) {
  if (GameBoardCellView* cell = GetCellByLocation(location)) cell->SetPiece(piece);
}

void GameBoardView::AttachChara(Location location, GameChara& chara, SubstanceMode mode) {
  if (GameBoardCellView* cell = GetCellByLocation(location)) cell->SetChara(&chara);
  chara.ValidateRotation(mode);
}

void GameBoardView::Highlight(const Cells& cells, CellHighlight highlight) {
  for (GameBoardCellView* cell : cells)
    if (cell) cell->Highlight(highlight);
}

void GameBoardView::HighlightCells(const Cells& cells) {
  Highlight(cells, CellHighlight::FLAT);
}

void GameBoardView::BlinkCells(const Cells& blue, const Cells& orange, const Cells& red) {
  // A cell carries one marker at a time, so for a cell in several lists the last call decides. The
  // order of these three calls is the ranking.
  Highlight(blue, CellHighlight::BLINK_BLUE);
  Highlight(orange, CellHighlight::BLINK_ORANGE);
  Highlight(red, CellHighlight::BLINK_RED);
}

void GameBoardView::RevertHighlights() {
  for (GameBoardCellView* cell : AllCells()) cell->RemoveHighlight();
}

namespace GameBoardFactory {

GameBoardView& CreateGameBoard(SceneObject* parent) {
  auto& board = CreateView<GameBoardView>(BattleEmbededResource::GameBoardView, {});
  board.Object().SetParent(parent, false);
  // Cells are placed in the board's own space, so this turn carries them along and PlaceOf need
  // not know of it.
  board.GetTransform().SetLocalEuler({0, 135, 0});
  return board;
}

GameBoardCellView& CreateEmptyCellView(const std::string& name) {
  return CreateView<GameBoardCellView>(BattleEmbededResource::GameBoardCellView, name);
}

GameChara& CreateChara(const std::string& name) {
  return CreateView<GameChara>(BattleEmbededResource::GameChara, name);
}

GamePiece& CreateGamePiece(const std::string& name) {
  return CreateView<GamePiece>(BattleEmbededResource::GamePiece, name);
}

SceneObject* CreateCellViewOwner(Region owner) {
  if (owner != Region::BLACK && owner != Region::WHITE) return nullptr;
  return SpecialCellLoader::Instantiate(owner == Region::BLACK ? "Cell_BLACKONLY" : "Cell_WHITEONLY");
}

}  // namespace GameBoardFactory
}  // namespace game
