// The ready-made alerts of errors, of the start and of general use. Those of the features lie beside them.
#pragma once

#include <functional>
#include <string>

#include "game/services/server/api_error.h"
#include "game/ui/alerts/alert.h"

namespace game {

struct ImmutableMessageModel;

namespace AlertsFactory {

using Callback = CanvasAlert::Callback;

// How a link of the program's own is followed; false when it leads nowhere. The frame of the screens knows that.
void SetLinkFollower(std::function<bool(const std::string& link)> follow);

// --- what the server says
// An error of the system quits, and one with a link follows it; neither calls back.
Alert& CreateAPIError(const APIError& apiError, Callback callback, const std::string& closeLabel = AlertLabel::CLOSE);
Alert& CreateMaintenance(const APIError& apiError, Callback callback);
Alert& CreateAccountBan(const APIError& apiError, Callback callback);
Alert& CreateSessionInvalid(const APIError& apiError, Callback callback);
Alert& CreateSessionExistOther(const APIError& apiError, Callback callback);
Alert& CreateBeginAnew(const APIError& apiError, Callback callback);
Alert& CreateMismatchPlayerId(const APIError& apiError);                        // quits
Alert& CreateAppUpdateForce(const std::string& newVersion, Callback callback);  // 1: update; 2: how to
Alert& CreateMessage(const ImmutableMessageModel& message, Callback callback);  // opens a link to the outside itself

// --- the start
Alert& CreateDownloadError(int progress, Callback callback);
Alert& CreateAssetBundleError(int errorCount, int progress, Callback callback);
Alert& CreateAssetModified(Callback callback);
Alert& CreateShortStorage(Callback callback);
Alert& CreatePushTokenFailure(const std::string& reason, Callback callback);
Alert& CreateFailPushServiceInitialize(Callback callback);
Alert& CreateConfirmAppQuit(const std::string& title, Callback callback);

// --- support and the change of devices
Alert& CreateSupport(Callback callback);  // 0 to 5, in the order of its buttons
Alert& CreateConfirmMailAppForRequest(Callback callback);
Alert& CreateClearCache(bool isConfirmation, Callback callback);
Alert& CreateClearCacheUnused(Callback callback);
Alert& CreateChangeDeviceFlowError(Callback callback = nullptr);
Alert& CreateLeavePlayer(Callback callback);
Alert& CreateChangeDeviceRestInfo(int restCount, Callback callback);
Alert& CreateConfirmDeviceLink(ChangeDeviceType type, Callback callback);

// --- before a battle
Alert& CreateShortStamina(int requireStamina, Callback callback);
Alert& CreateExistUncompleteBattle(Callback callback);
Alert& CreatePvPPenaltyNow(double battleEndTime, Callback callback);
Alert& CreatePvPPenaltyComplete(bool isVoid, Callback callback);

// --- of any screen
Alert& CreateNotFoundWebPage(const std::string& title, Callback callback = nullptr);
Alert& CreateClipboardCopy(Callback callback = nullptr);
Alert& CreateConfirmMailApp(Callback callback = nullptr);
Alert& CreateProblemReportSuccess(Callback callback = nullptr);
Alert& CreateDeletedUser(Callback callback = nullptr);
Alert& CreateHistoryEmpty(Callback callback = nullptr);
Alert& CreateDeviceLinkCompleted(ChangeDeviceType type, Callback callback = nullptr);
Alert& CreateCantDeviceLinkForAlready(ChangeDeviceType type, Callback callback = nullptr);
Alert& CreateConfirmDeviceUnlink(ChangeDeviceType type, Callback callback = nullptr);
Alert& CreateDeviceUnlinkCompleted(ChangeDeviceType type, Callback callback = nullptr);
Alert& CreateAreaLimit(Callback callback = nullptr);
Alert& CreateTembrilError(const TembrilError& sdkError, Callback callback);
Alert& CreateWithBackToTitle(const std::string& message, std::function<void()> action);
Alert& CreateImageLinkAlert(const Alert::Title& title, std::string_view message, const AlertImage& image,
                            const AlertLink& link, const std::string& closeButtonText, Callback callback);
Alert& CreateResultMessage(const ResultMessageModel& message, const std::string& closeLabel, Callback callback);
Alert& CreatePoint(const std::string& title, const std::string& message, int currentPoint, int maxPoint,
                   Callback callback);
Alert& CreatePoint(const std::string& title, const std::string& message, const std::string& subMessage,
                   Callback callback);

}  // namespace AlertsFactory
}  // namespace game
