// Whether the decks of an online battle fall under the special deck rule of class matches.
#pragma once

#include "game/base/names.h"
#include "game/definitions/decks/deck_kinds.h"

namespace game {

struct Ikusa {
  bool IsIkusaRuleOwnDeck = false;
  bool IsIkusaRuleOpponentDeck = false;

  // A deck as the battle begins: whether it satisfies the rule and the rule holds now.
  struct Deck {
    bool IsDurationAndValidDeck;
    DeckKind Kind;
  };
  void SetIkusaStatus(const Deck& playerDeck, const Deck& opponentDeck) {
    IsIkusaRuleOwnDeck = playerDeck.IsDurationAndValidDeck && playerDeck.Kind == DeckKind::CLASS_MATCH;
    IsIkusaRuleOpponentDeck = opponentDeck.IsDurationAndValidDeck && opponentDeck.Kind == DeckKind::CLASS_MATCH;
  }
};

}  // namespace game
