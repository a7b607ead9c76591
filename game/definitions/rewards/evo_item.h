// Evolution items: what cards need, besides others, to evolve.
#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "game/definitions/app/app_model.h"
#include "game/definitions/rewards/shop_item.h"

namespace game {

NAMED_ENUM(EvolutionItemType, MATERIAL = 1, JEWEL = 2, METAL = 3, CARD = 4, GENERAL = 5, OTHER = 6);

NAMED_ENUM(EvolutionItemSort, RARITY = 0, TYPE = 1, NEW = 2);

class EvoItemModel : public AbstractShopItemModel {
 public:
  EvolutionItemType Type = EvolutionItemType::OTHER;
  std::string TypeStr;  // the type as the server sent it
  std::string Id;
  int Order;      // place in the list it came from
  int Count = 0;  // how many the player holds
  std::optional<ImmutableBeforeAfterModel<int>> RewardCount;
  int SalePrice = 0;
  int Rarity = 0;
  int Amount = 0;  // how many one purchase or reward gives

  EvoItemModel(const JsonNode& node, int order, double now);

  ShopItemType GetItemType() const override { return ShopItemType::EVOITEM; }
  bool IsMultipleBuyable() const override { return Amount > 1; }
  bool IsInSession(double now) const;
};

struct EvoItemTypeInfo {
  EvolutionItemType Type = EvolutionItemType::OTHER;
  std::string TypeStr;
  std::string Label;
  int Order = 0;
};

// The types that the server knows, in its order.
class EvoItemTypeInfoListModel {
 public:
  explicit EvoItemTypeInfoListModel(const JsonNode& node);

  const std::vector<EvoItemTypeInfo>& Items() const { return current_; }
  int GetTypeOrder(std::string_view typeStr) const;                          // 0 for an unknown one
  void UpdateInSession(const std::set<std::string, std::less<>>& typeStrs);  // Items become these

 private:
  std::vector<EvoItemTypeInfo> all_;
  std::vector<EvoItemTypeInfo> current_;
};

// A list that screens filter and sort; its items are the same objects throughout.
class EvoItemListModel {
 public:
  using List = std::vector<std::shared_ptr<EvoItemModel>>;

  EvoItemListModel(const JsonNode& node, double now);

  const List& Items() const { return current_; }
  EvoItemTypeInfoListModel& TypeInfoList() { return types_; }

  void ResetFilterAndSort();
  void FilterItemsInSession(double now);
  void FilterBuyableItems(double now);
  void SetFilter(const std::function<List(const List&)>& filter);
  void SetSort(EvolutionItemSort sort);
  void UpdateTypeInfoListInSession(double now);

  // After a sale: `count` of them are left. Unknown ids are ignored.
  void MergeSaleResult(std::string_view id, int count);

 private:
  List all_;
  List current_;
  EvoItemTypeInfoListModel types_;
};

}  // namespace game
