// Fetches in one run, with one progress bar, what later screens would otherwise fetch one by one.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/run/container.h"
#include "engine/run/routine.h"
#include "game/base/names.h"
#include "game/services/assets/cache_error.h"

namespace game::AssetBundlePreloader {

// Of the bundles below any of these directories, in this device's variant, those that are not in the cache.
std::vector<std::string> MissingBundles(const std::vector<std::vector<std::string>>& directories);

using ProgressCallback = std::function<void(float progress)>;  // 1 only at the end
using FailureCallback = std::function<void(const std::string& error, CacheErrorType type)>;

bool preloading();
// For the opening: what the first battle needs. Else: everything but single pictures, with those of the player's cards;
// the card master is looked up in the container. Null while another run is in progress.
Steps Preload(bool isOpening, Container& container, ProgressCallback progressCallback, FailureCallback failureCallback);

}  // namespace game::AssetBundlePreloader
