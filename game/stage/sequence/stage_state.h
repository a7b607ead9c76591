// What the views of a battle share, and nobody outside it: anyone may keep a type of his own here.
//
//   namespace { struct Wedges { std::map<int, Handle<WedgeDisplay>> onBoard; }; }
//   StageState<Wedges>().onBoard.clear();
//
// Each is made at its first use and destroyed when the stage is taken down, the newest first. Never keep the reference
// over a frame; asked for again after that, a type is simply made anew.
#pragma once

#include <cstddef>
#include <memory>
#include <vector>

#include "engine/run/routine.h"
#include "game/base/names.h"

namespace game {

// At most one object of each type.
class StateStore {
 public:
  StateStore() = default;
  StateStore(const StateStore&) = delete;
  StateStore& operator=(const StateStore&) = delete;
  ~StateStore() { Clear(); }

  template <class T>
  T& Get() {
    static const std::size_t slot = NewSlot();
    void* found = slot < bySlot_.size() ? bySlot_[slot] : nullptr;
    return *static_cast<T*>(found ? found : Add(slot, std::make_shared<T>()));
  }
  void Clear();

 private:
  static std::size_t NewSlot();
  void* Add(std::size_t slot, std::shared_ptr<void> state);

  std::vector<void*> bySlot_;
  std::vector<std::pair<std::size_t, std::shared_ptr<void>>> made_;
};

StateStore& StageStates();

template <class T>
T& StageState() {
  return StageStates().Get<T>();
}

// Runs beside the routine of an action, at most until the stage is taken down. The first step runs at once. The
// visitors of the battle's actions last as long as the stage, so it may go on reading them.
RoutineHandle StartStageRoutine(Steps steps);
void StopStageRoutine(const RoutineHandle& routine);
void StopStageRoutines();

}  // namespace game
