#include "tools/drive/battle_play.h"

#include <algorithm>

#include "game/battle/board/board.h"
#include "game/battle/board/game_master.h"
#include "game/stage/board/board_view.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/sequence/hand.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/shows/combo_hints.h"
#include "game/ui/alerts/alert.h"

namespace drive {

using namespace engine;
using namespace game;

namespace {

// The plain wisdom of reversi: corners are good, edges fair, and what lies beside a corner gives it away.
int Worth(Location cell) {
  constexpr int WORTH[3][3] = {{9, 1, 6}, {1, 0, 3}, {6, 3, 4}};
  return WORTH[std::min(cell.Row, 5 - cell.Row)][std::min(cell.Col, 5 - cell.Col)];
}

bool Place(Player& player, GameMaster& battle) {
  std::vector<Location> cells = battle.Board().PuttableCells(battle.PlayersRegion());
  if (cells.empty()) return false;
  const Location best = *std::ranges::max_element(cells, {}, Worth);
  const GameBoardCellView* view = GameBoardView::CellAt(best);
  if (!view || !ComboablePresentation::CanPutPiece(*view)) return false;
  const int turn = CurrentScene().TurnCount();
  player.Touch(*PlaceOfCell(best.Col, best.Row));
  return CurrentScene().TurnCount() != turn;
}

// A notice with one button, or a shade that waits for a tap anywhere.
bool TapAway(Player& player, const Sight& sight) {
  for (const Sight::Control& control : sight.Controls()) {
    const bool isShade = control.name == "BGShade" || control.area.height >= GameScreen().Height() * 0.9f;
    const bool isNotice = sight.Controls().size() == 1 && CanvasAlert::IsActive();
    if (!isShade && !isNotice) continue;
    player.Touch(control.place);
    return true;
  }
  return false;
}

std::optional<Vector2> FindHandPiece(const Sight& sight, const IBackStagePiece* piece) {
  if (!piece || piece->CardUqId().empty() || piece->IsLock()) return std::nullopt;
  std::vector<const SceneObject*> inside{&piece->Object()};
  for (std::size_t i = 0; i < inside.size(); ++i) {
    const void* const identity = inside[i];
    const auto found = std::ranges::find(sight.Controls(), identity, &Sight::Control::identity);
    if (found != sight.Controls().end()) return found->place;
    for (const SceneObject* child : inside[i]->Children()) inside.push_back(child);
  }
  return std::nullopt;
}

std::span<IBackStagePiece* const> Hand() {
  const IBattleUI* hud = UIView::GetUI(true);
  return hud ? hud->BackStagePieces() : std::span<IBackStagePiece* const>();
}

}  // namespace

std::optional<Vector2> PlaceOfCell(int column, int row) {
  const GameBoardCellView* cell = GameBoardView::CellAt({column, row});
  if (!cell || !Camera::Main()) return std::nullopt;
  const Vector3 seen = Camera::Main()->WorldToScreen(cell->GetTransform().Position() + Vector3{0, 1, 0});
  return Vector2{std::round(seen.x), std::round(GameScreen().Height() - seen.y)};
}

std::optional<Vector2> PlaceOfHandPiece(int slot) {
  if (slot < 0 || slot >= std::ssize(Hand())) return std::nullopt;
  return FindHandPiece(Sight(), Hand()[slot]);
}

bool AttendBattle(Player& player) {
  GameMaster* battle = CurrentScene().Game;
  if (!CurrentScene().Root) return false;
  const Sight sight;
  const BackstagePresentation* hand = BackstagePresentation::PlayerBS();
  if (battle && hand && PieceView::CanSelect() && battle->IsPlayersTurn()) {
    for (const IBackStagePiece* piece : Hand()) {
      const std::optional<Vector2> place = FindHandPiece(sight, piece);
      if (!place) continue;
      if (hand->HasSelectedFigure()) return Place(player, *battle);
      player.Touch(*place);
      return false;
    }
  }
  TapAway(player, sight);
  return false;
}

}  // namespace drive
