// What a blow does to the whole stage.
#pragma once

namespace game {

// The board jolts towards the side that is hit, the farther the greater the share of its bar; before that, all stands
// still for a moment if it is more than a quarter.
void StrikeStage(float share, bool isUpwards);

}  // namespace game
