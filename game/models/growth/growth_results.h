// What a power-up and an evolution change of the player's belongings.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "game/definitions/rewards/rewards.h"

namespace game {

struct GrowthResult {
  std::vector<CardBankCardModel> CardBankCards;  // of which materials were taken
  ImmutableDistRewardsModel::Change CurrentNormalCard, CurrentReinforceCard;
};

NAMED_ENUM(PowerUpDegree, UNKNOWN, NORMAL, SUCCESS, EXCELLENT, MARVELOUS, FAILURE);

struct PowerUpResultModel : GrowthResult {
  struct Lesson {
    MetaCard DistTargetCard;  // that was lent for it
  };

  ImmutableBeforeAfterModel<std::int64_t> Gold;
  PowerUpDegree SuccessDegree = PowerUpDegree::NORMAL;
  float Coefficient = 1;  // by which that degree multiplies the experience
  ImmutableBeforeAfterModel<int> Level, PrimarySkillLevel, SecondarySkillLevel;
  ImmutableBeforeAfterModel<float> EXPProgress;  // in percent of a level
  std::int64_t NextLevelEXP = 0;                 // 0 at the highest level
  MetaCard CardAfter;
  std::optional<Lesson> Tutorial;
};

// Which cards of the box can evolve now. Kinds are flags.
class CanEvolutionModel {
 public:
  explicit CanEvolutionModel(const JsonNode& node = {});

  EvolutionType GetEvolutionType(const std::string& uqId) const;
  void ChangeEvolutionType(const std::string& uqId, EvolutionType newType) { kinds_[uqId] = newType; }

 private:
  std::unordered_map<std::string, EvolutionType> kinds_;
};

struct EvolutionResultModel : GrowthResult {
  bool IsGeneralEvolution = false;
  MetaCard BeforeCard, EvolutionCard;
  CanEvolutionModel CanEvoluitoin;
  bool Tutorial = false;  // the card was lent for the lesson

  EvolutionResultModel(const JsonNode& node, const MetaCardModel& beforeCard, bool isGeneralEvolution);

  void UpdateForTutorial(const ImmutableDistRewardsModel& lessonRewards);  // the card that the lesson gives, if any
};

}  // namespace game
