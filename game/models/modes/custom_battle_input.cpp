/*
 * Keeps the choices for a new tournament or a search consistent, and turns them into a schedule, a
 * question to confirm or the first reason against opening. The setters take a partner value or the
 * deck kind along, which writing the public fields directly does not. The second class offers the
 * start times of an announced tournament. There the date decides the hours and the hour decides
 * the minutes, so a change of one recomputes what lies below it.
 */
#include "game/models/modes/custom_battle_input.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "game/base/text/html_utils.h"
#include "game/base/time/date_time_utils.h"

namespace game {
namespace {

constexpr double MINUTE_MSEC = 60'000;
constexpr int MINUTE_STEP = 10;

bool Contains(const std::vector<std::string>& ids, const MetaCard& card) {
  return std::ranges::count(ids, card->Id) > 0;
}

int IndexOf(const std::vector<int>& values, int value) {
  const auto found = std::ranges::find(values, value);
  return found == values.end() ? -1 : static_cast<int>(found - values.begin());
}

// The steps from `from` to `to`, both included.
std::vector<int> Steps(int from, int to, int step) {
  std::vector<int> values;
  for (int value = from; value <= to; value += step) values.push_back(value);
  return values;
}

}  // namespace

CustomBattleInput::CustomBattleInput(int userMaxCost, const std::vector<BattleBoardModel>& boardList)
    : BattleDuration(DEFAULT_BATTLE_DURATION),
      MinDeckCost(0),
      AllowJoinAfterStart(true),
      ExistsRankingDiffPoint(true),
      entryDuration_(DEFAULT_ENTRY_DURATION) {
  // COST_LIST falls, so the first cost that is not above the player's is the greatest he can use:
  // 165 gives 160. Below 80 nothing fits, and the last entry, 80, is taken.
  const auto cost = std::ranges::find_if(COST_LIST, [&](int each) { return each <= userMaxCost; });
  MaxDeckCost = cost == COST_LIST.end() ? COST_LIST.back() : *cost;
  if (!boardList.empty()) BoardList = {boardList.front()};
}

void CustomBattleInput::SetReservation(bool isReservation) {
  isReservation_ = isReservation;
  // Turning the reservation off again does not bring the cup kind back.
  if (isReservation && DeckKind == DeckKind::CUP) DeckKind = DeckKind::NORMAL;
}

void CustomBattleInput::SetMaxCurrentUser(int userNum) {
  MaxUserNum = userNum;
  // With 300 to 500 chosen, a new maximum of 100 pulls the minimum down to 100 too.
  MinUserNum = std::min(MinUserNum, userNum);
}

void CustomBattleInput::SetMinCurrentUser(int userNum) {
  MinUserNum = userNum;
  MaxUserNum = std::max(MaxUserNum, userNum);
}

void CustomBattleInput::SetMaxDeckCost(int cost) {
  MaxDeckCost = cost;
  MinDeckCost = std::min(MinDeckCost, cost);
}

void CustomBattleInput::SetMinDeckCost(int cost) {
  MinDeckCost = cost;
  MaxDeckCost = std::max(MaxDeckCost, cost);
}

void CustomBattleInput::CheckChoosableDeckKind(const std::vector<game::DeckKind>& choosable) {
  if (!choosable.empty() && std::ranges::count(choosable, DeckKind) == 0) DeckKind = choosable.front();
}

bool CustomBattleInput::PosessionCardsEmptyInRequiredCards(const std::vector<std::string>& posessionCards) const {
  // Also true when no card is required at all, since none_of holds for an empty list.
  return std::ranges::none_of(RequiredCards, [&](const MetaCard& card) { return Contains(posessionCards, card); });
}

void CustomBattleInput::RemoveBanCardsFromRequiredCards(const std::vector<std::string>& banCards) {
  std::erase_if(RequiredCards, [&](const MetaCard& card) { return Contains(banCards, card); });
}

// The checks stop at the first that fails, so a player without tag and name hears of the tag only.
// Coins equal to the bet are enough.
std::optional<std::string> CustomBattleInput::GetInvalidReasons(std::int64_t userBattleCoin) const {
  if (HashTag.empty()) return "・ハッシュタグが入力されていません";
  if (userBattleCoin < BetBattleCoin) return "・バトルコインが不足しています";
  if (Name.empty()) return "・大会名が入力されていません";
  return std::nullopt;
}

std::string CustomBattleInput::GetConfirmMessage() const {
  const std::string conditions =
      "\n\n・あとで開催を取りやめることができます。\n・エントリー期間に最低参加人数が集まらない場合開催されません。";
  switch (BetBattleCoin) {
    case 0:
      return "「" + Name + "」を開催しますか？" + conditions;
    case 1:
      return HtmlUtils::BattleCoin(BetBattleCoin, true) + "を消費して、「" + Name + "」を開催しますか?" + conditions +
             "バトルコインはギフトBOXに返却されます。";
    default:
      return "不正なカスタム大会のタイプです\n\n" + NumberText(BetBattleCoin);
  }
}

BattleScheduleListModel CustomBattleInput::BattleSchedule(double entryStartTime) const {
  // An announced tournament ignores entryStartTime and counts back from BattleFromTime. As
  // EntryDuration is then the same 30 minutes, the battles begin exactly there: for 20:00 the
  // entry opens at 19:30, and with 60 minutes of battle all ends at 21:00.
  const double entry = std::trunc(isReservation_ ? EntryFromTimeWithReservation() : entryStartTime);
  const double battle = entry + EntryDuration() * MINUTE_MSEC;
  const auto term = [](const char* name, double from, double to) {
    return JsonNode::Object({{"term", name}, {"from_time", from}, {"to_time", to}});
  };
  return BattleScheduleListModel(JsonNode::Array()
                                     .Add(term("entry", entry, battle))
                                     .Add(term("battle", battle, battle + BattleDuration * MINUTE_MSEC)));
}

bool CustomBattleInput::OverlapReservationWithMaintenance(double now) const {
  if (!isReservation_ || (DeckKind != DeckKind::CLASS_MATCH && DeckKind != DeckKind::GLORY_MODE)) return false;
  // Months of the Japanese calendar are compared, not spans of time: 23:00 on the 31st and 01:00
  // on the 1st already differ.
  return DateTimeUtils::ToJapaneaseDateTime(BattleFromTime).Month() !=
             DateTimeUtils::ToJapaneaseDateTime(now).Month() ||
         GloryModeMaintenance::IsEndOfMonthMaintenance(BattleFromTime);
}

// --- The start of an announced one

CustomBattleReserveTimeService::CustomBattleReserveTimeService(double now) {
  const DateTime present = DateTimeUtils::ToJapaneaseDateTime(now);
  for (const int hours : {3, 24, 48, 72}) {
    // Each date keeps its time of day, because UpdateHours takes the latest hour from the last
    // one.
    const DateTime date = present + TimeSpan::FromHours(hours);
    // At 10:00 this gives four days. At 22:00 three hours later is already tomorrow, the same day
    // as 24 hours later, so only three remain.
    if (dates_.empty() || dates_.back().Day() != date.Day()) dates_.push_back(date);
  }
  startHour_ = dates_.front().Hour();
  startMinute_ = present.Minute();
  if (startHour_ == 23 && startMinute_ > 60 - MINUTE_STEP) {  // the first step lies beyond midnight
    // At 20:55 the earliest moment is 23:55, so the choice begins at 0:00 on the next day.
    dates_.erase(dates_.begin());
    startHour_ = startMinute_ = 0;
  }
  UpdateHours();
}

int CustomBattleReserveTimeService::CurrentHourIndex() const {
  return IndexOf(hours_, hour_);
}

int CustomBattleReserveTimeService::CurrentMinuteIndex() const {
  return IndexOf(minutes_, minute_);
}

void CustomBattleReserveTimeService::UpdateDate(int index) {
  if (index < 0 || index >= std::ssize(dates_)) return;
  dateIndex_ = index;
  UpdateHours();
}

void CustomBattleReserveTimeService::UpdateHour(int hour) {
  hour_ = hour;
  UpdateMinutes();
}

void CustomBattleReserveTimeService::UpdateHours() {
  const bool isFirst = dateIndex_ == 0, isLast = dateIndex_ + 1 == std::ssize(dates_);
  // If the earliest moment is 13:55, no step is left in that hour and the hours begin at 14. This
  // cannot reach 24, since the constructor has moved such a start to the next day.
  const int from = !isFirst ? 0 : startMinute_ > 60 - MINUTE_STEP ? startHour_ + 1 : startHour_;
  hours_ = Steps(from, isLast && !isFirst ? CurrentDate().Hour() : 23, 1);
  // An hour chosen before stays if the new date offers it too.
  if (CurrentHourIndex() < 0) hour_ = hours_.front();
  // Must come last, as the minutes depend on both hours_ and hour_.
  UpdateMinutes();
}

void CustomBattleReserveTimeService::UpdateMinutes() {
  const bool isFirst = dateIndex_ == 0, isLast = dateIndex_ + 1 == std::ssize(dates_);
  int from = 0, to = 60 - MINUTE_STEP;
  // In the first hour the minute is rounded up, 41 to 50. 55 becomes 60 and wraps to 0, which fits
  // because UpdateHours has then begun an hour later. In the last hour it is rounded down, so 55
  // ends the steps at 50.
  if (isFirst && hour_ == hours_.front())
    from = (startMinute_ + MINUTE_STEP - 1) / MINUTE_STEP * MINUTE_STEP % 60;
  else if (isLast && hour_ == CurrentDate().Hour())
    to = startMinute_ / MINUTE_STEP * MINUTE_STEP;
  minutes_ = Steps(from, to, MINUTE_STEP);
  if (CurrentMinuteIndex() < 0) minute_ = minutes_.front();
}

double CustomBattleReserveTimeService::BattleStartUnixTime() const {
  const DateTime date = CurrentDate();
  const DateTime start(date.Year(), date.Month(), date.Day(), hour_, minute_);
  // Japan's clocks are nine hours ahead of UTC all year, so 20:00 there is 11:00 UTC.
  return (start - TimeSpan::FromHours(9)).UnixTime();
}

}  // namespace game
