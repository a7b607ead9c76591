// Brings the asset system up when the program starts, and helps it when the device refuses access to its files.
//
//   Task<> assets = AssetsInitializer::Initialize(shippedFolder);  // once
//   co_await assets;
//   ...
//   Task<> bundles = AssetBundleSetup::Setup();  // with every set-up, once the server's settings are there
//   co_await bundles;
#pragma once

#include <stdexcept>
#include <string>

#include "engine/run/task.h"
#include "game/base/names.h"

namespace game {

namespace AssetsInitializer {

// Makes the managers, opens the shipped bundles and loads the artwork that always is there.
Task<> Initialize(std::string shippedFolder);

// The scene "AssetManagers": one object with the components that drive all loads, sounds and pictures.
void RegisterAssetManagersScene();
void RegisterAssetTypes();  // all that the game has in its bundles

}  // namespace AssetsInitializer

// The content servers are not known.
struct AssetBundleSetupPathException : std::runtime_error {
  using std::runtime_error::runtime_error;
};
// The cache cannot be used; the text is the name of a CacheErrorType.
struct AssetBundleSetupCacheException : std::runtime_error {
  using std::runtime_error::runtime_error;
};
// What a content server has is not known.
struct AssetBundleSetupDownloadManifestException : std::runtime_error {
  using std::runtime_error::runtime_error;
};
// The device refuses access to the program's files: AssetBundleUnauthlizedAccessHandler knows what to try.
struct AssetBundleUnauthlizedAccessException : std::runtime_error {
  using std::runtime_error::runtime_error;
};

namespace AssetBundleSetup {

Task<> Setup();  // raises one of the above

}  // namespace AssetBundleSetup

// Each refusal is answered by a stronger remedy, before the set-up is tried again.
class AssetBundleUnauthlizedAccessHandler {
 public:
  void Handle();
  int ErrorCount() const { return errorCount_; }
  bool MaxError() const { return errorCount_ > MAX_ERROR_COUNT; }  // there is nothing left to try

 private:
  static constexpr int MAX_ERROR_COUNT = 3;
  int errorCount_ = 0;
};

}  // namespace game
