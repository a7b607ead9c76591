// What the two halves of the bundle cache share.
#pragma once

#include <optional>

#include "engine/run/loop_state.h"
#include "game/services/assets/asset_bundle_cache.h"

namespace game {

struct AssetBundleCacheManager::State {
  std::optional<AssetBundleCacheVersions> index;
  bool isDirty = false;        // the index differs from its file
  bool hasNewBundles = false;  // which the disk may still hold back
  bool isSharded = false;      // the files are spread over 256 directories
  std::string directory;       // of the cache, once it is initialised
};

}  // namespace game
