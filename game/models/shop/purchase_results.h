// What purchases, paid items and draws change of the player's belongings.
#pragma once

#include <optional>
#include <string>

#include "game/definitions/rewards/rewards.h"

namespace game {

enum class VCItemId;

struct ImmutableVCResultModel {
  VCItemId ItemId;
  ImmutableBeforeAfterModel<int> VC;
  std::optional<ImmutableBeforeAfterModel<int>> Stamina, MaxBoxSlot;

  ImmutableVCResultModel(VCItemId itemId, const JsonNode& node)
      : ItemId(itemId),
        VC(ImmutableBeforeAfterModel<int>::Read(node, "vc")),
        Stamina(ImmutableBeforeAfterModel<int>::ReadIfSent(node, "stamina")),
        MaxBoxSlot(ImmutableBeforeAfterModel<int>::ReadIfSent(node, "max_box_slot")) {}
};

struct ImmutablePurchaseSyncModel {
  int VC = 0;
  std::optional<std::string> TutorialStatus;
  std::optional<ImmutableBeforeAfterModel<int>> MaxBoxSlot;
  std::optional<ImmutableDistRewardsModel> DistRewards;
};

struct ImmutableGachaResultModel {
  ImmutableDistRewardsModel DistRewards;
  std::string TutorialStatus;  // empty: unchanged
};

}  // namespace game
