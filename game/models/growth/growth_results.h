// What a power-up and an evolution change of the player's belongings.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "game/definitions/rewards/rewards.h"

namespace game {

struct MasterRegistries;

struct GrowthResult {
  GrowthResult() = default;
  explicit GrowthResult(const JsonNode& node);

  std::vector<CardBankCardModel> CardBankCards;  // of which materials were taken
  ImmutableDistRewardsModel::Change CurrentNormalCard, CurrentReinforceCard;
};

NAMED_ENUM(PowerUpDegree, UNKNOWN, NORMAL, SUCCESS, EXCELLENT, MARVELOUS, FAILURE);

struct PowerUpResultModel : GrowthResult {
  struct Lesson {
    MetaCard DistTargetCard;  // that was lent for it
  };

  PowerUpResultModel() = default;
  PowerUpResultModel(const JsonNode& node, const MasterRegistries& masters);

  std::string BaseUqId;
  ImmutableBeforeAfterModel<std::int64_t> Gold, EXP;
  ImmutableBeforeAfterModel<int> HP, HPPlus, ATK, ATKPlus;
  PowerUpDegree SuccessDegree = PowerUpDegree::NORMAL;
  float Coefficient = 1;  // by which that degree multiplies the experience
  ImmutableBeforeAfterModel<int> Level, PrimarySkillLevel, SecondarySkillLevel;
  ImmutableBeforeAfterModel<float> EXPProgress;  // in percent of a level
  std::int64_t NextLevelEXP = 0;                 // 0 at the highest level
  MetaCard CardAfter;                            // none in an answer about a card that the lesson has lent
  std::optional<Lesson> Tutorial;

  bool IsCardLevelUp() const { return Level.Before < Level.After; }
  // The card that the lesson gives takes the place of the one that it has lent. Without one nothing changes.
  void UpdateForTutorial(const Lesson& lesson, const ImmutableDistRewardsModel& lessonRewards);
};

inline EvolutionType operator|(EvolutionType a, EvolutionType b) {
  return static_cast<EvolutionType>(static_cast<int>(a) | static_cast<int>(b));
}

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
