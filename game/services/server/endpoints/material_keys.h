// The keys under which requests name the cards that they spend.
#pragma once

#include "game/services/server/request_values.h"

namespace game::Endpoints {

JsonNode KeysOf(const MaterialCards& materials);  // "material_card_uqid" and "material_card_bank"

}  // namespace game::Endpoints
