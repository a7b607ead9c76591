// The ranking, the report and the review of one season of the championship, named as the server does: "20263".
#pragma once

#include "game/models/modes/skarvel.h"
#include "game/ui/frame/app_view_controller.h"

namespace game {

ScreenPtr MakeSkarvelRanking(DisplayObjectContainer& container, std::string season);
ScreenPtr MakeSkarvelReport(DisplayObjectContainer& container, SkarvelReportModel report);
ScreenPtr MakeSkarvelSummary(DisplayObjectContainer& container, std::string season, std::string seasonName);

// The menu of the seasons that have a report.
Task<> PresentSkarvelReportMenu(std::function<void(const SkarvelReportModel& report)> selected);

}  // namespace game
