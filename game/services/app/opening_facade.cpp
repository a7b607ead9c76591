/*
 * Names the directory for opening movies below the data directory and deletes it on request,
 * logging a FileError instead of passing it on.
 */
#include "game/services/app/opening_facade.h"

#include "engine/base/files.h"
#include "game/base/crash_report.h"

namespace game::OpeningFacade {

std::string MovieDirectory() {
  return DataDirectory() + "/temporary/movies";
}

void RemoveDirectory() {
  try {
    DeleteDirectory(MovieDirectory());
  } catch (const FileError& error) {
    CrashReportHelper::LogException(error);
  }
}

}  // namespace game::OpeningFacade
