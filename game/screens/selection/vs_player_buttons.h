// The buttons of the versus menu: what each mode shows on its own.
#pragma once

#include "game/models/selection/vs_player.h"
#include "game/screens/selection/top_button.h"

namespace game {

// From its clip in the header. Null for a category that has none.
std::shared_ptr<TopButton> CreateVsPlayerButton(const std::shared_ptr<MovieClip>& header, const VsPlayerModel& model,
                                                BattleCategory category, std::function<void()> selected);

// One below the other, but the viewing and the practice side by side. Gives their height.
float LayoutVsPlayerButtons(const std::vector<std::pair<BattleCategory, std::shared_ptr<TopButton>>>& buttons);

}  // namespace game
