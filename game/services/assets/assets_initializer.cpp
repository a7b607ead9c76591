/*
 * Prepares the asset system in two stages. The first registers asset types and the managers'
 * scene, selects a texture variant, opens the shipped bundles and loads their artwork before the
 * materials are set up. The second takes manifest paths from StaticData, opens the cache, then
 * fetches manifests and expiration settings, and raises a distinct exception for each kind of
 * failure that must stop it. Refused file access has its own exception type, and a counting
 * handler answers it with a different remedy on successive calls.
 */
#include "game/services/assets/assets_initializer.h"

#include "engine/base/regex.h"
#include "engine/canvas/canvas_templates.h"
#include "engine/device/platform.h"
#include "engine/draw/picture_assets.h"
#include "engine/media/audio_source.h"
#include "game/base/crash_report.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/application_persistent_data_path.h"
#include "game/services/assets/asset_bundle_cache.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/audio_banks.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/image_store.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/assets/material_manager.h"
#include "game/services/assets/render_skill_name_manager.h"
#include "game/services/assets/skill_assets.h"
#include "game/services/data/static_data.h"

namespace game {
namespace {

constexpr std::string_view MANAGERS = "AssetManagers";

// The compression of textures that this device can read.
std::string TextureVariant() {
  static const Regex readsAtc("(Adreno|Imageon)");
  const Device& device = *GamePlatform().device;
  // Both conditions must hold: an Android device with another graphics chip gets "dxt5", and so
  // does every other kind of device.
  const bool isAtc = device.GetKind() == Device::Kind::Android && readsAtc.IsMatch(device.GraphicsDevice());
  return isAtc ? "atc8" : "dxt5";
}

}  // namespace

void AssetsInitializer::RegisterAssetManagersScene() {
  GameScenes().Register(std::string(MANAGERS), [] {
    SceneObject& object = SceneObject::Create(std::string(MANAGERS));
    object.AddComponent<AssetOperationManager>();
    object.AddComponent<AssetBundleCacheManager>();
    object.AddComponent<AudioManager>();
    object.AddComponent<ImageStore>();
    object.AddComponent<RenderSkillNameManager>();
  });
}

void AssetsInitializer::RegisterAssetTypes() {
  RegisterPictureAssets();
  RegisterAudioAssets();
  RegisterAudioBankAssets();
  RegisterSkillAssets();
  RegisterSkillNameTemplate();
  CanvasTemplates::RegisterTemplateAssets();
}

Task<> AssetsInitializer::Initialize(std::string shippedFolder) {
  // Registration comes first because Load finds the scene by the name registered here, and the
  // bundles opened later hold assets of these types.
  RegisterAssetTypes();
  RegisterAssetManagersScene();
  co_await GameScenes().Load(MANAGERS, LoadMode::ADDITIVE);
  GameScenes().Unload(MANAGERS);

  AssetBundleManager::SetActiveVariants(std::vector<std::string>(1, TextureVariant()));
  AssetBundleManager::InitializeForEmbedAssets(shippedFolder);
  const std::vector<LinkageSWF::Entry> shipped = {LinkageSWF::EMBED_ASSETS, LinkageSWF::EMBED_DOWNLOAD_HINT,
                                                  LinkageSWF::EMBED_NUMBERS};
  const auto artwork = LinkageSWF::LoadSwfs(shipped);
  co_await artwork;
  // Missing artwork is reported but does not stop the start: the materials are still initialized.
  if (artwork->HasError()) CrashReportHelper::LogException(std::runtime_error(artwork->error()));

  MaterialManager::Initialize();
}

Task<> AssetBundleSetup::Setup() {
  using ApplicationLock::SetProgressOnLockStage;
  const AssetSetting& settings = StaticData::Instance().Asset;
  // Checked before the old manifest information is cleared, so settings without paths leave that
  // information as it was.
  if (settings.AssetBundlePaths().empty()) {
    throw AssetBundleSetupPathException("StaticDataに複数Manifestのパスが見つかりません");
  }
  AssetBundleManager::ClearAssetBundleManifestInfo();
  for (const AssetBundlePath& path : settings.AssetBundlePaths()) {
    AssetBundleManager::SetAssetBundleManifestInfo(path.Path, path.Suffix);
  }

  const CacheErrorType problem = co_await AssetBundleCacheManager::Initialize();
  // Refused access is told apart from the other cache errors, because the handler below has
  // remedies for it.
  if (problem == CacheErrorType::UNAUTHORIZED_ACCESS) {
    throw AssetBundleUnauthlizedAccessException("OnAssetBundleCacheInitializeError");
  }
  if (problem != CacheErrorType::NONE) throw AssetBundleSetupCacheException(std::string(EnumName(problem)));

  SetProgressOnLockStage(60);
  const auto manifests = AssetBundleManager::Initialize(settings.AssetBundleVersion);
  co_await manifests;
  SetProgressOnLockStage(62);
  // This must precede the general check, or refused access would be raised as a failed manifest
  // download.
  if (manifests->errorType() == CacheErrorType::UNAUTHORIZED_ACCESS) {
    throw AssetBundleUnauthlizedAccessException(manifests->error());
  }
  if (manifests->HasError()) throw AssetBundleSetupDownloadManifestException(manifests->error());

  SetProgressOnLockStage(68);
  const auto expirations = AssetBundleManager::InitializeExpirationSettings();
  co_await expirations;
  if (expirations->HasError()) CrashReportHelper::Log(expirations->error());  // the old ones stay
  SetProgressOnLockStage(72);
}

// The count rises with every call, whether or not a remedy applies. Calls one to three reach the
// cases 0 to 2, and a fourth changes nothing but the count, which is then 4 and makes MaxError
// true.
void AssetBundleUnauthlizedAccessHandler::Handle() {
  switch (errorCount_++) {
    case 0:
      ApplicationPersistentDataPath::ClearPath();
      AssetBundleCacheManager::ClearOnMemoryAssetBundleCacheVersions();
      break;
    case 1:
      AssetBundleCacheManager::CleanCache();
      break;
    case 2:
      // With the Android files directory already in use there is nowhere to move, so the cache is
      // left alone too.
      if (ApplicationPersistentDataPath::UsingAndroidFilesDirAlready()) break;
      AssetBundleCacheManager::CleanCache();
      ApplicationPersistentDataPath::UseAndroidFilesDir();
      break;
  }
}

}  // namespace game
