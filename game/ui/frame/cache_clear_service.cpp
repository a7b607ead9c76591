/*
 * Clears the device in two degrees that share DeleteUserFilesAndMasters. ClearAll adds the bundles
 * and the dispensable preferences, while ForgetPlayer adds the credentials, all preferences and
 * the user in memory. The steps run through TakeAll, in the order in which they are listed.
 */
#include "game/ui/frame/cache_clear_service.h"

#include <functional>
#include <initializer_list>

#include "engine/run/container.h"
#include "engine/run/workers.h"
#include "game/base/crash_report.h"
#include "game/definitions/battles/game_mode.h"
#include "game/services/app/app_cache.h"
#include "game/services/app/application.h"
#include "game/services/app/application_persistent_data_path.h"
#include "game/services/app/protected_storage.h"
#include "game/services/app/user_prefs.h"
#include "game/services/assets/asset_bundle_cache.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/kw_resources.h"
#include "game/services/data/card_caches.h"
#include "game/services/data/master_loader.h"
#include "game/services/data/user_manager.h"
#include "game/services/recovery/snapshot_files.h"
#include "game/services/server/session_cache.h"

namespace game::CacheClearService {
namespace {

using Step = std::function<void()>;

// Each step has its own try: if DeleteBundles throws, the preferences are still deleted and saved.
// Only what derives from std::exception is caught.
void TakeAll(std::initializer_list<Step> steps) {
  for (const Step& step : steps) {
    try {
      step();
    } catch (const std::exception& error) {
      CrashReportHelper::LogException(error);
    }
  }
}

void DeleteSnapshots() {
  SnapshotFiles files(ApplicationPersistentDataPath::Path(), UserPrefs::UserId(), GameWorkers());
  files.Delete(GameMode::QUEST);
  files.Delete(GameMode::PVP);
}

// What both clearings remove.
void DeleteUserFilesAndMasters() {
  // The lambdas put off UserId() and Resolve() until their step runs, so an exception from these
  // is caught by TakeAll as well.
  TakeAll({APICardCache::DeleteCacheFile, [] { UserCache::DeleteCacheFile(UserPrefs::UserId()); },
           [] { UserDataInitializeCache::ClearAll(UserPrefs::UserId()); }, SessionCache::Clear, DeleteSnapshots,
           [] { Application::Services().Resolve<CardMasterLoader>()->Delete(); },
           [] { Application::Services().Resolve<ProfileCardMasterLoader>()->Delete(); }});
}

void DeleteBundles() {
  // Turns the error code into an exception, the only form of failure that TakeAll notices.
  if (AssetBundleCacheManager::CleanCache() != CacheErrorType())
    throw std::runtime_error("The cache of bundles could not be cleared");
}

void DeleteCredentials() {
  ProtectedStorage& storage = DeviceProtectedStorage();
  storage.SetString(ImmutableSessionModel::UUID_KEY, "");
  storage.SetString(ImmutableSessionModel::SALT_KEY, "");
  storage.Save();
}

}  // namespace

void ClearAll() {
  DeleteUserFilesAndMasters();
  // Save stands last so that it follows both deletions.
  TakeAll({DeleteBundles, UserPrefs::DeleteUnimpotantPrefs, UserPrefs::DeleteUnUsedPrefs, UserPrefs::Save});
}

// ClearAll runs in one go between two yields. The sounds are torn down before it, and unused
// assets are unloaded only after it and a further pause.
Steps ClearAllAsync() {
  constexpr float pause = 0.1f;
  co_yield WaitForSeconds(pause);
  co_yield AudioManager::TearDown();
  ClearAll();
  co_yield WaitForSeconds(pause);
  co_yield KWResources::UnloadUnusedAssets();
}

void ForgetPlayer() {
  DeleteUserFilesAndMasters();  // while the preferences still know whose they are
  // DeleteAll must not move ahead of the shared deletions, which look up the user's files by the
  // id in the preferences.
  TakeAll({DeleteCredentials, UserPrefs::DeleteChangeDeviceActivateToken, UserPrefs::DeleteAll, UserManager::Clear});
}

}  // namespace game::CacheClearService
