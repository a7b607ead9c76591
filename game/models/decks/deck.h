// A deck: up to 16 cards, the leader first, under a number within its kind.
//
// The stored deck lies in the DeckStore. An editor works on a copy, which shares the cards. BattleRuleDeckFactory makes
// the copy that is judged by a battle's rule, CloneWithSkillAdjust the one that is shown and that fights.
#pragma once

#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "game/definitions/decks/deck_reasons.h"
#include "game/models/decks/deck_kind_info.h"

namespace game {

class CardBoxModel;

// TEMP: the card exists only in this deck.
NAMED_ENUM(DeckCardOwnership, UNKNOWN, OWN, RENTAL, TEMP);

// A deck names a card that the box or the colosseum does not hold.
struct MissingDeckCardError : std::invalid_argument {
  MissingDeckCardError() : std::invalid_argument("DeckCardModel.Card must be not null") {}
};

struct DeckCardModel {
  DeckCardOwnership Ownership;
  MetaCard Card;  // never null

  DeckCardModel(DeckCardOwnership ownership, MetaCard card);
  explicit DeckCardModel(const JsonNode& node);
};

class CardDeckModel {
 public:
  static constexpr int CAPACITY = CommonDefinition::DECK_CAPACITY;
  using Info = std::shared_ptr<DeckKindInfoModel>;

  CardDeckModel(int no, Info info);  // empty
  // With a box, the cards that are owned are the box's own. Without one each is made from what its slot tells.
  CardDeckModel(Info info, const JsonNode& node, const CardBoxModel* cardBox);
  static CardDeckModel DeckDatabase(DeckKind kind, const JsonNode& node);

  int No = 0;
  std::string TrialDeckId;  // this and the next three: of a deck that the server lends
  double FromTime = 0;
  std::string Description, DescriptionAssetBundleName;

  DeckKind Kind() const { return info_->DeckKind(); }
  const Info& KindInfo() const { return info_; }
  void SetInfo(Info info);  // null: a plain one of the same kind
  bool IsTrialDeck() const { return !TrialDeckId.empty(); }

  const std::string& DeckName() const { return name_; }
  void SetDeckName(std::string_view name);    // empty: "デッキ03"
  std::string GetDeckNameDescrption() const;  // with its kind's

  // --- The cards

  const std::vector<DeckCardModel>& DeckCards() const { return cards_; }
  MetaCards Cards() const;
  std::vector<std::string> DeckCardIds() const;
  int CardCount() const { return static_cast<int>(cards_.size()); }
  const MetaCard& operator[](int index) const;         // raises std::out_of_range
  int SearchIndexByUqId(std::string_view uqId) const;  // -1 when it is not here
  bool Contains(std::string_view uqId) const { return SearchIndexByUqId(uqId) >= 0; }
  MetaCard CardByUqId(std::string_view uqId) const;

  const std::optional<std::string>& LeaderCardUqId() const { return leaderUqId_; }
  int GetLeaderCardIndex() const { return leaderUqId_ ? SearchIndexByUqId(*leaderUqId_) : -1; }
  MetaCard GetLeaderCard() const;  // null without one
  const DeckCardModel* GetLeaderDeckCard() const;

  bool IsEmpty() const { return cards_.empty(); }
  bool IsFull() const { return CardCount() >= CAPACITY; }
  bool IsShortCard() const { return CardCount() != CAPACITY; }
  bool HasTavelabCards() const;
  bool SavableAsStockDeck() const;
  bool CreatableDeckId() const { return !IsShortCard() && !HasTavelabCards(); }

  int GetCostTotal() const;
  int GetHPTotal() const;
  int GetAttackTotal() const;  // of the three tribes
  int GetAttackTotal(Tribe tribe) const;
  int GetGodAttackTotal() const { return GetAttackTotal(Tribe::GOD); }
  int GetDemonAttackTotal() const { return GetAttackTotal(Tribe::DEMON); }
  int GetDragonAttackTotal() const { return GetAttackTotal(Tribe::DRAGON); }

  // --- The rule

  const DeckRuleModel& PrimaryDeckRule() const { return overrideRule_ ? *overrideRule_ : info_->DeckRule; }
  const DeckRuleModel* OverrideDeckRule() const { return overrideRule_.get(); }
  void Inject(DeckRuleModel overrideRule, int overrideMaxCost);
  int GetMaxCost() const;
  std::vector<IncompleteDeckReason> GetIncompleteReasons() const;
  bool IsCompletion() const { return GetIncompleteReasons().empty(); }

  // --- Changes. What names a card that is not here changes nothing

  void AddCard(const MetaCard& card);  // not a 17th, and none twice
  void AddDeckCard(DeckCardModel card) { cards_.push_back(std::move(card)); }
  void ReplaceCard(const MetaCard& after) { ReplaceCard(after, after); }  // by a fresher copy of itself
  void ReplaceCard(const MetaCard& before, const MetaCard& after);
  void ReplaceCardAtIndex(int index, const MetaCard& after);  // which leads if the card there did
  void ChangeLeaderCard(std::string uqId);
  void RemoveCardByUqId(std::string_view uqId);  // nobody follows a leader
  void ClearAll();
  void RemoveTavelabCards();
  void RemoveNotExistsCardUqIds(const MetaCards& possessed);
  void ApplyElementCorrection(const std::optional<ElementCorrectionModel>& correction);

  // --- Copies

  CardDeckModel Clone(bool withCardCopies) const;
  CardDeckModel CloneWithSkillAdjust() const;
  CardDeckModel Renew(
      const CardBoxModel& possessed) const;  // with the box's cards of today, without those that are gone

 private:
  void Parse(const JsonNode& node, const CardBoxModel* cardBox);
  void ParseTrial(const JsonNode& node);
  DeckCardModel ReadSlot(const JsonNode& slot, const CardBoxModel* cardBox) const;
  void FinishReading(const JsonNode& node);

  Info info_;
  std::string name_;
  std::vector<DeckCardModel> cards_;
  std::optional<std::string> leaderUqId_;
  std::shared_ptr<const DeckRuleModel> overrideRule_;
  int overrideMaxCost_ = 0;
};

std::string NumberedName(std::string_view word, int number);  // with two digits at least

using CardDeck = std::shared_ptr<CardDeckModel>;
using CardDecks = std::vector<CardDeck>;

namespace MaxDeckCostSpecification {
int GetBattleMaxDeckCost(int kindMaxCost, const DeckBattleArea* area);
}

// Copies of a deck that are judged by a battle's rule. Where the battle has none, they give the deck itself.
namespace BattleRuleDeckFactory {

DeckRuleModel CreateRule(const DeckBattleArea& area, const DeckKindInfoModel& info);
CardDeck Create(const CardDeck& deck, const DeckBattleArea* area);
CardDeck CreateTrialDeck(const CardDeck& deck, const DeckBattleArea* area, int rankMaxCost);

}  // namespace BattleRuleDeckFactory
}  // namespace game
