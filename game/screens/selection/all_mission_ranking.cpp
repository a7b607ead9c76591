// The ranking of a mission of all players: everybody's best, or that of the friends.

#include "game/models/selection/rankings.h"
#include "game/screens/selection/selection.h"
#include "game/services/server/endpoints.h"
#include "game/ui/players/ranking_cells.h"
#include "game/ui/players/tabbed_ranking.h"

namespace game {

ScreenPtr MakeAllMissionRanking(DisplayObjectContainer& container, const AllMissionRankingScreen& screen) {
  RankingLook look{NavigationBarStyle::PURPLE, NavigationBarTitleIcon::DECISIVE, "vscpu"};
  look.artwork = {LinkageSWF::MISSION_PROGRESS};
  return MakeTabbedRanking<VsAllMissionRankingListModel, RankingMissionCell>(
      container, look,
      [groupId = screen.groupId](const char* type) { return Endpoints::MissionRankingAPI(groupId, type); },
      [](RankingMissionCell& cell, bool isSelf, const VsAllMissionRankingModel& row) { cell.Update(isSelf, row); });
}

}  // namespace game
