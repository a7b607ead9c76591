// What a frame costs before anything happens in it.
#include <benchmark/benchmark.h>

#include "engine/run/component.h"
#include "engine/run/frame_loop.h"
#include "engine/run/task.h"

namespace engine {
namespace {

Steps Sleep() {
  // A million seconds are more than eleven days, so these routines stay asleep throughout the
  // measurement.
  for (;;) co_yield WaitForSeconds(1e6f);
}
Steps Tick() {
  for (;;) co_yield NEXT_FRAME;
}

// Takes the function and not a finished Steps, because each routine needs a coroutine of its own.
void Routines(benchmark::State& state, Steps (*work)()) {
  FrameLoop loop;
  Component& host = SceneObject::Create("host").AddComponent<Component>();
  for (int i = 0; i < state.range(0); ++i) host.StartRoutine(work());
  for (auto _ : state) loop.Frame();
}
BENCHMARK_CAPTURE(Routines, Sleeping, &Sleep)->Arg(10000)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Routines, SteppingEachFrame, &Tick)->Arg(10000)->Unit(benchmark::kMicrosecond);

struct Spin : Component {
  void OnUpdate() override { Object().transform.Rotate({0, 1, 0}); }
};

void Components(benchmark::State& state) {
  FrameLoop loop;
  // A plain Component without an OnUpdate of its own, so what remains is the cost of having 10,000
  // of them.
  for (int i = 0; i < state.range(0); ++i) SceneObject::Create("object").AddComponent<Component>();
  for (auto _ : state) loop.Frame();
}
BENCHMARK(Components)->Arg(10000)->Unit(benchmark::kMicrosecond);

void CloneAndDestroy(benchmark::State& state) {
  FrameLoop loop;
  SceneObject& original = SceneObject::CreateTemplate("original");
  // Nine children, each with a component that really turns its object, so a clone has to copy ten
  // objects.
  for (int i = 0; i < 9; ++i) SceneObject::Create("child", &original).AddComponent<Spin>();
  for (auto _ : state) {
    original.Clone().Destroy();
    // Part of the time, so work that creating or destroying leaves to the frame is counted too.
    loop.Frame();
  }
}
BENCHMARK(CloneAndDestroy)->Unit(benchmark::kMicrosecond);

Task<int> Answer(int value) {
  co_return value;
}
Task<int> Ask(int value) {
  // Awaiting Answer makes this two nested coroutines instead of one.
  co_return co_await Answer(value);
}
void AwaitTask(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(Ask(1));
}
BENCHMARK(AwaitTask);

}  // namespace
}  // namespace engine
