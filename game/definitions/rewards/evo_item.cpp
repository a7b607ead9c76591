/*
 * Reads evolution items and their types, and keeps a filtered and sorted view over the full list.
 * Filters work on the current view and so add up until ResetFilterAndSort restores the order of
 * the answer. The type list supplies the rank of a type for sorting and has a view of its own,
 * narrowed to the types that have items in session.
 */
#include "game/definitions/rewards/evo_item.h"

#include <algorithm>
#include <tuple>

#include "game/base/time/date_time_utils.h"

namespace game {

EvoItemModel::EvoItemModel(const JsonNode& node, int order, double now) : Order(order) {
  Type = AppModel::ParseEnum(node, "type", EvolutionItemType::OTHER);
  // The text is kept beside the enum because sorting and type filters compare it; types that the
  // enum does not know still stay distinct.
  TypeStr = AppModel::ParseJSONValue(node, "type", "");
  Id = AppModel::ParseJSONValue(node, "evoitem_id", "");
  Amount = AppModel::ParseJSONValue(node, "amount", 0);
  // Amount has to be read first, as the name is built from it.
  Name = CreateName(node["evoitem_name"].Value(), Amount);
  Count = AppModel::ParseJSONValue(node, "count", 0);
  Rarity = AppModel::ParseJSONValue(node, "rarity", 0);
  SalePrice = AppModel::ParseJSONValue(node, "sale_price", 0);
  RewardCount = ImmutableBeforeAfterModel<int>::ReadIfSent(node, "count");
  FromTime = AppModel::ParseJSONValue(node, "from_time", 0.0);
  // A missing end becomes -1, and a negative end means none.
  ToTime = AppModel::ParseJSONValue(node, "to_time", -1.0);
  ParseShopItem(node, now);
}

bool EvoItemModel::IsInSession(double now) const {
  return DateTimeUtils::IsDuration(now, FromTime, ToTime);
}

EvoItemTypeInfoListModel::EvoItemTypeInfoListModel(const JsonNode& node) {
  for (const JsonNode& item : node["evoitem_type"].Items()) {
    all_.push_back({AppModel::ParseEnum(item, "type", EvolutionItemType::OTHER),
                    AppModel::ParseJSONValue(item, "type", ""), AppModel::ParseJSONValue(item, "label", ""),
                    static_cast<int>(all_.size())});
  }
  current_ = all_;
}

// Searches the full list, so narrowing the visible types does not shift the order. An unknown type
// shares place 0 with the first one.
int EvoItemTypeInfoListModel::GetTypeOrder(std::string_view typeStr) const {
  int order = 0;  // of infos with the same text the last one counts
  for (const EvoItemTypeInfo& info : all_) {
    if (info.TypeStr == typeStr) order = info.Order;
  }
  return order;
}

void EvoItemTypeInfoListModel::UpdateInSession(const std::set<std::string, std::less<>>& typeStrs) {
  current_ = all_;
  std::erase_if(current_, [&](const EvoItemTypeInfo& info) { return !typeStrs.contains(info.TypeStr); });
}

EvoItemListModel::EvoItemListModel(const JsonNode& node, double now) : types_(node) {
  for (const JsonNode& item : node["evoitem"].Items())
    all_.push_back(std::make_shared<EvoItemModel>(item, static_cast<int>(all_.size()), now));
  current_ = all_;
}

void EvoItemListModel::ResetFilterAndSort() {
  current_ = all_;
}

// The filter gets the view as earlier filters left it, not the full list.
void EvoItemListModel::SetFilter(const std::function<List(const List&)>& filter) {
  current_ = filter(current_);
}

void EvoItemListModel::FilterItemsInSession(double now) {
  std::erase_if(current_, [now](const auto& item) { return !item->IsInSession(now); });
}

void EvoItemListModel::FilterBuyableItems(double now) {
  std::erase_if(current_, [now](const auto& item) { return !item->Buyable(now, true); });
  // Updates the shared items themselves, so the full list sees the new sale data too.
  for (const auto& item : current_) item->UpdateSaleInfo(now);
}

// Keys sort ascending, so rarity and start time are negated to put high and new ones first:
// rarities 5 and 3 become -5 and -3. The place in the answer comes last and settles ties, whatever
// order the view had before.
void EvoItemListModel::SetSort(EvolutionItemSort sort) {
  const auto key = [&](const std::shared_ptr<EvoItemModel>& item) {
    const double type = types_.GetTypeOrder(item->TypeStr), rarity = -item->Rarity, order = item->Order;
    switch (sort) {
      case EvolutionItemSort::TYPE:
        return std::tuple(0.0, type, rarity, order);
      case EvolutionItemSort::NEW:
        return std::tuple(-item->FromTime, rarity, type, order);
      default:
        return std::tuple(0.0, rarity, type, order);
    }
  };
  std::ranges::stable_sort(current_, {}, key);
}

// Goes through the full list, so filters on the items do not hide types.
void EvoItemListModel::UpdateTypeInfoListInSession(double now) {
  std::set<std::string, std::less<>> types;
  for (const auto& item : all_) {
    if (item->IsInSession(now)) types.insert(item->TypeStr);
  }
  types_.UpdateInSession(types);
}

// Searches from the back, so of items with the same id the last one is updated. The view shares
// the object and shows the new count at once; a count of 0 does not remove the item.
void EvoItemListModel::MergeSaleResult(std::string_view id, int count) {
  const auto known = std::find_if(all_.rbegin(), all_.rend(), [&](const auto& item) { return item->Id == id; });
  if (known != all_.rend()) (*known)->Count = count;
}

}  // namespace game
