/*
 * Measures work by three clocks: the wall for the total, the thread's processor time for each
 * frame, and that of the whole process for a tap. RunFrame goes through Run, so frames count in
 * the total too. Lap reports and clears these figures but leaves an open tap alone.
 */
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
  // The second number is the resident memory in pages: 25000 pages of 4096 bytes give 102.4 MB.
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
  ++tapFrames_;
}

void Stopwatch::StartTap() {
  tap_ = line_;
  tapStart_ = SecondsOf(CLOCK_PROCESS_CPUTIME_ID);
  tapFrames_ = 0;
}

void Stopwatch::EndTap() {
  // Before the second frame the tap stays open, so a later call can still end it.
  if (tap_.empty() || tapFrames_ < 2) return;
  const double milliseconds = 1000 * (SecondsOf(CLOCK_PROCESS_CPUTIME_ID) - tapStart_);
  if (limit_ && milliseconds > *limit_)
    std::printf("%.0f ms for %d frames: %s\n", milliseconds, tapFrames_, tap_.c_str());
  tap_.clear();
}

std::string Stopwatch::Lap() {
  std::ranges::sort(frameSeconds_);
  const auto milliseconds = [&](std::size_t percent) {
    // Needs the sorted list: of 201 frames the median is at 100, 99 % at 198 and the longest at
    // 200.
    return frameSeconds_.empty() ? 0 : 1000 * frameSeconds_[(frameSeconds_.size() - 1) * percent / 100];
  };
  char text[200];
  std::snprintf(text, sizeof text, "%.0f ms for %zu frames; a frame: median %.2f, 99 %% %.2f, longest %.1f ms; %.0f MB",
                1000 * seconds_, frameSeconds_.size(), milliseconds(50), milliseconds(99), milliseconds(100),
                ResidentMegabytes());
  seconds_ = 0;
  frameSeconds_.clear();
  return text;
}

}  // namespace drive
