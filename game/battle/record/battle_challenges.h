// Small goals that come with an online battle, and that its record decides when it is over.
#pragma once

#include <optional>
#include <vector>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

class BattleRecords;

// The ids of those that were cleared, in the list's order; nothing for a battle without any. A goal that is not known
// here is reported, and counts as not cleared.
std::optional<std::vector<int>> JudgeChallenges(const JsonNode& challengeList, const BattleRecords& record,
                                                bool hasPlayerInitiative);

}  // namespace game
