// The rows of the card master that describe cards.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace game {

// Amounts at a level are base + coefficient * (level - 1).
struct CardDTO {
  std::string Id;
  int No = 0;  // in the catalogue
  std::string Name;
  std::string Kana;
  std::string Document;
  std::string RootId;      // the first card of the evolution line
  std::string OriginalId;  // the card this one is a variant of
  int Rarity = 0;
  int MaxLevel = 0;
  int Element = 0;  // a Tribe
  std::string SkillId;
  std::optional<int> SkillMaxLevel;  // absent: the card has no skill
  std::string ComboSkillId;
  std::optional<int> ComboSkillMaxLevel;
  int BaseHp = 0;
  float CoefficientHp = 0;
  int BaseAttack = 0;
  float CoefficientAttack = 0;
  int Cost = 0;
  int DeckLimitCount = 0;
  int BaseExp = 0;
  int SpecialExp = 0;
  std::int64_t SalePrice = 0;
  std::int64_t SaleReverseCoin = 0;
  float CoefficientNeedPowerUpGold = 0;
  int Type = 0;
  std::string CvType;
  std::string VoiceActor;
  std::optional<std::int64_t> VoiceEndDt;  // times are Unix milliseconds
  int ExpTableType = 0;
  bool CvRich = false;
  std::optional<int> CvIntroVoiceNum;
  std::string AssetId;
  std::optional<std::int64_t> ReleaseDt;
  std::optional<int> EvolutionState;  // 1 normal, 2 combat, 3 hyper
  int MaxHpPlus = 0;
  int MaxAttackPlus = 0;
  std::string NotificationTargetCardId;
  bool IsEvolutionMaterial = false;
  std::optional<double> GeneralEvolutionStartDt;
};

struct CardLevelDTO {
  int ExpTableType = 0;
  int Level = 0;
  std::int64_t IncreaseExp = 0;  // the experience at which the level begins
};

struct CardEvolutionsDTO {
  std::string SourceCardID;
  std::string EvolutionCardID;
  int EvolutionType = 0;  // 1 normal, 2 combat, 3 hyper
};

}  // namespace game
