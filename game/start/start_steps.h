// The steps of the start that have a conversation of their own with the player or the servers.
#pragma once

#include <functional>

#include "engine/run/object.h"
#include "engine/run/task.h"
#include "game/services/server/api_error.h"

namespace game {

class TitleView;

struct StaticDataInitializeException : std::runtime_error {
  explicit StaticDataInitializeException(game::APIError error)
      : std::runtime_error("Failed to fetch static data"), APIError(std::move(error)) {}
  game::APIError APIError;
};

namespace StaticDataInitializer {
Task<> Initialize();  // where the settings name other hosts, it moves there and asks again
}

namespace PushNotificationInitializeController {
Task<> Initialize();  // a failure is told, and keeps nobody from playing
}

namespace AudioSetupController {
Task<> Setup();  // tries until it has succeeded; leaves the lock on, and the title's music playing
void ApplyVolumes();
}  // namespace AudioSetupController

namespace DownloadBundleViewController {
// All that later screens need, under a bar and tips; or, for the opening, only what the first battle needs. Fails with
// an AssetBundleUnauthlizedAccessException when the device refuses its folder.
Task<> Download(Handle<TitleView> view, bool isOpening);
}  // namespace DownloadBundleViewController

// Each asks first.
namespace CacheClearController {
Task<bool> StartClearAll();  // whether it was done; the sounds have ended then
Task<> StartClearUnusedAssets();
}  // namespace CacheClearController

// For a player whose start hangs: the caches go before anything has read them.
namespace NextLaunchClearCacheController {
void Confirm();  // asks, and quits
void CheckOnLaunch();
}  // namespace NextLaunchClearCacheController

// Maintenance, a ban, a forced update and the like end in an alert, and most of them in the end of the program.
namespace AppEventHandler {
void Initialize();
}

}  // namespace game
