// The parts of the board that damage fields mark. Several are shown in turns.
#pragma once

#include <optional>
#include <vector>

#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/battle/states/damage_field_service.h"
#include "game/definitions/battles/board_location.h"
#include "game/definitions/battles/sides.h"

namespace game {

class GameBoardCellView;

namespace DamageFieldPresentation {
Routine2Ptr Presentation(DamageFieldType type, CellPattern pattern);
Routine2Ptr ShowInvokeEffect(GameBoardCellView& cell, const std::vector<DamageElement>& elements);
void RemoveAllPresentation();

// The small picture of its field on the piece that marks it; the first one only for a skill that stays.
void ShowPatternIcon(const Skill& skill, const DamageFieldService& service, Region turnRegion, int turnCount,
                     std::optional<Location> location);
void ShowPatternIconForce(const Skill& skill, const DamageFieldService& service, Region turnRegion, int turnCount,
                          std::optional<Location> location);

// --- the field that the player's selected card would mark
void StartPieceSelectPresentation(Region turnRegion, int turnCount, const SkillDefList& handFields);
void ResetPieceSelectPresentation();
void OnSelectTwinChild(const DamageFieldInfoKey& key);
}  // namespace DamageFieldPresentation

}  // namespace game
