/*
 * Tries out cards on the cells where they may be put, in a copy of the game on a worker thread,
 * and shows on the board and the HUD what each would set off. Initialize starts the worker and
 * stores it in the Hints of the stage; the display functions wait for it through WhenWorkerIsDone
 * and then look up its trials by card. The worker writes its trials until it reports completion,
 * so Find and NoteSkillLocations may be called only after that wait. Dispose empties Hints, and
 * actions still waiting then drop out.
 */
#include "game/stage/shows/combo_hints.h"

#include <algorithm>

#include "engine/run/workers.h"
#include "game/base/crash_report.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/opponent/legacy_ai_worker.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/record/status_records.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/definitions/cards/card.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/hud/player_hud.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/props.h"
#include "game/stage/shows/side_counters.h"

namespace game {

// A card has one trial, or two if its twin skill leaves a choice. A trial that failed stays in the
// list with an empty info.
struct ComboableWorker::Trial {
  std::string key;
  ComboableInfo info;
  std::vector<CardSkillLocationInfo> notes;  // for the game record
};

namespace {

using R = Routine2;

// Null unless the player has a choice: alterna skills are twins too but are left out.
const TwinSkillModel* ChoosableTwin(const BattleCard& card) {
  return IsTwinSkill(*card.Skill_Primary) && !IsAlternaSkill(*card.Skill_Primary) ? card.Skill_Primary->AsTwin()
                                                                                  : nullptr;
}

// For a card with UqId "c7" the key is "c7", or "c7@second" while its second twin is selected. It
// follows the selection in `game`, so the same card finds its other trial after a switch.
std::string KeyOf(const GameMaster& game, const BattleCard& card) {
  const TwinSkillModel* twin = ChoosableTwin(card);
  return twin && game.Model().Registries.TwinSkillSelectionRegistry.IsSelectedTwinSecond(*twin) ? card.UqId + "@second"
                                                                                                : card.UqId;
}

// A null game means that no hints are active. `waitingColors` counts the selected cards whose
// colours still wait for the worker.
struct Hints {
  const GameMaster* game = nullptr;
  BattleCardList cards;
  std::vector<Location> puttable;
  std::shared_ptr<ComboableWorker> worker;
  int waitingColors = 0;
};

// Locations without a view are left out, so the result can be shorter than the input.
GameBoardView::Cells CellsAt(const std::vector<Location>& locations) {
  GameBoardView::Cells cells;
  for (const Location location : locations) {
    if (GameBoardCellView* cell = GameBoardView::CellAt(location)) cells.push_back(cell);
  }
  return cells;
}

// Not at all if the turn is over by then.
void WhenWorkerIsDone(std::function<void(Hints&)> action) {
  StartStageRoutine(
      R::Serial({ComboablePresentation::WaitWorker(), R::Func([action, worker = StageState<Hints>().worker] {
                   Hints& hints = StageState<Hints>();
                   if (worker && hints.worker == worker) action(hints);
                 })}));
}

// A slow machine is waited for however long it takes: the worker always ends.
Steps WaitFor(std::shared_ptr<const ComboableWorker> worker) {
  while (worker && !worker->IsComp()) co_yield NEXT_FRAME;
}

void ShowColors(const Hints& hints, const ComboableInfo& info, bool isPlayer) {
  const auto lit = [&hints](std::vector<Location> cells) {
    // The worker tried all cells, but Initialize may have limited `puttable` to one. With A
    // puttable and triggers at A and B, A alone is lit.
    std::erase_if(cells, [&hints](Location cell) { return std::ranges::count(hints.puttable, cell) == 0; });
    return CellsAt(cells);
  };
  if (GameBoardView* board = GameBoardView::Instance())
    board->BlinkCells(CellsAt(hints.puttable), lit(info.SkillTriggerCells), lit(info.ComboTriggerCells));
  // Stops the icons of the card selected before; otherwise they would go on blinking beside the
  // new ones.
  ComboablePresentation::StopAllComboSkillIconBlink(isPlayer);
  for (GameBoardCellView* cell : CellsAt(info.ComboableCells)) {
    if (cell->HasPiece()) cell->Piece()->StartBlinkSkillIcon();
  }
  OrderPresentation::Blink(isPlayer, info.BlinkOrderType);
}

}  // namespace

ComboableWorker::ComboableWorker() = default;
ComboableWorker::~ComboableWorker() = default;

std::shared_ptr<ComboableWorker> ComboableWorker::Start(const GameMaster& game, const BattleCardList& cards) {
  const std::shared_ptr<ComboableWorker> worker(new ComboableWorker);
  // Copied on the calling thread before the job starts, so the worker plays on its own game and
  // not on the live one. The job also holds the worker, which thus lives to its end even if Hints
  // lets go of it.
  worker->game_ = CopyWithDecks(game);
  GameWorkers().Run([worker, cards] { worker->DoWork(cards); });
  return worker;
}

void ComboableWorker::DoWork(const BattleCardList& cards) {
  for (const BattleCardPtr& card : cards) {
    if (!card) continue;
    Try(card);
    // The first Try used the present choice; this switches the copy to the other one and tries
    // again, which files the result under the other key.
    if (const TwinSkillModel* twin = ChoosableTwin(*card)) {
      TwinSkillSelectionRegistry& twins = game_->Model().Registries.TwinSkillSelectionRegistry;
      twins.RegisterSelectedTwinChild(*twin, twins.IsSelectedTwinSecond(*twin) ? 0 : 1);  // no choice: the first
      Try(card);
    }
  }
  game_.reset();
  // Stored last: the release order makes the finished trials visible to a thread that reads the
  // flag with acquire.
  isComp_.store(true, std::memory_order_release);
}

void ComboableWorker::Try(const BattleCardPtr& card) {
  Trial trial{KeyOf(*game_, *card), {}, {}};
  try {
    const Region side = game_->CurrentRegion();
    int orders = 0;
    for (const Location cell : game_->Board().PuttableCells(side)) {
      const auto simulated = game_->PutPiece_Simulation(side, card, cell);
      const ModelVisitor& walk = *simulated->MVisitor;
      // The orders of all cells are joined as bits: if one cell invokes 1 and another 2, the
      // result is 3.
      orders |= static_cast<int>(walk.Registries.OrderRegistry(side).InvokedOrder);
      // The two steps are tested separately, so one cell can be in both lists.
      if (walk.Path.Contains(Step::S4C)) trial.info.SkillTriggerCells.push_back(cell);
      if (walk.Path.Contains(Step::S4E)) {
        trial.info.ComboTriggerCells.push_back(cell);
        // Copied without a check for duplicates: a cell that takes part in combos from two places
        // is listed twice.
        std::ranges::copy(walk.InvokedComboLoc, std::back_inserter(trial.info.ComboableCells));
      }
      if (const auto note = CardSkillLocationInfo::Of(walk, simulated->IsTwinSecond)) trial.notes.push_back(*note);
    }
    // For a leader with an order skill, BlinkOrderType keeps its default.
    if (!card->IsLeader || !IsOrderSkill(*card->Skill_Primary))
      trial.info.BlinkOrderType = static_cast<OrderType>(orders);
  } catch (const std::exception& error) {
    // Caught here so that one failing card doesn't end the job: the others are still tried and the
    // completion flag is still set. Half-gathered info is thrown away.
    CrashReportHelper::LogException(error);
    trial.info = {};
  }
  trials_.push_back(std::move(trial));
}

// Null if the card wasn't among those tried. The pointer leads into the worker's own list, so it
// is good while the worker lives.
const ComboableInfo* ComboableWorker::Find(const GameMaster& game, const BattleCard& card) const {
  const auto found = std::ranges::find(trials_, KeyOf(game, card), &Trial::key);
  return found == trials_.end() ? nullptr : &found->info;
}

void ComboableWorker::NoteSkillLocations(const GameMaster& game, const BattleCard& card) {
  const auto found = std::ranges::find(trials_, KeyOf(game, card), &Trial::key);
  if (found == trials_.end() || !game.services().Records) return;
  // The exchange empties the notes, so a repeated call for the same trial records nothing twice.
  for (const CardSkillLocationInfo& note : std::exchange(found->notes, {}))
    game.services().Records->SetCardSkillLocationInfo(note);
}

namespace ComboablePresentation {

void Initialize(const GameMaster& game, const BattleCardList& cards, std::optional<Location> onlyCell) {
  // `onlyCell` narrows what is lit and allowed, not what the worker tries. The assignment replaces
  // the whole record and so sets `waitingColors` back to 0.
  Hints& hints = StageState<Hints>() = {
      &game, cards, onlyCell ? std::vector{*onlyCell} : game.Board().PuttableCells(game.CurrentRegion()),
      ComboableWorker::Start(game, cards)};
  // Later loops dereference these cards unchecked; the worker has its own list and skips nulls
  // itself.
  std::erase(hints.cards, nullptr);
  WhenWorkerIsDone([](Hints& done) {
    for (const BattleCardPtr& card : done.cards) done.worker->NoteSkillLocations(*done.game, *card);
  });
}

void Dispose(bool isPlayer) {
  // Without a game there is nothing to stop, so a second call is harmless.
  if (!StageState<Hints>().game) return;
  StopPuttableCellsHighlight();
  StopHighlightAllBSSkillIcons();
  StopAllComboSkillIconBlink(isPlayer);
  // Cleared last, because stopping the combo icons needs the game stored here.
  StageState<Hints>() = {};
}

Routine2Ptr WaitWorker() {
  // Takes the worker that is stored at the call; with none stored the routine ends at once.
  return R::FromEnumerator(WaitFor(StageState<Hints>().worker));
}

Routine2Ptr RecordSkillLocations(const GameMaster& game, const BattleCardList& cards) {
  // Uses a worker of its own and leaves Hints untouched. The game is held by reference and has to
  // outlive the routine.
  const std::shared_ptr<ComboableWorker> worker = ComboableWorker::Start(game, cards);
  return R::Serial({WaitFor(worker), R::Func([&game, cards, worker] {
                      for (const BattleCardPtr& card : cards) worker->NoteSkillLocations(game, *card);
                    })});
}

void HighlightPuttableCells() {
  if (GameBoardView* board = GameBoardView::Instance()) board->HighlightCells(CellsAt(StageState<Hints>().puttable));
}

void HighlightBSSkillIcons(bool isPlayersTurn) {
  WhenWorkerIsDone([isPlayersTurn](Hints& hints) {
    // Runs in the opponent's turn too: the old blinking stops, and with a null HUD nothing new
    // starts.
    StopHighlightAllBSSkillIcons();
    PlayerUIView* hud = isPlayersTurn ? PlayerUIView::Instance() : nullptr;
    for (const BattleCardPtr& card : hints.cards) {
      const ComboableInfo* info = hints.worker->Find(*hints.game, *card);
      if (hud && info && !info->SkillTriggerCells.empty()) hud->StartBlinkBSSkillIcon(card->UqId);
    }
  });
}

void UpdateCellColor(const BattleCardPtr& selected, bool isPlayer) {
  if (!selected || StageState<Hints>().puttable.empty()) return;
  // Blocks CanPutPiece until the colours are shown. If the hints are replaced before then, the
  // action is dropped, but the count went with the old record and can't get stuck.
  ++StageState<Hints>().waitingColors;
  WhenWorkerIsDone([selected, isPlayer](Hints& hints) {
    --hints.waitingColors;
    // After a switch to the other twin the key differs, so this records the notes that the pass in
    // Initialize left behind.
    hints.worker->NoteSkillLocations(*hints.game, *selected);
    if (const ComboableInfo* info = hints.worker->Find(*hints.game, *selected)) ShowColors(hints, *info, isPlayer);
  });
}

// Without hints `puttable` is empty, so the answer is false.
bool CanPutPiece(const GameBoardCellView& cell) {
  const Hints& hints = StageState<Hints>();
  return hints.waitingColors == 0 && std::ranges::count(hints.puttable, cell.Location()) > 0;
}

void StopBlinkInvokableOrderType() {
  OrderPresentation::Blink(true, OrderType::NONE);
  OrderPresentation::Blink(false, OrderType::NONE);
}

void StopPuttableCellsHighlight() {
  if (GameBoardView* board = GameBoardView::Instance()) board->RevertHighlights();
}

void StopHighlightAllBSSkillIcons() {
  if (PlayerUIView* hud = PlayerUIView::Instance()) hud->StopBlinkBSSkillIcon();
}

// Goes over the cells of that side and not over the last info, so it needn't know which icons were
// blinking.
void StopAllComboSkillIconBlink(bool isPlayer) {
  const GameMaster* game = StageState<Hints>().game;
  if (!game) return;
  for (const GameBoardCellModel* cell :
       game->Board().GetRegionCells(isPlayer ? game->PlayersRegion() : game->OpponentsRegion())) {
    const GameBoardCellView* view = GameBoardView::CellAt(cell->Location());
    if (view && view->HasPiece()) view->Piece()->StopBlinkSkillIcon();
  }
}

}  // namespace ComboablePresentation

}  // namespace game
