// How the screens of the modes open the layer on which online battles begin, and when a player can be invited.
// ActivatePvPLive, which needs no screen, is in game/services/online/pvp_live.h.
#pragma once

#include <functional>
#include <memory>

#include "engine/run/signal.h"
#include "game/definitions/decks/room_kinds.h"

namespace game {

struct AbstractPvPReadyInfoModel;

NAMED_ENUM(PvPReadyDisableReason, OK, DISABLED_DEVICE_SETTING, INVALID_LIVE_SERVER, PVP_MAINTENANCE, LOCKED_MAIN_SCENE,
           FIRST_PLAY, INVALID_APP_MODE, BATTLE_RESTRICTION, IN_WEBVIEW, TEMP);

namespace PvPReadyHelper {

using ReadyInfo = std::shared_ptr<AbstractPvPReadyInfoModel>;

// --- Opening the layer on a mode's first screen. Nothing happens without a main scene.

void StartPracticeBattle(PvPReadyType type, ReadyInfo info);  // FD, FL, FN or QU
void StartColosseum(ReadyInfo info);
void StartClassMatch(ReadyInfo info);
void StartGloryMode(ReadyInfo info);
void StartCup(ReadyInfo info);
void StartCustomBattle(ReadyInfo info);
void StartSkarvelRound(ReadyInfo info);
void StartRoyalBattle(ReadyInfo info);

// Whenever the layer comes or goes.
[[nodiscard]] Subscription OnPvPReadyEvent(std::function<void(bool isAppear)> handler);
void RaisePvPReadyEvent(bool isAppear);

// --- Whether he may be invited (live) or invite (play) just now

PvPReadyDisableReason ValidateLive();
PvPReadyDisableReason ValidatePlay();
bool ConnectableLive();
bool ConnectablePlay();
bool ValidConfirmInvitationState();  // nothing else asks for his attention
bool DisabledPvPSetting();           // he wants invitations on the tab of the battles alone, and is elsewhere

// For a screen that must not be interrupted: no connection is opened while the function answers false.
[[nodiscard]] Subscription RegisterConnectableFunc(std::function<bool()> isConnectable);

}  // namespace PvPReadyHelper
}  // namespace game
