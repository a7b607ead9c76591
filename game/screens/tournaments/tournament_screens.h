// The makers of all screens of this feature, through which its files open each other's. Whoever has left one returns to
// the top (Content::CUSTOM_BATTLE_TOP), which asks the server anew and opens the screen of the present term.
#pragma once

#include "game/services/data/custom_battle_requests.h"
#include "game/ui/frame/app_view_controller.h"

namespace game {

using CustomBattleInfoPtr = std::shared_ptr<CustomBattleInfoModel>;

// --- Finding one

// Somebody else's tournament, and how the player has come to it.
struct FoundCustomBattle {
  CustomBattleAreaPtr area;
  CustomBattleSearchType from;
  CustomBattleReservations reservations;
  CustomBattleJoinAs joinAs = CustomBattleJoinAs::NONE;  // in the one in which he takes part
};

ScreenPtr MakeCustomBattleSearch(DisplayObjectContainer& container, CustomBattleInfoPtr info,
                                 CustomBattleReservations reservations);
ScreenPtr MakeCustomBattleSearchList(DisplayObjectContainer& container, BoardDetailListModel boards,
                                     CustomBattleSearchType type, CustomBattleInput input,
                                     CustomBattleReservations reservations);
ScreenPtr MakeCustomBattleReservationList(DisplayObjectContainer& container, CustomBattleReservations reservations,
                                          CustomBattleJoinAs joinAs);
ScreenPtr MakeCustomBattleFriendPromoteList(DisplayObjectContainer& container, CustomBattleReservations reservations,
                                            CustomBattleSearchListModel friendPromotes, CustomBattleJoinAs joinAs);
ScreenPtr MakeCustomBattleJoinDetail(DisplayObjectContainer& container, FoundCustomBattle found);
ScreenPtr MakeCustomBattleReservationTermMember(DisplayObjectContainer& container, FoundCustomBattle found);
ScreenPtr MakeFoundCustomBattle(DisplayObjectContainer& container, FoundCustomBattle found);  // of its present term

// --- Who takes part, or has reserved an announced one

ScreenPtr MakeCustomBattleMemberList(DisplayObjectContainer& container, const CustomBattleAreaModel& area);
ScreenPtr MakeCustomBattleRanking(DisplayObjectContainer& container, std::string customBattleId);

// --- The player's own, by its term

ScreenPtr MakeCustomBattleReservationTerm(DisplayObjectContainer& container, CustomBattleAreaPtr area, bool canInvite);
ScreenPtr MakeCustomBattleEntryTerm(DisplayObjectContainer& container, CustomBattleAreaPtr area, bool canInvite);
ScreenPtr MakeCustomBattleBattleTerm(DisplayObjectContainer& container, CustomBattleAreaPtr area,
                                     CustomBattleGloryModeStatus gloryModeStatus);
ScreenPtr MakeCustomBattleTotalizationTerm(DisplayObjectContainer& container, CustomBattleAreaPtr area);
ScreenPtr MakeCustomBattleResultTerm(DisplayObjectContainer& container, CustomBattleReportModel report);
ScreenPtr MakeCustomBattleReportList(DisplayObjectContainer& container);
Task<> ShowCustomBattleResult(AppViewController& from, std::string battleId);  // of one that is over

// --- Creating one (create/)

ScreenPtr MakeCustomBattleCreate(DisplayObjectContainer& container, CustomBattleInfoPtr info,
                                 CustomBattleReservations reservations);

// A modal, to a tournament that exists. After `failed` the server knows whether friends can still be invited.
void PresentCustomBattleInviteFriendList(std::string customBattleId, std::function<void()> invited,
                                         std::function<void()> failed);

// --- Around them (periphery/)

// The second page of the top, in that part of the stage. It becomes a page of its owner (BePageOf).
ScreenPtr MakeCustomBattleChallenges(DisplayObjectContainer& container, Rectangle contentRect);
ScreenPtr MakeCustomBattleCreateEvent(DisplayObjectContainer& container, std::string eventId);

}  // namespace game
