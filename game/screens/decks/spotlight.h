// How the lessons of deck building point things out.
#pragma once

#include <string>
#include <vector>

#include "engine/draw/rectangle.h"
#include "engine/run/task.h"
#include "game/services/data/tutorial_flags.h"

namespace game {

struct Spotlight {
  Rectangle area;  // on the stage; all around it is dim
  std::string words;
};

// One after another on the modal layer, each until the player taps. They go when the task is dropped.
Task<> ShowSpotlights(std::vector<Spotlight> spotlights);

Task<> ProgressTutorial(const AbstractTutorialFlag& flag, int value);  // under the lock

}  // namespace game
