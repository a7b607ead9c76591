#include <benchmark/benchmark.h>

#include "engine/run/frame_loop.h"
#include "game/base/waiting/routine2.h"

namespace game {
namespace {

Steps Forever() {
  while (true) co_yield NEXT_FRAME;
}

// One step of a battle's presentation: 1,000 members in groups of ten, all of them running.
void StepRoutineTree(benchmark::State& state) {
  FrameLoop loop;
  std::vector<Steps> groups;
  for (int i = 0; i < 91; ++i) {
    std::vector<Steps> members;
    for (int j = 0; j < 10; ++j) members.push_back(j % 2 ? Routine2::Wait(1e6f) : Forever());
    groups.push_back(Routine2::Parallel(std::move(members)));
  }
  Routine2Ptr tree = Routine2::Serial(Routine2::Parallel(std::move(groups)));
  for (auto _ : state) benchmark::DoNotOptimize(tree->MoveNext());
}
BENCHMARK(StepRoutineTree)->Unit(benchmark::kMicrosecond);

// The same of overlapping turn steps: 200 members, each with an end time that has passed, hence five objects each.
void StepOverlappingRoutines(benchmark::State& state) {
  FrameLoop loop;
  std::vector<Steps> steps;
  for (int i = 0; i < 200; ++i) steps.push_back(ToRoutine(Forever())->EndTime(0.01f));
  Routine2Ptr tree = Routine2::Serial(std::move(steps));
  for (int i = 0; i < 250; ++i) {
    tree->MoveNext();
    loop.Frame();
  }
  for (auto _ : state) benchmark::DoNotOptimize(tree->MoveNext());
}
BENCHMARK(StepOverlappingRoutines)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
