// What purchases and paid items change of the player's belongings.
#pragma once

#include <optional>
#include <string>

#include "game/definitions/app/json_lists.h"
#include "game/definitions/rewards/result_messages.h"
#include "game/models/shop/paid_products.h"

namespace game {

// Stamina is filled only if the answer sent it, so test it before use.
struct ImmutableVCResultModel {
  VCItemId ItemId;
  std::optional<ImmutableBeforeAfterModel<int>> Stamina;

  ImmutableVCResultModel(VCItemId itemId, const JsonNode& node)
      : ItemId(itemId), Stamina(ImmutableBeforeAfterModel<int>::ReadIfSent(node, "stamina")) {}
};

// What the server credits for a product that was charged.
struct ImmutablePurchaseSyncModel {
  // VC is the sum of the two before it and must stay declared after them, because members are
  // initialised in this order. With 300 paid and 20 free it is 320.
  int VCCountPaid, VCCountFree, VC;
  std::optional<std::string> TutorialStatus;
  ImmutableDistRewardsModel DistRewards;
  // Read from the same answer as the rest, and of the type that SyncPurchase takes to refresh a
  // product list.
  ImmutablePurchaseSaleListModel NewSaleList;
  ResultMessageListModel ResultMessageList;

  ImmutablePurchaseSyncModel(const JsonNode& node, const RewardReader& reader)
      : VCCountPaid(AppModel::ParseJSONValue(node, "vc_count_paid", 0)),
        VCCountFree(AppModel::ParseJSONValue(node, "vc_count_free", 0)),
        VC(VCCountPaid + VCCountFree),
        TutorialStatus(TextIfSent(node["tutorial_status"])),
        DistRewards(node, reader),
        NewSaleList(node),
        ResultMessageList(node, reader) {}
};

}  // namespace game
