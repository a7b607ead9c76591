// Which of his cards a player lends to his partner, while he chooses them.
//
// A lent card may be evolved or sold meanwhile. So a piece is known by its unique id, and a card by that and its card
// id, which tells the form of the piece.
#pragma once

#include "game/definitions/decks/deck_reasons.h"
#include "game/models/cards/card_box.h"
#include "game/models/modes/colosseum.h"

namespace game {

class CardReference;

class RentalLendUseCase {
 public:
  RentalLendUseCase(std::string colosseumId, int lendCountLimit, std::vector<std::string> partnerRequestIds,
                    std::vector<RentalLendCardModel> lendCards);
  // Before the sections and all that asks what he owns. The catalogue must outlive this.
  void Inject(CardReference& catalogue, CardBoxModel possessedCards);

  const std::string ColosseumId;
  const int LendCountLimit;

  const std::vector<RentalLendCardModel>& LendCards() const { return lendCards_; }
  const MetaCards& EditingLendCards() const { return editing_; }  // in the order of his choice

  // What the partner asks for, then what the player owns beside it.
  std::vector<MetaCards> GetCardsInSections() const;

  bool IsLendLimit() const { return std::ssize(editing_) >= LendCountLimit; }
  bool InUse(const MetaCardModel& card) const;                        // by the partner
  bool IsDuplicatedEditingLendCard(const MetaCardModel& card) const;  // chosen already, in another form
  bool IsPosessionCard(const MetaCardModel& card) const;
  bool IsConsumedLendCard(const MetaCardModel& card) const;  // lent, and no longer his
  bool IsEditingLendCardContains(const MetaCardModel& card) const;
  std::vector<CardWarningReason> WarningReasons(const MetaCardModel& card) const;
  CardDisableReason DisableReason(const MetaCardModel& card) const;

  void CheckLendCard(const MetaCard& card, bool isChecked);  // raises std::invalid_argument for one that nobody owns
  void ClearAll();                                           // what is in use stays
  void Lend();                                               // the server has accepted the choice

 private:
  const RentalLendCardModel* RecordOf(const MetaCardModel& card) const;

  std::vector<std::string> partnerRequestIds_;
  std::vector<RentalLendCardModel> lendCards_;
  MetaCards editing_;
  CardReference* catalogue_ = nullptr;
  CardBoxModel possessed_;
};

}  // namespace game
