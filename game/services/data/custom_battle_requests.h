// What the screens of tournaments ask of the server. The tasks fail with an APIErrorException.
//
// Joining, leaving, reserving and their like can be undone. So each takes effect once, however often its answer is
// lost, until the top screen has asked anew how things stand.
#pragma once

#include "engine/run/task.h"
#include "game/models/modes/custom_battle_input.h"
#include "game/services/server/endpoints.h"

namespace game {

namespace CustomBattleAPIRepository {

Task<std::shared_ptr<CustomBattleInfoModel>> GetInfo();
Task<std::vector<TickerModel>> UpdateTicker(const std::string& battleAreaId);
Task<std::shared_ptr<CustomBattlePickUpResultModel>> Pickup();  // at most a minute old
Task<UserListModel<UserModel>> GetMembers(const std::string& customBattleId);
Task<UserListModel<UserModel>> GetResevedMemberList(const std::string& customBattleId);
Task<CustomBattleSearchListModel> Search(CustomBattleSearchType type, const CustomBattleInput& input = {});

Task<CustomBattleInviteFriendListModel> GetInviteList(const std::string& customBattleId);  // of a new one without an id
Task<> Invite(const std::string& customBattleId, const std::vector<std::uint64_t>& friendIds);

Task<> Create(const APIRequest& request);  // a CustomBattleCreateAPI
Task<> Join(const std::string& customBattleId, const std::optional<std::string>& password, CustomBattleSearchType from,
            bool joinAfterStart);
Task<> Start(const std::string& customBattleId);                         // before its time
Task<ResultMessageListModel> Cancel(const std::string& customBattleId);  // he leaves it; a promoter calls it off

Task<CustomBattleReportListModel> GetReports();
Task<CustomBattleReportModel> GetReportDetail(const std::string& battleId);
Task<CustombattleCreateEventRankingModel> GetCreateEventRanking(const std::string& eventId);

}  // namespace CustomBattleAPIRepository

Endpoints::CustomBattleForm FormOf(const CustomBattleInput& input);

// The player's reservations, shared by the top and all that it opens.
class CustomBattleReservationUseCase {
 public:
  using List = CustomBattleReservationListModel;

  const List& ReservationList() const { return *reservations_; }  // empty before it is retrieved
  Task<> RetrieveReservationList();                               // at most five minutes old
  Task<> Reserve(std::string battleAreaId, CustomBattleSearchType searchType);
  Task<> Cancel(std::string battleAreaId);

 private:
  Task<> Change(APIRequest request);

  std::shared_ptr<List> reservations_ = std::make_shared<List>();
};

using CustomBattleReservations = std::shared_ptr<CustomBattleReservationUseCase>;

}  // namespace game
