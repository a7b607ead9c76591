// Deck codes, and how much of the deck behind one the player can build.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/models/decks/deck.h"

namespace game {

class CardBankModel;
class ReferenceMetaCardUseCase;
struct MasterRegistries;

struct DeckRecipeModel {
  std::string DeckRecipeId;
  std::vector<std::string> CardIds;  // the leader's first
  DeckKind Kind;

  DeckRecipeModel(std::string deckRecipeId, const JsonNode& node);
};

// A preview holds the player's best copy of each card, and for each that he lacks a temporary one that says why.
class DeckRecipePreviewService {
 public:
  // Both outlive this.
  DeckRecipePreviewService(const MasterRegistries& masters, const ReferenceMetaCardUseCase& references)
      : masters_(masters), references_(references) {}

  // A code is foreign input, and may name cards that our master lacks. A preview leaves those out.
  int CountUnknownCards(const DeckRecipeModel& recipe) const;
  // With the number, kind and name of `source`. Without the recipe's leader it has none.
  CardDeckModel CreatePreviewDeck(const CardDeckModel& source, const DeckRecipeModel& recipe, const CardBankModel& bank,
                                  const MetaCards& possessions) const;

  static CardDisableReason DisableReason(const DeckCardModel& entry);
  static std::map<std::string, CardDisableReason> CreateCardDisableReasonTable(const CardDeckModel& preview);
  static CardDeckModel CreateOwnCardsDeck(const CardDeckModel& preview);  // which can be saved, unless it is empty

 private:
  struct Stock;
  std::string TakeSubstitute(const MetaCardModel& card, Stock& stock) const;

  const MasterRegistries& masters_;
  const ReferenceMetaCardUseCase& references_;
};

}  // namespace game
