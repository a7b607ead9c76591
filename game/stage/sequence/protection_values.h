// How much of each kind of damage gets through to each side, for numbers and HP bars to show.
#pragma once

#include "game/battle/fwd.h"
#include "game/battle/setup/display_values.h"

namespace game::ProtectionPresentation {

void Initialize(const ModelVisitor& mVisitor);                                        // holds until the next call
void SetProtectionValue(bool isPlayers, HP_ModifierType type, const Decimal& value);  // nothing for 1 or more

bool HasProtection(const DamagePresentationVO& damage);
Decimal ProtectionCoefficient(const DamagePresentationVO& damage);  // 1 without protection
DValue ValueWithProtection(const DamagePresentationVO& damage, bool considerEnhance);
int ValueReducedByProtection(const DamagePresentationVO& damage);

}  // namespace game::ProtectionPresentation
