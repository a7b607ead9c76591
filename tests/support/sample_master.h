// The cards of the tests, and those of the game.
#pragma once

#include "game/definitions/cards/content_master.h"

namespace game {

const ContentMaster& SampleMaster();  // tests/support/master
const ContentMaster& OwnMaster();     // content/master

}  // namespace game
