// Alerts that show the thing of which they speak. Each dims the screen at once and is there when its task ends; when
// its pictures cannot be loaded the task raises that, and the screen is as before.
#pragma once

#include "engine/draw/scene_template.h"
#include "engine/run/task.h"
#include "game/definitions/rewards/rewards.h"
#include "game/models/shared/gift.h"
#include "game/ui/alerts/alert.h"

namespace game {

struct AssetName;

// Dims the screen and takes its touches until the alert is there. It goes on every way out, also with a dropped task.
class AlertShade {
 public:
  AlertShade();
  ~AlertShade();
  AlertShade(const AlertShade&) = delete;
};

// For those who make such alerts.
namespace AlertPictures {
Task<std::shared_ptr<SceneTemplate>> LoadBehindShade(AssetName name);
SceneObject& CopyInto(SceneObject& place, const SceneTemplate& original);
}  // namespace AlertPictures

namespace RewardAlert {

struct Look {
  std::string message = " ";
  float titleSize = 53;
  bool withAmount = false;
  std::string_view se = "sfx_sys005";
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

// An entry of the gift box; POSITIVE receives one that is not opened yet.
namespace GiftAlert {
Task<Handle<Alert>> CreateAsync(ImmutableGiftModel gift, CanvasAlert::Callback callback);
}

// What the player has chosen to draw more often: one card, or a group that it stands for.
struct GachaPickUp {
  MetaCard PSChara;
  std::string PSGroupingName{};
  int GroupCount = 0;  // 0: no group
};

namespace AlertsFactory {

Task<Handle<Alert>> CreateGachaPickUpConfirmAlert(std::optional<GachaPickUp> pickUp, std::string title,
                                                  std::string message, CanvasAlert::Callback callback);
// Without a ticket's name it is paid in star pieces.
Task<Handle<Alert>> CreateConfirmPremiumGacha(int requiredPrice, const std::string& gachaTicketName,
                                              std::optional<GachaPickUp> pickUp, CanvasAlert::Callback callback);
Task<Handle<Alert>> CreateConfirmEventCoinGacha(const std::string& eventCoinName, int requireEventCoin,
                                                std::optional<GachaPickUp> pickUp, CanvasAlert::Callback callback);

}  // namespace AlertsFactory
}  // namespace game
