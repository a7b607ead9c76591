// The ready-made alerts of the application, web pages and linked accounts.
#pragma once

#include "game/services/server/api_status.h"
#include "game/ui/alerts/alert.h"

namespace game {

namespace AlertsFactory {

// The caller gives the title; the text is fixed.
Alert& CreateNotFoundWebPage(const std::string& title, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateClipboardCopy(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateConfirmMailApp(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateProblemReportSuccess(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateDeletedUser(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateHistoryEmpty(const CanvasAlert::Callback& callback = nullptr);
// type only picks the provider's name for the title and text. The alert reports a finished link
// and does not make one.
Alert& CreateDeviceLinkCompleted(ChangeDeviceType type, const CanvasAlert::Callback& callback = nullptr);
// Asks whether to take the link away from another game account, so the callback has to look at the
// answer.
Alert& CreateCantDeviceLinkForAlready(ChangeDeviceType type, const CanvasAlert::Callback& callback = nullptr);
// Comes before the unlinking, and CreateDeviceUnlinkCompleted after it.
Alert& CreateConfirmDeviceUnlink(ChangeDeviceType type, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateDeviceUnlinkCompleted(ChangeDeviceType type, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateAreaLimit(const CanvasAlert::Callback& callback = nullptr);

}  // namespace AlertsFactory

}  // namespace game
