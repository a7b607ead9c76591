/*
 * Plays battles through the screen: it asks the battle's models which moves are allowed and
 * touches the places where a person would see them. AttendBattle is meant to be called again and
 * again and touches at most once in a call, so choosing a card and laying it take separate calls.
 * What lasts between them is the game's own selection and player.reading, which counts how long
 * the same words have stood there. The other public functions find places for touches or put the
 * battle into words.
 */
#include "tools/drive/battle_play.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/battle/board/board.h"
#include "game/battle/board/game_master.h"
#include "game/battle/setup/battle_deck.h"
#include "game/definitions/cards/card.h"
#include "game/screens/battle/guide/battle_guide.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/game_piece.h"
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
  // The board has 6 by 6 cells and is the same in all four corners, so each half is folded onto
  // the first three rows and columns. Row 5, column 2 becomes row 0, column 2 and is worth 6; row
  // 4, column 4 becomes 1, 1 and is worth 0.
  constexpr int WORTH[3][3] = {{9, 1, 6}, {1, 0, 3}, {6, 3, 4}};
  return WORTH[std::min(cell.Row, 5 - cell.Row)][std::min(cell.Col, 5 - cell.Col)];
}

// All but the one that a guide asks for are refused.
std::vector<Location> CellsFor(const std::string& cardUqId) {
  // The free cells depend on the side, not on the card, which matters just to a guide. A battle
  // must be running, as AsksForMove makes sure for the callers here.
  const BattleCardPtr card = BackstagePresentation::Of(true).GetCardByUqID(cardUqId);
  GameMaster& battle = *CurrentScene().Game;
  std::vector<Location> cells = battle.Board().PuttableCells(battle.PlayersRegion());
  BattleGuide* const guide = CurrentGuide();
  if (guide && card) std::erase_if(cells, [&](Location cell) { return guide->Refuse(*card, cell).has_value(); });
  return cells;
}

bool Place(Player& player) {
  const std::vector<Location> cells = CellsFor(BackstagePresentation::Of(true).SelectedCardUqId());
  if (cells.empty()) return false;
  // Among equals the first is taken, so the same position gives the same move.
  const Location best = *std::ranges::max_element(cells, {}, Worth);
  const GameBoardCellView* view = GameBoardView::CellAt(best);
  // The rules may allow a cell that the stage does not yet accept. Then nothing is touched and a
  // later call tries again.
  if (!view || !ComboablePresentation::CanPutPiece(*view)) return false;
  player.Touch(*PlaceOfCell(best.Col, best.Row));
  // If pieces can no longer be selected, the stage has taken the touch and the move is made.
  return !PieceView::CanSelect();
}

std::string WordsOf(const Sight& sight) {
  std::string words;
  for (const Sight::Text& text : sight.Texts()) words += " " + text.words;
  return words;
}

// What has just come, or is still being counted, nobody has read yet.
bool HasRead(Player& player, const Sight& sight) {
  constexpr int LOOKS = 5;
  const std::string words = WordsOf(sight);
  // Stores the new words and compares the old ones in one step. Words that have just changed start
  // at 1, so the sixth look at the same words is the first that counts as read.
  if (std::exchange(player.reading.words, words) != words) player.reading.looks = 0;
  return ++player.reading.looks > LOOKS;
}

// Words of a guide, which wait for a tap anywhere.
bool IsGuideSpeaking(const Sight& sight) {
  return std::ranges::find(sight.Texts(), "▼", &Sight::Text::words) != sight.Texts().end();
}

// A notice with one button, or a shade that waits for a tap anywhere.
bool TapAway(Player& player, const Sight& sight) {
  for (const Sight::Control& control : sight.Controls()) {
    // A control of nine tenths of the screen's height or more counts as a shade whatever its name:
    // 900 of 1000.
    const bool isShade = control.name == "BGShade" || control.area.height >= GameScreen().Height() * 0.9f;
    const bool isNotice = sight.Controls().size() == 1 && CanvasAlert::IsActive();
    const bool isDialog = control.name == "Ok";
    if (!isShade && !isNotice && !isDialog) continue;
    // Leaves without clearing player.reading, or the count would start anew at each look.
    if (!HasRead(player, sight)) return false;
    // The next notice has to be read from the start, even if it says the same.
    player.reading = {};
    player.Touch(control.place);
    return true;
  }
  if (IsGuideSpeaking(sight)) {
    if (!HasRead(player, sight)) return false;
    player.Touch({GameScreen().Width() * 0.5f, GameScreen().Height() * 0.5f});
  }
  player.reading = {};
  return false;
}

std::optional<Vector2> FindHandPiece(const Sight& sight, const IBackStagePiece* piece) {
  // An empty or locked place in the hand cannot be picked.
  if (!piece || piece->CardUqId().empty() || piece->IsLock()) return std::nullopt;
  std::vector<const SceneObject*> inside{&piece->Object()};
  // Searches the piece and all below it, level by level, for an object that the sight lists as a
  // control. The list grows while it is walked, hence the index instead of an iterator.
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

// The order matters: the battle is tested before it is asked for the turn, and the player's hand
// must exist before other functions here use it.
bool AsksForMove() {
  const GameMaster* battle = CurrentScene().Game;
  return battle && BackstagePresentation::PlayerBS() && PieceView::CanSelect() && battle->IsPlayersTurn();
}

std::string CardIdOf(const IBackStagePiece* piece) {
  const BattleCardPtr card = piece ? BackstagePresentation::Of(true).GetCardByUqID(piece->CardUqId()) : nullptr;
  return card ? card->Id : "";
}

// Those of which most copies are left come first.
std::vector<IBackStagePiece*> HandBySurplus() {
  const BattleDeck& deck = *CurrentScene().Game->PlayersDeck;
  const auto copies = [&](const IBackStagePiece* piece) {
    const auto isCopy = [id = CardIdOf(piece)](const BattleCardPtr& card) { return card->Id == id; };
    // Counts what is left in the deck together with the entries backstage.
    return std::ranges::count_if(deck.RestCards, isCopy) + std::ranges::count_if(deck.BackStage.AllEntries(), isCopy);
  };
  std::vector<IBackStagePiece*> pieces(Hand().begin(), Hand().end());
  // Stable, so that equal numbers keep their order in the hand: copies of 3, 1 and 3 give the
  // first, the third and then the second piece.
  std::ranges::stable_sort(pieces, std::greater(), copies);
  return pieces;
}

}  // namespace

std::optional<Vector2> PlaceOfCard(const std::string& cardId) {
  if (!AsksForMove()) return std::nullopt;
  // The iterator may outlive this span, as it points into the pieces themselves, and the second
  // call of Hand gives the same range.
  const auto found = std::ranges::find(Hand(), cardId, CardIdOf);
  return found == Hand().end() ? std::nullopt : FindHandPiece(Sight(), *found);
}

std::string DescribeBattle() {
  if (!AsksForMove()) return {};
  std::string description = WordsOf(Sight()) + "\nboard:";
  for (const GameBoardCellView* cell : GameBoardView::Instance()->AllCells()) {
    const GameBoardCellModel& model = CurrentScene().Game->Board().GetCellByLocation(cell->Location());
    // A dot is a free cell, B and W are the sides, and the id of the card follows where a
    // character stands, as in " B" with its id.
    description += !cell->HasPiece() ? " ." : cell->Piece()->Region() == Region::BLACK ? " B" : " W";
    if (cell->Chara()) description += model.CardID();
  }
  description += "\nhand:";
  for (const IBackStagePiece* piece : Hand()) description += " " + CardIdOf(piece);
  return description;
}

std::string DescribePosition() {
  GameMaster* battle = CurrentScene().Game;
  // Unlike DescribeBattle this works in the opponent's turn too, and raises a Failure where there
  // is no battle instead of giving an empty text.
  if (!battle || !GameBoardView::Instance()) throw Failure("No battle is being played.");
  std::string position = "turn " + NumberText(battle->TurnCount) + ",";
  for (const GameBoardCellView* cell : GameBoardView::Instance()->AllCells()) {
    position += !cell->HasPiece() ? " ." : cell->Piece()->Region() == Region::BLACK ? " B" : " W";
    position += battle->Board().GetCellByLocation(cell->Location()).CardID();
  }
  for (const Region side : {Region::BLACK, Region::WHITE})
    position += ", HP " + NumberText(battle->GetDeckByRegion(side).CurrentHP);
  return position;
}

std::optional<Vector2> PlaceOfCell(int column, int row) {
  const GameBoardCellView* cell = GameBoardView::CellAt({column, row});
  if (!cell || !Camera::Main()) return std::nullopt;
  // Aims one unit above the cell's origin. The camera counts from the bottom and touches count
  // from the top, so a height of 300 on a screen of 1000 becomes 700.
  const Vector3 seen = Camera::Main()->WorldToScreen(cell->GetTransform().Position() + Vector3{0, 1, 0});
  return Vector2{std::round(seen.x), std::round(GameScreen().Height() - seen.y)};
}

std::optional<Vector2> PlaceOfHandPiece(int slot) {
  if (slot < 0 || slot >= std::ssize(Hand())) return std::nullopt;
  return FindHandPiece(Sight(), Hand()[slot]);
}

// True just when a card has been laid. Choosing a card, tapping a notice away and waiting all give
// false.
bool AttendBattle(Player& player, const Sight& sight, bool keepsOneOfEach) {
  if (!CurrentScene().Root) return false;
  if (AsksForMove()) {
    // With keepsOneOfEach the cards with the most copies are tried first, otherwise the hand in
    // its own order.
    for (const IBackStagePiece* piece : keepsOneOfEach ? HandBySurplus() : std::vector(Hand().begin(), Hand().end())) {
      const std::optional<Vector2> place = FindHandPiece(sight, piece);
      if (!place || CellsFor(piece->CardUqId()).empty()) continue;
      // If a card is chosen already and has a cell, it is laid, even if it is not this piece.
      // Otherwise this piece is touched to choose it, and a later call lays it.
      if (const std::string chosen = BackstagePresentation::Of(true).SelectedCardUqId();
          !chosen.empty() && !CellsFor(chosen).empty())
        return Place(player);
      player.Touch(*place);
      return false;
    }
  }
  // Reached when no move is asked for or no piece of the hand can be used, as when a notice or a
  // guide's words are in the way.
  TapAway(player, sight);
  return false;
}

}  // namespace drive
