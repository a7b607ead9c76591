/*
 * Keeps the 36 cells together with bit masks of the black pieces, the white pieces and the holes,
 * and answers the rules' questions from whichever suits. The masks are derived from the cells:
 * Attach rebuilds them after construction, copying or reading, and Moved updates one cell's bits.
 * PutPiece checks a placement with TestPuttingPiece before it changes anything, and returns the
 * lines that Undo can turn back. The functions at the end judge places by their position.
 */
#include "game/battle/board/board.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "engine/base/json.h"
#include "game/battle/board/invalid_place_exception.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// Played on when a battle brings no board of its own: four corners, two pieces of each side in the middle.
constexpr std::string_view StandardBoard =
    R"({"pe":1,"w":300,"id":0,"b":[{"k":1.0},{},{},{},{},{"k":1.0},{},{},{},{},{},{},{},{},{"v":"W"},{"v":"B"},{},{},)"
    R"({},{},{"v":"B"},{"v":"W"},{},{},{},{},{},{},{},{},{"k":1.0},{},{},{},{},{"k":1.0}]})";

std::string PlaceText(Location location) {
  return std::to_string(location.Col) + "," + std::to_string(location.Row);
}

}  // namespace

GameBoardModel::GameBoardModel() {
  for (int i = 0; i < Location::Cells; ++i) cells_[i] = GameBoardCellModel(Location::At(i));
  Attach();
}

GameBoardModel::GameBoardModel(const JsonNode& board) {
  // Parsed once, at the first board built from JSON, and then shared.
  static const JsonNode Standard = JsonNode::Parse(StandardBoard);
  const JsonNode& used = board == nullptr || board.Kind() == JsonKind::Null ? Standard : board;
  const JsonNode cells = used["b"];
  // Checked before the loop, which reads exactly this many entries.
  if (cells.Count() != Location::Cells) {
    throw std::invalid_argument("a board has 36 cells, not " + std::to_string(cells.Count()));
  }
  for (int i = 0; i < Location::Cells; ++i) cells_[i] = GameBoardCellModel::Create(cells[i], Location::At(i));
  Attach();
}

GameBoardModel::GameBoardModel(const GameBoardModel& other)
    : FilledCells_AtTurnStart(other.FilledCells_AtTurnStart), cells_(other.cells_) {
  // Each cell points to its board, so copied cells must be turned to this one, or their changes
  // would reach the board they came from.
  Attach();
}

GameBoardModel& GameBoardModel::operator=(const GameBoardModel& other) {
  FilledCells_AtTurnStart = other.FilledCells_AtTurnStart;
  cells_ = other.cells_;
  Attach();
  return *this;
}

void GameBoardModel::Attach() {
  black_ = white_ = holes_ = 0;
  for (GameBoardCellModel& cell : cells_) {
    // The address of this board is stored here, so a board must not be moved in memory byte by
    // byte.
    cell.board_ = this;
    const CellBits bit = BitOf(cell.Location());
    if (cell.IsHole()) holes_ |= bit;
    Moved(cell.Location(), cell.Region());
  }
}

void GameBoardModel::Moved(Location location, Region region) {
  const CellBits bit = BitOf(location);
  // Both bits are cleared first, so a cell is never in both masks, and a region that is neither
  // black nor white leaves it without a piece. Cell (2, 2) has bit 2 + 2 * 8 = 18.
  black_ &= ~bit;
  white_ &= ~bit;
  if (region == Region::BLACK) black_ |= bit;
  if (region == Region::WHITE) white_ |= bit;
}

GameBoardCellModel& GameBoardModel::GetCellByLocation(Location location) {
  if (!location.IsOnBoard()) throw std::out_of_range(PlaceText(location) + " is out of range.");
  return cells_[location.Index()];
}

const GameBoardCellModel& GameBoardModel::GetCellByLocation(Location location) const {
  // Casting away const only shares the range check; the other overload changes nothing itself.
  return const_cast<GameBoardModel*>(this)->GetCellByLocation(location);
}

// Does not ask whether the cell is empty, only whether it is a hole; PutPiece checks for a piece
// itself. A place off the board throws.
FlipLineList GameBoardModel::TestPuttingPiece(Region region, Location location) {
  FlipLineList result;
  if (GetCellByLocation(location).IsHole()) return result;
  const CellBits own = Pieces(region), opponent = Pieces(Other(region)), placed = BitOf(location);
  for (const FlipDirection& direction : FlipDirections) {
    const CellBits enclosed = EnclosedInDirection(own, opponent, placed, direction.Distance());
    if (!enclosed) continue;
    // The enclosed pieces lie in an unbroken row next to the placed one, so their number gives the
    // steps, and one step more is the own piece that closes the line. With black placed at (1, 2),
    // white at (2, 2) and black at (3, 2), the count is 1 and the closing cell is two steps away.
    const int count = std::popcount(enclosed);
    const auto cellAt = [&](int steps) {
      return &cells_[Location{location.Col + direction.Dx * steps, location.Row + direction.Dy * steps}.Index()];
    };
    result.AddLine(direction.Dx, direction.Dy, cellAt(count + 1));
    for (int step = 1; step <= count; ++step) result.AddCell(cellAt(step));
  }
  return result;
}

std::vector<Location> GameBoardModel::PuttableCells(Region region) const {
  std::vector<Location> result;
  ForEachCell(PuttableBits(region), [&](Location location) { result.push_back(location); });
  return result;
}

FlipLineList GameBoardModel::PutPiece(Region region, const BattleCardPtr& card, Location location) {
  // All checks come before the first change, so an exception leaves the board as it was. The lines
  // returned point to cells of this board and must not outlive it.
  GameBoardCellModel& head = GetCellByLocation(location);
  if (head.IsHole()) throw InvalidPlaceException(PlaceText(location) + " is NullCell.");
  if (!head.IsEmpty()) throw InvalidPlaceException(PlaceText(location) + " is not empty.");
  FlipLineList lines = TestPuttingPiece(region, location);
  if (lines.IsEmpty()) {
    throw InvalidPlaceException(PlaceText(location) + "  is invalid location.\n" + (card ? card->ToString() : ""));
  }
  head.SetRegion(region);
  lines.RegisterHead(head);
  head.RegisterCard(card);
  for (GameBoardCellModel* cell : lines.Flips()) cell->SetRegion(region);
  return lines;
}

void GameBoardModel::Undo(const FlipLineList& fList) {
  // Turns each piece to the side it does not have now, so a second call with the same list would
  // flip them all again.
  for (GameBoardCellModel* cell : fList.Flips()) cell->SetRegion(Other(cell->Region()));
}

std::vector<const GameBoardCellModel*> GameBoardModel::FilledCells() const {
  std::vector<const GameBoardCellModel*> result;
  ForEachCell(black_ | white_, [&](Location location) { result.push_back(&cells_[location.Index()]); });
  return result;
}

std::vector<const GameBoardCellModel*> GameBoardModel::GetRegionCells(Region region) const {
  std::vector<const GameBoardCellModel*> result;
  // Walks the cells instead of the masks because UNKNOWN has no mask: Pieces would give 0 for it.
  for (const GameBoardCellModel& cell : cells_) {
    if (cell.Region() == region) result.push_back(&cell);
  }
  return result;
}

std::vector<const GameBoardCellModel*> GameBoardModel::EmptyCells() const {
  std::vector<const GameBoardCellModel*> result;
  ForEachCell(EmptyBits(), [&](Location location) { result.push_back(&cells_[location.Index()]); });
  return result;
}

int GameBoardModel::DetectAroundCellWithCondition(Location location, Region targetRegion, Tribe targetTribe) const {
  return static_cast<int>(std::ranges::count_if(location.GetAround(), [&](Location around) {
    // Must come before the cell is looked up, since neighbours of a border cell can lie off the
    // board.
    if (!around.IsOnBoard()) return false;
    const GameBoardCellModel& cell = cells_[around.Index()];
    return cell.Region() == targetRegion && cell.CardTribe() == targetTribe;
  }));
}

std::vector<GameBoardCellModel> GameBoardModel::CopyFilledCells() const {
  std::vector<GameBoardCellModel> result;
  result.reserve(CountPieces(Region::BOTH));
  ForEachCell(black_ | white_, [&](Location location) { result.push_back(cells_[location.Index()]); });
  return result;
}

std::vector<GameBoardCellModel*> GameBoardModel::GimmicCells() {
  std::vector<GameBoardCellModel*> result;
  for (GameBoardCellModel& cell : cells_) {
    if (cell.GimmicIndex != 0) result.push_back(&cell);
  }
  return result;
}

void GameBoardModel::RemoveHeat(std::string_view uqId) {
  for (GameBoardCellModel& cell : cells_) {
    if (cell.HasFireWall(uqId)) cell.RemoveHeat(uqId);
  }
}

void GameBoardModel::Describe(Members& m) {
  m("AllCells", cells_)("FilledCells_AtTurnStart", FilledCells_AtTurnStart);
  // The masks are not among the described members and can be rebuilt only once the cells have been
  // read. The callback holds this board's address, so the board must stay in place until then.
  if (m.IsReading()) m.AfterReading([this] { Attach(); });
}

namespace GameBoardUtils {
namespace {

constexpr int LAST = Location::Width - 1;

// Works for columns and rows alike, as the board is square: 0 and 5 are the border, 1 and 4 lie
// next to it.
bool IsBorder(int index) {
  return index == 0 || index == LAST;
}
bool IsNextToBorder(int index) {
  return index == 1 || index == LAST - 1;
}

}  // namespace

bool IsCorner(Location location) {
  return IsBorder(location.Col) && IsBorder(location.Row);
}

bool IsEdge(Location location) {
  // Exactly one coordinate is on the border; with both it would be a corner.
  return IsBorder(location.Col) != IsBorder(location.Row);
}

bool IsEmptyEdge(const GameBoardModel& gameBoard, Location location) {
  if (!IsEdge(location)) return false;
  CellBits line = 0;
  for (int i = 0; i <= LAST; ++i) {
    // Gathers the whole border line, corners included: for (0, 3) that is (0, 0) to (0, 5). One
    // piece of either side makes it not empty, while a hole does not count.
    line |= BitOf(IsBorder(location.Col) ? Location{location.Col, i} : Location{i, location.Row});
  }
  return !(gameBoard.Pieces(Region::BOTH) & line);
}

// True for the three cells that touch a corner: for (0, 0) these are (0, 1), (1, 0) and (1, 1).
// The corner itself is not one of them.
bool IsCornerAround(Location location) {
  const bool besideColumn = IsBorder(location.Col) && IsNextToBorder(location.Row);
  const bool besideRow = IsNextToBorder(location.Col) && (IsBorder(location.Row) || IsNextToBorder(location.Row));
  return besideColumn || besideRow;
}

}  // namespace GameBoardUtils
}  // namespace game
