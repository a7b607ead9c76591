// What the stage's title card and result screens borrow from the application's frame, which lies above them.
#pragma once

#include "game/stage/hud/start_view.h"
#include "game/stage/results/result_screen.h"

namespace game {

struct CampaignRecord;

BattleStartView::Frame StartViewFrame();
ResultActions ResultScreenActions();
std::shared_ptr<DisplayObject> CreateCampaignPlate(const CampaignRecord& campaign);  // around its origin
void PresentProblemReportWebView(const std::string& pvpBattleNo, std::function<void(bool wasSent)> closed);

}  // namespace game
