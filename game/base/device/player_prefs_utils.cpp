/*
 * Stores doubles in the preferences as text and reads them back, with 0 for a missing or
 * unreadable entry.
 */
#include "game/base/device/player_prefs_utils.h"

#include "engine/base/files.h"
#include "engine/base/number_text.h"
#include "engine/base/preferences.h"
#include "game/base/crash_report.h"

namespace game::PlayerPrefsUtils {

double GetDouble(const Preferences& preferences, std::string_view key) {
  return TryReadNumber<double>(preferences.GetString(key)).value_or(0);
}

void SetDouble(Preferences& preferences, std::string_view key, double value) {
  preferences.SetString(key, NumberText(value));
  // The value is already set at this point, so a failed save loses only the copy on disk.
  try {
    preferences.Save();
  } catch (const FileError& error) {
    CrashReportHelper::LogException(error);
  }
}

}  // namespace game::PlayerPrefsUtils
