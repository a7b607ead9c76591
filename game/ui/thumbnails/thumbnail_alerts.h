// Alerts that show the thing of which they speak. Each dims the screen at once and is there when its task ends; when
// its pictures cannot be loaded the task raises that, and the screen is as before.
#pragma once

#include "engine/run/task.h"
#include "game/definitions/rewards/rewards.h"
#include "game/ui/alerts/alert.h"

namespace game {

namespace RewardAlert {

struct Look {
  std::string message = " ";
  float titleSize = 0;  // 0: that of all alerts
  bool withAmount = false;
  std::string se = "sfx_sys005";
};

Task<Handle<Alert>> CreateAsync(std::string title, std::vector<ImmutableRewardModel> rewards, Look look,
                                CanvasAlert::Callback callback);

}  // namespace RewardAlert

struct StampModel;

namespace StampGetAlert {
Task<Handle<Alert>> CreateAsync(std::string stampName, StampModel stamp, CanvasAlert::Callback callback);
}

// Whether to ask that player to be a friend. Without its picture it is shown all the same.
namespace FriendApply {
Task<Handle<Alert>> CreateAsync(std::string username, int wonCount, std::string leaderAssetId, Tribe tribe);
}

namespace CardConfirmAlert {

Task<Handle<Alert>> CreateAsync(std::string title, std::string message, MetaCard card, bool statusHidden,
                                std::vector<AlertButton> buttons, CanvasAlert::Callback callback);
// The negative choice is told as CLOSE, like the back key.
Task<Handle<Alert>> CreateAsync(std::string title, std::string message, MetaCard card, std::string positiveLabel,
                                std::string negativeLabel, CanvasAlert::Callback callback);

}  // namespace CardConfirmAlert
}  // namespace game
