/*
 * Puts guided battles into prescribed states and reads prescribed moves from a script. A move is
 * found by mode, then wave, then turn, and its card id is resolved to the uqid of a card in the
 * owner's deck. The setup functions change the game or deck they are given, with fixed boards,
 * hands and hit points. They keep no state of their own between calls.
 */
#include "game/battle/guide/battle_scenario.h"

#include <algorithm>
#include <array>
#include <stdexcept>
#include <string>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/board.h"
#include "game/battle/board/game_master.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/card_list.h"
#include "game/definitions/cards/card.h"

namespace game::BattleScenario {
namespace {

// Returns the first item whose number under the key equals the value; an item without a readable
// number is passed over. The failure text takes the value at {0}, as in "turn<<4>>'s not found in
// ...".
const JsonNode& FindBy(const JsonNode& list, std::string_view key, int value, const std::string& failure) {
  for (const JsonNode& item : list.Items()) {
    if (TryReadNumber<int>(item[key].Value()) == value) return item;
  }
  throw std::out_of_range(Format(failure, {NumberText(value)}));
}

BattleCardPtr CardOf(const BattleDeck& deck, std::string_view cardId) {
  const BattleCardList& hand = deck.BackStage.AllEntries();
  // Any card means the first of the hand, so an empty hand gives null. A named card is searched
  // for in the whole deck, whether or not it is in the hand.
  if (cardId == "any") return hand.empty() ? nullptr : hand.front();
  const auto found = std::ranges::find(deck.AllCards, cardId, &ICard::Id);
  return found == deck.AllCards.end() ? nullptr : *found;
}

// Where the named cards of a wave lie, so that each is in the hand when the lesson speaks of it.
struct Arrangement {
  // Places count from 0 and are listed in ascending order, because each insertion shifts the cards
  // behind it.
  std::vector<std::pair<std::size_t, const char*>> hand;  // by its place
  std::vector<const char*> drawnNext;
};

const std::array<Arrangement, 2> WAVES{{
    {{{1, "g007"}, {2, "g607"}}, {"g407"}},
    {{{2, "e302"}}, {"d605", "d001"}},
}};

}  // namespace

PlaceCommand GetScenario(const JsonNode& script, GameMode mode, const GameMaster& game) {
  const std::string where = " not found in scenario of " + std::string(EnumName(mode)) + ".";
  // Every mode other than FIRST_PLAY reads the tutorial section.
  const JsonNode& section = script[mode == GameMode::FIRST_PLAY ? "firstPlay" : "tutorial"];
  const JsonNode& battle = FindBy(section["battle"], "id", game.Battle->WaveID, "battle<<{0}>>'s" + where);
  const JsonNode& entry = FindBy(battle["scenario"], "turn", game.TurnCount, "turn<<{0}>>'s" + where);

  // Stays empty when the entry names no card.
  std::string uqId;
  if (entry.Has("card")) {
    const std::string_view cardId = entry["card"].Value();
    const BattleDeck& deck = entry["turnOwner"].Value() == "self" ? *game.PlayersDeck : *game.OpponentsDeck;
    const BattleCardPtr card = CardOf(deck, cardId);
    if (!card) throw std::out_of_range("card<<" + std::string(cardId) + ">>'s not found in deck.");
    uqId = card->UqId;
  }
  PlaceCommand command;
  command.Place(ReadNumber<int>(entry["col"].Value()), ReadNumber<int>(entry["row"].Value()), uqId, 0);
  return command;
}

void SetupFirstPlay(GameMaster& game) {
  // Digits are cards of the opponent's deck from the 13th on, letters those of the player's.
  constexpr std::string_view ROWS[] = {"BB0Wa1", "bBBWB.", "BWWW..", "WBB.WW", "W2WBBB", "cBBB.B"};
  // The first '0' gives index 13 and '2' gives 15; 'a' gives 113 and 'c' gives 115. The hundred
  // keeps the player's cards apart from the opponent's.
  constexpr int FIRST_GIMMICK = 13, PLAYERS_GIMMICKS = 100;
  GameBoardModel& board = game.Board();
  for (int row = 0; row < GameBoardModel::ROWS; ++row) {
    for (int col = 0; col < GameBoardModel::COLS; ++col) {
      GameBoardCellModel& cell = board.GetCellByLocation({col, row});
      // The picture is read by row and then column, while a location takes the column first.
      // Capital letters sort before 'a', so B and W never count as gimmicks, and a dot leaves its
      // cell as it was.
      const char sign = ROWS[row][col];
      if (sign == 'B' || sign == 'W') cell.SetRegion(sign == 'B' ? Region::BLACK : Region::WHITE);
      if (sign >= '0' && sign <= '9') cell.GimmicIndex = FIRST_GIMMICK + (sign - '0');
      if (sign >= 'a') cell.GimmicIndex = PLAYERS_GIMMICKS + FIRST_GIMMICK + (sign - 'a');
    }
  }
  game.PlayersDeck->CurrentHP = 6610;
  game.OpponentsDeck->CurrentHP = 8290;
  game.PlayersDeck->BackStage.ForceSubmit(2);
  game.OpponentsDeck->BackStage.ForceSubmit(1);
  game.TurnCount = 11;
}

// All named cards leave the deck before any of them gets its place: one that was moved first could not be pushed on by
// the next. What the hand lacks comes from the end of the pile, and what has no room goes there.
void SetUpHowToBattleSituation_PlayersDeck(BattleDeck& deck, int waveId) {
  // Throws for any wave but 1 and 2, before anything is changed.
  const Arrangement& wave = WAVES.at(waveId - 1);
  // Copies: the deck is written only at the end, so a missing card throws and leaves it untouched.
  BattleCardList hand = deck.BackStage.AllEntries(), pile = deck.RestCards;
  const auto take = [&](const char* cardId) {
    for (BattleCardList* cards : {&hand, &pile}) {
      const auto found = std::ranges::find(*cards, cardId, &ICard::Id);
      if (found == cards->end()) continue;
      BattleCardPtr card = *found;
      cards->erase(found);
      return card;
    }
    throw std::invalid_argument(std::string("The lesson's deck lacks ") + cardId);
  };
  std::vector<std::pair<std::size_t, BattleCardPtr>> placed;
  for (const auto& [place, cardId] : wave.hand) placed.emplace_back(place, take(cardId));
  BattleCardList next;
  for (const char* cardId : wave.drawnNext) next.push_back(take(cardId));

  // With x, y, z left in the hand, wave 1 gives x, g007, y, z and then x, g007, g607, y, z. In a
  // hand that is too short the card goes to the end.
  for (const auto& [place, card] : placed)
    hand.insert(hand.begin() + static_cast<std::ptrdiff_t>(std::min(place, hand.size())), card);
  pile.insert(pile.begin(), next.begin(), next.end());
  for (; hand.size() > BackStage::ENTRY_SIZE; hand.pop_back()) pile.push_back(hand.back());
  // Filling from the back of the pile leaves the cards just put at its front for last.
  for (; hand.size() < BackStage::ENTRY_SIZE && !pile.empty(); pile.pop_back()) hand.push_back(pile.back());
  deck.BackStage = {};
  for (const BattleCardPtr& card : hand) deck.BackStage.Add(card);
  deck.RestCards = std::move(pile);
}

void SetUpHowToBattleSituation_EnemysDeck(BattleDeck& deck, int waveId) {
  // Set first, because the current hit points are copied from the total. Other waves keep the
  // total they have.
  if (waveId == 1 || waveId == 2) deck.SetOriginalTotalHP(waveId == 1 ? 1000 : 1200);
  deck.CurrentHP = deck.TotalHP;
}

void ForceEndBattle(GameMaster& game, bool isWon) {
  // Won or lost is seen from the player's side.
  const Region loser = isWon ? game.OpponentsRegion() : game.PlayersRegion();
  for (GameBoardCellModel& cell : game.Board().AllCells()) {
    if (cell.Region() == loser) cell.SetRegion(Region::UNKNOWN);
  }
}

}  // namespace game::BattleScenario
