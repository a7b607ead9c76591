// Whether a deck keeps its rules, and what the player is told where it does not.
//
// `before` is the card that leaves the deck, or null; `after` is the card that enters it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/definitions/decks/deck_definition.h"
#include "game/models/decks/deck_list.h"

namespace game {

// Copies are the cards of one evolution line.
namespace LegacyCardLimitCountRule {

bool IsSameCardLimitAlready(const MetaCards& cards, const MetaCardModel& card);  // too many, or this very one twice
bool IsInvalidSameCardLimit(const MetaCards& cards, const MetaCardModel* before, const MetaCardModel& after);
int GetRestDeckLimit(const MetaCards& cards, const MetaCardModel& card);

}  // namespace LegacyCardLimitCountRule

// The same over all decks of a group, in which `target` stands for the deck of its number.
namespace TotalSameCardLimitDeckValidator {

MetaCards GetAllCards(const CardDecks& all, const CardDeckModel& target, const MetaCardModel* before);
bool IsSameCardLimit(const CardDecks& all, const CardDeckModel& target, const MetaCardModel* before,
                     const MetaCardModel& after);
int GetRestDeckLimit(const CardDecks& all, const CardDeckModel& target, const MetaCardModel& card);
bool IsBusy(const CardDecks& all, const CardDeckModel& target, const MetaCardModel* before, const MetaCardModel& after);

}  // namespace TotalSameCardLimitDeckValidator

namespace DeckValidationService {

// Copies are counted among `sameLimitCards`.
std::vector<IncompleteDeckReason> GetIncompleteReasons(const CardDeckModel& deck, const MetaCards& sameLimitCards);
// Those of the whole list for a kind that counts copies over its group, else the deck's own.
MetaCards SameLimitCards(const CardDeckModel& deck, const CardDeckListModel* list);

bool IsCostOver(const CardDeckModel& deck);
bool IsInvalidDeckType(const CardDeckModel& deck);
bool IsIncludeBanCards(const CardDeckModel& deck);
bool IsInvalidLeaderOnly(const CardDeckModel& deck);
std::vector<DeckRarityRule> ViolateRarityRules(const CardDeckModel& deck);

bool IsBanCard(const CardDeckModel& deck, std::string_view cardId);  // by its kind or by its battle
bool IsViolateLeaderOnly(const CardDeckModel& deck, const MetaCardModel& card);
bool ValidateMaxCost(const CardDeckModel& deck, const MetaCardModel* before, const MetaCardModel& after, int maxCost);

}  // namespace DeckValidationService

namespace DeckIncompletionService {
std::vector<IncompleteDeckReason> Reasons(const CardDeckModel& deck, const CardDeckListModel& list);
}

namespace DeckIncompleteReasonDefinition {

using Reasons = std::vector<IncompleteDeckReason>;

bool RegistableReason(IncompleteDeckReason reason);         // a deck can be saved in spite of it
std::string_view Description(IncompleteDeckReason reason);  // empty when it has none
std::vector<std::string> Descriptions(const Reasons& reasons);
std::vector<std::string> RotationLabelLinkageNames(const Reasons& reasons);  // the symbols of the labels

// Of the question whether to save the deck as it is.
std::optional<std::string> GetReasonsAlertTitle(const Reasons& reasons);
std::string GetReasonsAlertMessage(const CardDeckModel& deck, const Reasons& reasons);

}  // namespace DeckIncompleteReasonDefinition

// The marks on the cards of a finished deck.
namespace DeckCardWarningService {

std::vector<std::vector<CardWarningReason>> ReasonsMap(const CardDeckModel& deck,
                                                       const CardDeckListModel* list);  // by place
std::vector<CardWarningReason> Reasons(const CardDeckModel& deck, const MetaCards& sameLimitCards,
                                       const MetaCardModel& card);

}  // namespace DeckCardWarningService

// --- What a deck may be used for

class IDeckUsableSpecification {
 public:
  virtual ~IDeckUsableSpecification() = default;
  virtual bool Usable(const CardDeckModel& deck) const = 0;
  virtual std::optional<std::string> UnusableCustomReason(const CardDeckModel&) const { return std::nullopt; }

  CardDeck GetUsableDeck(const CardDeckListModel& list) const { return FirstOf(list.AllDecks()); }  // null: none

 protected:
  CardDeck FirstOf(const CardDecks& decks) const;
};

// For a battle.
class DeckUsableSpecification : public IDeckUsableSpecification {
 public:
  bool Usable(const CardDeckModel& deck) const override;
};

// For the next game of a series: neither a deck that is locked, nor one of its type.
class BOGameDeckUsableSpecification final : public DeckUsableSpecification {
 public:
  BOGameDeckUsableSpecification(CardDecks decks, std::vector<int> lockedDeckNos)
      : decks_(std::move(decks)), lockedDeckNos_(std::move(lockedDeckNos)) {}

  bool InvalidBORule(const CardDeckModel& deck) const;
  bool Usable(const CardDeckModel& deck) const override;
  std::optional<std::string> UnusableCustomReason(const CardDeckModel& deck) const override;
  CardDeck FirstUsableDeck() const { return FirstOf(decks_); }

 private:
  CardDecks decks_;
  std::vector<int> lockedDeckNos_;
};

class DeckEditableSpecification final : public IDeckUsableSpecification {
 public:
  bool Usable(const CardDeckModel& deck) const override { return DeckDefinition::EditableDeck(deck.Kind()); }
};

namespace DeckRegistableSpecification {
std::vector<IncompleteDeckReason> UnregisterableReasons(const CardDeckModel& deck);
inline bool Registerable(const CardDeckModel& deck) {
  return UnregisterableReasons(deck).empty();
}
}  // namespace DeckRegistableSpecification

namespace DeckRemovableSpeficication {
bool Removable(const CardDeckModel& deck);  // never the first normal deck
}

// For a royal battle.
namespace DeckGroupUsableSpecification {
std::vector<DeckGroupUnusableReason> UnusableReasons(const CardDeckListModel& group);
std::vector<std::string> UnusableReasonDescriptions(const CardDeckListModel& group);
}  // namespace DeckGroupUsableSpecification

}  // namespace game
