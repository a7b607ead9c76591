/*
 * Reads colosseum areas, card rentals between tag partners and the info around them, and works out
 * how far a player is from the next reward. An area counts either points or wins, set once in its
 * constructor, and the reward methods branch on that. They share IsAhead as the test for a reward
 * still to come, and rely on Rewards running from the nearest to the farthest.
 */
#include "game/models/modes/colosseum.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/definitions/app/json_lists.h"
#include "game/models/shared/record_reading.h"

namespace game {

// Having a "point" field at all makes it an area of points, so a player with 0 points is still
// handled as one.
ColosseumAreaModel::ColosseumAreaModel(const JsonNode& node, const RewardReader& reader)
    : AbstractBattleAreaModel(game::BattleType::COLOSSEUM, node, reader), IsPointReward(node.Has("point")) {
  const ReadFields read(node);
  read("colosseum_id", Id)("colosseum_name", Name)("target_cup_id", TargetCupId);
  read("point", Point)("continuous_win_cnt", ContinuousWinCount)("tag_battle", IsTagBattle)("tavelab", IsTavelab);
  const std::vector<std::string> pieces = Split(Id, "-");
  // The second piece of the id, so "a-12-b" gives "12"; an id without a dash is used whole.
  ColosseumShortId = pieces.size() > 1 ? pieces[1] : Id;
  IsCupColosseum = !TargetCupId.empty();
  Category = IsCupColosseum ? BattleCategory::CUP : BattleCategory::COLOSSEUM;
  TargetDeckKind = DeckRule->DeckKind;
  // The progress methods below also work with this capped count.
  WinCount = std::min(WinCount, COLOSSEUM_MAX_DISPLAY_WIN_COUNT);
  ParseRewards(node["reward"], reader);
  ScheduleList = ReadRecordIfSent<BattleScheduleListModel>(node, "schedule");
}

// One that is given again and again is always ahead.
bool ColosseumAreaModel::IsAhead(const ImmutableRewardModel& reward) const {
  if (IsPointReward) return reward.RepeatPoint != 0 || Point < reward.NeedPoint;
  return reward.NeedWinCount == 0 || WinCount < reward.NeedWinCount;
}

bool ColosseumAreaModel::IsAllRewardsReceived() const {
  // Looking at the last reward is enough because of their order. A last reward that repeats keeps
  // this false, and so does an empty list.
  return !Rewards.empty() && !IsAhead(Rewards.back());
}

// Equals the number of rewards when none is ahead, so check it before using it as an index;
// GetDisplayNeedNum answers 0 for it.
int ColosseumAreaModel::GetProgressRewardIndex() const {
  const auto next = std::ranges::find_if(Rewards, [this](const auto& reward) { return IsAhead(reward); });
  return static_cast<int>(next - Rewards.begin());
}

std::int64_t ColosseumAreaModel::GetDisplayNeedNum(int rewardIndex) const {
  if (rewardIndex < 0 || rewardIndex >= std::ssize(Rewards)) return 0;
  const auto reward = Rewards.begin() + rewardIndex;
  if (IsPointReward) return reward->NeedPoint;
  if (reward->NeedWinCount != 0) return reward->NeedWinCount;
  // A reward for every further win has no number of its own, so it shows the win after the
  // previous reward: 11 after one at 10, or 1 if it comes first.
  return rewardIndex == 0 ? 1 : std::int64_t{std::prev(reward)->NeedWinCount} + 1;
}

std::int64_t ColosseumAreaModel::RestNeedForProgressReward() const {
  const auto next = Rewards.begin() + GetProgressRewardIndex();
  if (next == Rewards.end()) return 0;
  if (!IsPointReward) return next->NeedWinCount == 0 ? 1 : next->NeedWinCount - WinCount;
  if (Point < next->NeedPoint) return next->NeedPoint - Point;
  // With NeedPoint 1000, RepeatPoint 300 and 1700 points, 700 % 300 = 100 are gathered and 200
  // remain; exactly on a step the full 300 do. RepeatPoint can't be 0 here, since IsAhead accepts
  // a reward whose NeedPoint is reached only if it repeats.
  return next->RepeatPoint - (Point - next->NeedPoint) % next->RepeatPoint;
}

RentalLendCardModel::RentalLendCardModel(const JsonNode& node) : Card(MetaCardModel::FromMaster(node)) {
  ReadFields{node}("lend_time", LendTime)("in_use", InUse);
}

RentalCardInfoModel::RentalCardInfoModel(const JsonNode& node)
    : RequestCardIds(TextsOfArray(node["rental_request_card_id"])),
      LendCards(ReadRecords<RentalLendCardModel>(node["rental_lend_card"])) {}

int RentalCardInfoModel::InUseCardCount() const {
  return static_cast<int>(std::ranges::count_if(LendCards, &RentalLendCardModel::InUse));
}

TagPartnerUserModel::TagPartnerUserModel(const JsonNode& node) : TagPartner(node), CardInfo(node) {
  const ReadFields read(node);
  read("rental_request_update_time", RentalRequestUpdateTime);
  read("rental_lend_latest_update_time", RentalLendLatestUpdateTime);
}

RentalInfoModel::RentalInfoModel(const JsonNode& node, const RewardReader& reader)
    : Partner(ReadRecordIfSent<TagPartnerUserModel>(node, "partner_user")),
      OwnerCardInfo(ReadRecordIfSent<RentalCardInfoModel>(node, "own")),
      Messages(node, reader) {
  const ReadFields read(node);
  read("rental_request_cnt_limit", RentalRequestCountLimit)("rental_lend_cnt_limit", RentalLendCountLimit);
  read("rental_use_cnt_limit", RentalUseCountLimit);
}

ColosseumInfoModel::ColosseumInfoModel(const JsonNode& node, const RewardReader& reader)
    : BattleArea(std::dynamic_pointer_cast<ColosseumAreaModel>(BattleAreaFactory::Create(node, reader))),
      ExistsBattleCountLimit(node.Has("battle_cnt_limit")),
      TagPartnerUser(ReadRecordIfSent<TagPartnerUserModel>(node, "partner_user")),
      Messages(node, reader) {
  const ReadFields read(node);
  read("battle_cnt", BattleCount)("battle_cnt_limit", BattleCountLimit)("exists_challenge", ExistsChallenge);
  read("rule_banner_url", RuleBannerURL)("is_special_board", IsSpecialBoard)("deck_limit_card_type", DeckLimitCardType);
}

// `area` must not be null and must have its DeckRule, as both are dereferenced here.
ColosseumReadyInfoModel::ColosseumReadyInfoModel(std::shared_ptr<ColosseumAreaModel> area)
    : AbstractPvPReadyInfoModel(area) {
  ElementCorrection = area->DeckRule->ElementCorrection;
}

const ColosseumAreaModel* ColosseumReadyInfoModel::Colosseum() const {
  // Null when the target is not a colosseum; the pointer belongs to TargetBattleArea.
  return dynamic_cast<const ColosseumAreaModel*>(TargetBattleArea.get());
}

}  // namespace game
