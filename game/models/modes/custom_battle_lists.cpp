/*
 * Reads lists of tournaments, answers questions about the player's reservations and gathers what
 * the page for sharing needs. The searches among reservations go through FirstOf, which passes
 * over one tournament by its id and takes the first in list order that meets a test. What they
 * return points into tournaments the list holds, so it must not be used after these are gone.
 * UpdateAll hands the present time to each reservation, while other questions get a time or a
 * schedule as an argument.
 */
#include "game/models/modes/custom_battle_lists.h"

#include <algorithm>

#include "game/definitions/decks/deck_definition.h"
#include "game/models/shared/kept_answer.h"
#include "game/models/shared/record_reading.h"

namespace game {
namespace {

constexpr int MAX_PRIZE_LEVEL = 5;

std::vector<CustomBattleAreaPtr> ReadAreas(const JsonNode& array, const RewardReader& reader) {
  std::vector<CustomBattleAreaPtr> areas;
  for (const JsonNode& one : SoundPart(array).Items())
    areas.push_back(std::make_shared<CustomBattleAreaModel>(one, reader));
  return areas;
}

// The excluded tournament is skipped before the test runs. The result is a bare pointer that owns
// nothing; null means that none passed.
template <class Test>
const CustomBattleAreaModel* FirstOf(const std::vector<CustomBattleAreaPtr>& areas, std::string_view excludedId,
                                     Test test) {
  const auto found = std::ranges::find_if(areas, [&](const auto& one) { return one->Id != excludedId && test(*one); });
  return found == areas.end() ? nullptr : found->get();
}

// "竜/神/魔限定"
std::string Limitation(const std::vector<DeckType>& types) {
  // An empty list would leave the bare suffix, so CreateShareContext calls this only when there
  // are types.
  std::string text;
  for (const DeckType type : types) {
    if (!text.empty()) text += "/";
    text += DeckDefinition::ShortName(type);
  }
  return text + "限定";
}

}  // namespace

std::string_view CustomBattleDefinition::GetTypeName(CustomBattleBetType type) {
  switch (type) {
    case CustomBattleBetType::UNKNOWN:
      return "指定なし";
    case CustomBattleBetType::FREE:
      return "フリー";
    case CustomBattleBetType::COIN:
      return "コイン";
  }
  // Reached only by a value outside the named ones, which thus gets an empty name.
  return "";
}

std::string_view CustomBattleDefinition::GetTypeName(CustomBattleCardLimitation limitation) {
  switch (limitation) {
    case CustomBattleCardLimitation::NONE:
      return "指定なし";
    case CustomBattleCardLimitation::EXISTS:
      return "制限あり";
    case CustomBattleCardLimitation::NOT_EXISTS:
      return "制限なし";
  }
  return "";
}

CustomBattleSearchListModel::CustomBattleSearchListModel(const JsonNode& node, const RewardReader& reader,
                                                         std::string_view key)
    : BattleAreas(ReadAreas(node[key], reader)) {}

void CustomBattleSearchListModel::SetBoards(const BoardDetailListModel& boards) {
  // The tournaments are held by shared pointers, so whoever else holds one sees the new boards as
  // well.
  for (const CustomBattleAreaPtr& area : BattleAreas) area->AllBoardDetailList = boards;
}

// --- Reservations

CustomBattleReservationListModel::CustomBattleReservationListModel(const JsonNode& node, const RewardReader& reader)
    : reservations_(ReadAreas(node["reservation"], reader)) {}

void CustomBattleReservationListModel::UpdateAll(double now) {
  for (const CustomBattleAreaPtr& one : reservations_) one->UpdateAll(now);
}

bool CustomBattleReservationListModel::AlreadyReserved(std::string_view battleAreaId) const {
  return std::ranges::any_of(reservations_, [&](const auto& one) { return one->Id == battleAreaId; });
}

// The id alone is not enough here: once the tournament has left its reservation term the answer is
// false, even if it is still in the list.
bool CustomBattleReservationListModel::AlreadyReservedWithReservationTerm(const CustomBattleAreaModel& battle) const {
  return battle.IsReservationTerm() && AlreadyReserved(battle.Id);
}

bool CustomBattleReservationListModel::UnjoinEntryTermReservationExists(std::string_view joinedBattleId) const {
  // The pointer becomes a bool, true when one was found. No time is passed in; each tournament
  // tells its current term itself.
  return FirstOf(reservations_, joinedBattleId,
                 [](const auto& one) { return one.CurrentScheduleTerm() == BattleScheduleTerm::ENTRY; });
}

const CustomBattleAreaModel* CustomBattleReservationListModel::OverlapReservation(
    std::string_view excludedBattleId, const BattleScheduleListModel& schedule) const {
  return FirstOf(reservations_, excludedBattleId, [&](const auto& one) {
    // Both terms are named so that entry and battle count as one stretch: a schedule that touches
    // only the entry of a reservation is already a conflict.
    return one.ScheduleList->Overlap(schedule, BattleScheduleTerm::ENTRY, BattleScheduleTerm::BATTLE);
  });
}

const CustomBattleAreaModel* CustomBattleReservationListModel::FindReservationStartWithin150Minutes(
    std::string_view excludedBattleId, double now) const {
  return FirstOf(reservations_, excludedBattleId, [&](const auto& one) {
    // A schedule may lack a battle term, so this is asked before the time until it. There is no
    // lower bound, hence battles that have begun pass too. The first match in the list is
    // returned, which need not be the one that starts soonest.
    return one.ScheduleList->GetFirstBattleTerm() && one.ScheduleList->TimeUntilFirstBattle(now) <= SOON_MSEC;
  });
}

// --- Answers

CustomBattleReceivePrizeModel::CustomBattleReceivePrizeModel(const JsonNode& node, const RewardReader& reader)
    : Prize(node["prize"], MAX_PRIZE_LEVEL), ResultMessageList(node, reader) {}

CustomBattleRankingListModel::CustomBattleRankingListModel(const JsonNode& node)
    : Rankings(ReadRecords<TopRankingModel>(node["ranking"])) {}

// --- Sharing

JsonNode CustomBattleShareService::CreateShareContext(const CustomBattleAreaModel& customBattle) {
  // Either term may be missing and gives null, which is checked before its time is used. The
  // schedule list and the deck rule themselves are dereferenced unchecked, so the tournament must
  // have both.
  const BattleScheduleModel* entry = customBattle.ScheduleList->First(BattleScheduleTerm::ENTRY);
  const BattleScheduleModel* battle = customBattle.ScheduleList->GetFirstBattleTerm();
  const DeckRuleModel& rule = *customBattle.DeckRule;
  JsonNode context = JsonNode::Object({{"key", "custom_battle"},
                                       {"promoter_name", customBattle.Promoter.Username},
                                       {"battle_id", customBattle.Id},
                                       {"battle_name", customBattle.Name}});
  // What does not apply is left out rather than sent as null or 0. The same holds below for the
  // start of battles, password, battle count, cost and deck types.
  if (entry) context.Set("entry_to_time", entry->ToTime);
  context.Set("capacity_user_num", CustomBattleAreaModel::CUSTOM_BATTLE_CAPACITY)
      .Set("bet_type", customBattle.BetBattleCoin != 0 ? "コイン" : "フリー")
      .Set("deck_kind", DeckDefinition::Name(rule.DeckKind))
      .Set("ban_card", rule.HasCardLimitation())
      .Set("hash_tag", customBattle.HashTag);
  if (battle) context.Set("battle_from_time", battle->FromTime);
  context.Set("reservation_term", customBattle.IsReservationTerm());
  if (customBattle.Password) context.Set("password", *customBattle.Password);
  if (customBattle.BattleCount.ExistsLimit()) context.Set("battle_count", customBattle.BattleCount.CountLimit);
  if (rule.DeckCost > 0) context.Set("cost", rule.DeckCost);
  if (!rule.TargetDeckTypes.empty()) context.Set("deck_type", Limitation(rule.TargetDeckTypes));
  return context;
}

}  // namespace game
