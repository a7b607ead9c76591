// The cards that a stage recommends, one kind for each turn of the player: they come into his hand in time, and a
// balloon points them out.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/base/describe.h"
#include "engine/base/json.h"
#include "game/battle/fwd.h"

namespace game {

class RecommendCard {
 public:
  // The answer's "recommend_card": for each turn "1" (with a balloon) or "0", and the ids of the cards.
  void Initialize(const JsonNode& recommendations);
  bool IsEmpty() const { return turns_.empty(); }

  // The leader stays first, the first recommended card comes second, that of turn i (from 0) at place i + 3.
  BattleCardList Sort(const BattleCardList& deck) const;
  // The hand card to point out in this turn of the battle; of several the one that lies last in the deck. Null: none.
  // The last recommendation has no balloon.
  BattleCardPtr FindForBalloon(const BattleDeck& deck, int turnCount) const;

  void Describe(Members& m) { m("Turns", turns_); }

 private:
  struct Turn {
    bool hasBalloon = false;
    std::vector<std::string> cardIds;

    bool IsTargetFor(std::string_view cardId) const;
    void Describe(Members& m) { m("HasBalloon", hasBalloon)("CardIds", cardIds); }
  };
  std::vector<Turn> turns_;
};

}  // namespace game
