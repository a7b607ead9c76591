// What a player fills in before he opens a tournament, or searches for one, and when an announced one may begin. Times
// are the server's Unix milliseconds, calendars those of Japan.
#pragma once

#include <array>

#include "engine/base/date_time.h"
#include "game/definitions/cards/meta_card.h"
#include "game/models/modes/custom_battle_lists.h"

namespace game {

// The time left for entries, in minutes.
struct CustomBattleRemainMinutes {
  int Upper, Lower;
  bool operator==(const CustomBattleRemainMinutes&) const = default;
};

struct CustomBattleInput {
  static constexpr int GLORY_MODE_DECK_COST = 180;
  static constexpr std::array BATTLE_DURATIONS = {30, 45, 60, 90};  // minutes
  static constexpr int DEFAULT_BATTLE_DURATION = 60;
  static constexpr std::array ENTRY_DURATIONS = {5, 15, 30, 60};
  static constexpr int DEFAULT_ENTRY_DURATION = 15;
  static constexpr int RESERVATION_ENTRY_DURATION = 30;
  static constexpr int LIMIT_COST = 200;  // stands for no limit
  static constexpr std::array COST_LIST = {200, 190, 180, 170, 160, 150, 140, 130, 120, 110, 100, 90, 80};
  static constexpr std::array DECK_TYPE_LIST = {DeckType::COMBINATION, DeckType::CONTROL, DeckType::BEATDOWN,
                                                DeckType::DECK};
  static constexpr std::array DECK_KIND_LIST = {game::DeckKind::NORMAL, game::DeckKind::CLASS_MATCH,
                                                game::DeckKind::GLORY_MODE, game::DeckKind::CUP};
  static constexpr std::array CURRENT_USER_NUM = {1000, 500, 300, 100, 50, 10, 0};
  static constexpr std::array<CustomBattleRemainMinutes, 6> ENTRY_REMAIN_MINUTES_LIST = {
      {{60, 51}, {50, 41}, {40, 31}, {30, 21}, {20, 11}, {10, 0}}};

  CustomBattleInput() = default;                                                       // a search without conditions
  CustomBattleInput(int userMaxCost, const std::vector<BattleBoardModel>& boardList);  // a new tournament

  // --- Of both

  std::string Name, HashTag;  // the tag with its "#"
  int BattleDuration = 0;     // minutes; 0: any
  int MaxDeckCost = COST_LIST.front(), MinDeckCost = COST_LIST.back();
  std::vector<DeckType> DeckTypes;  // none: any
  game::DeckKind DeckKind = DECK_KIND_LIST.front();
  CustomBattleConceptId ConceptId;
  std::optional<bool> AllowJoinAfterStart;

  // --- Of a new tournament

  int BetBattleCoin = 0;
  std::string Password;
  std::vector<BattleBoardModel> BoardList;
  MetaCards BanCards, RequiredCards;
  int BattleCountLimit = 0;  // 0: none
  std::vector<std::uint64_t> InviteUserIds;
  bool AppliedClassMatchMastersRule = false, ExistsRankingDiffPoint = false;
  double BattleFromTime = 0;  // of an announced one

  // --- Of a search

  CustomBattleBetType BetType = CustomBattleBetType::UNKNOWN;
  CustomBattleCardLimitation CardLimitation = CustomBattleCardLimitation::NONE;
  int MaxUserNum = CURRENT_USER_NUM.front(), MinUserNum = CURRENT_USER_NUM.back();
  CustomBattleRemainMinutes EntryRemainMinutes = ENTRY_REMAIN_MINUTES_LIST.back();
  bool IsBonus = false;
  std::string BattleId;

  bool IsReservation() const { return isReservation_; }
  void SetReservation(bool isReservation);  // announced ones are not fought with cup decks
  int EntryDuration() const { return isReservation_ ? RESERVATION_ENTRY_DURATION : entryDuration_; }
  bool EntryDurationEditable() const { return !isReservation_; }
  void SetEntryDuration(int minutes) { entryDuration_ = minutes; }

  // Each takes its partner along where they would cross.
  void SetMaxCurrentUser(int userNum);
  void SetMinCurrentUser(int userNum);
  void SetMaxDeckCost(int cost);
  void SetMinDeckCost(int cost);

  void CheckChoosableDeckKind(const std::vector<game::DeckKind>& choosable);  // with none the kind stays

  bool IsRequiredCardConceptButCardEmpty() const { return ConceptId.IsRequiredCard() && RequiredCards.empty(); }
  bool PosessionCardsEmptyInRequiredCards(const std::vector<std::string>& posessionCards) const;
  void RemoveBanCardsFromRequiredCards(const std::vector<std::string>& banCards);

  std::optional<std::string> GetInvalidReasons(std::int64_t userBattleCoin) const;  // one of them; nothing: all is well
  std::string GetConfirmMessage() const;

  double EntryFromTimeWithReservation() const { return BattleFromTime - RESERVATION_ENTRY_DURATION * 60'000; }
  BattleScheduleListModel BattleSchedule(double entryStartTime) const;  // an announced one knows its own start
  // Whether the season of its decks has ended by then.
  bool OverlapReservationWithMaintenance(double now) const;

 private:
  int entryDuration_ = 0;
  bool isReservation_ = false;
};

// When an announced tournament may begin: from three hours after `now` to three days after it, in steps of ten minutes.
// The earliest is chosen at first.
class CustomBattleReserveTimeService {
 public:
  explicit CustomBattleReserveTimeService(double now);

  const std::vector<DateTime>& Dates() const { return dates_; }  // what clocks in Japan show; only the days count
  const std::vector<int>& ActiveHours() const { return hours_; }
  const std::vector<int>& ActiveMinutes() const { return minutes_; }

  DateTime CurrentDate() const { return dates_[dateIndex_]; }
  int CurrentHour() const { return hour_; }
  int CurrentMinute() const { return minute_; }
  int DateIndex() const { return dateIndex_; }
  int CurrentHourIndex() const;
  int CurrentMinuteIndex() const;

  // An hour or minute that the new choice does not offer becomes its first.
  void UpdateDate(int index);
  void UpdateHour(int hour);
  void UpdateMinute(int minute) { minute_ = minute; }

  double BattleStartUnixTime() const;

 private:
  void UpdateHours();
  void UpdateMinutes();

  std::vector<DateTime> dates_;
  std::vector<int> hours_, minutes_;
  int startHour_, startMinute_;
  int dateIndex_ = 0, hour_ = 0, minute_ = 0;
};

}  // namespace game
