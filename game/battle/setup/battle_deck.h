// One side's deck in a battle: its cards, the order in which they are drawn, the hand, the leader and the hit points.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "game/battle/damage/extra_hp.h"
#include "game/battle/damage/hp_model.h"
#include "game/battle/fwd.h"
#include "game/battle/setup/back_stage.h"

namespace game {

class MasterUqidRegistry;
class SafeDrawTable;

// A deck from the other player that does not fit this one.
class PvPInitializeException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// The hit points are members of the deck: deck.CurrentHP, deck.RecoverHP().
class BattleDeck : public HPModel {
 public:
  static constexpr int ENEMY_DECK_ID = 9999;

  // The card of that uqid leads; in an enemy's deck the first card does.
  BattleDeck(int id, std::string_view leaderUID, BattleCardList cards);
  BattleDeck() = default;  // for snapshots

  // The deck of a scripted battle: an array of cards, the leader first. They get new uqids.
  static std::shared_ptr<BattleDeck> InitializeWithJSON(const JsonNode& cardsNode);

  // A copy has lists, hand and HP of its own and shares the cards: so a battle is copied that is already being played,
  // for then nobody changes cards. Clone is for the next battle with this deck: its hand has cards of its own.
  std::shared_ptr<BattleDeck> Clone() const;

  game::BackStage BackStage;
  BattleCardList AllCards;   // all of the battle, the helper's too, as they are drawn
  BattleCardList RestCards;  // not yet drawn, the next one first
  BattleCardList Cards;      // as the deck was built, without a helper
  BattleCardPtr Leader;
  int Id = 0;  // of the player's saved deck
  int TotalATK = 0;
  game::Region Region = game::Region::UNKNOWN;

  bool HasRestCard() const { return !RestCards.empty(); }
  bool IsEmpty() const { return RestCards.empty() && BackStage.AllEntries().empty(); }
  game::Tribe Tribe() const;  // the leader's

  // --- drawing
  void InitializeBackStage();         // deals the first hand
  BattleCardPtr RemoveThenDrawOne();  // null when no card is left or the hand is full
  // Puts a hand card back, to where the seed says. Null for an empty slot.
  BattleCardPtr ReturnToRestCards(int targetSlot, const RandomSeed& randomSeed);
  // A stage gimmick takes the card at this place of AllCards, so that it is never drawn. Null past the end.
  BattleCardPtr ConsumeCardByIndex(int index);
  void RemovePresetCards(std::span<const int> presetCharcterIndexes);

  // --- order; the hand stays as it is until it is dealt again
  using NewGuid = std::function<int()>;  // a random number: nobody repeats a shuffle
  void Shuffle(const BattleCardPtr& helper = nullptr, const NewGuid& newGuid = {});  // a helper joins, with its HP
  void Shuffle(std::span<const int> order);  // places in Cards; the rest follows
  // Draws by rarity (see SafeDrawTable) and deals a new hand; without a seed, by the clock.
  void SortBySafeDraw(std::optional<int> seed, SafeDrawTable& safeDraw, MasterUqidRegistry& uqids);
  // In the order that a guided lesson recommends; deals a new hand.
  void SortCardsByRecommend(const std::function<BattleCardList(const BattleCardList&)>& sort);
  // Gives all cards uqids that tell their places: "3fa0_03_1203" is the fourth card.
  void ReproduceDeckCardsUqid(MasterUqidRegistry& uqids);

  // --- finding cards of AllCards
  BattleCardPtr GetCardByIndex(int index) const;  // null past the end
  BattleCardPtr GetCardByUqId(std::string_view cardUqId) const;
  int GetIndexByCardUqId(std::string_view uqId) const;  // -1: none

  // --- side and skills
  void SetRegion(game::Region region);  // also tells every skill
  void ResetAllSkills();

  // --- extra HP, which the side that moves second may have
  void InitializeExtraHP(std::string_view blackHandicap);
  void UpdateExtraHp(int newValue);  // nothing without extra HP
  int CurrentExtraHp() const;
  std::optional<ExtraHP> ExtraHp;

  // --- online, the guest takes over how the host has shuffled
  JsonNode ToJSON_simple(const MasterUqidRegistry& uqids) const;
  // Throws a PvPInitializeException and changes nothing when the message does not fit this deck.
  void Replace(const JsonNode& data, MasterUqidRegistry& uqids);

  void Describe(Members& m);
};

}  // namespace game
