// What the program costs, without the driver's own looking.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace drive {

class Stopwatch {
 public:
  void Run(const std::function<void()>& work);
  void RunFrame(const std::function<void()>& frame);
  std::string Lap();  // the figures since the last one

  // From here on, what the program works from each tap until its screen can be touched again is printed, if that is
  // more.
  void TellOfTapsAbove(int milliseconds) { limit_ = milliseconds; }
  void SetLine(const std::string& text) { line_ = text; }
  void StartTap();
  void EndTap();  // also if there is none

 private:
  double seconds_ = 0;                // by the clock on the wall, with the waits for the stand-in
  std::vector<double> frameSeconds_;  // of the main thread's work alone
  std::optional<int> limit_;
  std::string line_, tap_;
  double tapStart_ = 0;
  int tapFrames_ = 0;
};

}  // namespace drive
