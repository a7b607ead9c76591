// A battle as the player chose it, and what the server answers at its start, after each wave and at its end.
#pragma once

#include "game/battle/setup/battle_environment.h"
#include "game/definitions/rewards/result_messages.h"
#include "game/models/selection/tower.h"

namespace game {

class CardDeckModel;

struct ImmutableBattleModel {
  std::shared_ptr<const AbstractBattleAreaModel> SelectedArea;
  std::shared_ptr<const BattleStageModel> SelectedStage;
  std::shared_ptr<const CardDeckModel> SelectedDeck;
  std::optional<BattleHelperModel> SelectedHelper;
  std::vector<std::shared_ptr<const ImmutableBonusModel>> BonusList;

  // Without a deck it gets the empty first one.
  static ImmutableBattleModel Create(std::shared_ptr<const AbstractBattleAreaModel> area,
                                     std::shared_ptr<const BattleStageModel> stage,
                                     std::shared_ptr<const CardDeckModel> deck, std::optional<BattleHelperModel> helper,
                                     std::vector<std::shared_ptr<const ImmutableBonusModel>> bonuses);
};

struct ImmutableBattleStartModel {
  std::string BattleNo;
  int StaminaBefore, StaminaAfter;
  bool IsFirstPlay, HaveChanceFirstPlayReward, IsRetryEnable;
  int CanClearCount;
  std::string EventCoinId, DemoAssetId;
  std::string BattleBgm, EventPageBgm, WinBgm, LoseBgm, StageSelectClick;  // empty: not named

  explicit ImmutableBattleStartModel(const JsonNode& node);
};

struct ImmutableBattleRewardTotalModel {
  int Gold, StarPiece, EventCoin;
  std::string EventCoinId;
  std::vector<std::shared_ptr<MetaCardModel>> Cards;  // by the time at which they were got
  std::vector<std::shared_ptr<EvoItemModel>> EvoItems;

  ImmutableBattleRewardTotalModel(const JsonNode& node, const RewardReader& reader);
};

struct ImmutableBattleProgressModel {
  ImmutableBattleRewardTotalModel RewardTotal;
  std::optional<ImmutableBattleRewardTotalModel> Reward;
  std::vector<std::shared_ptr<EvoItemModel>> EvoItems;
  ExtraBattleNotification ExtraBattle;

  ImmutableBattleProgressModel(const JsonNode& node, const RewardReader& reader);
};

// The server has taken the result of an online battle only provisionally, until that time.
struct Penalty {
  std::string BattleNo, PvPType, Status;
  double EndTime;

  explicit Penalty(const JsonNode& node);
  std::string ToString() const;
};

// With a penalty it holds nothing else but the rewards.
struct ImmutableBattleResultModel {
  bool IsEmpty;
  JsonNode RowData;  // the whole answer
  ImmutableDistRewardsModel DistRewards;
  std::optional<game::Penalty> Penalty;

  std::optional<ImmutableBattleRewardTotalModel> FirstPlayReward;
  ImmutableBeforeAfterModel<int> Rank, MaxStamina, MaxCost, MaxFriend, MaxBoxSlot;
  ImmutableBeforeAfterModel<std::int64_t> Exp, ExpProgress;
  int NextRankExp = 0, MaxRank = 0;
  std::vector<int> ExpTable;
  bool IsFriend = false;
  std::vector<ImmutableRewardModel> ClassMatchRewards;
  std::optional<ImmutableRewardModel> QuestReward;
  std::optional<ImmutableBattleTowerResultModel> Tower;
  std::vector<ResultMessageModel> ResultMessageList;
  std::vector<ResultStampModel> ResultStampList;
  std::vector<std::string> RecommendContents, UnlockContents;
  // For the records of the modes; missing where the answer has nothing of one.
  JsonNode Campaign, ClassMatch, ClassMatch_Before, ClassMatch_After;
  JsonNode Colosseum, Cup, CB, Skarvel, RoyalBattle, GloryMode;

  ImmutableBattleResultModel(const JsonNode& node, const RewardReader& reader);

  std::int64_t Aquired_Gold() const;
  std::int64_t Aquired_VC() const;
  std::int64_t Aquired_Exp() const { return Exp.After - Exp.Before; }
  std::int64_t Aquired_EventCoin(std::string_view eventCoinId) const;  // 0 for a coin that was not given

 private:
  void ParseRank(const JsonNode& node);
  void ParseRewards(const JsonNode& node, const RewardReader& reader);
  void ParseModes(const JsonNode& node);
};

}  // namespace game
