// The flows of this folder, each in its own file.
#pragma once

namespace game {

void RegisterIntro();
void RegisterTribeTest();

}  // namespace game
