// What other features open of deck building, as entries of the table of screens. The list of decks (DECK_FORMATION)
// and the database (DECK_DATABASE_TOP) take no arguments; the modal of an event's decks is in shared_screens.h.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "game/definitions/decks/deck_kinds.h"

namespace game {

class AbstractBattleAreaModel;
class CardDeckModel;
class DeckStore;
struct DeckRecommendModel;

// Opens the warehouse to look around in it; nothing can be loaded.
struct StockDeckFlow {};

// Asks what kind of deck is wanted, has one recommended, and makes it the deck of that kind and number.
struct DeckRecommendScreen {
  DeckRecommendType type = DeckRecommendType::NORMAL;
  Content::Name fromContent{};  // the stack goes back to it once the deck is set; without one to the decks
  std::shared_ptr<const AbstractBattleAreaModel> battleArea{};
  std::shared_ptr<DeckStore> store{};
  std::shared_ptr<const CardDeckModel> deck{};  // its cards are kept; it is copied
  float contentBottomMargin = 0;

  // The game server's own advice, whose cards are kept in place of the deck's, and the stage that it is for.
  std::shared_ptr<const DeckRecommendModel> recommend{};
  std::string stageId{};

  // What is chosen at first.
  std::optional<DeckType> deckType{};
  std::optional<int> deckCost{};  // of a deck that is to be matched
};

}  // namespace game
