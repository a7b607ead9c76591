// What moves are worth. The service tells it the advanced opponent, whose battle it knows from the game record.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "game/battle/fwd.h"
#include "standin/catalog.h"
#include "standin/web_server.h"

namespace standin {

// Each hand card of the side whose turn it is on each legal cell, as the service answers it.
JsonNode ScoreMoves(const GameMaster& battle);

WebAnswer AnswerMoveScoring(const std::string& body, std::string_view key, const Catalog& catalog);

}  // namespace standin
