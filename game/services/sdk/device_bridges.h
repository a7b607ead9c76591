// Small services of the device. The mailer is in game/base/mail.h.
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/run/task.h"
#include "game/base/names.h"

namespace game {

namespace ClipboardPlugin {

void Copy(const std::string& value);

}  // namespace ClipboardPlugin

namespace NativeService {

void OpenSettings();  // the system's page about this program

}  // namespace NativeService

namespace StorageChecker {

inline constexpr int NEEDED_STORAGE_SIZE_MB_ALL = 400, NEEDED_STORAGE_SIZE_MB_GAME = 100;
inline constexpr std::string_view DOWNLOAD_STATUS_CACHED_KEY = "StorageChecker_downloaded_all_bundles";

struct StorageCheckerException : std::runtime_error {
  StorageCheckerException() : std::runtime_error("The device has too little free storage") {}
};

int NeedSize();                // megabytes
void CheckRemainingStorage();  // throws when there is less

}  // namespace StorageChecker

namespace AndroidPermissionHelper {

inline constexpr const char* ACCESS_FINE_LOCATION = "android.permission.ACCESS_FINE_LOCATION";
inline constexpr const char* ACCESS_COARSE_LOCATION = "android.permission.ACCESS_COARSE_LOCATION";
inline constexpr int TARGET_SDK_VERSION = 23;  // older systems grant everything without asking

Task<std::vector<bool>> Check(std::vector<std::string> permissions);  // whether each is granted

}  // namespace AndroidPermissionHelper

// As far as the player's settings allow it.
namespace VibrateService {

void Start(int count);  // half a second apart
bool IsAvailable();     // on phones
void Vibrate();
void TurnVibrate();

}  // namespace VibrateService

// Opens a provider's page in the browser, with a prepared text.
namespace ShareService {

void ShareFacebook(std::string_view message, std::string_view url);
void ShareTwitter(std::string_view message, std::string_view url);
void ShareLINE(std::string_view message, std::string_view url);
std::string Message(std::string_view message, std::string_view url);  // escaped

}  // namespace ShareService
}  // namespace game
