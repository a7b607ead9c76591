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

NAMED_ENUM(PowerUpDegree, UNKNOWN, NORMAL, SUCCESS, EXCELLENT, MARVELOUS, FAILURE);

struct PowerUpResultModel {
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
  MetaCard CardAfter;                            // null if the answer lacks it

  bool IsCardLevelUp() const { return Level.Before < Level.After; }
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

struct EvolutionResultModel {
  bool IsGeneralEvolution = false;
  MetaCard BeforeCard, EvolutionCard;
  CanEvolutionModel CanEvoluitoin;

  EvolutionResultModel(const JsonNode& node, const MetaCardModel& beforeCard, bool isGeneralEvolution);
  EvolutionResultModel(const MetaCardModel& beforeCard, const MetaCard& evolutionCard)
      : BeforeCard(beforeCard.Clone()), EvolutionCard(evolutionCard->Clone()) {}
};

}  // namespace game
