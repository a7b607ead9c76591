// What the program tells its makers about errors that it survived. All functions may be called from any thread.
#pragma once

#include <exception>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct CrashReport {
  std::string type;     // of the exception
  std::string message;  // what() of it
  std::string stack;    // of the code that reported it, one line for each call
  std::string userId;
  std::map<std::string, std::string> keys;
  std::vector<std::string> breadcrumbs;  // the last ones before the report
  int count = 1;                         // how often this error was reported since; repeats are not listed again
};

// Reports are added to this file from now on; before that they are only listed.
void SetCrashReportFile(const std::string& path);

void AddBreadcrumb(std::string_view text);
void SetCrashReportKey(std::string_view key, std::string_view value);
void SetCrashReportUser(std::string_view id);

void ReportException(const std::exception& exception);
void ReportException(const std::exception_ptr& exception);  // once, also when it is met again on its way up

// The reports since the start or the last ClearCrashReports, oldest first; of very many, the first ones.
std::vector<CrashReport> CrashReports();
void ClearCrashReports();  // also forgets breadcrumbs, keys, the user and the file

}  // namespace engine
