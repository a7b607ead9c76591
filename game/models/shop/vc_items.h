// What star pieces buy at once: stamina, another try of a lost battle, room for cards.
#pragma once

#include <string>
#include <vector>

#include "engine/base/json.h"
#include "game/base/names.h"
#include "game/definitions/rewards/purchase_kinds.h"

namespace game {

struct ImmutableVCItemModel {
  static constexpr int ADD_MAX_BOX_SLOT = 5;  // by one purchase

  VCItemId ItemId;
  std::string Id, Name, Description;
  int Price;  // in star pieces
  int BuyCount, Count;
  bool Available;  // false: as often as it can be used, it has been

  explicit ImmutableVCItemModel(const JsonNode& node);
};

struct ImmutableVCItemListModel {
  std::vector<ImmutableVCItemModel> Items;

  ImmutableVCItemListModel() = default;
  explicit ImmutableVCItemListModel(const JsonNode& node);

  const ImmutableVCItemModel* GetItemById(VCItemId id) const;  // null when it is not sold
  const ImmutableVCItemModel* RecoveryStaminaItem() const { return GetItemById(VCItemId::RECOVERY); }
  const ImmutableVCItemModel* ContinueGameItem() const { return GetItemById(VCItemId::CONTINUEGAME); }
  const ImmutableVCItemModel* AddMaxBoxSlotItem() const { return GetItemById(VCItemId::ADDCARDBOXSLOT); }
};

// The star pieces that the player has paid for, and the others.
struct VCBalance {
  int Paid, Free;

  explicit VCBalance(const JsonNode& node);
};

}  // namespace game
