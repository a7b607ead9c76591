// The names by which the game reports errors that it survived.
#pragma once

#include <exception>
#include <string_view>

#include "engine/base/crash_report.h"
#include "game/base/names.h"

namespace game::CrashReportHelper {

inline void Log(std::string_view message) {
  AddBreadcrumb(message);
}
inline void SetCustomKey(std::string_view key, std::string_view value) {
  SetCrashReportKey(key, value);
}
inline void SetUserId(std::string_view userId) {
  SetCrashReportUser(userId);
}
inline void LogException(const std::exception& error) {
  ReportException(error);
}
inline void LogException(const std::exception_ptr& error) {
  ReportException(error);
}

}  // namespace game::CrashReportHelper
