// A battle as its game record tells it. The rules play it again from its decks, placements and choices, up to the draw
// with which the record ends.
#pragma once

#include <memory>

#include "engine/base/json.h"
#include "game/battle/fwd.h"
#include "standin/names.h"

namespace game {
class CardGeneratorFacade;
}

namespace standin {

// `board` is its definition; the record's host becomes the player. Raises an exception when the record cannot be read,
// and when the rules come to anything else than it tells.
std::unique_ptr<GameMaster> ReplayBattle(const JsonNode& record, const JsonNode& board,
                                         const CardGeneratorFacade& cards);

}  // namespace standin
