/*
 * Hands an error to the reporter the program has set, or else writes it to stderr; one mutex
 * guards the current reporter.
 */
#include "engine/run/report.h"

#include <cstdio>
#include <mutex>
#include <utility>

namespace engine {
namespace {

std::mutex& Lock() {
  static std::mutex lock;
  return lock;
}

ErrorReporter& Reporter() {
  static ErrorReporter reporter;
  return reporter;
}

void Print(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& e) {
    std::fprintf(stderr, "error: %s\n", e.what());
  } catch (...) {
    std::fprintf(stderr, "error of unknown kind\n");
  }
}

}  // namespace

void ReportError(const std::exception_ptr& error) {
  ErrorReporter reporter;
  {
    // The call itself runs outside the lock: a reporter that uses ReportError or SetErrorReporter
    // would otherwise lock the same mutex twice.
    std::lock_guard guard(Lock());
    reporter = Reporter();
  }
  reporter ? reporter(error) : Print(error);
}

ErrorReporter SetErrorReporter(ErrorReporter reporter) {
  std::lock_guard guard(Lock());
  return std::exchange(Reporter(), std::move(reporter));
}

}  // namespace engine
