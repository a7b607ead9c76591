/*
 * Collects errors as reports in memory and appends them to a file once one is set. Exceptions pass
 * through ReportException to Report, which counts repeats and gives each new report a copy of the
 * user, keys and breadcrumbs set so far; these must therefore be set before the error. One mutex
 * guards all of this state. It is not recursive and stays held while Report logs, so nothing
 * reached from the logging may call back into these functions.
 */
#include "engine/base/crash_report.h"

#include <cxxabi.h>
#include <execinfo.h>
#include <fcntl.h>
#include <sys/stat.h>

#include <cstdio>
#include <cstdlib>
#include <deque>
#include <mutex>
#include <typeinfo>

#include "engine/base/files.h"
#include "engine/base/log.h"

namespace engine {
namespace {

constexpr std::size_t KEPT_BREADCRUMBS = 64;
// Counts different errors. When the list is full, new ones are dropped without a log line, while
// repeats of known ones are still counted.
constexpr std::size_t KEPT_REPORTS = 200;
constexpr std::uint64_t LARGEST_FILE = 1 << 20;

struct ReportState {
  std::mutex mutex;
  std::string file;
  std::string userId;
  std::map<std::string, std::string> keys;
  std::deque<std::string> breadcrumbs;
  std::vector<CrashReport> reports;
};

// Never destroyed: errors are reported until the very end.
ReportState& SharedReports() {
  static ReportState& state = *new ReportState;
  return state;
}

std::string ClassName(const std::type_info& type) {
  int status = 0;
  // Gives memory from malloc, or null when the name cannot be decoded; then the raw name is used,
  // and freeing null does nothing.
  char* name = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
  std::string result = name ? name : type.name();
  std::free(name);
  return result;
}

std::string CurrentStack() {
  void* calls[64];
  int count = backtrace(calls, 64);
  // All names lie in one block, so a single free releases them. For a caught exception the stack
  // shows where it was reported, not where it was thrown, as it has been unwound by then.
  char** names = backtrace_symbols(calls, count);
  std::string stack;
  for (int i = 2; names && i < count; ++i) (stack += names[i]) += '\n';  // from the reporting code on
  std::free(names);
  return stack;
}

std::string WholeText(const CrashReport& report) {
  std::string text = report.type + ": " + report.message + "\nuser: " + report.userId + '\n';
  for (const auto& [key, value] : report.keys) text += key + ": " + value + '\n';
  for (const std::string& line : report.breadcrumbs) text += "> " + line + '\n';
  return text + report.stack + '\n';
}

void AppendToFile(const ReportState& state, const std::string& text) {
  if (state.file.empty()) return;
  const int number = open(state.file.c_str(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC, 0600);  // no other user's
  std::FILE* file = number < 0 ? nullptr : fdopen(number, "a");
  bool isWritten = file && std::fwrite(text.data(), 1, text.size(), file) == text.size();
  // fclose writes out what is still buffered, so a full disk may show only here.
  if (file && std::fclose(file) != 0) isWritten = false;
  if (!isWritten) LogWarning("The crash report cannot be written to " + state.file);
}

void Report(const std::string& type, const std::string& message) {
  ReportState& state = SharedReports();
  std::lock_guard lock(state.mutex);
  for (CrashReport& known : state.reports) {
    // Type and message together make an error the same. The stack, user and keys of its first
    // occurrence are kept.
    if (known.type != type || known.message != message) continue;
    ++known.count;
    // True for powers of two: 4 & 3 is 0, so the fourth time is written, while 5 & 4 is 4, so the
    // fifth is not. An error in every frame thus adds few lines.
    if ((known.count & (known.count - 1)) == 0)  // ever more rarely
      AppendToFile(state, type + ": " + message + "\n" + std::to_string(known.count) + " times\n\n");
    return;
  }
  if (state.reports.size() == KEPT_REPORTS) return;
  LogError(type + ": " + message);
  state.reports.push_back(
      {type, message, CurrentStack(), state.userId, state.keys, {state.breadcrumbs.begin(), state.breadcrumbs.end()}});
  AppendToFile(state, WholeText(state.reports.back()));
}

}  // namespace

void SetCrashReportFile(const std::string& path) {
  // The size is checked only here, and a file over 1 MiB is deleted whole, not shortened.
  if (FileExists(path) && FileSize(path) > LARGEST_FILE) DeleteFile(path);
  chmod(path.c_str(), 0600);  // older versions have left it open
  std::lock_guard lock(SharedReports().mutex);
  SharedReports().file = path;
}

void AddBreadcrumb(std::string_view text) {
  ReportState& state = SharedReports();
  std::lock_guard lock(state.mutex);
  state.breadcrumbs.emplace_back(text);
  if (state.breadcrumbs.size() > KEPT_BREADCRUMBS) state.breadcrumbs.pop_front();
}

void SetCrashReportKey(std::string_view key, std::string_view value) {
  std::lock_guard lock(SharedReports().mutex);
  SharedReports().keys.insert_or_assign(std::string(key), std::string(value));
}

void SetCrashReportUser(std::string_view id) {
  std::lock_guard lock(SharedReports().mutex);
  SharedReports().userId = id;
}

void ReportException(const std::exception& exception) {
  // typeid looks through the reference at the object itself, so a GzipError is reported as
  // engine::GzipError and not as std::exception.
  Report(ClassName(typeid(exception)), exception.what());
}

void ReportException(const std::exception_ptr& exception) {
  // Kept for each thread. Holding the pointer also keeps the exception alive, so no later one can
  // get its address and be taken for it.
  static thread_local std::exception_ptr last;
  if (!exception || exception == last) return;  // met again further up
  last = exception;
  try {
    std::rethrow_exception(exception);
  } catch (const std::exception& known) {
    ReportException(known);
  } catch (...) {
    // For things thrown that are no std::exception: throwing 5 is reported as "int" with no
    // message. The type can be asked for only inside a handler.
    const std::type_info* type = abi::__cxa_current_exception_type();
    Report(type ? ClassName(*type) : "unknown", "");
  }
}

std::vector<CrashReport> CrashReports() {
  // The list is copied before the lock is released, so the caller's copy does not change when
  // further reports arrive.
  std::lock_guard lock(SharedReports().mutex);
  return SharedReports().reports;
}

void ClearCrashReports() {
  ReportState& state = SharedReports();
  std::lock_guard lock(state.mutex);
  // The path is forgotten as well, so later reports stay in memory until SetCrashReportFile is
  // called again.
  state.file.clear();
  state.userId.clear();
  state.keys.clear();
  state.breadcrumbs.clear();
  state.reports.clear();
}

}  // namespace engine
