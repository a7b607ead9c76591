// The card bank keeps surplus cards as counts by card id, without their growth.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/definitions/rewards/rewards.h"

namespace game {

class CardMasterRegistry;
class CardReference;
class ReferenceMetaCardUseCase;

class CardBankModel {
 public:
  explicit CardBankModel(const JsonNode& data = {});  // {"card_bank":[{"card_id":"c01","count":2}]}
  JsonNode ToJSON() const;

  bool Empty() const { return entries_.empty(); }
  std::vector<CardBankCardModel> Cards() const;  // by card id
  int CountAt(std::string_view cardId) const;
  void Merge(const std::vector<CardBankCardModel>& entries);  // as an answer reports them; 0 takes a card out

  // A card that the master lacks is reported and left out.
  std::vector<const CardDTO*> ToCardDTOs(const CardMasterRegistry& master) const;
  std::vector<const CardDTO*> ToCardAllDTOs(const CardMasterRegistry& master) const;  // one for each copy

 private:
  std::map<std::string, CardBankCardModel, std::less<>> entries_;
};

// Makes single cards of the bank's entries, for lists that show them beside owned ones. Each is a copy of its own.
class CardBankCardConverter {
 public:
  using Test = std::function<bool(const MetaCardModel&)>;

  // Both must outlive this.
  CardBankCardConverter(const ReferenceMetaCardUseCase& generator, const CardMasterRegistry& master)
      : generator_(generator), master_(master) {}

  MetaCard ToMetaCard(int number, const std::string& cardId);
  MetaCards ToMetaCards(const CardBankCardModel& entry, const Test& test = nullptr);
  MetaCards ToMetaCards(const std::vector<CardBankCardModel>& entries, const Test& test = nullptr);

 private:
  const ReferenceMetaCardUseCase& generator_;
  const CardMasterRegistry& master_;
  std::map<std::string, MetaCard> pool_;
};

// Of a deposit, a withdrawal or a sale.
struct CardBankResultModel {
  ImmutableDistRewardsModel DistReward;

  const MetaCards& Cards() const { return DistReward.Cards; }  // that were withdrawn
  int CardBankCountAt(std::string_view cardId) const;          // what is left
};
using CardBankDepositResultModel = CardBankResultModel;
using CardBankSaleResultModel = CardBankResultModel;
using CardBankWithdrawResultModel = CardBankResultModel;

struct CardBankSale {
  std::string CardId;
  int Count = 0;
};

// One card of the bank on the screen of the sale.
struct CardBankSaleCardModel {
  MetaCard Card;
  int CardCount;  // in the bank
  int SaleCount = 0;

  CardBankSaleCardModel(MetaCard card, int cardCount);  // which the card shows from now on

  const std::string& CardId() const { return Card->Id; }
  CardBankSale Sale() const { return {CardId(), SaleCount}; }
};

// What the player has picked for a sale. A line that is not picked sells nothing.
class CardBankSaleCardListModel {
 public:
  using Line = std::shared_ptr<CardBankSaleCardModel>;
  struct Stats {
    std::int64_t Gold = 0, ReverseCoin = 0;
    int Count = 0;
  };

  explicit CardBankSaleCardListModel(std::vector<Line> lines);

  const std::vector<Line>& AllSaleCards() const { return lines_; }
  int Count() const { return static_cast<int>(lines_.size()); }
  Line SaleCardAt(std::string_view cardId) const;  // null when there is none
  bool IsMultiSelectable(std::string_view cardId) const;

  bool IsSelected(std::string_view cardId) const;
  bool SelectionEmpty() const { return selected_.empty(); }
  std::vector<Line> SelectedSaleCards() const;  // the most numerous first
  Stats SaleStats() const;

  void Select(std::string_view cardId, int saleCount);
  void SelectAllMax(std::string_view cardId);            // every copy, unless it is picked already
  void Select(const std::vector<std::string>& cardIds);  // these alone, with every copy
  void Select(const std::vector<Line>& lines);           // these alone, with the counts that they have
  void UnSelect(std::string_view cardId);
  void UnSelectAll();
  void SaleComplete(const std::vector<CardBankCardModel>& entries);  // as the answer reports them

 private:
  std::vector<Line> lines_;
  std::map<std::string, Line, std::less<>> byId_;
  std::map<std::string, int, std::less<>> selected_;  // each with the number of its pick
  int picks_ = 0;
};

namespace CardBankSaleFactory {
// A card that the master lacks is reported and gets no line.
CardBankSaleCardListModel SaleCards(const std::vector<CardBankCardModel>& entries, CardReference& catalogue);
}  // namespace CardBankSaleFactory

}  // namespace game
