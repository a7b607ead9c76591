// For whoever looks for a fault or for lost time. The game itself calls none of this.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/date_time.h"
#include "engine/base/log.h"
#include "game/base/names.h"

// Which development messages a build keeps: those up to this level, 0 (the most important) to 2. The shipped one keeps
// none, and does not even make their texts.
#ifndef KW_LOG_LEVEL
#define KW_LOG_LEVEL -1
#endif

namespace game {

namespace KWDebug {

// `make` gives the text: KWDebug::Log<1>([&] { return "hand: " + Describe(hand); });
template <int level = 0, class Text>
void Log([[maybe_unused]] const Text& make, [[maybe_unused]] LogLevel severity = LogLevel::Info) {
  if constexpr (level <= KW_LOG_LEVEL) engine::Log(severity, make());
}

}  // namespace KWDebug

// Where the time goes, in milliseconds.
class CheckPerformanceUtil {
 public:
  explicit CheckPerformanceUtil(const Clock& clock = SystemClock())
      : clock_(clock), start_(clock.UnixTime()), previous_(start_) {}

  std::string Mark(std::string_view label);  // the label, the time since the start and since the mark before
  void Clear() { start_ = clock_.UnixTime(); }
  const std::string& ToString() const { return messages_; }  // all marks, a line each

 private:
  const Clock& clock_;
  double start_, previous_;
  std::string messages_;
};

// Fifteen checkpoints, CASE00 to CASE14, that a run should pass.
class DiagnosticUtils {
 public:
  static constexpr int CorrectNumber = 32767;  // a bit for each

  // `once`: passing it again changes nothing; otherwise a second time counts as a failure.
  void SetPoint(int number, bool result, bool once);
  int DiagnosticCode() const { return passed_; }
  bool HasError() const { return passed_ != CorrectNumber; }

 private:
  int passed_ = 0, seen_ = 0;
};

}  // namespace game
