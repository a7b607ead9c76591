/*
 * Chooses between the data directory and the device's own one, and remembers the choice in loop
 * state until ClearPath. A stored preference can force the device's own directory; otherwise a
 * write test decides.
 */
#include "game/services/app/application_persistent_data_path.h"

#include <filesystem>

#include "engine/base/files.h"
#include "engine/base/preferences.h"
#include "engine/device/platform.h"
#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"

namespace game::ApplicationPersistentDataPath {
namespace {

constexpr std::string_view USE_FILES_DIRECTORY = "xx_AndroidUseFilesDir_xx";

struct DataPathState {
  std::string path;
};

// Each test changes the disk once: a probe directory left by the last test is deleted, otherwise
// one is made. Either needs the right to write, and a FileError means no.
bool IsWritable(const std::string& path) {
  const std::string probe = path + "/access_enable";
  try {
    if (!DeleteDirectory(probe)) MakeDirectory(probe);
    return true;
  } catch (const FileError& error) {
    CrashReportHelper::LogException(error);
    return false;
  }
}

}  // namespace

// The reference leads to the remembered string itself, which ClearPath empties.
const std::string& Path() {
  std::string& path = LoopState<DataPathState>().path;
  if (path.empty()) {
    const bool isMoved = GamePlatform().preferences->GetInt(USE_FILES_DIRECTORY) == 1;
    path = !isMoved && IsWritable(DataDirectory()) ? DataDirectory() : GetAndroidFileDirectory();
  }
  return path;
}

void ClearPath() {
  LoopState<DataPathState>().path.clear();
}

std::string GetAndroidFileDirectory() {
  const std::string directory = GamePlatform().device->FilesDirectory();
  return directory.empty() ? DataDirectory() : directory;
}

void UseAndroidFilesDir() {
  Preferences& preferences = *GamePlatform().preferences;
  preferences.SetInt(USE_FILES_DIRECTORY, 1);
  preferences.Save();
  // Without this Path would go on returning the directory found before.
  ClearPath();
}

// Both are made absolute and normal first, so that "a/./b" equals "a/b". It is also true where the
// device has no directory of its own, as both are then the data directory.
bool UsingAndroidFilesDirAlready() {
  return std::filesystem::absolute(Path()).lexically_normal() ==
         std::filesystem::absolute(GetAndroidFileDirectory()).lexically_normal();
}

}  // namespace game::ApplicationPersistentDataPath
