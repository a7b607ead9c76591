// What a screen can do without: null where there is none. A failure is reported.
#pragma once

#include "game/base/crash_report.h"
#include "game/services/assets/asset_bundle_manager.h"

namespace game {

template <class Asset>
Task<std::shared_ptr<Asset>> LoadOptionalAsset(AssetName name) {
  if (name.Asset.empty()) co_return nullptr;
  Task<std::shared_ptr<Asset>> loading = AssetBundleManager::LoadAssetAsync<Asset>(name, CancellationToken());
  try {
    co_return co_await loading;
  } catch (const std::exception& fault) {
    CrashReportHelper::LogException(fault);
  }
  co_return nullptr;
}

}  // namespace game
