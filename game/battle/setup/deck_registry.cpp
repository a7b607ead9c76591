/*
 * Keeps a prepared deck for each wave and side. The Register methods pass decks through
 * CopyAndShuffle and store the copies by wave; a wave is then played with what CloneDeck returns,
 * and Replace puts a deck back in its place. Access to a single wave goes through DeckOf, which
 * checks side and number, while work on the whole registry goes through ForEachDeck, the player's
 * decks first.
 */
#include "game/battle/setup/deck_registry.h"

#include <stdexcept>
#include <string>

#include "engine/base/describe.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/definitions/cards/card.h"

namespace game {
namespace {

constexpr std::string_view NameOf(PlayerType type) {
  // Indexed by the enum's number, so the names must stay in the order of PlayerType's values.
  constexpr std::string_view names[] = {"UNKNOWN", "PLAYER", "OPPONENT", "AI", "PLAYER_AND_OPPONENT"};
  return names[static_cast<int>(type)];
}

// The deck's place in one of the two lists.
template <class Registry>
auto& DeckOf(Registry& registry, PlayerType ptype, int waveId) {
  // Only these two sides have lists; AI or PLAYER_AND_OPPONENT throws too.
  if (ptype != PlayerType::PLAYER && ptype != PlayerType::OPPONENT) {
    throw std::invalid_argument("invalid players type:" + std::string(NameOf(ptype)));
  }
  auto& decks = ptype == PlayerType::PLAYER ? registry.PlayersDecks : registry.EnemysDecks;
  if (waveId < 1 || waveId > static_cast<int>(decks.size())) {
    throw std::out_of_range(Format("{0} waveId <<{1}>> has no deck", {NameOf(ptype), NumberText(waveId)}));
  }
  // Waves count from 1: with three decks, wave 3 is index 2, while 0 and 4 have thrown above. The
  // reference is to the slot itself, which lets Replace assign to it.
  return decks[waveId - 1];
}

}  // namespace

// Const although callers change decks through it: the constness covers the pointers, not the decks
// they point to. A null entry would be dereferenced, so none may be stored.
template <class Act>
void DeckRegistry::ForEachDeck(Act act) const {
  for (const std::shared_ptr<BattleDeck>& deck : PlayersDecks) act(*deck);
  for (const std::shared_ptr<BattleDeck>& deck : EnemysDecks) act(*deck);
}

std::shared_ptr<BattleDeck> DeckRegistry::CopyAndShuffle(const BattleDeck& deck, bool withShuffle,
                                                         const Preparation& preparation) {
  std::shared_ptr<BattleDeck> copy = deck.Clone();
  // The helper joins only here, so an unshuffled deck goes without. The uqids follow the shuffle
  // so that the helper's card is in the deck by then.
  if (withShuffle) copy->Shuffle(preparation.Helper, preparation.NewGuid);
  copy->ReproduceDeckCardsUqid(preparation.Uqids);
  copy->InitializeBackStage();
  return copy;
}

void DeckRegistry::RegisterPlayersDecks(int totalWavesWithExtraBattle, const BattleDeck& deck, bool withShuffle,
                                        const Preparation& preparation) {
  // The given deck must not be owned by this list alone, or clearing would destroy it before it is
  // copied.
  PlayersDecks.clear();
  for (int wave = 1; wave <= totalWavesWithExtraBattle; ++wave) {
    PlayersDecks.push_back(CopyAndShuffle(deck, withShuffle, preparation));
  }
}

void DeckRegistry::RegisterEnemyDecks(const std::vector<std::shared_ptr<BattleDeck>>& enemyDeck,
                                      const std::function<bool(int waveId)>& withShuffle,
                                      const Preparation& preparation) {
  // The given vector must not be EnemysDecks itself, which is emptied here.
  EnemysDecks.clear();
  for (const std::shared_ptr<BattleDeck>& deck : enemyDeck) {
    // The number of the deck about to be added: with none stored yet it is 1.
    const int waveId = static_cast<int>(EnemysDecks.size()) + 1;
    EnemysDecks.push_back(CopyAndShuffle(*deck, withShuffle(waveId), preparation));
  }
}

void DeckRegistry::RegisterEnemyDecks(const BattleDeck& deck, bool withShuffle, const Preparation& preparation) {
  // Makes a slot for wave 1 if there is none; decks of later waves stay as they are.
  if (EnemysDecks.empty()) EnemysDecks.emplace_back();
  EnemysDecks.front() = CopyAndShuffle(deck, withShuffle, preparation);
}

std::shared_ptr<BattleDeck> DeckRegistry::CloneDeck(PlayerType ptype, int waveId) const {
  return DeckOf(*this, ptype, waveId)->Clone();
}

void DeckRegistry::Replace(PlayerType ptype, int waveId, std::shared_ptr<BattleDeck> deck) {
  DeckOf(*this, ptype, waveId) = std::move(deck);
}

BattleCardList DeckRegistry::GetAllDeckCards(bool distinctById) const {
  BattleCardList cards;
  ForEachDeck([&](const BattleDeck& deck) {
    for (const BattleCardPtr& card : deck.AllCards) {
      // Compares Id, not uqid, and keeps the first card met. Ids 7, 8 in one deck and 7, 9 in the
      // next give 7, 8, 9, or all four cards without distinctById.
      if (!distinctById || std::ranges::find(cards, card->Id, &ICard::Id) == cards.end()) cards.push_back(card);
    }
  });
  return cards;
}

void DeckRegistry::SortBySafeDraw(std::optional<int> seed, SafeDrawTable& safeDraw, MasterUqidRegistry& uqids) {
  ForEachDeck([&](BattleDeck& deck) { deck.SortBySafeDraw(seed, safeDraw, uqids); });
}

void DeckRegistry::SortCardsByRecommend(int waveId, const std::function<BattleCardList(const BattleCardList&)>& sort) {
  DeckOf(*this, PlayerType::PLAYER, waveId)->SortCardsByRecommend(sort);
}

void DeckRegistry::ResetSkills() {
  ForEachDeck([](BattleDeck& deck) { deck.ResetAllSkills(); });
}

// Lets go of both lists; a deck that someone else still holds lives on.
void DeckRegistry::Destroy() {
  *this = {};
}

void DeckRegistry::Describe(Members& m) {
  m("PlayersDecks", PlayersDecks)("EnemysDecks", EnemysDecks);
}

}  // namespace game
