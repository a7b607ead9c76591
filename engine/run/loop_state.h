// What a service keeps as long as the frame loop runs. Each run of the program, and each test, begins with a new one.
//
//   struct State { std::vector<Job> jobs; };
//   State& Shared() { return LoopState<State>(); }
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

namespace engine {

// Counts the frame loops that there have been; 0 while none runs.
uint64_t CurrentLoop();
// Destroyed after the scenes, the newest first. Throws when no frame loop runs.
void KeepWithLoop(std::shared_ptr<void> state);

// For the main thread.
template <class T>
T& LoopState() {
  static T* state = nullptr;
  static uint64_t loop = 0;
  if (!state || loop != CurrentLoop()) {
    auto made = std::make_shared<T>();
    KeepWithLoop(made);
    state = made.get();
    loop = CurrentLoop();
  }
  return *state;
}

}  // namespace engine
