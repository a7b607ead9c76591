// The sample cards and decks of content/master.
#pragma once

#include "game/definitions/cards/content_master.h"

namespace game {

const ContentMaster& SampleMaster();

}  // namespace game
