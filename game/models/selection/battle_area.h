// Battle areas: the entries of the battle menus, with their stages. Times are the server's Unix milliseconds; an empty
// text is one that the server did not send.
//
// An area is shared by the lists and screens that show it, and follows the clock in place (UpdateAll).
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/definitions/app/common_definition.h"
#include "game/definitions/decks/deck_kinds.h"
#include "game/definitions/decks/room_kinds.h"
#include "game/definitions/rewards/bonuses.h"
#include "game/definitions/rewards/title_ids.h"
#include "game/models/decks/deck_rule.h"
#include "game/models/selection/battle_schedule.h"
#include "game/models/selection/entry_rules.h"

namespace game {

class TowerAreaModel;
enum class Env;

NAMED_ENUM(BattleEventType, UNKNOWN = 0, TERM = 1, TIME = 2, WEEK = 3, CD = 4, CT = 5, CP = 6, STORE = 7, PURCHASE = 8,
           TOWER = 11, TAG = 14);

// How far an area or a stage is open to the player.
struct BattleAccess {
  BattleFlag Flag;
  std::string HowToUnlock, UnlockAlert;
  bool NeedTags, NotificationEnabled;
  ImmutableEntryRuleModel EntryRule;
  ImmutableRecommendEntryRuleModel RecommendEntryRule;
  std::shared_ptr<const DeckRuleModel> DeckRule;

  explicit BattleAccess(const JsonNode& node);

  // What plates show; a tap is refused by the flag alone.
  bool IsLocked() const { return Flag == BattleFlag::LOCKED && !HowToUnlock.empty() && UnlockAlert.empty(); }
  bool IsUnlockAlert() const { return Flag == BattleFlag::LOCKED && !HowToUnlock.empty() && !UnlockAlert.empty(); }
};

struct BattleStageModel : BattleAccess {
  std::string Id, Name;
  int No, Stamina;
  int WavesWithExtra;
  int ExtraBattleFrom;  // the number of the first extra battle; 0: there is none
  bool IsLastStage, IsBoss, IsRetryEnable, SkipEnable, IsHelperAvailable;
  int ClearFriendsCount;
  Tribe StageBossTribe;
  std::vector<ImmutableDeckCostCutModel> DeckCostCuts;
  std::string MapTypeId;
  std::optional<ImmutableRewardModel> Reward;
  JsonNode Extra;
  // Of a quest.
  std::string HintText;
  int BonusStamina = 0;  // what it cost when its list was built

  BattleStageModel(int maxStageCount, const JsonNode& node, const RewardReader& reader);

  bool IsClear() const { return Flag == BattleFlag::CLEARED; }
  bool IsNew() const { return Flag == BattleFlag::NEW; }
  bool IsSkip() const { return Flag == BattleFlag::SKIPPED; }
  int Waves() const { return ExtraBattleFrom > 0 ? ExtraBattleFrom - 1 : WavesWithExtra; }
};

// The player's share in a mission of all players.
struct VsAllMissionModel {
  static constexpr std::int64_t MAX_VALUE = 999'999'999;  // more is shown as this

  int GroupId;
  std::optional<std::int64_t> MyRanking, MyBest;

  explicit VsAllMissionModel(const JsonNode& node);
  bool IsOverMaxValue() const { return MyBest > MAX_VALUE; }
  std::vector<int> GetMyBestDigit() const { return Digits(MyBest.value_or(0)); }
  static std::vector<int> Digits(std::int64_t value);  // in groups of four, the lowest first
};

// The places of a cup's ranking that earn one title.
struct ImmutableRankingThresholdModel {
  CupTitleId TitleId;
  std::int64_t Threshold;
  std::int64_t From, To;  // both inside

  ImmutableRankingThresholdModel(std::int64_t from, const JsonNode& node);
  bool IsLast() const { return TitleId == CupTitleId::AMATEUR; }
};

// Each kind of area reads its own keys in its constructor, and fills there what this one leaves open.
class AbstractBattleAreaModel : public BattleAccess {
 public:
  AbstractBattleAreaModel(const AbstractBattleAreaModel&) = delete;
  virtual ~AbstractBattleAreaModel() = default;

  BattleCategory Category = BattleCategory::UNKNOWN;
  game::BattleType BattleType;
  DeckKind TargetDeckKind = DeckKind::NORMAL;

  std::string Id, Name;
  int No;
  game::Env Env;
  BattleEventType EventType;
  double FromTime, ToTime;  // both inside; a negative end never comes
  int MaxStageCount;
  std::vector<std::shared_ptr<BattleStageModel>> Stages;
  int DefaultStamina, WinCount, PlayCount;
  ImmutableBonusListModel BonusList;
  std::vector<TribeFilter> MainRewardTribes;
  std::optional<VsAllMissionModel> AllMission;
  std::string DescriptionURL, MapTypeId;
  JsonNode MapList, Extra;
  std::string EventPageBgm, BattleBgm, WinBgm, LoseBgm, StageSelectClick;
  std::string TargetWorldId, TargetWorldName;  // of a world of several areas that holds it

  // Of some kinds.
  std::optional<BattleScheduleListModel> ScheduleList;
  const BattleScheduleModel* CurrentSchedule = nullptr;  // in that list
  std::vector<ImmutableRewardModel> Rewards;
  std::vector<ImmutableRankingThresholdModel> RankingThresholds;
  std::int64_t ContinuousWinCount = 0, Ranking = 0, Point = 0;
  int RankingRecord = 0, Num = 0;
  bool IsCupColosseum = false, IsTagBattle = false;
  std::string ColosseumShortId, TargetCupId;

  bool IsQuest() const { return BattleType == game::BattleType::QUEST; }
  bool IsEvent() const { return !IsQuest() && BattleType != game::BattleType::UNKNOWN; }
  bool IsCleared() const { return Flag == BattleFlag::CLEARED; }
  bool IsDisplayUnlockAlert() const;  // one of its stages has one
  virtual bool HasMultipleAreas() const { return false; }
  // Whether a link with that id means this area. An UNKNOWN type fits all.
  bool IsEqualOrInclude(std::string_view battleId, BattleEventType eventType = BattleEventType::UNKNOWN) const;
  BattleAreaFacts Facts() const;

  int StageCount() const { return static_cast<int>(Stages.size()); }
  std::shared_ptr<BattleStageModel> GetStageAt(int index) const;  // null outside
  bool IsQuestBonusStage(int stageIndex) const { return stageIndex >= StageCount(); }
  std::optional<int> ProgressStageIndex() const;  // the first that is not cleared, else the last

  BattleScheduleTerm CurrentScheduleTerm() const;
  bool IsNotBattleTermFinished(double now) const;
  virtual void UpdateAll(double now);
  void UpdateSchedule(double now);  // its period becomes that of the current term, or of all days of battle

 protected:
  AbstractBattleAreaModel(game::BattleType battleType, const JsonNode& node, const RewardReader& reader);
  void ParseRewards(const JsonNode& array, const RewardReader& reader);
  virtual bool Includes(std::string_view /*battleId*/) const { return false; }
};

using BattleAreaPtr = std::shared_ptr<AbstractBattleAreaModel>;

class CpuEventAreaModel : public AbstractBattleAreaModel {
 public:
  CpuEventAreaModel(const JsonNode& node, const RewardReader& reader);
};

struct BattleAreaListModel {
  std::vector<BattleAreaPtr> Areas;
  int MaxAreaCount;  // as announced; the server may have sent fewer

  BattleAreaListModel(const JsonNode& node, const RewardReader& reader);
  BattleAreaPtr LatestReleaseArea() const;  // the one after the cleared ones, else the last; null without any
  BattleAreaPtr GetBattleArea(std::string_view battleId) const;
};

// An event against the computer that groups several areas.
class BattleWorldModel : public CpuEventAreaModel {
 public:
  BattleWorldModel(const JsonNode& node, const RewardReader& reader);

  BattleAreaListModel BattleAreaList;
  std::string WorldPageBgm;

  bool HasMultipleAreas() const override { return BattleAreaList.MaxAreaCount > 1; }
  BattleAreaPtr LatestReleaseArea() const { return BattleAreaList.LatestReleaseArea(); }
  // A world of one area is opened as that area; null for others.
  BattleAreaPtr AsEventBattle() const { return HasMultipleAreas() ? nullptr : LatestReleaseArea(); }
  std::shared_ptr<TowerAreaModel> AsTowerBattle() const;
  void UpdateAll(double now) override;

 private:
  bool Includes(std::string_view battleId) const override { return BattleAreaList.GetBattleArea(battleId) != nullptr; }
};

namespace BattleAreaFactory {

// By the members that the object has; null when it is no area. Quest areas look like worlds: they are made directly.
BattleAreaPtr Create(const JsonNode& node, const RewardReader& reader);

}  // namespace BattleAreaFactory
}  // namespace game
