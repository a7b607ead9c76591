// The directory below which the program keeps its bundles, pictures and caches.
#pragma once

#include <string>

#include "game/base/names.h"

namespace game::ApplicationPersistentDataPath {

// The data directory, or the device's own one for this program where the first refuses to be written to. It is found
// out once; ClearPath has it found out again.
const std::string& Path();
void ClearPath();

std::string GetAndroidFileDirectory();  // the device's own one; the data directory where there is none
void UseAndroidFilesDir();              // from now on and in later runs
bool UsingAndroidFilesDirAlready();

}  // namespace game::ApplicationPersistentDataPath
