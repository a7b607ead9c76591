// The player's decks for the next game of a series: those that have played are locked, and so are those of their type.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/run/task.h"
#include "game/models/decks/deck_validation.h"
#include "game/models/modes/royal_battle_series.h"

namespace game {

class SeriesDecks {
 public:
  SeriesDecks(int deckGroupNo, ImmutableRoyalBattleGameModel situation)
      : Situation(std::move(situation)), groupNo_(deckGroupNo) {}

  const ImmutableRoyalBattleGameModel Situation;

  Task<> Load();  // first; fails with an APIErrorException. The first usable deck is selected then

  const CardDeckListModel& List() const { return *list_; }
  CardDeck Selected() const { return list_->DeckByNo(selectedNo_); }
  int SelectedNo() const { return selectedNo_; }
  void Select(int deckNo);  // nothing for one that may not play
  bool IsLocked(const CardDeckModel& deck) const;
  std::string UnusableReason(const CardDeckModel& deck) const;  // empty for one that may play

 private:
  const int groupNo_;
  CardDeckList list_;
  std::optional<BOGameDeckUsableSpecification> rule_;
  int selectedNo_ = 0;
};

}  // namespace game
