// Tells the side to move what its cards would do on each cell. Every placement is tried beside the main thread.
#pragma once

#include <atomic>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/board_location.h"

namespace game {

class GameBoardCellView;
enum class OrderType : int;

// What one hand card would bring about.
struct ComboableInfo {
  std::vector<Location> SkillTriggerCells, ComboTriggerCells;  // where its skill would fire; where a combo would
  std::vector<Location> ComboableCells;                        // of the pieces that would join those combos
  OrderType BlinkOrderType{};
};

// Works on copies of its own, so the battle may go on or end meanwhile. All calls are for the main thread.
class ComboableWorker {
 public:
  // Both halves of a twin are tried, so that no choice costs a frame.
  static std::shared_ptr<ComboableWorker> Start(const GameMaster& game, const BattleCardList& cards);
  ~ComboableWorker();

  bool IsComp() const { return isComp_.load(std::memory_order_acquire); }
  // For a worker that is complete; with the twin's half that `game` has chosen. Null for a card that was not tried.
  const ComboableInfo* Find(const GameMaster& game, const BattleCard& card) const;
  void NoteSkillLocations(const GameMaster& game, const BattleCard& card);  // in the game record, once

 private:
  struct Trial;
  ComboableWorker();
  void DoWork(const BattleCardList& cards);
  void Try(const BattleCardPtr& card);

  std::unique_ptr<GameMaster> game_;
  std::vector<Trial> trials_;
  std::atomic<bool> isComp_ = false;
};

namespace ComboablePresentation {
// Of one turn; the game outlives Dispose. With a cell, no other one is lit or taken.
void Initialize(const GameMaster& game, const BattleCardList& cards, std::optional<Location> onlyCell = std::nullopt);
void Dispose(bool isPlayer);
Routine2Ptr WaitWorker();
// For a turn without hints whose record still tells where the cards would fire their skills.
Routine2Ptr RecordSkillLocations(const GameMaster& game, const BattleCardList& cards);

void HighlightPuttableCells();
void HighlightBSSkillIcons(bool isPlayersTurn);
void UpdateCellColor(const BattleCardPtr& selected, bool isPlayer);
bool CanPutPiece(const GameBoardCellView& cell);  // never while the colours wait for the worker

void StopBlinkInvokableOrderType();
void StopPuttableCellsHighlight();
void StopHighlightAllBSSkillIcons();
void StopAllComboSkillIconBlink(bool isPlayer);
}  // namespace ComboablePresentation

}  // namespace game
