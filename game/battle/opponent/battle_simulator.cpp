/*
 * Plays one battle in a coroutine loop: each round asks whether the battle is decided, then draws,
 * passes, or awaits a placement and carries it out. The moves change the GameMaster that was
 * handed in, while the verdict is kept here. A standard exception thrown inside the loop is logged
 * and ends as ERROR, so whoever polls Status() has to check for it.
 */
#include "game/battle/opponent/battle_simulator.h"

#include <stdexcept>

#include "game/base/crash_report.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/board.h"
#include "game/battle/board/game_master.h"
#include "game/battle/opponent/game_ai.h"
#include "game/battle/setup/battle_deck.h"

namespace game {
namespace {

constexpr TraverseContext CONTEXT = TraverseContext::AUTO_BATTLE;
constexpr int LONGEST_STANDSTILL = 100;  // turns without a placement; then nobody will ever win

}  // namespace

void BattleSimulator::Simulate() {
  if (status_ != SimulatorState::READY) throw std::logic_error("a battle simulator serves once");
  status_ = SimulatorState::WORKING;
  work_ = Play();
}

Task<> BattleSimulator::Play() {
  try {
    int lastPlacement = gm_.TurnCount;
    while (!HasEnded()) {
      // With the last placement at turn 7, turn 107 still goes on and turn 108 throws. Two sides
      // that can only pass would otherwise loop forever.
      if (gm_.TurnCount - lastPlacement > LONGEST_STANDSTILL) throw std::runtime_error("the battle does not end");
      if (CanPlace() && !gm_.IsAlreadyDrawnThisTurn()) {
        gm_.Draw(gm_.CurrentRegion(), CONTEXT);
        continue;  // the draw may have decided the battle, or taken the last free cell
      }
      if (!CanPlace()) {
        gm_.Pass(CONTEXT);
        continue;
      }
      const PlaceCommand command = co_await opponent_(gm_);
      PutPiece(command);
      lastPlacement = gm_.TurnCount;
    }
    status_ = SimulatorState::FINISH;
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    status_ = SimulatorState::ERROR;
  }
}

bool BattleSimulator::HasEnded() {
  // UpdateBattleResult writes its verdict into the battle. The copy puts everything back
  // afterwards, so result_ must be read before the restore.
  const game::Battle before = *gm_.Battle;
  const bool hasEnded = gm_.UpdateBattleResult(isLastWave_);
  if (hasEnded) result_ = gm_.Battle->IsWinOrClear() ? BattleResult::WIN : gm_.Battle->Result;
  *gm_.Battle = before;
  return hasEnded;
}

// A drawn hand may still be empty.
bool BattleSimulator::CanPlace() const {
  const Region side = gm_.CurrentRegion();
  const BattleDeck& deck = gm_.GetDeckByRegion(side);
  // Before the draw the deck has to have something to give; after it, the hand itself counts.
  const bool hasCard = gm_.IsAlreadyDrawnThisTurn() ? !deck.BackStage.AllEntries().empty() : !deck.IsEmpty();
  return hasCard && gm_.Board().HasPuttableCell(side);
}

void BattleSimulator::PutPiece(const PlaceCommand& command) {
  try {
    const Region side = gm_.CurrentRegion();
    // Must come before the placement: it checks the command, registers its choices and yields the
    // hand card.
    const BattleCardPtr card = RegisterChoices(gm_, side, command.UqId);
    gm_.PutPiece(side, card, {command.Col, command.Row}, CONTEXT, 0);
  } catch (const std::exception&) {
    // Adds the piece id to the report that Play logs when it catches the rethrown error.
    CrashReportHelper::SetCustomKey("PutPiece", command.UqId);
    throw;
  }
}

}  // namespace game
