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

class CardGeneratorFacade;
struct CardDTO;
struct CardSkillAdjust;
struct MetaCardModel;

// Box, decks and lists share their cards: who changes one for himself takes a Clone.
using MetaCard = std::shared_ptr<MetaCardModel>;
using MetaCards = std::vector<MetaCard>;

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
  explicit MetaCardModel(const CardDTO& row);    // what the master says of the card at any level
  explicit MetaCardModel(const JsonNode& node);  // a card object that tells everything itself

  // A card as servers send it: its id and its growth; the rest comes from the master. These need the generator, which
  // is injected once at the start and lives as long as the frame loop.
  static MetaCard FromMaster(const JsonNode& node);
  static MetaCards ListFromMaster(const JsonNode& array);
  static void Inject(std::shared_ptr<const CardGeneratorFacade> generator);
  static const CardGeneratorFacade& Generator();

  static const MetaCard& UnreleasedCard();  // what lists show for a card that the player cannot see yet

  MetaCard Clone() const;  // with skills of its own
  MetaCard CloneWithSkillAdjust(const CardSkillAdjust* adjust) const;
  // The adjusted skill in the place of `skill`, or `skill` itself where nothing is adjusted.
  static std::shared_ptr<ISkillDef> ValidSkill(const std::shared_ptr<ISkillDef>& skill, const CardSkillAdjust* adjust);
  MetaCard NextMetamorphosisCard() const;  // null unless its skill turns it into another card

  bool HasId() const { return !Id.empty(); }
  bool IsMaxHPPlus() const { return HPPlus >= MaxHPPlus; }
  bool IsMaxAttackPlus() const { return AttackPlus >= MaxAttackPlus; }
  bool IsNotificationTarget() const { return !NotificationTargetCardId.empty(); }
  bool IsPowerUp() const;  // it has grown in any way

  // `now` is the server's time.
  bool VoiceEnabled(double now) const { return HasRichVoice && (VoiceToTime <= 0 || now < VoiceToTime); }
  int GetEvolutionCardsCount(double now) const;  // those released
  bool ExistEvolutionCard(double now) const { return GetEvolutionCardsCount(now) > 0; }
  bool ExistEvolutionCardByType(double now, EvolutionType type) const;
  bool GeneralEvolutionEnabled(double now) const {
    return GeneralEvolutionFromTime && *GeneralEvolutionFromTime <= now;
  }

  // Unique ids for cards that are not single owned ones. The skills are renamed too.
  void SetCardBankUqId(int number);                         // "CardBank-c01-3"
  void SetTempCardUqId(std::string_view type, int number);  // "Temp-Deck-c01-2"
  bool HasCardBankUqId() const { return UqId.starts_with("CardBank-"); }
  bool HasTempCardUqId() const { return UqId.starts_with("Temp-"); }
  bool HasRentalCardUqId() const { return UqId.starts_with("RENTAL-"); }

  bool IsRental() const { return HasRentalCardUqId(); }
  bool IsTavelabRental() const { return ReferenceNo >= 20000 && ReferenceNo < 30000; }  // lent by a lab colosseum
  bool IsTagRental() const { return IsRental() && !IsTavelabRental(); }

  game::DeckLimitCardId DeckLimitCardId() const { return game::DeckLimitCardId(OriginalId.empty() ? Id : OriginalId); }
};

// The same card in the same state. Cost and amounts change with the kind of deck: to find a card, use its UqId.
bool operator==(const MetaCardModel& a, const MetaCardModel& b);

// What a card has at a level: base + coefficient * (level - 1), in single precision, halves to even.
int AmountAtLevel(int base, float coefficient, int level);

}  // namespace game
