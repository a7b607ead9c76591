/*
 * Collects timing lines from a clock and folds checkpoint results into two bit masks, one for
 * points seen and one for points passed.
 */
#include "game/base/diagnostics.h"

#include "engine/base/number_text.h"

namespace game {

std::string CheckPerformanceUtil::Mark(std::string_view label) {
  double now = clock_.UnixTime();
  std::string line = std::string(label) + "\t" + NumberText(now - start_) + "\t" + NumberText(now - previous_);
  previous_ = now;
  messages_ += line + "\n";
  return line;
}

// Point 3 uses the bit of value 8. A first failure is final: the point then counts as seen, and a
// later success can no longer set its passed bit.
void DiagnosticUtils::SetPoint(int number, bool result, bool once) {
  int flag = 1 << number;
  bool isRepeated = (seen_ & flag) != 0;
  seen_ |= flag;
  if (!result || (isRepeated && !once)) {
    passed_ &= ~flag;
  } else if (!isRepeated) {
    passed_ |= flag;
  }
}

}  // namespace game
