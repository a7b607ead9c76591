// Waiting until assets that nobody uses any more have been freed.
#pragma once

#include <memory>

#include "engine/run/routine.h"
#include "game/base/names.h"

namespace game::KWResources {

bool IsUnloading();
// An asset is freed when its last user goes, and scene objects go at the end of a frame: this ends with the next one.
// All who ask meanwhile wait for the same operation.
std::shared_ptr<AsyncOperation> UnloadUnusedAssets();

}  // namespace game::KWResources
