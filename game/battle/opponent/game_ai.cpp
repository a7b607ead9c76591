/*
 * Decides where the opponent's placement comes from, and prepares the battle for carrying one out.
 * PutPiece asks the guide first, for a script or a book move depending on mode and turn, and
 * otherwise starts a search on a worker. Every way yields the same kind of task. RegisterChoices
 * comes later, when the placement is made: it unpacks the piece id into the registries of the
 * battle.
 */
#include "game/battle/opponent/game_ai.h"

#include <algorithm>

#include "engine/run/workers.h"
#include "game/base/crash_report.h"
#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/board/invalid_place_exception.h"
#include "game/battle/opponent/legacy_ai_worker.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/game_initiative.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

// Wraps a placement that is known at once, so that callers need not tell it from a searched one.
Task<PlaceCommand> Done(PlaceCommand command) {
  co_return command;
}

// The card that the book names, or any other when the hand has none of it.
PlaceCommand BookMove(const GameMaster& gameMaster, const ScenarioLocationInfo& move) {
  const BattleDeck& deck = *gameMaster.OpponentsDeck;
  const BattleCardList hand = deck.BackStage.Entries(gameMaster.Model().SkillActivityRegistry, deck.Region);
  auto card = std::ranges::find(hand, move.CardId, &ICard::Id);
  if (card == hand.end()) card = hand.begin() + LegacyRandom().Next(static_cast<int>(hand.size()));
  PlaceCommand command;
  // The iterator becomes an index for at(), which throws for a position past the end, as in an
  // empty hand.
  command.Place(move.PutPieceLocation.Col, move.PutPieceLocation.Row, hand.at(card - hand.begin())->UqId, 0);
  return command;
}

// Slots are positions in the hand without the card being placed. Each accepted slot is set to
// false by the exchange, so the list 1, 1 fails at its second entry, just as an empty slot does.
void ValidateRedraw(const BackStage& hand, const BattleCard& card, const std::vector<int>& slots) {
  HandSlots others = GetCurrentSlotsExceptOne(hand, card);
  if (std::ssize(slots) > GetDrawOut(*card.Skill_Primary)) throw InvalidPlaceException("too many redraw slots.");
  for (int slot : slots) {
    if (slot < 0 || slot >= std::ssize(others) || !std::exchange(others[slot], false)) {
      throw InvalidPlaceException("no card to redraw in slot " + std::to_string(slot) + ".");
    }
  }
}

}  // namespace

bool GameAI::IsScripted(int turnCount) const {
  constexpr int LastTurnOfLesson = 5;
  // The lesson is scripted up to and including turn 5. From turn 6 on PutPiece goes straight to
  // the search, since the book is not asked in that mode.
  return mode_ == GameMode::FIRST_PLAY || (mode_ == GameMode::HOW_TO_BATTLE && turnCount <= LastTurnOfLesson);
}

Task<PlaceCommand> GameAI::PutPiece(const GameMaster& gameMaster) const {
  if (guide_ && IsScripted(gameMaster.TurnCount)) {
    try {
      return Done(guide_->GetScenario(gameMaster));
    } catch (const std::exception& error) {  // without a script the opponent thinks for itself
      // After a failed script the book is skipped and the search takes over.
      CrashReportHelper::LogException(error);
    }
  } else if (guide_ && mode_ != GameMode::HOW_TO_BATTLE) {
    if (const auto move = guide_->GetBookMove(gameMaster.TurnCount)) return Done(BookMove(gameMaster, *move));
  }
  return PutPieceByAI(gameMaster);
}

Task<PlaceCommand> GameAI::PutPieceByAI(const GameMaster& gameMaster) const {
  // The worker copies the battle here, on the calling thread, before the job starts. The lambda's
  // shared pointer then keeps the worker alive until the search is done.
  auto worker = std::make_shared<LegacyAIWorker>(gameMaster, hasCustomOrder_);
  return GameWorkers().Compute([worker] { return worker->DoWork(); });
}

BattleCardPtr RegisterChoices(GameMaster& gameMaster, Region region, std::string_view pieceId) {
  const PlaceCommandUqIdParser choices(pieceId);
  const BackStage& hand = gameMaster.GetBackStage(region);
  const BattleCardPtr card = hand.GetCardByUqId(choices.UqId);
  gameMaster.ValidatePlace(region, card);
  // Both checks come before the first registration, so a placement they reject leaves no
  // half-registered choices behind.
  if (choices.RedrawTargetSlots) ValidateRedraw(hand, *card, *choices.RedrawTargetSlots);

  RegistryFacade& registries = gameMaster.Model().Registries;
  registries.TwinSkillSelectionRegistry.RegisterSelectedTwinChild(card->UqId, choices.TwinChildId);
  // Written either way, so that an earlier choice for the same card does not linger.
  if (choices.IsSoul3) {
    registries.SoulRegistry.RegisterConsume3(region, card->UqId);
  } else {
    registries.SoulRegistry.UnregisterConsume3(region, card->UqId);
  }

  RedrawTargetRegistry& redraws = registries.RedrawTargetRegistry;
  // A missing list and an empty one mean the same: the registry picks the redraws itself.
  if (choices.RedrawTargetSlots && !choices.RedrawTargetSlots->empty()) {
    redraws.RegisterRedrawTarget(card->UqId, static_cast<int>(choices.RedrawTargetSlots->size()));
    for (int slot : *choices.RedrawTargetSlots) redraws.SetRedrawTarget(card->UqId, slot, true);
  } else {
    redraws.AutoRegisterRedrawTarget(*card->Skill_Primary, GetCurrentSlotsExceptOne(hand, *card));
  }
  // The element counts only for a skill that transfers elements, and only when one was named.
  if (IsElementTranfer(*card->Skill_Primary) && choices.Element != ElementalZoneType::None) {
    registries.ElementalZoneService.SelectElementalZone(card->Skill_Primary->UqId, choices.Element);
  }
  registries.HoroscopeService.SetHoroscopeStatus(region, choices.HoroscopeStatus);
  return card;
}

}  // namespace game
