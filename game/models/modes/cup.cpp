/*
 * Builds the cup models from the server's JSON and keeps the cup's menu entry in step with its
 * area. CupAreaModel reads the fields, turns the ranking thresholds into a gapless ladder of
 * places and ends with a schedule update at the reader's time. CupMetaModel::Update then brings
 * that area up to date and copies its bonuses and term.
 */
#include "game/models/modes/cup.h"

#include <limits>

#include "game/base/time/date_time_utils.h"
#include "game/models/selection/battle_area_helper.h"
#include "game/models/shared/record_reading.h"

namespace game {

CupAreaModel::CupAreaModel(const JsonNode& node, const RewardReader& reader)
    : AbstractBattleAreaModel(game::BattleType::CUP, node, reader) {
  Category = BattleCategory::CUP;
  TargetDeckKind = DeckKind::CUP;
  const ReadFields read(node);
  read("cup_id", Id)("cup_name", Name)("continuous_win_cnt", ContinuousWinCount)("tavelab", IsTavelab);
  read("ranking_record", RankingRecord)("ranking", Ranking)("point", Point);
  ParseRewards(node["reward"], reader);
  // The ladder starts at place 1, and each step begins right after the last one ends: a step with
  // To 100 makes the next begin at 101.
  std::int64_t from = 1;
  for (const JsonNode& threshold : node["ranking_threshold"].Items()) {
    const std::int64_t to = RankingThresholds.emplace_back(from, threshold).To;
    // A step without an upper end closes the ladder; going on would overflow to + 1.
    if (to == std::numeric_limits<std::int64_t>::max()) break;
    from = to + 1;
  }
  ScheduleList.emplace(node["schedule"]);
  UpdateSchedule(reader.Now);
}

void CupMetaModel::Update(double now) {
  BattleCategoryMetaModel::Update(now);
  // The area comes first, since the lines below copy its fresh values. Without an area they clear
  // what an earlier update left.
  if (TargetBattle) TargetBattle->UpdateAll(now);
  BonusList = TargetBattle ? TargetBattle->BonusList : ImmutableBonusListModel(now, {});
  ToTime = TargetBattle ? TargetBattle->ToTime : 0;
  ToTimePrefix = TargetBattle ? BattleAreaHelper::GetBannerMessagePrefix(TargetBattle.get()) : "";
  IsCupOpen = TargetBattle && DateTimeUtils::IsDuration(now, TargetBattle->FromTime, ToTime);
}

CupInfoModel::CupInfoModel(const JsonNode& node, const RewardReader& reader)
    : BattleArea(BattleAreaFactory::Create(node, reader)),
      DeckKindInfo(DeckKind::CUP, node),
      ResultMessageList(std::in_place, node, reader) {
  if (BattleArea) BattleArea->EventType = BattleEventType::CP;
  ReadFields{node}("battle_cnt", BattleCount)("battle_cnt_limit", BattleCountLimit)("tutorial_status", TutorialStatus);
  if (node.Has("unlock_contents")) UnlockContents = ReadEnums(node["unlock_contents"], BattleCategory::UNKNOWN);
}

CupRankingModel::CupRankingModel(const JsonNode& node) : TopRankingModel(node) {
  ReadFields{node}("curr_cup_title_id", CurrentCupTitleId);
}

CupRankingListModel::CupRankingListModel(const JsonNode& node)
    : Rankings(ReadRecords<CupRankingModel>(node["ranking"])) {}

CupResultModel::CupResultModel(const JsonNode& node) {
  ReadFields{node}("cup_id", CupId)("cup_title_id", CupTitleId)("ranking", Ranking)("point", Point);
}

}  // namespace game
