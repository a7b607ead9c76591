#pragma once

#include "game/definitions/cards/reference_cards.h"

namespace game {

CardReference& CurrentCatalogue();  // all cards that are released, whoever owns them, by the server's time

}  // namespace game
