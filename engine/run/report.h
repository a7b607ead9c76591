// Where errors go that nobody is left to catch: those of routines, tasks, hooks and worker jobs.
#pragma once

#include <exception>
#include <functional>

namespace engine {

// May be called from any thread. Without a reporter of the program's own the error is written to the error output.
void ReportError(const std::exception_ptr& error);

using ErrorReporter = std::function<void(const std::exception_ptr&)>;
// Returns the one before, so that a test can put it back.
ErrorReporter SetErrorReporter(ErrorReporter reporter);

}  // namespace engine
