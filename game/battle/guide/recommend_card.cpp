/*
 * Arranges a deck so that recommended cards turn up in time, and picks the hand card for a
 * balloon. Initialize replaces the list of turns that Sort and FindForBalloon read. Without
 * recommendations Sort returns the deck as it is, and no balloon is shown.
 */
#include "game/battle/guide/recommend_card.h"

#include <algorithm>
#include <deque>

#include "game/battle/setup/battle_deck.h"
#include "game/definitions/cards/card.h"

namespace game {

bool RecommendCard::Turn::IsTargetFor(std::string_view cardId) const {
  return std::ranges::find(cardIds, cardId) != cardIds.end();
}

void RecommendCard::Initialize(const JsonNode& recommendations) {
  turns_.clear();
  for (const JsonNode& words : recommendations.Items()) {
    Turn& turn = turns_.emplace_back();
    turn.hasBalloon = words[0].Value() == "1";
    for (std::size_t i = 1; i < words.Count(); ++i) turn.cardIds.emplace_back(words[i].Value());
  }
}

BattleCardList RecommendCard::Sort(const BattleCardList& deck) const {
  if (turns_.empty() || deck.empty()) return deck;
  // Turns 0, 1 and 2 get places 1, 4 and 5; places 2 and 3 are left to other cards.
  const auto placeOf = [](std::size_t turn) { return turn == 0 ? 1 : turn + 3; };
  BattleCardList sorted(deck.size());
  std::deque<BattleCardPtr> others;
  sorted.front() = deck.front();
  for (std::size_t i = 1; i < deck.size(); ++i) {
    const BattleCardPtr& card = deck[i];
    std::size_t turn = 0;
    // Takes the first turn that names the card and whose place exists and is still free, so a
    // second copy can serve a later turn.
    while (turn < turns_.size() &&
           (!turns_[turn].IsTargetFor(card->Id) || placeOf(turn) >= sorted.size() || sorted[placeOf(turn)]))
      ++turn;
    turn < turns_.size() ? sorted[placeOf(turn)] = card : others.emplace_back(card);
  }
  for (BattleCardPtr& place : sorted) {
    if (place) continue;
    // Never runs empty: each card took either one place or one entry here, so the gaps and the
    // others are equal in number.
    place = others.front();
    others.pop_front();
  }
  return sorted;
}

BattleCardPtr RecommendCard::FindForBalloon(const BattleDeck& deck, int turnCount) const {
  // Two battle turns make one of the player's: 1 and 2 give 0, 3 and 4 give 1.
  const int turn = (turnCount + 1) / 2 - 1;
  if (turn < 0 || turn >= std::ssize(turns_) - 1 || !turns_[turn].hasBalloon) return nullptr;
  BattleCardPtr found;
  for (const BattleCardPtr& card : deck.BackStage.AllEntries()) {
    if (!turns_[turn].IsTargetFor(card->Id)) continue;
    if (!found || deck.GetIndexByCardUqId(card->UqId) > deck.GetIndexByCardUqId(found->UqId)) found = card;
  }
  return found;
}

}  // namespace game
