// The guide through a beginner's first tasks, and the hands that lead him there.
#pragma once

namespace game {

void RegisterGuideScreens();

}  // namespace game
