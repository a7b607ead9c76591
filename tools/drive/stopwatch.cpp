#include "tools/drive/stopwatch.h"

#include <time.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <fstream>

namespace drive {
namespace {

double SecondsOf(clockid_t clock) {
  timespec now{};
  clock_gettime(clock, &now);
  return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) / 1e9;
}

double ResidentMegabytes() {
  double pages = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> pages >> resident;
  return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}

}  // namespace

void Stopwatch::Run(const std::function<void()>& work) {
  const double start = SecondsOf(CLOCK_MONOTONIC);
  work();
  seconds_ += SecondsOf(CLOCK_MONOTONIC) - start;
}

void Stopwatch::RunFrame(const std::function<void()>& frame) {
  const double start = SecondsOf(CLOCK_THREAD_CPUTIME_ID);
  Run(frame);
  frameSeconds_.push_back(SecondsOf(CLOCK_THREAD_CPUTIME_ID) - start);
}

std::string Stopwatch::Lap() {
  std::ranges::sort(frameSeconds_);
  const auto milliseconds = [&](std::size_t percent) {
    return frameSeconds_.empty() ? 0 : 1000 * frameSeconds_[(frameSeconds_.size() - 1) * percent / 100];
  };
  char text[200];
  std::snprintf(text, sizeof text, "%.0f ms for %zu frames; a frame: median %.2f, 99 %% %.2f, longest %.1f ms; %.0f MB",
                1000 * seconds_, frameSeconds_.size(), milliseconds(50), milliseconds(99), milliseconds(100),
                ResidentMegabytes());
  *this = {};
  return text;
}

}  // namespace drive
