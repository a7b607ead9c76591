// Lists of tournaments, the player's reservations among them, and what other screens make of a tournament.
#pragma once

#include "game/definitions/battles/custom_battle_search.h"
#include "game/models/modes/custom_battle.h"

namespace game {

NAMED_ENUM(CustomBattleCardLimitation, NONE, EXISTS, NOT_EXISTS);

namespace CustomBattleDefinition {

std::string_view GetTypeName(CustomBattleBetType type);
std::string_view GetTypeName(CustomBattleCardLimitation limitation);
inline bool AlreadyJoin(CustomBattleJoinAs role) {
  return role != CustomBattleJoinAs::NONE;
}

}  // namespace CustomBattleDefinition

using CustomBattleAreaPtr = std::shared_ptr<CustomBattleAreaModel>;

// What a search has found.
struct CustomBattleSearchListModel {
  std::vector<CustomBattleAreaPtr> BattleAreas;

  CustomBattleSearchListModel(const JsonNode& node, const RewardReader& reader, std::string_view key = "custom_battle");

  void SetBoards(const BoardDetailListModel& boards);
};

struct CustomBattlePickUpResultModel {
  CustomBattleSearchListModel FriendPromote, PickUp;

  CustomBattlePickUpResultModel(const JsonNode& node, const RewardReader& reader)
      : FriendPromote(node, reader, "friend_promote"), PickUp(node, reader, "pick_up") {}
};

// The announced tournaments whose beginning the player is told. The list changes only as a whole.
class CustomBattleReservationListModel {
 public:
  static constexpr int ReservationMaxCount = 3;
  static constexpr double SOON_MSEC = 150 * 60'000;

  CustomBattleReservationListModel() = default;
  CustomBattleReservationListModel(const JsonNode& node, const RewardReader& reader);

  const std::vector<CustomBattleAreaPtr>& Reservations() const { return reservations_; }
  int ReservationCount() const { return static_cast<int>(reservations_.size()); }
  bool ReservationExists() const { return !reservations_.empty(); }
  bool IsMaxReservations() const { return ReservationCount() >= ReservationMaxCount; }
  void UpdateAll(double now);

  bool AlreadyReserved(std::string_view battleAreaId) const;
  bool AlreadyReservedWithReservationTerm(const CustomBattleAreaModel& battle) const;
  // One that can be entered by now, other than the one in which he takes part.
  bool UnjoinEntryTermReservationExists(std::string_view joinedBattleId) const;
  // The first whose time from its entry to the end of its battles touches that of the schedule; null: none.
  const CustomBattleAreaModel* OverlapReservation(std::string_view excludedBattleId,
                                                  const BattleScheduleListModel& schedule) const;
  // Whose battles begin soon or have begun; null: none.
  const CustomBattleAreaModel* FindReservationStartWithin150Minutes(std::string_view excludedBattleId,
                                                                    double now) const;

 private:
  std::vector<CustomBattleAreaPtr> reservations_;
};

// The answer of "/custombattle/receiveprize".
struct CustomBattleReceivePrizeModel {
  PrizeModel Prize;
  ResultMessageListModel ResultMessageList;

  CustomBattleReceivePrizeModel(const JsonNode& node, const RewardReader& reader);
};

// The answer of "/custombattle/ranking", in the server's order.
struct CustomBattleRankingListModel {
  std::vector<TopRankingModel> Rankings;

  explicit CustomBattleRankingListModel(const JsonNode& node);
};

namespace CustomBattleShareService {

// What the page on which a player shares his tournament asks for.
JsonNode CreateShareContext(const CustomBattleAreaModel& customBattle);

}  // namespace CustomBattleShareService

}  // namespace game
