// A card as the player holds or sees it outside battles: in the card box, a deck, a shop or the catalogue.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/definitions/cards/card.h"

namespace game {

struct CardDTO;

NAMED_ENUM(EvolutionType, UNKNOWN = 0, NORMAL = 1, COMBAT = 2, HYPER = 4);

EvolutionType ParseEvolutionTypeByInt(int masterNumber);  // the card master counts 1, 2, 3

// A card into which another can evolve.
struct EvolutionTypeModel {
  std::string CardId;
  EvolutionType EvoType = EvolutionType::UNKNOWN;
  double ReleaseTime = 0;
};

// The card under which the copies in a deck are counted: all variants of a card count together.
class DeckLimitCardId {
 public:
  explicit DeckLimitCardId(std::string_view value);  // raises std::invalid_argument for an empty one

  const std::string& Value() const { return value_; }
  bool operator==(const DeckLimitCardId&) const = default;

 private:
  std::string value_;
};

struct MetaCardModel : ICard {
  std::string RootCardId;  // the first card of the evolution line
  std::string OriginalId;  // the card this one is a variant of
  std::string KanaName;
  std::string Document;
  std::string VoiceActor;
  std::string NotificationTargetCardId;
  int IntroVoiceNum = 0;
  int OriginalCost = 0;  // Cost may be cut
  int DeckLimitCount = 0;
  double ReleaseTime = 0;

  std::int64_t EXP = 0;
  float EXPProgress = 0;  // through the level, in percent
  std::int64_t NextLevelEXP = 0;
  std::int64_t CurrentLevelEXP = 0;
  std::int64_t SpecialEXP = 0;
  float BaseEXP = 0;
  float CoefficientNeedPowerUpGold = 1;
  std::int64_t SalePrice = 0;
  std::int64_t SaleReverseCoin = 0;

  int HPPlus = 0;
  int AttackPlus = 0;
  int MaxHP = 0;
  int MaxHPPlus = 0;
  int MaxAttack = 0;
  int MaxAttackPlus = 0;

  EvolutionType EvolutionState = EvolutionType::UNKNOWN;
  std::vector<EvolutionTypeModel> EvolutionCards;
  bool IsEvolutionMaterial = false;
  std::optional<double> GeneralEvolutionFromTime;

  double GetTime = 0;
  bool IsNew = false;
  bool IsProtect = false;
  bool IsFirstGet = false;
  int CardCount = 0;

  MetaCardModel() = default;
  explicit MetaCardModel(const CardDTO& row);  // what the master says of the card at any level

  std::shared_ptr<MetaCardModel> Clone() const;  // with skills of its own
  game::DeckLimitCardId DeckLimitCardId() const { return game::DeckLimitCardId(OriginalId.empty() ? Id : OriginalId); }
};

// What a card has at a level: base + coefficient * (level - 1), in single precision, halves to even.
int AmountAtLevel(int base, float coefficient, int level);

}  // namespace game
