// What the stage's title card and result screens borrow from the application's frame, which lies above them.
#pragma once

#include "game/stage/hud/start_view.h"
#include "game/stage/results/result_screen.h"

namespace game {

BattleStartView::Frame StartViewFrame();
ResultActions ResultScreenActions();
void PresentProblemReportWebView(const std::string& pvpBattleNo, std::function<void(bool wasSent)> closed);

}  // namespace game
