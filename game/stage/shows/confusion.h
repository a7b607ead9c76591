// A confused card goes where chance wants: a marker hops over the cells until the player stops it.
#pragma once

#include <string_view>

#include "engine/base/json.h"
#include "engine/run/component.h"
#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/definitions/battles/board_location.h"
#include "game/definitions/battles/sides.h"

namespace game {

// Marks the stop button of a hand piece.
class ConfusedSubmit : public Component {};

namespace ConfusePresentation {
Routine2Ptr Initialize(const GameMaster& game);  // which outlives it, or Destroy
void Destroy();

bool IsDoingRoulette();
void Update(std::string_view selectedCardUqId);  // the roulette runs while a confused card is selected
void StartRoulette(Region region);
void StopRoulette();
// Slows down by `append` a frame until it stays `min` frames on a cell, and comes to rest there.
Routine2Ptr FixRoulette(Location loc, float min = 7, float append = 0.15f);

Routine2Ptr UpdateConfuseEffect(const ModelVisitor& mVisitor);  // the marks on the acting side's hand
Routine2Ptr HideConfusionEffect();

// For a playback.
bool IsRequiredConfuseEffect(std::string_view uqId, bool isPlayersTurn);
Routine2Ptr PutPieceEffectTask(const JsonNode& putRecord, std::string_view uqId, bool isPlayersTurn);
}  // namespace ConfusePresentation

}  // namespace game
