/*
 * Gathers log lines, keys and a user id, and joins them with the error and the call stack into a
 * report. The report goes to the receiver if one is set, otherwise to the error output. One mutex
 * guards the shared state, so calls may come from any thread.
 */
#include "game/base/crash_report.h"

#include <cxxabi.h>
#include <execinfo.h>

#include <cstdio>
#include <cstdlib>
#include <deque>
#include <map>
#include <mutex>
#include <typeinfo>

namespace game {
namespace {

constexpr std::size_t LogLines = 64;

struct State {
  std::mutex mutex;
  std::string userId;
  std::map<std::string, std::string, std::less<>> keys;
  std::deque<std::string> log;
  CrashReportReceiver receiver;
  std::map<std::string, unsigned> written;  // how often each error came to the error output
};

State& Shared() {
  static State& state = *new State;  // errors are reported until the very end
  return state;
}

std::string ClassName(const std::type_info& type) {
  int status = 0;
  char* name = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
  // If demangling fails, name is null and the raw type name serves instead; free accepts null.
  std::string result = status == 0 ? name : type.name();
  std::free(name);
  return result;
}

std::string CurrentStack() {
  void* frames[48];
  const int count = backtrace(frames, 48);
  char** symbols = backtrace_symbols(frames, count);
  std::string stack;
  // Starts at 2 because the innermost frames belong to the reporting itself. If no symbols could
  // be had, the stack stays empty.
  for (int i = 2; symbols && i < count; ++i) stack.append(symbols[i]).push_back('\n');
  std::free(symbols);
  return stack;
}

// The caller must hold the mutex, as the counts change here. Repeats are written at powers of two:
// 4 & 3 is 0, so the fourth is written, while 6 & 5 is 4, so the sixth is not. Keys and stack come
// just with the first.
void Write(State& state, const CrashReport& report) {
  const unsigned times = ++state.written[report.Error];
  if ((times & (times - 1)) != 0) return;
  std::string text = "[error] " + report.Error;
  if (times > 1) text += " (" + std::to_string(times) + " times)";
  text += '\n';
  if (times == 1) {
    for (const auto& [key, value] : report.Keys)
      text.append("  ").append(key).append(": ").append(value).push_back('\n');
    text += report.Stack;
  }
  std::fputs(text.c_str(), stderr);
}

void Report(std::string error) {
  CrashReport report{std::move(error), CurrentStack(), {}, {}, {}};
  State& state = Shared();
  CrashReportReceiver receiver;
  {
    std::lock_guard lock(state.mutex);
    report.UserId = state.userId;
    report.Keys.assign(state.keys.begin(), state.keys.end());
    report.Log.assign(state.log.begin(), state.log.end());
    if (!state.receiver) return Write(state, report);
    // Copied so that it can be called after the mutex is released; a receiver that calls Log or
    // SetCustomKey would otherwise block on it.
    receiver = state.receiver;
  }
  static std::recursive_mutex& oneAtATime = *new std::recursive_mutex;  // a receiver may itself report
  std::lock_guard lock(oneAtATime);
  receiver(report);
}

}  // namespace

void CrashReportHelper::Log(std::string_view message) {
  State& state = Shared();
  std::lock_guard lock(state.mutex);
  state.log.emplace_back(message);
  if (state.log.size() > LogLines) state.log.pop_front();
}

void CrashReportHelper::SetCustomKey(std::string_view key, std::string_view value) {
  State& state = Shared();
  std::lock_guard lock(state.mutex);
  state.keys.insert_or_assign(std::string(key), std::string(value));
}

void CrashReportHelper::SetUserId(std::string_view userId) {
  State& state = Shared();
  std::lock_guard lock(state.mutex);
  state.userId = userId;
}

void CrashReportHelper::LogException(const std::exception& error) {
  Report(ClassName(typeid(error)) + ": " + error.what());
}

void CrashReportHelper::LogException(const std::exception_ptr& error) {
  if (!error) return;
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& known) {
    LogException(known);
  } catch (...) {
    // Reached by thrown values that are no std::exception: throwing an int reports "int".
    const std::type_info* type = abi::__cxa_current_exception_type();
    Report(type ? ClassName(*type) : "unknown error");
  }
}

CrashReportReceiver SetCrashReportReceiver(CrashReportReceiver receiver) {
  State& state = Shared();
  std::lock_guard lock(state.mutex);
  // The previous receiver is handed back, so a caller can restore it. An empty one sends reports
  // to the error output again.
  std::swap(receiver, state.receiver);
  return receiver;
}

}  // namespace game
