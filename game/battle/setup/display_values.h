// Amounts and places on their way from the rules to the battle screen.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/decimal.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/definitions/battles/board_location.h"
#include "game/definitions/battles/sides.h"

namespace game {

// What HP bars and floating numbers count with; they show its DisplayValue.
using DValue = Decimal;

inline int DisplayValue(DValue value) {
  return value.Round(0, Halves::AwayFromZero).ToInt();
}

// One floating number of damage or healing.
struct DamagePresentationVO {
  HP_ModifierType Type = HP_ModifierType::UNKNOWN;
  DValue Value_base;
  DValue Value_final;  // with all adjustments
  Decimal Enhance;
  bool ForceDisplayButZeroValue = false;  // also shown when it is 0
  bool IsHealByDrain = false;
  bool IsCellHeal = false;
  bool IsConvertDamage = false;
  bool IsConcernedWithPlayersProtection = false;  // else with the opponent's
  std::optional<DValue> ForceFinalValue;          // shown whatever the others say

  static DamagePresentationVO Create(HP_ModifierType type, DValue value_base, PlayerType destPlayerType,
                                     bool forceDisplayButZeroValue, Decimal enhance) {
    DamagePresentationVO value;
    value.Type = type;
    value.Value_base = value.Value_final = value_base;
    value.Enhance = enhance;
    value.ForceDisplayButZeroValue = forceDisplayButZeroValue;
    value.IsConcernedWithPlayersProtection = (type == HP_ModifierType::DRAIN) != (destPlayerType == PlayerType::PLAYER);
    return value;
  }
};

// What a placement would bring about, for the hints that show combos.
struct ComboablePair {
  Location PlacedLocation;
  std::string Path;  // the steps that ran
  std::vector<Location> ComboLoc;
};

}  // namespace game
