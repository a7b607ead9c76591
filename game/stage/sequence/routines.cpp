/*
 * Makes routines that wait without holding up a battle for good. PatientWait polls a condition and
 * gives up after a limit, while WaitForPlayer holds a copy of a token kept in StageState; as long
 * as such a copy exists, the waits start their count anew. Hosted runs through the same RunBeside,
 * without a token.
 */
#include "game/stage/sequence/routines.h"

#include <stdexcept>
#include <string>

#include "engine/run/time.h"
#include "game/base/crash_report.h"
#include "game/services/assets/audio_manager.h"
#include "game/stage/sequence/stage_state.h"

namespace game {
namespace {

constexpr float PATIENCE = 30;  // seconds of game time

struct PlayerWaits {
  // StageState keeps one copy itself, so a count of 1 means that nobody waits and 2 that one
  // routine does.
  std::shared_ptr<int> token = std::make_shared<int>();  // a copy for each routine that waits for him
  bool IsWaiting() const { return token.use_count() > 1; }
};

class PatientWait : public Enumerator {
 public:
  PatientWait(std::string_view what, std::function<bool()> isWaiting) : what_(what), isWaiting_(std::move(isWaiting)) {}

  bool MoveNext() override {
    if (!isWaiting_()) return false;
    // Set back, not paused: after 29 seconds and a wait for the player, the full 30 are granted
    // again.
    waited_ = StageState<PlayerWaits>().IsWaiting() ? 0 : waited_ + GameTime().DeltaTime();
    if (waited_ < PATIENCE) return true;
    CrashReportHelper::LogException(std::runtime_error("The battle has waited in vain for " + what_ + "."));
    return false;
  }

 private:
  std::string what_;
  std::function<bool()> isWaiting_;
  float waited_ = 0;
};

// On a routine of its own, so that it may yield whatever it likes.
Steps RunBeside(Steps steps, std::shared_ptr<int> /*token*/) {
  const RoutineHandle running = StartStageRoutine(std::move(steps));
  while (running && !running->IsDone()) co_yield NEXT_FRAME;
}

}  // namespace

Routine2Ptr WaitWhile(std::string_view what, std::function<bool()> isWaiting) {
  return Routine2::FromEnumerator(std::make_shared<PatientWait>(what, std::move(isWaiting)));
}

Routine2Ptr WaitUntilEnded(std::string_view what, const Routine2Ptr& routine) {
  // Held weakly, so that waiting does not keep the routine alive; one that is destroyed counts as
  // ended.
  return WaitWhile(what, [awaited = std::weak_ptr(routine)] {
    const Routine2Ptr running = awaited.lock();
    return running && !running->IsEmpty();
  });
}

Routine2Ptr WaitForPlayer(Steps steps) {
  return Routine2::Lazy([steps] { return RunBeside(steps, StageState<PlayerWaits>().token); });
}

Routine2Ptr Hosted(Steps steps) {
  return steps ? Routine2::FromEnumerator(RunBeside(std::move(steps), nullptr)) : Routine2::Empty();
}

Routine2Ptr PlaySound(std::string_view event) {
  return Routine2::Func([event = std::string(event)] { AudioManager::PlayAudioEvent(event); });
}

}  // namespace game
