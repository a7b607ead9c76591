// What the registration of an online battle tells of its mode: the parts that ImmutableBattleResultModel keeps as JSON.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/definitions/battles/battle_selection.h"
#include "game/definitions/battles/match_results.h"
#include "game/definitions/rewards/bonuses.h"
#include "game/definitions/rewards/title_ids.h"

namespace game {

NAMED_ENUM(PointDetailEnum, WIN, LOSE, CONTINUOUS_WIN_CNT, RANKING_DIFF, SAFETY, RELIEF);

// The points of a battle, by what they were given for. Of two entries of a kind the later one counts.
class PointDetailMap {
 public:
  explicit PointDetailMap(const JsonNode& array = {});
  int operator[](PointDetailEnum kind) const;  // 0 for one that was not given

 private:
  std::map<PointDetailEnum, int> points_;
};

NAMED_ENUM(PointType, UNKNOWN, WIN, LOSE, CONTINUOUS_WIN_CNT, DAMAGE, DIFF_COST, FINISH_BONUS, CARD_BONUS, MASU_BONUS);

// The same in the colosseum and the championship, with the cards that earned the points. Needs the master.
struct ImmutablePointDetailModel {
  struct Card {
    std::string CardId, AssetId;
  };

  PointType Type = PointType::UNKNOWN;
  int Point = 0;
  std::vector<Card> CardDetail;

  explicit ImmutablePointDetailModel(const JsonNode& node);
};

// The wins with one type of deck; at the maximum the player is its master.
struct DeckMasterResultModel {
  int Before = 0, After = 0, Max = 0;

  bool IsIncreased() const { return Before < After; }
  bool IsMaster() const { return After == Max; }
  bool IsAchieved() const { return IsIncreased() && IsMaster(); }
};

// --- The class match

NAMED_ENUM(PromotionalBattleResult, NONE = 1, WIN = 2, LOSE = 3);

// The series that decides a promotion.
struct PromotionalBattleVO {
  std::optional<int> BattleTotalCount, NeedWinCount;
  std::vector<PromotionalBattleResult> Progress;  // NONE: not played yet

  explicit PromotionalBattleVO(const JsonNode& node = {});

  int WinCount() const;
  int LoseCount() const;
  int BattleCount() const { return WinCount() + LoseCount(); }
  std::optional<int> RemainBattleCount() const;
  bool IsPromotionalMatchClear() const { return NeedWinCount && WinCount() >= *NeedWinCount; }
  bool IsPromotionBattleEnd() const;         // also when the wins can no longer be reached
  void UpdateProgress(BattleResult result);  // of the next battle, if one is left; what is no win is a loss
};

// The player's class at one moment.
struct ClassMatchRegistVO {
  ClassMatchId ClassID = ClassMatchId::UNKNOWN, CurrentHighestClassId = ClassMatchId::UNKNOWN;
  std::string ClassName, CurrentHighestClassName;
  int ClassPoint = 0, ClassFromPoint = 0;
  std::optional<int> NextClassFromPoint;  // none at the top
  PromotionalBattleVO PromotionalBattle;
  int ContinuousWinCount = 0;
  int BeatDown = 0, MaxBeatDown = 0, Combo = 0, MaxCombo = 0, Control = 0, MaxControl = 0, Variety = 0, MaxVariety = 0;
  std::optional<int> ClassRank;
  ClassRankId ClassRankID = ClassRankId::UNKNOWN;

  explicit ClassMatchRegistVO(const JsonNode& node = {});

  bool IsPromotionalBattle() const { return PromotionalBattle.BattleTotalCount && PromotionalBattle.NeedWinCount; }
  bool IsAchievedBeatDown() const { return BeatDown >= MaxBeatDown; }
  bool IsAchivedCombo() const { return Combo >= MaxCombo; }
  bool IsAchivedControl() const { return Control >= MaxControl; }
  bool IsAchivedVariety() const { return Variety >= MaxVariety; }
};

struct ClassMatchVO {
  ClassMatchRegistVO ClassMatchRegistBefore, ClassMatchRegistAfter;
  // What the result shows, after SetResult: the class in which the battle was fought, with the points after it.
  ClassMatchRegistVO ClassMatchRegistResult;
  std::vector<ImmutableRewardModel> ClassMatchRewards;
  JsonNode ClassMatch_Before, ClassMatch_After;
  bool IsPromotionalMatchClear = false, IsPromotionalMatchEnd = false;
  PointDetailMap PointDetail;

  ClassMatchVO() = default;
  ClassMatchVO(const JsonNode& node, const RewardReader& reader);
  void SetResult(BattleResult result);

  int BattleWinBonus() const { return PointDetail[PointDetailEnum::WIN]; }
  int BattleLoseBonus() const { return PointDetail[PointDetailEnum::LOSE]; }
  int ContinuousWinCountBonus() const { return PointDetail[PointDetailEnum::CONTINUOUS_WIN_CNT]; }
  int SafetyPoint() const { return PointDetail[PointDetailEnum::SAFETY]; }
  int ReliefPoint() const { return PointDetail[PointDetailEnum::RELIEF]; }
  int TotalBonus() const;
  int ClassMatchBattleBonus(BattleResult result) const;

  DeckMasterResultModel God() const;     // combination decks
  DeckMasterResultModel Dragon() const;  // beat-down decks
  DeckMasterResultModel Demon() const;   // control decks
  DeckMasterResultModel Variety() const;
  bool IsIncreasedAchivement() const;
  bool IsAchivedMaster() const;  // of a tribe; variety does not count

  std::vector<ImmutableRewardModel> ClassUpRewards() const;
  std::vector<ImmutableRewardModel> MasterRewards() const;
  std::vector<ImmutableRewardModel> StockRewards() const;
  bool HasClassUpReward() const { return !ClassUpRewards().empty(); }
  bool HasMasterReward() const { return !MasterRewards().empty(); }
  bool HasStockReward() const { return !StockRewards().empty(); }
};

// What the state of an online battle keeps for the result screens.
struct ClassMatchRegistProxy {
  ClassMatchVO ClassMatch;

  explicit ClassMatchRegistProxy(ClassMatchVO classMatch = {}) : ClassMatch(std::move(classMatch)) {}
  void UpdateClassMatchRegist(BattleResult result);  // only a win or a loss counts

  const JsonNode& ClassMatch_Before() const { return ClassMatch.ClassMatch_Before; }
  const JsonNode& ClassMatch_After() const { return ClassMatch.ClassMatch_After; }
  bool IsPromotionalMatch() const { return Before().IsPromotionalBattle(); }
  bool IsPromotionalMatchStart() const { return !IsPromotionalMatch() && After().IsPromotionalBattle(); }
  int WinCountBefore() const { return Before().PromotionalBattle.WinCount(); }
  int WinCountAfter() const { return After().PromotionalBattle.WinCount(); }
  bool IsRankingBattle() const { return Before().ClassID == ClassMatchId::DI_0; }
  bool IsClassUp() const { return After().ClassID > Before().ClassID; }
  bool IsClassDown() const { return After().ClassID < Before().ClassID; }
  bool IsClassChanged() const { return IsClassUp() || IsClassDown(); }

 private:
  const ClassMatchRegistVO& Before() const { return ClassMatch.ClassMatchRegistBefore; }
  const ClassMatchRegistVO& After() const { return ClassMatch.ClassMatchRegistAfter; }
};

// For the gauge of the points and the animation of the masteries.
struct ClassMatchRegistDTO {
  int ClassPoint_Before, ClassPoint_After, ClassFromPoint_Before, ClassFromPoint_After;
  std::optional<int> NextClassFromPoint_Before, NextClassFromPoint_After;
  DeckMasterResultModel BeatDown, Combo, Control, Variety;
  ClassMatchId ClassID_Before, ClassID_After;

  explicit ClassMatchRegistDTO(const ClassMatchVO& classMatch);

  int AquiredPoint() const { return ClassPoint_After - ClassPoint_Before; }
  bool IsIncrease() const { return ClassPoint_After >= ClassPoint_Before; }
  bool IsClassChange() const { return !IsInFirstTier(ClassPoint_After); }
  bool IsEqualToAfterClassPoint() const;  // the points end on a border of the class
  // The borders of the class in which a value of the running gauge lies.
  int PrevTierPoint(int point) const;
  std::optional<int> NextTierPoint(int point) const;

 private:
  bool IsInFirstTier(int point) const;
};

// --- The other modes

struct ImmutablePvPGloryModeResultModel {
  int AddedGloryPoint = 0, CurrentGloryPoint = 0, Ranking = 0, ContinuousWinCount = 0;
  DeckMasterResultModel BeatDown, Combo, Control, Variety;
  std::vector<BattleResult> BeforeProgress, AfterProgress;
  int BeforeWinCount, BeforeLoseCount, AfterWinCount, AfterLoseCount;
  std::vector<ImmutableRewardModel> GloryModeReward;

  ImmutablePvPGloryModeResultModel(const JsonNode& node, const RewardReader& reader);

  bool IsNoGame() const { return BeforeWinCount == AfterWinCount && BeforeLoseCount == AfterLoseCount; }
  bool IsLastGame() const { return AfterWinCount == 5 || AfterLoseCount == 3; }  // of the challenge
  bool HasIncreasedDeckMaster() const;
  std::vector<ImmutableRewardModel> MasterRewards() const;
  std::vector<ImmutableRewardModel> StockRewards() const;
  bool HasReward() const { return !GloryModeReward.empty(); }
  bool HasMasterReward() const { return !MasterRewards().empty(); }
  bool HasStockReward() const { return !StockRewards().empty(); }
};

// What the colosseum and the cup both count.
struct PvPEventResultCounts {
  int WinCountBefore = 0, WinCountAfter = 0, PlayCountBefore = 0, PlayCountAfter = 0;
  int ContinuousWinCountBefore = 0, ContinuousWinCountAfter = 0;

  explicit PvPEventResultCounts(const JsonNode& node);
};

struct ImmutablePvPColosseumResultModel : PvPEventResultCounts {
  std::string ColosseumID;
  int BattleCount = 0, BattleCountLimit = 0, PointBefor = 0, PointAfter = 0;
  std::vector<ImmutablePointDetailModel> PointDetails;
  BattleFlag Flag = BattleFlag::UNKNOWN;
  std::vector<ImmutableRewardModel> Reward;
  std::optional<ImmutableChallengeModel> Challenge;

  ImmutablePvPColosseumResultModel(const JsonNode& node, const RewardReader& reader);

  bool IsClear() const { return Flag == BattleFlag::CLEARED; }
  bool IsPointColosseum() const { return !PointDetails.empty(); }
  bool HasReward() const { return !Reward.empty(); }
  bool HasChallenge() const { return Challenge && !Challenge->ClearChallenges.empty(); }
  bool HasPlayerTag() const { return Challenge && !Challenge->RewardTags.empty(); }
};

struct ImmutablePvPCupResultModel : PvPEventResultCounts {
  std::string CupID;
  int Ranking = 0, PointBefore = 0, PointAfter = 0, OpponentRankingBefore = 0;
  PointDetailMap PointDetail;
  std::optional<ImmutableRewardModel> Reward;

  ImmutablePvPCupResultModel(const JsonNode& node, const RewardReader& reader);

  int BattleWinBonus() const { return PointDetail[PointDetailEnum::WIN]; }
  int BattleLoseBonus() const { return PointDetail[PointDetailEnum::LOSE]; }
  int ContinuousWinCountBonus() const { return PointDetail[PointDetailEnum::CONTINUOUS_WIN_CNT]; }
  int RankDiffCountBonus() const { return PointDetail[PointDetailEnum::RANKING_DIFF]; }
  int TotalBonus() const;
  bool HasReward() const { return Reward.has_value(); }
};

}  // namespace game
