// Small records that several features read. Times are the server's Unix milliseconds.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

#include "game/definitions/rewards/rewards.h"

namespace game {

namespace IDurationableEx {

// For anything with a FromTime and a ToTime. The end is outside, and there is no open one.
template <class Period>
bool IsDuration(const Period& period, double now) {
  return period.FromTime <= now && now < period.ToTime;
}

}  // namespace IDurationableEx

NAMED_ENUM(BannerType, UNKNOWN = 0, PVP_INCENTIVE_CAMPAIGN = 1);

struct BannerModel {
  int Index = 0;
  std::string BannerUrl{};
  BannerType Type = BannerType::UNKNOWN;
  bool ButtonEnabled = false;
  std::string Description{}, Link{}, Title{}, Id{};
  double FromTime = 0, ToTime = 0;

  static std::vector<BannerModel> ReadList(const JsonNode& array);  // of a "bannerlist"
  bool HasDuration() const { return ToTime > 0; }
};

struct BattleBoardModel {
  std::string BoardNo, BoardId;

  explicit BattleBoardModel(const JsonNode& node);
  BattleBoardModel(std::string boardNo, std::string boardId)
      : BoardNo(std::move(boardNo)), BoardId(std::move(boardId)) {}
};

struct RecordCount {
  int BattleCount = 0, BattleWonCount = 0;

  float WonRate() const;  // 0 without a battle
};

// All battles, those with a type of deck, and series of games.
NAMED_ENUM(RecordType, TOTAL, VARIETY, COMBO, CONTROL, BEAT_DOWN, NORMAL, GAME);

class BattleRecordModel {
 public:
  explicit BattleRecordModel(const JsonNode& node = {});

  RecordCount GetBattleCount(RecordType type) const;
  BattleRecordModel Add(const BattleRecordModel& other) const;

 private:
  std::array<RecordCount, 7> counts_;
};

NAMED_ENUM(ChallengeStatus, UNKNOWN, PROGRESS, COMPLETE);

// A task to fulfil in battles.
struct ChallengeModel {
  int Id = 0, ClearCount = 0, Count = 0;
  ChallengeStatus Status = ChallengeStatus::UNKNOWN;
  std::string Text;
  std::int64_t Exp = 0, TotalExp = 0;
  std::optional<ImmutableRewardModel> Reward;

  ChallengeModel(const JsonNode& node, const RewardReader& reader);
};

struct PrizeModel {
  int Level = -1, LevelBefore = -1, MaxLevel = 0;
  double ResetTime = 0;

  PrizeModel(const JsonNode& node, int maxLevel);

  bool IsEmpty() const { return Level == 0; }
  bool IsDisabled() const { return Level == -1; }
};

namespace RewardExtentions {
std::string TruncatedDescription(const IReward& reward);  // at most 30 characters; an amount at the end stays
}

}  // namespace game
