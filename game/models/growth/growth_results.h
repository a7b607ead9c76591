// What a power-up and an evolution change of the player's belongings.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "game/definitions/rewards/rewards.h"

namespace game {

struct GrowthResult {
  std::vector<CardBankCardModel> CardBankCards;  // of which materials were taken
  ImmutableDistRewardsModel::Change CurrentNormalCard, CurrentReinforceCard;
};

struct PowerUpResultModel : GrowthResult {
  struct Lesson {
    MetaCard DistTargetCard;  // that was lent for it
  };

  ImmutableBeforeAfterModel<std::int64_t> Gold;
  MetaCard CardAfter;
  std::optional<Lesson> Tutorial;
};

struct EvolutionResultModel : GrowthResult {
  MetaCard BeforeCard, EvolutionCard;
  bool Tutorial = false;  // the card was lent for the lesson
};

}  // namespace game
