// The rankings and the reports of single seasons, which the top opens. A season is named as the server does, "202612".
#pragma once

#include "game/models/modes/class_match.h"
#include "game/ui/frame/app_view_controller.h"

namespace game {

ScreenPtr MakeClassMatchRanking(DisplayObjectContainer& container, std::string season);
ScreenPtr MakeGloryModeRanking(DisplayObjectContainer& container, std::string season);
ScreenPtr MakeClassMatchReport(DisplayObjectContainer& container, std::string season);
ScreenPtr MakeGloryModeReport(DisplayObjectContainer& container, std::string season);

// The menu of the seasons that have one.
void PresentSeasonReportMenu(std::vector<ClassMatchReport> reports, const std::string& currentSeason,
                             std::function<void(const std::string& season)> selected);

}  // namespace game
