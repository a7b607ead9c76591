/*
 * Builds a preview of a recipe's deck from what the player has, and tells for each card why it can
 * or can't be used. CreatePreviewDeck draws down a Stock of owned and banked cards; for a lacking
 * card it adds a temporary one, and TakeSubstitute supplies the word for its unique id that says
 * what the player has instead. DisableReason later reads that word back, so the words written and
 * the table must agree. CreateOwnCardsDeck reduces the preview to the owned cards.
 */
#include "game/models/decks/deck_recipe.h"

#include <algorithm>

#include "game/definitions/app/app_model.h"
#include "game/definitions/app/json_lists.h"
#include "game/definitions/cards/master_registries.h"
#include "game/definitions/cards/reference_cards.h"
#include "game/models/cards/card_bank.h"
#include "game/models/decks/deck_recommend.h"
#include "game/models/decks/deck_store.h"

namespace game {
namespace {

// A temporary card's unique id holds one of these words. The first that it holds counts.
constexpr std::pair<std::string_view, CardDisableReason> TEMPORARY_CARD_TYPES[] = {
    {"Posession-PreEvolve", CardDisableReason::PRE_EVOLVE},
    {"Posession-PreCombat", CardDisableReason::PRE_COMBAT},
    {"Posession-PreHyper", CardDisableReason::PRE_HYPER},
    {"CardBank-PreEvolve", CardDisableReason::PRE_EVOLVE_BANK},
    {"CardBank-PreCombat", CardDisableReason::PRE_COMBAT_BANK},
    {"CardBank-PreHyper", CardDisableReason::PRE_HYPER_BANK},
    {"CardBank", CardDisableReason::BANK_DEPOSIT}};

// `where` lies a card that evolves into this one.
std::string PreEvolutionType(const std::string& where, const MetaCardModel& card) {
  switch (card.EvolutionState) {
    case EvolutionType::NORMAL:
      return where + "-PreEvolve";
    case EvolutionType::COMBAT:
      return where + "-PreCombat";
    case EvolutionType::HYPER:
      return where + "-PreHyper";
    default:
      return "";
  }
}

}  // namespace

DeckRecipeModel::DeckRecipeModel(std::string deckRecipeId, const JsonNode& node)
    : DeckRecipeId(std::move(deckRecipeId)),
      CardIds(TextsOfArray(node["card"])),
      Kind(AppModel::ParseEnum(node, "deck_kind", DeckKind::UNKNOWN)) {}

// What is left of the player's cards while a preview uses them up.
struct DeckRecipePreviewService::Stock {
  MetaCards owned;                                  // the best first
  std::vector<std::pair<std::string, int>> banked;  // in the bank's order

  MetaCard TakeOwned(const std::vector<std::string>& cardIds) {
    // The order of `owned` decides, not that of `cardIds`: the best copy of any of the ids is
    // taken.
    const auto found = std::ranges::find_first_of(owned, cardIds, {}, &MetaCardModel::Id);
    if (found == owned.end()) return nullptr;
    const MetaCard card = *found;
    owned.erase(found);
    return card;
  }

  // Only the first of them that the bank knows is tried.
  bool TakeBanked(const std::vector<std::string>& cardIds) {
    const auto found = std::ranges::find_first_of(banked, cardIds, {}, [](const auto& entry) { return entry.first; });
    // The count falls by one at each try: with 1 banked, the first call succeeds and leaves 0, and
    // the next one fails.
    return found != banked.end() && found->second-- > 0;
  }
};

int DeckRecipePreviewService::CountUnknownCards(const DeckRecipeModel& recipe) const {
  return static_cast<int>(
      std::ranges::count_if(recipe.CardIds, [this](const auto& id) { return !masters_.Cards.Contains(id); }));
}

// Each step uses up what it finds, so one card cannot stand in for two. A banked copy of the card
// itself goes before the cards that evolve into it, and owned ones of these before banked ones.
std::string DeckRecipePreviewService::TakeSubstitute(const MetaCardModel& card, Stock& stock) const {
  if (stock.TakeBanked({card.Id})) return "CardBank";
  const std::vector<std::string> sources = masters_.CardEvolutions.GetSourceCardIds(card.Id);
  if (stock.TakeOwned(sources)) return PreEvolutionType("Posession", card);
  return stock.TakeBanked(sources) ? PreEvolutionType("CardBank", card) : "NotPosession";
}

CardDeckModel DeckRecipePreviewService::CreatePreviewDeck(const CardDeckModel& source, const DeckRecipeModel& recipe,
                                                          const CardBankModel& bank,
                                                          const MetaCards& possessions) const {
  Stock stock{BestCopiesFirst(possessions), {}};
  for (const CardBankCardModel& entry : bank.Cards()) stock.banked.emplace_back(entry.CardId, entry.Count);

  CardDeckModel deck(source.No, source.KindInfo());
  deck.SetDeckName(source.DeckName());
  std::vector<std::string> lacking;
  // Owned cards go in before any substitute is sought. If A evolves into B, and a recipe of B and
  // A meets one owned A, that A enters as itself and isn't used up for B. Ids that the masters
  // don't know are dropped.
  for (const std::string& id : recipe.CardIds) {
    if (const MetaCard owned = stock.TakeOwned({id}))
      deck.AddCard(owned);
    else if (masters_.Cards.Contains(id))
      lacking.push_back(id);
  }
  int serial = 0;
  for (const std::string& id : lacking) {
    if (deck.IsFull()) break;
    // Cloned first, because the correction and the temporary id are written to the card and must
    // not reach the reference card.
    const MetaCard card = references_.CreateReferenceMetaCard(id, true)->Clone();
    DeckStore::ApplyElementCorrection(*card, *source.KindInfo());
    card->SetTempCardUqId(TakeSubstitute(*card, stock), serial++);
    deck.AddCard(card);
  }

  const MetaCards cards = deck.Cards();
  // The recipe's first card is to lead. If it didn't get into the deck, the leader stays as it
  // was.
  const auto leader =
      recipe.CardIds.empty() ? cards.end() : std::ranges::find(cards, recipe.CardIds[0], &MetaCardModel::Id);
  if (leader != cards.end()) deck.ChangeLeaderCard((*leader)->UqId);
  return deck;
}

CardDisableReason DeckRecipePreviewService::DisableReason(const DeckCardModel& entry) {
  if (entry.Ownership == DeckCardOwnership::OWN) return CardDisableReason::OK;
  // The bare "CardBank" stands last in the table because the longer bank words contain it: tried
  // first, it would turn a banked pre-evolution into BANK_DEPOSIT. "NotPosession" matches no word
  // and falls through.
  for (const auto& [word, reason] : TEMPORARY_CARD_TYPES) {
    if (entry.Card->UqId.find(word) != std::string::npos) return reason;
  }
  return CardDisableReason::NOT_POSESSION;
}

std::map<std::string, CardDisableReason> DeckRecipePreviewService::CreateCardDisableReasonTable(
    const CardDeckModel& preview) {
  std::map<std::string, CardDisableReason> table;
  for (const DeckCardModel& entry : preview.DeckCards()) table[entry.Card->UqId] = DisableReason(entry);
  return table;
}

CardDeckModel DeckRecipePreviewService::CreateOwnCardsDeck(const CardDeckModel& preview) {
  MetaCards owned;
  for (const DeckCardModel& entry : preview.DeckCards()) {
    if (entry.Ownership == DeckCardOwnership::OWN) owned.push_back(entry.Card);
  }
  // Highest rarity first, then reference number, level and time; equal cards keep their order. The
  // front one becomes the leader when the preview's leader isn't owned.
  std::ranges::stable_sort(owned, std::greater(), [](const MetaCard& card) {
    return std::tuple(card->RarityType(), card->ReferenceNo, card->Level, card->GetTime);
  });

  CardDeckModel deck = preview.Clone(false);
  deck.ClearAll();
  for (const MetaCard& card : owned) deck.AddCard(card);
  // Without owned cards there is no front() to fall back on for a leader.
  if (owned.empty()) return deck;
  const MetaCard leader = preview.GetLeaderCard();
  deck.ChangeLeaderCard(leader && deck.Contains(leader->UqId) ? leader->UqId : owned.front()->UqId);
  return deck;
}

}  // namespace game
