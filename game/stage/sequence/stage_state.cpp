/*
 * Holds the objects that views share by type, and the routines that run beside the actions, in one
 * Kept per loop, so that both can be ended together with the stage.
 */
#include "game/stage/sequence/stage_state.h"

#include "engine/run/loop_state.h"
#include "game/base/waiting/routine_host.h"

namespace game {
namespace {

struct Kept {
  StateStore states;
  std::vector<RoutineHandle> routines;
};

}  // namespace

// Numbers are shared by all stores, so a type keeps its slot in each of them.
std::size_t StateStore::NewSlot() {
  static std::size_t slots = 0;
  return slots++;
}

void* StateStore::Add(std::size_t slot, std::shared_ptr<void> state) {
  if (slot >= bySlot_.size()) bySlot_.resize(slot + 1);
  bySlot_[slot] = state.get();
  made_.emplace_back(slot, std::move(state));
  return bySlot_[slot];
}

// One by one, for a state that ends may still ask for others.
void StateStore::Clear() {
  while (!made_.empty()) {
    // The object is moved out and its slot emptied before it dies at the end of this pass. If its
    // destructor asks for a state, that one is added to made_ and cleared by the same loop.
    const auto [slot, state] = std::move(made_.back());
    made_.pop_back();
    bySlot_[slot] = nullptr;
  }
}

StateStore& StageStates() {
  return LoopState<Kept>().states;
}

RoutineHandle StartStageRoutine(Steps steps) {
  RoutineHandle routine = EngineUtils::StartAsyncRoutine(std::move(steps));
  std::vector<RoutineHandle>& routines = LoopState<Kept>().routines;
  // Finished routines are dropped at each start, which keeps the list short.
  std::erase_if(routines, [](const RoutineHandle& other) { return other->IsDone(); });
  if (routine) routines.push_back(routine);
  return routine;
}

void StopStageRoutine(const RoutineHandle& routine) {
  if (routine) EngineUtils::StopAsyncRoutine(routine);
}

void StopStageRoutines() {
  // The list is emptied first, so a routine started during the stopping cannot disturb the loop.
  for (const RoutineHandle& routine : std::exchange(LoopState<Kept>().routines, {})) StopStageRoutine(routine);
}

}  // namespace game
