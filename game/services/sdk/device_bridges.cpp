/*
 * Joins the game's small device requests to the platform's Device, adding the conditions under
 * which each may run. Storage, permissions and vibration first consult a preference, the system's
 * API level or the player's settings. The share functions build a provider's address from the
 * configured host and the escaped text, and let the device open it.
 */
#include "game/services/sdk/device_bridges.h"

#include "engine/base/preferences.h"
#include "engine/base/text.h"
#include "engine/device/platform.h"
#include "game/base/text/url_utils.h"
#include "game/base/waiting/timers.h"
#include "game/services/app/device_setting.h"
#include "game/services/sdk/tembril.h"

namespace game {
namespace {

Device& TheDevice() {
  return *GamePlatform().device;
}

// Only what may not stand in an address.
std::string EscapeUri(std::string_view url) {
  constexpr std::string_view reserved = ":/?#[]@!$&'()*+,;=";
  std::string escaped;
  for (size_t i = 0; i < url.size(); ++i) {
    // Goes byte by byte, so a character of several UTF-8 bytes is escaped as several pieces.
    const std::string_view byte = url.substr(i, 1);
    escaped += Contains(reserved, byte) ? std::string(byte) : UrlUtils::Escape(byte);
  }
  return escaped;
}

}  // namespace

void ClipboardPlugin::Copy(const std::string& value) {
  TheDevice().CopyToClipboard(value);
}

void NativeService::OpenSettings() {
  TheDevice().OpenSettings();
}

int StorageChecker::NeedSize() {
  // Any text under the key counts as downloaded; 100 MB are then enough instead of 400.
  const bool hasAllBundles = !GamePlatform().preferences->GetString(DOWNLOAD_STATUS_CACHED_KEY).empty();
  return hasAllBundles ? NEEDED_STORAGE_SIZE_MB_GAME : NEEDED_STORAGE_SIZE_MB_ALL;
}

void StorageChecker::CheckRemainingStorage() {
  if (!TheDevice().HasFreeStorage(NeedSize())) throw StorageCheckerException();
}

Task<std::vector<bool>> AndroidPermissionHelper::Check(std::vector<std::string> permissions) {
  // Below 23 there is no request: two permissions give two times true, and an empty list gives an
  // empty answer.
  if (TheDevice().ApiLevel() < TARGET_SDK_VERSION) co_return std::vector<bool>(permissions.size(), true);
  co_return co_await TheDevice().RequestPermissions(std::move(permissions));
}

bool VibrateService::IsAvailable() {
  return TheDevice().GetKind() != Device::Kind::Computer;
}

void VibrateService::Start(int count) {
  if (!DeviceSetting::VibrationEnabled()) return;
  // A count of 3 sets timers at 0, 500 and 1000 ms, and a count of 0 sets none. Vibrate looks at
  // the setting again, so switching it off in between silences the rest.
  for (int i = 0; i < count; ++i) Timer::SetTimeout(static_cast<float>(i) * 500, Vibrate);
}

void VibrateService::Vibrate() {
  if (DeviceSetting::VibrationEnabled()) TheDevice().Vibrate();
}

void VibrateService::TurnVibrate() {
  // Depends on a setting of its own, not on the one that Vibrate and Start ask.
  if (DeviceSetting::TurnVibrationEnabled()) TheDevice().Vibrate();
}

std::string ShareService::Message(std::string_view message, std::string_view url) {
  return UrlUtils::Escape(Format("{0}  {1}", {message, url}));
}

void ShareService::ShareFacebook(std::string_view message, std::string_view url) {
  // The address goes out twice: within the quoted text, and alone as "u", where EscapeUri leaves
  // its reserved characters as they are.
  TheDevice().OpenUrl(TembrilInitializer::Settings().FacebookHost + "/sharer.php?quote=" + Message(message, url) +
                      "&u=" + EscapeUri(url));
}

void ShareService::ShareTwitter(std::string_view message, std::string_view url) {
  TheDevice().OpenUrl(TembrilInitializer::Settings().TwitterHost + "/intent/tweet?text=" + Message(message, url));
}

void ShareService::ShareLINE(std::string_view message, std::string_view url) {
  TheDevice().OpenUrl(TembrilInitializer::Settings().LineHost + "/R/msg/text/?" + Message(message, url));
}

}  // namespace game
