// The ready-made alerts of gachas, missions and the gift box.
#pragma once

#include "game/definitions/rewards/rewards.h"
#include "game/ui/alerts/alert.h"

namespace game {

namespace AlertsFactory {

Alert& CreateShortGold(long long shortGold, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateShortEventCoinGacha(const std::string& eventCoinName, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateConfirmGoldGacha(int requireGold, const CanvasAlert::Callback& callback = nullptr);
// Takes no callback. Only the time of day of resetTime is shown, in Japanese time and without the
// date.
Alert& CreateGachaLimitError(double resetTime);
// rest is the number of redraws still open, and it is only shown. A positive answer accepts the
// current result.
Alert& CreateAcceptGachaConfirm(int rest, const CanvasAlert::Callback& callback = nullptr);
// A positive answer goes back to the gacha top without the drawn cards.
Alert& CreateCpChoiceGachaConfirms(int rest, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateGachaTermEndAlert(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateComfirmChangeMission(const CanvasAlert::Callback& callback = nullptr);
// rewardType only chooses the wording; the reward is not granted here.
Alert& CreateReceiveMissionReward(const std::string& name, RewardType rewardType,
                                  const CanvasAlert::Callback& callback = nullptr);
Alert& CreateMissionOutOfSchedule(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateSendCardBankConfirm(const CanvasAlert::Callback& callback = nullptr);

// The callback gets 0 to 5 for the choices, in the order in which they are shown.
Alert& CreateSelectSaleReceiveCategory(int maxCount, const CanvasAlert::Callback& callback = nullptr);

// deckImageName is looked up in AssetNameTable and is not shown as text.
Alert& CreateDeckImageAlert(const std::string& deckImageName, const CanvasAlert::Callback& callback = nullptr);
// A type without a picture shows the rates alone.
Alert& CreateGachaBagUpAlert(int upType, float upBefore, float upAfter, bool isBagUpMax,
                             const CanvasAlert::Callback& callback = nullptr);

}  // namespace AlertsFactory

}  // namespace game
