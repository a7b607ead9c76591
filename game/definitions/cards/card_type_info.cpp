/*
 * Keeps one table of card types and a few sets of card ids and actor names for the whole program.
 * Each registration replaces what was there before, while a table that fails to load changes
 * nothing. The sets start empty, so until something is registered no card or actor is found in
 * them.
 */
#include "game/definitions/cards/card_type_info.h"

#include <algorithm>

namespace game {
namespace {

using TextSet = std::set<std::string, std::less<>>;

CardTypeInfoList& InUse() {
  static CardTypeInfoList list;
  return list;
}

TextSet Texts(const JsonNode& array) {
  TextSet texts;
  for (const JsonNode& item : array.Items()) texts.emplace(item.Value());
  return texts;
}

// An empty text is never held, even if the registered list contains one.
bool Holds(const TextSet& texts, std::string_view text) {
  return !text.empty() && texts.contains(text);
}

TextSet noFuriganaCards, issueCards, issueActors;

}  // namespace

const CardTypeInfoList& CardTypeInfoList::Instance() {
  return InUse();
}

// Refills the same object, so references from Instance stay good, while entries got from the old
// list through Item do not.
const CardTypeInfoList& CardTypeInfoList::CreateInstance(std::vector<CardTypeInfo> list) {
  InUse().list_ = std::move(list);
  return InUse();
}

Steps CardTypeInfoList::LoadInstance(Loader loader) {
  std::shared_ptr<Load> load = loader("cardtype/cardtype", "CardTypeInfoList");
  // Hands the load to whoever runs the steps; the asset is asked for once they resume.
  co_yield load;
  if (std::optional<std::vector<CardTypeInfo>> list = load->GetAsset()) CreateInstance(std::move(*list));
}

const CardTypeInfo& CardTypeInfoList::Item(int cardType) const {
  static const CardTypeInfo unknown;
  return cardType >= 0 && cardType < Length() ? list_[cardType] : unknown;
}

// Compares addresses, not contents, so a copy of an entry gives -1.
int CardTypeInfoList::CardTypeOf(const CardTypeInfo& info) const {
  const auto found = std::ranges::find_if(list_, [&](const CardTypeInfo& entry) { return &entry == &info; });
  return found == list_.end() ? -1 : static_cast<int>(found - list_.begin());
}

SeasonCardIds::SeasonCardIds(const JsonNode& staticSettings) {
  for (const JsonNode& item : staticSettings["doubles_season_cardid"].Items()) required_.emplace(item.Value());
}

bool SeasonCardIds::RequiredSeasonCardExists(const std::vector<std::string>& cardIds) const {
  return std::ranges::any_of(cardIds, [this](const std::string& id) { return required_.contains(id); });
}

void NoFuriganaCardIds::Register(const JsonNode& cardIds) {
  noFuriganaCards = Texts(cardIds);
}
bool NoFuriganaCardIds::IsNoFurigana(std::string_view cardId) {
  return Holds(noFuriganaCards, cardId);
}

void IssueName::Register(const JsonNode& cardIds, const JsonNode& actorNames) {
  issueCards = Texts(cardIds);
  issueActors = Texts(actorNames);
}
bool IssueName::IsIssueCardNameCardId(std::string_view cardId) {
  return Holds(issueCards, cardId);
}
bool IssueName::IsIssueActorName(std::string_view actorName) {
  return Holds(issueActors, actorName);
}

}  // namespace game
