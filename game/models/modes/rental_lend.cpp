/*
 * Keeps the player's choice of cards to lend for a colosseum. The choice starts from the cards
 * already lent, is changed by CheckLendCard and ClearAll, and replaces the lent records in Lend.
 * The queries compare the choice, the records and the possessed cards to find warnings, disable
 * reasons and the two lists to show. Inject must come before the queries that need the possessed
 * cards or the catalogue.
 */
#include "game/models/modes/rental_lend.h"

#include <algorithm>

#include "game/definitions/cards/reference_cards.h"

namespace game {
namespace {

// A piece is known by UqId alone, a card by Id as well. Id A and Id B with the same UqId are one
// piece but two cards, which is what IsDuplicatedEditingLendCard looks for.
bool IsSamePiece(const MetaCardModel& a, const MetaCardModel& b) {
  return a.UqId == b.UqId;
}
bool IsSameCard(const MetaCardModel& a, const MetaCardModel& b) {
  return a.Id == b.Id && IsSamePiece(a, b);
}

bool ContainsPiece(const MetaCards& cards, const MetaCardModel& card) {
  return std::ranges::any_of(cards, [&](const MetaCard& one) { return IsSamePiece(*one, card); });
}
bool ContainsCard(const MetaCards& cards, const MetaCardModel& card) {
  return std::ranges::any_of(cards, [&](const MetaCard& one) { return IsSameCard(*one, card); });
}

}  // namespace

RentalLendUseCase::RentalLendUseCase(std::string colosseumId, int lendCountLimit,
                                     std::vector<std::string> partnerRequestIds,
                                     std::vector<RentalLendCardModel> lendCards)
    : ColosseumId(std::move(colosseumId)),
      LendCountLimit(lendCountLimit),
      partnerRequestIds_(std::move(partnerRequestIds)),
      lendCards_(std::move(lendCards)) {
  // Reads the member, since the parameter has been moved from.
  for (const RentalLendCardModel& lent : lendCards_) editing_.push_back(lent.Card);
}

void RentalLendUseCase::Inject(CardReference& catalogue, CardBoxModel possessedCards) {
  // Just the address is kept, so the catalogue must outlive its use here.
  catalogue_ = &catalogue;
  possessed_ = std::move(possessedCards);
}

// The pointer leads into lendCards_ and is no longer valid once Lend replaces that list.
const RentalLendCardModel* RentalLendUseCase::RecordOf(const MetaCardModel& card) const {
  const auto isOf = [&](const RentalLendCardModel& lent) { return IsSameCard(*lent.Card, card); };
  const auto found = std::ranges::find_if(lendCards_, isOf);
  return found == lendCards_.end() ? nullptr : &*found;
}

bool RentalLendUseCase::InUse(const MetaCardModel& card) const {
  const RentalLendCardModel* lent = RecordOf(card);
  return lent && lent->InUse;
}

bool RentalLendUseCase::IsDuplicatedEditingLendCard(const MetaCardModel& card) const {
  return ContainsPiece(editing_, card) && !ContainsCard(editing_, card);
}

bool RentalLendUseCase::IsPosessionCard(const MetaCardModel& card) const {
  const MetaCard own = possessed_.Item(card.UqId);
  // The Id is compared too, so a piece now held under another Id does not count as possessed.
  return own && own->Id == card.Id;
}

bool RentalLendUseCase::IsConsumedLendCard(const MetaCardModel& card) const {
  return RecordOf(card) && !IsPosessionCard(card);
}

bool RentalLendUseCase::IsEditingLendCardContains(const MetaCardModel& card) const {
  return ContainsCard(editing_, card);
}

std::vector<CardWarningReason> RentalLendUseCase::WarningReasons(const MetaCardModel& card) const {
  if (InUse(card) || IsDuplicatedEditingLendCard(card) || !IsConsumedLendCard(card)) return {};
  return {CardWarningReason::NOT_POSESSION};
}

CardDisableReason RentalLendUseCase::DisableReason(const MetaCardModel& card) const {
  using enum CardDisableReason;
  // The first reason that fits wins, so a card in use reports BUSY even when the limit is also
  // reached.
  if (InUse(card)) return BUSY;
  if (IsLendLimit()) return MAX_SELECTED;
  if (IsDuplicatedEditingLendCard(card)) return SAME_CARD_LIMIT;
  if (card.UqId.empty() || IsConsumedLendCard(card)) return NOT_POSESSION;
  return CardReference::IsReinforceCardType(&card) ? REINFORCE_CARDTYPE : OK;
}

std::vector<MetaCards> RentalLendUseCase::GetCardsInSections() const {
  MetaCards requested, own = possessed_.Cards(), lentAndOwned, lent;
  for (const RentalLendCardModel& record : lendCards_) {
    lent.push_back(record.Card);
    if (IsPosessionCard(*record.Card)) lentAndOwned.push_back(possessed_.Item(record.Card->UqId));
  }
  // Two of the same card show two pieces.
  const auto find = [&](const std::string& cardId) -> MetaCard {
    // The order is the preference: lent and still owned, then lent, then merely owned.
    for (const MetaCards* cards : {&lentAndOwned, &lent, &own}) {
      const auto isWanted = [&](const MetaCard& card) {
        return card->Id == cardId && !ContainsPiece(requested, *card);
      };
      if (const auto found = std::ranges::find_if(*cards, isWanted); found != cards->end()) return *found;
    }
    return nullptr;
  };
  for (const std::string& cardId : partnerRequestIds_) {
    if (const MetaCard card = find(cardId)) {
      requested.push_back(card);
      // Removed from the own cards so that it does not appear in both lists.
      std::erase_if(own, [&](const MetaCard& one) { return IsSameCard(*one, *card); });
    } else if (const MetaCard known = catalogue_->GetCardAt(cardId)) {
      // A copy, because clearing UqId must not change the catalogue's card. The empty UqId shows
      // that no piece stands behind it, and CheckLendCard refuses such a card.
      requested.push_back(known->Clone());
      requested.back()->UqId.clear();
    }
  }
  for (const MetaCard& card : lent) {
    // A lent card that is no longer possessed is missing from the box, so it is added here unless
    // a request already shows it.
    if (IsConsumedLendCard(*card) && !ContainsPiece(requested, *card)) own.push_back(card);
  }
  return {requested, own};
}

void RentalLendUseCase::CheckLendCard(const MetaCard& card, bool isChecked) {
  if (card->UqId.empty()) throw std::invalid_argument(card->Id + ": UqIdがない駒は設定できません。");
  // Neither the limit nor duplicates are checked here; DisableReason reports those.
  if (isChecked)
    editing_.push_back(card);
  else
    std::erase_if(editing_, [&](const MetaCard& one) { return IsSameCard(*one, *card); });
}

void RentalLendUseCase::ClearAll() {
  editing_.clear();
  for (const RentalLendCardModel& lent : lendCards_) {
    // Cards in use come back even if they had been unchecked.
    if (lent.InUse) editing_.push_back(lent.Card);
  }
}

void RentalLendUseCase::Lend() {
  std::vector<RentalLendCardModel> chosen;
  for (const MetaCard& card : editing_) {
    const RentalLendCardModel* before = RecordOf(*card);
    // A card already lent keeps its record, including InUse; others get a new one.
    chosen.push_back(before ? *before : RentalLendCardModel(card));
  }
  // Replaced after the loop, since RecordOf still searches the old list there.
  lendCards_ = std::move(chosen);
}

}  // namespace game
