/*
 * Reads the items sold for star pieces and the player's balance from JSON, and finds an item by
 * its id.
 */
#include "game/models/shop/vc_items.h"

#include <algorithm>

#include "game/definitions/app/app_model.h"
#include "game/models/shared/kept_answer.h"

namespace game {

// ItemId and Id come from the same key: one as an enum for lookups, the other as the text that was
// sent.
ImmutableVCItemModel::ImmutableVCItemModel(const JsonNode& node)
    : ItemId(AppModel::ParseEnum(node, "item_id", VCItemId::UNKNOWN)),
      Id(node["item_id"].Value()),
      Name(node["item_name"].Value()),
      Description(node["desc"].Value()),
      Price(AppModel::ParseJSONValue(node, "price", 0)),
      BuyCount(AppModel::ParseJSONValue(node, "buy_count", 0)),
      Count(AppModel::ParseJSONValue(node, "count", 0)),
      Available(AppModel::ParseJSONValue(node, "available", false)) {}

ImmutableVCItemListModel::ImmutableVCItemListModel(const JsonNode& node) {
  for (const JsonNode& item : SoundPart(node["item"]).Items()) Items.emplace_back(item);
}

// Gives the first match, as a pointer into Items; it no longer holds once that vector is changed
// or destroyed.
const ImmutableVCItemModel* ImmutableVCItemListModel::GetItemById(VCItemId id) const {
  const auto found = std::ranges::find(Items, id, &ImmutableVCItemModel::ItemId);
  return found == Items.end() ? nullptr : &*found;
}

VCBalance::VCBalance(const JsonNode& node)
    : Paid(AppModel::ParseJSONValue(node, "vc_count_paid", 0)),
      Free(AppModel::ParseJSONValue(node, "vc_count_free", 0)) {}

}  // namespace game
