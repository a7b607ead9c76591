// What a new player sees before he has a home: the intro, and the choice of his first companion.
#pragma once

namespace game {

void RegisterFirstSteps();

}  // namespace game
