// What the program costs, without the driver's own looking.
#pragma once

#include <functional>
#include <string>
#include <vector>

namespace drive {

class Stopwatch {
 public:
  void Run(const std::function<void()>& work);
  void RunFrame(const std::function<void()>& frame);
  std::string Lap();  // the figures since the last one

 private:
  double seconds_ = 0;                // by the clock on the wall, with the waits for the stand-in
  std::vector<double> frameSeconds_;  // of the main thread's work alone
};

}  // namespace drive
