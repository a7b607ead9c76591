// Lists of battle cards know a card by its uqid: a copy finds its original.
#pragma once

#include <string_view>

#include "engine/base/json.h"
#include "game/battle/fwd.h"

namespace game {

int IndexOf(const BattleCardList& cards, std::string_view uqId);         // -1: not there
BattleCardPtr Find(const BattleCardList& cards, std::string_view uqId);  // or null

JsonNode ToJSON_simple(const BattleCardList& cards);  // [{"uid": uqid}]

}  // namespace game
