// Steps that note a letter each, run frame by frame.
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "engine/base/crash_report.h"
#include "engine/base/log.h"
#include "engine/run/frame_loop.h"
#include "engine/run/routine.h"

namespace game {

class StepsFixture : public testing::Test {
 protected:
  StepsFixture() { ClearCrashReports(); }

  // Writes its letter in each of `steps` steps, the last of which ends it.
  Steps Noting(char letter, int steps) {
    for (int i = 1; i < steps; ++i) {
      notes += letter;
      co_yield NEXT_FRAME;
    }
    notes += letter;
  }

  // Steps the routine once per 0.1 s; what each step noted stands before its bar.
  template <class Routine>
  std::string Run(const Routine& routine, int atMost = 100) {
    notes.clear();
    for (int i = 0; i < atMost; ++i) {
      bool goesOn = routine->MoveNext();
      notes += '|';
      if (!goesOn) break;
      loop.Frame(0.1f);
    }
    return notes;
  }

  static int CountReports() {
    int count = 0;
    for (const CrashReport& report : CrashReports()) count += report.count;
    return count;
  }

  LogCapture log;
  FrameLoop loop;
  std::string notes;
};

}  // namespace game
