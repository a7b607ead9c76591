// The decks of the coming or running battle: one of the player and one of the opponent for each wave.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "game/battle/fwd.h"
#include "game/battle/setup/battle_deck.h"
#include "game/definitions/battles/sides.h"

namespace game {

// The decks share their cards: a card has the uqid that the last wave gave it.
class DeckRegistry {
 public:
  // What registering does to the copy that each wave gets.
  struct Preparation {
    MasterUqidRegistry& Uqids;         // hears the cards' new uqids
    BattleCardPtr Helper = nullptr;    // joins a deck that is shuffled
    BattleDeck::NewGuid NewGuid = {};  // the chance behind shuffles; left out, they never repeat
  };

  std::vector<std::shared_ptr<BattleDeck>> PlayersDecks;  // the first wave's first
  std::vector<std::shared_ptr<BattleDeck>> EnemysDecks;

  void RegisterPlayersDecks(int totalWavesWithExtraBattle, const BattleDeck& deck, bool withShuffle,
                            const Preparation& preparation);
  void RegisterEnemyDecks(const std::vector<std::shared_ptr<BattleDeck>>& enemyDeck,
                          const std::function<bool(int waveId)>& withShuffle, const Preparation& preparation);
  // The first wave's alone.
  void RegisterEnemyDecks(const BattleDeck& deck, bool withShuffle, const Preparation& preparation);
  bool HasEnemyDecks() const { return !EnemysDecks.empty(); }

  // A copy of the deck, shuffled or as it is, with uqids of its own and its first hand.
  static std::shared_ptr<BattleDeck> CopyAndShuffle(const BattleDeck& deck, bool withShuffle,
                                                    const Preparation& preparation);

  // A wave is played with a clone. Both throw when the side has no deck for the wave.
  std::shared_ptr<BattleDeck> CloneDeck(PlayerType ptype, int waveId) const;
  void Replace(PlayerType ptype, int waveId, std::shared_ptr<BattleDeck> deck);

  BattleCardList GetAllDeckCards(bool distinctById) const;  // the player's first
  void SortBySafeDraw(std::optional<int> seed, SafeDrawTable& safeDraw, MasterUqidRegistry& uqids);
  void SortCardsByRecommend(int waveId, const std::function<BattleCardList(const BattleCardList&)>& sort);  // player's
  void ResetSkills();
  void Destroy();

  void Describe(Members& m);

 private:
  template <class Act>
  void ForEachDeck(Act act) const;
};

}  // namespace game
