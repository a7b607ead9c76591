/*
 * Answers questions about one area from its own fields and its schedule list: whether it is open,
 * what its banner shows, what it costs and which term it is in. The schedule questions go through
 * SchedulesOf, which puts an empty list in place of a missing one, so the list's own null result
 * covers both cases. Both stamina questions end in BonusHelper::GetRequiredStamina. Nothing is
 * remembered between calls, so the answers follow the area as it was last updated and the `now`
 * that is passed in.
 */
#include "game/models/selection/battle_area_helper.h"

#include <cmath>

#include "engine/base/text.h"
#include "game/base/time/session_period.h"

namespace game {

int BonusHelper::ConvertHalfStamina(int stamina) {
  // 7 becomes 3.5 and then 3.
  return static_cast<int>(std::floor(static_cast<float>(stamina) * 0.5f));
}

int BonusHelper::GetRequiredStamina(int stamina, const ImmutableBonusListModel* bonuses, double now) {
  // Without a bonus list the full cost stands.
  return bonuses && bonuses->ExistHalfStaminaBonusNow(now) ? ConvertHalfStamina(stamina) : stamina;
}

namespace BattleAreaHelper {
namespace {

using enum BattleScheduleTerm;

const BattleScheduleListModel& SchedulesOf(Area area) {
  // Static because a reference to it is returned; a local list would be gone before the caller
  // reads it.
  static const BattleScheduleListModel none;
  return area && area->ScheduleList ? *area->ScheduleList : none;
}

}  // namespace

bool IsInSessionNow(Area area, double now) {
  if (!area) return false;
  // A cup is open only inside one of its terms, so a gap between two terms closes it even when its
  // overall period goes on.
  if (area->BattleType == BattleType::CUP) return GetScheduleNow(area, now) != nullptr;
  return area->IsQuest() || IsInSession(area->FromTime, area->ToTime, now);
}

std::string GetBannerBundleId(Area area) {
  if (!area) return {};
  if (area->BattleType == BattleType::COLOSSEUM) return area->ColosseumShortId;
  if (area->BattleType != BattleType::CUP) return area->Id;
  BattleScheduleTerm term = area->CurrentScheduleTerm();
  // A truce, or a moment without a schedule in a cup that has an end time, borrows the banner of
  // the battle term.
  if (term == TRUCE || (!area->CurrentSchedule && area->ToTime > 0)) term = BATTLE;
  return area->Id + "_" + ToLower(EnumName(term));
}

std::string_view GetBannerMessagePrefix(Area area) {
  if (!area || !area->IsEvent()) return "";
  if (area->BattleType != BattleType::CUP && area->BattleType != BattleType::CUSTOM_BATTLE) return "開催期間";
  switch (area->CurrentScheduleTerm()) {
    case RESERVATION:
      return "通知登録受付中";
    case PREPARATION:
      return "準備中";
    case ENTRY:
      return "参加受付中";
    case BATTLE:
    case TRUCE:
      return "開催期間";
    case TOTALIZATION:
      return "集計中";
    case RESULT:
      return "結果掲載中";
    default:
      return area->ToTime > 0 ? "開催期間" : "開催期間外";
  }
}

bool IsBeginnerDeckUsable(Area area) {
  return area && area->IsQuest();
}

CupTitleId GetProgressCupTitleId(Area area) {
  if (!area || area->BattleType != BattleType::CUP || area->Ranking <= 0) return CupTitleId::UNKNOWN;
  // Both ends belong to the band and the first match wins: with bands 1 to 10 and 11 to 100, place
  // 10 earns the first title and place 11 the second.
  for (const ImmutableRankingThresholdModel& band : area->RankingThresholds) {
    if (band.From <= area->Ranking && area->Ranking <= band.To) return band.TitleId;
  }
  return CupTitleId::UNKNOWN;
}

int GetBattleStaminaNow(Area area, double now) {
  return area ? BonusHelper::GetRequiredStamina(area->DefaultStamina, &area->BonusList, now) : 0;
}

int GetStageStaminaNow(Area area, int stageIndex, double now) {
  const auto stage = area ? area->GetStageAt(stageIndex) : nullptr;
  return stage ? BonusHelper::GetRequiredStamina(stage->Stamina, &area->BonusList, now) : 0;
}

Schedule GetScheduleNow(Area area, double now) {
  return SchedulesOf(area).GetNow(now);
}

Schedule GetNextBattleSchedule(Area area, Schedule schedule) {
  // `schedule` must point into this area's own list, since GetNext compares addresses; a copy with
  // equal values finds nothing.
  return SchedulesOf(area).GetNext(schedule);
}

Schedule GetNextDayFirstBattleTermSchedule(Area area, double now) {
  return SchedulesOf(area).GetNextDayFirstBattleTerm(now);
}

Schedule GetTargetTermSchedule(Area area, BattleScheduleTerm term) {
  return SchedulesOf(area).First(term);
}

bool EditableDeckTerm(Area area, double now) {
  const Schedule current = GetScheduleNow(area, now);
  // Between two terms there is no current schedule, and the deck is then not editable.
  return current && (current->Term == PREPARATION || current->Term == BATTLE || current->Term == TRUCE);
}

}  // namespace BattleAreaHelper
}  // namespace game
