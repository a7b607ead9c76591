/*
 * Turns a message into one line and either stores it in the living LogCapture or writes it to
 * stderr. A single state, reached through SharedLog, holds the threshold and the capture; its
 * mutex also guards the lines_ of the capture, so tests can look at them while other threads log.
 */
#include "engine/base/log.h"

#include <algorithm>
#include <cstdio>
#include <mutex>

namespace engine {
namespace {

// Never destroyed: messages come until the very end.
struct LogState {
  std::mutex mutex;
  LogLevel least = LogLevel::Info;
  LogCapture* capture = nullptr;
};

LogState& SharedLog() {
  static LogState& state = *new LogState;
  return state;
}

}  // namespace

void Log(LogLevel level, std::string_view message) {
  static constexpr std::string_view names[] = {"debug: ", "info: ", "warning: ", "error: "};
  std::string line(names[static_cast<std::size_t>(level)]);
  for (char c : message) {
    // A line break in the message would otherwise start a second line that has no level.
    if (c == '\n')
      line += "\\n";
    else
      line += c;
  }

  // The line is complete before the lock is taken, so threads wait for each other only while it is
  // stored or written.
  LogState& state = SharedLog();
  std::lock_guard lock(state.mutex);
  if (state.capture) {
    state.capture->lines_.push_back(std::move(line));
  } else if (level >= state.least) {
    line += '\n';
    std::fwrite(line.data(), 1, line.size(), stderr);
  }
}

void SetLogLevel(LogLevel least) {
  std::lock_guard lock(SharedLog().mutex);
  SharedLog().least = least;
}

LogCapture::LogCapture() {
  std::lock_guard lock(SharedLog().mutex);
  SharedLog().capture = this;
}

LogCapture::~LogCapture() {
  std::lock_guard lock(SharedLog().mutex);
  SharedLog().capture = nullptr;
}

std::vector<std::string> LogCapture::Lines() const {
  std::lock_guard lock(SharedLog().mutex);
  return lines_;
}

bool LogCapture::Contains(std::string_view part) const {
  std::lock_guard lock(SharedLog().mutex);
  return std::ranges::any_of(lines_, [&](const std::string& line) { return line.find(part) != std::string::npos; });
}

}  // namespace engine
