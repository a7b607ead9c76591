// A colosseum: its area with the ladder of rewards, and the cards that the partners of a tag colosseum lend each other.
#pragma once

#include "game/definitions/rewards/result_messages.h"
#include "game/models/profile/user.h"
#include "game/models/selection/practice.h"

namespace game {

// Its rewards are earned by wins, or by points where it has any.
class ColosseumAreaModel : public AbstractBattleAreaModel {
 public:
  static constexpr int COLOSSEUM_MAX_DISPLAY_WIN_COUNT = 9999;

  ColosseumAreaModel(const JsonNode& node, const RewardReader& reader);

  bool IsPointReward;
  bool IsTavelab = false;  // a lab, which lends cards to try

  PvPReadyType TargetPvPReadyType() const { return IsCupColosseum ? PvPReadyType::CP : PvPReadyType::CS; }
  bool IsAllRewardsReceived() const;
  int GetProgressRewardIndex() const;  // of the next one; their number when none is left
  std::int64_t GetDisplayNeedNum(int rewardIndex) const;
  std::int64_t RestNeedForProgressReward() const;

 private:
  bool IsAhead(const ImmutableRewardModel& reward) const;
};

class ColosseumMetaModel : public BattleCategoryMetaModel {
 public:
  ColosseumMetaModel(const JsonNode& node, double now)
      : BattleCategoryMetaModel(BattleCategory::COLOSSEUM, node, now) {}

  bool IsTavelab = false;  // one of the areas that are open is a lab
};

struct RentalLendCardModel {
  MetaCard Card;
  double LendTime = 0;
  bool InUse = false;  // the borrower has taken it

  explicit RentalLendCardModel(const JsonNode& node);
  explicit RentalLendCardModel(MetaCard card) : Card(std::move(card)) {}
};

// What one of the partners asks for, and what he lends.
struct RentalCardInfoModel {
  std::vector<std::string> RequestCardIds;
  std::vector<RentalLendCardModel> LendCards;

  explicit RentalCardInfoModel(const JsonNode& node);
  int InUseCardCount() const;
};

struct TagPartnerUserModel {
  UserModel TagPartner;
  double RentalRequestUpdateTime = 0, RentalLendLatestUpdateTime = 0;
  RentalCardInfoModel CardInfo;

  explicit TagPartnerUserModel(const JsonNode& node);
};

// The answer of "/colosseum/rentalinfo".
struct RentalInfoModel {
  int RentalRequestCountLimit = 0, RentalLendCountLimit = 0, RentalUseCountLimit = 0;
  std::optional<TagPartnerUserModel> Partner;
  std::optional<RentalCardInfoModel> OwnerCardInfo;
  ResultMessageListModel Messages;

  RentalInfoModel(const JsonNode& node, const RewardReader& reader);
  bool IsAllLendCardUsed() const { return OwnerCardInfo && OwnerCardInfo->InUseCardCount() == RentalLendCountLimit; }
};

// The answer of "/colosseum/info".
struct ColosseumInfoModel {
  std::shared_ptr<ColosseumAreaModel> BattleArea;  // null when the answer is none
  int BattleCount = 0, BattleCountLimit = 0;
  bool ExistsBattleCountLimit, ExistsChallenge = false, IsSpecialBoard = false;
  std::string RuleBannerURL;
  std::optional<TagPartnerUserModel> TagPartnerUser;
  ResultMessageListModel Messages;
  game::DeckLimitCardType DeckLimitCardType = game::DeckLimitCardType::UNKNOWN;

  ColosseumInfoModel(const JsonNode& node, const RewardReader& reader);

  int BattleRestCount() const { return BattleCountLimit - BattleCount; }
  bool IsReachBattleCountLimit() const { return ExistsBattleCountLimit && BattleRestCount() < 1; }
};

struct ColosseumReadyInfoModel : AbstractPvPReadyInfoModel {
  explicit ColosseumReadyInfoModel(std::shared_ptr<ColosseumAreaModel> area);
  const ColosseumAreaModel* Colosseum() const;
};

}  // namespace game
