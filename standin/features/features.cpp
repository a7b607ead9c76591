/*
 * Builds the table that leads from a request's path to the code that answers it. The fixed answers
 * of the catalog go in first, then each feature puts in its own handlers. All write into the same
 * table, so a feature that assigns a path which is there already replaces the fixed answer.
 */
#include "standin/features/features.h"

namespace standin {

Routes AllRoutes(const Catalog& catalog) {
  Routes routes;
  for (const auto& [path, data] : catalog.FixedAnswers()) {
    // The handler holds a reference to the catalog's data, which must therefore live as long as
    // the table.
    routes[path] = {[&data = data](Call&) { return data; }, !path.starts_with("/common/")};
  }
  AddAccountRoutes(routes);
  AddMemberRoutes(routes);
  AddFriendRoutes(routes);
  AddCardRoutes(routes);
  AddGrowthRoutes(routes);
  AddNotificationRoutes(routes);
  AddBattleRoutes(routes);
  AddDeckRoutes(routes);
  AddViewingRoutes(routes);
  AddStockDeckRoutes(routes);
  AddSoloRoutes(routes);
  AddEventRoutes(routes);
  AddMatchingRoutes(routes);
  AddProfileCardRoutes(routes);
  AddProfileRoutes(routes);
  AddStampRoutes(routes);
  AddOnlineBattleRoutes(routes);
  AddSeriesRoutes(routes);
  AddClassMatchRoutes(routes);
  AddCupRoutes(routes);
  AddRoyalBattleRoutes(routes);
  AddColosseumRoutes(routes);
  AddTournamentRoutes(routes);
  AddTournamentStandingRoutes(routes);
  AddChampionshipRoutes(routes);
  AddFirstPlayRoutes(routes);
  AddGuideRoutes(routes);
  AddPurchaseRoutes(routes);
  AddShopRoutes(routes);
  AddMenuRoutes(routes);
  AddLoginBonusRoutes(routes);
  AddMissionRoutes(routes);
  AddPanelMissionRoutes(routes);
  AddGiftBoxRoutes(routes);
  AddGachaRoutes(routes);
  return routes;
}

}  // namespace standin
