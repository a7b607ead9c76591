/*
 * Turns a placement of the local player into the text that names it, and makes one for him when
 * his time runs out. Both functions work on the battle's registries: the automatic move registers
 * its redraw targets there, and the piece id finalizes and reads them, so the move has to be
 * chosen before its id is built.
 */
#include "game/services/online/own_move.h"

#include <algorithm>

#include "game/base/numbers/chance.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/game_master.h"
#include "game/battle/board/place_command.h"
#include "game/battle/setup/battle_deck.h"
#include "game/definitions/cards/card.h"

namespace game {

std::string PieceIdOf(GameMaster& game, const BattleCard& card) {
  RegistryFacade& registries = game.Model().Registries;
  const ISkillDef& skill = *card.Skill_Primary;
  PlaceCommandUqIdCreator id(card.UqId);
  id.AddTwin(registries.TwinSkillSelectionRegistry.GetCurrentTwinChild(card.UqId));
  if (registries.SoulRegistry.IsActivated(game.PlayersRegion())) {
    id.AddSoul(registries.SoulRegistry.IsConsume3(game.PlayersRegion(), card.UqId));
  }
  // The card being placed is left out, since only the others stay behind in the hand.
  const HandSlots others = GetCurrentSlotsExceptOne(game.PlayersDeck->BackStage, card);
  if (const auto slots = registries.RedrawTargetRegistry.FinalizeRedrawTarget(card.UqId, others)) id.AddRedraw(*slots);
  id.AddElementTranfer(registries.ElementalZoneService.GetSelectElementalZone(skill.UqId));
  id.AddHoroscopeStatus(registries.HoroscopeService.Status(game.PlayersRegion()));
  return id.UqId;
}

AutomaticMove ChooseMoveAtTimeout(GameMaster& game) {
  const BackStage& hand = game.PlayersDeck->BackStage;
  const BattleCardList cards = hand.Entries(game.Model().SkillActivityRegistry, game.PlayersRegion());
  const auto cells = game.Board().PuttableCells(game.PlayersRegion());
  if (cards.empty() || cells.empty()) throw std::logic_error("A turn without a placement has no clock.");

  // Of equal values the first wins: with ATK 3, 8, 8 it is the second card.
  const BattleCardPtr card = *std::ranges::max_element(cards, {}, [](const BattleCardPtr& held) { return held->ATK; });
  game.Model().Registries.RedrawTargetRegistry.AutoRegisterRedrawTarget(*card->Skill_Primary,
                                                                        GetCurrentSlotsExceptOne(hand, *card));
  // The bounds are the first and last index, 0 and 8 for nine cells.
  return {card, cells[MathUtils::RandomNumber(0, static_cast<int>(cells.size()) - 1)]};
}

}  // namespace game
