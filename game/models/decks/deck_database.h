// The strong decks that the game server publishes, and how often their cards are used.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "game/models/decks/deck.h"

namespace game {

struct DatabaseDeckModel {
  std::string ArchetypeId;
  double UpdateTime;
  game::DeckType DeckType;
  CardDeck Deck;

  explicit DatabaseDeckModel(const JsonNode& node);
};

struct DeckDatabaseRankingCardModel {
  MetaCard Card;
  int Ranking;
};

struct DeckDatabaseRankingModel {
  static constexpr int CLASSES = 3;  // of rarity: S+, A+ and B
  std::array<std::vector<DeckDatabaseRankingCardModel>, CLASSES> Lists;

  explicit DeckDatabaseRankingModel(const JsonNode& node = {});
};

}  // namespace game
