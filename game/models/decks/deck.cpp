/*
 * Reads decks from JSON, edits them and makes the copies that a battle needs. A constructor fills
 * the cards from the slots, then FinishReading gives missing ids, the leader and the name, in that
 * order. From then on cards are found by UqId, and the leader is kept as such an id, not as a
 * place. Copying a deck copies its entries but shares the card objects, the kind's info and any
 * injected rule. That rule takes the place of the kind's own in PrimaryDeckRule and GetMaxCost.
 */
#include "game/models/decks/deck.h"

#include <algorithm>

#include "engine/base/saturate.h"
#include "game/definitions/app/json_lists.h"
#include "game/definitions/cards/card_generator.h"
#include "game/definitions/decks/deck_definition.h"
#include "game/models/cards/card_box.h"
#include "game/models/decks/deck_validation.h"
#include "game/models/decks/mode_rules.h"

namespace game {
namespace {

// The card must not be null. A temporary id wins over a rental one, and a card with neither counts
// as owned.
DeckCardModel EntryFor(const MetaCard& card) {
  using enum DeckCardOwnership;
  return {card->HasTempCardUqId() ? TEMP : card->HasRentalCardUqId() ? RENTAL : OWN, card};
}

MetaCard FindByUqId(const MetaCards& cards, std::string_view uqId) {
  const auto found = std::ranges::find(cards, uqId, &MetaCardModel::UqId);
  return found == cards.end() ? nullptr : *found;
}

int Total(const std::vector<DeckCardModel>& cards, int ICard::*amount, std::optional<Tribe> tribe = std::nullopt) {
  int total = 0;
  for (const DeckCardModel& entry : cards) {
    if (!tribe || entry.Card->Tribe == tribe) total = SaturatedSum(total, (*entry.Card).*amount);
  }
  return total;
}

}  // namespace

// 3 gives "03" and 12 gives "12"; a negative number gets no zero in front.
std::string NumberedName(std::string_view word, int number) {
  return std::string(word) + (number >= 0 && number < 10 ? "0" : "") + NumberText(number);
}

DeckCardModel::DeckCardModel(DeckCardOwnership ownership, MetaCard card) : Ownership(ownership), Card(std::move(card)) {
  // Every entry passes through here, which is why the rest of the deck's code uses Card without a
  // null check.
  if (!Card) throw MissingDeckCardError();
}

DeckCardModel::DeckCardModel(const JsonNode& node)
    : DeckCardModel(AppModel::ParseEnum(node, "ownership", DeckCardOwnership::UNKNOWN),
                    MetaCardModel::FromMaster(node)) {}

// --- Reading

CardDeckModel::CardDeckModel(int no, Info info) : No(no), info_(std::move(info)) {
  SetDeckName("");
}

// The info must not be null, as its kind decides how the node is read. A trial deck never looks
// into the box.
CardDeckModel::CardDeckModel(Info info, const JsonNode& node, const CardBoxModel* cardBox)
    : No(AppModel::ParseJSONValue(node, "deck_no", 0)), info_(std::move(info)) {
  if (DeckDefinition::IsTrialDeck(Kind()))
    ParseTrial(node);
  else
    Parse(node, cardBox);
  FinishReading(node);
}

CardDeckModel CardDeckModel::DeckDatabase(DeckKind kind, const JsonNode& node) {
  CardDeckModel deck(1, std::make_shared<DeckKindInfoModel>(kind, node));
  // Each slot gets its place as its id, "0" for the first and "1" for the second, so that two
  // equal cards can still be told apart. The id is set on a clone, which leaves the caller's node
  // as it was.
  for (const JsonNode& slot : node["deck_card"].Items())
    deck.cards_.emplace_back(slot.Clone().Set("card_uqid", NumberText(deck.CardCount())));
  deck.FinishReading(node);
  return deck;
}

void CardDeckModel::Parse(const JsonNode& node, const CardBoxModel* cardBox) {
  for (const JsonNode& slot : node["deck_card"].Items()) {
    // A slot without an ownership is empty and is left out, so later cards move up.
    if (slot.Has("ownership")) cards_.push_back(ReadSlot(slot, cardBox));
  }
}

void CardDeckModel::ParseTrial(const JsonNode& node) {
  TrialDeckId = node["trial_deck_id"].Value();
  FromTime = AppModel::ParseJSONValue(node, "from_time", 0.0);
  Description = node["desc"].Value();
  DescriptionAssetBundleName = node["desc_asset"].Value();
  for (const JsonNode& slot : node["deck_card"].Items()) cards_.emplace_back(slot);
}

// An owned card is looked up in the box and a rental one among the colosseum's lent cards, so the
// deck shares their objects. A lookup that gives null throws MissingDeckCardError. Anything else,
// such as an owned card read without a box, is built from the slot.
DeckCardModel CardDeckModel::ReadSlot(const JsonNode& slot, const CardBoxModel* cardBox) const {
  const auto ownership = AppModel::ParseEnum(slot, "ownership", DeckCardOwnership::UNKNOWN);
  const std::string uqId(slot["card_uqid"].Value());
  if (ownership == DeckCardOwnership::OWN && cardBox) return {ownership, cardBox->Item(uqId)};
  if (ownership == DeckCardOwnership::RENTAL && info_->Colosseum)
    return {ownership, FindByUqId(info_->RentalLendCards(), uqId)};
  return DeckCardModel(slot);
}

void CardDeckModel::FinishReading(const JsonNode& node) {
  int place = 0;
  for (DeckCardModel& entry : cards_) {
    // The place counts all the cards, not just the temporary ones: a TEMP card in third place gets
    // 2. This has to come before the leader's id is read below, or a temporary leader would be
    // remembered by an empty id.
    if (entry.Ownership == DeckCardOwnership::TEMP && entry.Card->UqId.empty())
      entry.Card->SetTempCardUqId("Deck", place);
    ++place;
  }
  if (!IsEmpty()) leaderUqId_ = cards_.front().Card->UqId;
  SetDeckName(TextIfSent(node["name"]).value_or(""));
}

void CardDeckModel::SetInfo(Info info) {
  // Kind() still reads the old info here, since the assignment happens last.
  info_ = info ? std::move(info) : std::make_shared<DeckKindInfoModel>(Kind());
}

void CardDeckModel::SetDeckName(std::string_view name) {
  name_ = name.empty() ? NumberedName("デッキ", No) : std::string(name);
}

std::string CardDeckModel::GetDeckNameDescrption() const {
  return std::string(DeckDefinition::Name(Kind())) + "の" + name_;
}

// --- The cards

MetaCards CardDeckModel::Cards() const {
  MetaCards cards;
  cards.reserve(cards_.size());
  for (const DeckCardModel& entry : cards_) cards.push_back(entry.Card);
  return cards;
}

std::vector<std::string> CardDeckModel::DeckCardIds() const {
  return CardIdsOf(Cards());
}

const MetaCard& CardDeckModel::operator[](int index) const {
  // A negative index becomes a huge unsigned one, so at() throws for it too.
  return cards_.at(static_cast<std::size_t>(index)).Card;
}

int CardDeckModel::SearchIndexByUqId(std::string_view uqId) const {
  const auto found =
      std::ranges::find_if(cards_, [uqId](const DeckCardModel& entry) { return entry.Card->UqId == uqId; });
  return found == cards_.end() ? -1 : static_cast<int>(found - cards_.begin());
}

MetaCard CardDeckModel::CardByUqId(std::string_view uqId) const {
  const int index = SearchIndexByUqId(uqId);
  return index < 0 ? nullptr : (*this)[index];
}

MetaCard CardDeckModel::GetLeaderCard() const {
  return leaderUqId_ ? CardByUqId(*leaderUqId_) : nullptr;
}

// The pointer leads into the deck's own list; adding or removing a card can make it invalid.
const DeckCardModel* CardDeckModel::GetLeaderDeckCard() const {
  const int index = GetLeaderCardIndex();
  return index < 0 ? nullptr : cards_.data() + index;
}

bool CardDeckModel::HasTavelabCards() const {
  return std::ranges::any_of(cards_, &MetaCardModel::IsTavelabRental, &DeckCardModel::Card);
}

bool CardDeckModel::SavableAsStockDeck() const {
  return !IsEmpty() && DeckDefinition::EditableDeck(Kind()) && !HasTavelabCards();
}

int CardDeckModel::GetCostTotal() const {
  return Total(cards_, &ICard::Cost);
}
int CardDeckModel::GetHPTotal() const {
  return Total(cards_, &ICard::HP);
}
int CardDeckModel::GetAttackTotal(Tribe tribe) const {
  return Total(cards_, &ICard::ATK, tribe);
}
int CardDeckModel::GetAttackTotal() const {
  return GetGodAttackTotal() + GetDemonAttackTotal() + GetDragonAttackTotal();
}

// --- The rule

void CardDeckModel::Inject(DeckRuleModel overrideRule, int overrideMaxCost) {
  overrideRule_ = std::make_shared<DeckRuleModel>(std::move(overrideRule));
  overrideMaxCost_ = overrideMaxCost;
}

// An injected rule with a cost of 0 sets no limit, and the kind's own applies. Otherwise the lower
// of the two injected numbers counts: 150 with a rule of 200 gives 150.
int CardDeckModel::GetMaxCost() const {
  return overrideRule_ && overrideRule_->DeckCost > 0 ? std::min(overrideMaxCost_, overrideRule_->DeckCost)
                                                      : info_->DeckRule.DeckCost;
}

std::vector<IncompleteDeckReason> CardDeckModel::GetIncompleteReasons() const {
  return DeckValidationService::GetIncompleteReasons(*this, Cards());
}

// --- Changes

void CardDeckModel::AddCard(const MetaCard& card) {
  // A card that cannot be added is ignored without an error. Adding does not appoint a leader,
  // even in an empty deck.
  if (card && !IsFull() && !Contains(card->UqId)) cards_.push_back(EntryFor(card));
}

void CardDeckModel::ReplaceCard(const MetaCard& before, const MetaCard& after) {
  if (before) ReplaceCardAtIndex(SearchIndexByUqId(before->UqId), after);
}

void CardDeckModel::ReplaceCardAtIndex(int index, const MetaCard& after) {
  if (!after || index < 0 || index >= CardCount()) return;
  // This must come before the entry is overwritten: the leader is found by the old card's id,
  // which is gone afterwards.
  if (index == GetLeaderCardIndex()) leaderUqId_ = after->UqId;
  cards_[static_cast<std::size_t>(index)] = EntryFor(after);
}

void CardDeckModel::ChangeLeaderCard(std::string uqId) {
  leaderUqId_ = std::move(uqId);
  const int index = GetLeaderCardIndex();
  // The new leader moves to the front and the cards before it shift back by one: with C chosen, A
  // B C D becomes C A B D.
  if (index > 0) std::rotate(cards_.begin(), cards_.begin() + index, cards_.begin() + index + 1);
}

void CardDeckModel::RemoveCardByUqId(std::string_view uqId) {
  // The index is taken first because uqId may be a view of the leader's id, which the reset below
  // destroys.
  const int index = SearchIndexByUqId(uqId);
  if (index < 0) return;
  if (leaderUqId_ == uqId) leaderUqId_.reset();
  cards_.erase(cards_.begin() + index);
}

void CardDeckModel::ClearAll() {
  leaderUqId_.reset();
  cards_.clear();
}

void CardDeckModel::RemoveTavelabCards() {
  std::erase_if(cards_, [](const DeckCardModel& entry) { return entry.Card->IsTavelabRental(); });
}

void CardDeckModel::RemoveNotExistsCardUqIds(const MetaCards& possessed) {
  // A card stays if either the possessed cards or the lent ones hold its id, whatever its
  // ownership says.
  std::erase_if(cards_, [&](const DeckCardModel& entry) {
    return !FindByUqId(possessed, entry.Card->UqId) && !FindByUqId(info_->RentalLendCards(), entry.Card->UqId);
  });
}

// This overwrites HP and ATK in the card objects themselves, so every deck that shares them sees
// the change. Use it on a deck with card copies of its own.
void CardDeckModel::ApplyElementCorrection(const std::optional<ElementCorrectionModel>& correction) {
  if (!correction) return;
  for (const DeckCardModel& entry : cards_) {
    entry.Card->HP = correction->GetSpecialHP(*entry.Card);
    entry.Card->ATK = correction->GetSpecialATK(*entry.Card);
  }
}

// --- Copies

CardDeckModel CardDeckModel::Clone(bool withCardCopies) const {
  CardDeckModel copy = *this;
  if (withCardCopies) {
    for (DeckCardModel& entry : copy.cards_) entry.Card = entry.Card->Clone();
  }
  return copy;
}

CardDeckModel CardDeckModel::CloneWithSkillAdjust() const {
  // An injected rule can decide this, as PrimaryDeckRule prefers it. Without adjustment the cards
  // are still cloned, so the caller can change them without touching the original deck's.
  if (!DeckDefinition::UseSkillAdjust(Kind(), PrimaryDeckRule().IsSkarvelRule)) return Clone(true);
  const SkillAdjustCollection& adjusts = ModeRules::SkillAdjustsOf(Kind());
  CardDeckModel copy = *this;
  for (DeckCardModel& entry : copy.cards_) {
    entry.Card =
        entry.Card->CloneWithSkillAdjust(adjusts.CreateCardSkillAdjust(*entry.Card, MetaCardModel::Generator()).get());
  }
  return copy;
}

CardDeckModel CardDeckModel::Renew(const CardBoxModel& possessed) const {
  CardDeckModel copy = *this;
  // The loop runs over this deck while the copy changes, so removals do not disturb it. Rental and
  // temporary cards are kept as they are, since the box is not asked about them.
  for (const DeckCardModel& entry : cards_) {
    if (entry.Ownership != DeckCardOwnership::OWN) continue;
    if (const MetaCard current = possessed.Item(entry.Card->UqId))
      copy.ReplaceCard(current);
    else
      copy.RemoveCardByUqId(entry.Card->UqId);
  }
  return copy;
}

// --- For a battle

int MaxDeckCostSpecification::GetBattleMaxDeckCost(int kindMaxCost, const DeckBattleArea* area) {
  // With a kind's limit of 120, an area's 150 gives 120, or 150 if it may go over the rank; an
  // area's 90 gives 90 either way, and 0 leaves 120.
  if (!area || area->DeckRule.DeckCost <= 0) return kindMaxCost;
  return area->DeckRule.IsDeckCostOverRank ? area->DeckRule.DeckCost : std::min(kindMaxCost, area->DeckRule.DeckCost);
}

namespace BattleRuleDeckFactory {

DeckRuleModel CreateRule(const DeckBattleArea& area, const DeckKindInfoModel& info) {
  // The area's rule is the base, but the limit on card pairs comes from the kind. Cups, and class
  // matches that are neither custom nor under the Ikusa rule, also take the masters rule from the
  // kind.
  const DeckRuleModel rule = area.DeckRule.CloneWithLimitCardPairRule(info.DeckRule.LimitCardPairRule);
  const bool isPlainClassMatch =
      area.TargetDeckKind == DeckKind::CLASS_MATCH && !area.IsCustomBattle && !rule.IsIkusaRule;
  return area.TargetDeckKind == DeckKind::CUP || isPlainClassMatch ? rule.CloneWithMastersRule(info.DeckRule) : rule;
}

CardDeck Create(const CardDeck& deck, const DeckBattleArea* area) {
  // The caller may get the very same deck back, so a result is not always a separate copy.
  if (!area || !area->DeckRule.HasRule()) return deck;
  const DeckKindInfoModel& info = *deck->KindInfo();
  auto copy = std::make_shared<CardDeckModel>(*deck);
  copy->Inject(CreateRule(*area, info), MaxDeckCostSpecification::GetBattleMaxDeckCost(info.DeckRule.DeckCost, area));
  return copy;
}

CardDeck CreateTrialDeck(const CardDeck& deck, const DeckBattleArea* area, int rankMaxCost) {
  if (!area || !area->IsColosseum) return deck;
  const int cost = MaxDeckCostSpecification::GetBattleMaxDeckCost(rankMaxCost, area);
  auto copy = std::make_shared<CardDeckModel>(*deck);
  // The same cost goes into the rule and the cap, so GetMaxCost returns it if it is above 0: a
  // rank's 120 and an area's 100, not over rank, give 100. The stored deck keeps its own rule.
  copy->Inject(deck->KindInfo()->DeckRule.CloneWithDeckCost(cost), cost);
  return copy;
}

}  // namespace BattleRuleDeckFactory
}  // namespace game
