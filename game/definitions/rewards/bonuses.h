// Bonuses for a time, challenges that a battle cleared, and players who lend a card to a battle. Times are the server's
// Unix milliseconds.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/base/time/session_period.h"
#include "game/definitions/rewards/rewards.h"

namespace game {

NAMED_ENUM(BonusType, UNKNOWN = 0, SH = 1, DA = 2, DB = 3, EA = 4, EB = 5, GA = 6, GB = 7, PA = 8, PB = 9, AM = 10);

struct ImmutableBonusModel {
  int Id = 0;
  BonusType Type = BonusType::UNKNOWN;
  std::string Description;
  double FromTime = 0;
  double ToTime = 0;  // negative: no end

  explicit ImmutableBonusModel(const JsonNode& node);

  bool IsHalfStaminaBonus() const { return Type == BonusType::SH; }
  bool InSession(double now) const { return IsInSession(FromTime, ToTime, now); }
};

// All bonuses of an answer; its items are those that take place at `TargetUnixtime`.
class ImmutableBonusListModel {
 public:
  ImmutableBonusListModel(double targetTime, const JsonNode& array);

  double TargetUnixtime;

  const std::vector<std::shared_ptr<const ImmutableBonusModel>>& List() const { return current_; }
  bool Exists() const { return !current_.empty(); }
  bool IsAlwaysEmpty() const { return all_.empty(); }
  ImmutableBonusListModel CreateNewList(double time) const;
  bool ExistHalfStaminaBonusNow(double now) const;

 private:
  void Choose();

  std::vector<std::shared_ptr<const ImmutableBonusModel>> all_;
  std::vector<std::shared_ptr<const ImmutableBonusModel>> current_;
};

struct ImmutableClearChallengeModel {
  int Id = 0;
  std::string Text;
  int Exp = 0;
  game::TagModel TagModel;
  std::optional<ImmutableRewardModel> Reward;

  ImmutableClearChallengeModel(const JsonNode& node, const RewardReader& reader);
};

struct ImmutableChallengeModel {
  std::vector<ImmutableClearChallengeModel> ClearChallenges;
  std::vector<TagModel> RewardTags;

  ImmutableChallengeModel(const JsonNode& node, const RewardReader& reader);
};

NAMED_ENUM(HelperRelation, UNKNOWN = 0, FRIEND = 1, GUEST = 2);

// A player who lends a card.
struct BattleHelperModel {
  JsonNode User;  // the player, as UserModel reads it
  std::string HelperToken;
  HelperRelation Relation = HelperRelation::UNKNOWN;
  std::shared_ptr<MetaCardModel> HelperCard;  // its unique id is "helper"

  BattleHelperModel(const JsonNode& node, const RewardReader& reader);

  bool IsFriend() const { return Relation == HelperRelation::FRIEND; }  // whatever the player's record says
};

}  // namespace game
