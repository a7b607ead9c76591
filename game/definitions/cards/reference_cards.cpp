/*
 * Builds cards from master rows at their lowest or highest growth and keeps a table of the highest
 * ones. The list builders end in the single-card CreateReferenceMetaCard, which fills a CardGrowth
 * for the generator. CardReference holds the same shared cards in a list and in a map by id:
 * Update replaces both, and GetCardAt adds to both a card that is not there yet. The two counts
 * look cards up through GetCardAt, so they can grow the table too.
 */
#include "game/definitions/cards/reference_cards.h"

#include <algorithm>
#include <tuple>

#include "game/base/crash_report.h"
#include "game/definitions/cards/card_type_info.h"
#include "game/definitions/cards/master_registries.h"

namespace game {

using List = ReferenceMetaCardUseCase::List;

std::shared_ptr<MetaCardModel> ReferenceMetaCardUseCase::CreateReferenceMetaCard(std::string_view cardId,
                                                                                 bool isMax) const {
  const CardDTO& row = masters_.Cards.GetCardDTO(cardId);
  // A row without a highest level gives skill level 0. With a highest of 5 it is 5 for isMax and 1
  // otherwise.
  const auto skillLevel = [isMax](const std::optional<int>& highest) { return !highest ? 0 : isMax ? *highest : 1; };
  CardGrowth growth;
  growth.CardId = cardId;
  growth.Level = isMax ? row.MaxLevel : 1;
  growth.SkillLevelPrimary = skillLevel(row.SkillMaxLevel);
  growth.SkillLevelSecondary = skillLevel(row.ComboSkillMaxLevel);
  if (isMax) {
    growth.HpPlus = row.MaxHpPlus;
    growth.AttackPlus = row.MaxAttackPlus;
  }
  return generator_.CreateMetaCard(growth);
}

List ReferenceMetaCardUseCase::CreateReferenceMetaCards(std::span<const std::string> cardIds, bool isMax) const {
  List cards;
  for (const std::string& id : cardIds) cards.push_back(CreateReferenceMetaCard(id, isMax));
  return cards;
}

List ReferenceMetaCardUseCase::CreateReferenceMetaCards(double now, bool isMax) const {
  List cards;
  for (const CardDTO* row : masters_.Cards.GetReferenceCardDTOs(now))
    cards.push_back(CreateReferenceMetaCard(row->Id, isMax));
  return cards;
}

List ReferenceMetaCardUseCase::CreateReferenceMetaCards(std::span<const std::string> cardIds, double now) const {
  List cards;
  for (const std::string& id : cardIds) {
    try {
      std::shared_ptr<MetaCardModel> card = CreateReferenceMetaCard(id, true);
      if (card->ReleaseTime <= now) cards.push_back(std::move(card));
    } catch (const std::exception& error) {  // the list may name cards that this master does not have yet
      CrashReportHelper::LogException(error);
    }
  }
  return cards;
}

List ReferenceMetaCardUseCase::CreateAllEvolutionMetaCards(std::string_view cardId, bool isMax, double now) const {
  std::vector<std::string> ids;
  const auto add = [&](std::string_view id) {
    // The card itself must be released too, and an id that is reached twice is listed once.
    if (masters_.Cards.IsReleased(id, now) && std::ranges::find(ids, id) == ids.end()) ids.emplace_back(id);
  };
  for (const CardEvolutionsDTO& row : masters_.CardEvolutions.GetCardEvolutions(cardId)) add(row.EvolutionCardID);
  add(cardId);
  for (const std::string& id : masters_.CardEvolutions.GetSourceCardIds(cardId)) add(id);
  List cards = CreateReferenceMetaCards(ids, isMax);
  // By the number of the evolution state, so UNKNOWN (0) comes before NORMAL, COMBAT and HYPER.
  // Full ties keep the order of collection: evolutions, the card, its sources.
  std::ranges::stable_sort(
      cards, {}, [](const auto& card) { return std::tuple(card->EvolutionState, card->Tribe, card->ReferenceNo); });
  return cards;
}

void CardReference::Update(double now) {
  constexpr double interval = 30000;
  // The first call gets through because the last time starts at 0. After a rebuild at 100000, a
  // call at 129999 returns and one at 130000 rebuilds.
  if (now - lastUpdateTime_ < interval) return;
  lastUpdateTime_ = now;
  // Cards that GetCardAt added are dropped here unless the new list has them; whoever still holds
  // one keeps it alive.
  table_ = cards_.CreateReferenceMetaCards(now, true);
  byId_.clear();
  for (const std::shared_ptr<MetaCardModel>& card : table_) byId_[card->Id] = card;
}

List CardReference::GenerateAllCards() const {
  return table_;
}

std::shared_ptr<MetaCardModel> CardReference::GetCardAt(std::string_view cardId) {
  if (cardId.empty()) return nullptr;
  const auto known = byId_.find(cardId);
  if (known != byId_.end()) return known->second;
  // The release time is not asked here, so the table can also hold cards that Update would not
  // bring.
  std::shared_ptr<MetaCardModel> card = cards_.CreateReferenceMetaCard(cardId, true);
  table_.push_back(card);
  byId_.emplace(cardId, card);
  return card;
}

int CardReference::GetReinforceCardCount(std::span<const std::string> cardIds) {
  return static_cast<int>(std::ranges::count_if(
      cardIds, [this](const std::string& id) { return IsReinforceCardType(GetCardAt(id).get()); }));
}

int CardReference::GetNormalCardCount(std::span<const std::string> cardIds) {
  return static_cast<int>(std::ranges::count_if(cardIds, [this](const std::string& id) {
    const std::shared_ptr<MetaCardModel> card = GetCardAt(id);
    // An empty id gives a null card, which the negation alone would count as normal.
    return card && !IsReinforceCardType(card.get());
  }));
}

bool CardReference::IsReinforceCardType(const ICard* card) {
  return card && CardTypeInfoList::Instance().IsReinforceCardType(card->CardType);
}

}  // namespace game
