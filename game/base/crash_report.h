// The one way to the crash reports. An error that is caught and survived is reported here, and the program goes on.
// Everything may be called from any thread.
#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace game {

namespace CrashReportHelper {

void Log(std::string_view message);                               // a line that the next reports tell
void SetCustomKey(std::string_view key, std::string_view value);  // likewise, until the key gets another value
void SetUserId(std::string_view userId);

void LogException(const std::exception& error);
void LogException(const std::exception_ptr& error);

}  // namespace CrashReportHelper

struct CrashReport {
  std::string Error;  // its class and message
  std::string Stack;  // of the code that reported it
  std::string UserId;
  std::vector<std::pair<std::string, std::string>> Keys;
  std::vector<std::string> Log;  // the latest lines, oldest first
};

// Who gets the reports, one at a time; returns who got them before. Without one they are written to the error output,
// repeated errors ever more rarely.
using CrashReportReceiver = std::function<void(const CrashReport&)>;
CrashReportReceiver SetCrashReportReceiver(CrashReportReceiver receiver);

}  // namespace game
