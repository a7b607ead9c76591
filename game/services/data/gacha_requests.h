// Asks for the gachas and draws them. The tasks fail with an APIErrorException.
#pragma once

#include "engine/run/task.h"
#include "game/models/gacha/gacha_result.h"

namespace game {

class APIRequest;

GachaReader CurrentGachaReader();

namespace GachaAPIRepository {

// Shared by all who ask, and kept for some minutes: what a screen changes in it, the next one sees.
Task<std::shared_ptr<GachaListModel>> GetList();
// When this ends, the price is paid and the cards are the player's, also in the UserManager.
Task<std::shared_ptr<const ImmutableGachaResultModel>> Draw(APIRequest request, Gacha gacha);

}  // namespace GachaAPIRepository
}  // namespace game
