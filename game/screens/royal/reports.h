// What the royal battle's top leads to.
#pragma once

#include "game/ui/frame/app_view_controller.h"

namespace game {

// Names are enough for these declarations; whoever builds a report model or calls into the use
// case needs the full headers.
class RoyalBattleInfoModel;
class StockChallengeUseCase;
struct RoyalBattleReportModel;

// `term` is read during the call; for its requests the ranking keeps a copy of the id.
ScreenPtr MakeRoyalBattleRanking(DisplayObjectContainer& container, const RoyalBattleInfoModel& term);
ScreenPtr MakeRoyalBattleReport(DisplayObjectContainer& container, std::string termId);
ScreenPtr MakeStockChallengeList(DisplayObjectContainer& container, std::shared_ptr<StockChallengeUseCase> challenges);

// On the modal layer.
void PresentRoyalBattleReportMenu(const std::vector<RoyalBattleReportModel>& reports,
                                  std::function<void(const std::string& termId)> selected);

}  // namespace game
