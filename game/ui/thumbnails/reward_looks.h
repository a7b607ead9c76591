// What both families of thumbnails know about the kinds of rewards.
#pragma once

#include <optional>

#include "engine/run/vector.h"
#include "game/definitions/rewards/rewards.h"
#include "game/services/assets/asset_name.h"

namespace game {

// A value that is no type raises std::out_of_range.
namespace ThumbnailRect {
float Scale(RewardType rewardType);
Vector2 Offset(RewardType rewardType);
}  // namespace ThumbnailRect

namespace ThumbnailAmountCross {
bool UseCross(RewardType rewardType);  // "x3" for things, a bare number for money
}

AssetName ThumbnailIcon(std::string assetName);  // of the bundle that the common rewards share
std::optional<AssetName> RewardPicture(const ImmutableRewardModel& reward);

}  // namespace game
